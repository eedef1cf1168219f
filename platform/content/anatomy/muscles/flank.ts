/** The muscles of the flank: slips of the serratus anterior and of the external oblique lie between each other. */
import { onSurface } from "../../shapes/field.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { add, clamp, curveAt, mix, scale, smoothstep, unit } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { fleshSheet, outline } from "./muscle-rows.ts";
import { ribCurve } from "../bones/ribcage.ts";
import { skinForm } from "../skin.ts";

/** How far along each of the upper nine ribs the serratus anterior reaches, as a share of the rib's length. */
const SLIPS = [[0.62], [0.66], [0.7], [0.75], [0.79], [0.78], [0.76], [0.73], [0.69]];
/** How much shorter it is between two slips. */
const NOTCH = 0.11;

/** Round the trunk: degrees from the front to the left, height, and distance from the middle. */
type Round = readonly [angle: number, y: number, reach: number];
const round = ([x, y, z]: Point): Round => [(Math.atan2(x, z - 0.5) * 180) / Math.PI, y, Math.hypot(x, z - 0.5)];

const [FRONT, LOW, WIDE, TALL, CELLS] = [10, 90, 125, 48, 12];

const placeAt = ([degrees, y, reach]: Round): Point => {
  const angle = (degrees * Math.PI) / 180;
  return [Math.sin(angle) * reach, y, 0.5 + Math.cos(angle) * reach];
};

let wallTable: number[][][] | undefined;

/** The distance at which the outermost muscle lies under the skin. */
function wall(angle: number, y: number): number {
  wallTable ??= madeWall();
  return curveAt(
    wallTable.map((column) => curveAt(column, (y - LOW) / TALL)),
    (angle - FRONT) / WIDE,
  )[0];
}

function madeWall(): number[][][] {
  const skin = skinForm();
  const cells = Array.from({ length: CELLS + 1 }, (_, i) => i / CELLS);
  return cells.map((across) =>
    cells.map((up) => {
      let reach = 9;
      for (let i = 0; i < 8; i++)
        reach -= 0.9 * (skin.at(...placeAt([FRONT + WIDE * across, LOW + TALL * up, reach])) + 0.55);
      return [reach];
    }),
  );
}

/** A place on the cage's outside: ribs count from 0, and broken numbers lie between two of them. */
export function onRibs(rib: number, share: number): Point {
  const near = [0, 1, 2, 3].map((i) => clamp(Math.floor(rib) - 1 + i, 0, 11));
  const line = near.map((i) => curveAt(ribCurve(i), share).slice(0, 3));
  const at = curveAt(line, (1 + rib - Math.floor(rib)) / 3) as unknown as Point;
  const [angle, y, reach] = round(add(at, scale(unit([at[0], 0, (at[2] + 0.5) * 0.9]), 0.62)));
  return placeAt([angle, y, Math.min(reach, wall(angle, y) - 0.12)]);
}

/** 0 in the middle of a slip, 1 between two of them. */
export const besideSlip = (place: number): number => Math.abs(place - Math.round(place)) * 2;

/** The shoulder blade's medial border; five slips meet at its lower angle. */
const BORDER: readonly Point[] = [
  [7.6, 149.0, -7.8],
  [7.4, 145.6, -9.7],
  [7.8, 140.4, -10.6],
  [9.4, 134.8, -10.2],
];

export function serratus(): Mesh {
  const last = SLIPS.length - 1;
  const at = (u: number, v: number): Point => {
    const reach = curveAt(SLIPS, v)[0] - NOTCH * besideSlip(v * last);
    const onCage = onRibs(Math.max(v * last - 0.2, 0), 0.42 + (reach - 0.42) * u);
    return mix(curveAt(BORDER, 1 - (1 - v) ** 2) as unknown as Point, onCage, smoothstep(0, 0.45, u));
  };
  const half = (u: number, v: number): number =>
    (0.24 - 0.12 * besideSlip(v * last) * smoothstep(0.3, 0.8, u)) * (0.4 + 0.6 * smoothstep(0, 0.15, 1 - u));
  return fleshSheet(at, half, 10, last * 6, (u, v) => [v * 7, Math.min(u * 12, 0.8 + (1 - u) * 18)]);
}

/** Where the external oblique's fibres end: on the sheath of the straight muscle, the groin and the iliac crest. */
const ENDS: readonly Point[] = [
  [7.2, 133.4, 11.0],
  [7.3, 128, 11.2],
  [7.0, 120.6, 11.2],
  [6.2, 113.4, 11.3],
  [5.2, 105, 11.0],
  [3.0, 92.2, 7.4],
  [7.2, 94.0, 6.6],
  [12.4, 99.2, 4.8],
  [13.7, 106.8, -2.2],
];

/** Its edge on the ribs: the notches, with the slips from the fifth to the last rib between them. */
const slips = (): Point[] => [
  ...[4, 5, 6, 7, 8].flatMap((rib) => [
    onRibs(rib - 0.2, SLIPS[rib][0] + 0.002),
    onRibs(rib + 0.3, (SLIPS[rib][0] + (SLIPS[rib + 1] ?? [0.65])[0]) / 2 - NOTCH + 0.002),
  ]),
  onRibs(9, 0.66),
  onRibs(9.3, 0.57),
  [13.2, 121.8, -1.8],
  onRibs(10, 0.64),
  [12.4, 119.4, -3.5],
  onRibs(11, 0.9),
];

export function externalOblique(): Mesh {
  const edge = slips().map(round);
  const ends = ENDS.map((end) => round(onSurface(outline().body, end, end[1] > 118 ? -0.7 : -1.15)));
  const at = (u: number, v: number): Point => {
    const place = v * (edge.length - 1);
    const notch = Math.min(Math.floor(place), edge.length - 2);
    const from = mix(edge[notch], edge[notch + 1], place - notch);
    const to = curveAt(ends, v);
    const [angle, y] = mix(from, to as unknown as Point, u);
    const reach =
      wall(angle, y) -
      // Behind, the latissimus dorsi covers it.
      smoothstep(92, 120, angle) * u * (1 - u) * 4 -
      (wall(from[0], from[1]) - from[2]) * (1 - smoothstep(0, 0.35, u)) -
      (wall(to[0], to[1]) - to[2]) * smoothstep(0.4, 1, u);
    return placeAt([angle, y, reach]);
  };
  const half = (u: number, v: number): number => {
    const beside = besideSlip((v * (edge.length - 1) - 1) / 2);
    return 0.1 + (0.14 - 0.1 * beside * (1 - smoothstep(0.1, 0.4, u))) * smoothstep(0, 0.08, u);
  };
  // The flesh ends beside the straight muscle, and above a line from the hip bone's front spine to the navel.
  const flesh = (u: number, v: number): number => {
    const [x, y] = at(u, v);
    return 3.5 - Math.hypot(clamp(11.2 - x, 0, 9), clamp(105 - y, 0, 9));
  };
  return fleshSheet(at, half, 14, (edge.length - 1) * 3, (u, v) => [v * 7, flesh(u, v)]);
}
