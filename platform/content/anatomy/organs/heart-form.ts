/**
 * The muscle of the heart. It is one solid with four hollows, which is then shared out among the chambers, so that
 * they meet without a gap and the ventricles have one apex.
 */
import { blades, carve, type Distance, egg, grown, melt, rods, rough, type Shape, within } from "../../shapes/field.ts";
import { noise } from "../../shapes/noise.ts";
import { add, cross, dot, type Point, scale, sideways, smoothstep, unit } from "../../shapes/vectors.ts";

/** Between the mitral and the tricuspid valve. */
const ORIGIN: Point = [1.05, 133.9, 3];
export const TO_APEX = unit([0.75, -0.44, 0.49]);
export const TO_LEFT = sideways([0.65, 0.36, -0.67], TO_APEX);
/** At right angles to the plane of the four chambers, towards the outflow valves. */
export const TO_FRONT = cross(TO_APEX, TO_LEFT);

/** A place by the heart's own axes, in centimetres from `ORIGIN`. */
export const inHeart = (apex: number, left: number, front: number): Point =>
  add(add(ORIGIN, scale(TO_APEX, apex)), add(scale(TO_LEFT, left), scale(TO_FRONT, front)));

export const along = (axis: Point): Distance => {
  const start = dot(ORIGIN, axis);
  return (x, y, z) => x * axis[0] + y * axis[1] + z * axis[2] - start;
};
const depth = along(TO_APEX);

/** Rods through [apex, left, front, radius] points. */
const heartRods = (...points: (readonly number[])[]): Shape =>
  rods(points.map(([apex, left, front, radius]) => [...inHeart(apex, left, front), radius]));

export interface Opening {
  center: Point;
  /** The way in which blood passes. */
  flow: Point;
  radius: number;
}

export const MITRAL: Opening = { center: inHeart(0, 2.23, 0), flow: TO_APEX, radius: 1.5 };
export const TRICUSPID: Opening = { center: inHeart(0.2, -2.2, 0), flow: TO_APEX, radius: 1.62 };
export const AORTIC: Opening = { center: [0.75, 137, 2.85], flow: unit([-0.42, 0.88, 0.15]), radius: 1.08 };
export const PULMONARY: Opening = { center: [2.1, 138.2, 4.75], flow: unit([0.14, 0.8, -0.58]), radius: 1.05 };

/** A point with a radius, `by` centimetres downstream of an opening. */
export const beyond = ({ center, flow }: Opening, by: number, radius: number): number[] => [
  ...add(center, scale(flow, by)),
  radius,
];

/** Ends a shape at an opening. */
function upTo(shape: Shape, { center, flow }: Opening): Shape {
  const level = dot(center, flow) + 0.45;
  return within(shape, (x, y, z) => x * flow[0] + y * flow[1] + z * flow[2] - level, 0.15);
}

function makeForm() {
  const left = heartRods([0.9, 2.2, 0, 2.9], [3.2, 2, 0, 3.25], [6, 1.3, 0, 2.6], [8, 0.6, 0, 1.4]);
  const right = heartRods([1, -2.1, 0.1, 2.7], [3.4, -1.8, 0.3, 2.65], [5.8, -0.8, 0.2, 1.9], [7, 0, 0, 1]);
  const conus = rods([
    [...inHeart(3.2, -1, 1.4), 2.1],
    [...inHeart(1.7, -0.1, 3.3), 1.8],
    beyond(PULMONARY, -0.9, 1.42),
    beyond(PULMONARY, 0.6, 1.3),
  ]);
  const vestibule = rods([[...inHeart(1.6, 1.6, 1), 1.7], beyond(AORTIC, -0.9, 1.42), beyond(AORTIC, 0.6, 1.36)]);
  const mass = within(melt(1.7, left, right), (x, y, z) => -0.55 - depth(x, y, z), 1.2);
  const ventricles = melt(0.4, melt(1.1, mass, upTo(conus, PULMONARY)), upTo(vestibule, AORTIC));

  const root = rods([beyond(AORTIC, -0.4, 1.45), beyond(AORTIC, 3.2, 1.5)]);
  const rightBody = melt(
    1.2,
    egg([-2.6, 134.5, 2.6], [2.15, 3.2, 2.4], [0, 0, -4]),
    heartRods([-2.6, -2, 0, 2.1], [-1, -2.2, 0, 2.2]),
  );
  const leftBody = melt(
    1.2,
    egg([0.8, 136.1, -0.3], [3.1, 2.2, 1.9], [0, 0, 6]),
    heartRods([-2.2, 2.5, 0, 2], [-1, 2.3, 0, 2.05]),
  );
  const rightAuricle = blades(
    [
      [-2.7, 135.9, 4.1, 1.6, 0.9],
      [-1.5, 136.7, 5.3, 1.25, 0.65],
      [-0.2, 137.3, 5.7, 0.55, 0.4],
    ],
    [-0.2, 1, -0.3],
  );
  const leftAuricle = blades(
    [
      [3.1, 137, 0.3, 1, 0.85],
      [4.4, 137.3, 1.9, 1.05, 0.6],
      [4.5, 137.2, 3.5, 0.55, 0.38],
    ],
    [-0.5, 1, 0],
  );
  const rightAtrium = melt(0.7, rightBody, rough(rightAuricle, 0.16, 0.55));
  const leftAtrium = melt(0.6, leftBody, rough(leftAuricle, 0.16, 0.5));
  const atria = carve(melt(0.9, rightAtrium, leftAtrium), 0.3, root);

  const leftRoom = heartRods([0.2, 2.23, 0, 1.5], [2.7, 2.1, 0, 2.1], [5.4, 1.5, 0, 1.65], [7.6, 0.75, 0, 0.55]);
  const outflow = rods([[...inHeart(1.9, 1.7, 0.7), 1.25], beyond(AORTIC, -0.8, 1.05), beyond(AORTIC, 0.8, 1.08)]);
  const rightRoom = carve(
    melt(
      0.9,
      within(grown(right, -0.42), (x, y, z) => 0.3 - depth(x, y, z), 0.8),
      grown(conus, -0.33),
    ),
    0.4,
    grown(leftRoom, 0.95),
    grown(outflow, 0.22),
  );
  const leftHollow = carve(grown(leftBody, -0.36), 0.3, grown(root, 0.3));
  const door = ({ center, flow, radius }: Opening): Shape =>
    rods([-0.7, 0.7].map((by) => [...add(center, scale(flow, by)), radius]));
  const atrial = (shape: Shape): Shape => within(shape, (x, y, z) => depth(x, y, z) + 0.5, 0.6);
  const rightHollow = carve(grown(rightBody, -0.36), 0.3, grown(root, 0.3), grown(leftHollow, 0.5));
  const sides = (inVentricle: (room: Shape) => Shape) => ({
    leftSide: melt(0.4, inVentricle(leftRoom), outflow, door(MITRAL), atrial(leftHollow)),
    rightSide: melt(0.4, inVentricle(rightRoom), door(TRICUSPID), atrial(rightHollow)),
  });
  return {
    ventricles,
    atria,
    leftRoom: melt(0.5, leftRoom, outflow),
    rightRoom,
    leftHollow,
    rightHollow,
    ...sides(trabeculated),
    /** Without ridges: a cut through them looks torn. */
    smooth: sides((room) => room),
  };
}

/** Ridges of muscle that stand into a ventricle, towards its apex more and more. */
function trabeculated(room: Shape): Shape {
  const [left, front] = [along(TO_LEFT), along(TO_FRONT)];
  return {
    ...room,
    at: (x, y, z) => {
      const d = room.at(x, y, z);
      if (Math.abs(d) > 0.8) return d;
      const ridge =
        1 - Math.min(1, Math.abs(noise(depth(x, y, z) * 0.4, left(x, y, z) * 1.1, front(x, y, z) * 1.1)) * 4);
      return d + 0.17 * smoothstep(0, 1, ridge) * smoothstep(1.5, 4, depth(x, y, z));
    },
  };
}

let made: ReturnType<typeof makeForm> | undefined;
export const form = (): ReturnType<typeof makeForm> => (made ??= makeForm());

/** The heart's outline, for neighbours that make room for it. */
export const heartBody = (): Shape => melt(0.5, form().ventricles, form().atria);

/** Negative in the left ventricle's share of the muscle, which the septum belongs to. */
export const leftOfSeptum: Distance = (x, y, z) =>
  (form().leftRoom.at(x, y, z) - form().rightRoom.at(x, y, z) * 0.9 - 1.1 * smoothstep(-1, 2, depth(x, y, z))) * 0.6;
/** The same for the opened heart, which shows the septum up to its top: none of that belongs to the right ventricle. */
export const leftWithSeptum: Distance = (x, y, z) =>
  (form().leftRoom.at(x, y, z) - form().rightRoom.at(x, y, z) - 1.2) * 0.5;
export const inAtria: Distance = (x, y, z) => (form().atria.at(x, y, z) - form().ventricles.at(x, y, z)) * 0.6;
export const inLeftAtrium: Distance = (x, y, z) =>
  (form().leftHollow.at(x, y, z) - form().rightHollow.at(x, y, z)) * 0.5;
const inSeptum: Distance = (x, y, z) =>
  Math.max(form().rightRoom.at(x, y, z) - 1.35, form().ventricles.at(x, y, z) + 0.7, 0.8 - depth(x, y, z));

export const not =
  (region: Distance): Distance =>
  (x, y, z) =>
    -region(x, y, z);

/** The whole muscle, smooth inside. */
export const smoothMuscle = (): Shape => carve(heartBody(), 0.1, form().smooth.leftSide, form().smooth.rightSide);

/** Neighbours overlap by this much, so that no light falls between them. */
const OVERLAP = 0.04;

function share(box: Shape, ...regions: Distance[]): Shape {
  const muscle = carve(heartBody(), 0.1, form().leftSide, form().rightSide);
  const inside: Distance = (x, y, z) => {
    let most = -Infinity;
    for (const region of regions) most = Math.max(most, region(x, y, z));
    return most - OVERLAP;
  };
  return { ...grown(box, 0.4), at: within(muscle, inside, 0.03).at };
}

export const leftVentricle = (): Shape => share(form().ventricles, not(inAtria), leftOfSeptum, not(inSeptum));
export const septum = (): Shape => share(form().ventricles, leftOfSeptum, inSeptum);
export const rightVentricle = (): Shape => share(form().ventricles, not(inAtria), not(leftOfSeptum));
export const leftAtrium = (): Shape => share(form().atria, inAtria, inLeftAtrium);
export const rightAtrium = (): Shape => share(form().atria, inAtria, not(inLeftAtrium));
