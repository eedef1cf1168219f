// Compiles every program of the shader option matrix in a real browser: npm run shaders:matrix
import { build } from "esbuild";
import { chromium } from "playwright-core";
import { findBrowser } from "./browser.mjs";

/**
 * Describes the globals that the bundled page script sets; it is only a cast, so nothing checks it
 * at run time. The closing count subtracts the messages from programCount, so checkPrograms must
 * return at most one message per program.
 */
interface MatrixWindow {
  programCount: number;
  checkPrograms: (start: number, end: number) => string[];
}

const BATCH = 100;
/** Errors repeat from program to program: the first few tell the story. */
const SHOWN = 5;

/**
 * The bundle stays in memory as outputFiles, and the iife format lets it run as a plain script
 * tag.
 */
const { outputFiles } = await build({
  entryPoints: ["debug/shaders/matrix-page.ts"],
  bundle: true,
  write: false,
  format: "iife",
  target: "es2022",
});

const browser = await chromium.launch({
  executablePath: await findBrowser("."),
  args: ["--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist"],
});
const problems: string[] = [];
try {
  const page = await browser.newPage();
  await page.addScriptTag({ content: outputFiles[0].text });
  const count = await page.evaluate(() => (globalThis as unknown as MatrixWindow).programCount);
  // With 250 programs the ranges start at 0, 100 and 200, and the last one ends at 300: only the
  // progress line clamps the end, so checkPrograms has to accept one past the count.
  for (let start = 0; start < count; start += BATCH) {
    const found = await page.evaluate(
      ([from, to]) => (globalThis as unknown as MatrixWindow).checkPrograms(from, to),
      [start, start + BATCH],
    );
    // push returns the new length, so the limit holds across batches; later problems are still
    // counted for the exit code.
    for (const problem of found) if (problems.push(problem) <= SHOWN) console.error(`\n${problem}\n`);
    if (process.stdout.isTTY) process.stdout.write(`\r${Math.min(start + BATCH, count)} of ${count} programs`);
  }
  console.log(`\n${count - problems.length} of ${count} shader programs compile and link.`);
} finally {
  await browser.close();
}
process.exit(problems.length > 0 ? 1 : 0);
