/** Places on the made shapes, for labels that stick to them. */
import { bodyParts } from "../anatomy/body.ts";
import { reflected } from "../shapes/mesh.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { dot, length, subtract, unit } from "../shapes/vectors.ts";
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
    let best: Spot | undefined;
    let least = Infinity;
    // The first triangle is left out: a label there reads as one without a triangle.
    for (let t = 3; t < indices.length; t += 3) {
      const pos = middle(positions, t);
      const dir = unit(subtract(eye, pos));
      const facing = dot(dir, unit(middle(normals, t)));
      const cost =
        length(subtract(pos, target)) + (facing > 0.35 ? 0 : (0.35 - facing) * 60) + length(subtract(eye, pos)) * 0.7;
      if (cost >= least) continue;
      least = cost;
      best = { primitiveIndex: t, pos, dir };
    }
    if (!best) throw new Error(`The surface of ${partId} is empty`);
    return best;
  }
}
