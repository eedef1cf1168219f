import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";
import { ServiceError } from "../errors.ts";
import type { Platform } from "../server.ts";

const BROWSERS = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];
/** Never asked over the network: the page and its pictures are handed to the browser. */
const PAGE = "http://document.invalid/";

const badge = (color: string, path: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="12" height="12" viewBox="0 0 12 12"><circle cx="6" cy="6" r="6" fill="${color}"/><path d="${path}" fill="none" stroke="#fff" stroke-width="1.5"/></svg>`;

const pictures: Record<string, string> = {
  [`${PAGE}correct.svg`]: badge("#16a34a", "M3.2 6.3 5.2 8.2 8.8 4.2"),
  [`${PAGE}incorrect.svg`]: badge("#dc2626", "M4 4 8 8M8 4 4 8"),
};

/** Prints pages as PDF files, with the browser of this machine. */
export function documentRoutes({ server }: Platform) {
  void server.register(async (scope) => {
    scope.addContentTypeParser("text/html", { parseAs: "string" }, (_request, text, done) => done(null, text));
    scope.post("/ws/mc/pdf", async (request, reply) => {
      const bytes = await print(String(request.body ?? ""));
      return reply.type("application/pdf").send(bytes);
    });
  });
}

async function print(html: string): Promise<Buffer> {
  const executablePath = findBrowser();
  const { chromium } = await import("playwright-core");
  // macOS and Windows have Chrome in a place of its own, not on the path.
  const browser = await chromium.launch(executablePath ? { executablePath } : { channel: "chrome" }).catch(() => {
    throw new ServiceError(503, "PDF01.001", "Printing needs Chrome or Chromium; name one with CHROME_BIN.");
  });
  try {
    // The page comes from outside: it runs no scripts and reaches nothing.
    const page = await browser.newPage({ javaScriptEnabled: false });
    await page.route("**", (route) => {
      const url = route.request().url();
      if (url === PAGE) return route.fulfill({ contentType: "text/html; charset=utf-8", body: html });
      const picture = pictures[url];
      return picture ? route.fulfill({ contentType: "image/svg+xml", body: picture }) : route.abort();
    });
    await page.goto(PAGE);
    return await page.pdf({ preferCSSPageSize: true, printBackground: true });
  } finally {
    await browser.close();
  }
}

function findBrowser(): string | undefined {
  const folders = (process.env["PATH"] ?? "").split(delimiter);
  const files = BROWSERS.flatMap((name) => folders.map((folder) => join(folder, name)));
  return [process.env["CHROME_BIN"] ?? "", ...files].find((file) => {
    try {
      accessSync(file, constants.X_OK);
      return file !== "";
    } catch {
      return false;
    }
  });
}
