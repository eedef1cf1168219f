/** How the heart moves: one field of movement for all its parts, so that they stay joined. */
import type { Morph } from "../../formats/buffers.ts";
import { smoothNormals } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { add, dot, length, scale, subtract, unit } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";

const BASE: Point = [1.6, 134.9, 2.6];
const APEX: Point = [7.9, 130.1, 7.2];
const AXIS = unit(subtract(APEX, BASE));
const ATRIA: readonly Point[] = [
  [0.9, 136.1, -0.3],
  [-2.6, 134.4, 2.7],
];

/** Seconds of one beat, how far the atria have drawn together, and the ventricles. */
const KEYS: readonly (readonly [number, number, number])[] = [
  [0, 0, 0],
  [0.1, 1, 0],
  [0.18, 0.7, 0.25],
  [0.32, 0.1, 1],
  [0.42, 0, 0.85],
  [0.54, 0, 0.1],
  [0.8, 0, 0],
];

export const BEAT_SECONDS = 0.8;
export const BEAT_KEYS = KEYS.map(([time]) => time);

function moved(p: Point, atria: number, ventricles: number): Point {
  const from = subtract(p, BASE);
  const along = dot(from, AXIS);
  const across = subtract(from, scale(AXIS, along));
  // Above the valves the movement fades into the great vessels.
  const below = along > 0 ? 1 : Math.exp(along / 1.6);
  const nearApex = Math.min(1, Math.max(0, along / 9));
  let to = add(p, scale(across, -0.17 * ventricles * below));
  to = add(to, scale(AXIS, ventricles * below * (0.75 - 1.05 * nearApex)));
  for (const center of ATRIA) {
    const away = subtract(p, center);
    to = add(to, scale(away, -0.13 * atria * Math.exp(-((length(away) / 3.4) ** 4))));
  }
  return to;
}

/** `pose` gives the mesh for a degree of contraction, where a part also moves by itself. */
export function heartbeat(mesh: Mesh, pose?: (squeeze: number) => Mesh): Morph {
  const positions = KEYS.map(([, atria, ventricles]) => {
    const own = (pose?.(Math.min(1, ventricles * 1.3)) ?? mesh).positions;
    const out = new Float32Array(mesh.positions.length);
    for (let i = 0; i < out.length; i += 3) out.set(moved([own[i], own[i + 1], own[i + 2]], atria, ventricles), i);
    return out;
  });
  return { times: BEAT_KEYS, positions, normals: positions.map((key) => smoothNormals(key, mesh.indices)) };
}
