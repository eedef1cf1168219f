/** The muscles that close the belly in front and at the sides. */
import { onSurface } from "../../shapes/field.ts";
import { smoothNormals } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { strap, tube } from "../../shapes/sweep.ts";
import { curveAt, smoothstep } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { externalOblique } from "./flank.ts";
import { fleshSheet, outline } from "./muscle-rows.ts";
import { pair, part } from "../parts.ts";
import type { Part } from "../parts.ts";

/** From the pubic tubercle to the front spine of the hip bone. */
const GROIN: readonly [Point, Point] = [
  [2.5, 90.5, 4.5],
  [12.6, 99.2, 5.0],
];

/** How far the outline lies before the groin: in the midline, at the tubercle, half way and at the hip. */
const BEFORE_GROIN = [[3.9], [3.6], [3.0], [1.8], [0.1]];

/** The wall follows the body's outline; towards the groin it sinks to the bone. */
function toGroin(mesh: Mesh): Mesh {
  const positions = mesh.positions.slice();
  for (let i = 0; i < positions.length; i += 3) {
    const side = Math.min(Math.abs(positions[i]) / GROIN[1][0], 1);
    const above = positions[i + 1] - GROIN[0][1] - Math.max(0, side - 0.2) * 10.9;
    positions[i + 2] -= curveAt(BEFORE_GROIN, side)[0] * (1 - smoothstep(0, 9, above));
  }
  return { ...mesh, positions, normals: smoothNormals(positions, mesh.indices) };
}

const under = (depth: number, [x, y, z]: Point): Point => onSurface(outline().body, [x, y, z], -depth);

/** Where bands of tendon cross the straight muscle. */
const BANDS = [126.8, 120.2, 113.4];

/** Height, distance from the midline, half width and half thickness of the straight muscle. */
const RECTUS: readonly (readonly [number, number, number, number])[] = [
  [134.6, 4.4, 3.1, 0.3],
  [130.4, 4.2, 3.3, 0.6],
  [126.8, 4.1, 3.2, 0.5],
  [123.4, 4.05, 3.3, 0.66],
  [120.2, 3.95, 3.15, 0.5],
  [116.8, 3.85, 3.15, 0.66],
  [113.4, 3.75, 3.0, 0.5],
  [108, 3.35, 2.75, 0.66],
  [102, 2.8, 2.35, 0.66],
  [96, 2.15, 1.8, 0.5],
  [91, 1.65, 1.4, 0.25],
];

/** Its upper end has three slips, on the fifth to the seventh costal cartilage, the outer one highest. */
const slipTop = (across: number): number => {
  const beside = Math.abs((((across + 1) * 1.5 + 1e-6) % 1) - 0.5) * 2;
  return 1.2 * across + 0.4 - 1.1 * beside ** 3;
};

function rectus(): Mesh {
  const grid = RECTUS.map(([y, x, half]) =>
    // Its upper end lies on the costal cartilages.
    [-1, -0.5, 0, 0.5, 1].map((side) => under(y > 118 ? 0.85 : 1.25, [x + side * half, y, 11])),
  );
  const at = (u: number, v: number): Point => {
    const [x, y, z] = curveAt(
      grid.map((row) => curveAt(row, u)),
      v,
    );
    return [x, y + slipTop(2 * u - 1) * (1 - smoothstep(0, 0.12, v)), z];
  };
  const half = (u: number, v: number): number =>
    curveAt(
      RECTUS.map((row) => [row[3]]),
      v,
    )[0] *
    Math.max(0.15, 1 - (2 * u - 1) ** 4) ** 0.6;
  const inside = (u: number, v: number): number => {
    const y = at(u, v)[1];
    return Math.min(v * 40 - 0.2, y - 93.5, ...BANDS.map((band) => Math.abs(y - band) * 2 - 0.7));
  };
  return toGroin(fleshSheet(at, half, 12, 40, (u, v) => [u * 1.4, inside(u, v)]));
}

const lineaAlba = (): Mesh =>
  toGroin(
    strap(
      [131, 126, 120, 114, 108, 102, 96, 91].map((y, i) => [
        ...under(y > 118 ? 1 : 1.4, [0, y, 11]),
        [0.95, 1.0, 0.98, 0.95, 0.9, 0.8, 0.7, 0.5][i],
        0.22,
      ]),
      [0, 0, 1],
    ),
  );

/** Heights of the wall's lower and upper edge, from the midline to its end beside the loin. */
const LOWER = [[91], [92.6], [96.2], [99.4], [104], [106.6], [106.4], [105]];
const UPPER = [[130.5], [128.5], [124.5], [120.8], [121.4], [124.4], [123.6], [124.6]];

/** A layer of the wall at a depth below the outline; `slant` is how its fibres rise towards the midline. */
function layer(depth: number, slant: number): Mesh {
  const [columns, levels] = [15, 8];
  const grid = Array.from({ length: columns }, (_, column) => {
    const share = column / (columns - 1);
    const angle = share * 2.625;
    const [[low], [high]] = [curveAt(LOWER, share), curveAt(UPPER, share)];
    return Array.from({ length: levels }, (_, level): Point => {
      const y = low + ((high - low) * level) / (levels - 1);
      // In front lies the straight muscle. Behind, the layers lie close together, under the last rib and latissimus dorsi.
      const rise = level / (levels - 1);
      const behind = 2 + 0.75 * rise + 0.4 * (depth - 1.35) + 0.7 * (1 - rise) * smoothstep(2.1, 2.45, angle);
      const deeper = 0.5 * (1 - smoothstep(0.15, 0.5, angle)) + (behind - depth) * smoothstep(1.6, 2.1, angle);
      // Between the flank and the loin the upper edge ends on the ribs, inside the external oblique.
      const onRibs = 1.9 * smoothstep(0.4, 0.95, rise) * smoothstep(1.35, 1.75, angle) * smoothstep(2.4, 2, angle);
      return under(depth + deeper + onRibs, [13.4 * Math.sin(angle), y, 0.5 + 11 * Math.cos(angle)]);
    });
  });
  const at = (u: number, v: number): Point =>
    curveAt(
      grid.map((column) => curveAt(column, v)),
      u,
    ) as unknown as Point;
  // Near the midline both layers are tendon.
  return toGroin(fleshSheet(at, 0.17, 16, 9, (u, v) => [v * 6 + u * slant, at(u, v)[0] - 7]));
}

const inguinalLigament = (): Mesh =>
  tube(
    [
      [...GROIN[0], 0.26],
      [6.9, 94.1, 4.9, 0.24],
      [...GROIN[1], 0.26],
    ],
    { sides: 8, step: 1 },
  );

export const bellyWall = (): Part[] => [
  ...pair("external-oblique", "External oblique", "Musculus obliquus externus abdominis", "m", "muscle", () =>
    toGroin(externalOblique()),
  ),
  ...pair("internal-oblique", "Internal oblique", "Musculus obliquus internus abdominis", "m", "muscle", () =>
    layer(1.35, 4),
  ),
  ...pair("transversus-abdominis", "Transversus abdominis", "Musculus transversus abdominis", "m", "muscle", () =>
    layer(1.85, 0),
  ),
  ...pair("rectus-abdominis", "Rectus abdominis", "Musculus rectus abdominis", "m", "muscle", rectus),
];

export const bellyTendons = (): Part[] => [
  part("linea-alba", "Linea alba", "Linea alba", "tendon", lineaAlba),
  ...pair("inguinal-ligament", "Inguinal ligament", "Ligamentum inguinale", "n", "tendon", inguinalLigament),
];
