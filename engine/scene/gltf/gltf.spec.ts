/*
 * Tests the glTF import from a binary file to scene nodes, and its converters one by one. The
 * end-to-end cases build a small file in memory and pass it through `parseGLTF` and then
 * `processGLTF`; the others call the geometry, material and sampler functions with hand-written
 * objects. A spy takes the place of `console.warn` in each test, so that warnings can be compared.
 * One case draws a pixel and needs a real canvas.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { RenderStage } from "../../testing/render-stage";
import { UnlitMaterial } from "../materials";
import { MeshNode } from "../mesh-node";
import { findSceneNodeByName } from "../scene-tree";
import type { GLTFAccessor, GLTFDocument, GLTFMaterial } from "./gltf-document";
import { gltfGeometry, normalizeAccessorData } from "./gltf-geometry";
import { gltfBuildLegacyMaterial, gltfBuildPhysicalMaterial, gltfBuildUnlitMaterial } from "./gltf-materials";
import { makeTexture, samplerOptions } from "./gltf-textures";
import { parseGLTF } from "./load-gltf";
import { processGLTF } from "./process-gltf";

/** A binary file with one triangle that two nodes show, unless the second is left out. */
function makeGLB(nodes: object[]): ArrayBuffer {
  // Nine floats fill 36 bytes and the twelve colour bytes follow, which gives the offsets and the
  // total of 48 in the JSON. A change to either array has to be repeated there.
  const positions = new Float32Array([0, 0, 0, 1, 0, 0, 0, 1, 0]);
  const colours = Uint8Array.of(255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255);
  const json = JSON.stringify({
    asset: { version: "2.0" },
    scenes: [{ nodes: nodes.map((_, i) => i) }],
    nodes,
    meshes: [{ name: "skin", primitives: [{ attributes: { POSITION: 0, COLOR_0: 1 } }] }],
    accessors: [
      { bufferView: 0, componentType: 5126, count: 3, type: "VEC3", min: [0, 0, 0], max: [1, 1, 0] },
      { bufferView: 1, componentType: 5121, count: 3, type: "VEC4", normalized: true },
    ],
    bufferViews: [
      { buffer: 0, byteLength: 36 },
      { buffer: 0, byteOffset: 36, byteLength: 12 },
    ],
    buffers: [{ byteLength: 48 }],
  });
  // Chunks of a binary glTF are multiples of 4 bytes long, and the JSON one is filled up with
  // spaces: 61 characters become 64. Counting characters works as long as the node names are plain
  // ASCII.
  const text = new TextEncoder().encode(json.padEnd(Math.ceil(json.length / 4) * 4));
  // The 28 bytes are the file header of 12 and two chunk headers of 8 each. Typed arrays use the
  // machine's byte order, which has to be little-endian, as the format demands.
  const header = Uint32Array.of(0x46546c67, 2, 28 + text.length + 48, text.length, 0x4e4f534a);
  const binary = Uint32Array.of(48, 0x004e4942);
  const parts = [header, text, binary, positions, colours];
  const bytes = new Uint8Array(header[2]);
  let offset = 0;
  for (const part of parts) {
    // The view copies the raw bytes. Setting from the part itself would convert each element to
    // one byte and lose the floats and the header words.
    bytes.set(new Uint8Array(part.buffer, part.byteOffset, part.byteLength), offset);
    offset += part.byteLength;
  }
  return bytes.buffer;
}

const options = { makeMaterial: gltfBuildPhysicalMaterial };

describe("glTF import", () => {
  let warn: ReturnType<typeof vi.spyOn>;
  // `void` matters here: Vitest would take a returned function for a cleanup and call it, and a
  // spy is a function.
  beforeEach(() => void (warn = vi.spyOn(console, "warn").mockImplementation(() => undefined)));
  afterEach(() => void vi.restoreAllMocks());

  it("turns a binary file into nodes", async () => {
    // The last column holds the translation (5, 6, 7), which the node must take over as its
    // position.
    const matrix = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 5, 6, 7, 1];
    const root = processGLTF(await parseGLTF(makeGLB([{ name: "arm", mesh: 0, matrix }])), options);
    expect(findSceneNodeByName(root, "arm")!.position).toEqual(Float32Array.of(5, 6, 7));
    const mesh = [...findSceneNodeByName(root, "skin")!.children][0] as MeshNode;
    expect(mesh).toBeInstanceOf(MeshNode);
    expect(mesh.material!.name).toBe("<missing material>");
    // The primitive has no indices, so the count is 9 / 3 positions. The upper corner is the one
    // declared in the accessor.
    expect(mesh.geometry).toMatchObject({ name: "skin", count: 3, bounds: { max: [1, 1, 0] } });
    // The first vertex is stored as the bytes 255, 0, 0, 255 and marked as normalized, so it
    // arrives as fractions.
    expect([...mesh.geometry!.attributes["color"].data!.subarray(0, 4)]).toEqual([1, 0, 0, 1]);
  });

  it("refuses a mesh in two places, nodes in a circle and a document without a scene", async () => {
    // References are resolved to objects, so both nodes hold the very same mesh.
    const twice = await parseGLTF(makeGLB([{ mesh: 0 }, { mesh: 0 }]));
    expect(() => processGLTF(twice, options)).toThrow("Duplicate mesh parent");
    const node = { name: "ring", children: [] as object[] };
    // The node is now a child of the scene and of itself; a plain walk down the tree would not
    // end.
    node.children.push(node);
    expect(() => processGLTF({ scenes: [{ nodes: [node] }] } as GLTFDocument, options)).toThrow(
      /"ring" has more than one/,
    );
    expect(() => processGLTF({}, options)).toThrow("no scene");
  });

  it("keeps the colours of half-transparent images", async () => {
    const canvas = document.createElement("canvas");
    const context = canvas.getContext("2d")!;
    context.fillStyle = "rgb(255 0 0 / 25%)";
    context.fillRect(0, 0, canvas.width, canvas.height);
    const file = { asset: { version: "2.0" }, images: [{ uri: canvas.toDataURL() }], textures: [{ source: 0 }] };
    const { textures } = await parseGLTF(new TextEncoder().encode(JSON.stringify(file)).buffer);
    const stage = new RenderStage();
    stage.add(new UnlitMaterial({ baseColorMaps: [{ texture: makeTexture(textures![0])!, blendMode: "over" }] }));
    // Multiplied by its alpha of 25%, the red would be stored as about 64 of 255, so a value above
    // 250 shows that it was kept apart from the alpha.
    expect(stage.pixel()[0]).toBeGreaterThan(250);
    stage.destroy();
  });

  it("maps samplers", () => {
    const defaults = { min: "linear", mag: "linear", mipmapFilter: "nearest", wrapU: "repeat", wrapV: "repeat" };
    expect(samplerOptions()).toEqual(defaults);
    // 9987 is linear both within and between levels, so `min` stays at its default and
    // `mipmapFilter` changes. The absent wrap setting for v stays at repeat.
    expect(samplerOptions({ parameters: { 10241: 9987, 10240: 9728, 10242: 33071 } })).toEqual({
      ...defaults,
      mag: "nearest",
      mipmapFilter: "linear",
      wrapU: "clamp-to-edge",
    });
  });

  it("turns integers that stand for fractions into them", () => {
    // −128 / 127 is a little below −1 and must be clamped.
    expect([...normalizeAccessorData(Int8Array.of(-128, 127), 5120)]).toEqual([-1, 1]);
    expect([...normalizeAccessorData(Uint16Array.of(65535), 5123)]).toEqual([1]);
    const position: GLTFAccessor = { value: new Float32Array(9), components: 3, componentType: 5126 };
    gltfGeometry({ attributes: { POSITION: position }, mode: 1 });
    expect(warn).toHaveBeenCalledWith("Unknown primitive mode: 1");
  });

  it("leaves out vertex colours that are all white", () => {
    const white: GLTFAccessor = { value: new Float32Array(12).fill(1), components: 4, componentType: 5126 };
    // The values are floats of 1 already, and no other attribute is given, so an empty record
    // means that the colours were dropped.
    expect(gltfGeometry({ attributes: { COLOR_0: white } }).attributes).toEqual({});
  });

  it("builds each material model", () => {
    const material: GLTFMaterial = {
      id: "m",
      pbrMetallicRoughness: {
        baseColorFactor: [1, 0.5, 0, 0.25],
        baseColorTexture: { index: 0 },
        roughnessFactor: 0.5,
      },
      emissiveFactor: [0, 0, 1],
      extensions: { KHR_materials_specular: { specularFactor: 0.5 } },
    };
    // The texture list is empty on purpose: each builder must still give a material, with the
    // factors alone.
    expect(gltfBuildLegacyMaterial(material, [])).toMatchObject({
      type: "metallic",
      opacity: 0.25,
      roughness: 0.5,
      textures: [],
    });
    expect(gltfBuildUnlitMaterial(material, [])).toMatchObject({ type: "unlit", opacity: 0.25, baseColorMaps: [] });
    expect(gltfBuildPhysicalMaterial(material, [])).toMatchObject({
      type: "physical",
      metallic: 1,
      specularFactor: 0.5,
    });
    // The order follows the three builders. The legacy one warns of the specular factor and then
    // the texture, the unlit one uses its own wording, and the physical one warns twice because
    // colour and opacity share the texture.
    expect(warn.mock.calls.flat()).toEqual([
      "GLTF specularFactor (0.5) not supported",
      "Texture '0' missing from GLTF",
      "Texture [0] missing from GLTF",
      "Texture '0' missing from GLTF",
      "Texture '0' missing from GLTF",
    ]);
  });
});
