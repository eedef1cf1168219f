/*
 * Types for what goes into decoding a geometry and what comes out. Attributes stay flat arrays,
 * read numComponents values at a time, and may still be quantized; decodeMat then travels with
 * them.
 */
import type { IndexArray } from "../../scene/geometry";
import type { SectionArray } from "../asset-reader";

export interface DecodedAttribute {
  numComponents: number;
  data: SectionArray;
  /** Turns quantized values into real ones: 16 numbers for positions, 9 for texture coordinates. */
  decodeMat?: Float32Array;
  normalize?: boolean;
}

export interface DecodedMorphKey {
  time: number;
  attributes: { position: DecodedAttribute; normal?: DecodedAttribute; tangent?: DecodedAttribute };
}

export interface Boundary {
  min: number[];
  max: number[];
}

export interface DecodedAttributes {
  position: DecodedAttribute;
  normal?: DecodedAttribute;
  texcoord?: DecodedAttribute;
  tangent?: DecodedAttribute;
}

export interface DecodedGeometry {
  primitive: "triangles";
  attributes: DecodedAttributes;
  /**
   * Without indices, computeTangents takes the vertices in order, three to a triangle.
   */
  indices?: IndexArray;
  boundary: Boundary;
  morphKeys?: DecodedMorphKey[];
}

export interface DecodingSwitches {
  decompressPositions?: boolean;
  decompressNormals?: boolean;
  decompressUVs?: boolean;
  computeTangents?: boolean;
}

export interface GeometryRequest {
  geometryId: string;
  morphId: string;
  buffers: { geometry: ArrayBuffer; morph?: ArrayBuffer };
  options: DecodingSwitches;
}

/**
 * Counts whole tuples: 12 values of 3 components are 4 vertices. A length that isn't a multiple of
 * numComponents gives a fraction.
 */
export function countVertices({ data, numComponents }: DecodedAttribute): number {
  return data.length / numComponents;
}
