// Everything that must hold before a change lands, with one closing line that counts it.
import { spawn } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { availableParallelism, tmpdir } from "node:os";
import { join } from "node:path";

interface Result {
  passed: number;
  failed: number;
}

const ng = "node_modules/@angular/cli/bin/ng.js";
/** Test files that run side by side: a browser that draws by software keeps two to three cores busy. */
const browsers = Math.max(1, Math.round(availableParallelism() * 0.4));
/**
 * A fresh folder for each run, so a report left by an earlier run can't be read as this one's.
 */
const results = mkdtempSync(join(tmpdir(), "anatomy-test-"));
/**
 * Only together adds to this; the closing line and the exit code both come from it.
 */
let total: Result = { passed: 0, failed: 0 };

/** A step that is one check: it passes or it fails. */
async function check(name: string, args: string[]): Promise<Result> {
  const started = Date.now();
  const { code, output } = await run(args);
  // A process ended by a signal has the code null, which counts as a failure too.
  const ok = code === 0;
  report(name, ok, started, ok ? "" : output);
  return { passed: ok ? 1 : 0, failed: ok ? 0 : 1 };
}

/** A step that runs many tests and says how many of them passed. */
async function suite(name: string, args: string[], count: (output: string) => Result): Promise<Result> {
  const started = Date.now();
  const { code, output } = await run(args);
  let result: Result = { passed: 0, failed: 0 };
  // count throws when the report is missing or has no summary. The result then stays at zero
  // passed, which makes the step fail below instead of ending the whole run.
  try {
    result = count(output);
  } catch (error) {
    console.error(`${name}: the results could not be read: ${String(error)}`);
  }
  // Requiring at least one passed test makes a run that found no tests fail, even with exit code
  // 0.
  const ok = code === 0 && result.failed === 0 && result.passed > 0;
  // Keeps a failed step visible in the total: 12 passed, 0 failed and exit code 1 become 12
  // passed, 1 failed.
  if (!ok && result.failed === 0) result.failed = 1;
  report(`${name}: ${result.passed} passed, ${result.failed} failed`, ok, started, ok ? "" : output);
  return result;
}

/**
 * Runs a script with the same Node.js binary, so the first argument is the script or a Node.js
 * switch. A non-zero exit code still resolves; check and suite judge it.
 */
function run(args: string[]): Promise<{ code: number | null; output: string }> {
  return new Promise((resolve) => {
    const child = spawn(process.execPath, args, {
      stdio: ["ignore", "pipe", "pipe"],
      env: { ...process.env, CI: "true" },
    });
    const parts: Buffer[] = [];
    child.stdout.on("data", (part: Buffer) => parts.push(part));
    child.stderr.on("data", (part: Buffer) => parts.push(part));
    // close comes after both streams have ended, so no output is lost. Joining the buffers before
    // decoding keeps a character whole when it is split between two parts.
    child.on("close", (code) => resolve({ code, output: Buffer.concat(parts).toString() }));
  });
}

/**
 * started is a Date.now() value in milliseconds. Callers pass an empty output for a step that
 * passed, so only failures print their log.
 */
function report(line: string, ok: boolean, started: number, output: string) {
  console.log(`${ok ? "✓" : "✗"} ${line} (${((Date.now() - started) / 1000).toFixed(1)} s)`);
  if (output) console.log(output.length > 40000 ? `…${output.slice(-40000)}` : output);
}

interface UnitResults {
  numPassedTests: number;
  numFailedTests: number;
  numFailedTestSuites: number;
  testResults: {
    name: string;
    message?: string;
    assertionResults: { status: string; fullName: string; failureMessages: string[] }[];
  }[];
}

/** Counts the unit tests, and names those that failed: of a long report only the end is printed. */
function vitestCount(file: string): (output: string) => Result {
  // Ignores the printed output and reads the JSON file instead. suite calls this after the process
  // has closed, when the report is complete.
  return () => {
    const results = JSON.parse(readFileSync(file, "utf8")) as UnitResults;
    for (const { name, message, assertionResults } of results.testResults) {
      if (message) console.log(`✗ ${name}: ${message}`);
      for (const { status, fullName, failureMessages } of assertionResults) {
        if (status === "failed") console.log(`✗ ${name}: ${fullName}\n${failureMessages.join("\n")}`);
      }
    }
    const { numPassedTests: passed, numFailedTests: failed, numFailedTestSuites: suites } = results;
    // A test file that breaks before its tests run has no failed tests, only a failed suite: 0
    // tests and 2 suites give 2. With 3 failed tests and 1 failed suite the result is 3, so
    // nothing counts twice.
    return { passed, failed: failed || suites };
  };
}

function nodeCount(output: string): Result {
  // Accepts summary lines such as "# pass 12" and "ℹ pass 12". A missing line gives NaN, which
  // carries through the sums, so the single test below catches any of the three.
  const read = (word: string) => Number(new RegExp(`^(?:#|ℹ) ${word} (\\d+)`, "m").exec(output)?.[1] ?? Number.NaN);
  const result = { passed: read("pass"), failed: read("fail") + read("cancelled") };
  if (Number.isNaN(result.passed + result.failed)) throw new Error("no summary was printed");
  return result;
}

/**
 * The steps are already running when they arrive here; this waits for the whole group, then adds
 * up the results one by one.
 */
async function together(steps: Promise<Result>[]) {
  for (const { passed, failed } of await Promise.all(steps)) {
    total = { passed: total.passed + passed, failed: total.failed + failed };
  }
}

const unitResults = join(results, "unit.json");
// Each group starts only when the one before it has finished. A failed step still resolves with
// its counts, so later groups run anyway and the closing line covers them all.
await together([
  check("formatting", ["node_modules/prettier/bin/prettier.cjs", "--check", "--cache", "--log-level=warn", "."]),
  check("lint", [
    "node_modules/eslint/bin/eslint.js",
    "--cache",
    "--cache-location=.cache/eslint",
    "--max-warnings=0",
    ".",
  ]),
  check("types", ["node_modules/typescript-native/bin/tsc", "-p", "tsconfig.json"]),
  check("types of the platform", ["node_modules/typescript-native/bin/tsc", "-p", "platform/tsconfig.json"]),
  check("translations", ["tools/i18n.ts", "--check"]),
  suite("platform", ["--test", "platform/**/*.test.ts"], nodeCount),
]);
// The output file and vitestCount must get the same path, as the counts come from that file.
await together([
  suite(
    "unit",
    [ng, "test", "--reporters=default", "--reporters=json", `--output-file=${unitResults}`],
    vitestCount(unitResults),
  ),
  check("production build, local build and sample content", ["tests/e2e/prepare.ts"]),
]);
// Runs alone, after the builds and sample content are done. On 8 cores, 8 * 0.4 = 3.2 rounds to 3
// test files at once; on one core the lower bound gives 1.
await together([suite("end to end", ["--test", `--test-concurrency=${browsers}`, "tests/e2e/*.test.ts"], nodeCount)]);

rmSync(results, { recursive: true, force: true });
console.log(`${total.passed} passed, ${total.failed} failed`);
// Setting exitCode instead of calling process.exit lets pending output be written before the
// process ends.
process.exitCode = total.failed ? 1 : 0;
