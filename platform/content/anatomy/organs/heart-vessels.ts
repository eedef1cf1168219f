/** The great vessels, and the coronary vessels with the fat that they lie in. */
import {
  ball,
  carve,
  type Distance,
  grown,
  melt,
  onSurface,
  rods,
  rough,
  type Shape,
  within,
} from "../../shapes/field.ts";
import { joined, type Mesh } from "../../shapes/mesh.ts";
import { noise } from "../../shapes/noise.ts";
import { tube } from "../../shapes/sweep.ts";
import { add, curve, dot, length, type Point, scale, subtract, unit } from "../../shapes/vectors.ts";
import { AORTIC, beyond, form, inHeart, leftOfSeptum, PULMONARY } from "./heart-form.ts";
import { group, type Group, part, solid } from "../parts.ts";

type Line = readonly (readonly number[])[];
const placeOf = ([x, y, z]: readonly number[]): Point => [x, y, z];

/** A point of the ventricles' surface: how far towards the apex, and degrees round from the left over the front. */
function onWall(apex: number, degrees: number): Point {
  const [left, front] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)];
  const at = (radius: number): Point => inHeart(apex, 0.4 + left * radius, front * radius);
  let radius = 0;
  for (let step = 0; step < 30; step++) radius -= form().ventricles.at(...at(radius)) * 0.8;
  return at(Math.max(radius, 0));
}

/** The degrees at which the two ventricles meet, in front (side 1) or below (side -1). */
function grooveAt(apex: number, side: 1 | -1): number {
  let [left, right] = [0, 180 * side];
  for (let step = 0; step < 10; step++) {
    const middle = (left + right) / 2;
    if (leftOfSeptum(...onWall(apex, middle)) < 0) left = middle;
    else right = middle;
  }
  return left;
}

/** A way over the wall through [apex, degrees, radius] points, raised by `lift` and half its radius. */
const overWall = (way: Line, lift: number): number[][] =>
  curve(way, (way.length - 1) * 4).map(([apex, degrees, radius]) => [
    ...onSurface(form().ventricles, onWall(apex, degrees), lift * Math.min(1, radius / 0.16) + radius * 0.5),
    radius,
  ]);

/** Down an interventricular groove, `aside` centimetres to the left of it. The grooves meet to the right of the apex. */
const downGroove = (side: 1 | -1, radii: readonly number[], aside = 0): number[][] =>
  radii.map((radius, i) => {
    const apex = side > 0 ? 0.9 + i * 1.62 : 0.2 + i * 1.55;
    const away = length(subtract(onWall(apex, 70 * side), inHeart(apex, 0.4, 0)));
    return [
      apex,
      grooveAt(Math.min(apex, 5), side) + side * (Math.max(0, apex - 5) * 11 - (aside / away) * 57),
      radius,
    ];
  });

/** How high vessels lie in the fat of the grooves. */
const IN_FAT = 0.16;

const vessel = (...lines: Line[]): Mesh => joined(lines.map((line) => tube(line, { sides: 8, step: 0.25 })));

/** A twig that leaves a vessel at its `start`, and goes on by these steps towards the apex and round. */
const twig = ([apex, degrees]: readonly number[], radius: number, toApex: number, turn: number): number[][] =>
  overWall(
    [
      [apex, degrees, radius],
      [apex + toApex * 0.25, degrees + turn * 0.45, radius * 0.85],
      [apex + toApex * 0.62, degrees + turn * 0.75, radius * 0.65],
      [apex + toApex, degrees + turn, radius * 0.3],
    ],
    IN_FAT * 0.8,
  );

const descending = () => downGroove(1, [0.2, 0.19, 0.17, 0.15, 0.12, 0.08]);
const fork = (): number[] => [0.35, descending()[0][1] - 9, 0.21];
const circumflex = (): Line => [fork(), [0.25, 15, 0.18], [0.2, -12, 0.17], [0.3, -42, 0.14], [0.6, -66, 0.08]];
const RIGHT_GROOVE: Line = [
  [0.15, 128, 0.2],
  [0.1, 152, 0.2],
  [0.1, 180, 0.19],
  [0.1, 212, 0.18],
  [0.15, 238, 0.17],
];

function leftCoronary(): Mesh {
  const [end] = overWall([fork(), fork()], IN_FAT);
  return vessel([
    beyond(AORTIC, 0.9, 0.24),
    [2.1, 137.75, 2.6, 0.24],
    [3.4, 137.3, 2.9, 0.23],
    [...placeOf(end), 0.22],
  ]);
}

function anteriorInterventricular(): Mesh {
  const way = descending();
  const twigs = [twig(way[1], 0.13, 3.6, -46), twig(way[2], 0.11, 3.2, -42), twig(way[2], 0.08, 1.6, 34)];
  return vessel(overWall([fork(), ...way], IN_FAT), ...twigs);
}

const circumflexArtery = (): Mesh =>
  vessel(overWall(circumflex(), IN_FAT), twig(circumflex()[2], 0.14, 6, 4), twig(circumflex()[3], 0.1, 4.4, -6));

function rightCoronary(): Mesh {
  const posterior = downGroove(-1, [0.16, 0.14, 0.12, 0.1, 0.05], -0.2).map(([apex, degrees, r]) => [
    apex,
    degrees + 360,
    r,
  ]);
  const start = [beyond(AORTIC, 0.9, 0.22), [0.1, 137.1, 4.2, 0.22], [-0.1, 136.3, 5.1, 0.21]];
  const twigs = [
    twig(RIGHT_GROOVE[0], 0.1, 3, -10),
    twig(RIGHT_GROOVE[1], 0.11, 4.2, -10),
    twig(RIGHT_GROOVE[2], 0.14, 6.2, 4),
  ];
  return vessel(
    [...start, ...overWall([...RIGHT_GROOVE, ...posterior], IN_FAT).filter((_, i) => i % 2 === 0)],
    ...twigs,
  );
}

/** The great cardiac vein becomes the coronary sinus here. */
const SINUS: Line = [
  [-0.25, -25, 0.26],
  [-0.3, -52, 0.32],
  [-0.3, -80, 0.38],
  [-0.35, -100, 0.4],
];

function greatCardiacVein(): Mesh {
  const up = downGroove(1, [0.18, 0.17, 0.15, 0.12, 0.06], 0.5).toReversed();
  return vessel(overWall([...up, [0.05, 20, 0.21], [-0.2, -2, 0.23], SINUS[0]], IN_FAT * 1.5));
}

const coronarySinus = (): Mesh => vessel([...overWall(SINUS, IN_FAT * 1.5), [...inHeart(-1.5, -1, -1.6), 0.42]]);

/** It joins the coronary sinus just before the right atrium. */
function middleCardiacVein(): Mesh {
  const way = downGroove(-1, [0.19, 0.17, 0.14, 0.11, 0.06], 0.25);
  return vessel(overWall([[-0.3, way[0][1], 0.2], ...way.slice(1)], IN_FAT));
}

/** A thin layer on the ventricles, in and beside their grooves. */
export function epicardialFat(): Shape {
  const { ventricles } = form();
  const bed = (way: Line): Shape => rods(way.map(([apex, degrees, width]) => [...onWall(apex, degrees), width]));
  const widths = [0.8, 0.8, 0.7, 0.6, 0.5, 0.3];
  const coronaryGroove = [55, 25, -5, -35, -65, -95, -125, -155, -185, -210, -235].map((degrees) => [
    -0.05,
    degrees,
    0.7,
  ]);
  const beds = rough(
    melt(0.6, bed(downGroove(1, widths, 0.22)), bed(downGroove(-1, widths.slice(1))), bed(coronaryGroove)),
    0.25,
    0.6,
  );
  const layer: Distance = (x, y, z) =>
    Math.abs(ventricles.at(x, y, z) + 0.02 + 0.07 * noise(x * 2.6, y * 2.6, z * 2.6)) - 0.22;
  return within(grown(beds, 0.1), layer, 0.3);
}

export const coronaryVessels = (): Group =>
  group(
    "coronary-vessels",
    "Coronary vessels",
    "Vasa coronaria",
    part("left-coronary-artery", "Left coronary artery", "Arteria coronaria sinistra", "artery", leftCoronary),
    part(
      "anterior-interventricular-artery",
      "Anterior interventricular artery",
      "Ramus interventricularis anterior",
      "artery",
      anteriorInterventricular,
    ),
    part("circumflex-artery", "Circumflex artery", "Ramus circumflexus", "artery", circumflexArtery),
    part("right-coronary-artery", "Right coronary artery", "Arteria coronaria dextra", "artery", rightCoronary),
    part("great-cardiac-vein", "Great cardiac vein", "Vena cardiaca magna", "vein", greatCardiacVein),
    part("middle-cardiac-vein", "Middle cardiac vein", "Vena cardiaca media", "vein", middleCardiacVein),
    part("coronary-sinus", "Coronary sinus", "Sinus coronarius", "vein", coronarySinus),
  );

/** Cuts a vessel off flat at the last point of a line, with a hollow behind the cut. */
function cutOff(shape: Shape, line: Line): Shape {
  const [before, end] = curve(line, 40).slice(-2);
  const [center, radius] = [placeOf(end), end[3]];
  const way = unit(subtract(center, placeOf(before)));
  const reach = ball(center, radius * 1.45);
  const stump: Shape = {
    ...reach,
    at: (x, y, z) => Math.max(reach.at(x, y, z), dot(subtract(center, [x, y, z]), way)),
  };
  const hollow = rods([0, -1].map((by) => [...add(center, scale(way, by * radius)), radius - 0.27]));
  return carve(shape, 0.12, stump, hollow);
}

/** The branches of the arch, from where they leave it to the root of the neck. */
const BRACHIOCEPHALIC: Line = [
  [-0.3, 143.4, 3.5, 0.78],
  [-1.2, 146.2, 3, 0.64],
  [-2.3, 148.4, 1.7, 0.66],
];
const LEFT_CAROTID: Line = [
  [1.2, 144.5, 2.3, 0.54],
  [1.5, 146.5, 2.3, 0.43],
  [2, 148.5, 2.1, 0.42],
];
const LEFT_SUBCLAVIAN: Line = [
  [2.3, 144.4, 0.3, 0.6],
  [2.7, 146.4, 0.5, 0.5],
  [2.9, 148.5, 1, 0.48],
];

function aorta(): Shape {
  const line = [
    beyond(AORTIC, 0.3, 1.36),
    beyond(AORTIC, 1.9, 1.36),
    [-0.7, 140.8, 3.9, 1.42],
    [-0.2, 143.3, 3.5, 1.36],
    [1.9, 144.6, 1.9, 1.3],
    [2.8, 143.6, -1.2, 1.24],
    [2.9, 141, -3, 1.2],
  ];
  const sinuses = [
    [0.3, 137.7, 3.6],
    [1.1, 138, 2.5],
    [-0.1, 137.5, 2.4],
  ].map((place) => ball(placeOf(place), 1.02));
  return cutOff(cutOff(melt(0.3, rods(line), ...sinuses), line), line.toReversed());
}

function pulmonaryTrunk(): Shape {
  const trunk = [beyond(PULMONARY, 0.3, 1.3), beyond(PULMONARY, 1.8, 1.32), [2.4, 140.6, 1.4, 1.25]];
  const left = [
    [2.4, 140.6, 1.4, 1.05],
    [4.3, 141, -0.6, 0.95],
    [6.3, 140.4, -1.7, 0.85],
  ];
  const right = [
    [2.4, 140.5, 1.3, 1],
    [0.2, 140.1, 0.7, 0.98],
    [-2.6, 139.8, 0.4, 0.95],
    [-5, 139.2, -0.3, 0.85],
  ];
  return [trunk.toReversed(), left, right].reduce(cutOff, melt(0.7, rods(trunk), rods(left), rods(right)));
}

/** A vessel that ends open; its first point is the one at the heart. */
const open =
  (...lines: Line[]) =>
  (): Mesh =>
    joined(lines.map((line) => tube(line, { sides: 18, step: 0.4, cut: [false, true] })));

/** A vein that opens into an atrium: it widens onto the wall and has nothing inside the chamber. */
const inlet = (...lines: Line[]) =>
  solid(() => {
    const inner: Shape = { ...form().atria, at: (x, y, z) => form().atria.at(x, y, z) + 0.2 };
    return carve(lines.reduce(cutOff, melt(0, ...lines.map(rods))), 0.05, inner);
  }, 0.13);

/** The vessels that meet in the heart; they belong to the heart's picture as much as to the vessels'. */
export const greatVessels = (): Group =>
  group(
    "great-vessels",
    "Great vessels",
    "Vasa magna",
    part(
      "ascending-aorta",
      "Ascending aorta and arch",
      "Aorta ascendens et arcus aortae",
      "artery",
      solid(aorta, 0.15),
    ),
    part(
      "brachiocephalic-trunk",
      "Brachiocephalic trunk",
      "Truncus brachiocephalicus",
      "artery",
      open(BRACHIOCEPHALIC),
    ),
    part(
      "arch-carotid",
      "Left common carotid artery, thoracic part",
      "Arteria carotis communis sinistra, pars thoracica",
      "artery",
      open(LEFT_CAROTID),
    ),
    part(
      "arch-subclavian",
      "Left subclavian artery, thoracic part",
      "Arteria subclavia sinistra, pars thoracica",
      "artery",
      open(LEFT_SUBCLAVIAN),
    ),
    part("pulmonary-trunk", "Pulmonary trunk", "Truncus pulmonalis", "lung-artery", solid(pulmonaryTrunk, 0.15)),
    part(
      "superior-vena-cava",
      "Superior vena cava",
      "Vena cava superior",
      "vein",
      inlet([
        [-2.7, 136.2, 2.5, 1.4],
        [-2.9, 138.4, 2.6, 1.05],
        [-3.1, 141.6, 3.1, 1],
        [-2.8, 145.4, 3.6, 0.95],
      ]),
    ),
    part(
      "thoracic-inferior-vena-cava",
      "Inferior vena cava, thoracic part",
      "Vena cava inferior, pars thoracica",
      "vein",
      inlet([
        [-2.5, 132.9, 1.9, 1.45],
        [-2.4, 130.8, 0.9, 1.15],
        [-2.32, 128.6, -0.27, 1.07],
      ]),
    ),
    part(
      "pulmonary-veins",
      "Pulmonary veins",
      "Venae pulmonales",
      "artery",
      inlet(
        [
          [2.4, 136.9, -0.6, 0.9],
          [4.2, 137.7, -1.3, 0.66],
          [5.9, 138.2, -1.8, 0.6],
        ],
        [
          [2.3, 135.5, -0.9, 0.9],
          [4.1, 135.3, -1.9, 0.66],
          [5.7, 134.9, -2.5, 0.6],
        ],
        [
          [-1, 136.8, -0.6, 0.9],
          [-3, 137.2, -0.9, 0.66],
          [-5, 137.2, -1.2, 0.6],
        ],
        [
          [-1, 135.4, -0.8, 0.9],
          [-3, 135, -1.3, 0.66],
          [-4.9, 134.6, -1.8, 0.6],
        ],
      ),
    ),
  );
