/*
 * Converts a glTF primitive into a geometry: normalized integers become fractions, attributes get
 * the engine's names, and the bounds come from the declared range of the positions. A caller can
 * pass its own factory to get another kind of `Geometry`. Indices and values that need no
 * conversion are handed on as the same arrays, not as copies.
 */
import type { ReadonlyBox } from "../picking/aabb";
import { isTypedArray, type TypedArray } from "../../core/functions";
import { Geometry, type GeometryInput } from "../geometry";
import type { GLTFAccessor, GLTFPrimitive } from "./gltf-document";

export type MakeGeometry = (arrays: GeometryInput, bounds?: ReadonlyBox) => Geometry;

const TRIANGLES = 4;

const ATTRIBUTE_NAMES: Partial<Record<string, string>> = { TEXCOORD_0: "texcoord", COLOR_0: "color" };

/** The largest value of each integer type that stands for a fraction. */
const INTEGER_RANGES: Partial<Record<number, number>> = { 5120: 127, 5121: 255, 5122: 32767, 5123: 65535 };

/** Turns integers that stand for fractions into them; other numbers stay as they are. */
export function normalizeAccessorData<T extends TypedArray | number[]>(
  values: T,
  componentType: number,
): T | Float32Array {
  const range = INTEGER_RANGES[componentType];
  // A byte of 51 becomes 51 / 255 = 0.2. Signed types reach one step further down, so −128 / 127
  // is raised to −1. Types outside the table, such as floats, return the input array itself.
  return range ? Float32Array.from(values, (value) => Math.max(value / range, -1)) : values;
}

function readValues({ value, normalized, componentType }: GLTFAccessor): TypedArray {
  return normalized ? normalizeAccessorData(value, componentType) : value;
}

function readBounds(accessor: GLTFAccessor | undefined): ReadonlyBox | undefined {
  const { min, max, normalized, componentType } = accessor ?? {};
  // Without both corners the `Geometry` constructor measures the positions itself.
  if (!min || !max) return undefined;
  const corner = (values: number[]): number[] =>
    normalized ? [...normalizeAccessorData(values, componentType!)] : values;
  return { min: corner(min) as [number, number, number], max: corner(max) as [number, number, number] };
}

export function gltfGeometry(
  { attributes, indices, mode = TRIANGLES }: GLTFPrimitive,
  makeGeometry: MakeGeometry = (arrays, bounds) => new Geometry(arrays, bounds),
): Geometry {
  if (mode !== TRIANGLES) console.warn(`Unknown primitive mode: ${mode}`);
  const arrays: GeometryInput = {};
  for (const [name, accessor] of Object.entries(attributes)) {
    if (!isTypedArray(accessor.value)) throw new Error(`glTF attribute ${name} has no data.`);
    // Converted before the test for white, so that a normalized 255 counts as 1.
    const data = readValues(accessor);
    // All white says nothing, and colours of vertices take the place of the material's.
    if (name === "COLOR_0" && data.every((value) => value === 1)) continue;
    // The component count is passed on because a guess from the name would take 4 for `color`,
    // which is wrong for colours without alpha. Names outside the table are lower-cased, as
    // `NORMAL` to `normal`.
    arrays[ATTRIBUTE_NAMES[name] ?? name.toLowerCase()] = { numComponents: accessor.components, data };
  }
  if (indices) arrays.indices = indices.value as Uint32Array;
  return makeGeometry(arrays, readBounds(attributes["POSITION"]));
}
