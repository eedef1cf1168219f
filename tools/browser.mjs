// Finds the browser that tests run in: CHROME_BIN, one on the path, Debian's package, the test tool's own download.
import { spawnSync } from "node:child_process";
import { accessSync, constants, existsSync } from "node:fs";
import { delimiter, join } from "node:path";
import { pathToFileURL } from "node:url";

const NAMES = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];
const MAC = "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome";

/**
 * A CHROME_BIN that names a missing file ends the process instead of falling through to the
 * search. After that, each step of the chain runs only if the one before gave undefined, so
 * nothing is installed while a browser can be found.
 */
export async function findBrowser(root) {
  const own = process.env.CHROME_BIN;
  if (own) {
    if (existsSync(own)) return own;
    fail(`CHROME_BIN names ${own}, which doesn't exist.`);
  }
  return (
    onPath() ??
    debian() ??
    (await download(root)) ??
    fail("No Chrome or Chromium was found and none could be installed.")
  );
}

function onPath() {
  // Names come before folders: "chromium" in the last folder of the path wins over "google-chrome"
  // in the first.
  for (const name of NAMES) {
    for (const folder of (process.env.PATH ?? "").split(delimiter)) {
      const file = join(folder, name);
      try {
        accessSync(file, constants.X_OK);
        return file;
      } catch {
        // not here
      }
    }
  }
  return existsSync(MAC) ? MAC : undefined;
}

function debian() {
  // Windows has no getuid, so the call gives undefined there and the step is skipped. Without
  // apt-get the spawn has status null, which skips it too.
  if (process.getuid?.() !== 0 || spawnSync("apt-get", ["--version"]).status !== 0) return undefined;
  console.log("Installing Debian's Chromium for the tests (once) …");
  const env = { ...process.env, DEBIAN_FRONTEND: "noninteractive" };
  spawnSync("apt-get", ["update", "-qq"], { stdio: "ignore", env });
  spawnSync("apt-get", ["install", "-y", "-qq", "chromium"], { stdio: ["ignore", "ignore", "inherit"], env });
  // The exit statuses above are not read: searching the path again tells whether the installation
  // worked.
  return onPath();
}

async function download(root) {
  const cli = join(root, "node_modules", "playwright-core", "cli.js");
  console.log("Downloading a browser for the tests (once) …");
  spawnSync(process.execPath, [cli, "install", "chromium"], { stdio: ["ignore", "ignore", "inherit"] });
  // Loaded only here, so a machine with a browser never needs this package. Windows paths with a
  // drive letter must become file URLs for import().
  const { chromium } = await import(pathToFileURL(join(root, "node_modules", "playwright-core", "index.mjs")).href);
  const file = chromium.executablePath();
  return existsSync(file) ? file : undefined;
}

function fail(reason) {
  console.error(
    `${reason} Install Chrome or Chromium, or put the path of one into CHROME_BIN, and run the command again.`,
  );
  process.exit(1);
}
