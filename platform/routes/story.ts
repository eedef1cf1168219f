/*
 * Registers the routes that send story documents, media, thumbnails, translations, bookmarks and
 * descriptions. A module can exist as a file in the content folder and as a record in the "module"
 * table; the record wins, and the file is what is sent without one. Records are keyed by the
 * module's path without its .json ending. Addresses that lead to files pass through fileBelow,
 * which ties the path to its folder, and then sendFile.
 */
import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { FastifyReply, FastifyRequest } from "fastify";
import { CLIP_FOLDER } from "../content/picture/getting-started.ts";
import { describe } from "../descriptions.ts";
import { noSuchModel, notFound } from "../errors.ts";
import { fileBelow, sendFile } from "../files.ts";
import { translateSaved } from "../module-translation.ts";
import type { StoredBookmark } from "../saved-models.ts";
import type { Platform } from "../server.ts";
import { toSourcePath } from "../state-copies.ts";
import type { StoredModule } from "./content-database.ts";

/** Story documents, their translations, and what the sample content offers over HTTP. */
export function storyRoutes({ server, db, content }: Platform) {
  const bookmarks = db.table<StoredBookmark>("bookmark");
  const rest = (request: FastifyRequest) => (request.params as Record<string, string>)["*"] ?? "";

  const folders: [string, string, ((path: string) => string | undefined)?][] = [
    // Outlines and manifests carry no ending.
    ["/content/states/*", "states", (path) => (/\/[^/.]+$/.test(path) ? "application/json; charset=utf-8" : undefined)],
    ["/media/audio/*", "media"],
    [`/umedia/${CLIP_FOLDER}/*`, `umedia/${CLIP_FOLDER}`],
  ];
  for (const [address, folder, typeOf] of folders) {
    const send = (request: FastifyRequest, reply: FastifyReply) => {
      // States alone are looked up through the database first, because the path asked for may
      // differ from the one under which the file lies.
      const path = folder === "states" ? toSourcePath(db, rest(request)) : rest(request);
      // For states, a last segment without a dot counts as JSON: "demo/outline" gets the type,
      // while "demo/heart.json" gives undefined and leaves the options empty.
      const type = typeOf?.(path);
      return sendFile(request, reply, fileBelow(join(content, folder), path), type ? { type } : {});
    };
    server.get(address, send);
  }
  // What was saved here stands before what the content maker made.
  server.get("/content/modules/*", (request, reply) => {
    const path = rest(request);
    const stored = db.table<StoredModule>("module").get(path.replace(/\.json$/, ""));
    return stored ? reply.send(stored.index) : sendFile(request, reply, fileBelow(join(content, "modules"), path));
  });
  server.get("/tr/:language/*", (request, reply) => {
    const path = rest(request);
    const file = fileBelow(join(content, "tr"), `${(request.params as { language: string }).language}/${path}`);
    const stored = db.table<StoredModule>("module").get(path.replace(/\.json$/, ""));
    // Without a saved module the translation file fits as it is; without a translation file there
    // is nothing to merge, and sendFile answers for the absence.
    if (!stored || !file || !existsSync(file)) return sendFile(request, reply, file);
    const read = (name: string) => JSON.parse(readFileSync(name, "utf8"));
    // The translation was made for the module file, not for the saved record, so translateSaved
    // needs all three: the record, the file it departs from and that file's translation.
    return reply.send(translateSaved(stored.index, read(join(content, "modules", path)), read(file)));
  });
  server.get("/thumbs/*", (request, reply) => {
    const path = rest(request);
    const picture = savedPicture(path);
    return picture ? reply.redirect(picture) : sendFile(request, reply, fileBelow(join(content, "thumbs"), path));
  });

  /** A module that was saved here has no picture of its own but its first chapter's: an uploaded one, or a sample's. */
  function savedPicture(path: string): string | undefined {
    // "modules/production/heart/small/index.jpg" gives the id "production/heart" and the size
    // "small". Other paths leave both empty, and the lookup is skipped.
    const [, id = "", size = ""] = /^modules\/(.+)\/([a-z]+)\/index\.jpg$/.exec(path) ?? [];
    const thumbnails = id ? db.table<StoredModule>("module").get(id)?.index.chapters?.[0]?.thumbnails : undefined;
    const picture = thumbnails?.[size] || thumbnails?.["default"];
    // The text comes out of a saved document, so its form is checked before anybody is redirected
    // to it. Segments hold word characters and hyphens, which excludes ".." and other hosts. A
    // thumbs address must contain /chapters/: a module's own index.jpg would lead back to this
    // route and could redirect in a circle.
    return typeof picture === "string" && /^\/(?:umedia|thumbs(?=.*\/chapters\/))(?:\/[\w-]+)+\.\w+$/.test(picture)
      ? picture
      : undefined;
  }

  server.get("/search/bookmarks/data", async (request) => {
    const { be = "" } = request.query as Record<string, string>;
    const found = bookmarks.get(be);
    if (!found) throw noSuchModel();
    return { bookmark: found.index };
  });

  server.get("/search/descriptions", async (request) => {
    const { name = "", ol } = request.query as Record<string, string>;
    const found = describe(name, ol);
    if (!found) throw notFound(`A description of "${name}"`);
    return { ...found, source: "Sample descriptions", url: "" };
  });

  server.get("/search/bookmarks/tr/:lang/:id", async (request) => {
    const { lang, id } = request.params as Record<string, string>;
    const found = db.table("bookmark-translation").get(`${lang}/${id}`);
    if (!found) throw notFound(`A translation of "${id}" into "${lang}"`);
    return found;
  });
}
