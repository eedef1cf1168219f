/** The eyes with the muscles that turn them, and the ears behind the ear canal. All in the skull's frame. */
import { ball, egg, melt, placed, placedPoint, rods } from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import { joined } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { membrane, muscle, tube } from "../../shapes/sweep.ts";
import { add } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { group, pair, solid } from "../parts.ts";
import type { Group, Part } from "../parts.ts";
import { HEAD } from "../bones/skull-form.ts";

const inHead = (make: () => Shape, step: number): (() => Mesh) => solid(() => placed(make(), HEAD), step);

const EYE: Point = [3.2, 1.85, 6.9];
const eyeball = (): Shape => melt(0.2, ball(EYE, 1.2), egg([3.25, 1.85, 7.55], [0.62, 0.62, 0.66]));

/** From the back of the orbit to the eyeball; the upper oblique runs through a loop at the inner rim. */
const EYE_MUSCLES: readonly (readonly [id: string, name: string, latin: string, ...Point[]])[] = [
  ["superior-rectus", "Superior rectus", "Musculus rectus superior", [2.2, 2.1, 4], [3, 3.15, 6], [3.2, 2.95, 7.5]],
  ["inferior-rectus", "Inferior rectus", "Musculus rectus inferior", [2.2, 1.6, 4], [3, 0.55, 6], [3.2, 0.75, 7.5]],
  ["medial-rectus", "Medial rectus", "Musculus rectus medialis", [2, 1.85, 4], [1.85, 1.85, 6], [2.1, 1.85, 7.5]],
  ["lateral-rectus", "Lateral rectus", "Musculus rectus lateralis", [2.45, 1.85, 4], [4.3, 1.85, 6], [4.3, 1.85, 7.5]],
  [
    "superior-oblique",
    "Superior oblique",
    "Musculus obliquus superior",
    [1.95, 2.15, 4],
    [1.75, 3, 6.2],
    [1.9, 3.2, 7.7],
    [2.6, 3.2, 7.3],
    [3.5, 3.05, 6.6],
  ],
  [
    "inferior-oblique",
    "Inferior oblique",
    "Musculus obliquus inferior",
    [1.9, 0.7, 7.8],
    [3, 0.5, 7.2],
    [4.1, 1, 6.5],
    [4.35, 1.7, 6.1],
  ],
];

export const eyeMuscles = (): Part[] =>
  EYE_MUSCLES.flatMap(([id, name, latin, ...way]) =>
    pair(id, name, latin, "m", "muscle", () =>
      muscle(ball(add(EYE, HEAD), 1.2), [way.map((place) => add(place, HEAD))], {
        thick: 0.3,
        wide: 0.42,
        tendons: [0.06, 0.2],
        tendon: 0.5,
        rows: 10,
        sides: 8,
      }),
    ),
  );

/** Where the canals open into the vestibule. */
const UTRICLE: Point = [3.93, 0.35, 0.2];

/** The snail of hearing, and three canals at right angles that feel the head turn. */
function innerEar(): Mesh {
  const turns = Array.from({ length: 27 }, (_, i) => {
    const [angle, r] = [i * 0.6, 0.4 - i * 0.0125];
    return [3.35 + i * 0.004, 0.2 + Math.cos(angle) * r, 0.75 + Math.sin(angle) * r * 0.9, 0.13 - i * 0.003].map(
      (v, k) =>
        // The snail's axis points outwards and to the front.
        k === 0 ? v + i * 0.008 : v,
    );
  });
  const canal = (radius: number, out: Point, aside: Point): Mesh =>
    tube(
      Array.from({ length: 11 }, (_, i) => {
        const angle = (i / 5 - 1) * 2.75;
        return [0, 1, 2]
          .map((k) => UTRICLE[k] + radius * (out[k] * (Math.cos(angle) + 1) + aside[k] * Math.sin(angle)))
          .concat(i < 2 ? 0.1 : 0.06);
      }),
      { sides: 8, step: 0.08 },
    );
  const vestibule = solid(() => egg([3.86, 0.23, 0.3], [0.23, 0.21, 0.34], [0, 30, 0]), 0.08)();
  return inPlace(
    joined([
      tube([[3.85, 0.3, 0.42, 0.16], [3.6, 0.5, 0.5, 0.15], ...turns], { sides: 8, step: 0.1 }),
      vestibule,
      canal(0.3, [0, 1, 0], [0.7, 0, 0.7]),
      canal(0.28, [0.64, 0.42, -0.64], [0.3, -0.9, -0.3]),
      canal(0.25, [0.95, 0, -0.3], [0.29, 0.3, 0.9]),
    ]),
  );
}

/**
 * A shallow funnel that closes the ear canal. Its upper edge lies further out than the lower one, and the handle of
 * the hammer draws its middle inward.
 */
function eardrum(): Mesh {
  const place = (share: number, angle: number): Point => [
    0.2 * (share - 1),
    0.44 * share * Math.cos(angle),
    0.44 * share * Math.sin(angle),
  ];
  return membrane(
    (share, angle) => placedPoint(place(share, angle), add(HEAD, [4.82, -0.18, -0.25]), [0, -12, -32]),
    0.02,
    3,
    20,
  );
}

/** Hammer, anvil and stirrup, from the eardrum to the inner ear. */
const ossicles = (): Shape =>
  melt(
    0.03,
    rods([
      [4.6, -0.05, -0.3, 0.04],
      [4.77, 0.12, -0.23, 0.045],
      [4.78, 0.22, -0.18, 0.06],
      [4.66, 0.3, -0.15, 0.11],
    ]),
    rods([
      [4.6, 0.26, -0.32, 0.11],
      [4.48, 0, -0.28, 0.05],
      [4.37, -0.08, -0.13, 0.045],
    ]),
    // The stirrup's plate closes the oval window of the inner ear.
    rods([
      [4.37, -0.08, -0.13, 0.045],
      [4.22, 0.1, 0.1, 0.032],
      [4.11, 0.14, 0.17, 0.035],
    ]),
    rods([
      [4.37, -0.08, -0.13, 0.045],
      [4.14, 0.02, -0.1, 0.032],
      [4.01, 0.1, -0.02, 0.035],
    ]),
    egg([4.04, 0.12, 0.08], [0.045, 0.1, 0.16], [0, 27, -30]),
  );

const inPlace = (mesh: Mesh): Mesh => ({ ...mesh, positions: mesh.positions.map((v, i) => v + HEAD[i % 3]) });

export const senses = (): Group =>
  group(
    "sense-organs",
    "Sense organs",
    "Organa sensuum",
    group(
      "eyes",
      "Eyes",
      "Oculi",
      pair("eyeball", "Eyeball", "Bulbus oculi", "m", "eyeball", inHead(eyeball, 0.14)),
      pair(
        "iris",
        "Iris",
        "Iris",
        "f",
        "iris",
        inHead(() => egg([3.25, 1.85, 7.92], [0.6, 0.6, 0.34]), 0.07),
      ),
      pair(
        "pupil",
        "Pupil",
        "Pupilla",
        "f",
        "pupil",
        inHead(() => egg([3.25, 1.85, 8.06], [0.3, 0.3, 0.24]), 0.05),
      ),
    ),
    group(
      "ears",
      "Middle and inner ear",
      "Auris media et interna",
      pair("eardrum", "Eardrum", "Membrana tympanica", "f", "cartilage", eardrum),
      pair("ossicles", "Auditory ossicles", "Ossicula auditus", "f", "bone", inHead(ossicles, 0.035)),
      pair("inner-ear", "Inner ear", "Labyrinthus", "m", "nerve", innerEar),
    ),
  );
