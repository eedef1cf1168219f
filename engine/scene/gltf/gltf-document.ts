/*
 * Gives types to the parts of a parsed glTF file that the import uses, from scenes through nodes
 * and meshes to accessors and materials. A node holds its mesh and a primitive its material as
 * objects, while textures and lights are also referred to by position. Many fields are optional,
 * as in the format, so the code that reads them supplies the defaults.
 */
import type { TypedArray } from "../../core/functions";

/** What the import reads of a parsed glTF document, in which references are already resolved to objects. */
export interface GLTFDocument {
  textures?: GLTFTexture[];
  materials?: GLTFMaterial[];
  meshes?: GLTFMesh[];
  lights?: GLTFLight[];
  scene?: GLTFScene;
  scenes?: GLTFScene[];
}

/**
 * Filters may stand in the named fields or under GL numbers in `parameters`; `samplerOptions`
 * prefers the named ones.
 */
export interface GLTFSampler {
  minFilter?: number;
  magFilter?: number;
  parameters?: Partial<Record<number, number>>;
}

export interface GLTFTexture {
  id: string;
  sampler?: GLTFSampler;
  source?: { image?: unknown; name?: string; mimeType?: string };
}

export interface GLTFTextureReference {
  /**
   * The material builders use this as an index into their texture list, which must therefore keep
   * the document's order.
   */
  index: number;
  texCoord?: number;
  extensions?: Record<string, unknown>;
  texture?: GLTFTexture;
}

export interface GLTFSpecular {
  specularFactor?: number;
  specularColorFactor?: number[];
  specularTexture?: GLTFTextureReference;
  specularColorTexture?: GLTFTextureReference;
}

export interface GLTFMaterial {
  id: string;
  name?: string;
  pbrMetallicRoughness?: {
    baseColorFactor?: number[];
    baseColorTexture?: GLTFTextureReference;
    metallicFactor?: number;
    roughnessFactor?: number;
    metallicRoughnessTexture?: GLTFTextureReference;
  };
  emissiveFactor?: number[];
  emissiveTexture?: GLTFTextureReference;
  normalTexture?: GLTFTextureReference;
  occlusionTexture?: GLTFTextureReference;
  alphaMode?: "OPAQUE" | "MASK" | "BLEND";
  /** Set by the loader in place of the extension. */
  unlit?: boolean;
  extensions?: {
    KHR_materials_specular?: GLTFSpecular;
    KHR_materials_ior?: { ior?: number };
    KHR_materials_unlit?: object;
  };
}

/**
 * `value` is flat: three vertices of 3 components are 9 numbers. With `normalized`, `min` and
 * `max` are integers like the data and need the same conversion.
 */
export interface GLTFAccessor {
  value: TypedArray;
  components: number;
  componentType: number;
  normalized?: boolean;
  min?: number[];
  max?: number[];
}

export interface GLTFPrimitive {
  attributes: Record<string, GLTFAccessor>;
  indices?: GLTFAccessor;
  mode?: number;
  material?: GLTFMaterial;
}

export interface GLTFMesh {
  id: string;
  name?: string;
  primitives: GLTFPrimitive[];
}

export interface GLTFLight {
  name?: string;
  type?: string;
  color?: number[];
  intensity?: number;
  range?: number;
}

export interface GLTFNode {
  name?: string;
  children?: GLTFNode[];
  mesh?: GLTFMesh;
  /** Position in the document's lights. */
  light?: number;
  /**
   * Sixteen numbers column by column, with the translation in elements 12 to 14.
   */
  matrix?: number[];
  translation?: number[];
  rotation?: number[];
  scale?: number[];
}

export interface GLTFScene {
  id?: string;
  name?: string;
  nodes?: GLTFNode[];
}
