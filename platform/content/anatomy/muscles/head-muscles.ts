/** Muscles that move the skin of the face. */
import { bothSides, carve, onSurface, placed } from "../../shapes/field.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { membrane, sheet } from "../../shapes/sweep.ts";
import { add, mix, patchAt, type Point, scale, smoothstep } from "../../shapes/vectors.ts";
import { noseCartilage } from "../head-form.ts";
import { fleshSheet, outline, rows } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { pair, part } from "../parts.ts";
import type { Part } from "../parts.ts";
import { HEAD, orbit, outerSkull } from "../bones/skull-form.ts";

const LID_RADIUS = 1.38;

const FACE: readonly Row[] = [
  [
    "zygomaticus-major",
    "Zygomaticus major",
    "Musculus zygomaticus major",
    { thick: 0.3, wide: 0.42, hug: [0.5, 0.45], tendon: 0.5, tendons: [0.05, 0.05] },
    [
      [5.2, 167.9, 6.9],
      [4.2, 165.6, 7.6],
      [2.7, 164.0, 8.4],
    ],
  ],
  [
    "levator-labii",
    "Levator labii superioris",
    "Musculus levator labii superioris",
    { thick: 0.24, hug: [0.42, 0.4], tendon: 0.6, tendons: [0.05, 0.05], rows: 14, sides: 16 },
    [
      [1.7, 168.9, 8.9],
      [1.5, 166.8, 9.6],
      [1.05, 164.8, 9.9],
    ],
    [
      [3.3, 168.2, 8.4],
      [2.7, 166.4, 8.9],
      [1.9, 164.8, 9.5],
    ],
  ],
  [
    "depressor-labii",
    "Depressor labii inferioris",
    "Musculus depressor labii inferioris",
    { thick: 0.2, hug: 0.24, tendon: 0.6, tendons: [0.05, 0.05], rows: 12, sides: 16 },
    [
      [1.2, 160.3, 9.4],
      [0.85, 161.4, 9.7],
      [0.35, 162.6, 10],
    ],
    [
      [2.9, 160.6, 8.0],
      [2.2, 161.6, 8.9],
      [1.5, 162.6, 9.6],
    ],
  ],
  [
    "mentalis",
    "Mentalis",
    "Musculus mentalis",
    { thick: 0.24, hug: 0.34, tendon: 0.6, tendons: [0.05, 0.05], rows: 12, sides: 14 },
    [
      [0.25, 162.2, 9.6],
      [0.2, 161.2, 9.7],
      [0.12, 160.0, 9.6],
    ],
    [
      [0.6, 162.2, 9.5],
      [0.85, 161.2, 9.6],
      [1.1, 160.0, 9.3],
    ],
  ],
  [
    "depressor-anguli-oris",
    "Depressor anguli oris",
    "Musculus depressor anguli oris",
    { thick: 0.24, hug: 0.2, tendon: 0.6, tendons: [0.05, 0.05], rows: 14, sides: 16 },
    [
      [2.5, 160.1, 8.2],
      [2.6, 161.8, 8.4],
      [2.4, 163.5, 8.6],
    ],
    [
      [4.3, 160.9, 6.6],
      [3.5, 162, 7.7],
      [2.75, 163.7, 8.4],
    ],
  ],
];

/**
 * A muscle that rings the eye or the mouth under the skin of the face, from the opening's half
 * width and height out to the muscle's own.
 */
function ring(center: Point, opening: readonly [number, number], full: readonly [number, number], eye?: Point): Mesh {
  const head = outline().head;
  const bone = placed(carve(outerSkull(), 0.3, bothSides(orbit)), HEAD);
  const at = (share: number, angle: number): Point => {
    // Beside the nose the muscle round the eye is narrow.
    const reach = eye && Math.cos(angle) < 0 ? 0.4 : 1;
    const [wide, high] = [reach, 1].map((by, k) => opening[k] + (full[k] - opening[k]) * share * by);
    const x = center[0] + Math.cos(angle) * wide;
    const place: Point = [x, center[1] + Math.sin(angle) * high, center[2] - 0.1 * (x - center[0] * 0.6) ** 2];
    const underSkin = onSurface(head, place, -0.26);
    if (!eye) return underSkin;
    // The inner fibres are the eyelids: they lie on the eyeball.
    const [dx, dy] = [place[0] - eye[0], place[1] - eye[1]];
    const lid: Point = [place[0], place[1], eye[2] + Math.sqrt(Math.max(0.3, LID_RADIUS ** 2 - dx * dx - dy * dy))];
    const drawn = mix(lid, underSkin, smoothstep(0.25, 0.75, share));
    return bone.at(...drawn) < 0.12 ? onSurface(bone, drawn, 0.12) : drawn;
  };
  const mesh = membrane(at, eye ? 0.07 : 0.13, 12, 44, true);
  // The fibres run round the opening and are red all the way.
  const uvs = mesh.uvs.map((_, i) =>
    i % 2 ? 0.5 + 0.25 * Math.cos((mesh.uvs[i - 1] / 4) * 2 * Math.PI) : mesh.uvs[i + 1] * 1.3,
  );
  return { ...mesh, uvs };
}

/** Thins out towards the edges of a sheet. */
export const softly = (u: number, v: number): number =>
  [u, v].reduce((left, share) => left * smoothstep(0, 0.2, Math.min(share, 1 - share)), 1);

/** Lies on the bone and ends softly; `ends` is how much of the origin and of the insertion is tendon. */
function scalpMuscle(fibres: readonly (readonly Point[])[], ends: readonly [number, number]): Mesh {
  const skull = placed(outerSkull(), HEAD);
  const half = (u: number, v: number): number => 0.02 + 0.11 * softly(u, v);
  const at = (u: number, v: number): Point => onSurface(skull, patchAt(fibres, u, v), 0.09 + half(u, v));
  return fleshSheet(at, half, 16, 12, (u, v) => [u, Math.min(v * 6 - ends[0], (1 - v) * 6 - ends[1])]);
}

/** From the skin of the brow to the tendon over the crown; the two sides part towards the top. */
const frontalis = (): Mesh =>
  scalpMuscle(
    [
      [
        [0.3, 171.4, 9.8],
        [0.5, 174.6, 9.5],
        [1.5, 178.4, 7.2],
      ],
      [
        [2.6, 171.7, 9.4],
        [2.9, 175.8, 8.6],
        [3.1, 179.4, 6.2],
      ],
      [
        [5.6, 171.9, 7.0],
        [5.6, 174.4, 6.6],
        [4.9, 177.6, 5.2],
      ],
    ],
    [-1, 0.7],
  );

/** From the ridge across the back of the head up to the same tendon. */
const occipitalis = (): Mesh =>
  scalpMuscle(
    [
      [
        [1.5, 168.4, -8.4],
        [1.5, 170.4, -9],
        [1.9, 173.0, -9.3],
      ],
      [
        [4.0, 168.2, -7.2],
        [3.9, 170.8, -8],
        [3.6, 174.0, -8.5],
      ],
      [
        [6.2, 168.3, -4.8],
        [5.9, 170.4, -6],
        [5.2, 172.8, -7.2],
      ],
    ],
    [0.2, 0.8],
  );

/** From the bone beside the nostril over the cartilage to the ridge of the nose, where both sides meet in a tendon. */
function nasalis(): Mesh {
  const [cartilage, skull] = [noseCartilage(), placed(outerSkull(), HEAD)];
  const fibres: Point[][] = [
    [
      [0.05, 169.5, 11.6],
      [0.85, 169.0, 11.1],
      [1.6, 167.9, 10.5],
      [1.95, 166.3, 9.6],
    ],
    [
      [0.05, 168.4, 12.3],
      [0.95, 168.2, 11.4],
      [1.7, 167.3, 10.6],
      [1.65, 165.9, 9.8],
    ],
  ];
  const half = (u: number, v: number): number => 0.015 + 0.05 * softly(u, v);
  const at = (u: number, v: number): Point => {
    const drawn = patchAt(fibres, u, v);
    return mix(onSurface(cartilage, drawn, 0.22), onSurface(skull, drawn, 0.06), smoothstep(0.4, 0.95, v));
  };
  return fleshSheet(at, half, 8, 14, (u, v) => [u, Math.min(v * 4 - 0.8, (1 - v) * 4 - 0.3)]);
}

/** The sheet of tendon over the crown, between the muscles of the forehead and of the back of the head. */
function galea(): Mesh {
  const skull = placed(outerSkull(), HEAD);
  const over = (u: number, v: number): Point => {
    // Its ends reach in between the two muscles.
    const middle = (4 * u * (1 - u)) ** 3;
    const turn = 0.62 - 0.22 * middle + v * (2.48 + 0.67 * middle);
    const lean = (u - 0.5) * (1.5 + 0.6 * Math.sin(v * Math.PI));
    const way = [Math.sin(lean), Math.cos(lean) * Math.sin(turn), Math.cos(lean) * Math.cos(turn)];
    return onSurface(skull, add([0, 172.9, 0.4], scale(way as unknown as Point, 8)), 0.06);
  };
  return sheet(over, (u, v) => 0.01 + 0.04 * softly(u, v), 20, 18);
}

export const faceMuscles = (): Part[] => [
  part("epicranial-aponeurosis", "Epicranial aponeurosis", "Galea aponeurotica", "tendon", galea),
  ...pair("frontalis", "Frontalis", "Venter frontalis musculi occipitofrontalis", "m", "muscle", frontalis),
  ...pair("occipitalis", "Occipitalis", "Venter occipitalis musculi occipitofrontalis", "m", "muscle", occipitalis),
  ...rows(FACE, "head"),
  ...pair("nasalis", "Nasalis", "Musculus nasalis", "m", "muscle", nasalis),
  part("orbicularis-oris", "Orbicularis oris", "Musculus orbicularis oris", "muscle", () =>
    ring([0, 163.8, 10.4], [2.1, 0.22], [3.1, 1.7]),
  ),
  ...pair("orbicularis-oculi", "Orbicularis oculi", "Musculus orbicularis oculi", "m", "muscle", () =>
    ring([3.2, 170.4, 9.6], [1.45, 0.42], [2.7, 2.3], [3.2, 170.45, 7.7]),
  ),
];
