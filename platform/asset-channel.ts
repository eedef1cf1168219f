import { readFile } from "node:fs/promises";
import type { WebSocket } from "@fastify/websocket";
import { withPath } from "./content/formats/buffers.ts";
import { fileBelow } from "./files.ts";

const KEEP_ALIVE = "\u{1F37A}";
const KEEP_ALIVE_EVERY = 20_000;
/** Files that are read at the same time for one connection. */
const AT_ONCE = 32;
/** Bytes that may wait in the socket before the next file is read. */
const MOST_WAITING = 8 * 1024 * 1024;

/** Answers {"assets": [path …]}: each path gets one frame, its JSON, its buffer or its error. */
export function serveAssets(socket: WebSocket, folder: string, toSource: (path: string) => string) {
  const queue: string[] = [];
  let busy = 0;
  const timer = setInterval(() => socket.send(KEEP_ALIVE), KEEP_ALIVE_EVERY);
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
      void answer(queue.shift()!).finally(() => {
        busy--;
        next();
      });
    }
  }

  async function answer(path: string) {
    const isBuffer = /^[^/]+\/(geometry|morphs)\//.test(path);
    const source = toSource(path);
    const file = fileBelow(folder, `${source}${isBuffer ? ".bin" : ".json"}`);
    try {
      if (!file) throw new Error("outside");
      const bytes = await readFile(file);
      while (socket.bufferedAmount > MOST_WAITING && socket.readyState === socket.OPEN) {
        await new Promise((resolve) => setTimeout(resolve, 5));
      }
      if (isBuffer) socket.send(source === path ? bytes : withPath(bytes, path), { binary: true });
      else socket.send(`{"id":${JSON.stringify(path)},"asset":${bytes.toString("utf8")}}`);
    } catch {
      socket.send(JSON.stringify({ id: path, error: "not found" }));
    }
  }
}

function readPaths(text: string): string[] | undefined {
  try {
    const { assets } = JSON.parse(text) as { assets?: unknown };
    return Array.isArray(assets) && assets.every((path) => typeof path === "string") ? assets : undefined;
  } catch {
    return undefined;
  }
}
