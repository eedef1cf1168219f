import assert from "node:assert/strict";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach } from "node:test";
import { type Browser, type BrowserContext, type Page, chromium, selectors } from "playwright-core";
import { buildApp } from "../../platform/build-app.ts";
import type { Database } from "../../platform/database.ts";
import { type Edition, getEditionSettings } from "../../platform/editions.ts";
import { makeContent } from "../../platform/content/make.ts";
import { createPlatform } from "../../platform/server.ts";

const root = join(import.meta.dirname, "..", "..");
selectors.setTestIdAttribute("data-test");

export const PASSWORD = "anatomy-demo";

/** Each page has a session of its own. `edition` and `native` choose the application that it gets. */
export interface PageOptions extends Edition {
  width?: number;
  height?: number;
  touch?: boolean;
  /** Stops animations: without a graphics card a beating heart takes a whole processor. */
  reducedMotion?: boolean;
}

export interface TestSite {
  address: string;
  /** A blank page, for tests that add routes or scripts before the first request. */
  newPage(options?: PageOptions): Promise<Page>;
  open(path: string, options?: PageOptions): Promise<Page>;
  /** Opens a page as a signed-in user: a demo account's name ("creator") or a whole e-mail address. */
  openAs(user: string, path: string, options?: PageOptions): Promise<Page>;
  /** Names console errors that the running test provokes. Any other one fails the test. */
  expectErrors(...patterns: RegExp[]): void;
  /** What the platform printed, such as the mails it would send. */
  printed: string[];
  /** For what no user can bring about, such as the passing of time. */
  db: Database;
  close(): Promise<void>;
}

const errors: string[] = [];
const expectedErrors: RegExp[] = [];
const contexts: BrowserContext[] = [];

// Applies to every test of a file that imports this one. Pages left open would slow the next test down.
afterEach(async () => {
  const expected = expectedErrors.splice(0);
  const unexpected = errors.filter((text) => !expected.some((pattern) => pattern.test(text)));
  // A request that a route still answers would fail together with its page, and the test file with it.
  const pages = contexts.flatMap((context) => context.pages());
  await Promise.all(pages.map((page) => page.unrouteAll({ behavior: "ignoreErrors" })));
  await Promise.all(contexts.splice(0).map((context) => context.close()));
  errors.length = 0;
  assert.deepEqual(unexpected, [], "Console errors that the test didn't name");
});

export interface SiteOptions extends Edition {
  /** Folder of another build than the local one. */
  app?: string;
}

/** The built application with a platform and a database of its own, and a browser to look at it. */
export async function startSite(options: SiteOptions = {}): Promise<TestSite> {
  const data = mkdtempSync(join(tmpdir(), "e2e-"));
  const printed: string[] = [];
  const { server, db } = await createPlatform({
    data,
    app: options.app ?? (await buildApp(root, () => {})),
    content: await makeContent(join(root, ".data", "content")),
    settings: getEditionSettings(options),
    log: (line) => printed.push(line),
  });
  const address = await server.listen({ host: "127.0.0.1", port: 0 });
  const browser = await chromium.launch({
    executablePath: process.env["CHROME_BIN"] ?? "/usr/bin/chromium",
    args: ["--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist"],
  });
  return {
    address,
    printed,
    db,
    newPage: (options) => newPage(browser, options),
    async open(path, options) {
      const page = await newPage(browser, options);
      await page.goto(new URL(path, address).href);
      return page;
    },
    async openAs(user, path, options) {
      const page = await newPage(browser, options);
      const email = user.includes("@") ? user : `${user}@example.org`;
      const answer = await page.request.post(`${address}/ws/user/sign/in`, { data: { email, password: PASSWORD } });
      assert.equal(answer.status(), 200, `Signing in as ${email}`);
      await page.goto(new URL(path, address).href);
      return page;
    },
    expectErrors: (...patterns) => void expectedErrors.push(...patterns),
    async close() {
      await browser.close();
      await server.close();
      rmSync(data, { recursive: true, force: true });
    },
  };
}

async function newPage(browser: Browser, options: PageOptions = {}): Promise<Page> {
  const { width = 1280, height = 800, touch = false, reducedMotion, edition, native } = options;
  const context = await browser.newContext({
    viewport: { width, height },
    hasTouch: touch,
    reducedMotion: reducedMotion ? "reduce" : "no-preference",
  });
  contexts.push(context);
  // Without a graphics card the first pictures take their time.
  context.setDefaultTimeout(90_000);
  if (edition || native)
    await context.addInitScript(`window.KV_SETTINGS = ${JSON.stringify(getEditionSettings(options))}`);
  context.on("console", (message) => {
    if (message.type() === "error") errors.push(`${message.text()} (${message.location().url})`);
  });
  context.on("weberror", (error) => errors.push(error.error().message));
  return context.newPage();
}
