// The first step of every command: runs on whatever Node the machine has, installs what is missing, then hands over to
// the project's own Node.
import { spawn, spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { findBrowser } from "./browser.mjs";

const root = join(dirname(fileURLToPath(import.meta.url)), "..");
const [command, ...args] = process.argv.slice(2);

const commands = {
  start: () => node("platform/start.ts", args),
  test: () => withBrowser(() => node("tools/test.ts", args)),
  unit: () => withBrowser(() => node("node_modules/@angular/cli/bin/ng.js", ["test", ...args])),
  e2e: () =>
    withBrowser(() =>
      node("--test", [
        "--test-concurrency=2",
        "--test-global-setup=tests/e2e/prepare.ts",
        ...(args.length ? args : ["tests/e2e/*.test.ts"]),
      ]),
    ),
};

if (!commands[command]) {
  console.error(`run.mjs: unknown command "${command}"; known are ${Object.keys(commands).join(", ")}`);
  process.exit(2);
}
install();
await commands[command]();

/** Packages are there when they came from the same lock file; a checkout may change its date, not its text. */
function install() {
  const lock = createHash("sha1")
    .update(readFileSync(join(root, "package-lock.json")))
    .digest("hex");
  const stamp = join(root, "node_modules", ".lock-stamp");
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === lock) return;
  console.log("Installing packages (once, about a minute) …");
  const { status } = spawnSync("npm", ["ci", "--no-audit", "--no-fund", "--loglevel=error"], {
    cwd: root,
    stdio: ["ignore", "inherit", "inherit"],
    shell: process.platform === "win32",
  });
  if (status !== 0) {
    console.error("The packages could not be installed: the lines above say why. Mend that and run the command again.");
    process.exit(status ?? 1);
  }
  writeFileSync(stamp, lock);
}

async function withBrowser(next) {
  process.env.CHROME_BIN = await findBrowser(root);
  return next();
}

/** Runs a file on the project's own Node and ends with its exit code; whatever ends this process ends it too. */
function node(file, rest) {
  const own = join(root, "node_modules", ".bin", process.platform === "win32" ? "node.cmd" : "node");
  const path = join(root, "node_modules", ".bin") + (process.platform === "win32" ? ";" : ":") + process.env.PATH;
  const child = spawn(own, [file, ...rest], { cwd: root, stdio: "inherit", env: { ...process.env, PATH: path } });
  for (const signal of ["SIGTERM", "SIGHUP"]) process.on(signal, () => child.kill(signal));
  // A terminal sends Ctrl+C to both; a signal that only this process got is handed on a moment later.
  process.once("SIGINT", () => {
    process.on("SIGINT", () => {});
    setTimeout(() => child.kill("SIGINT"), 1500);
  });
  // npm's shell ends at a signal without handing it on: whoever loses it this way ends as well.
  const parent = process.ppid;
  const isOrphan = () => process.env.npm_lifecycle_event && process.ppid !== parent;
  setInterval(() => isOrphan() && child.kill("SIGTERM"), 1000).unref();
  child.on("exit", (code, signal) => process.exit(code ?? (signal === "SIGINT" ? 130 : 1)));
}
