/** Muscles that move the skin of the face. */
import { onSurface, placed } from "../shapes/field.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { membrane, sheet } from "../shapes/sweep.ts";
import { add, mix, type Point, scale, smoothstep } from "../shapes/vectors.ts";
import { outline, rows } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { pair, part } from "./parts.ts";
import type { Part } from "./parts.ts";
import { braincase, HEAD } from "./skull-form.ts";

/**
 * Less than the 1.44 of the ball that raises the lids in the head's form.
 */
const LID_RADIUS = 1.38;

/**
 * Id, name, Latin name and options, then one or more lines of points in the body's coordinates,
 * not the head's. A muscle given by a single line states its width in `wide`; one with several
 * lines is spread between them.
 */
const FACE: readonly Row[] = [
  [
    "frontalis",
    "Frontalis",
    "Venter frontalis musculi occipitofrontalis",
    { thick: 0.3, tendons: [0.16, 0.04], hug: 0.26, tendon: 0.6, sides: 26 },
    [
      [0.6, 178.6, 7.2],
      [0.7, 175.4, 9.2],
      [0.8, 172.6, 9.9],
    ],
    [
      [3.0, 178.4, 6.6],
      [3.2, 175.6, 8.4],
      [3.0, 173.0, 9.2],
    ],
    [
      [5.0, 176.8, 5.0],
      [5.2, 174.8, 6.8],
      [5.0, 172.8, 7.6],
    ],
  ],
  [
    "zygomaticus-major",
    "Zygomaticus major",
    "Musculus zygomaticus major",
    { thick: 0.3, wide: 0.42, hug: 0.6, tendon: 0.5, tendons: [0.05, 0.05] },
    [
      [5.4, 167.6, 6.6],
      [4.2, 165.6, 7.6],
      [2.7, 164.0, 8.4],
    ],
  ],
  [
    "levator-labii",
    "Levator labii superioris",
    "Musculus levator labii superioris",
    { thick: 0.3, wide: 0.42, hug: 0.7, tendon: 0.6, tendons: [0.05, 0.05] },
    [
      [2.3, 168.4, 8.8],
      [1.9, 166.4, 9.4],
      [1.3, 164.6, 9.8],
    ],
  ],
  [
    "nasalis",
    "Nasalis",
    "Musculus nasalis",
    { thick: 0.2, hug: 0.2, tendon: 0.7, tendons: [0.12, 0.05] },
    [
      [0.2, 170.2, 10.8],
      [1.0, 169.4, 10.2],
      [1.7, 167.8, 9.6],
    ],
    [
      [0.2, 168.8, 11.6],
      [1.0, 168.2, 11.0],
      [1.6, 167.0, 10.2],
    ],
  ],
  [
    "occipitalis",
    "Occipitalis",
    "Venter occipitalis musculi occipitofrontalis",
    { thick: 0.3, tendons: [0.04, 0.14], hug: 0.3, tendon: 0.6, rows: 10, sides: 16 },
    [
      [1.2, 168.8, -8.6],
      [1.3, 170.8, -9],
      [1.4, 172.9, -9.3],
    ],
    [
      [5, 168.8, -6.6],
      [5.2, 170.8, -7],
      [5, 172.9, -7.3],
    ],
  ],
  [
    "depressor-labii",
    "Depressor labii inferioris",
    "Musculus depressor labii inferioris",
    { thick: 0.2, wide: 0.55, hug: 0.2, tendon: 0.7, tendons: [0.05, 0.05], rows: 14, sides: 12 },
    [
      [2.3, 160.6, 8.2],
      [1.8, 161.6, 9.2],
      [1.2, 162.6, 9.8],
    ],
  ],
  [
    "mentalis",
    "Mentalis",
    "Musculus mentalis",
    { thick: 0.25, wide: 0.4, hug: 0.22, tendon: 0.7, tendons: [0.05, 0.05], rows: 12, sides: 12 },
    [
      [0.45, 162.4, 9.6],
      [0.5, 161.4, 9.6],
      [0.55, 160.3, 9.6],
    ],
  ],
  [
    "depressor-anguli-oris",
    "Depressor anguli oris",
    "Musculus depressor anguli oris",
    { thick: 0.3, wide: 0.6, hug: 0.28, tendon: 0.7, tendons: [0.05, 0.05] },
    [
      [2.9, 160.4, 7.6],
      [2.8, 162, 8.0],
      [2.5, 163.6, 8.5],
    ],
  ],
];

/**
 * A muscle that rings the eye or the mouth under the skin of the face, from the opening's half
 * width and height out to the muscle's own.
 */
function ring(center: Point, opening: readonly [number, number], full: readonly [number, number], eye?: Point): Mesh {
  // Fetched once here, because `at` runs for every point of the membrane.
  const head = outline().head;
  const at = (share: number, angle: number): Point => {
    // `share` is 0 at the opening and 1 at the outer edge. Halfway round the mouth, the half width
    // is 2.6 and the half height 0.96.
    const [wide, high] = [0, 1].map((k) => opening[k] + (full[k] - opening[k]) * share);
    const x = center[0] + Math.cos(angle) * wide;
    // The starting point falls back with the square of the distance from 0.6 of the centre's x,
    // which follows the curve of the face. The mouth is centred on 0 and stays even; the eye's
    // outer corner drops by 1.6, its inner one by 0.2.
    const place: Point = [x, center[1] + Math.sin(angle) * high, center[2] - 0.1 * (x - center[0] * 0.6) ** 2];
    const underSkin = onSurface(head, place, -0.26);
    if (!eye) return underSkin;
    // The inner fibres are the eyelids: they lie on the eyeball.
    const [dx, dy] = [place[0] - eye[0], place[1] - eye[1]];
    // The front of a ball around the eye. The floor of 0.3 keeps the root real: from about 1.27
    // off the eye's middle the sheet runs flat, 0.55 in front of it.
    const lid: Point = [place[0], place[1], eye[2] + Math.sqrt(Math.max(0.3, LID_RADIUS ** 2 - dx * dx - dy * dy))];
    // Up to a quarter of the width the fibres lie wholly on the ball, and from three quarters on
    // wholly under the skin. Between these they pass over smoothly, without a step.
    return mix(lid, underSkin, smoothstep(0.25, 0.75, share));
  };
  const mesh = membrane(at, eye ? 0.07 : 0.13, 12, 44, true);
  // The fibres run round the opening and are red all the way.
  const uvs = mesh.uvs.map((_, i) =>
    i % 2 ? 0.5 + 0.25 * Math.cos((mesh.uvs[i - 1] / 4) * 2 * Math.PI) : mesh.uvs[i + 1] * 1.3,
  );
  // The list holds u and v in turn. The new v swings between 0.25 and 0.75 and repeats every 4
  // units of the old u; the new u is the old v times 1.3. Both read the old list, so the order of
  // the steps does not matter.
  return { ...mesh, uvs };
}

/** The sheet of tendon over the crown, between the muscles of the forehead and of the back of the head. */
function galea(): Mesh {
  const skull = placed(braincase(), HEAD);
  const over = (u: number, v: number): Point => {
    // In radians. `turn` goes from 42 degrees above the front over the crown to straight back, and
    // `lean` reaches about 54 degrees to either side.
    const [turn, lean] = [0.74 + v * 2.4, (u - 0.5) * 1.9];
    const way = [Math.sin(lean), Math.cos(lean) * Math.sin(turn), Math.cos(lean) * Math.cos(turn)];
    // `way` has length 1, so the starting points lie on a ball of radius 8 around the braincase
    // before they are brought to 0.74 above the bone.
    return onSurface(skull, add([0, 172.9, 0.4], scale(way as unknown as Point, 8)), 0.74);
  };
  return sheet(over, 0.05, 16, 12);
}

/**
 * The mouth's ring crosses the midline and is a single part; the eye's is a pair. Its last
 * argument, the eyeball's middle, is what makes `ring` lay the inner fibres on the lids. It
 * differs from the middle of the opening.
 */
export const faceMuscles = (): Part[] => [
  part("epicranial-aponeurosis", "Epicranial aponeurosis", "Galea aponeurotica", "tendon", galea),
  ...rows(FACE, "head"),
  part("orbicularis-oris", "Orbicularis oris", "Musculus orbicularis oris", "muscle", () =>
    ring([0, 163.8, 10.4], [2.1, 0.22], [3.1, 1.7]),
  ),
  ...pair("orbicularis-oculi", "Orbicularis oculi", "Musculus orbicularis oculi", "m", "muscle", () =>
    ring([3.25, 170.36, 9.6], [1.15, 0.4], [2.7, 2.3], [3.2, 170.45, 7.7]),
  ),
];
