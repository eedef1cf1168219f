import type { FastifyReply, FastifyRequest } from "fastify";
import { promisify } from "node:util";
import { brotliCompress, constants, deflateRaw, gzip } from "node:zlib";

const PACKERS = {
  br: (data: Buffer) => promisify(brotliCompress)(data, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }),
  gzip: (data: Buffer) => promisify<Buffer, Buffer>(gzip)(data),
  /**
   * The payload of a deflated WebSocket message, which goes without the end of its last block. Little memory means short
   * blocks, each with a code of its own: positions, normals and indices differ so much that this saves 7 %.
   */
  message: async (data: Buffer) =>
    (await promisify(deflateRaw)(data, { finishFlush: constants.Z_SYNC_FLUSH, memLevel: 3 })).subarray(0, -4),
};
type Packing = keyof typeof PACKERS;

/** Types of text. Pictures, sounds and fonts are compressed in themselves. */
const SHRINKS = /^text\/|[/+](json|javascript|xml|wasm|x-mpegURL)\b/;
/** Answers that fit into one packet gain nothing. */
const WORTHWHILE = 1400;
/** Bytes that may be kept; beyond them the memory starts anew. */
const MOST_KEPT = 64 * 1024 * 1024;

const kept = new Map<string, Promise<Buffer>>();
let keptBytes = 0;

/** Packs each file once; the key says its name and version. */
export function packOnce(packing: Packing, key: string, read: () => Promise<Buffer>): Promise<Buffer> {
  const name = `${packing} ${key}`;
  const known = kept.get(name);
  if (known) return known;
  const packed = read().then(PACKERS[packing]);
  kept.set(name, packed);
  packed.then(
    ({ length }) => {
      keptBytes += length;
      if (keptBytes <= MOST_KEPT) return;
      kept.clear();
      keptBytes = 0;
    },
    () => kept.delete(name),
  );
  return packed;
}

/** How an answer should be packed for whoever asks, or undefined when it goes as it is. */
export function choosePacking(
  request: FastifyRequest,
  type: unknown,
  length: number,
): Exclude<Packing, "message"> | undefined {
  if (length < WORTHWHILE || !SHRINKS.test(String(type))) return undefined;
  const accepted = String(request.headers["accept-encoding"] ?? "").split(/\s*,\s*/);
  return (["br", "gzip"] as const).find((packing) => accepted.includes(packing));
}

/** Packs answers that are made for a request; files come packed already. */
export async function packAnswer(request: FastifyRequest, reply: FastifyReply, payload: unknown): Promise<unknown> {
  if (typeof payload !== "string" || reply.hasHeader("content-encoding")) return payload;
  const data = Buffer.from(payload);
  const packing = choosePacking(request, reply.getHeader("content-type"), data.length);
  if (!packing) return payload;
  reply.header("content-encoding", packing).header("vary", "accept-encoding").removeHeader("content-length");
  return PACKERS[packing](data);
}
