/*
 * Tests the file server and the path functions on a small offline build held in a table. The
 * global fetch is replaced by one that answers from that table, with 404 for other addresses, and
 * records what it was asked. By this the tests see that shared files are read once, that failures
 * aren't kept, and which message names a missing or broken asset.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { fetchAssetLibrary, get } from "./asset-server";
import { KestrovaneFileServer } from "./file-server";
import { assetFilePath, toSourcePath, joinPath } from "./paths";

/**
 * Each byte equals its index, so the content of a slice shows where it was cut.
 */
const block = Uint8Array.from({ length: 20 }, (_, i) => i);

/**
 * Keyed by the full address: bytes and strings are sent as they are, other values as JSON.
 */
const FILES: Record<string, unknown> = {
  "/app/assets/a/b;c/d.kva": { asset: { shine: 3 } },
  "/app/blocks/geometry/modules/demo/heart/index.json": {
    "demo/one": { block: "0.bin", offlen: [0, 4] },
    "demo/two": { block: "0.bin", offlen: [4, 6] },
    "demo/broken": { block: "0.bin", offlen: [16, 4000000000] },
  },
  "/app/blocks/geometry/modules/demo/heart/0.bin": block,
  "/app/transforms/modules/demo/heart.json": { "demo/one": { asset: { translate: { x: 1 } } } },
  "/app/content/states/demo/lights/soft/outline.json": { lights: [] },
  "/content/states/demo/lights/soft/outline": "<html>",
};

describe("KestrovaneFileServer", () => {
  const requests: string[] = [];

  beforeEach(() => {
    // Emptied in place, since the mock and the tests share this one array.
    requests.length = 0;
    vi.spyOn(globalThis, "fetch").mockImplementation((input) => {
      const url = input as string;
      requests.push(url);
      const file = FILES[url];
      if (file === undefined) return Promise.resolve(new Response("", { status: 404, statusText: "Not Found" }));
      const body =
        file instanceof Uint8Array ? (file as BufferSource) : typeof file === "string" ? file : JSON.stringify(file);
      return Promise.resolve(new Response(body));
    });
  });
  afterEach(() => void vi.restoreAllMocks());

  it("reads each file once, however many assets it holds", async () => {
    const server = new KestrovaneFileServer("/app", "demo/heart");
    // Both run at once and need the same index and block. "demo/two" starts at 4 with length 6,
    // which gives the bytes 4 to 9.
    const [one, two] = await Promise.all(["demo/one", "demo/two"].map((id) => server.getAsset("geometry", id)));
    expect([one, two].map((bytes) => [...new Uint8Array(bytes as ArrayBuffer)])).toEqual([
      [0, 1, 2, 3],
      [4, 5, 6, 7, 8, 9],
    ]);
    expect(await server.getAsset("transform", "demo/one")).toEqual({ translate: { x: 1 } });
    // A transform that isn't in the table is undefined, whereas a missing geometry rejects.
    expect(await server.getAsset("transform", "demo/none")).toBeUndefined();
    // The index, the block and the table of transforms; five unshared loads would have needed
    // more.
    expect(requests).toHaveLength(3);
    // In the file's path ":" becomes ";" and "|" becomes "/".
    expect(await server.getAsset("material", "a/b:c|d")).toEqual({ shine: 3 });
    // From here on "outline" is read as "outline.json"; the entry without an extension holds no
    // JSON.
    server.requiresFileExtensions = true;
    expect(await server.getAssetLibrary("/app", "lights", "demo/soft", "outline")).toEqual({ lights: [] });
  });

  it("reads a file again that couldn't be read", async () => {
    const server = new KestrovaneFileServer("/app", "demo/heart");
    // Kept before the mock is made to fail, to be put back afterwards.
    const files = vi.mocked(fetch).getMockImplementation()!;
    // Covers both kinds of shared file, an asset with its own file and a library. Waiting for all
    // to settle keeps one failure from hiding the others.
    const readAll = () =>
      Promise.allSettled([
        server.getAsset("geometry", "demo/one"),
        server.getAsset("transform", "demo/one"),
        server.getAsset("material", "a/b:c|d"),
        server.getAssetLibrary("/app", "lights", "demo/soft", "outline.json"),
      ]).then((answers) => answers.map(({ status }) => status));
    vi.mocked(fetch).mockRejectedValue(new TypeError("offline"));
    expect(await readAll()).toEqual(Array(4).fill("rejected"));
    vi.mocked(fetch).mockImplementation(files);
    // Uses the same server, so a remembered rejection would show up here.
    expect(await readAll()).toEqual(Array(4).fill("fulfilled"));
  });

  it("names what it can't give", async () => {
    const server = new KestrovaneFileServer("/app", "demo/heart");
    await expect(server.getAsset("geometry", "demo/none")).rejects.toThrow("demo/none");
    // The slice would end at 4000000016 in a block of 20 bytes.
    await expect(server.getAsset("geometry", "demo/broken")).rejects.toThrow(/demo\/broken .* 4000000000 bytes/);
    // Thrown at the call itself and not as a rejected promise, hence the function around it.
    expect(() => server.getAsset("texture" as never, "a/b")).toThrow(
      "KestrovaneFileServer: Unsupported type 'texture'",
    );
    await expect(get("/none")).rejects.toThrow("Fetch [code 404]: 'Not Found'");
    await expect(fetchAssetLibrary("", "lights", "demo", "outline")).rejects.toThrow(
      "Error loading asset library: Fetch [code 404]: 'Not Found'",
    );
    // An id without a second part leaves no empty folder in the path.
    expect(requests.at(-1)).toBe("/content/states/demo/lights/outline");
    // The file is found but holds "<html>". Parsing lies outside the part that rewrites errors, so
    // the SyntaxError comes through unchanged.
    await expect(fetchAssetLibrary("", "lights", "demo/soft", "outline")).rejects.toThrow(SyntaxError);
  });
});

describe("paths", () => {
  it("join with single slashes", () => {
    // The leading slash comes from the empty first part; a slash at the end is kept.
    expect(joinPath("", "/a", "", "b/")).toBe("/a/b/");
    expect(joinPath("base/", "/a")).toBe("base/a");
    expect(assetFilePath("content", "a:b|c")).toBe("content/assets/a;b/c.kva");
  });

  it.each(["../../ws/user", "a/../b", "./ws/user", "/ws/user", "search/x", "TR/es", "//host/a"])(
    "refuse %s",
    (path) => {
      // The message must contain the refused path.
      expect(() => toSourcePath(path)).toThrow(path);
    },
  );

  it("take files with usual names", () => {
    // Dots inside a name are no step upwards.
    for (const path of ["/content/a.png", "a..b/c:d|e.png"]) expect(toSourcePath(path)).toBe(path);
    // A leading "./" is dropped, and characters with a meaning in an address are escaped: "%"
    // becomes "%25" and "?" becomes "%3F".
    expect(toSourcePath("./m/50% a?#\\b.png")).toBe("m/50%25%20a%3F%23%5Cb.png");
  });
});
