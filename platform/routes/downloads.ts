/*
 * Trades wanted content for random tokens, and a token later for the JSON behind it. Reserving
 * turns a module or saved model into a path on this same server and stores it with a title under
 * the token. Downloading looks the token up and requests that path internally, so the content is
 * read at download time and not when the link was made.
 */
import { randomBytes } from "node:crypto";
import { badRequest, notFound } from "../errors.ts";
import { Library } from "../library.ts";
import { type StoredBookmark, canSee } from "../saved-models.ts";
import type { Platform } from "../server.ts";
import { body } from "./sign-in.ts";

interface Download {
  /** Where the platform serves the model's story. */
  source: string;
  title: string;
}

/** Links to offline packages. The local platform packs no assets: a link downloads the model's story document. */
export function downloadRoutes({ server, db, sessions, content }: Platform) {
  const downloads = db.table<Download>("download");
  const library = new Library(db, content);

  server.post("/ws/download/reserve", async (request) => {
    const user = sessions.user(request);
    const wanted = body(request)["content"];
    if (!Array.isArray(wanted)) throw badRequest("content should be a list.");
    const modules = library.list();
    const find = (type: unknown, id: string): Download | undefined => {
      if (type === "module") {
        const record = modules.find(({ module_name }) => module_name === id);
        // The prefix and the ending go, and the dots left over become slashes:
        // "Condition.content.heart.attack.json" gives "heart/attack".
        const path = record?.id.replace(/^Condition\.content\.|\.json$/g, "").replaceAll(".", "/");
        return record && { source: `/content/modules/${path}.json`, title: record.title };
      }
      const model = db.table<StoredBookmark>("bookmark").get(id);
      return model && canSee(db, model, user)
        ? { source: `/search/bookmarks/data?be=${id}`, title: model.title }
        : undefined;
    };
    const tokens = db.transaction(() =>
      (wanted as ({ type?: unknown; id?: unknown } | null)[]).flatMap((item) => {
        // An entry that names nothing, or a model this user may not see, gets no token while the
        // others still do. The type and id sent back tell the caller which ones succeeded.
        const download = find(item?.type, String(item?.id));
        if (!download) return [];
        const token = randomBytes(12).toString("hex");
        downloads.set(token, download);
        return { type: item?.type, id: item?.id, token };
      }),
    );
    return { tokens };
  });

  server.get("/download", async (request, reply) => {
    const { t: token = "" } = request.query as Record<string, string>;
    const download = downloads.get(token);
    const answer = download && (await server.inject(download.source));
    if (answer?.statusCode !== 200) throw notFound("This download");
    const story = answer.json<{ bookmark?: object }>();
    // Each run of other characters becomes one underscore, which keeps quotes and line breaks out
    // of the header: "Heart & Lung" gives "Heart_Lung".
    const name = download?.title.replace(/[^\w-]+/g, "_");
    return reply.header("content-disposition", `attachment; filename="${name}.json"`).send(story.bookmark ?? story);
  });
}
