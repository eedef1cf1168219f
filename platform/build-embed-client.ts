import { join } from "node:path";
import { buildSync } from "esbuild";

const ENTRY = join(import.meta.dirname, "..", "app", "publish", "embed-client", "classic-script.ts");

/** Adds the embed API's client to a build: one classic script under a name that embedding pages can rely on. */
export function buildEmbedClient(folder: string): void {
  buildSync({
    entryPoints: [ENTRY],
    outfile: join(folder, "xandu-api.js"),
    bundle: true,
    format: "iife",
    target: "es2018",
    minify: true,
    tsconfigRaw: {},
  });
}
