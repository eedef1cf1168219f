/*
 * Assembles the skull's bones and teeth into a group of named parts, each paired with a maker for
 * its mesh. Most bones are cut from the same cranium field by the limits in BONES; neighbours use
 * those limits with opposite signs, so their edges follow one suture. The vomer and the lower
 * nasal shelf are modelled on their own, and the ethmoid melts such pieces onto a cut-out. These
 * shapes stay in the skull's frame until HEAD shifts them at the end, whereas the mandible and the
 * hyoid go to solid without that shift.
 */
import { blades, block, bothSides, curvedPlate, egg, melt, placed, rough, within } from "../../shapes/field.ts";
import type { Distance, Shape } from "../../shapes/field.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { surface } from "../../shapes/surface.ts";
import type { Point } from "../../shapes/vectors.ts";
import { hyoid, mandible } from "./jaw.ts";
import { group, pair, part, solid } from "../parts.ts";
import type { Group } from "../parts.ts";
import { cranium, HEAD } from "./skull-form.ts";
import { BONES } from "./sutures.ts";
import { teeth } from "./teeth.ts";

/** What a region cuts out of the skull. Only the box between the two corners is searched. */
const cutOut = (region: Distance, low: Point, high: Point): Shape => within({ ...cranium(), low, high }, region, 0.02);
/** Sutures and teeth have many fine corners, which a slightly coarser surface keeps well enough. */
const inHead = (make: () => Shape, step: number) => (): Mesh =>
  surface(placed(make(), HEAD), step, Math.max(step * 0.16, 0.034));
/**
 * Gives back a maker, so the cranium is built anew for each cut when the maker runs, not while the
 * tree is put together. The corners are in the skull's frame, before the shift by HEAD: a top at y
 * = 12 ends up at 180.6. They must enclose the whole region, or the bone loses what lies beyond
 * them. The step also sets the last argument of surface: 0.24 gives 0.0384, but 0.2 would give
 * 0.032 and is raised to 0.034.
 */
const bone = (region: Distance, low: Point, high: Point, step = 0.24) => inHead(() => cutOut(region, low, high), step);

/** A shelf on the side wall of the nose that curls downwards. */
const shelf = (height: number): Shape =>
  curvedPlate(
    [
      [8.1, 0.6],
      [7, 1],
      [5, 0.7],
    ].map(([z, size]) =>
      [
        [1.35, 0.35],
        [0.8, 0.3],
        [0.55, -0.05],
        [0.75, -0.4],
      ].map(([x, y]): Point => [1.35 - (1.35 - x) * size, height + y * size, z]),
    ),
    0.09,
    4,
    6,
  );

/** The upper part of the nasal septum and the wall between the eyes. */
const ethmoid = (): Shape =>
  melt(
    0.1,
    cutOut(BONES.ethmoid, [-1.9, 0, 3.2], [1.9, 3.4, 7.2]),
    block([0, 0.3, 6.7], [0.13, 1.5, 1.9], 0.1),
    // The cock's comb between the frontal lobes
    egg([0, 3.4, 6.5], [0.11, 0.8, 0.9]),
    bothSides(shelf(-0.7)),
  );

/** The lower part of the nasal septum. */
const vomer = (): Shape =>
  blades(
    [
      [0, -2.4, 8.2, 0.75, 0.12],
      [0, -2.1, 6, 1.05, 0.12],
      [0, -1.7, 3.9, 1.1, 0.14],
    ],
    [0, 1, 0],
  );

/**
 * The parietal bones need a maker each because their common suture wanders across the midline.
 * Where it lies at x = 0.1, mirroring the left bone would end the right one at -0.1 and leave a
 * gap of 0.2; the region for the right one starts at -0.1 instead, which mirrors to 0.1. Their
 * boxes begin at x = -0.4 to leave room for this. Shapes that already cover both sides, such as
 * the teeth, are single parts.
 */
export function skull(): Group {
  return group(
    "skull",
    "Skull",
    "Cranium",
    part("frontal-bone", "Frontal bone", "Os frontale", "bone", bone(BONES.frontal, [-7, 1.5, 0], [7, 12, 10.2])),
    pair(
      "parietal-bone",
      "Parietal bone",
      "Os parietale",
      "n",
      "bone",
      bone(BONES.parietal, [-0.4, 0, -10], [8.2, 12.2, 5.2], 0.28),
      bone(BONES.rightParietal, [-0.4, 0, -10], [8.2, 12.2, 5.2], 0.28),
    ),
    part(
      "occipital-bone",
      "Occipital bone",
      "Os occipitale",
      "bone",
      bone(BONES.occipital, [-7.5, -4.2, -10], [7.5, 5.8, 2.2], 0.26),
    ),
    pair(
      "temporal-bone",
      "Temporal bone",
      "Os temporale",
      "n",
      "bone",
      bone(BONES.temporal, [0.9, -4.6, -6.5], [8, 5, 4.2], 0.2),
    ),
    part(
      "sphenoid-bone",
      "Sphenoid bone",
      "Os sphenoidale",
      "bone",
      bone(BONES.sphenoid, [-7.4, -4.3, 1.6], [7.4, 4.9, 5.8], 0.18),
    ),
    part("ethmoid-bone", "Ethmoid bone", "Os ethmoidale", "bone", inHead(ethmoid, 0.14)),
    pair(
      "zygomatic-bone",
      "Zygomatic bone",
      "Os zygomaticum",
      "n",
      "bone",
      bone(BONES.zygomatic, [2.8, -2.8, 2.6], [7.2, 3.4, 8.4], 0.2),
    ),
    pair(
      "nasal-bone",
      "Nasal bone",
      "Os nasale",
      "n",
      "bone",
      bone(BONES.nasal, [-0.1, 0.4, 8], [1.1, 3.6, 10.8], 0.12),
    ),
    pair(
      "lacrimal-bone",
      "Lacrimal bone",
      "Os lacrimale",
      "n",
      "bone",
      bone(BONES.lacrimal, [0.3, 0.4, 6.6], [2.3, 2.6, 8.1], 0.12),
    ),
    pair("maxilla", "Maxilla", "Maxilla", "f", "bone", bone(BONES.maxilla, [-0.1, -4.8, 3.2], [5.2, 3.4, 10], 0.2)),
    pair(
      "palatine-bone",
      "Palatine bone",
      "Os palatinum",
      "n",
      "bone",
      bone(BONES.palatine, [-0.1, -4.6, 3.2], [2.5, -0.9, 5.3], 0.14),
    ),
    part("vomer", "Vomer", "Vomer", "bone", inHead(vomer, 0.12)),
    pair(
      "inferior-nasal-concha",
      "Inferior nasal concha",
      "Concha nasalis inferior",
      "f",
      "bone",
      inHead(() => shelf(-2), 0.12),
    ),
    part("mandible", "Mandible", "Mandibula", "bone", solid(mandible, 0.22)),
    part(
      "upper-teeth",
      "Upper teeth",
      "Dentes superiores",
      "tooth",
      inHead(() => teeth(true), 0.1),
    ),
    part(
      "lower-teeth",
      "Lower teeth",
      "Dentes inferiores",
      "tooth",
      inHead(() => teeth(false), 0.1),
    ),
    part(
      "hyoid-bone",
      "Hyoid bone",
      "Os hyoideum",
      "bone",
      solid(() => rough(hyoid(), 0.02, 0.4), 0.14),
    ),
  );
}
