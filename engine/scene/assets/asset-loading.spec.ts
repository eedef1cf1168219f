/*
 * Tests the loaders of geometries, textures and image-based lights against a server that answers
 * from a table and workers that run in the same thread. Requests are recorded in order, which lets
 * the tests tell a shared load from a repeated one and see which file formats are tried first. The
 * worker factories are registered once for all tests, while each test makes its own server and
 * cache.
 */
import { afterEach, beforeAll, describe, expect, it, vi } from "vitest";
import { makeFloatGeometry, makeFloatMorph, TETRAHEDRON } from "../../workers/geometry/sample-buffers";
import { handleTexture } from "../../workers/texture/handle-texture";
import { makeDDS } from "../../workers/texture/sample-files";
import { serveWorker } from "../../workers/serve-worker";
import { decodeGeometry } from "../../testing/sample-story";
import { registerWorker } from "../../core/worker-service";
import type { AssetServer } from "./asset-server";
import { makeGeometryLoader } from "./geometry-loader";
import { ImageLightCache } from "./image-light-cache";
import { TextureCache } from "./texture-cache";

/** Answers from a table; a function's value is made anew for each request. */
function makeServer(files: Record<string, () => BodyInit | ArrayBuffer>) {
  const requests: string[] = [];
  const read = (path: string): Promise<ArrayBuffer> => {
    // Recorded before the lookup, so requests that fail are counted too.
    requests.push(path);
    // Looked up at each request, so a test can add a file to its table later on.
    const file = Object.hasOwn(files, path) ? files[path] : undefined;
    return file ? new Response(file()).arrayBuffer() : Promise.reject(new Error(`no ${path}`));
  };
  const server = {
    getAsset: (type: string, id: string) => read(`${type} ${id}`),
    // A missing file rejects here; it doesn't give a response with an error status.
    fetch: async (url: string) => new Response(await read(url)),
  } as unknown as AssetServer;
  return { server, requests };
}

/** Speaks the workers' protocol through a channel, so that messages are copied and moved as between threads. */
function makePortWorker<O, R>(handler: (options: O) => R | Promise<R>): Worker {
  const { port1, port2 } = new MessageChannel();
  serveWorker(handler, undefined, port2);
  // A message port holds its messages back until it is started or its onmessage is set; listeners
  // added in another way would wait for ever.
  port1.start();
  port2.start();
  // A port has no terminate as a worker has; closing one end cuts the channel for both.
  return Object.assign(port1, { terminate: () => port1.close() }) as unknown as Worker;
}

describe("loading assets", () => {
  beforeAll(() => {
    registerWorker("geometry", () => makePortWorker(decodeGeometry));
    registerWorker("texture", () => makePortWorker(handleTexture));
  });
  // Gives the console its own methods back, so that each test counts only its own calls.
  afterEach(() => void vi.restoreAllMocks());

  it("load a geometry with its morph once for all who ask", async () => {
    const { server, requests } = makeServer({
      "geometry demo/shape": () => makeFloatGeometry(TETRAHEDRON),
      "morph demo/beat": () => makeFloatMorph([0, 1], [TETRAHEDRON.positions, TETRAHEDRON.positions]),
    });
    const load = makeGeometryLoader(server, { computeTangents: true });
    // The second call comes while the first is still loading, so this covers sharing of a load
    // under way.
    const [geometry, same] = await Promise.all([load("demo/shape", "demo/beat"), load("demo/shape", "demo/beat")]);
    expect(geometry).toBe(same);
    // A tetrahedron has 4 triangles, which make 12 corners.
    expect(geometry).toMatchObject({
      name: "demo/shape",
      count: 12,
      bounds: { max: [1, 1, 1] },
      morphKeys: [{ time: 0 }, { time: 1 }],
    });
    expect(Object.keys(geometry!.attributes)).toEqual(["position", "normal", "texcoord", "tangent"]);
    // One for the geometry and one for the morph; unshared loads would have made four.
    expect(requests).toHaveLength(2);
    geometry!.destroy();
    // A destroyed geometry must not be handed out again, so the same ids give a new object.
    expect(await load("demo/shape", "demo/beat")).not.toBe(geometry);
  });

  it("tell which geometry is broken, and try a failed one again", async () => {
    const error = vi.spyOn(console, "error").mockImplementation(() => undefined);
    // The wide type lets a file be added further down.
    const files: Parameters<typeof makeServer>[0] = { "geometry demo/broken": () => new ArrayBuffer(50) };
    const load = makeGeometryLoader(makeServer(files).server, {});
    // Bytes that arrive but can't be decoded reject, with the geometry's id in the message.
    await expect(load("demo/broken", "")).rejects.toThrow("Geometry error 'demo/broken'");
    // A failed request is logged and gives undefined instead of rejecting.
    expect(await load("demo/late", "")).toBeUndefined();
    expect(error).toHaveBeenCalledWith("Error loading geometry demo/late", expect.any(Error));
    files["geometry demo/late"] = () => makeFloatGeometry(TETRAHEDRON);
    // The failure wasn't remembered: the same loader asks again and now finds the file.
    expect(await load("demo/late", "")).toBeDefined();
  });

  it("prefer compressed textures, and fall back to the picture", async () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
    const canvas = new OffscreenCanvas(4, 4);
    canvas.getContext("2d");
    const png = await canvas.convertToBlob();
    // DXT1 takes 8 bytes for each block of 4 by 4 pixels: 16x8 has 8 blocks or 64 bytes, 8x4 has 2
    // or 16, and 4x2 still fills one block of 8.
    const { server, requests } = makeServer({
      "a/b-dxt1.dds": () => makeDDS("DXT1", { width: 16, height: 8, levels: 3 }, [64, 16, 8]),
      "a/c.png": () => png,
    });
    const cache = new TextureCache({ server, textureFormats: ["astc-8x8-unorm-srgb", "bc1-rgba-unorm"] });
    // The first format has no file here, so the second is taken.
    expect(await cache.get("one", "a/b.png")).toMatchObject({ width: 16, format: "bc1-rgba-unorm", name: "a/b.png" });
    expect(await cache.get("one", "a/c.png")).toMatchObject({ width: 4, format: "rgba8unorm" });
    // Formats are tried in their given order. The picture is asked for only where both are
    // missing, so "b" makes two requests and "c" three.
    expect(requests).toEqual(
      ["b", "c"].flatMap((name) => [`a/${name}.astc-8x8-unorm-srgb.z.ktx2`, `a/${name}-dxt1.dds`]).concat("a/c.png"),
    );
    // One for each compressed file that is missing: one of "b" and two of "c".
    expect(warn).toHaveBeenCalledTimes(3);
    await expect(cache.get("one", "a/none.png")).rejects.toThrow("no a/none.png");
    const before = requests.length;
    await expect(cache.get("two", "a/none.png")).rejects.toThrow("no a/none.png");
    // The earlier failure isn't passed on to the second user; the files are asked for anew.
    expect(requests.length).toBeGreaterThan(before);
    cache.destroy();
  });

  it("end textures that arrive when nobody wants them any more", async () => {
    const canvas = new OffscreenCanvas(4, 4);
    canvas.getContext("2d");
    const png = await canvas.convertToBlob();
    // Spied on the prototype, because the bitmap is made inside the loader and the test never
    // holds it.
    const close = vi.spyOn(ImageBitmap.prototype, "close");
    // Without compressed formats the picture is the first thing requested.
    const cache = new TextureCache({ server: makeServer({ "a.png": () => png }).server, textureFormats: [] });
    const load = cache.get("one", "a.png");
    // Has to happen before the load is awaited, so that the picture arrives at a cache that has
    // ended.
    cache.destroy();
    // The load still settles without an error, but its bitmap must be closed, as nobody else would
    // free it.
    await load;
    expect(close).toHaveBeenCalledOnce();
  });

  it("miss a light with one half of its maps", async () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
    const { server, requests } = makeServer({});
    const lights = new ImageLightCache({ server, textureFormats: ["rgb9e5ufloat"] });
    // Missing maps give undefined and a warning, not a rejection.
    expect(await lights.get("/", "x/studio.hdr")).toBeUndefined();
    // Both halves are asked for although the first is missing, and the format's short name takes
    // the place of ".hdr".
    expect(requests).toEqual([
      "/content/states/x/studio-specular-rgb9e5.pvr",
      "/content/states/x/studio-diffuse-irradiance-rgb9e5.pvr",
    ]);
    expect(warn).toHaveBeenCalledWith("Missing image-based light component", "x/studio.hdr");
    lights.destroy();
  });
});
