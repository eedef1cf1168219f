// A page on another origin that frames the widget page and drives it through the client script.
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import type { Locator, Page } from "playwright-core";

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- the tests check the answers' shapes themselves
export type Answer = any;

/** Serves whatever markup a URL's `html` parameter holds, as a site other than the platform. */
export async function startOtherSite(): Promise<{ urlOf(html: string): string; close(): void }> {
  const server = createServer((request, response) => {
    const html = new URL(request.url ?? "/", "http://localhost").searchParams.get("html") ?? "";
    response.writeHead(200, { "content-type": "text/html; charset=utf-8" }).end(html);
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const { port } = server.address() as AddressInfo;
  return {
    urlOf: (html) => `http://localhost:${port}/?html=${encodeURIComponent(html)}`,
    close: () => void server.close().closeAllConnections(),
  };
}

export const frameMarkup = (url: string, id = "viewer", [width, height] = [800, 500]): string =>
  `<iframe id="${id}" src="${url}" width="${width}" height="${height}" style="border: 0"></iframe>`;

export const scriptMarkup = (address: string): string => `<script src="${address}/xandu-api.js"></script>`;

/** A widget at the page's top left corner, with its client in `window.viewer`. */
export const embeddingMarkup = (address: string, query: string, path = "/viewer/"): string =>
  `<body style="margin: 0">${frameMarkup(`${address}${path}?${query}`)}${scriptMarkup(address)}
  <script>var viewer = new XanduAPI("viewer")</script>`;

/** The test's handle on one client of an embedding page. */
export class Embedded {
  readonly page: Page;
  private readonly id: string;

  constructor(page: Page, id = "viewer") {
    this.page = page;
    this.id = id;
  }

  /** The root element of the viewer's document. */
  get frame(): Locator {
    return this.page.frameLocator(`#${this.id}`).locator("html");
  }

  call(name: string, params?: unknown): Promise<Answer> {
    return this.page.evaluate(`new Promise((resolve, reject) => {
      setTimeout(() => reject(new Error("${name} gave no answer")), 80000);
      window.${this.id}.send("${name}", ${JSON.stringify(params)}, resolve);
    })`);
  }

  /** For the procedures that give no answer. */
  async post(name: string, params?: unknown): Promise<void> {
    await this.page.evaluate(`void window.${this.id}.send("${name}", ${JSON.stringify(params)})`);
  }

  /** Keeps the latest payloads of the events from now on. */
  async record(names: readonly string[]): Promise<void> {
    await this.page.evaluate(`{
      const heard = (window.${this.id}Heard ??= {});
      for (const name of ${JSON.stringify(names)}) {
        window.${this.id}.on(name, (payload) => (heard[name] = [...(heard[name] ?? []).slice(-50), payload]));
      }
    }`);
  }

  getHeard(): Promise<Record<string, Answer[]>> {
    return this.page.evaluate(`window.${this.id}Heard`);
  }
}
