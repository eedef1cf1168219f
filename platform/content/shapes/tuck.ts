import { onSurface } from "./field.ts";
import type { Shape } from "./field.ts";
import type { Mesh } from "./mesh.ts";

/** What lies deeper than this stays where it is; in centimetres. */
const REACH = 0.4;
const LEAST_DEPTH = 0.2;

/** The mesh with whatever sticks out of the cover pressed under it. Of two layers the outer one stays outside. */
export function tucked(mesh: Mesh, cover: Shape): Mesh {
  const positions = mesh.positions.slice();
  const room = REACH - LEAST_DEPTH;
  for (let i = 0; i < positions.length; i += 3) {
    const [x, y, z] = positions.subarray(i, i + 3);
    const excess = cover.at(x, y, z) + REACH;
    if (excess > 0) positions.set(onSurface(cover, [x, y, z], (room * excess) / (room + excess) - REACH), i);
  }
  return { ...mesh, positions };
}
