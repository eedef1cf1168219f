import type { mat3, mat4 } from "gl-matrix";
import { copyBox, emptyBox, type Box, type ReadonlyBox } from "./picking/aabb";
import { EventEmitter } from "../core/event-emitter";
import { isTypedArray, type TypedArray } from "../core/functions";

export enum MeshTopology {
  points = "points",
  lines = "lines",
  lineLoop = "line-loop",
  lineStrip = "line-strip",
  triangles = "triangles",
  triangleStrip = "triangle-strip",
  triangleFan = "triangle-fan",
}

/** GPU codes for how an attribute's buffer is used. */
export const STATIC_DRAW = 35044;
export const DYNAMIC_DRAW = 35048;

export type IndexArray = Uint8Array | Uint16Array | Uint32Array;

/** Values for each vertex. */
export interface ArrayAttribute {
  data: TypedArray;
  /** Values per vertex. */
  numComponents: number;
  /** Whether the GPU reads integers as fractions. */
  normalize: boolean;
  /** Bytes between vertices; 0 means packed. */
  stride: number;
  /** Byte offset of the first value. */
  offset: number;
  /** Turns quantized values into real ones: 4×4 for positions, 3×3 for texture coordinates. */
  decodeMat?: mat4 | mat3;
  drawType: number;
  value?: undefined;
}

/** The same value for every vertex. */
export interface ConstantAttribute {
  value: number[] | TypedArray;
  data?: undefined;
}

export type Attribute = ArrayAttribute | ConstantAttribute;

type NumberArrayType = new (values: ArrayLike<number>) => TypedArray;

export type AttributeInput =
  | TypedArray
  | number[]
  | (Partial<Omit<ArrayAttribute, "data" | "value">> & {
      data: TypedArray | number[];
      value?: undefined;
      /** The kind of array that a plain list becomes. */
      type?: NumberArrayType;
      name?: string;
    })
  | (ConstantAttribute & { name?: string });

export interface GeometryInput {
  [name: string]: AttributeInput | IndexArray | undefined;
  indices?: IndexArray | number[];
}

/** One complete set of a mesh's positions (and normals, tangents) at a time of its animation. */
export interface MorphKey {
  time: number;
  attributes: { position: ArrayAttribute; normal?: ArrayAttribute; tangent?: ArrayAttribute };
}

export class Geometry extends EventEmitter {
  attributes: Record<string, Attribute> = {};
  indices: IndexArray | undefined;
  readonly bounds: Box = emptyBox();
  name = "";
  private topologyValue = MeshTopology.triangles;
  private offsetValue = 0;
  private countValue: number;

  constructor(attributes: GeometryInput = {}, bounds?: ReadonlyBox | null) {
    super();
    const { indices, ...inputs } = attributes;
    for (const [name, input] of Object.entries(inputs)) {
      if (input)
        this.attributes[(input as { name?: string }).name ?? name] = makeAttribute(name, input as AttributeInput);
    }
    const positions = this.attributes["position"]?.data;
    if (indices) this.indices = makeIndices(indices, positions);
    if (bounds) copyBox(this.bounds, bounds);
    else if (positions) setGeometryBounds(this.bounds, positions);
    this.countValue = this.indices?.length ?? (positions ? positions.length / 3 : 0);
  }

  get topology(): MeshTopology {
    return this.topologyValue;
  }

  set topology(topology: MeshTopology) {
    if (topology === this.topologyValue) return;
    this.topologyValue = topology;
    this.changed("topology");
  }

  /** First index (or vertex) drawn. */
  get offset(): number {
    return this.offsetValue;
  }

  set offset(offset: number) {
    if (offset === this.offsetValue) return;
    this.offsetValue = offset;
    this.changed("offset");
  }

  /** Number of indices (or vertices) drawn. */
  get count(): number {
    return this.countValue;
  }

  set count(count: number) {
    if (count === this.countValue) return;
    this.countValue = count;
    this.changed("count");
  }

  override destroy(): void {
    this.emit("destroy", { geometry: this });
    this.attributes = {};
    super.destroy();
  }

  private changed(property: string): void {
    this.emit("change", { geometry: this, property });
  }
}

/** The geometry of an anatomy object, which may blend between morph keys. */
export class KestrovaneGeometry extends Geometry {
  morphKeys: MorphKey[] = [];
}

/** Grows an emptied box over a flat list of x, y, z values as stored. */
export function setGeometryBounds(box: Box, values: ArrayLike<number>): Box {
  copyBox(box, emptyBox());
  const { min, max } = box;
  for (let i = 0; i + 2 < values.length; i += 3) {
    for (let axis = 0; axis < 3; axis++) {
      const value = values[i + axis];
      if (value < min[axis]) min[axis] = value;
      if (value > max[axis]) max[axis] = value;
    }
  }
  return box;
}

/** An index array wide enough for the vertices, of a length or from a source; the largest value stays free. */
export function bigEnoughUintArray(
  vertexCount: number,
  source: number | ArrayLike<number> | ArrayBuffer,
  byteOffset?: number,
  length?: number,
): IndexArray {
  const IndexType = vertexCount < 256 ? Uint8Array : vertexCount < 65536 ? Uint16Array : Uint32Array;
  if (source instanceof ArrayBuffer) return new IndexType(source, byteOffset, length);
  return typeof source === "number" ? new IndexType(source) : new IndexType(source);
}

function makeIndices(indices: IndexArray | number[], positions: ArrayLike<number> | undefined): IndexArray {
  if (isTypedArray(indices)) return indices as IndexArray;
  return positions ? bigEnoughUintArray(positions.length / 3, indices) : new Uint32Array(indices);
}

export function makeAttribute(name: string, input: AttributeInput): Attribute {
  if (Array.isArray(input) || isTypedArray(input)) return makeAttribute(name, { data: input });
  if (input.value !== undefined) {
    if (!Array.isArray(input.value) && !isTypedArray(input.value))
      throw new Error("array.value is not array or TypedArray");
    return { value: input.value };
  }
  const { data: values, type: ArrayType = Float32Array as NumberArrayType } = input;
  const data = isTypedArray(values) ? values : new ArrayType(values);
  const attribute: ArrayAttribute = {
    data,
    numComponents: input.numComponents ?? guessNumComponents(name, data.length),
    normalize: input.normalize || data instanceof Int8Array || data instanceof Uint8Array,
    stride: input.stride ?? 0,
    offset: input.offset ?? 0,
    drawType: input.drawType ?? STATIC_DRAW,
  };
  if (input.decodeMat) attribute.decodeMat = input.decodeMat;
  return attribute;
}

function guessNumComponents(name: string, count: number): number {
  const guess = /coord|texture|\buvs?\b/i.test(name) ? 2 : /colou?r/i.test(name) ? 4 : 3;
  if (count % guess === 0) return guess;
  throw new Error(
    `Can not guess numComponents for attribute '${name}'. Tried ${guess} but ${count} values is not evenly divisible by ${guess}. You should specify it.`,
  );
}
