import { mat4, quat, vec3, type ReadonlyMat4, type ReadonlyVec3, type ReadonlyVec4, type vec4 } from "gl-matrix";
import { EPSILON } from "./constants";
import { isTypedArray, type TypedArray } from "./functions";

export interface Point {
  x: number;
  y: number;
  z: number;
}

export type VectorSource = ArrayLike<number> | Point;

export function clamp(value: number, min = 0, max = 1): number {
  return Math.max(min, Math.min(max, value));
}

export function squaredLength(x: number, y: number, z: number): number {
  return x * x + y * y + z * z;
}

/**
 * The matrix's translation. With an origin: the position that gives this matrix together with that origin.
 */
export function getTranslation(out: vec3, matrix: ReadonlyMat4, origin?: ReadonlyVec3): vec3 {
  mat4.getTranslation(out, matrix);
  if (!origin) return out;
  const [x, y, z] = origin as [number, number, number];
  out[0] += matrix[0] * x + matrix[4] * y + matrix[8] * z - x;
  out[1] += matrix[1] * x + matrix[5] * y + matrix[9] * z - y;
  out[2] += matrix[2] * x + matrix[6] * y + matrix[10] * z - z;
  return out;
}

const unusedTranslation = vec3.create();
const unusedScale = vec3.create();

/** The matrix's rotation. Unlike `mat4.getRotation` it allocates nothing, so frames can use it. */
export function getRotation(out: quat, matrix: ReadonlyMat4): quat {
  return mat4.decompose(out, unusedTranslation, unusedScale, matrix);
}

/** Copies three numbers from a list or an {x, y, z} record; an absent source changes nothing. */
export function setVectorOption(out: vec3 | TypedArray, source: VectorSource | undefined | null): void {
  if (source === undefined || source === null) return;
  if ((Array.isArray(source) || isTypedArray(source)) && source.length >= 3) {
    for (let i = 0; i < 3; i++) out[i] = source[i];
  } else if (typeof source === "object" && !Array.isArray(source) && !isTypedArray(source)) {
    const { x, y, z } = source as Point;
    out[0] = x;
    out[1] = y;
    out[2] = z;
  } else {
    throw new Error("setVectorOption: unknown source format");
  }
}

/** The quaternion of Rz(z)·Ry(y)·Rx(x), angles in radians. */
export function quatFromEulerZYX(out: quat, x: number, y: number, z: number): quat {
  const sx = Math.sin(x / 2),
    cx = Math.cos(x / 2);
  const sy = Math.sin(y / 2),
    cy = Math.cos(y / 2);
  const sz = Math.sin(z / 2),
    cz = Math.cos(z / 2);
  return quat.set(
    out,
    sx * cy * cz - cx * sy * sz,
    cx * sy * cz + sx * cy * sz,
    cx * cy * sz - sx * sy * cz,
    cx * cy * cz + sx * sy * sz,
  );
}

/** The angles (x, y, z) whose Rz·Ry·Rx is the matrix's rotation; scale is taken out. */
export function eulerZYXFromMatrix(out: vec3, m: ReadonlyMat4): vec3 {
  const a = columnFactor(m, 0),
    b = columnFactor(m, 4),
    c = columnFactor(m, 8);
  const m20 = m[2] * a;
  const y = Math.asin(-clamp(m20, -1, 1));
  if (Math.abs(m20) < 0.9999999) {
    return vec3.set(out, Math.atan2(m[6] * b, m[10] * c), y, Math.atan2(m[1] * a, m[0] * a));
  }
  return vec3.set(out, 0, y, Math.atan2(-m[4] * b, m[5] * b));
}

function columnFactor(m: ReadonlyMat4, start: number): number {
  const squared = squaredLength(m[start], m[start + 1], m[start + 2]);
  return squared > 0 && Math.abs(squared - 1) > EPSILON ? 1 / Math.sqrt(squared) : 1;
}

/** The quaternion of the rotation composed in X, Y, Z order, angles in radians. */
export function quatFromEulerXYZ(out: quat, x: number, y: number, z: number): quat {
  const sx = Math.sin(x / 2),
    cx = Math.cos(x / 2);
  const sy = Math.sin(y / 2),
    cy = Math.cos(y / 2);
  const sz = Math.sin(z / 2),
    cz = Math.cos(z / 2);
  return quat.set(
    out,
    sx * cy * cz + cx * sy * sz,
    cx * sy * cz - sx * cy * sz,
    cx * cy * sz + sx * sy * cz,
    cx * cy * cz - sx * sy * sz,
  );
}

/** The angles of a pure rotation composed in X, Y, Z order. */
export function eulerXYZFromMatrix(out: vec3, m: ReadonlyMat4): vec3 {
  const y = Math.asin(clamp(m[8], -1, 1));
  if (Math.abs(m[8]) < 0.9999999) return vec3.set(out, Math.atan2(-m[9], m[10]), y, Math.atan2(-m[4], m[0]));
  return vec3.set(out, Math.atan2(m[6], m[5]), y, 0);
}

export function planeDistanceToPoint(plane: ReadonlyVec4, point: ReadonlyVec3): number {
  return plane[0] * point[0] + plane[1] * point[1] + plane[2] * point[2] + plane[3];
}

/** Divides a plane by the length of its normal; one without a normal becomes four zeros. */
export function normalizePlane(plane: ReadonlyVec4, out: vec4 = plane as vec4): vec4 {
  const length = Math.sqrt(squaredLength(plane[0], plane[1], plane[2]));
  const factor = length > 0 ? 1 / length : 0;
  for (let i = 0; i < 4; i++) out[i] = plane[i] * factor;
  return out;
}
