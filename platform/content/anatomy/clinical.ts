/** What models of conditions and procedures add to the healthy body. */
import { joined } from "../shapes/mesh.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { tube } from "../shapes/sweep.ts";
import { add, scale, subtract, unit } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { group, part, solid } from "./parts.ts";
import type { Group } from "./parts.ts";
import { herniatedDisc } from "./bones/vertebrae.ts";

/** Rods of the given radius, one after the other along a line: [from, to, radius] in centimetres from `start`. */
function turned(start: Point, end: Point, pieces: readonly (readonly [number, number, number])[]): Mesh {
  // The end point gives only the direction. With a unit vector, distances along the line are
  // centimetres, and pieces may run past the end: the spinal needle's points are about 8.9 apart,
  // yet its last piece stops at 10.4.
  const way = unit(subtract(end, start));
  const at = (along: number): Point => add(start, scale(way, along));
  return joined(
    pieces.map(([from, to, radius]) =>
      tube(
        [
          [...at(from), radius],
          [...at(to), radius],
        ],
        { sides: 12, step: 9 },
      ),
    ),
  );
}

/** In the midline between two spinous processes, its tip in the dural sac. */
const spinalNeedle = (): Mesh =>
  turned(
    [0, 113.5, -5.4],
    [0, 111.9, -14.2],
    [
      [0, 9, 0.075],
      [8.9, 10.2, 0.26],
      [10.1, 10.4, 0.42],
    ],
  );

/**
 * From the tip in the muscle outwards through the skin. Needle and syringe both use this line,
 * which keeps them on one axis: the needle's hub ends at 2.9, just where the barrel begins.
 */
const DELTOID: readonly [Point, Point] = [
  [22.9, 144.5, -3.5],
  [25.4, 144.9, -3.4],
];

/**
 * Follows the nerve roots of the cauda equina: at y = 114 both are centred on z = -5.2, and the
 * outermost root, 0.51 to the side, stays within the radius of 0.75. The spinal needle's tip at y
 * = 113.5 lies inside too, so move the three together.
 */
const dura = (): Mesh =>
  tube(
    [
      [0, 126, -6.7, 0.72],
      [0, 121.5, -6.0, 0.75],
      [0, 114, -5.2, 0.75],
      [0, 107.5, -5.6, 0.72],
      [0, 102.6, -7.0, 0.6],
      [0, 99.4, -8.4, 0.25],
    ],
    { sides: 16, step: 1 },
  );

export const clinical = (): Group =>
  group(
    "clinical",
    "Findings and instruments",
    "Signa et instrumenta",
    part("herniated-disc", "Herniated disc L4–L5", "Hernia disci intervertebralis", "disc", solid(herniatedDisc, 0.16)),
    part("dural-sac", "Dural sac", "Saccus durae matris", "coat", dura),
    part("spinal-needle", "Spinal needle", "Acus spinalis", "steel", spinalNeedle),
    part("injection-needle", "Injection needle", "Acus iniectoria", "steel", () =>
      turned(...DELTOID, [
        [0, 2.5, 0.045],
        [2.4, 2.9, 0.18],
      ]),
    ),
    part("syringe", "Syringe", "Siphunculus", "skin-clear", () =>
      turned(...DELTOID, [
        [2.9, 8.4, 0.42],
        [8.3, 10.4, 0.2],
        [10.3, 10.6, 0.5],
      ]),
    ),
  );
