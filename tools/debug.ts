// Serves the pages of debug/ with everything they need from the local platform: npm run debug
import { join } from "node:path";
import { createServer } from "vite";
import { writeOfflineFiles } from "../platform/offline-files.ts";
import { prepareContent } from "../platform/prepare-content.ts";
import { createPlatform } from "../platform/server.ts";

const root = join(import.meta.dirname, "..");
const data = process.env["DATA_DIR"] ?? join(root, ".data");
const port = Number(process.env["PORT"] ?? 4301);
const content = await prepareContent(join(data, "content"), console.log);
const { server } = await createPlatform({ data, content, log: console.log });
const target = await server.listen({ host: "127.0.0.1", port: 0 });
const paths = ["/ws", "/search", "/content", "/cdb", "/tr", "/thumbs", "/media", "/umedia"];
const files = join(data, "debug-files");
writeOfflineFiles(content, join(files, "offline"));

const pages = await createServer({
  root: join(root, "debug"),
  configFile: false,
  publicDir: files,
  // A file that is missing is told as missing, not answered with the start page.
  appType: "mpa",
  cacheDir: join(root, ".cache", "vite"),
  resolve: { alias: { "@engine": join(root, "engine/index.ts"), "@app": join(root, "app") } },
  server: {
    host: "127.0.0.1",
    port,
    fs: { allow: [root] },
    proxy: {
      ...Object.fromEntries(paths.map((path) => [`^${path}/`, { target }])),
      "/assets/ws3": { target, ws: true },
    },
  },
});
await pages.listen();
console.log(`Debug pages: http://127.0.0.1:${pages.config.server.port}/`);
