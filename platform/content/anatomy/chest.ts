/*
 * Assembles the breathing organs into one group, from the epiglottis down to the diaphragm. The
 * cartilages are distance shapes that solid turns into meshes, while the windpipe is swept as a
 * tube and is a mesh already. Nose, bronchi, lungs and diaphragm come from their own modules. All
 * coordinates are the body's, so neighbouring pieces must be moved together.
 */
import { bothSides, carve, curvedPlate, egg, melt, rods, rough } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { tube } from "../shapes/sweep.ts";
import { diaphragm } from "./diaphragm.ts";
import { noseCartilage } from "./head-form.ts";
import { bronchi, lungs } from "./lungs.ts";
import { group, part, solid } from "./parts.ts";
import type { Group } from "./parts.ts";

function windpipe(): Mesh {
  // A factor on the radius that repeats every 0.62. The lower limit flattens the grooves between
  // the rings: it runs from 1 - 0.028 = 0.972 to 1.07. The tube's step of 0.13 gives nearly five
  // samples to a ring; a much coarser one would lose them.
  const ring = (_angle: number, travelled: number): number =>
    1 + 0.07 * Math.max(-0.4, Math.sin((travelled * 2 * Math.PI) / 0.62));
  return tube(
    [
      [0, 152.2, 3.2, 0.98],
      [0, 148.5, 2.4, 0.98],
      [0, 145, 1.1, 0.98],
      [-0.2, 141.6, -0.4, 1.0],
    ],
    { sides: 20, step: 0.13, wave: ring },
  );
}

/** Two bent plates that meet in front, the Adam's apple, with horns up to the hyoid. */
const larynx = (): Shape =>
  melt(
    0.2,
    bothSides(
      curvedPlate(
        [
          [
            [0, 154.2, 5.5],
            [0.9, 154.7, 4.8],
            [1.6, 154.8, 3.7],
            [1.95, 154.5, 2.5],
          ],
          [
            [0, 153.2, 5.4],
            [1.05, 153.3, 4.6],
            [1.75, 153.3, 3.5],
            [2.0, 153.2, 2.4],
          ],
          [
            [0, 152.2, 4.8],
            [0.95, 152.0, 4.2],
            [1.6, 151.9, 3.3],
            [1.85, 152.0, 2.4],
          ],
        ],
        0.14,
        4,
        6,
      ),
    ),
    bothSides(
      rods([
        [1.95, 154.2, 2.4, 0.2],
        [1.95, 156.4, 2.3, 0.14],
      ]),
    ),
    bothSides(
      rods([
        [1.8, 152.3, 2.3, 0.2],
        [1.65, 151.3, 2.4, 0.16],
      ]),
    ),
  );

/**
 * A low ring with a taller plate at the back. The carving egg is 3 high each way, far more than
 * the ring's 0.62, so it opens the ring right through and leaves a wall of about 0.38 at the
 * sides.
 */
const cricoid = (): Shape =>
  carve(
    melt(0.3, egg([0, 151.3, 3.1], [1.4, 0.62, 1.45]), egg([0, 151.9, 2.0], [1.1, 1.1, 0.5])),
    0.1,
    egg([0, 151.5, 3.1], [1.02, 3, 1.05]),
  );
const epiglottis = (): Shape => rough(egg([0, 155.6, 3.5], [0.85, 1.45, 0.2], [-14, 0, 0]), 0.02, 0.5);

export function airways(): Group {
  return group(
    "respiratory-system",
    "Respiratory System",
    "Systema respiratorium",
    part("epiglottis", "Epiglottis", "Epiglottis", "cartilage", solid(epiglottis, 0.12)),
    part("nose-cartilage", "Nasal cartilages", "Cartilagines nasi", "cartilage", solid(noseCartilage, 0.12)),
    part("thyroid-cartilage", "Thyroid cartilage", "Cartilago thyroidea", "cartilage", solid(larynx, 0.14)),
    part("cricoid-cartilage", "Cricoid cartilage", "Cartilago cricoidea", "cartilage", solid(cricoid, 0.13)),
    part("trachea", "Trachea", "Trachea", "airway", windpipe),
    bronchi(),
    lungs(),
    diaphragm(),
  );
}
