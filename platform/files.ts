import { createReadStream } from "node:fs";
import { readFile, stat } from "node:fs/promises";
import { extname, join, resolve, sep } from "node:path";
import type { FastifyReply, FastifyRequest } from "fastify";
import { notFound } from "./errors.ts";
import { choosePacking, packOnce } from "./pack.ts";

const TYPES: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json; charset=utf-8",
  ".txt": "text/plain; charset=utf-8",
  ".svg": "image/svg+xml",
  ".png": "image/png",
  ".jpg": "image/jpeg",
  ".jpeg": "image/jpeg",
  ".gif": "image/gif",
  ".webp": "image/webp",
  ".ico": "image/x-icon",
  ".mp3": "audio/mpeg",
  ".m4a": "audio/mp4",
  ".aac": "audio/aac",
  ".ogg": "audio/ogg",
  ".wav": "audio/wav",
  ".mp4": "video/mp4",
  ".webm": "video/webm",
  ".mov": "video/quicktime",
  ".mpd": "application/dash+xml",
  ".m3u8": "application/x-mpegURL",
  ".woff2": "font/woff2",
  ".wasm": "application/wasm",
  ".ktx2": "image/ktx2",
};

/** The file below a folder that a request's path names, or nothing when the path leads out of it. */
export function fileBelow(folder: string, path: string): string | undefined {
  const parts = path.split("/").filter(Boolean);
  if (parts.some((part) => part === "." || part === ".." || /[\\\0]/.test(part))) return undefined;
  const file = resolve(join(folder, ...parts));
  return file.startsWith(resolve(folder) + sep) ? file : undefined;
}

interface SendOptions {
  /** For files whose name doesn't tell what they hold. */
  type?: string;
  /** The name changes with the content, so that browsers may keep it for good. */
  immutable?: boolean;
  /** People uploaded it: opened by itself it must not run anything. */
  foreign?: boolean;
}

/** Sends a file, whole or the byte range that was asked for; unchanged files cost no body. */
export async function sendFile(
  request: FastifyRequest,
  reply: FastifyReply,
  file: string | undefined,
  options: SendOptions = {},
) {
  const found = file ? await stat(file).catch(() => undefined) : undefined;
  if (!file || !found?.isFile()) throw notFound(decodeURIComponent(request.url.split("?")[0] ?? ""));
  const type = options.type ?? TYPES[extname(file).toLowerCase()] ?? "application/octet-stream";
  // A range counts the bytes of the file itself.
  const packing = request.headers.range ? undefined : choosePacking(request, type, found.size);
  const version = `${found.size.toString(36)}-${Math.round(found.mtimeMs).toString(36)}`;
  const tag = `"${version}${packing ? `-${packing}` : ""}"`;
  reply
    .header("etag", tag)
    .header("accept-ranges", "bytes")
    .header("vary", "accept-encoding")
    .header("x-content-type-options", "nosniff")
    .header("cache-control", options.immutable ? "public, max-age=31536000, immutable" : "no-cache")
    .type(type);
  if (options.foreign) {
    reply.header("content-security-policy", "sandbox; default-src 'none'; style-src 'unsafe-inline'; media-src 'self'");
  }
  if (request.headers["if-none-match"] === tag) return reply.code(304).send();
  if (packing) {
    const packed = await packOnce(packing, `${file} ${version}`, () => readFile(file));
    return reply.header("content-encoding", packing).send(packed);
  }
  // The rest of an older or a packed answer would not fit what came before.
  const fits = [undefined, tag].includes(request.headers["if-range"] as string | undefined);
  const range = fits ? readRange(request.headers.range, found.size) : undefined;
  if (range === "unsatisfiable") return reply.code(416).header("content-range", `bytes */${found.size}`).send();
  const { start, end } = range ?? { start: 0, end: found.size - 1 };
  if (range) reply.code(206).header("content-range", `bytes ${start}-${end}/${found.size}`);
  reply.header("content-length", end - start + 1);
  if (request.method === "HEAD" || found.size === 0) return reply.send();
  return reply.send(createReadStream(file, { start, end }));
}

function readRange(
  header: string | undefined,
  size: number,
): { start: number; end: number } | "unsatisfiable" | undefined {
  const match = /^bytes=(\d*)-(\d*)$/.exec(header ?? "");
  if (!match || (!match[1] && !match[2])) return undefined;
  const start = match[1] ? Number(match[1]) : Math.max(0, size - Number(match[2]));
  const end = match[1] && match[2] ? Math.min(Number(match[2]), size - 1) : size - 1;
  return start > end || start >= size ? "unsatisfiable" : { start, end };
}
