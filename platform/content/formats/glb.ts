/** Reads glTF binaries: the tree of nodes and the triangles of their meshes, in metres. */
import { mat3, mat4, vec3 } from "gl-matrix";
import { smoothNormals } from "../shapes/mesh.ts";
import type { Mesh } from "../shapes/mesh.ts";

interface Accessor {
  bufferView?: number;
  byteOffset?: number;
  componentType: number;
  count: number;
  normalized?: boolean;
  type: keyof typeof WIDTHS;
  /** Elements that replace those of the buffer view, or zeros where there is none. */
  sparse?: {
    /**
     * The number of replaced elements, not of all elements.
     */
    count: number;
    indices: Pick<Accessor, "bufferView" | "byteOffset" | "componentType">;
    values: Pick<Accessor, "bufferView" | "byteOffset">;
  };
}

interface Primitive {
  attributes: Record<string, number>;
  indices?: number;
  material?: number;
  mode?: number;
}

interface Document {
  accessors?: Accessor[];
  bufferViews?: { byteOffset?: number; byteLength: number; byteStride?: number }[];
  extensionsRequired?: string[];
  images?: { bufferView?: number; mimeType?: string }[];
  materials?: {
    name?: string;
    alphaMode?: "OPAQUE" | "MASK" | "BLEND";
    pbrMetallicRoughness?: { baseColorFactor?: number[]; baseColorTexture?: { index: number } };
  }[];
  meshes?: { primitives: Primitive[] }[];
  nodes?: {
    name?: string;
    mesh?: number;
    children?: number[];
    matrix?: number[];
    translation?: number[];
    rotation?: number[];
    scale?: number[];
  }[];
  scene?: number;
  scenes?: { nodes?: number[] }[];
  textures?: { source?: number }[];
}

const WIDTHS = { SCALAR: 1, VEC2: 2, VEC3: 3, VEC4: 4, MAT2: 4, MAT3: 9, MAT4: 16 };
/**
 * By glTF component type: bytes per number, the divisor that brings a normalized number to at most
 * 1, and the little-endian read. The 32-bit types have the divisor 1, which leaves them as they
 * are.
 */
const READERS: Record<number, readonly [size: number, most: number, read: (data: DataView, at: number) => number]> = {
  5120: [1, 127, (d, i) => d.getInt8(i)],
  5121: [1, 255, (d, i) => d.getUint8(i)],
  5122: [2, 32767, (d, i) => d.getInt16(i, true)],
  5123: [2, 65535, (d, i) => d.getUint16(i, true)],
  5125: [4, 1, (d, i) => d.getUint32(i, true)],
  5126: [4, 1, (d, i) => d.getFloat32(i, true)],
};
const TRIANGLES = 4;

export interface SceneMaterial {
  name: string;
  /** Red, green, blue and opacity, 0 to 1, as light. */
  color: number[];
  image?: { data: Uint8Array; type: string; isTransparent: boolean };
}

export interface SceneNode {
  name: string;
  /** The node's own surfaces, placed in the scene. */
  surfaces: { mesh: Mesh; material?: SceneMaterial }[];
  children: SceneNode[];
}

/**
 * Walks the node tree from `scene` and bakes each node's world transform into its vertices, so the
 * result carries no matrices. Numbers pass through `#values`, which hands out a new array on each
 * call; `#mesh` relies on that when it changes them in place.
 */
class Reader {
  readonly #json: Document;
  readonly #bytes: Buffer;

  constructor(json: Document, bytes: Buffer) {
    this.#json = json;
    this.#bytes = bytes;
  }

  scene(): SceneNode[] {
    const { scenes, scene = 0, nodes = [] } = this.#json;
    const children = new Set(nodes.flatMap((node) => node.children ?? []));
    // Without a usable scene, the roots are the nodes that no other node lists as a child.
    // Otherwise a child would appear twice, once without its parent's transform.
    const roots = scenes?.[scene]?.nodes ?? [...nodes.keys()].filter((i) => !children.has(i));
    return roots.map((i) => this.#node(i, mat4.create()));
  }

  #node(index: number, parent: mat4): SceneNode {
    const node = this.#json.nodes?.[index];
    if (!node) throw new Error(`Node ${index} is missing`);
    // The matrix wins over separate parts, and an absent part leaves the node unchanged. Both glTF
    // and gl-matrix store matrices column by column, so it needs no transposing.
    const own = node.matrix
      ? mat4.clone(node.matrix as unknown as mat4)
      : mat4.fromRotationTranslationScale(
          mat4.create(),
          (node.rotation ?? [0, 0, 0, 1]) as [number, number, number, number],
          (node.translation ?? [0, 0, 0]) as vec3,
          (node.scale ?? [1, 1, 1]) as vec3,
        );
    // The node's own transform applies first, then its parent's; swapping the factors would
    // misplace every nested part that is turned or scaled.
    const world = mat4.multiply(mat4.create(), parent, own);
    const primitives = node.mesh === undefined ? [] : (this.#json.meshes?.[node.mesh]?.primitives ?? []);
    return {
      name: node.name ?? `Part ${index + 1}`,
      surfaces: primitives
        .filter(({ mode = TRIANGLES }) => mode === TRIANGLES)
        .map((primitive) => ({ mesh: this.#mesh(primitive, world), material: this.#material(primitive.material) })),
      children: (node.children ?? []).map((child) => this.#node(child, world)),
    };
  }

  /**
   * The order matters: corners are swapped and positions placed before `smoothNormals` may need
   * them, so computed normals already fit the scene and need no turning.
   */
  #mesh({ attributes, indices }: Primitive, world: mat4): Mesh {
    const positions = this.#values(attributes["POSITION"]);
    // Without indices, each three vertices in a row form a triangle, so the indices are just 0, 1,
    // 2 and so on.
    const faces =
      indices === undefined
        ? Uint32Array.from({ length: positions.length / 3 }, (_, i) => i)
        : Uint32Array.from(this.#values(indices));
    // A mirroring transform turns the triangles inside out.
    if (mat4.determinant(world) < 0)
      for (let i = 0; i < faces.length; i += 3) [faces[i + 1], faces[i + 2]] = [faces[i + 2], faces[i + 1]];
    const place = vec3.create();
    for (let i = 0; i < positions.length; i += 3)
      positions.set(vec3.transformMat4(place, positions.subarray(i, i + 3) as unknown as vec3, world), i);
    let normals = attributes["NORMAL"] === undefined ? undefined : this.#values(attributes["NORMAL"]);
    if (normals) {
      // Normals need the inverse transpose, or uneven scaling would tilt them off their surface. A
      // transform that flattens space has no inverse; the normals then keep their direction.
      // Scaling also changes their length, hence the normalizing.
      const turn = mat3.normalFromMat4(mat3.create(), world) ?? mat3.create();
      for (let i = 0; i < normals.length; i += 3)
        normals.set(
          vec3.normalize(place, vec3.transformMat3(place, normals.subarray(i, i + 3) as unknown as vec3, turn)),
          i,
        );
    } else normals = smoothNormals(positions, faces);
    // Missing coordinates start as zeros and still pass through the flip below, so each vertex
    // ends at (0, 1). A stored v of 0.25 becomes 0.75.
    const uvs =
      attributes["TEXCOORD_0"] === undefined
        ? new Float32Array((positions.length / 3) * 2)
        : this.#values(attributes["TEXCOORD_0"]);
    // Pictures stand on their first row there, on their last row here.
    for (let i = 1; i < uvs.length; i += 2) uvs[i] = 1 - uvs[i];
    return { positions, normals, uvs, indices: faces };
  }

  #values(index: number): Float32Array {
    const accessor = this.#json.accessors?.[index];
    if (!accessor) throw new Error(`Accessor ${index} is missing`);
    const out = this.#read(accessor);
    const { sparse } = accessor;
    if (!sparse) return out;
    const { count, indices } = sparse;
    // The replacements share the accessor's type but not its place: `byteOffset: 0` drops the
    // accessor's own offset before that of `sparse.values`, if given, takes over.
    const values = this.#read({ ...accessor, byteOffset: 0, ...sparse.values, count });
    const width = WIDTHS[accessor.type];
    // Places count whole elements: with three numbers each, place 5 overwrites numbers 15 to 17.
    this.#read({ ...indices, count, type: "SCALAR" }).forEach((place, i) =>
      out.set(values.subarray(i * width, (i + 1) * width), place * width),
    );
    return out;
  }

  #read(accessor: Accessor): Float32Array {
    const width = WIDTHS[accessor.type];
    const out = new Float32Array(accessor.count * width);
    const view = accessor.bufferView === undefined ? undefined : this.#json.bufferViews?.[accessor.bufferView];
    if (!view) return out;
    const [size, most, read] = READERS[accessor.componentType];
    // The bytes are a slice of the file's buffer, so the view must begin at their own offset
    // within it.
    const data = new DataView(this.#bytes.buffer, this.#bytes.byteOffset, this.#bytes.byteLength);
    const start = (view.byteOffset ?? 0) + (accessor.byteOffset ?? 0);
    // Interleaved data sets a stride: positions and normals as floats side by side lie 24 bytes
    // apart, though a position takes only 12. Without a stride, the elements are packed tightly.
    const stride = view.byteStride ?? size * width;
    for (let i = 0; i < accessor.count; i++)
      for (let k = 0; k < width; k++)
        out[i * width + k] = read(data, start + i * stride + k * size) / (accessor.normalized ? most : 1);
    return out;
  }

  #material(index: number | undefined): SceneMaterial | undefined {
    const material = index === undefined ? undefined : this.#json.materials?.[index];
    if (!material) return undefined;
    const { baseColorFactor = [1, 1, 1, 1], baseColorTexture } = material.pbrMetallicRoughness ?? {};
    // The way leads from texture to image by index; -1 stands for a texture without a source and
    // finds no image. Only images inside the binary are taken, so one without a buffer view leaves
    // just the colour. The data stays encoded, as a slice that shares the file's memory.
    const image = baseColorTexture && this.#json.images?.[this.#json.textures?.[baseColorTexture.index]?.source ?? -1];
    const view = image?.bufferView === undefined ? undefined : this.#json.bufferViews?.[image.bufferView];
    const start = view?.byteOffset ?? 0;
    return {
      name: material.name ?? `material-${index}`,
      color: baseColorFactor,
      ...(view && {
        image: {
          data: this.#bytes.subarray(start, start + view.byteLength),
          type: image?.mimeType ?? "image/png",
          isTransparent: (material.alphaMode ?? "OPAQUE") !== "OPAQUE",
        },
      }),
    };
  }
}

/** The roots of a file's scene. `name` is for messages. */
export function readGlb(file: Buffer, name: string): SceneNode[] {
  if (file.length < 20 || file.readUInt32LE(0) !== 0x46546c67)
    throw new Error(`${name} is not a glTF binary; export the model as .glb`);
  // The JSON begins at byte 20, after the 12-byte file header and the 8 bytes that head its chunk.
  // The binary chunk has a head of 8 bytes too, so its data begins at 28 + length.
  const length = file.readUInt32LE(12);
  const json = JSON.parse(file.toString("utf8", 20, 20 + length)) as Document;
  // Only extensions that the file calls required can stop the reading; optional ones are ignored.
  const unknown = json.extensionsRequired?.filter(
    (extension) => !/^KHR_(materials|mesh_quantization|texture_transform)/.test(extension),
  );
  if (unknown?.length)
    throw new Error(`${name} needs ${unknown.join(", ")}, which this reader lacks; export it without compression`);
  return new Reader(json, file.subarray(28 + length)).scene();
}
