/*
 * Reads the meshes of a binary glTF file into geometries, each with a name and a color. The JSON
 * chunk is parsed first; its nodes lead to meshes, their primitives to accessors, and these to
 * places in the binary chunk, over which typed arrays are laid without copying. The file's buffer
 * therefore has to stay unchanged as long as the geometries use it.
 */
import { KestrovaneGeometry, type GeometryInput } from "../../engine/scene/geometry";

interface Accessor {
  bufferView: number;
  byteOffset?: number;
  componentType: number;
  count: number;
  type: "SCALAR" | "VEC2" | "VEC3" | "VEC4";
}

interface Document {
  nodes: {
    mesh?: number;
    name?: string;
    matrix?: number[];
    translation?: number[];
    rotation?: number[];
    scale?: number[];
    children?: number[];
  }[];
  scenes: { nodes: number[] }[];
  meshes: { name: string; primitives: { attributes: Record<string, number>; indices: number; material?: number }[] }[];
  accessors: Accessor[];
  bufferViews: { byteOffset?: number; byteLength: number; byteStride?: number }[];
  materials: { pbrMetallicRoughness?: { baseColorFactor?: number[] } }[];
}

export interface Structure {
  name: string;
  geometry: KestrovaneGeometry;
  color: number[];
  matrix?: number[];
}

/**
 * Keyed by glTF's component type. A type that is not listed gives undefined, and constructing the
 * array then throws.
 */
const ARRAYS = { 5121: Uint8Array, 5123: Uint16Array, 5125: Uint32Array, 5126: Float32Array } as unknown as Record<
  number,
  typeof Float32Array
>;
const SIZES = { SCALAR: 1, VEC2: 2, VEC3: 3, VEC4: 4 };

/**
 * The structures of an uncompressed binary glTF file, as far as the benchmark needs them. Their arrays are views of
 * the file, as those of decoded geometry are views of the worker's buffer.
 */
export function readStructures(buffer: ArrayBuffer): Structure[] {
  const view = new DataView(buffer);
  // The file header takes 12 bytes, then come the first chunk's length and type, 4 bytes each, so
  // the JSON starts at byte 20. Numbers are little-endian.
  const jsonLength = view.getUint32(12, true);
  const document = JSON.parse(new TextDecoder().decode(new Uint8Array(buffer, 20, jsonLength))) as Document;
  // Skips the 8 bytes of length and type before the binary data: with 1000 bytes of JSON, the data
  // starts at byte 1028.
  const start = 20 + jsonLength + 8;
  const read = (index: number) => {
    const { bufferView, byteOffset = 0, componentType, count, type } = document.accessors[index];
    const ArrayType = ARRAYS[componentType];
    const at = start + (document.bufferViews[bufferView].byteOffset ?? 0) + byteOffset;
    // The length counts numbers, not bytes: 10 elements of VEC3 make 30. Elements have to be
    // packed without gaps, and the start has to be a multiple of the number's size, or the
    // constructor throws.
    return new ArrayType(buffer, at, count * SIZES[type]);
  };
  // Nodes without a mesh give nothing, and a mesh of several primitives gives as many structures
  // with the same name.
  return document.nodes.flatMap(({ mesh, name = "" }) =>
    mesh === undefined
      ? []
      : document.meshes[mesh].primitives.map(({ attributes, indices, material }) => {
          const input = {
            position: read(attributes["POSITION"]),
            normal: read(attributes["NORMAL"]),
            indices: read(indices),
          };
          // A primitive without a material takes the file's first, and white stands in where no
          // color is given.
          const color = document.materials[material ?? 0]?.pbrMetallicRoughness?.baseColorFactor ?? [1, 1, 1];
          return {
            name,
            geometry: new KestrovaneGeometry(input as unknown as GeometryInput),
            color: color.slice(0, 3),
          };
        }),
  );
}
