/*
 * Tests how materials become program keys, options and uniforms, and how modifiers are ordered and
 * reported. The helpers look up a material's program, feed it a small mesh and return a key or a
 * fresh uniform record, so a test compares plain values and needs no GL context. Texture entries
 * are simple objects with a mocked `update`.
 */
import { describe, expect, it, vi } from "vitest";
import { KestrovaneGeometry, MeshTopology } from "../../scene/geometry";
import { KestrovaneMeshNode } from "../../scene/kestrovane-mesh-node";
import { LegacyMaterial, PhysicalMaterial, UnlitMaterial, type Material } from "../../scene/materials";
import { Texture } from "../../scene/textures";
import type { MaterialProgram, TextureEntries, UniformRecord } from "./material-program";
import { materialProgramOf } from "./material-programs";
import { sortModifiers } from "./chunks/modifier-chunks";
import { objectKey } from "./object-key";

/**
 * Each call returns a new object, which matters because textures are numbered by identity. The
 * source is a byte array and not a decoded image, so its colour space is linear.
 */
const pixel = () => new Texture(new Uint8Array(4), { width: 1, height: 1, format: "rgba8unorm" });

/**
 * Nine floats make three vertices and six make their coordinates; the positions double as normals,
 * since only the presence of normals matters here. With `texcoord` false the spread adds nothing,
 * so the attribute is absent and not merely undefined.
 */
function meshOf(material: Material, texcoord = true): KestrovaneMeshNode {
  const position = new Float32Array(9);
  const attributes = { position, normal: position, ...(texcoord && { texcoord: new Float32Array(6) }) };
  return new KestrovaneMeshNode(new KestrovaneGeometry(attributes), material);
}

/**
 * The assertion suits materials that have a program; the case without a material calls
 * `materialProgramOf` directly.
 */
function programOf(material: Material): MaterialProgram {
  return materialProgramOf(material)!;
}

/**
 * `completion` stands in for the state that a renderer adds, and it overrides the mesh's own
 * options because it is spread last.
 */
function keyOf(material: Material, completion: object = {}): string {
  const program = programOf(material);
  return program.key({ ...program.options(meshOf(material)), ...completion });
}

/**
 * With the default empty map no texture has an entry, so the record holds no samplers.
 */
function uniformsOf(material: Material, textures: TextureEntries = new Map()): UniformRecord {
  const uniforms: UniformRecord = {};
  programOf(material).setMaterialUniforms(uniforms, material, textures);
  return uniforms;
}

describe("program keys", () => {
  it("differ by what shapes the program, not by plain values", () => {
    const plain = keyOf(new PhysicalMaterial({ metallic: 1, baseColor: [1, 0, 0], opacity: 0.5 }));
    // The two materials differ in metallic, colour, opacity, roughness and ior, yet share a key
    // because all of these are uniform values.
    expect(plain).toBe(keyOf(new PhysicalMaterial({ roughness: 0.2, ior: 2 })));
    const others = [
      new PhysicalMaterial({ baseColorMaps: [{ texture: pixel() }] }),
      new PhysicalMaterial({ baseColorMaps: [{ texture: pixel(), blendMode: "multiply" }] }),
      new PhysicalMaterial({ baseColorFresnel: { blendMode: "add" } }),
      new PhysicalMaterial({ baseColorFresnel: { blendMode: "multiply" } }),
    ].map((material) => keyOf(material));
    // One plain key and four others make five only if no two are equal, so a blend mode must count
    // as well as the presence of a map or fresnel.
    expect(new Set([plain, ...others]).size).toBe(5);
  });

  it("follow the renderer's state only where a program depends on it", () => {
    const materials = [new PhysicalMaterial(), new LegacyMaterial(), new UnlitMaterial()];
    // Gives one flag for each material, in the order physical, legacy, unlit: true where the added
    // state changes the key.
    const changed = (completion: object) => materials.map((m) => keyOf(m) !== keyOf(m, completion));
    expect(changed({ toneMap: "pbrNeutral" })).toEqual([true, false, false]);
    expect(changed({ lightMapSpace: "world" })).toEqual([false, true, false]);
    expect(changed({ lights: 2 })).toEqual([true, true, false]);
    expect(changed({ clips: 2 })).toEqual([true, true, true]);
    // An option that shapes no program must stay out of every key, or equal shaders would be built
    // twice.
    expect(changed({ vaoSupported: true })).toEqual([false, false, false]);
  });

  it("write equal option values alike", () => {
    // Sets, maps and object members may be filled in a different order and still mean the same.
    expect(objectKey({ a: new Set([2, 1]), b: new Map([["x", 1]]) })).toBe(
      objectKey({ b: new Map([["x", 1]]), a: new Set([1, 2]) }),
    );
    // Near misses that must stay apart: array order, a number against its text, nesting, a comma
    // inside a string, and a typed array against a plain one.
    const values = [[1, 2], [2, 1], ["1", 2], [[1], 2], { a: "b,c" }, { a: "b", c: 1 }, new Float32Array([1, 2]), null];
    expect(new Set(values.map(objectKey)).size).toBe(values.length);
  });
});

describe("material options and uniforms", () => {
  it("number a texture once for all layers that use it", () => {
    const [shared, other] = [pixel(), pixel()];
    const material = new PhysicalMaterial({
      baseColorMaps: [{ texture: other, blendFactor: 0.5 }, { texture: shared }],
      emissiveMaps: [{ texture: shared }],
    });
    const options = programOf(material).options(meshOf(material))!;
    // Three layers use two textures. `other` is met first and gets number 0, `shared` gets 1, and
    // the emissive layer uses that number again.
    expect(options.samplers).toHaveLength(2);
    expect(options.emissiveTextureLayers).toMatchObject([{ samplerIndex: 1, colorSpace: "linear" }]);

    const entry = { update: vi.fn(), webglTexture: {} as WebGLTexture };
    // Only `shared` has an entry, so sampler 1 is set and sampler 0 must be absent, though the
    // blend factor of its layer is still written.
    const uniforms = uniformsOf(material, new Map([[shared, entry]]));
    expect(uniforms).toMatchObject({ baseColorTextureBlendFactor0: 0.5, textureSampler1: entry.webglTexture });
    expect(uniforms).not.toHaveProperty("textureSampler0");
    // Two layers use the texture, but one update is enough for each pass over the uniforms.
    expect(entry.update).toHaveBeenCalledTimes(1);
  });

  it("keep textures from geometry without coordinates, unless it is drawn as points", () => {
    const material = new UnlitMaterial({ baseColorMaps: [{ texture: pixel() }] });
    const mesh = meshOf(material, false);
    expect(programOf(material).options(mesh)!.baseColorTextureLayers).toHaveLength(0);
    // The same mesh is changed in place, which works because `options` reads the geometry afresh
    // on each call.
    mesh.geometry!.topology = MeshTopology.points;
    expect(programOf(material).options(mesh)!.baseColorTextureLayers).toHaveLength(1);
  });

  it("give a legacy material's layers and values by its kind", () => {
    // One channel that both kinds share and one that belongs to each kind alone, so the same list
    // must be filtered in two ways.
    const textures = (["baseColor", "shine", "roughness"] as const).map((applyTo) => ({ applyTo, texture: pixel() }));
    // No type is given, so this also checks that a legacy material is Phong by default.
    const phong = new LegacyMaterial({ textures, shine: 12 });
    const metallic = new LegacyMaterial({
      type: "metallic",
      textures,
      metallic: 0.5,
      roughness: 0.25,
      specularf0: 0.75,
    });
    const channels = (material: Material) =>
      programOf(material)
        .options(meshOf(material))!
        .textureLayers!.map(({ applyTo }) => applyTo);
    expect(channels(phong)).toEqual(["baseColor", "shine"]);
    expect(channels(metallic)).toEqual(["baseColor", "roughness"]);
    expect(uniformsOf(phong)["phongShine"]).toBe(12);
    // These three values are exact in 32-bit floats; a value such as 0.1 would be rounded in the
    // same way on both sides.
    expect(uniformsOf(metallic)["metalRoughSpecularf0"]).toEqual(new Float32Array([0.5, 0.25, 0.75]));
  });

  it("fill in what a fresnel record leaves out and sort its stops", () => {
    // The stops are listed from the edge position 1 down to 0, so they must be reordered before
    // they are numbered.
    const stops = [
      { position: 1, power: 1, value: 5 },
      { position: 0, power: 2, value: 7 },
    ];
    const uniforms = uniformsOf(
      new UnlitMaterial({
        baseColorFresnel: { blendMode: "add", center: [1, 1, 1], edge: [0, 0, 0] },
        opacityFresnel: { blendMode: "multiply", gradientStops: stops },
      }),
    );
    // The record names neither bias nor power, so the values 1, 0 and 1 have to come from
    // defaults.
    expect(uniforms).toMatchObject({
      baseColorFresnelBiasCenter: 1,
      baseColorFresnelBiasEdge: 0,
      baseColorFresnelPower: 1,
    });
    // The stop at position 0 takes number 0 and brings its own value 7 and power 2 with it.
    expect(uniforms).toMatchObject({ opacityFresnelGradientValue0: 7, opacityFresnelGradientPower0: 2 });
  });

  it("are null for a mesh without geometry or material", () => {
    const material = new UnlitMaterial();
    expect(programOf(material).options(new KestrovaneMeshNode(undefined, material))).toBeNull();
    // A missing material has no program at all, whereas a missing geometry has one whose options
    // are null.
    expect(materialProgramOf(undefined)).toBeUndefined();
  });
});

describe("modifiers", () => {
  it("are sorted by priority, kind, range and fresnel", () => {
    // Each `name` is the place expected after sorting, and the input is shuffled. Priority
    // outranks kind: the contrast with priority 1 ends up last, behind even "glow". Among equal
    // tints the plain one comes first, then the one with a fresnel, then the one with a range.
    const sorted = sortModifiers([
      { applyTo: "glow", name: 8 },
      { applyTo: "contrast", priority: 1, name: 9 },
      { applyTo: "tintColor", range: {}, name: 4 },
      { applyTo: "brightness", name: 6 },
      { applyTo: "tintColor", fresnel: {}, name: 3 },
      { applyTo: "tintColor", name: 2 },
      { applyTo: "opacity", name: 1 },
      { applyTo: "saturation", name: 5 },
      { applyTo: "contrast", name: 7 },
    ]);
    expect(sorted.map(({ name }) => name)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9]);
  });

  it("warn of a kind that no shader knows", () => {
    // The replacement records the call and keeps the expected warning out of the test output.
    const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
    const modifiers = [{ applyTo: "glow", range: false, fresnel: false }];
    // The warning comes while the shader source is written, so calling `shader` is enough and
    // nothing has to be compiled or drawn.
    programOf(new UnlitMaterial()).shader({ modifiers });
    expect(warn).toHaveBeenCalledWith("modifier not implemented", "glow");
    // Puts the real `console.warn` back, so that later tests don't run with the silent one.
    warn.mockRestore();
  });
});
