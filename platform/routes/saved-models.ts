/*
 * Keeps people's models in the table "bookmark" and answers searches, saves, updates, deletions
 * and bulk jobs on them. Saves and updates pass through readEntry, which refuses malformed bodies,
 * and then applyEntry, which merges the entry into a model and decides how far the user may change
 * its sharing. An update must first pass canEdit and the version check. Bulk copies and deletions
 * go to one ModelJobs object, which closes with the server and whose progress clients ask for
 * separately.
 */
import type { FastifyRequest } from "fastify";
import type { User } from "../accounts.ts";
import { ServiceError, badRequest, newerVersion, noSuchModel, notAllowed, notFound } from "../errors.ts";
import { plain } from "../library.ts";
import { ModelJobs } from "../model-jobs.ts";
import {
  type GroupAccess,
  type StoredBookmark,
  type StoryDocument,
  canEdit,
  canSee,
  isAdministratorOf,
  newModelId,
  toListing,
} from "../saved-models.ts";
import type { Platform } from "../server.ts";
import { body } from "./sign-in.ts";
import type { Database } from "../database.ts";
import { ADMIN, CREATOR, teamOf } from "../teams.ts";

/**
 * The body of a save or an update. Yes-or-no values travel as text, where "1" means yes.
 */
interface SavedEntry {
  eid?: string;
  name?: string;
  description?: string;
  index?: StoryDocument;
  group_access?: {
    /**
     * readEntry also lets text through here; applyGrants makes a number of it.
     */
    group_id: number;
    group_name?: string;
    member_edit?: string;
    visibility?: string;
    /**
     * With "1" the team loses its access, and applyGrants ignores the grant's other settings.
     */
    remove?: string;
  }[];
  public_access?: string;
  flags?: Record<string, string>;
  is_content_copy?: string;
}

/** The flags of a save and the tags by which the library knows the same. */
const KINDS: Record<string, string> = {
  user_generated_tour: "tour",
  animated: "animated",
  quiz: "quiz",
  mode_quiz: "mode-quiz",
  mode_content: "mode-content",
};

/** Saving, listing, deleting and copying people's own models. */
export function savedModelRoutes({ server, db, sessions, content }: Platform) {
  const models = db.table<StoredBookmark>("bookmark");
  const jobs = new ModelJobs(db, content);
  server.addHook("onClose", async () => jobs.close());

  const queryOf = (request: FastifyRequest) => request.query as Record<string, string | undefined>;
  // Looks at the session first, so that a visitor, or an organization's session, which carries no
  // user, gives undefined. Reading a single model therefore works without a user.
  const findUser = (request: FastifyRequest) => (sessions.get(request)?.user ? sessions.user(request) : undefined);

  server.get("/ws/search/bookmarks", async (request) => {
    const { eid = "" } = queryOf(request);
    const model = models.get(eid);
    if (!model) throw noSuchModel();
    return { bookmark_info: toListing(db, model, findUser(request)) };
  });

  server.get("/ws/search/bookmarks/:kind", async (request) => {
    const user = sessions.reader(request);
    const { kind } = request.params as { kind: string };
    const { q = "", page_size = "10000", is_owner } = queryOf(request);
    // A word has letters, marks and digits, and dots between digits.
    const words = q.match(/(?:\d\.(?=\d)|[\p{L}\p{M}\p{N}])+/gu)?.map((word) => plain(word)) ?? [];
    const isShared = ({ access }: StoredBookmark) => access.some(({ visible }) => visible);
    // is_owner narrows first: "1" keeps the user's own models, any other value only those of
    // others, and leaving it out keeps both. After that, "public" goes by isPublic alone,
    // "enterprise" wants a model visible to some team, and any other kind also takes the user's
    // own unshared models.
    const isListed = (model: StoredBookmark) => {
      const isOwn = model.owner === user.id;
      if (is_owner !== undefined && isOwn !== (is_owner === "1")) return false;
      if (kind === "public") return model.isPublic;
      return canSee(db, model, user) && (kind === "enterprise" ? isShared(model) : isOwn || isShared(model));
    };
    // Each word has to occur somewhere in the title, in any order and also inside a longer word; a
    // search without words keeps every title. The times are ISO text, so comparing them as text
    // puts the newest first. A page_size of 0, or one that is no number, becomes undefined and
    // cuts nothing off.
    const results = models
      .all()
      .filter(isListed)
      .filter(({ title }) => words.every((word) => plain(title).includes(word)))
      .sort((a, b) => b.updated.localeCompare(a.updated))
      .slice(0, Number(page_size) || undefined);
    return { results: results.map((model) => toListing(db, model, user)) };
  });

  // Platform content that belongs to a person or a team: the local platform sells none.
  server.get("/ws/search/conditions/private", async () => ({ results: [] }));

  server.post("/ws/user/bookmark/v4/save", async (request) => {
    const user = sessions.user(request);
    const entry = readEntry(request);
    if (!entry.index) throw badRequest("A new model needs its story.");
    const now = new Date().toISOString();
    const attempt = request.headers["idempotency-key"] as string | undefined;
    // A client that repeats a save with the same idempotency-key gets the id of its first attempt,
    // and the row is written over instead of doubled. The owner is compared too, so equal keys of
    // two users don't meet. Without the header, the model gets a new id.
    const earlier = attempt && models.find((model) => model.owner === user.id && model.attempt === attempt);
    // Starts blank, with the user as owner, so applyEntry takes the owner's path and can set
    // access and publicity at the first save.
    const model: StoredBookmark = {
      id: earlier ? earlier.id : newModelId(),
      owner: user.id,
      editor: user.id,
      title: "",
      description: "",
      index: entry.index,
      access: [],
      isPublic: false,
      isCopy: entry.is_content_copy === "1",
      kinds: [],
      created: now,
      updated: now,
      attempt,
    };
    return { id: models.set(model.id, applyEntry(db, model, entry, user)).id };
  });

  server.post("/ws/user/bookmark/v4/update", async (request) => {
    const user = sessions.user(request);
    const entry = readEntry(request);
    const model = models.get(entry.eid ?? "");
    if (!model) throw noSuchModel();
    if (!canEdit(db, model, user)) throw notAllowed("This model belongs to somebody else. Save a copy of your own.");
    // Who names no version would replace one unseen.
    if (model.updated > String(request.headers["x-version"] ?? "")) throw newerVersion();
    // Here x-version is at least as late as the stored time: a client that read the model at 10:00
    // was refused if somebody saved it at 10:05. applyEntry works on a copy and set comes last, so
    // a refused change of sharing leaves the stored model as it was.
    models.set(model.id, applyEntry(db, model, entry, user));
    return { id: model.id };
  });

  server.delete("/ws/user/bookmark/v4/delete", async (request) => {
    const user = sessions.user(request);
    const eid = queryOf(request)["eid"] ?? (request.body as { eid?: string } | undefined)?.eid ?? "";
    const model = models.get(eid);
    if (!model) throw noSuchModel();
    // canEdit isn't asked here: somebody who may change a model through a team still can't delete
    // it.
    if (model.owner !== user.id) throw notAllowed("Only its owner can delete a model.");
    models.delete(eid);
    return {};
  });

  server.post("/ws/user/bookmark/bulk/copy", async (request) => {
    const user = sessions.user(request);
    return jobs.start(user, "bookmark_copy", readList(request, "source_content"));
  });

  server.post("/ws/user/bookmark/bulk/delete", async (request) => {
    const user = sessions.user(request);
    return jobs.start(user, "bookmark_delete", readList(request, "eids"));
  });

  server.get("/ws/user/jobs", async (request) => {
    const { job_id, include_job_tasks } = queryOf(request);
    const list = jobs
      .list(sessions.reader(request), job_id)
      .map(({ tasks, user: _user, started: _started, ...job }) => {
        // Every status but "waiting" counts as done: with 8 tasks, 2 of them waiting,
        // job_status_pct is 6 / 8 = 0.75, a fraction and not a percentage. A job without tasks
        // reports 1, which also avoids 0 / 0.
        const done = tasks.filter(({ job_task_status }) => job_task_status !== "waiting").length;
        const job_tasks = tasks.map(({ item: _item, ...task }) => task);
        return {
          ...job,
          job_status_pct: tasks.length ? done / tasks.length : 1,
          job_tasks_count: tasks.length,
          ...(include_job_tasks === "1" && { job_tasks }),
        };
      });
    return { jobs: list };
  });

  server.post("/ws/user/jobs/cancel", async (request) => {
    const user = sessions.user(request);
    const id = String(body(request)["job_id"] ?? "");
    if (!id || !jobs.cancel(user, id)) throw notFound(`The job "${id}"`);
    return {};
  });
}

/**
 * A missing or null field counts as an empty list; anything else that isn't an array is refused.
 * The items themselves aren't checked here.
 */
function readList(request: FastifyRequest, name: string): unknown[] {
  const list = body(request)[name] ?? [];
  if (!Array.isArray(list)) throw badRequest(`${name} should be a list.`);
  return list;
}

/** What lists show of a model besides its story, in characters of JSON. */
const LONGEST_ENTRY = 64 * 1024;
/** Levels of a story. It is written again when its owner changes, which fails some thousand levels deep. */
const DEEPEST_STORY = 1000;
/**
 * Each object or array uses up one level, even an empty one: with 1 level, [5] passes and [[]]
 * doesn't. The check stops descending when the levels run out, so its own recursion stays bounded
 * however deep the value is.
 */
const isWithin = (levels: number, value: unknown): boolean =>
  !value ||
  typeof value !== "object" ||
  (levels > 0 && Object.values(value).every((held) => isWithin(levels - 1, held)));
/**
 * Null and missing values pass as well, which makes the fields checked with it optional.
 */
const isText = (value: unknown) => typeof (value ?? "") === "string";

function readEntry(request: FastifyRequest): SavedEntry {
  const entry = request.body as SavedEntry | null;
  if (!entry || typeof entry.name !== "string" || !entry.name.trim()) throw badRequest("A model needs a name.");
  // The story itself may be missing, because an update can leave it as it is; the save route asks
  // for it separately.
  if (entry.index && !Array.isArray(entry.index.chapters)) throw badRequest("The model's story has no chapters.");
  if (!isText(entry.description)) throw badRequest("The description should be text.");
  // A grant that is null passes the first test, since a missing name counts as text, but fails the
  // second: the type of its group_id is "undefined".
  const isGrant = (grant: { group_id?: unknown; group_name?: unknown } | null) =>
    isText(grant?.group_name) && ["number", "string"].includes(typeof grant?.group_id);
  if (entry.group_access && !(Array.isArray(entry.group_access) && entry.group_access.every(isGrant)))
    throw badRequest("group_access should be a list of teams.");
  // Setting index to undefined makes JSON.stringify leave it out, so the story doesn't count
  // towards this limit.
  if (JSON.stringify({ ...entry, index: undefined }).length > LONGEST_ENTRY)
    throw new ServiceError(413, "REQ01.00413", "The title or the description is too long.");
  if (!isWithin(DEEPEST_STORY, entry.index))
    throw new ServiceError(413, "REQ01.00413", "The model's groups are nested too deeply.");
  return entry;
}

/** The model with the entry's changes; what belongs to the owner stays when somebody else saves. */
function applyEntry(db: Database, model: StoredBookmark, entry: SavedEntry, user: User): StoredBookmark {
  // A field that the entry leaves out keeps its stored value. Flags, once given, replace the whole
  // list of kinds: { quiz: "1", animated: "0" } gives ["quiz"], whatever was stored before. Flags
  // that KINDS doesn't know are dropped.
  const changed: StoredBookmark = {
    ...model,
    title: entry.name ?? model.title,
    description: entry.description ?? model.description,
    index: entry.index ?? model.index,
    kinds: entry.flags
      ? Object.keys(KINDS)
          .filter((flag) => entry.flags?.[flag] === "1")
          .map((flag) => KINDS[flag]!)
      : model.kinds,
    editor: user.id,
    updated: new Date().toISOString(),
  };
  const access = applyGrants(model.access, entry.group_access ?? []);
  if (model.owner !== user.id) {
    // An administrator may change which teams have access, but isPublic stays as the model has it:
    // only the owner's path below sets that.
    if (isAdministratorOf(db, model, user)) {
      for (const { group_id } of entry.group_access ?? []) teamOf(db, user, group_id, ADMIN);
      return { ...changed, access };
    }
    // An empty list asks for no change, so it passes, and other editors can save title and story.
    if (entry.group_access?.length) {
      throw notAllowed("Only its owner and the team's administrators decide who may see and edit a model.");
    }
    return changed;
  }
  // The result of teamOf isn't needed; the call is there for its check of the user's role.
  // Removals skip it, so owners can withdraw a model from a team whatever their role there is.
  for (const { group_id, remove } of entry.group_access ?? []) if (remove !== "1") teamOf(db, user, group_id, CREATOR);
  return {
    ...changed,
    access,
    isPublic: entry.public_access ? entry.public_access === "1" : model.isPublic,
  };
}

/**
 * Applies the grants in order on top of the access held. With teams 3 and 5 held, removing 3 and
 * granting 7 leaves 5 and 7. Teams that no grant names keep what they have. A grant replaces a
 * team's earlier entry as a whole, so leaving out visibility or member_edit turns it off.
 */
function applyGrants(held: GroupAccess[], grants: NonNullable<SavedEntry["group_access"]>): GroupAccess[] {
  const access = new Map(held.map((entry) => [entry.group_id, entry]));
  for (const { group_id: id, group_name = "", member_edit, visibility, remove } of grants) {
    // A Map tells "5" from 5: without the conversion, a text id would add a second entry for the
    // same team.
    const group_id = Number(id);
    if (remove === "1") access.delete(group_id);
    else access.set(group_id, { group_id, group_name, visible: visibility === "1", member_edit: member_edit === "1" });
  }
  return [...access.values()];
}
