/** What the mouth and the throat hold: tongue, salivary glands and pharynx. */
import { blades, carve, egg, melt, plates, rods, rough } from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { sheet } from "../../shapes/sweep.ts";
import { patchAt } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { group, pair, part, solid } from "../parts.ts";
import type { Group } from "../parts.ts";

const sublingual = (): Shape => egg([1.55, 161.4, 6.5], [0.42, 0.5, 1.35], [0, -28, 0]);

/**
 * The free tip lies behind the lower front teeth, the back rises to the palate and falls to the valley before the
 * epiglottis. Below, a narrower root stands on the floor of the mouth and on the hyoid.
 */
const tongue = (): Shape =>
  rough(
    carve(
      melt(
        0.5,
        blades(
          [
            [0, 163.35, 8.4, 0.95, 0.42],
            [0, 163.6, 7.3, 1.7, 0.72],
            [0, 163.65, 6, 2.3, 1.1],
            [0, 163.2, 4.9, 2.45, 1.5],
            [0, 162.2, 4.55, 2.1, 1.3],
            [0, 161, 4.75, 1.6, 0.95],
          ],
          [1, 0, 0],
        ),
        egg([0, 161.4, 5.35], [1.3, 1.75, 1.2]),
        plates(
          [
            [
              [0, 161.4, 7.7],
              [0, 163.1, 6],
              [0, 160.6, 5],
            ],
          ],
          0.5,
        ),
      ),
      0.2,
      rods([
        [0, 164.1, 8.4, 0.2],
        [0, 164.5, 7.3, 0.3],
        [0, 164.95, 5.9, 0.35],
        [0, 164.9, 4.7, 0.3],
      ]),
    ),
    0.03,
    0.22,
  );

/** From the base of the skull down to the gullet: height, half width and depth of the edges, of the bends, depth behind. */
const PHARYNX = [
  [165.3, 1.6, 3.7, 1.9, 3.0, 2.65],
  [163, 2.0, 3.9, 2.1, 3.0, 2.35],
  [160.5, 2.1, 3.8, 2.0, 2.9, 2.6],
  [158, 2.1, 3.3, 1.85, 2.8, 2.6],
  [156, 2.15, 3.1, 1.7, 2.7, 2.4],
  [153.2, 1.3, 2.5, 0.9, 2.25, 2.05],
].map(([y, wide, front, bend, side, back]): Point[] => [
  [-wide, y, front],
  [-bend, y, side],
  [0, y, back],
  [bend, y, side],
  [wide, y, front],
]);

/** A trough of muscle that is open to nose, mouth and larynx. */
const pharynx = (): Mesh => sheet((u, v) => patchAt(PHARYNX, v, u), 0.12, 20, 18);

const lobules = (shape: Shape): Shape => rough(rough(shape, 0.09, 0.45), 0.04, 0.2);

/** In front of the ear, over the back of the jaw; its duct crosses the masseter to the cheek. */
const parotid = (): Shape =>
  melt(
    0.1,
    lobules(melt(0.5, egg([6, 165.3, 1.9], [0.65, 2.5, 1.6], [0, 12, 0]), egg([5.1, 164.8, 0.5], [0.9, 1.9, 0.7]))),
    rods([
      [6.5, 166.6, 3, 0.13],
      [6.7, 166.4, 4.8, 0.12],
      [5.9, 165.8, 6.6, 0.11],
      [4.4, 165.2, 6.9, 0.1],
      [3.6, 164, 6.2, 0.1],
    ]),
  );

export const mouth = (): Group =>
  group(
    "mouth",
    "Mouth and throat",
    "Os et pharynx",
    part("tongue", "Tongue", "Lingua", "stomach", solid(tongue, 0.17)),
    pair("parotid-gland", "Parotid gland", "Glandula parotidea", "f", "pancreas", solid(parotid, 0.13)),
    pair(
      "submandibular-gland",
      "Submandibular gland",
      "Glandula submandibularis",
      "f",
      "pancreas",
      solid(() => lobules(egg([3.2, 160.7, 4.6], [0.65, 0.8, 1.4], [0, 24, 0])), 0.13),
    ),
    pair(
      "sublingual-gland",
      "Sublingual gland",
      "Glandula sublingualis",
      "f",
      "pancreas",
      solid(() => lobules(sublingual()), 0.11),
    ),
    part("pharynx", "Pharynx", "Pharynx", "gullet", pharynx),
  );
