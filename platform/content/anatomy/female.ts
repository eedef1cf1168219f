/**
 * The female body. It has the male one's parts but for those named here, and takes its proportions from one
 * deformation of space that all of its parts go through.
 */
import {
  ball,
  blades,
  bothSides,
  carve,
  egg,
  grown,
  melt,
  placed,
  ridges,
  rods,
  type Shape,
  swollen,
  within,
} from "../shapes/field.ts";
import { joined, type Mesh, reshaped } from "../shapes/mesh.ts";
import { surface } from "../shapes/surface.ts";
import { tube } from "../shapes/sweep.ts";
import { tucked } from "../shapes/tuck.ts";
import { add, type Point, smoothstep } from "../shapes/vectors.ts";
import { type Group, isGroup, pair, part, type Part, solid } from "./parts.ts";
import { outline } from "./muscles/muscle-rows.ts";
import { mammaryGland } from "./organs/breast.ts";
import { rectum } from "./organs/gut.ts";
import { nipple, skinForm, skinSurface } from "./skin.ts";
import { braincase, HEAD } from "./bones/skull-form.ts";

const bump = (value: number, at: number, width: number): number => Math.exp(-(((value - at) / width) ** 2));

/** Arms are slimmer: each place moves towards the line through the middle of upper arm and forearm. */
function slimArm([x, y, z]: Point): Point {
  const aside = Math.abs(x) - 19.2 - (144 - y) * 0.212;
  const before = z + 4.1 - Math.max(0, 120 - y) * 0.107;
  const along = smoothstep(148, 136, y) * smoothstep(84, 96, y);
  const by = 0.16 * along * Math.exp(-(((aside ** 2 + before ** 2) / 50) ** 2));
  return [x - Math.sign(x) * aside * by, y, z - before * by];
}

/** Shorter and slighter, with narrower shoulders, waist and jaw, a wider pelvis and a flatter Adam's apple. */
function reshape(place: Point): Point {
  const [x, y, z] = slimArm(place);
  const wider = 0.15 * bump(y, 90, 17) - 0.09 * bump(y, 115, 9) - 0.1 * bump(y, 158, 7) + 0.05 * bump(y, 173, 7);
  // The arms hang beside the trunk and don't follow its outline.
  const ofTrunk = Math.exp(-((x / 23) ** 6));
  const larynx = 0.5 * bump(y, 156.4, 2.6) * bump(x, 0, 2) * smoothstep(2.5, 6, z);
  return [x * (0.88 + wider * ofTrunk), y * 0.93, z * (0.91 - 0.06 * bump(y, 115, 12)) - larynx];
}

export const inFemaleProportions = (mesh: Mesh): Mesh => reshaped(mesh, reshape);

/** Two folds from the pubic mound back to the perineum, with a cleft between them that shows the inner folds. */
function withVulva(body: Shape): Shape {
  const outer = rods([
    [1.3, 87.4, 6.9, 0.9],
    [1.15, 85, 5.7, 1.15],
    [1.05, 83.5, 3.4, 1.2],
    [0.9, 83.1, 0.6, 0.95],
    [0.5, 83.4, -1.6, 0.5],
  ]);
  const cleft = rods([
    [0, 87.2, 8.9, 0.15],
    [0, 84.9, 7.1, 0.34],
    [0, 82.7, 4.6, 0.42],
    [0, 81.9, 1.6, 0.42],
    [0, 82.6, -1.4, 0.2],
  ]);
  const inner = rods([
    [0.05, 85.3, 6.1, 0.26],
    [0.16, 83.4, 4.2, 0.24],
    [0.18, 82.7, 1.8, 0.22],
    [0.1, 83.2, -0.4, 0.2],
  ]);
  return melt(0.15, carve(melt(0.9, body, bothSides(outer)), 0.5, cleft), bothSides(inner));
}

/** Fat rounds what shows of muscles and bones on the male body: as `ridges` gives it, for the left side. */
const SOFTER = ridges([
  // Brow, cheek and jaw
  [
    [0, 172.2, 10.2, 2, -0.15],
    [3.6, 172.4, 9.6, 2, -0.2],
  ],
  [[4.7, 165.4, 7.6, 3.4, 0.35]],
  [[5.8, 163, 2.6, 3, -0.12]],
  [[1.6, 160.4, 8.6, 1.8, -0.15]],
  // Neck, chest and belly
  [[5, 153.6, 4, 5, 0.3]],
  [
    [0, 130, 13, 4, 0.1],
    [0, 120, 12.6, 4, 0.4],
    [0, 108, 12, 4, 0.1],
  ],
  [
    [7.6, 127, 12, 5, 0.1],
    [7.8, 117, 11.6, 5, 0.5],
    [6, 104, 11, 5, 0.2],
  ],
  [[12.4, 102, 7.6, 3.6, -0.3]],
  [
    [13, 99, 6, 5, 0.1],
    [8, 95, 9, 5, 0.5],
    [4, 91, 9, 4, 0.1],
  ],
  // Back
  [
    [0, 138, -12, 5, 0.4],
    [0, 122, -11, 5, 0.5],
    [0, 110, -11, 5, 0.3],
  ],
  // Hip and thigh
  [
    [16.6, 93, -5, 7, 0.5],
    [17.6, 84, -2, 9, 0.8],
    [17, 74, -1, 8, 0.3],
  ],
  [[10.4, 54, 5.2, 3.6, 0.3]],
]);

const skinOf = (): Shape => {
  const breasts = bothSides(
    melt(
      3.4,
      egg([8.6, 135.4, 11.2], [5.6, 5.3, 4.8], [0, 20, 0]),
      egg([8.4, 140.2, 9.2], [4.9, 5.5, 3.0], [-14, 12, 0]),
    ),
  );
  const sides = SOFTER.flatMap(([x, ...rest]) => (x ? [x, -x] : [x]).map((side) => [side, ...rest]));
  return melt(2.8, swollen(skinForm(), sides), breasts);
};

const skin = (): Mesh => skinSurface(withVulva(skinOf()), (x, y, z) => Math.abs(x) < 2.4 && y > 80 && y < 88 && z > -3);

/** Combed back into a knot. */
function hair(): Shape {
  const cap = grown(braincase(), 1.95);
  const strands: Shape = { ...cap, at: (x, y, z) => cap.at(x, y, z) + 0.05 * Math.sin(Math.atan2(x, y - 1) * 38) };
  const hairline = (x: number, y: number, z: number): number =>
    (Math.max(-2.5, Math.min(3.6 + z * 0.95 + 2.4 * bump(z, -1, 2), 8.4 - 0.07 * x * x)) - y) * 0.6;
  return placed(melt(1, within(strands, hairline, 1.2), ball([0, 3.6, -11.6], 3.3)), HEAD);
}

/** Bent forwards over the bladder. */
const uterus = (): Shape =>
  blades(
    [
      [0, 90.2, -3.5, 1.1, 0.95],
      [0, 92.6, -3.8, 1.2, 0.95],
      [0, 94.8, -2.5, 1.9, 1.25],
      [0, 95.9, -0.3, 2.45, 1.45],
    ],
    [1, 0, 0],
  );

const vagina = (): Shape =>
  carve(
    blades(
      [
        [0, 90.4, -3.4, 1.5, 1.15],
        [0, 87.8, -3, 1.35, 0.66],
        [0, 84.6, -1.2, 0.95, 0.56],
      ],
      [1, 0, 0],
    ),
    0.1,
    rods([
      [0, 83.8, -0.8, 0.3],
      [0, 86, -2, 0.25],
    ]),
    grown(uterus(), -0.15),
  );

function uterineTube(): Mesh {
  const mouth = [5.6, 94.9, -1.9] as const;
  const line = [
    [1.8, 95.5, 0.8, 0.26],
    [3.6, 96, 0.7, 0.22],
    [5.4, 96.2, -0.2, 0.34],
    [6.1, 95.6, -1.3, 0.42],
    [...mouth, 0.48],
  ];
  const fimbriae = Array.from({ length: 8 }, (_, i) => {
    const [c, s] = [Math.cos(i * 0.785), Math.sin(i * 0.785)];
    return tube(
      [
        [...add(mouth, [c * 0.2, 0, s * 0.2]), 0.17],
        [...add(mouth, [c * 0.65 - 0.45, -0.8, s * 0.65 - 0.1]), 0.08],
      ],
      { sides: 6 },
    );
  });
  return joined([tube(line, { sides: 12, step: 0.3 }), ...fimbriae]);
}

/** With the ligament that ties it to the uterus. */
const ovary = (): Mesh =>
  surface(
    melt(
      0.3,
      egg([4.2, 94, -1.4], [1.45, 0.85, 0.75], [0, 20, -14]),
      rods([
        [3.2, 94.3, -1, 0.17],
        [1.8, 94.9, 0, 0.17],
      ]),
    ),
    0.12,
  );

/** Further back than the male one, to leave room for the vagina. */
const femaleRectum = (): Mesh =>
  tucked(
    rectum([
      [0, 92.2, -6.9, 2],
      [0, 88.8, -6, 1.9],
      [0, 86.6, -4.4, 1.15],
    ])(),
    skinForm(),
  );

/** What stands in the place of a male part, by its id without the side. */
const IN_PLACE_OF: Readonly<Record<string, Part[] | undefined>> = {
  male_skin: [
    part("female_skin", "Skin", "Cutis", "skin-light", skin),
    ...pair("female-nipple", "Nipple", "Papilla mammaria", "f", "lip-light", () =>
      nipple(skinOf(), [10.6, 135, 18], 3.6),
    ),
    part("scalp-hair", "Hair of the head", "Capilli", "hair", solid(hair, 0.2)),
  ],
  nipple: [],
  urethra: [
    part("female-urethra", "Urethra", "Urethra feminina", "bladder", () =>
      tube([
        [0, 88.6, -0.2, 0.4],
        [0, 86.6, 0.1, 0.36],
        [0, 84.6, 0.9, 0.34],
      ]),
    ),
  ],
  rectum: [
    {
      ...part("rectum", "Rectum", "Rectum", "large-intestine", femaleRectum),
      recipe: { id: "female-rectum", make: femaleRectum },
    },
  ],
  "seminal-vesicle": [],
  "ductus-deferens": [],
  testis: [],
  epididymis: [],
  penis: [],
  prostate: [
    part("uterus", "Uterus", "Uterus", "stomach", solid(uterus, 0.16)),
    ...pair("mammary-gland", "Mammary gland", "Glandula mammaria", "f", "gland", () =>
      surface(mammaryGland(skinOf(), outline().body), 0.28, 0.06),
    ),
    ...pair("uterine-tube", "Uterine tube", "Tuba uterina", "f", "stomach", uterineTube),
    ...pair("ovary", "Ovary", "Ovarium", "n", "brainstem", ovary),
    part("vagina", "Vagina", "Vagina", "gullet", solid(vagina, 0.16)),
  ],
};

export const femaleParts = (): Part[] => Object.values(IN_PLACE_OF).flatMap((parts) => parts ?? []);

export const asFemale = (node: Group): Group => ({
  ...node,
  children: node.children.flatMap((child): (Part | Group)[] =>
    isGroup(child) ? [asFemale(child)] : (IN_PLACE_OF[child.kind] ?? [child]),
  ),
});
