/*
 * Builds the web application into dist/<configuration> and skips the work while its inputs are
 * unchanged. A hash over the path, time and size of each source file is compared with a stamp that
 * the last complete build left in the output folder. When they differ, the Angular build runs in a
 * child process, two further steps change its output in place, and the new stamp is written last.
 * A build that fails on the way therefore leaves no stamp, and the next call starts again.
 */
import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { glob, stat } from "node:fs/promises";
import { join } from "node:path";
import { preloadViewer } from "./preload-viewer.ts";
import { buildEmbedClient } from "./build-embed-client.ts";

/**
 * Patterns relative to the root. A file that affects the output but matches none of them can
 * change without causing a new build.
 */
const SOURCES = [
  "app/**/*",
  "engine/**/*",
  "assets/**/*",
  "angular.json",
  "package-lock.json",
  "tsconfig*.json",
  ".postcssrc.json",
  // They change what the build has written.
  "platform/preload-viewer.ts",
  "platform/build-embed-client.ts",
];

/** Builds the application, by default for the local platform, unless the last build was made from the same files. */
export async function buildApp(
  root: string,
  log: (line: string) => void,
  configuration: "local" | "production" = "local",
): Promise<string> {
  const folder = join(root, "dist", configuration);
  // Inside the folder, so that another build into it takes the stamp away.
  const stampFile = join(folder, ".stamp");
  // Taken before the build: a source saved while it runs differs from this stamp, so the next call
  // builds again.
  const stamp = await stampOf(root);
  if (existsSync(join(folder, "index.html")) && existsSync(stampFile) && readFileSync(stampFile, "utf8") === stamp)
    return folder;
  log("Building the application …");
  // The old stamp goes first. If the build then fails halfway, going back to the old sources can't
  // make the half-written folder pass as current.
  rmSync(stampFile, { force: true });
  await run(root, ["node_modules/@angular/cli/bin/ng.js", "build", "--configuration", configuration]);
  preloadViewer(folder);
  buildEmbedClient(folder);
  writeFileSync(stampFile, stamp);
  return folder;
}

async function stampOf(root: string): Promise<string> {
  const hash = createHash("sha1");
  for (const pattern of SOURCES) {
    const files: string[] = [];
    // Specs are left out, so editing a test doesn't cause a build.
    for await (const file of glob(pattern, { cwd: root })) if (!file.endsWith(".spec.ts")) files.push(file);
    // The order in which glob finds files isn't fixed, and the hash depends on order.
    for (const file of files.sort()) {
      const { mtimeMs, size } = await stat(join(root, file));
      // Contents aren't read, which keeps the check quick; touching a file without changing it is
      // enough for a new build.
      hash.update(`${file} ${mtimeMs} ${size}\n`);
    }
  }
  return hash.digest("hex");
}

function run(root: string, args: string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    // Runs under the same Node binary as this process. Without stdin the build can't stop to wait
    // for an answer.
    const child = spawn(process.execPath, args, { cwd: root, stdio: ["ignore", "pipe", "pipe"] });
    let output = "";
    child.stdout.on("data", (part) => (output += part));
    child.stderr.on("data", (part) => (output += part));
    process.once("exit", () => child.kill());
    // "close" comes after both streams have ended, so the error holds the whole output. A child
    // ended by a signal has the code null and counts as failed too.
    child.on("close", (code) => {
      if (code === 0) resolve();
      else reject(new Error(`The application could not be built:\n${output}`));
    });
  });
}
