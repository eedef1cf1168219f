/*
 * Takes uploads into folders below the uploads directory, serves them under /umedia, and returns
 * speech for a text. Pictures and sounds arrive as forms in one request, while a film first gets
 * an address that is remembered for one user and then accepts the raw bytes. Both ways write to a
 * hidden partial file and rename it at the end, so a public address never leads to half a file.
 */
import { randomBytes } from "node:crypto";
import { mkdir, readdir, rename, rm } from "node:fs/promises";
import { createWriteStream } from "node:fs";
import { extname, join } from "node:path";
import { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import type { FastifyRequest } from "fastify";
import { ServiceError, badRequest, notAllowed } from "../errors.ts";
import { fileBelow, sendFile } from "../files.ts";
import { PICTURE_LIMIT } from "../pictures.ts";
import type { Platform } from "../server.ts";
import { speak } from "../speech.ts";

const MEGABYTE = 1024 * 1024;
const KINDS = {
  images: { endings: [".png", ".jpg", ".jpeg", ".svg"], limit: PICTURE_LIMIT },
  gifs: { endings: [".webp", ".mov", ".mp4", ".webm"], limit: 10 * MEGABYTE },
  audio: { endings: [".aac", ".m4a", ".mp3"], limit: 50 * MEGABYTE },
};
const VIDEO_LIMIT = 2 * 1024 * MEGABYTE;
/** What the upload field offers. */
const FILM_ENDINGS = ".webm .mpg .mp2 .mpeg .mpe .mpv .ogg .ogv .mp4 .m4p .m4v .avi .wmv .mov .qt .flv .swf".split(" ");

/** Uploads of pictures, sounds and films, and texts read aloud. */
export function mediaRoutes({ server, db, sessions, uploads }: Platform) {
  /** Uploads that were authorized and haven't arrived, by their path. */
  const awaitedVideos = db.table<{ user: number }>("awaited-video");

  // The name serves as part of the route, as the folder and as part of the public address: "gifs"
  // takes uploads at /ws/media/gifs/upload and serves them below /umedia/gifs.
  for (const [name, kind] of Object.entries(KINDS)) {
    server.post(`/ws/media/${name}/upload`, async (request) => {
      if (!sessions.get(request)) sessions.user(request);
      const uri = await store(request, name, kind);
      // All three sizes point at the one stored file; no smaller copies are made.
      return name === "audio" ? { uri } : { uris: { default: uri, small: uri, large: uri } };
    });
  }

  // A film goes in two steps: an address to send it to, then the file itself.
  server.post("/ws/mc/video/upload/authorize", async (request) => {
    const user = sessions.user(request);
    const name = String((request.body as { filename?: unknown } | null)?.filename ?? "");
    const ending = extname(name).toLowerCase();
    if (!FILM_ENDINGS.includes(ending)) throw badRequest(`"${name}" isn't the name of a film.`);
    const id = randomBytes(8).toString("hex");
    // Only the ending of the client's name survives, in lower case: "Heart.MOV" is awaited as
    // "film.mov" in a folder with a random name. The upload route looks up exactly this key.
    awaitedVideos.set(`${id}/film${ending}`, { user: user.id });
    return { urls: { upload_url: `/umedia/video/${id}/film${ending}`, download_url: `/umedia/video/${id}/listing` } };
  });
  // Hands the unread stream to the route for content types without a parser of their own, so a
  // film is never held in memory as a whole. JSON is still parsed by Fastify, which is why the
  // upload route checks that its body is a stream.
  server.addContentTypeParser("*", (_request, payload, done) => done(null, payload));
  server.put("/umedia/video/:id/:file", { bodyLimit: VIDEO_LIMIT }, async (request) => {
    const user = sessions.user(request);
    const { id, file } = request.params as { id: string; file: string };
    const target = fileBelow(join(uploads, "video"), `${id}/${file}`);
    if (!target) throw badRequest("The address doesn't name a film.");
    // The record is gone once a film has arrived, so a second upload to the same address is
    // refused here too.
    if (awaitedVideos.get(`${id}/${file}`)?.user !== user.id)
      throw notAllowed("This upload wasn't authorized for you.");
    if (!(request.body instanceof Readable)) throw badRequest("The film itself was expected in the body.");
    await mkdir(join(uploads, "video", id), { recursive: true });
    // Outside the listed folder until it is whole.
    const partial = join(uploads, "video", `.${randomBytes(9).toString("hex")}`);
    try {
      // Without destroyOnReturn: false, a failed write would end the iteration and destroy the
      // request stream with it, and the error could no longer be answered properly.
      await pipeline(request.body.iterator({ destroyOnReturn: false }), createWriteStream(partial));
      await rename(partial, target);
    } finally {
      // After a successful rename there is nothing left at this path, and force makes that no
      // error. After a failure this removes the incomplete file.
      await rm(partial, { force: true });
    }
    // Deleted only after the rename, so an upload that broke off can be repeated at the same
    // address.
    awaitedVideos.delete(`${id}/${file}`);
    return {};
  });
  server.get("/umedia/video/:id/listing", async (request) => {
    const { id } = request.params as { id: string };
    const folder = fileBelow(join(uploads, "video"), id);
    // A missing folder counts as empty. The folder is created before the film is complete, so an
    // empty one also means that the client should ask again.
    const files = folder ? await readdir(folder).catch(() => []) : [];
    if (!files.length) throw new ServiceError(404, "VID01.00001", "The film is still being processed.");
    return { listing: files.map((file) => `/umedia/video/${id}/${file}`) };
  });

  server.get("/umedia/*", (request, reply) =>
    sendFile(request, reply, fileBelow(uploads, (request.params as { "*": string })["*"]), { foreign: true }),
  );

  server.get("/ws/polly/synthesize", async (request, reply) => {
    const { text = "", lang = "en" } = request.query as Record<string, string>;
    if (!text.trim() || text.length > 3000) throw badRequest("Between 1 and 3,000 characters of text were expected.");
    return reply.type("audio/mpeg").send(await speak(text, lang));
  });

  async function store(
    request: FastifyRequest,
    folder: string,
    kind: { endings: string[]; limit: number },
  ): Promise<string> {
    const part = request.isMultipart() ? await request.file({ limits: { fileSize: kind.limit } }) : undefined;
    // This also catches requests that aren't forms, because part is undefined then.
    if (part?.fieldname !== "file") throw badRequest('A form with one file named "file" was expected.');
    const ending = extname(part.filename).toLowerCase();
    if (!kind.endings.includes(ending)) {
      throw new ServiceError(415, "UPL01.00002", `Files of these kinds are taken: ${kind.endings.join(", ")}.`);
    }
    await mkdir(join(uploads, folder), { recursive: true });
    const name = `${randomBytes(9).toString("hex")}${ending}`;
    const partial = join(uploads, folder, `.${name}`);
    try {
      await pipeline(part.file, createWriteStream(partial));
      // Whether the stream was cut at the limit is known only after it has been read, so the check
      // follows the pipeline. Throwing here leads to the catch below, which deletes the partial
      // file.
      if (part.file.truncated) {
        throw new ServiceError(413, "UPL01.00001", `The file is larger than ${kind.limit / MEGABYTE} MB.`);
      }
      await rename(partial, join(uploads, folder, name));
    } catch (error) {
      await rm(partial, { force: true });
      throw error;
    }
    return `/umedia/${folder}/${name}`;
  }
}
