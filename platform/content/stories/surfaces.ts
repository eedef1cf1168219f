/** Places on the made shapes, for labels that stick to them. */
import { bodyParts } from "../anatomy/body.ts";
import { reflected } from "../shapes/mesh.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { cross, dot, length, subtract, unit } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";

export interface Spot {
  primitiveIndex: number;
  pos: Point;
  dir: Point;
}

export class Surfaces {
  readonly #meshes: ReadonlyMap<string, Mesh>;

  constructor(meshes: ReadonlyMap<string, Mesh>) {
    this.#meshes = meshes;
  }

  of(partId: string): Mesh {
    const part = bodyParts().find(({ id }) => id === partId);
    const mesh = part && this.#meshes.get(part.recipe.id);
    if (!mesh) throw new Error(`No part is called ${partId}`);
    return part.mirrored ? reflected(mesh) : mesh;
  }

  /** The triangle of a part that faces the eye and lies nearest to `near` (by default its middle). */
  spot(partId: string, eye: Point, near?: Point): Spot {
    const { positions, normals, indices } = this.of(partId);
    const corner = (list: Float32Array, i: number): Point => [list[i * 3], list[i * 3 + 1], list[i * 3 + 2]];
    const middle = (list: Float32Array, t: number): Point => {
      const [a, b, c] = [0, 1, 2].map((k) => corner(list, indices[t + k]));
      return [(a[0] + b[0] + c[0]) / 3, (a[1] + b[1] + c[1]) / 3, (a[2] + b[2] + c[2]) / 3];
    };
    let target = near;
    if (!target) {
      const sum = [0, 0, 0];
      for (let i = 0; i < positions.length; i++) sum[i % 3] += (positions[i] * 3) / positions.length;
      target = sum as unknown as Point;
    }
    const spots: (Spot & { cost: number })[] = [];
    // The first triangle is left out: a label there reads as one without a triangle.
    for (let t = 3; t < indices.length; t += 3) {
      const pos = middle(positions, t);
      const dir = unit(subtract(eye, pos));
      const facing = dot(dir, unit(middle(normals, t)));
      const cost =
        length(subtract(pos, target)) + (facing > 0.35 ? 0 : (0.35 - facing) * 60) + length(subtract(eye, pos)) * 0.7;
      spots.push({ primitiveIndex: t, pos, dir, cost });
    }
    spots.sort((one, other) => one.cost - other.cost);
    const triangle = (t: number): Triangle => [0, 1, 2].map((k) => corner(positions, indices[t + k])) as Triangle;
    const isSeen = ({ pos, dir }: Spot) => {
      for (let t = 0; t < indices.length; t += 3) if (isHit(pos, dir, triangle(t))) return false;
      return true;
    };
    // Folded parts, such as valves, hide much of themselves.
    const best = spots.slice(0, MOST_TRIED).find(isSeen) ?? spots[0];
    if (!best) throw new Error(`The surface of ${partId} is empty`);
    const { primitiveIndex, pos, dir } = best;
    return { primitiveIndex, pos, dir };
  }
}

type Triangle = [Point, Point, Point];

/** How many places are looked at before a hidden one has to do. */
const MOST_TRIED = 400;
/** What lies nearer than this is the place's own surface. */
const NEAREST = 0.05;

/** Whether the ray from the point meets the triangle. */
function isHit(from: Point, direction: Point, [a, b, c]: Triangle): boolean {
  const [ab, ac] = [subtract(b, a), subtract(c, a)];
  const p = cross(direction, ac);
  const determinant = dot(ab, p);
  if (Math.abs(determinant) < 1e-9) return false;
  const offset = subtract(from, a);
  const u = dot(offset, p) / determinant;
  const q = cross(offset, ab);
  const v = dot(direction, q) / determinant;
  return u >= 0 && v >= 0 && u + v <= 1 && dot(ac, q) / determinant > NEAREST;
}
