import { readFile, stat } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import type { Socket } from "node:net";
import type { WebSocket } from "@fastify/websocket";
import { withPath } from "./content/formats/buffers.ts";
import { fileBelow } from "./files.ts";
import { packOnce } from "./pack.ts";

const KEEP_ALIVE = "\u{1F37A}";
const KEEP_ALIVE_EVERY = 20_000;
/** Files that are read at the same time for one connection. */
const AT_ONCE = 32;
/** Bytes that may wait in the socket before the next file is read. */
const MOST_WAITING = 8 * 1024 * 1024;

/** Answers {"assets": [path …]} in this order: each path gets one frame, its JSON, its buffer or its error. */
export function serveAssets(
  socket: WebSocket,
  request: IncomingMessage,
  folder: string,
  toSource: (path: string) => string,
) {
  // A client that asks for a smaller window couldn't unpack what is packed for all.
  const unpacks = socket.extensions !== "" && !/server_max/.test(String(request.headers["sec-websocket-extensions"]));
  const queue: string[] = [];
  let busy = 0;
  let lastAnswer = Promise.resolve();
  const timer = setInterval(() => socket.send(KEEP_ALIVE, { compress: false }), KEEP_ALIVE_EVERY);
  socket.on("close", () => {
    clearInterval(timer);
    queue.length = 0;
  });
  socket.on("error", () => socket.close());
  socket.on("message", (data, isBinary) => {
    const paths = isBinary ? undefined : readPaths(String(data));
    if (!paths) return socket.close(1008, 'A text frame {"assets": [paths]} was expected');
    for (const path of paths) queue.push(path);
    next();
  });

  function next() {
    while (busy < AT_ONCE && queue.length) {
      busy++;
      lastAnswer = answer(queue.shift()!, lastAnswer);
      void lastAnswer.finally(() => {
        busy--;
        next();
      });
    }
  }

  async function answer(path: string, formerAnswer: Promise<void>) {
    const isBuffer = /^[^/]+\/(geometry|morphs)\//.test(path);
    const source = toSource(path);
    const file = fileBelow(folder, `${source}${isBuffer ? ".bin" : ".json"}`);
    try {
      if (!file) throw new Error("outside");
      const read = async () => {
        const bytes = await readFile(file);
        if (isBuffer) return source === path ? bytes : withPath(bytes, path);
        return Buffer.from(`{"id":${JSON.stringify(path)},"asset":${bytes.toString("utf8")}}`);
      };
      const { size, mtimeMs } = await stat(file);
      const message = await (unpacks ? packOnce("message", `${path} ${file} ${size} ${mtimeMs}`, read) : read());
      await formerAnswer;
      while (socket.bufferedAmount > MOST_WAITING && socket.readyState === socket.OPEN) {
        await new Promise((resolve) => setTimeout(resolve, 5));
      }
      if (!unpacks) socket.send(message, { binary: isBuffer });
      else if (socket.readyState === socket.OPEN) sendPacked(request.socket, message, isBuffer);
    } catch {
      await formerAnswer;
      socket.send(JSON.stringify({ id: path, error: "not found" }), { compress: false });
    }
  }
}

/** Writes a message as a frame of its own (RFC 6455 and 7692): the socket's `send` would deflate it for each client. */
function sendPacked(stream: Socket, message: Buffer, isBinary: boolean) {
  const [length, size] = message.length < 126 ? [message.length, 0] : message.length < 65_536 ? [126, 2] : [127, 8];
  const head = Buffer.alloc(2 + size);
  // The last frame of its message, deflated.
  head[0] = 0xc0 | (isBinary ? 2 : 1);
  head[1] = length;
  if (size) head.writeUIntBE(message.length, 2 + Math.max(0, size - 6), Math.min(size, 6));
  stream.cork();
  stream.write(head);
  stream.write(message);
  stream.uncork();
}

function readPaths(text: string): string[] | undefined {
  try {
    const { assets } = JSON.parse(text) as { assets?: unknown };
    return Array.isArray(assets) && assets.every((path) => typeof path === "string") ? assets : undefined;
  } catch {
    return undefined;
  }
}
