/** The skin: one closed surface round the whole body, with its nails. */
import { blades, bothSides, carve, egg, melt, onSurface, placed, rods, stack, swollen } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { surface } from "../shapes/surface.ts";
import { membrane } from "../shapes/sweep.ts";
import { add, cross, mix, scale, sideways, subtract, unit } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { inFoot, TOE_JOINTS } from "./bones/foot.ts";
import { inHand, JOINTS } from "./bones/hand.ts";
import { eyebrow, face, lips, neck } from "./head-form.ts";
import { maleOutline } from "./organs/male-organs.ts";
import { group, pair, part, solid } from "./parts.ts";
import type { Group } from "./parts.ts";
import { RELIEF } from "./skin-relief.ts";
import { HEAD } from "./bones/skull-form.ts";

/** Middle and radius of arm and leg at several heights: [height, x, z, radius]. */
const ARM = [
  [143, 19.1, -3.8, 0.4],
  [142, 19.3, -3.8, 2.2],
  [140.4, 19.6, -3.8, 4.1],
  [138, 20.0, -3.7, 4.85],
  [135, 20.6, -3.7, 4.9],
  [132, 21.2, -3.7, 4.8],
  [126, 22.4, -3.9, 4.5],
  [120.5, 23.6, -4.1, 4.1],
  [116.5, 24.4, -4.0, 4.1],
  [111, 25.6, -3.4, 4.3],
  [105, 26.9, -2.7, 3.8],
  [99, 28.4, -1.8, 3.0],
  [94.5, 29.7, -1.3, 2.5],
  [92.4, 30.2, -1.2, 2.35],
  [90.2, 30.6, -1.0, 1.8],
  [88.6, 30.8, -0.9, 0.5],
];
const LEG = [
  [97, 9.4, -0.9, 5.6],
  [92, 9.5, -0.8, 7.6],
  [86, 9.6, -0.6, 8.4],
  [79, 9.8, -0.3, 8.3],
  [71, 10.1, 0.1, 7.6],
  [62, 10.3, -0.2, 6.5],
  [54, 10.4, -0.9, 5.6],
  [47.6, 10.4, -1.2, 5.3],
  [42, 10.6, -2.1, 5.0],
  [37, 10.7, -2.9, 5.4],
  [32, 10.8, -3.2, 5.5],
  [25, 10.7, -3.1, 4.5],
  [17, 10.6, -2.8, 3.5],
  [11.5, 10.6, -2.6, 3.1],
  [8.4, 10.6, -2.6, 3.15],
  [6, 10.6, -2.4, 2.8],
  [4, 10.6, -2.2, 1.6],
  [3, 10.6, -2.2, 0.4],
];

const column = (levels: readonly (readonly number[])[]): Shape => stack(levels.map(([y, x, z, r]) => [y, x, z, r, r]));

/** How deep the back's furrow over the spinous processes is. */
function furrow(x: number, y: number, z: number): number {
  const side = 1 - (x / 4.6) ** 2;
  if (side <= 0 || z > -3) return 0;
  const along = (middle: number, reach: number, deep: number): number =>
    deep * Math.max(0, 1 - ((y - middle) / reach) ** 2) ** 2;
  return side ** 2 * (along(141, 14, 1.9) + along(121, 19, 1.1));
}

/** Trunk and limbs without hands, feet and head: the outline that muscles fill. */
export function bodyForm(): Shape {
  const trunk = stack(
    [
      [154.4, 0, -1.9, 1.0, 0.8],
      [153.4, 0, -1.9, 4.4, 3.2],
      [151.4, 0, -1.8, 7.8, 5.0],
      [147.5, 0, -1.8, 13.6, 8.2],
      [143.5, 0, -1.0, 16.0, 11.0],
      [138, 0, -0.7, 16.2, 12.4],
      [132, 0, 0.0, 15.7, 12.9],
      [126, 0, 0.5, 15.0, 12.5],
      [118, 0, 1.0, 14.1, 11.6],
      [112, 0, 0.8, 13.9, 11.1],
      [106, 0, 0.1, 15.0, 11.2],
      [100, 0, -0.7, 15.9, 11.4],
      [94, 0, -1.3, 16.2, 11.0],
      [89, 0, -1.5, 15.0, 9.6],
      [85.5, 0, -1.0, 11.0, 7.2],
      [83.5, 0, -0.6, 5.0, 4.0],
    ],
    2.35,
  );
  const limbs = bothSides(
    melt(
      2.5,
      rods([
        [2.6, 158, -2.4, 3.0],
        [8.5, 151.6, -3.8, 3.2],
        [16.0, 148.4, -4.0, 3.4],
      ]),
      melt(
        1,
        // The shoulder is round: a column would end in a ledge.
        rods([
          [18.2, 146.2, -3.8, 5.25],
          [19.1, 142.4, -3.8, 5.4],
          [20.1, 137.6, -3.7, 4.75],
        ]),
        column(ARM),
      ),
      column(LEG),
      egg([6.9, 92.6, -7.0], [6.8, 7.4, 6.2]),
    ),
  );
  const relief = bothSides(
    melt(
      1.2,
      egg([7.8, 140.8, 6.5], [7.5, 5.2, 4.9], [-10, 0, 6]),
      ...[125.4, 120.6, 115.8].map((y) => egg([3.1, y, 9.9], [3.1, 2.9, 2.0])),
      egg([2.7, 107.4, 9.1], [2.8, 5.6, 2.2], [-8, 0, 0]),
      rods([
        [2.4, 148.3, 6.2, 0.75],
        [8, 149.2, 4.8, 0.7],
        [15.4, 150.0, -1.8, 0.7],
      ]),
      egg([9.4, 141.4, -9.9], [4.6, 7.6, 2.5], [0, 0, 8]),
      egg([12.4, 133.4, -5.8], [3.6, 9.5, 5.6]),
      egg([3.4, 118, -8.6], [2.9, 13, 2.3], [4, 0, 0]),
      egg([10.4, 48.2, 2.2], [2.5, 2.9, 1.7]),
      egg([1.2, 88.6, 4.8], [2.8, 4.6, 3.2]),
    ),
    0.9,
  );
  const cleft = blades(
    [
      [0, 101.5, -12.6, 0.3, 0.12],
      [0, 98, -13.0, 0.9, 0.4],
      [0, 93, -13.0, 1.4, 0.55],
      [0, 88, -11.6, 1.5, 0.6],
      [0, 84.6, -8.4, 1.5, 0.5],
      [0, 82.4, -5, 0.8, 0.3],
    ],
    [0, 0, 1],
  );
  const whole = melt(2.6, trunk, limbs, relief);
  return carve({ ...whole, at: (x, y, z) => whole.at(x, y, z) + furrow(x, y, z) }, 2, cleft);
}

/** The hand in its own frame. */
function handForm(): Shape {
  const fingers = JOINTS.map((joints, f) => {
    const size = [1.05, 0.92, 0.95, 0.9, 0.78][f];
    return rods(joints.map((p, i) => [...p, size * [1.15, 0.92, 0.9, 0.82, 0.7][i + (f ? 0 : i > 2 ? 1 : 0)]]));
  });
  // Neighbouring fingers lie close, but don't grow together.
  const gaps = JOINTS.slice(2).map((joints, f) => {
    const at = (t: number): Point => mix(mix(JOINTS[f + 1][1], JOINTS[f + 1][2], t), mix(joints[1], joints[2], t), 0.5);
    return blades(
      [0.5, 1.2].map((t) => [...at(t), 0.6, 0.26]),
      [0, 0, 1],
    );
  });
  const palm = blades(
    [
      [0.2, 0.6, 0.1, 2.75, 1.95],
      [0.3, -2.4, 0.1, 3.3, 1.5],
      [0.1, -5.6, 0.25, 3.75, 1.35],
      [-0.15, -9.5, 0.45, 3.5, 0.95],
    ],
    [1, 0, 0],
  );
  return melt(
    0.55,
    melt(
      0.9,
      palm,
      rods([
        [0.1, 3.4, -0.3, 2.0],
        [0.2, -0.6, -0.35, 1.7],
        [0.2, -3.2, 0, 1.3],
      ]),
      egg([2.6, -4.0, 1.2], [1.6, 2.8, 1.3], [0, 0, 22]),
      egg([-2.0, -4.2, 1.0], [1.2, 2.9, 1.1]),
    ),
    carve(melt(0, ...fingers), 0.1, ...gaps),
  );
}

export const handOutline = (): Shape => inHand(handForm());

/** The foot in its own frame. */
function footForm(): Shape {
  const toes = TOE_JOINTS.map((joints, t) => {
    const size = t ? 0.86 - t * 0.03 : 1.25;
    return rods(
      joints.slice(1).map((p, i) => [p[0], Math.max(p[1] - 0.1, size * 0.9), p[2], size * (i ? 0.95 : 1.05)]),
    );
  });
  const sole = melt(
    1.2,
    rods([
      [0.2, 3.0, -3.9, 2.7],
      [0.3, 4.5, -1.4, 3.0],
      [0.1, 5.2, 1.8, 2.8],
    ]),
    blades(
      [
        [0.3, 3.2, -2.6, 2.6, 2.85],
        [0.3, 3.5, 1.4, 3.0, 3.0],
        [0.3, 3.1, 6.0, 3.7, 2.5],
        [0.5, 2.0, 11.0, 4.4, 1.75],
        [0.6, 1.55, 13.6, 4.2, 1.4],
      ],
      [1, 0, 0],
    ),
    rods([
      [0, 9.5, -0.1, 3.0],
      [0, 6, 0, 3.2],
    ]),
  );
  return melt(0.45, carve(sole, 0.9, egg([-4.5, 0, 3.4], [4.6, 2.6, 5]), egg([0, -6, 5], [14, 6, 22])), ...toes);
}

const degrees = (radians: number): number => (radians * 180) / Math.PI;

/** Nails: flat ovals that sink into the back of the last joint, lengthwise with it. */
function fingernails(): Shape {
  const skin = handForm();
  const nails = JOINTS.map((joints, f) => {
    const [from, to] = joints.slice(-2);
    const [x, y, z] = unit(subtract(to, from));
    const size = [1.15, 0.95, 1, 0.95, 0.82][f];
    // The thumb turns its back to the side.
    const back: Point = f ? [0, -0.12, -1] : [0.75, 0, -0.66];
    const place = onSurface(skin, add(mix(from, to, 0.86), scale(back, 0.6 * size)), -0.13);
    return egg(
      place,
      [0.4 * size, 0.62 * size, 0.24],
      [degrees(Math.asin(-z)), f ? 0 : -48, degrees(Math.atan2(x, -y))],
    );
  });
  return inHand(melt(0.01, ...nails));
}

function toenails(): Shape {
  const skin = footForm();
  const nails = TOE_JOINTS.map((joints, t) => {
    const [from, to] = joints.slice(-2);
    const size = t ? 0.85 - t * 0.05 : 1.1;
    const place = onSurface(skin, add(mix(from, to, 1.05), [0, 1, 0.2]), -0.12);
    return egg(place, [0.58 * size, 0.22, 0.62 * size], [14, 0, 0]);
  });
  return inFoot(melt(0.01, ...nails));
}

/** The whole outside of the body as one closed surface. */
export function skinForm(): Shape {
  const head = placed(face(), HEAD);
  const navel = egg([0, 109.6, 12.6], [0.55, 0.7, 1.1]);
  const whole = melt(
    1.8,
    melt(2.4, bodyForm(), neck()),
    head,
    bothSides(inHand(handForm())),
    bothSides(inFoot(footForm())),
  );
  const relief = RELIEF.flatMap(([x, ...rest]) => [x, -x].map((side) => [side, ...rest]));
  return swollen(carve(whole, 0.8, navel), relief);
}

/** The male body's outside. */
export const maleSkin = (): Shape => melt(0.8, skinForm(), maleOutline());

/** `fine` names a region that has small forms besides the face and the hands. */
export const skinSurface = (form: Shape, fine: (x: number, y: number, z: number) => boolean = () => false): Mesh =>
  surface(form, 0.4, 0.034, {
    inside: (x, y, z) => (y > 160 && z > -4) || (Math.abs(x) > 27 && y < 92) || fine(x, y, z),
    rounds: 1,
  });

/** The nipple of the left breast with its areola, which is `wide` centimetres across; `near` is a place before it. */
export function nipple(skin: Shape, near: Point, wide: number): Mesh {
  const middle = onSurface(skin, near);
  const out = unit(subtract(onSurface(skin, near, 1), middle));
  const across = sideways([1, 0, 0], out);
  const up = cross(out, across);
  const tip = 0.2 + wide * 0.07;
  const at = (share: number, angle: number): Point => {
    const onTip = share <= 0.5;
    const radius = onTip ? tip * Math.sin(share * Math.PI) : tip + (wide / 2 - tip) * (2 * share - 1);
    const place = add(middle, add(scale(across, Math.cos(angle) * radius), scale(up, Math.sin(angle) * radius)));
    return onSurface(skin, place, onTip ? 0.08 + tip * Math.cos(share * Math.PI) : 0.08 - 0.04 * (2 * share - 1));
  };
  return membrane(at, 0.02, 6, 16);
}

export const integument = (): Group =>
  group(
    "integumentary-system",
    "Integumentary System",
    "Integumentum commune",
    part("male_skin", "Skin", "Cutis", "skin-light", () => skinSurface(maleSkin())),
    pair("nipple", "Nipple", "Papilla mammaria", "f", "lip-light", () => nipple(maleSkin(), [10.6, 137.6, 14], 2.4)),
    part("lips", "Lips", "Labia oris", "lip-light", solid(lips, 0.12)),
    pair("fingernails", "Fingernails", "Ungues manus", "m", "nail", solid(fingernails, 0.09)),
    pair("toenails", "Toenails", "Ungues pedis", "m", "nail", solid(toenails, 0.09)),
    pair("eyebrow", "Eyebrow", "Supercilium", "n", "hair", eyebrow),
  );
