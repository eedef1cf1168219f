/*
 * Converts points between records with x, y and z and the engine's plain triples, with or without
 * the step between model and scene units.
 */
import { MODEL_SCALE, SCENE_SCALE } from "../units";
import type { Vector3 } from "./boundary";
import type { Point } from "./camera.records";

export function toVector({ x, y, z }: Point): Vector3 {
  return [x, y, z];
}

export function toPoint([x, y, z]: ArrayLike<number> & Iterable<number>): Point {
  return { x, y, z };
}

export function toModelPoint([x, y, z]: ArrayLike<number> & Iterable<number>): Point {
  return { x: x * MODEL_SCALE, y: y * MODEL_SCALE, z: z * MODEL_SCALE };
}

export function toScenePoint({ x, y, z }: Point): Vector3 {
  return [x * SCENE_SCALE, y * SCENE_SCALE, z * SCENE_SCALE];
}

export function normalizeVector([x, y, z]: readonly number[]): Vector3 {
  // Dividing by 1 keeps a zero vector at zeros instead of NaN.
  const length = Math.hypot(x, y, z) || 1;
  return [x / length, y / length, z / length];
}
