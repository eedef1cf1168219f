// The first step of the commands in package.json: runs on whatever Node the machine has, installs what is missing, then
// lets the project's own Node run the tests or the file that is named.
import { spawn, spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import fs, { existsSync, mkdirSync, readFileSync, statSync, utimesSync, writeFileSync } from "node:fs";
import { delimiter, dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

const root = join(dirname(fileURLToPath(import.meta.url)), "..");
const stamp = join(root, "node_modules", ".installed");
const packageList = join(root, "node_modules", ".package-lock.json");
/** The project's own Node, which doesn't exist for every machine: there the machine's serves. */
const ownNode = join(root, "node_modules", "node", "bin");
process.env.PATH = ownNode + delimiter + process.env.PATH;
/** Stands there while npm changes a finished installation. */
const unfinished = join(root, "node_modules", ".unfinished");
const [command, ...args] = process.argv.slice(2);

const tests = {
  test: ["tools/test.ts", ...args],
  unit: ["node_modules/@angular/cli/bin/ng.js", "test", ...args],
  e2e: [
    "--test",
    "--test-concurrency=2",
    "--test-global-setup=tests/e2e/prepare.ts",
    ...(args.length ? args : ["tests/e2e/*.test.ts"]),
  ],
};

// This file keeps to a syntax and to imports that Node 12 knows, so that an old one can say this.
if (parseInt(process.versions.node) < 18) fail(`Node.js 18 or later is needed, but this is ${process.version}.`);
void main();

async function main() {
  await install();
  const file = tests[command] ? ["--import", "./tools/use-browser.ts", ...tests[command]] : [command, ...args];
  process.exit(await run("node", file));
}

async function install() {
  if (isInstalled()) return;
  const unlock = await lock();
  if (!isInstalled()) await installPackages();
  unlock();
}

function isInstalled() {
  return isFinished() && read(stamp) === hashPackages();
}

/** Whether npm has come to its end, also by hand: its list of the packages comes last. */
function isFinished() {
  return existsSync(packageList) && !existsSync(unfinished) && (existsSync(ownNode) || canBuild());
}

/** Whether the build's own rule takes the machine's Node. */
function canBuild() {
  const rule = 'require("semver").satisfies(process.version, require("@angular/cli/package.json").engines.node)';
  return String(spawnSync("node", ["-p", rule], { cwd: root }).stdout).trim() === "true";
}

async function installPackages() {
  if (process.platform === "win32" && /[&%^]/.test(root)) {
    fail(`npm can't install packages in a folder with "&", "%" or "^" in its path. Rename it and try again: ${root}`);
  }
  console.log("Installing packages (once, about a minute) …");
  const options = ["--include=dev", "--include=optional", "--no-audit", "--no-fund", "--loglevel=error"];
  const check = (code) =>
    code && fail("The packages could not be installed: the lines above say why. Mend that and try again.", code);
  // npm removes an optional package whose new version it can't fetch: the project would be left without its own Node.
  // Its program comes in a second package, which an install script fetches.
  const { node } = JSON.parse(read(join(root, "package.json"))).optionalDependencies;
  const installed = read(join(root, "node_modules", "node", "package.json"));
  if (installed && !installed.includes(`"${node}"`)) {
    const { platform, arch } = process;
    const system = { win32: "win", darwin: arch === "arm64" ? "bin-darwin" : "darwin" }[platform] || platform;
    const packages = [`node@${node}`, `node-${system}-${arch}@${node}`];
    check(await run("npm", ["cache", "add", ...packages, "--fetch-retries=0", "--loglevel=error"]));
  }
  // npm leaves out optional packages that don't fit the Node it runs on; the second time that is the project's own.
  // That one runs npm's file: the command may choose another Node than the path's, as it does on Windows.
  const npmFile = process.env.npm_execpath || "";
  for (let round = 0; round < 2; round++) {
    // "ci" begins by deleting what is there: without a connection, a version that worked would be gone.
    const isUpdate = isFinished();
    if (isUpdate) writeFileSync(unfinished, "");
    const line = [...(isUpdate ? ["install", "--no-save"] : ["ci"]), ...options];
    const code = await (round && npmFile.endsWith("npm-cli.js") ? run("node", [npmFile, ...line]) : run("npm", line));
    // An npm that fails puts everything back; one that is killed doesn't, and ends this process.
    if (isUpdate) fs.rmSync(unfinished);
    check(code);
    if (!isFinished()) {
      fail(
        existsSync(dirname(ownNode))
          ? "The project's own Node.js is missing, because npm is set to run no install scripts. " +
              "Allow them (npm config set ignore-scripts false) and try again."
          : "The project's own Node.js can't be installed here, and this machine's is too old for the build: " +
              "install the newest Node.js 24 and try again.",
      );
    }
  }
  if (isIncomplete()) fail("Some packages could not be downloaded. Check the connection and try again.");
  writeFileSync(stamp, hashPackages());
}

/** Whether a package for this system is missing: npm leaves out an optional one that it can't fetch, without an error. */
function isIncomplete() {
  const [wanted, listed] = [join(root, "package-lock.json"), packageList].map(
    (file) => JSON.parse(read(file)).packages,
  );
  // Some versions of npm also list what they have left out.
  const installed = Object.keys(listed).filter((path) => !listed[path].ideallyInert);
  // One that doesn't run on this system, such as lmdb with an old glibc, is left out together with its own packages.
  const named = new Set(installed.flatMap((path) => Object.keys(listed[path].optionalDependencies || {})));
  const isMissing = (path) => named.has(path.split("node_modules/").pop()) && !installed.includes(path);
  const libc = process.report.getReport().header.glibcVersionRuntime ? "glibc" : "musl";
  const system = { os: process.platform, cpu: process.arch, libc };
  const fits = (entry) => Object.keys(system).every((key) => !entry[key] || entry[key].includes(system[key]));
  // Packages for every system may be there only for one that is left out.
  return Object.keys(wanted).some((path) => wanted[path].os && fits(wanted[path]) && isMissing(path));
}

/** Waits while another command installs: both would write into the same folder. Resolves with what ends the lock. */
async function lock() {
  const folder = join(root, ".cache", "installing");
  mkdirSync(dirname(folder), { recursive: true });
  let lastBeat = 0;
  let missedBeats = 0;
  while (!createFolder(folder)) {
    if (!lastBeat) console.log("Another command is installing the packages: waiting for it …");
    await new Promise((resolve) => setTimeout(resolve, 1000));
    const { mtimeMs: beat = 1 } = statSync(folder, { throwIfNoEntry: false }) || {};
    missedBeats = beat === lastBeat ? missedBeats + 1 : 0;
    lastBeat = beat;
    // Its owner was killed before it could tidy up.
    if (missedBeats > 10) fs.rmSync(folder, { recursive: true, force: true });
  }
  const heart = setInterval(() => existsSync(folder) && utimesSync(folder, new Date(), new Date()), 1000);
  const unlock = () => {
    clearInterval(heart);
    process.off("exit", unlock);
    fs.rmSync(folder, { recursive: true, force: true });
  };
  process.on("exit", unlock);
  return unlock;
}

function createFolder(path) {
  try {
    mkdirSync(path);
    return true;
  } catch (error) {
    if (error.code === "EEXIST") return false;
    throw error;
  }
}

/** Stands for what should be installed and what is: npm run by hand, on another Node, may have removed packages. */
function hashPackages() {
  const files = [join(root, "package-lock.json"), packageList];
  return createHash("sha1").update(files.map(read).join()).digest("hex");
}

function read(file) {
  return existsSync(file) ? readFileSync(file, "utf8") : "";
}

/** Runs a program; whatever ends this process ends it too. */
function run(program, rest) {
  const child = spawn(program, rest, {
    cwd: root,
    stdio: "inherit",
    // There npm is a script of the shell, which would also take quotes and blanks out of a test's name.
    shell: process.platform === "win32" && program === "npm",
  });
  const end = (signal) => child.kill(signal);
  process.on("SIGTERM", end).on("SIGHUP", end);
  // A terminal sends Ctrl+C to both; a signal that only this process got is handed on a moment later.
  process.on("SIGINT", (signal) => setTimeout(end, 1500, signal));
  // npm's shell ends at a signal without handing it on: whoever loses it this way ends as well.
  const parent = process.ppid;
  const isOrphan = () => process.env.npm_lifecycle_event && process.ppid !== parent;
  const watch = setInterval(() => isOrphan() && end("SIGTERM"), 1000);
  return new Promise((resolve) => {
    child.on("exit", (code, signal) => {
      if (signal) process.exit(signal === "SIGINT" ? 130 : 1);
      clearInterval(watch);
      for (const name of ["SIGTERM", "SIGHUP", "SIGINT"]) process.removeAllListeners(name);
      resolve(code);
    });
  });
}

function fail(reason, code = 1) {
  console.error(reason);
  process.exit(code);
}
