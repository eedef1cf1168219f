import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";

const ENTRY = /src="(main-[\w-]+\.js)"/;
const VIEWER_PATH = /\/(view|viewer\/?|widgets\/[^/]+\/?)$/;
const LATER_IMPORT = /\bimport\(["'`]\.\/([\w-]+\.js)["'`]\)/g;
const STATIC_IMPORT = /\b(?:import|from)\s*["'`]\.\/([\w-]+\.js)["'`]/g;

/**
 * Lets the start page of a build ask for all of the viewer's first code at once. Left alone, a browser learns of each
 * file only from the one that imports it, five round trips deep. That code is what the entry file imports on demand.
 */
export function preloadViewer(folder: string): void {
  const page = join(folder, "index.html");
  const html = readFileSync(page, "utf8");
  const entry = ENTRY.exec(html)?.[1];
  if (!entry) throw new Error(`${page} names no entry file "main-….js".`);
  const importsOf = (file: string, kind: RegExp) =>
    [...readFileSync(join(folder, file), "utf8").matchAll(kind)].map(([, name]) => name!);

  const files = new Set(importsOf(entry, LATER_IMPORT));
  for (const file of files) for (const name of importsOf(file, STATIC_IMPORT)) files.add(name);
  files.delete(entry);
  const script = `if (${VIEWER_PATH}.test(location.pathname)) for (const href of ${JSON.stringify([entry, ...files])})
    document.head.append(Object.assign(document.createElement("link"), { rel: "modulepreload", href }));`;
  // Before the styles, which a script would wait for.
  writeFileSync(page, html.replace("<script nomodule", `<script>${script}</script>$&`));
}
