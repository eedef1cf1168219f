/*
 * Serves modules and states by path, as the content maker's files with the changes that were saved
 * here laid over them. Reading goes through `readModule` and `listState`, which settle what a path
 * stands for: a saved module comes before the file, and the copy of a state leads to its source.
 * Saving, copying and merging call `checkEditor` before anything else. Writes go to the database
 * alone, and the made files are not changed.
 */
import { existsSync, readFileSync, readdirSync } from "node:fs";
import { join } from "node:path";
import type { FastifyRequest } from "fastify";
import { badRequest, newerVersion, notAllowed, notFound } from "../errors.ts";
import { fileBelow } from "../files.ts";
import type { StoryDocument } from "../saved-models.ts";
import type { Platform } from "../server.ts";
import { DEMO_PARTNER_TOKEN, organizationsOf } from "../accounts.ts";
import { stateCopies, toSourcePath } from "../state-copies.ts";
import { ADMIN } from "../teams.ts";

/** Platform content that was saved here; what the content maker made stays untouched beside it. */
export interface StoredModule {
  /**
   * The path below the modules' folder without ".json", such as "production/maleAdult/heart".
   */
  id: string;
  index: StoryDocument;
  /** When it was saved. Modules from earlier versions lack it. */
  saved?: string;
}

interface MergeRequest {
  vond?: string;
  bridge?: string;
  merge_option?: "exception" | "vond" | "bridge";
}

const MODULES = "/content/modules/";

/** The store of platform content: modules by path, and the states whose assets they use. */
export function contentDatabaseRoutes({ server, db, sessions, content }: Platform) {
  const modules = db.table<StoredModule>("module");
  const madeModules = join(content, "modules");

  const pathOf = (request: FastifyRequest) => decodeURIComponent((request.params as { "*": string })["*"]);
  // Gives the path back unchanged, so that it can wrap the reading of the path; one for which
  // `fileBelow` finds no place ends the request.
  const checkPath = (path: string) => {
    if (!fileBelow(content, path)) throw badRequest(`"${path}" is no path of the content database.`);
    return path;
  };
  /** Platform content is everybody's, and anybody can found a team: only the demo team's administrators write it. */
  const checkEditor = (request: FastifyRequest) => {
    const isEditor = organizationsOf(db, sessions.user(request).id).some(
      ({ organization, member }) => organization.partner_token === DEMO_PARTNER_TOKEN && member.role_id === ADMIN,
    );
    if (!isEditor) throw notAllowed("Only the platform's own administrators save platform content.");
  };
  // Names what lies directly in a state's folders. An empty path, a path outside and a missing
  // folder all give an empty list, which the copy route takes as "no such state".
  const listState = (path: string): string[] =>
    ["states", "assets"].flatMap((root) => {
      const folder = path && fileBelow(join(content, root), toSourcePath(db, path));
      return folder && existsSync(folder) ? readdirSync(folder) : [];
    });
  // Gives paths relative to the modules' folder, with forward slashes on every system. The 1 cuts
  // the separator: for "/c/modules", "/c/modules/production/heart.json" becomes
  // "production/heart.json".
  const listMade = (folder: string): string[] =>
    existsSync(folder)
      ? readdirSync(folder, { recursive: true, withFileTypes: true })
          .filter((entry) => entry.isFile())
          .map((entry) =>
            join(entry.parentPath, entry.name)
              .slice(madeModules.length + 1)
              .replaceAll("\\", "/"),
          )
      : [];
  /** What was saved here stands before what the content maker made. */
  const readModule = (path: string): StoryDocument | undefined => {
    // Takes the path with or without its ending, since the routes call it both ways.
    const id = path.replace(/\.json$/, "");
    const file = fileBelow(madeModules, `${id}.json`);
    return modules.get(id)?.index ?? (file && existsSync(file) ? JSON.parse(readFileSync(file, "utf8")) : undefined);
  };

  server.put("/cdb/content/modules/*", async (request) => {
    checkEditor(request);
    const path = checkPath(pathOf(request));
    const index = request.body as StoryDocument | null;
    if (!path.endsWith(".json") || !Array.isArray(index?.chapters)) throw badRequest("That is no story document.");
    // The editor sends the revision that it started from, and a different one in the store means
    // that somebody saved in between. A missing revision and a missing header both count as empty,
    // so the first save over a made module passes. The comparison is strict, so a revision has to
    // be text to match a header. The next one is whatever the sent document holds, as nothing is
    // counted up here.
    const id = path.slice(0, -".json".length);
    // What the content maker made has no revision.
    if ((readModule(id)?.["revision"] ?? "") !== (request.headers["x-version"] ?? "")) throw newerVersion();
    modules.set(id, { id, index, saved: new Date().toISOString() });
    return {};
  });

  server.put("/cdb/copy/content/states/*", async (request) => {
    checkEditor(request);
    // The source is resolved first, so a copy of a copy points to the original and no chain of
    // copies builds up.
    const [source, name] = [toSourcePath(db, String(request.headers["source-state"] ?? "")), pathOf(request)];
    if (!listState(source).length) throw notFound(`The state "${request.headers["source-state"]}"`);
    // The name has to be a single word without slashes. Earlier copies count as taken too, because
    // `listState` follows them to the files of their source.
    if (!/^\w+$/.test(name) || listState(name).length) throw badRequest("That state's name is taken.");
    // No files are copied: the new name is only noted with its source.
    stateCopies(db).set(name, { source });
    return {};
  });

  server.get("/cdb/ls/content/modules/*", async (request) => {
    const path = checkPath(pathOf(request) || "production");
    const stored = modules.all().map(({ id }) => `${id}.json`);
    // A module that was made and then saved here appears in both lists; the set keeps it once.
    const names = [...new Set([...listMade(madeModules), ...stored])].sort();
    // Matches the file itself or whatever lies below the folder. The added slash keeps
    // "production/male" from matching "production/maleAdult/heart.json".
    const isListed = (name: string) => name === path || name.startsWith(path.endsWith("/") ? path : `${path}/`);
    return { contents: names.filter(isListed).map((name) => ({ name: MODULES + name })) };
  });

  server.get("/cdb/ls/content/states/*", async (request) => {
    const entries = listState(pathOf(request));
    return { contents: entries.map((name) => ({ name: `/content/states/${pathOf(request)}/${name}` })) };
  });

  server.get("/search/client", async () => ({ clients: ["anatomy-lab"] }));

  server.post("/cdb/merge/modules", async (request) => {
    checkEditor(request);
    const { vond = "", bridge = "", merge_option = "exception" } = (request.body ?? {}) as MergeRequest;
    const [ours, theirs] = [readModule(vond), readModule(bridge)];
    if (!ours || !theirs) throw notFound(`The module "${ours ? bridge : vond}"`);
    // Compared as JSON text, so the order of the keys counts as a difference too.
    const isSame = JSON.stringify(ours.chapters) === JSON.stringify(theirs.chapters);
    if (!isSame && merge_option === "exception") return { success: false };
    // The merge is shallow and isn't stored. Fields that one side alone has are kept, and for
    // shared ones, the chapters included, the side spread last wins whole. That is `bridge` when
    // chosen and otherwise `vond`, also under "exception" when the chapters agree.
    return { success: true, merged: merge_option === "bridge" ? { ...ours, ...theirs } : { ...theirs, ...ours } };
  });
}
