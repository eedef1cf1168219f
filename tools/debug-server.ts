import { join } from "node:path";
import { createServer, type InlineConfig, mergeConfig } from "vite";
import { LONG_STORIES, writeOfflineFiles } from "../platform/offline-files.ts";
import { makeContent } from "../platform/content/make.ts";
import { createPlatform } from "../platform/server.ts";

const PLATFORM_PATHS = ["/ws", "/search", "/content", "/cdb", "/tr", "/thumbs", "/media", "/umedia"];

export interface DebugServer {
  /** Ends with a slash. */
  address: string;
  /** The samples and what was added to them. */
  storyIds: string[];
  close(): Promise<void>;
}

/** Serves the pages of debug/ with everything they need: a local platform, and its stories as offline files. */
export async function serveDebugPages(config: InlineConfig): Promise<DebugServer> {
  const root = join(import.meta.dirname, "..");
  const data = process.env["DATA_DIR"] ?? join(root, ".data");
  const content = await makeContent(join(data, "content"), console.log);
  const { server: platform } = await createPlatform({ data, content, log: console.log });
  const target = await platform.listen({ host: "127.0.0.1", port: 0 });
  const files = join(data, "debug-files");
  const storyIds = writeOfflineFiles(content, join(files, "offline"), LONG_STORIES);
  const common: InlineConfig = {
    root: join(root, "debug"),
    configFile: false,
    publicDir: files,
    // A file that is missing is told as missing, not answered with the start page.
    appType: "mpa",
    cacheDir: join(root, ".cache", "vite"),
    resolve: {
      alias: {
        // The longer ones first: an alias also stands for the start of a path.
        "@engine/assets": join(root, "engine/assets.ts"),
        "@engine/extras": join(root, "engine/extras.ts"),
        "@engine": join(root, "engine/index.ts"),
        "@app": join(root, "app"),
      },
    },
    server: {
      host: "127.0.0.1",
      fs: { allow: [root] },
      proxy: {
        ...Object.fromEntries(PLATFORM_PATHS.map((path) => [`^${path}/`, { target }])),
        "/assets/ws3": { target, ws: true },
      },
    },
  };
  const pages = await createServer(mergeConfig(common, config));
  await pages.listen();
  return {
    address: pages.resolvedUrls!.local[0],
    storyIds,
    close: async () => void (await Promise.all([pages.close(), platform.close()])),
  };
}
