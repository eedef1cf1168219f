/** Muscles that fill a region together: each swells until it meets a neighbour, a bone or the skin. */
import { blades, grown, melt } from "../../shapes/field.ts";
import type { Distance, Shape } from "../../shapes/field.ts";
import { joined } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { strap } from "../../shapes/sweep.ts";
import type { TubeOptions } from "../../shapes/sweep.ts";
import { add, length, scale } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { outline, SKIN } from "./muscle-rows.ts";
import { pair } from "../parts.ts";
import type { Part } from "../parts.ts";

/**
 * One head of a muscle, drawn place by place: [x, y, z, half width, half thickness]. Before that stand the shares of its
 * length that are tendon, and by how many degrees its flat side faces outwards instead of to the front.
 */
export type Head = readonly [
  ends: readonly [start: number, end: number, turn?: number],
  ...points: (readonly number[])[],
];
export type Drawn = readonly [id: string, name: string, latin: string, ...heads: Head[]];

/** How much larger than drawn a section may become. */
const SWELL = 1.5;
/** Tendons up to this half width keep their size wherever they run. */
const TENDON = 0.16;
const GAP = 0.02;

const facing = (turn = 0): Point => [Math.sin((turn * Math.PI) / 180), 0, Math.cos((turn * Math.PI) / 180)];

function form([[, , turn], ...points]: Head): Shape {
  const [x, , z] = facing(turn);
  return blades(points, [z, 0, -x]);
}

/** Follows the way from a section's middle until it leaves the room; the result is a share of the way. */
function freeShare(room: Distance, middle: Point, way: Point): number {
  const size = length(way);
  let share = 0;
  for (let i = 0; i < 14 && share < SWELL; i++) {
    const free = -room(...add(middle, scale(way, share)));
    if (free < 0.005) break;
    share += (free * 0.9) / size;
  }
  return Math.min(Math.max(share, Math.min(1, TENDON / size)), SWELL);
}

/** Narrow places widen gradually, lengthwise and around. */
function eased(rings: readonly (readonly number[])[]): number[][] {
  return rings.map((ring, r) =>
    ring.map((share, s) => {
      const [before, after] = [rings[r - 1] ?? ring, rings[r + 1] ?? ring];
      const beside = ring[(s + 1) % ring.length] + ring[(s + ring.length - 1) % ring.length];
      return Math.min(share, (2 * share + before[s] + after[s] + beside) / 6);
    }),
  );
}

/** The head as it lies in the room that is left to it. */
function settled([[start, end, turn], ...points]: Head, room: Distance): Mesh {
  const make = (reach: TubeOptions["reach"]): Mesh => strap(points, facing(turn), [start, end], reach);
  let shares: number[][] = [];
  let last: Point | undefined;
  make((middle, way) => {
    if (middle !== last) shares.push([]);
    last = middle;
    shares[shares.length - 1].push(freeShare(room, middle, way));
    return 1;
  });
  for (let round = 0; round < 4; round++) shares = eased(shares);
  const flat = shares.flat();
  let next = 0;
  return make(() => flat[next++]);
}

const underSkin = (): Shape => grown(outline().body, -SKIN);

export function packed(list: readonly Drawn[], bones: () => Shape, cover = underSkin): Part[] {
  let known: Shape[][] | undefined;
  const forms = (): Shape[][] => (known ??= list.map(([, , , ...heads]) => heads.map(form)));
  return list.flatMap(([id, name, latin, ...heads], own) =>
    pair(id, name, latin, "m", "muscle", () => {
      const others = melt(0, ...forms().flatMap((shapes, i) => (i === own ? [] : shapes)));
      const [bone, skin] = [bones(), cover()];
      return joined(
        heads.map((head, h) => {
          const self = forms()[own][h];
          return settled(
            head,
            (x, y, z) =>
              GAP + Math.max((self.at(x, y, z) - others.at(x, y, z)) / 2, -bone.at(x, y, z), skin.at(x, y, z)),
          );
        }),
      );
    }),
  );
}
