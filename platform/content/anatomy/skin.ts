/** The skin: one closed surface round the whole body, with its nails. */
import { blades, bothSides, carve, egg, melt, onSurface, placed, ridges, rods, swollen } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { type Detail, surface } from "../shapes/surface.ts";
import { membrane } from "../shapes/sweep.ts";
import { add, cross, mix, scale, sideways, subtract, unit } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { inFoot, TOE_JOINTS } from "./bones/foot.ts";
import { inHand, JOINTS } from "./bones/hand.ts";
import { bodyForm } from "./body-form.ts";
import { eyebrow, face, lips, neck } from "./head-form.ts";
import { maleOutline } from "./organs/male-organs.ts";
import { group, pair, part, solid } from "./parts.ts";
import type { Group } from "./parts.ts";
import { HEAD } from "./bones/skull-form.ts";

/** The hand in its own frame. */
function handForm(): Shape {
  const fingers = JOINTS.map((joints, f) => {
    const size = [1.05, 0.92, 0.95, 0.9, 0.78][f];
    // The thumb skips the fourth share: its point i = 3 takes entry 4, which gives a radius of
    // 1.05 * 0.7 = 0.735 at the tip. The table therefore serves five points in a finger but four
    // in the thumb.
    return rods(joints.map((p, i) => [...p, size * [1.15, 0.92, 0.9, 0.82, 0.7][i + (f ? 0 : i > 2 ? 1 : 0)]]));
  });
  // Neighbouring fingers lie close, but don't grow together.
  const gaps = JOINTS.slice(2).map((joints, f) => {
    // `f` counts from the sliced list, so `joints` is finger f + 2 and its neighbour f + 1. The
    // thumb and the finger beside it get no gap.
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
  /** The knuckles, and the tendons that run to them over the back of the hand. */
  const knuckles = JOINTS.slice(1).map(([base, knuckle, next]) =>
    [mix(base, knuckle, 0.35), knuckle, mix(knuckle, next, 0.3)].map(([x, y, z], i) => [
      x,
      y,
      z - 1,
      [0.7, 1, 0.8][i],
      [0.05, 0.22, 0][i],
    ]),
  );
  // The gaps are cut from the fingers before these join the palm, so they can't cut into the palm
  // itself.
  const whole = melt(
    0.55,
    melt(
      0.9,
      palm,
      rods([
        [0.1, 3.4, -0.3, 2.0],
        [0.2, -0.6, -0.35, 1.7],
        [0.2, -3.2, 0, 1.1],
      ]),
      egg([2.6, -4.0, 1.2], [1.6, 2.8, 1.3], [0, 0, 22]),
      egg([-2.0, -4.2, 1.0], [1.2, 2.9, 1.1]),
    ),
    carve(melt(0, ...fingers), 0.1, ...gaps),
  );
  // The ridges come last, so that they raise the finished surface. Their points were moved by -1
  // in z, towards the back of the hand.
  return swollen(whole, ridges(knuckles));
}

export const handOutline = (): Shape => inHand(handForm());

/** The foot in its own frame. */
function footForm(): Shape {
  const toes = TOE_JOINTS.map((joints, t) => {
    const size = t ? 0.86 - t * 0.03 : 1.25;
    // Holds the toes up from the ground at y = 0. The big toe's centres stay at least 1.25 * 0.9 =
    // 1.125 high, with radii of about 1.19 to 1.31.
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
  // The first egg hollows the arch from the side. The second has its top at -6 + 6 = 0 and is so
  // broad that it cuts the sole nearly flat. The toes join afterwards and aren't cut.
  return melt(0.45, carve(sole, 0.9, egg([-4.5, 0, 3.4], [4.6, 2.6, 5]), egg([0, -6, 5], [14, 6, 22])), ...toes);
}

const degrees = (radians: number): number => (radians * 180) / Math.PI;

/** Nails: flat ovals that sink into the back of the last joint, lengthwise with it. */
function fingernails(): Shape {
  const skin = handForm();
  const nails = JOINTS.map((joints, f) => {
    const [from, to] = joints.slice(-2);
    // Unit length keeps z between -1 and 1 for the arcsine below. A finger that points straight
    // down, [0, -1, 0], gives 0 for both computed angles.
    const [x, y, z] = unit(subtract(to, from));
    const size = [1.15, 0.95, 1, 0.95, 0.82][f];
    // The thumb turns its back to the side.
    const back: Point = f ? [0, -0.12, -1] : [0.75, 0, -0.66];
    // The search starts off the bone on the nail's side, so that it meets the skin there. The
    // centre then lies 0.13 under the skin, and with a half thickness of 0.24 about 0.11 of the
    // nail shows.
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
  // Trunk and neck flow together more widely than the head and limbs that join them. Hands and
  // feet are described once and doubled by `bothSides`.
  const whole = melt(
    1.8,
    melt(2.4, bodyForm(), neck()),
    head,
    bothSides(inHand(handForm())),
    bothSides(inFoot(footForm())),
  );
  // Cut last, so that no melting closes the navel.
  return carve(whole, 0.8, navel);
}

/** The male body's outside. */
export const maleSkin = (): Shape => melt(0.8, skinForm(), maleOutline());

/** Eyelids, nose, lips and ears have the finest forms. */
const detail: Detail = (x, y, z) => {
  if (y > 160) {
    const [face, ear] = [z > 6.5 && Math.abs(x) < 5.5, Math.abs(x) > 7.2 && z > -4 && z < 2.2 && y > 165];
    // 2 asks for the finest triangles. The tip of the nose gets 2, the crown above 173 gets 1
    // where z is over -4, and the back of the head gets 0.
    return y < 173 && (face || ear) ? 2 : z > -4 ? 1 : 0;
  }
  return Math.abs(x) > 27 && y < 92 ? 1 : 0;
};

/** `fine` names a region that has small forms besides the face and the hands. */
export const skinSurface = (form: Shape, fine: (x: number, y: number, z: number) => boolean = () => false): Mesh =>
  surface(form, 0.4, 0.05, (x, y, z) => (fine(x, y, z) ? 1 : detail(x, y, z)));

/** The nipple of the left breast with its areola, which is `wide` centimetres across; `near` is a place before it. */
export function nipple(skin: Shape, near: Point, wide: number): Mesh {
  const middle = onSurface(skin, near);
  // The way out of the skin, taken from two points over the same place, one on the surface and one
  // a centimetre above it.
  const out = unit(subtract(onSurface(skin, near, 1), middle));
  const across = sideways([1, 0, 0], out);
  const up = cross(out, across);
  const tip = 0.2 + wide * 0.07;
  // Up to a share of 0.5 this is a half ball, beyond it the flat ring of the areola. With `wide` =
  // 2.4, `tip` is 0.368: the height falls from 0.448 to 0.08, then to 0.04 at radius 1.2. Both
  // branches give radius `tip` and height 0.08 at 0.5, so they meet without a step.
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
    part("lips", "Lips", "Labia oris", "lip-light", lips),
    pair("fingernails", "Fingernails", "Ungues manus", "m", "nail", solid(fingernails, 0.09)),
    pair("toenails", "Toenails", "Ungues pedis", "m", "nail", solid(toenails, 0.09)),
    pair("eyebrow", "Eyebrow", "Supercilium", "n", "hair", eyebrow),
  );
