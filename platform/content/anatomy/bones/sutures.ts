/** Where the bones of the skull meet: limits that are negative on one side and positive on the other. */
import type { Distance } from "../../shapes/field.ts";
import { smoothstep } from "../../shapes/vectors.ts";

/** Sutures wander a little; the same line limits both neighbours. */
const wander = (a: number, b: number): number =>
  0.13 * Math.sin(a * 4.1 + Math.sin(b * 2.3)) + 0.08 * Math.sin(a * 9.7);

const coronal: Distance = (x, y, z) => z - (1.6 + (11.5 - y) * 0.29) + wander(x, y);
/** Also the right parietal bone is described on the left, where it meets the mirrored line. */
const sagittal =
  (side: 1 | -1): Distance =>
  (x, _y, z) =>
    x - side * wander(z, 0) * smoothstep(0.6, 0.2, Math.abs(x));
/** An arrowhead at the back, and on the underside a line past the petrous bones to the clivus. */
const lambdoid: Distance = (x, y, z) => {
  const a = Math.abs(x);
  const back = (y - 5.4 + 0.86 * a) * 0.75 + wander(a, z);
  const below = (z - 1.8 + 2.2 * Math.max(0, a - 1.2) - 0.7 * Math.max(0, a - 2.4)) * 0.5 + wander(a, y) * 0.3;
  return Math.max(back, below);
};
const squamous: Distance = (x, y, z) => {
  const a = Math.abs(x);
  const scale = (Math.hypot((z - 0.4) / 5.0, (y - 0.4) / 4.0) - 1) * 4.2 + Math.max(0, 3.4 - a) + wander(y, z);
  const petrous = Math.max(y - 1.7, 1.15 - a, z - 3, -3 - z);
  const mastoid = Math.max(y - 0.6, 2.3 - a, -6.2 - z, z - 2.6);
  return Math.max(Math.min(scale, petrous, mastoid), 1.15 - a);
};
/** The greater wings at the temples and behind the eyes, and the body between them with its plates below. */
const sphenoid: Distance = (x, y, z) => {
  const a = Math.abs(x);
  // The wing is waisted between the petrous bone and the corner where four bones meet.
  const waist = 0.55 * Math.exp(-(((y - 2.9) / 1.1) ** 2)) - 0.3 * smoothstep(2, 0.4, y);
  const back = 1.8 + 0.6 * smoothstep(1, 2.8, a) + waist * smoothstep(4, 5.4, a) + wander(y, a) * 0.6;
  const wing = Math.max(
    z - 5.15 + 1.25 * smoothstep(2.6, 3.8, y) * smoothstep(5.8, 4.4, a) + wander(y, z) * 0.5,
    back - z,
    y - 4.75 + 0.5 * Math.max(0, z - 2.9) + wander(z, y) * 0.7,
    2.4 - a,
    -2.2 - y,
    y < -0.8 ? z - 4.1 : -1,
    y < 0.9 ? a - 5.85 : -1,
  );
  const front = y > 0.3 ? 4.9 : y > -0.7 ? 4.3 : 3.75;
  const body = Math.max(z - front, back - z, y - 3.4, a - 2.3 - 0.25 * Math.max(0, z - 1.8));
  return Math.min(wing, body);
};
/** The frontal bone ends at the root of the nose and halfway down the orbits, whose roofs it forms. */
const brow = (x: number): number =>
  2.25 + 0.75 * Math.exp(-((x / 1.1) ** 2)) + 0.5 * Math.exp(-(((x - 5.3) / 0.9) ** 2));
const facial: Distance = (x, y, z) =>
  Math.max(y - brow(Math.abs(x)) + wander(x, z) * 0.4, 3.4 - z + Math.max(0, Math.abs(x) - 4.5) * 0.6);
const zygomatic: Distance = (x, y, z) =>
  Math.max(3.3 - Math.abs(x) + Math.abs(y) * 0.45 + wander(y, z) * 0.3, y - 3.2, 2.9 - z, -2.6 - y);
const nasal: Distance = (x, y, z) => Math.max(Math.abs(x) - 0.85 + wander(y, z) * 0.2, 0.5 - y, 8.3 - z);
const lacrimal: Distance = (x, y, z) =>
  Math.max(Math.abs(Math.abs(x) - 1.6) - 0.5, Math.abs(y - 1.5) - 0.85, Math.abs(z - 7.35) - 0.5);
const palatine: Distance = (x, y, z) => Math.max(z - 4.9 + wander(x, z) * 0.3, Math.abs(x) - 2.3, -4.2 - y, y + 1.2);

/** Neighbours overlap a little: a suture is a fine groove, not a crack. */
const GAP = -0.045;
const not =
  (f: Distance): Distance =>
  (x, y, z) =>
    -f(x, y, z);
const all =
  (...limits: Distance[]): Distance =>
  (x, y, z) => {
    let most = -Infinity;
    for (const limit of limits) most = Math.max(most, limit(x, y, z) + GAP);
    return most;
  };

const left: Distance = (x) => -x;
const ethmoid: Distance = (x, y, z) => Math.max(Math.abs(x) - 1.7, 0.35 - y, z - 6.9);
const jaw = all(facial, not(sphenoid), not(zygomatic), not(ethmoid), left);

const parietal = (side: 1 | -1): Distance =>
  all(coronal, not(sagittal(side)), not(lambdoid), not(squamous), not(facial), not(sphenoid));

/** Of paired bones the left one. */
export const BONES = {
  frontal: all(not(coronal), not(facial), not(squamous), not(sphenoid)),
  parietal: parietal(1),
  rightParietal: parietal(-1),
  occipital: all(lambdoid, not(facial), not(sphenoid)),
  temporal: all(squamous, not(lambdoid), not(sphenoid), not(facial), left),
  sphenoid,
  ethmoid: all(facial, not(sphenoid), ethmoid),
  zygomatic: all(facial, zygomatic, not(sphenoid), left),
  nasal: all(jaw, nasal),
  lacrimal: all(jaw, lacrimal),
  palatine: all(jaw, palatine),
  maxilla: all(jaw, not(nasal), not(palatine), not(lacrimal)),
} satisfies Record<string, Distance>;
