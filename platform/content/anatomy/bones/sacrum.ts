import {
  blades,
  bothSides,
  carve,
  drum,
  egg,
  grown,
  melt,
  placed,
  rods,
  rough,
  type Shape,
} from "../../shapes/field.ts";
import { curveAt } from "../../shapes/vectors.ts";
import { hipBone } from "./pelvis.ts";
import { SACRAL_FACE } from "./vertebrae.ts";

/** Five vertebrae grown into one: hollow in front, with four pairs of holes for the nerves and a canal behind. */
export function sacrum(): Shape {
  const bodies = melt(
    0.7,
    blades(
      [
        [0, 103, -5.5, 5, 2],
        [0, 100.6, -7.1, 5, 2],
        [0, 98.2, -8.6, 4.1, 1.7],
        [0, 95.6, -9.8, 3, 1.3],
        [0, 93.2, -10, 2, 0.9],
        [0, 91.4, -9.6, 1.1, 0.5],
      ],
      [1, 0, 0],
    ),
    placed(drum([0, -1.3, 0], [2.55, 1.3, 1.75], 0.2), SACRAL_FACE.middle, [SACRAL_FACE.slope, 0, 0]),
    // The wings, whose rough outer faces bear on the hip bones.
    bothSides(
      melt(
        0.8,
        egg([4, 102.3, -5.4], [2.1, 1.3, 1.7], [32, 0, -16]),
        egg([4.3, 99.8, -7], [1.7, 2.7, 1.5], [32, 0, 8]),
      ),
    ),
  );
  const back = melt(
    0.4,
    // The arch over the canal, and remains of the spinous and the joint processes.
    ...[
      [102.6, -8.1],
      [99.8, -9.8],
      [97.2, -10.8],
    ].map(([y, z]) => egg([0, y, z], [0.34, 0.85, 0.6], [30, 0, 0])),
    bothSides(
      rods([
        [0, 103.9, -7.6, 0.5],
        [1.9, 104.5, -6.9, 0.45],
      ]),
    ),
    bothSides(
      rods([
        [2.1, 105.2, -6.4, 0.6],
        [2.1, 103.4, -7, 0.55],
        [1.8, 100, -8.8, 0.4],
        [1.5, 97, -10, 0.36],
        [1, 93.6, -10.7, 0.3],
        [0.72, 92.2, -10.7, 0.2],
      ]),
    ),
  );
  const canal = blades(
    [
      [0, 106, -5.4, 1.25, 0.72],
      [0, 103.2, -6.5, 1.25, 0.65],
      [0, 100, -8.2, 1.05, 0.5],
      [0, 97, -9.6, 0.85, 0.4],
      [0, 94, -10.5, 0.6, 0.36],
      [0, 92.6, -10.9, 0.5, 0.4],
    ],
    [1, 0, 0],
  );
  const holes = [0, 1, 2, 3].flatMap((i) => {
    const [x, y, z] = curveAt(
      [
        [2.5, 101.3, -5.4],
        [2.25, 98.8, -7.1],
        [1.95, 96.4, -8.5],
        [1.6, 94.4, -9.2],
      ],
      i / 3,
    );
    const size = 0.5 - i * 0.06;
    const slope = 35 - i * 8;
    return [
      bothSides(egg([x, y, z], [size, size, i < 2 ? 3.6 : 2.8], [slope, 0, 0])),
      bothSides(egg([x, y, z + 0.6], [size * 1.5, size * 1.2, 0.8], [slope, 24, 0])),
    ];
  });
  // Lines where the five have grown together.
  const seams = [101.4, 99, 96.7, 94.6].map((y, i) =>
    blades(
      [
        [-1.9 + i * 0.3, y, -4.1 - i * 1.25 - [0, 0.35, 0.5, 0.3][i], 0.1, 0.1],
        [1.9 - i * 0.3, y, -4.1 - i * 1.25 - [0, 0.35, 0.5, 0.3][i], 0.1, 0.1],
      ],
      [0, 1, 0],
    ),
  );
  const bone = carve(melt(0.35, bodies, back), 0.2, canal, ...holes, ...seams);
  // The joint is a narrow gap between two faces of one form.
  return carve(rough(bone, 0.04, 0.8), 0.25, bothSides(grown(hipBone(), 0.06)));
}

/** Four flat pieces that have grown together, each smaller than the one above it. */
export const coccyx = (): Shape =>
  melt(
    0.12,
    ...[
      [90.9, -9.6, 1.15, 0.42],
      [89.75, -9.35, 0.82, 0.36],
      [88.85, -8.85, 0.62, 0.3],
      [88.1, -8.2, 0.44, 0.25],
    ].map(([y, z, wide, thick], i, pieces) => {
      const [low, deep] = pieces[i + 1] ?? [87.55, -7.6];
      return blades(
        [
          [0, y, z, wide, thick],
          [0, low + 0.2, deep - 0.08, wide * 0.55, thick * 0.75],
        ],
        [1, 0, 0],
      );
    }),
    // The first piece has short side processes, and two horns that reach up to the sacrum's.
    bothSides(
      melt(
        0.2,
        rods([
          [0.7, 90.8, -9.6, 0.3],
          [1.45, 91.05, -9.65, 0.15],
        ]),
        rods([
          [0.5, 90.8, -9.8, 0.24],
          [0.62, 91.8, -10.35, 0.14],
        ]),
      ),
    ),
  );
