/**
 * The room within the ribs, and the midriff that parts it. The organs of chest and belly take their outer faces from
 * these two, so that they fit into the cage and to each other.
 */
import { carve, type Distance, rods, type Shape, within } from "../../shapes/field.ts";
import { clamp, curve, curveAt } from "../../shapes/vectors.ts";
import { archOf } from "../bones/ribcage.ts";

/** A table of distances over two axes, with what turns a difference from them into the way to the surface. */
interface Chart {
  from: readonly [number, number];
  step: readonly [number, number];
  rows: readonly Float64Array[];
  flatness: readonly Float64Array[];
}

/** `lengths` says how long a step along either axis is at a given distance. */
function chart(
  from: Chart["from"],
  step: Chart["step"],
  rows: readonly Float64Array[],
  lengths: (distance: number) => readonly [number, number],
): Chart {
  const flatness = rows.map((row, i) =>
    row.map((value, k) => {
      const [long, wide] = lengths(value);
      const [above, below] = [rows[i - 1] ?? row, rows[i + 1] ?? row];
      const rise = (below[k] - above[k]) / (2 * long);
      const turn = ((row[k + 1] ?? value) - (row[k - 1] ?? value)) / (2 * wide);
      return 1 / Math.sqrt(1 + rise * rise + turn * turn);
    }),
  );
  return { from, step, rows, flatness };
}

/** How far `value` lies beyond the charted surface. */
function beyond({ from, step, rows, flatness }: Chart, u: number, v: number, value: number): number {
  const a = clamp((u - from[0]) / step[0], 0, rows.length - 1.001);
  const b = clamp((v - from[1]) / step[1], 0, rows[0].length - 1.001);
  const [i, k] = [Math.floor(a), Math.floor(b)];
  const [s, t] = [a - i, b - k];
  const at = (table: readonly Float64Array[]): number =>
    (table[i][k] * (1 - t) + table[i][k + 1] * t) * (1 - s) + (table[i + 1][k] * (1 - t) + table[i + 1][k + 1] * t) * s;
  return (value - at(rows)) * at(flatness);
}

/** Each value with its neighbours, which takes the edges off. */
const smoothed = (rows: readonly Float64Array[]): Float64Array[] =>
  rows.map((row, i) =>
    row.map((value, k) => {
      const [above, below] = [rows[i - 1] ?? row, rows[i + 1] ?? row];
      return (above[k] + below[k] + 4 * value + (row[k - 1] ?? value) + (row[k + 1] ?? value)) / 8;
    }),
  );

/** The upright axis from which the ribs' inner faces are measured stands this far in front of the middle. */
const AXIS = 1.5;
const TURN = Math.PI / 36;
/** Half a rib's thickness. */
const RIB = 0.42;

/** How far the ribs' inner faces lie from the axis, by height and by the angle from the front. */
function wallChart(): Chart {
  const arches = Array.from({ length: 12 }, (_, i) =>
    curve(archOf(i), 90).map(([x, y, z]) => ({
      angle: Math.atan2(x, z - AXIS) / TURN,
      y,
      away: Math.hypot(x, z - AXIS) - RIB,
    })),
  );
  const columns = Array.from({ length: 37 }, (_, angle) =>
    arches
      .flatMap((arch) => {
        const near = arch.reduce((best, at) => (Math.abs(at.angle - angle) < Math.abs(best.angle - angle) ? at : best));
        // The sternum and the spine carry the wall on beyond the arches' ends.
        const reaches = Math.abs(near.angle - angle) < 1;
        return reaches || (angle < 4 && near.angle < 5) || (angle > 32 && near.angle > 30) ? [near] : [];
      })
      .sort((a, b) => a.y - b.y),
  );
  const rows = Array.from({ length: 90 }, (_, row) =>
    Float64Array.from(columns, (crossings) => {
      const y = 110 + row / 2;
      const next = crossings.findIndex((crossing) => crossing.y > y);
      if (next === 0) return crossings[0].away;
      const [below, above] = next < 0 ? [crossings.at(-1)!, crossings.at(-1)!] : [crossings[next - 1], crossings[next]];
      return below.away + ((above.away - below.away) * (y - below.y)) / (above.y - below.y || 1);
    }),
  );
  return chart([110, 0], [0.5, 1], smoothed(smoothed(smoothed(rows))), (away) => [0.5, away * TURN]);
}

let wall: Chart | undefined;

/** What the ribs enclose, open below. */
export function chestRoom(): Shape {
  const ribs = (wall ??= wallChart());
  return {
    at: (x, y, z) => beyond(ribs, y, Math.atan2(Math.abs(x), z - AXIS) / TURN, Math.sqrt(x * x + (z - AXIS) ** 2)),
    low: [-15, 110, -12],
    high: [15, 154, 13],
  };
}

/** Heights of the midriff every 3.5 cm from the right to the left side, row by row from the back to the front. */
const MIDRIFF = [
  [112, 116, 119, 117, 113, 116, 118, 115, 112],
  [111, 119, 128.6, 126.5, 122, 125, 127.2, 118.5, 110],
  [114, 127.4, 131.6, 130, 127.4, 128, 130, 126.2, 113],
  [120, 130.4, 133, 130.8, 128.8, 129, 131.2, 129.2, 119],
  [120, 129.8, 132.6, 130.6, 128.7, 128.3, 128.8, 128, 119],
  [118, 127, 130.2, 130.6, 130.2, 129.2, 128.8, 126, 117],
  [116, 123, 127.6, 131, 132.4, 130.8, 127.2, 122.6, 115.5],
];

let heights: Chart | undefined;
function midriffChart(): Chart {
  const rows = Array.from({ length: 47 }, (_, i) => {
    const row = curveAt(MIDRIFF, i / 46);
    return Float64Array.from(
      { length: 57 },
      (_, k) =>
        curveAt(
          row.map((y) => [y]),
          k / 56,
        )[0],
    );
  });
  return chart([-10, -14], [21 / 46, 0.5], rows, () => [21 / 46, 0.5]);
}

/** Below 0 under the midriff. */
const underMidriff: Distance = (x, y, z) => beyond((heights ??= midriffChart()), z, x, y);

/** The room under the midriff, which hangs on the inner faces of the ribs. */
export const domes = (): Shape => ({ ...within(chestRoom(), underMidriff, 2), high: [15, 135, 13] });

/** What runs down behind the midriff: the spine with the aorta. */
const column = (): Shape =>
  rods([
    [1.0, 133.2, -4.4, 2.7],
    [0.7, 127.9, -3.7, 2.8],
    [0.4, 124.4, -3.0, 2.6],
    [0.1, 120.6, -2.8, 2.3],
    [0, 115.1, -2.4, 2.3],
    [0, 109, -2.4, 2.4],
  ]);

/** The room for the organs under the midriff. The heart lies on it, the spine and the aorta behind. */
export const bellyRoom = (): Shape => carve(domes(), 1, column());
