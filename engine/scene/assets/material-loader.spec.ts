/*
 * Runs the material loaders against a fake server that hands out a real picture, so that textures
 * are decoded, cached and released by the real code. Each test starts with a new server and
 * texture cache. Most go through `load`, whose fixed id "demo/materials.muscle" determines the
 * folders in the expected addresses. The server notes each address it is asked for, which shows
 * what was fetched, in which order, and what was shared.
 */
import { afterEach, beforeEach, describe, expect, it, vi, type MockInstance } from "vitest";
import { type LegacyMaterial, type Material } from "../materials";
import type { AssetServer } from "./asset-server";
import type { MaterialDefinition } from "./material-definition";
import { loadMaterial } from "./material-loader";
import type { MaterialContext } from "./material-textures";
import { loadParticleMaterial } from "./particle-material-loader";
import { TextureCache } from "./texture-cache";

/**
 * The picture is 4 pixels wide, which the layer test checks as the texture's width. Its mip levels
 * are 4, 2 and 1, in line with the three that the reflection test expects.
 */
async function makePicture(): Promise<ArrayBuffer> {
  const canvas = new OffscreenCanvas(4, 4);
  canvas.getContext("2d")!.fillRect(0, 0, 2, 2);
  return (await canvas.convertToBlob()).arrayBuffer();
}

/** Serves one picture at every address that doesn't say "missing". */
class PictureServer implements Partial<AssetServer> {
  readonly requests: string[] = [];
  /**
   * Drawn once per server, as a promise that each `fetch` awaits.
   */
  private readonly picture = makePicture();

  async fetch(url: string): Promise<Response> {
    // Noted before the refusal, so failed addresses appear in the list too.
    this.requests.push(url);
    if (url.includes("missing")) throw new Error(`no ${url}`);
    // A new response each time, because a body can be read only once.
    return new Response(await this.picture);
  }

  /**
   * The library knows only "day"; a request for any other key stands for a reflection that doesn't
   * exist.
   */
  getAssetLibrary = (): Promise<unknown> =>
    Promise.resolve({ day: { src: ["px", "nx", "py", "ny", "pz", "nz"], intensity: 0.5, space: "world" } });
}

describe("loading materials", () => {
  let server: PictureServer;
  let context: MaterialContext;
  let warn: MockInstance;

  beforeEach(() => {
    // Keeps expected warnings out of the output and lets tests examine them.
    warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
    server = new PictureServer();
    // The fake has only the members that these tests reach, hence the cast.
    const assets = server as unknown as AssetServer;
    // With no texture formats on offer, the picture files themselves are requested, as the
    // expected addresses show.
    context = { baseUrl: "", server: assets, textureCache: new TextureCache({ server: assets, textureFormats: [] }) };
  });
  afterEach(() => {
    context.textureCache.destroy();
    vi.restoreAllMocks();
  });

  // The casts let a test name the class it expects. They also hide that the result can be
  // undefined, as it is for an unknown workflow.
  const load = <M extends Material = LegacyMaterial>(definition: MaterialDefinition): Promise<M> =>
    loadMaterial(definition, "demo/materials.muscle", context) as Promise<Material> as Promise<M>;

  // Each row has a title, a definition and the members to compare; other members of the material
  // aren't looked at.
  it.each<[string, MaterialDefinition, Record<string, unknown>]>([
    ["strength without a colour", { emit: 0.5 }, { type: "phong", glassFactor: 1, emitColor: [1, 1, 1, 0.5] }],
    [
      "colours",
      { emit: 0.5, emitColor: { r: 1, g: 0, b: 0 }, baseColor: 0.5 },
      { emitColor: [1, 0, 0, 0.5], baseColor: [0.5, 0.5, 0.5] },
    ],
    [
      "flags",
      { alpha: 0.3, nodes: [{ type: "flags", flags: { transparent: true, addBlend: true } }] },
      { opacity: expect.closeTo(0.3), transparent: true, blendMode: "add" },
    ],
    [
      "a value fresnel",
      { transparencyFresnel: { power: 2 } },
      { transparencyFresnel: { blendMode: "multiply", power: 2, edge: 0, center: 1 } },
    ],
    [
      "a colour fresnel",
      { baseFresnel: { blendMode: "add", edge: { r: 1, g: 0, b: 0 } } },
      { baseFresnel: { blendMode: "add", power: 1, edge: [1, 0, 0], center: [0, 0, 0] } },
    ],
    [
      "a metallic surface",
      { workflow: "metallic", metallic: 0.5, reflectionId: "day" },
      { type: "metallic", metallic: 0.5, reflectionMap: undefined },
    ],
    [
      "a physical surface",
      { workflow: "physical", ior: 1.3, specularColor: 1, opacity: 0.5 },
      { type: "physical", ior: 1.3, opacity: 0.5 },
    ],
  ])("reads %s", async (_, definition, expected) => {
    const material = (await load(definition)) as unknown as Record<string, unknown>;
    for (const [member, value] of Object.entries(expected)) {
      const actual = material[member];
      // Typed arrays are spread because `toEqual` tells them from plain ones. The colours here,
      // such as 0.5, are exact in single precision, so they need no tolerance.
      expect(actual instanceof Float32Array ? [...actual] : actual).toEqual(value);
    }
  });

  it("loads layers from the material's folder and gives their textures back", async () => {
    // The same file twice, with a missing one between: this shows both the sharing and that a gap
    // doesn't disturb the order.
    const uris = ["muscle.png", "missing.png", "muscle.png"];
    const layers = [
      ...uris.map((uri) => ({ uri, applyTo: "color" as const, blendMode: "forceAdd" as const })),
      { uri: "rough.png", applyTo: "roughness" as const },
      { src: "shared/normals.png", applyTo: "normals" as const, blendMode: "add" as const },
    ];
    const material = await load({ nodes: [{ type: "texture", layers }] });
    // Three of five layers remain: the missing picture and the roughness channel drop out.
    // "forceAdd" arrives as "add", and "add" as "over".
    expect(material.textures.map(({ applyTo, blendMode, texture }) => [applyTo, blendMode, texture!.width])).toEqual([
      ["baseColor", "add", 4],
      ["baseColor", "add", 4],
      ["normals", "over", 4],
    ]);
    const folder = "/content/states/demo/materials/materials";
    // Two muscle layers make one request, roughness makes none, and the `src` stays outside the
    // material's folder.
    expect(server.requests).toEqual([`${folder}/muscle.png`, `${folder}/missing.png`, "/shared/normals.png"]);
    expect(warn).toHaveBeenCalledWith('"roughness" texture channels are not supported on phong materials.');
    expect(warn).toHaveBeenCalledWith("Error loading image", `${folder}/missing.png`, expect.any(Error));
    const release = vi.fn();
    context.textureCache.on("release", release);
    // Two releases for three layers, as both muscle layers hold the same texture. The cache is
    // destroyed again after the test, so its `destroy` must bear a second call.
    material.destroy();
    context.textureCache.destroy();
    expect(release).toHaveBeenCalledTimes(2);
  });

  it("finds reflections beside the material", async () => {
    const { reflectionMap } = await load({ reflectionId: "day" });
    expect(reflectionMap).toMatchObject({ intensity: 0.5, mipLevels: 3 });
    // The first of six faces, in a folder that follows from "demo/reflections.day".
    expect(server.requests[0]).toBe("/content/states/demo/reflections/reflections/px");
    // A reflection that can't be found leaves the material usable.
    expect((await load({ reflectionId: "night" })).reflectionMap).toBeUndefined();
  });

  it("leaves a reflection that a story shares to the story", async () => {
    // Loaded before the context gets a shared loader, so this is a real reflection with a real
    // texture.
    const own = (await load({ reflectionId: "day" })).reflectionMap!;
    const loadReflection = vi.fn(() => Promise.resolve(own));
    // `load` reads the variable at each call, so the loads below use the shared loader.
    context = { ...context, loadReflection };
    const destroyed = vi.fn();
    own.texture.on("destroy", destroyed);
    const materials = [await load({ reflectionId: "day" }), await load({ reflectionId: "day" })];
    expect(materials.map(({ reflectionMap }) => reflectionMap?.texture)).toEqual([own.texture, own.texture]);
    expect(loadReflection).toHaveBeenCalledWith("demo/reflections.day");
    // The second material still shows this texture, so the end of the first must not destroy it.
    materials[0].destroy();
    expect(destroyed).not.toHaveBeenCalled();
  });

  it("survives odd file names, nulls and a layer whose path is refused", async () => {
    // A null mode, as JSON may hold, counts as "over".
    const layer = (uri: string) => ({ uri, applyTo: "baseColor", blendMode: null });
    // The first name has a percent sign, which must arrive encoded as %25, and a "./" that must
    // vanish. The second climbs out of the content folder and has to be refused without a request.
    const layers = [layer("./100%.png"), layer("../../../../../ws/user/sign/out")];
    const material = await load({ nodes: [{ type: "texture", layers }] } as never);
    expect(material.textures).toHaveLength(1);
    expect(server.requests).toEqual(["/content/states/demo/materials/materials/100%25.png"]);
    expect((await load({ nodes: null } as never)).textures).toEqual([]);
  });

  it("leaves out maps that can't be had", async () => {
    const material = await load<Material & { normalMaps: unknown[]; roughnessMaps: unknown[] }>({
      workflow: "physical",
      normalMaps: [{ uri: "missing.png" }],
      roughnessMaps: [{ uri: "r.png", channel: "g" }],
    });
    expect(material.normalMaps).toEqual([]);
    // Only the channel was given; the other two values are the material's defaults.
    expect(material.roughnessMaps).toMatchObject([{ channel: "g", invert: false, blendMode: "over" }]);
  });

  // Both definitions must reject the whole load rather than lose a layer or a fresnel.
  it.each<[MaterialDefinition, string]>([
    [
      { nodes: [{ type: "texture", layers: [{ applyTo: "color", blendMode: "burn" as never }] }] },
      "Texture has invalid blend mode: burn",
    ],
    [{ baseFresnel: { blendMode: "over" } }, "Fresnel (baseFresnel) has invalid blend mode: over"],
  ])("refuses what it can't make sense of", async (definition, message) => {
    await expect(load(definition)).rejects.toThrow(message);
  });

  it("knows no other workflow", async () => {
    expect(await load({ workflow: "toon" })).toBeUndefined();
  });

  it("makes a plain material for particles", async () => {
    // The expected name comes from `id` and the opacity from `alpha`.
    const definition = { id: "blood", numParticles: 1, material: { alpha: 0.5 }, textures: [{ src: "demo/drop.png" }] };
    const material = await loadParticleMaterial(definition, {
      ...context,
      // Finds no material, so the result must come from the particle definition itself.
      loadMaterial: () => Promise.resolve(undefined),
    });
    expect(material).toMatchObject({
      name: "blood",
      transparent: true,
      opacity: 0.5,
      textures: [{ applyTo: "baseColor" }],
    });
    // Unlike the `src` of a material layer, this one is looked up under content/states.
    expect(server.requests).toEqual(["/content/states/demo/drop.png"]);
  });
});
