import assert from "node:assert/strict";
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { after, before, describe, test } from "node:test";
import fastify from "fastify";
import type { Page } from "playwright-core";
import { fileBelow, sendFile } from "../../platform/files.ts";
import { assetIds, LONG_STORIES, writeOfflineFiles } from "../../platform/offline-files.ts";
import { chapterReady, until } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";

const root = join(import.meta.dirname, "..", "..");
const app = join(root, "dist", "local");
const SAMPLES = "production/maleAdult";
const LOCAL = "/local/";
/** An asset service that can't be reached. */
const NOBODY = "127.0.0.1:1";

describe("without the web service", () => {
  const folder = mkdtempSync(join(tmpdir(), "offline-"));
  /** What the page is told before it starts. */
  let globals: object;
  /** Ids of the assets that the page handed to the shell to keep. */
  const kept = new Set<string>();
  const shell = createShell();
  let address: string;
  let site: TestSite;
  let page: Page;

  before(async () => {
    site = await startSite();
    writeOfflineFiles(join(root, ".data", "content"), folder, LONG_STORIES);
    address = await shell.listen({ host: "127.0.0.1", port: 0 });
  });
  after(async () => {
    await Promise.all([site.close(), shell.close()]);
    rmSync(folder, { recursive: true });
  });

  /** Like the phone app's shell: it has the application, a local directory, and takes assets to keep there. */
  function createShell() {
    const server = fastify({ forceCloseConnections: true, bodyLimit: 64 * 1024 * 1024 });
    server.removeAllContentTypeParsers();
    server.addContentTypeParser("*", { parseAs: "buffer" }, (_request, body, done) => done(null, body));
    // A buffer is sent without a type.
    server.addHook("onRequest", async ({ headers }) => void (headers["content-type"] ??= "application/octet-stream"));
    server.get("/view", (_request, reply) => {
      const script = `<script>Object.assign(window, ${JSON.stringify(globals)})</script>`;
      return reply
        .type("text/html")
        .send(readFileSync(join(app, "index.html"), "utf8").replace("<head>", `$&${script}`));
    });
    server.get<{ Params: { "*": string } }>(`${LOCAL}*`, (request, reply) =>
      sendFile(request, reply, fileBelow(folder, request.params["*"])),
    );
    server.get<{ Params: { "*": string } }>("/*", (request, reply) => {
      const files = [app, folder].map((base) => fileBelow(base, request.params["*"]));
      return sendFile(
        request,
        reply,
        files.find((file) => file && existsSync(file)),
      );
    });
    server.put<{ Params: { "*": string }; Body: Buffer }>("/assets/*", async ({ params, body }) => {
      const file = join(folder, "assets", params["*"]);
      mkdirSync(dirname(file), { recursive: true });
      writeFileSync(file, body);
      kept.add(params["*"]);
      return "";
    });
    return server;
  }

  /** Opens a sample in a kind of build, and waits until its first chapter is on the screen with nothing missing. */
  async function showModel(name: string, settings: object, localBaseDirectory?: string): Promise<string[]> {
    // No service answers here, and the phone app looks for each asset in its directory first.
    site.expectErrors(/Failed to load resource/, /WebSocket connection/);
    globals = { KV_SETTINGS: { assetDomain: NOBODY, ...settings }, localBaseDirectory };
    const requested: string[] = [];
    // The engine carries on without an asset, and says so only in the console.
    const complaints: string[] = [];
    page = await site.open("about:blank", { width: 1000, height: 600 });
    page.on("request", (request) => requested.push(request.url().replace(address, "")));
    page.on("pageerror", ({ message }) => complaints.push(message));
    page.on("console", (message) => {
      if (/not found: |Error loading|Missing/.test(message.text())) complaints.push(message.text());
    });
    await page.goto(`${address}/view?id=${SAMPLES}/${name}`);
    await chapterReady(page);
    await until("the model is drawn", async () => (await warmShare()) > 0.01);
    assert.deepEqual(complaints, []);
    return requested;
  }

  /** How much of the picture has the colour of flesh or bone; background and controls are grey or blue. */
  async function warmShare(): Promise<number> {
    const clip = (await page.locator("#container").boundingBox())!;
    const picture = await page.screenshot({ clip });
    return page.evaluate<number>(`(async () => {
      const file = await fetch("data:image/png;base64,${picture.toString("base64")}");
      const image = await createImageBitmap(await file.blob());
      const context = new OffscreenCanvas(image.width, image.height).getContext("2d");
      context.drawImage(image, 0, 0);
      const { data } = context.getImageData(0, 0, image.width, image.height);
      let warm = 0;
      for (let i = 0; i < data.length; i += 4) if (data[i] > data[i + 2] + 15) warm++;
      return warm / (data.length / 4);
    })()`);
  }

  for (const name of ["human-body", "skeleton-tour"]) {
    test(`an offline build draws ${name} from the files beside it`, async () => {
      const blocks = (await showModel(name, { offline: true })).filter((path) => path.startsWith("/blocks/"));
      assert.ok(blocks.length > 1);
      assert.equal(new Set(blocks).size, blocks.length, "index and blocks are read once");
    });
  }

  test("an offline build draws the heart from the directory that its shell names", async () => {
    const assets = (await showModel("heart", { offline: true }, LOCAL)).filter((path) =>
      /\.kva$|\/blocks\/|\/(lights|materials|reflections|animations)\//.test(path),
    );
    assert.ok(assets.some((path) => path.startsWith(`${LOCAL}assets/heart/left-ventricle.beat.`)));
    assert.deepEqual(
      assets.filter((path) => !path.startsWith(LOCAL)),
      [],
    );
  });

  test("the phone app keeps what it fetched, and draws it again without the asset service", async () => {
    await showModel("heart", { native: true, assetDomain: new URL(site.address).host }, LOCAL);
    const story: unknown = JSON.parse(readFileSync(join(folder, `content/modules/${SAMPLES}/heart.json`), "utf8"));
    const ids = ["geometryId", "morphId", "materialId"].flatMap((kind) => [...assetIds(story, kind)]);
    await until("every asset is kept", () => ids.every((id) => kept.has(id)));
    await page.context().close();
    await showModel("heart", { native: true }, LOCAL);
  });
});
