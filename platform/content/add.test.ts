/*
 * Checks the way from a glTF binary to the files of a story, with small binaries put together in
 * memory. sampleGlb makes a valid file of one triangle, and each test replaces the top-level JSON
 * properties it needs. The first group calls readGlb directly and looks at names, geometry and
 * error messages. The second runs addModels in a temporary folder, reads back the files it wrote,
 * and removes the folder even when an assertion fails.
 */
import assert from "node:assert/strict";
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { describe, it } from "node:test";
import { addModels } from "./add.ts";
import { readGlb } from "./formats/glb.ts";
import type { SceneObject } from "./stories/document.ts";

/** One triangle below a parent that mirrors x and doubles all sizes. */
function sampleGlb(more: object = {}): Buffer {
  // Three places of three 4-byte floats are 36 bytes. The four bytes after them, used by the
  // sparse test as indices, bring the binary chunk to 40, so it needs no padding.
  const places = Buffer.from(Float32Array.from([0, 0, 0, 1, 0, 0, 0, 1, 0]).buffer);
  const data = Buffer.concat([places, Buffer.from([1, 2, 0, 0])]);
  const json = Buffer.from(
    JSON.stringify({
      asset: { version: "2.0" },
      scenes: [{ nodes: [0] }],
      nodes: [
        { name: "Parent", scale: [-2, 2, 2], children: [1] },
        { name: "Child", mesh: 0, translation: [1, 0, 0] },
      ],
      meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
      accessors: [{ bufferView: 0, componentType: 5126, count: 3, type: "VEC3" }],
      bufferViews: [{ buffer: 0, byteLength: places.byteLength }],
      buffers: [{ byteLength: data.byteLength }],
      ...more,
    }),
  );
  // Chunks of a glTF binary have to end on a multiple of four, and JSON is filled up with spaces.
  // A length of 101 gets 3 of them; the outer remainder turns the 4 for an aligned length into 0.
  const text = Buffer.concat([json, Buffer.alloc((4 - (json.length % 4)) % 4, " ")]);
  const chunk = (size: number, type: number): Buffer => Buffer.from(Uint32Array.from([size, type]).buffer);
  // The file's total length counts 28 bytes besides the contents: 12 for this header and 8 for the
  // head of each of the two chunks.
  const header = Buffer.from(Uint32Array.from([0x46546c67, 2, 28 + text.length + data.byteLength]).buffer);
  return Buffer.concat([header, chunk(text.length, 0x4e4f534a), text, chunk(data.byteLength, 0x004e4942), data]);
}

describe("glTF binaries", () => {
  it("keep their names and tree; mirrored parts stay right side out", () => {
    const [parent] = readGlb(sampleGlb(), "sample.glb");
    assert.deepEqual([parent.name, parent.children[0].name], ["Parent", "Child"]);
    const { positions, normals, indices } = parent.children[0].surfaces[0].mesh;
    // The second corner shows the order of transforms: (1, 0, 0) moves by the child's translation
    // to (2, 0, 0), then the parent's scale makes it (-4, 0, 0). Adding 0 turns -0, which comes
    // from multiplying 0 by -2, into 0, as the strict comparison tells them apart.
    assert.deepEqual(
      [...positions].map((v) => v + 0),
      [-2, 0, 0, -4, 0, 0, -2, 2, 0],
    );
    // Mirroring one axis reverses the direction in which the corners go round. Swapping two
    // indices restores it, and so the normal still points to +z, as it would without the mirror.
    assert.deepEqual([...indices], [0, 2, 1]);
    assert.equal(normals[2], 1);
  });

  it("take the elements of sparse accessors", () => {
    const view = { bufferView: 0, componentType: 5126, count: 3, type: "VEC3" };
    // The indices 1 and 2 follow the three places.
    const indices = { bufferView: 1, componentType: 5121 };
    // Replaces the elements 1 and 2. Their values start 12 bytes into the view, after the first
    // place of three floats, so they are the second and third place of the ordinary accessor.
    const sparse = { count: 2, indices, values: { bufferView: 0, byteOffset: 12 } };
    const places = (accessor: object) =>
      readGlb(
        sampleGlb({
          nodes: [{ mesh: 0 }],
          accessors: [accessor],
          bufferViews: [
            { buffer: 0, byteLength: 36 },
            { buffer: 0, byteOffset: 36, byteLength: 2 },
          ],
        }),
        "sparse.glb",
      )[0].surfaces[0].mesh.positions;
    // JSON.stringify drops the undefined bufferView, so the accessor starts as zeros. Element 0
    // stays (0, 0, 0), which is also the first place of the triangle, and the other two come from
    // the sparse values: both readings have to agree.
    assert.deepEqual(places({ ...view, bufferView: undefined, sparse }), places(view));
  });

  // Both messages have to start with the file's name, since several files can be added in one
  // call.
  it("say what is wrong with a file", () => {
    assert.throws(
      () => readGlb(Buffer.from("solid a stone, not a model"), "stone.stl"),
      /stone\.stl is not a glTF binary/,
    );
    assert.throws(
      () => readGlb(sampleGlb({ extensionsRequired: ["KHR_draco_mesh_compression"] }), "small.glb"),
      /small\.glb needs KHR_draco/,
    );
  });
});

describe("adding models", () => {
  it("gives every object an id and every surface a file of its own, whatever the nodes are called", () => {
    const folder = mkdtempSync(join(tmpdir(), "add-"));
    try {
      // Two surfaces for each mesh, so that names made for second surfaces compete with names of
      // nodes. The first "bone" takes "bone" and "bone-1", the latter being also the slug of the
      // node "bone 1", which has to move on to "bone-1-2".
      const primitives = Array.from({ length: 2 }, () => ({ attributes: { POSITION: 0 } }));
      const nodes = [
        { name: "root", children: [1, 2, 3] },
        { name: "bone", mesh: 0 },
        { name: "bone 1", mesh: 0 },
        { name: "bone", mesh: 0 },
      ];
      const file = join(folder, "sample.glb");
      writeFileSync(file, sampleGlb({ nodes, meshes: [{ primitives }] }));
      const id = addModels(folder, "Sample", [file]);
      const { sceneGraph } = JSON.parse(readFileSync(join(folder, `modules/${id}.json`), "utf8")) as {
        sceneGraph: SceneObject[];
      };
      // Flattens the tree, each object before those below it.
      const list = (object: SceneObject): SceneObject[] => [object, ...(object.objects ?? []).flatMap(list)];
      const objects = sceneGraph.flatMap(list);
      const geometries = objects.flatMap(({ renderables = [] }) => renderables.map(({ geometryId }) => geometryId));
      // Five objects are the story's root and the four nodes. The node called "root" must not
      // share an id with the story's own.
      assert.deepEqual([objects.length, new Set(objects.map(({ objectId }) => objectId)).size], [5, 5]);
      // Three nodes with a mesh of two primitives each make six geometries, none of which may
      // overwrite another.
      assert.deepEqual([geometries.length, new Set(geometries).size], [6, 6]);
    } finally {
      rmSync(folder, { recursive: true });
    }
  });

  it("keeps models apart whose names are written in another alphabet, and adds nothing of a broken set", () => {
    const folder = mkdtempSync(join(tmpdir(), "add-"));
    try {
      const [file, broken] = [join(folder, "sample.glb"), join(folder, "broken.glb")];
      writeFileSync(file, sampleGlb());
      writeFileSync(broken, "solid a stone, not a model");
      // The good file comes first, so this fails if anything is written before the second one is
      // read.
      assert.throws(() => addModels(folder, "Pair", [file, broken]), /not a glTF binary/);
      assert.deepEqual(readdirSync(folder).sort(), ["broken.glb", "sample.glb"]);
      const ids = ["Heart", "心臓", "肝臓", "Heart 心", "Heart"].map((title) => addModels(folder, title, [file]));
      // The two titles without Latin letters have the same slug and differ just by their hash, and
      // "Heart 心" must not fall together with "Heart". The same title given twice yields the same
      // id, so five titles make four.
      assert.deepEqual([ids[0], ids[4], new Set(ids).size], ["added/heart", "added/heart", 4]);
    } finally {
      rmSync(folder, { recursive: true });
    }
  });

  it("lets a half-transparent picture show what is behind it, where the file wants that", () => {
    const folder = mkdtempSync(join(tmpdir(), "add-"));
    try {
      const pbrMetallicRoughness = { baseColorTexture: { index: 0 } };
      // The undefined mode stands for a material that doesn't name one, which glTF treats as
      // opaque. The names become the file names that are read back below.
      const materials = ["BLEND", "MASK", "OPAQUE", undefined].map((alphaMode) => ({
        name: String(alphaMode),
        alphaMode,
        pbrMetallicRoughness,
      }));
      const primitives = materials.map((_, material) => ({ attributes: { POSITION: 0 }, material }));
      const file = join(folder, "glass.glb");
      // The triangle's bytes serve as the picture. They needn't be a real PNG, because addModels
      // hashes and copies them without decoding.
      const images = [{ bufferView: 0, mimeType: "image/png" }];
      writeFileSync(file, sampleGlb({ meshes: [{ primitives }], materials, textures: [{ source: 0 }], images }));
      addModels(folder, "Glass", [file]);
      const read = ({ name }: { name: string }) =>
        readFileSync(
          join(folder, `assets/added-glass/materials/materials.material-${name.toLowerCase()}.json`),
          "utf8",
        );
      // BLEND and MASK take opacity from the picture's alpha; the other two must not, although
      // they use the same picture.
      assert.deepEqual(
        materials.map((material) => "opacityMaps" in JSON.parse(read(material))),
        [true, true, false, false],
      );
      const other = join(folder, "other.glb");
      const bufferViews = [
        { buffer: 0, byteLength: 36 },
        { buffer: 0, byteOffset: 36, byteLength: 2 },
      ];
      // The second file has the same material names but takes its picture from the last two bytes,
      // so the pictures' hashes differ.
      const others = [{ bufferView: 1, mimeType: "image/png" }];
      const document = { meshes: [{ primitives }], materials, textures: [{ source: 0 }], images: others, bufferViews };
      writeFileSync(other, sampleGlb(document));
      addModels(folder, "Both", [file, other]);
      const pictures = readdirSync(join(folder, "states/added-both/materials/materials"));
      // Four materials in each of two files. If materials were told apart by name alone, there
      // would be four pictures, and one file's surfaces would show those of the other.
      assert.equal(pictures.length, 8, "a name means another picture in each file");
    } finally {
      rmSync(folder, { recursive: true });
    }
  });
});
