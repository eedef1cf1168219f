import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, type Page, chromium, selectors } from "playwright-core";
import { buildApp } from "../../platform/build-app.ts";
import type { Database } from "../../platform/database.ts";
import { prepareContent } from "../../platform/prepare-content.ts";
import { createPlatform } from "../../platform/server.ts";

const root = join(import.meta.dirname, "..", "..");
selectors.setTestIdAttribute("data-test");

export interface TestSite {
  address: string;
  /** A page of its own session; whatever its console reports as an error lands in `errors`. */
  open(path: string, options?: { width?: number; height?: number }): Promise<Page>;
  errors: string[];
  /** What the platform printed, such as the mails it would send. */
  printed: string[];
  /** For what no person can bring about, such as the passing of time. */
  db: Database;
  close(): Promise<void>;
}

/** The built application with a platform and a database of its own, and a browser to look at it. */
export async function startSite(): Promise<TestSite> {
  const data = mkdtempSync(join(tmpdir(), "e2e-"));
  const printed: string[] = [];
  const errors: string[] = [];
  const app = await buildApp(root, () => {});
  const content = await prepareContent(join(root, ".data", "content"), () => {});
  const { server, db } = await createPlatform({ data, content, app, log: (line) => printed.push(line) });
  const address = await server.listen({ host: "127.0.0.1", port: 0 });
  const browser: Browser = await chromium.launch({
    executablePath: process.env["CHROME_BIN"] ?? "/usr/bin/chromium",
    args: ["--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist"],
  });
  return {
    address,
    errors,
    printed,
    db,
    async open(path, { width = 1280, height = 800 } = {}) {
      const context = await browser.newContext({ viewport: { width, height } });
      const page = await context.newPage();
      page.on("console", (message) => message.type() === "error" && errors.push(message.text()));
      page.on("pageerror", (error) => errors.push(error.message));
      await page.goto(new URL(path, address).href);
      return page;
    },
    async close() {
      await browser.close();
      await server.close();
      rmSync(data, { recursive: true, force: true });
    },
  };
}
