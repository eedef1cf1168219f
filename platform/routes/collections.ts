/*
 * Keeps the collections in which a team gathers modules and bookmarks, with routes to list, name,
 * delete, sort and fill them. A collection stores only references to its models; `describe` looks
 * the records up anew for every listing, so changes to a model show without touching the
 * collection. Handlers settle the team first and then fetch a collection through `find`, which
 * refuses those of other teams. Filling a collection takes the role CREATOR, the other changes
 * take ADMIN.
 */
import type { FastifyRequest } from "fastify";
import { badRequest, notFound } from "../errors.ts";
import { Library } from "../library.ts";
import { type StoredBookmark, canSee, toListing } from "../saved-models.ts";
import type { Platform } from "../server.ts";
import { ADMIN, CREATOR, teamOf } from "../teams.ts";
import type { Reader } from "../sessions.ts";
import { body } from "./sign-in.ts";

/**
 * A reference to a model. The entry has a number of its own, by which it is removed, while
 * additions are compared by `content_id`.
 */
interface Content {
  collection_content_id: number;
  collection_content_createdate: string;
  content_type: string;
  content_id: string;
}

export interface Collection {
  collection_id: number;
  group_id: number;
  collection_name: string;
  /** Place in the team's own order; new ones stand first. */
  place: number;
  content: Content[];
}

/** A team's collections of models. */
export function collectionRoutes({ server, db, sessions, content }: Platform) {
  const collections = db.table<Collection>("collection");
  const library = new Library(db, content);

  // Lower places come first. Equal places fall back to the name in reverse: "Heart" stands before
  // "Bones" when both have place 0.
  const ofTeam = (team: number) =>
    collections
      .all()
      .filter(({ group_id }) => group_id === team)
      .sort((a, b) => a.place - b.place || b.collection_name.localeCompare(a.collection_name));
  // A collection of another team counts as not found, just like a number that doesn't exist.
  // Handlers rely on this check, because the number comes from the request.
  const find = (team: number, id: unknown): Collection => {
    const found = collections.get(Number(id));
    if (found?.group_id !== team) throw notFound(`The collection ${id}`);
    return found;
  };

  server.get("/ws/organization/collection", async (request) => {
    const { group_id, collection_id, include_content, content_id, ol } = request.query as Record<string, string>;
    const user = sessions.reader(request);
    // A reader whose session already belongs to the asked team needs no membership; everybody else
    // has to be signed in and is checked by `teamOf`.
    const team = user.team === Number(group_id) ? { id: user.team } : teamOf(db, sessions.user(request), group_id);
    // A module may be named in more than one way, so both sides are resolved to the library's id
    // before they are compared. For a model that the library doesn't know, only the equal
    // `content_id` counts.
    const wanted = library.find(content_id ?? "")?.id;
    const holds = (entry: Content) =>
      entry.content_id === content_id || (wanted && library.find(entry.content_id)?.id === wanted);
    // Without `content_id` the answer has all chosen collections, less the entries that are
    // unavailable. With it, only collections that hold the model remain, each reduced to the
    // matching entries.
    return (collection_id ? [find(team.id, collection_id)] : ofTeam(team.id))
      .filter((collection) => !content_id || collection.content.some(holds))
      .map(({ content: entries, place: _, ...collection }) => ({
        ...collection,
        ...(include_content === "1" && {
          collection_content: entries
            .filter((entry) => !content_id || holds(entry))
            .map((entry) => describe(entry, user, ol))
            .filter(({ unavailable }) => !unavailable || content_id),
        }),
      }));
  });

  // Every type other than "module" is looked up among the bookmarks. The result is undefined both
  // for a missing model and for one that this reader can't see.
  function findRecord({ content_type, content_id }: Content, user: Reader, language?: string) {
    if (content_type === "module") return library.find(content_id, language);
    const model = db.table<StoredBookmark>("bookmark").get(content_id);
    return model && canSee(db, model, user) ? toListing(db, model, user) : undefined;
  }

  /**
   * A model that was deleted or made private meanwhile still has its entry, so that whoever names the model can take it
   * out. Lists leave it out: knowing a model's id is enough to open it.
   */
  function describe(content: Content, user: Reader, language?: string): Record<string, unknown> {
    // `entry` keeps the number and the date of the reference. It is spread last, so the record of
    // the model can't replace the number that a removal needs.
    const { content_type, content_id, ...entry } = content;
    const record = findRecord(content, user, language);
    return { ...(record ?? { id: content_id, type: content_type, title: "", tags: [], unavailable: true }), ...entry };
  }

  server.post("/ws/organization/collection", async (request) => {
    const { group_id, collection_id, collection_name } = body(request);
    const team = teamOf(db, sessions.user(request), group_id, ADMIN);
    if (typeof collection_name !== "string" || !collection_name.trim()) throw badRequest("A collection needs a name.");
    const name = collection_name.trim();
    // With a number this renames the collection and answers with an empty object; without one it
    // creates a collection and gives its number.
    if (collection_id !== undefined) {
      collections.update(find(team.id, collection_id).collection_id, { collection_name: name });
      return {};
    }
    const id = db.nextNumber("collection");
    // One below the lowest place, and below 0 in any case: the first collection gets -1, and with
    // places -1, 0 and 1 the next gets -2. That puts it in front without moving the others.
    const place = Math.min(0, ...ofTeam(team.id).map((collection) => collection.place)) - 1;
    collections.set(id, { collection_id: id, group_id: team.id, collection_name: name, place, content: [] });
    return { collection_id: id };
  });

  server.delete("/ws/organization/collection", async (request) => {
    const { group_id, collection_id } = body(request);
    const team = teamOf(db, sessions.user(request), group_id, ADMIN);
    collections.delete(find(team.id, collection_id).collection_id);
    return {};
  });

  server.post("/ws/organization/collection/sort-order", async (request) => {
    const { group_id, collection_id_sort_list: ids } = body(request);
    const team = teamOf(db, sessions.user(request), group_id, ADMIN);
    if (!Array.isArray(ids)) throw badRequest("collection_id_sort_list is no list.");
    // Every number is checked before the first place is written, so one wrong number leaves the
    // order untouched. The places then count from 0, and collections that the list doesn't name
    // keep theirs.
    const found = ids.map((id) => find(team.id, id));
    db.transaction(() => found.forEach(({ collection_id }, place) => collections.update(collection_id, { place })));
    return {};
  });

  server.post("/ws/organization/collection/content", async (request) => {
    const team = teamOf(db, sessions.user(request), body(request)["group_id"], CREATOR);
    // Removals run before additions, and the collection is fetched again for each. A model that is
    // taken out and added in the same request therefore no longer counts as present and gets a new
    // entry.
    db.transaction(() => {
      for (const { collection_id, collection_content_id_list: ids } of readList(request, "remove_content")) {
        const { content: entries } = find(team.id, collection_id);
        const removed = new Set(Array.isArray(ids) ? ids.map(Number) : []);
        const kept = entries.filter((entry) => !removed.has(entry.collection_content_id));
        collections.update(Number(collection_id), { content: kept });
      }
      for (const { collection_id, content_list: list } of readList(request, "add_content")) {
        const collection = find(team.id, collection_id);
        const added = (Array.isArray(list) ? (list as Partial<Content>[]) : []).filter(
          ({ content_id }) => !collection.content.some((entry) => entry.content_id === content_id),
        );
        // A missing type means a bookmark. A missing id becomes an empty text, which `newContent`
        // refuses.
        const entries = added.map(({ content_type = "bookmark", content_id = "" }) =>
          newContent(db, content_type, content_id),
        );
        // Asked with the id 0 and the team instead of the person who adds: that person's own
        // access to a model doesn't count. One entry without a record refuses the whole request.
        if (!entries.every((entry) => findRecord(entry, { id: 0, team: team.id })))
          throw notFound("", "A chosen model was deleted or made private meanwhile.");
        collections.update(collection.collection_id, { content: [...collection.content, ...entries] });
      }
    });
    return {};
  });
}

/**
 * Both values are checked before a number is drawn, so a refused entry uses none up.
 */
export function newContent(db: Platform["db"], content_type: unknown, content_id: unknown): Content {
  if (typeof content_type !== "string") throw badRequest("content_type is no text.");
  if (typeof content_id !== "string" || !content_id) throw badRequest("content_id names no model.");
  return {
    collection_content_id: db.nextNumber("collection-content"),
    collection_content_createdate: new Date().toISOString(),
    content_type,
    content_id,
  };
}

/**
 * A missing list counts as empty, so a request can bring additions or removals alone; anything
 * else that isn't a list is refused.
 */
function readList(request: FastifyRequest, name: string): Record<string, unknown>[] {
  const list = body(request)[name];
  if (list === undefined) return [];
  if (!Array.isArray(list)) throw badRequest(`${name} is no list.`);
  return list;
}
