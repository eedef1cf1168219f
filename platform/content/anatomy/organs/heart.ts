/*
 * Assembles the heart twice from the shared form: as a whole organ, and cut open to show its
 * chambers. For the whole heart each share of the muscle is surfaced on its own, and the valves,
 * conduction fibres, fat and coronary vessels are added to it. The opened heart takes the other
 * way round: one smooth muscle surface is coloured by its nearness to the blood, cut by a plane,
 * kept, and then divided by the signs of two regions. Both ways read the same cached form, so a
 * change there moves them together.
 */
import { cut } from "../../shapes/clip.ts";
import type { Distance } from "../../shapes/field.ts";
import { joined, type Mesh } from "../../shapes/mesh.ts";
import { surface } from "../../shapes/surface.ts";
import { tube } from "../../shapes/sweep.ts";
import { clamp, type Point } from "../../shapes/vectors.ts";
import { LINING } from "../../tissues.ts";
import {
  along,
  form,
  inAtria,
  inHeart,
  inLeftAtrium,
  leftAtrium,
  leftVentricle,
  leftWithSeptum,
  not,
  rightAtrium,
  rightVentricle,
  septum,
  smoothMuscle,
  TO_FRONT,
} from "./heart-form.ts";
import { chordae, inletValve, outletValve, papillaryMuscles } from "./heart-valves.ts";
import { coronaryVessels, epicardialFat } from "./heart-vessels.ts";
import { group, type Group, part, solid } from "../parts.ts";

/** Places of the conduction system. */
export const SINOATRIAL_NODE: Point = [-3.5, 137, 3.3];
/**
 * The fibres below repeat these three places as plain numbers: the node, the third point of the
 * right branch and the sixth of the left one. Moving one means moving its twin.
 */
export const ATRIOVENTRICULAR_NODE = inHeart(-1, -0.4, -0.3);
export const BUNDLE_BRANCH = inHeart(3.6, -1, 0.2);
export const PURKINJE_FIBRES = inHeart(5.6, 3.3, 0);

/** The fibres that carry the beat from the right atrium down both sides of the septum and up the walls. */
function conduction(): Mesh {
  const own = (...points: number[][]): number[][] => points.map(([a, l, f, r]) => [...inHeart(a, l, f), r]);
  // Thin ends for the paths between the nodes; the nodes themselves are thicker tubes of their
  // own, 0.36 and 0.34 at their middles.
  const [sinus, node] = [
    [...SINOATRIAL_NODE, 0.1],
    [...ATRIOVENTRICULAR_NODE, 0.1],
  ];
  // Lines without `own` are in body coordinates, the others in the heart's axes. The bundle ends
  // at [1.1, -0.4, 0.2], where both branches begin, and each twig starts at a point listed in a
  // branch, so the tree stays connected if such points are changed together.
  const lines = [
    [
      [-3.2, 137.4, 3.3, 0.2],
      [...SINOATRIAL_NODE, 0.36],
      [-3.9, 136.3, 3.3, 0.16],
    ],
    [sinus, [-2.2, 136.8, 2, 0.07], [-1, 135.4, 2.1, 0.07], node],
    [sinus, [-4.1, 134.6, 2.4, 0.07], [-2.4, 132.6, 2.2, 0.07], node],
    [sinus, [-1.6, 137.6, 1.6, 0.07], [1.4, 137.6, 0.4, 0.05]],
    own([-1.4, -0.4, -0.4, 0.2], [-1, -0.4, -0.3, 0.34], [-0.2, -0.35, 0, 0.17], [1.1, -0.4, 0.2, 0.16]),
    own(
      [1.1, -0.4, 0.2, 0.14],
      [2, -0.9, 0.2, 0.13],
      [3.6, -1, 0.2, 0.13],
      [5.6, -1.2, 0.2, 0.11],
      [5.4, -2.5, 0.2, 0.09],
      [3.6, -3.9, 0.2, 0.07],
      [1.6, -4.4, 0, 0.04],
    ),
    own(
      [1.1, -0.4, 0.2, 0.14],
      [2.2, 0, 0.1, 0.14],
      [4.6, -0.1, 0, 0.13],
      [7.4, 0.4, 0, 0.12],
      [7.4, 1.7, 0, 0.11],
      [5.6, 3.3, 0, 0.1],
      [2.4, 4.4, 0, 0.04],
    ),
    ...[-1, 1].flatMap((side) => [
      own([4.6, -0.1, 0, 0.09], [6, 0.7, 1.3 * side, 0.08], [5, 2, 1.9 * side, 0.06], [2.6, 2.8, 2.2 * side, 0.035]),
      own([7.4, 1.7, 0, 0.08], [5.8, 2.7, 1.1 * side, 0.06], [3, 3.9, 1.4 * side, 0.035]),
      own([5.6, -1.2, 0.2, 0.08], [4.6, -2.3, 1.6 * side, 0.06], [2.2, -2.9, 2 * side, 0.035]),
    ]),
  ];
  return joined(lines.map((line) => tube(line, { sides: 8, step: 0.25 })));
}

/**
 * The valves are built without a squeeze, so they stand at rest. Their ids and that of the chordae
 * are the keys of `POSES`, so a part renamed here would no longer be found there.
 */
export function heart(): Group {
  return group(
    "heart",
    "Heart",
    "Cor",
    part("left-ventricle", "Left ventricle", "Ventriculus sinister", "heart-muscle", solid(leftVentricle, 0.2)),
    part("right-ventricle", "Right ventricle", "Ventriculus dexter", "heart-muscle", solid(rightVentricle, 0.18)),
    part(
      "interventricular-septum",
      "Interventricular septum",
      "Septum interventriculare",
      "heart-muscle",
      solid(septum, 0.22),
    ),
    part("left-atrium", "Left atrium", "Atrium sinistrum", "atrium", solid(leftAtrium, 0.18)),
    part("right-atrium", "Right atrium", "Atrium dextrum", "atrium", solid(rightAtrium, 0.18)),
    part("papillary-muscles", "Papillary muscles", "Musculi papillares", "atrium", papillaryMuscles),
    part("conduction-system", "Conduction system", "Complexus stimulans et conducens cordis", "conduction", conduction),
    group(
      "heart-valves",
      "Heart valves",
      "Valvae cordis",
      part("mitral-valve", "Mitral valve", "Valva mitralis", "valve", () => inletValve("mitral")),
      part("tricuspid-valve", "Tricuspid valve", "Valva tricuspidalis", "valve", () => inletValve("tricuspid")),
      part("aortic-valve", "Aortic valve", "Valva aortae", "valve", () => outletValve("aortic")),
      part("pulmonary-valve", "Pulmonary valve", "Valva trunci pulmonalis", "valve", () => outletValve("pulmonary")),
      part("chordae-tendineae", "Chordae tendineae", "Chordae tendineae", "valve", () => chordae()),
    ),
    part("heart-fat", "Epicardial fat", "Textus adiposus epicardialis", "fat", solid(epicardialFat, 0.14)),
    coronaryVessels(),
  );
}

/** Where the opened heart is cut, in centimetres in front of the middle of its chambers. */
const CUT = 0.3;

/** The side that blood touches gets the lining's colour. */
function lined(mesh: Mesh): Mesh {
  const { leftSide, rightSide } = form().smooth;
  // There are two uvs and three coordinates to a vertex, so uvs 6 and 7 both read the position at
  // 9. Both get the same value.
  const uvs = mesh.uvs.map((_, i) => {
    const [x, y, z] = mesh.positions.subarray((i >> 1) * 3);
    const [left, right] = [leftSide.at(x, y, z), rightSide.at(x, y, z)];
    // Strongest at the hollow's wall and weaker by 0.15 for each millimetre into the muscle. The
    // limit of 0.45 keeps the result between 0.05 on the left side and 0.95 on the right, with 0.5
    // for plain muscle.
    const lining = clamp(LINING + 0.2 - Math.min(left, right) * 1.5, 0, 0.45);
    return 0.5 + (left < right ? -lining : lining);
  });
  return { ...mesh, uvs };
}

/**
 * Kept because four chambers start from it; they share this one mesh, so none may change it in
 * place.
 */
let half: Mesh | undefined;

/** What stays of the muscle behind a cut through all four chambers. */
function backHalf(): Mesh {
  // A point 0.5 in front gives 0.2 and is cut away; one at 0.1 gives -0.2 and stays.
  const height = along(TO_FRONT);
  return (half ??= cut(lined(surface(smoothMuscle(), 0.12, 0.016)), (x, y, z) => height(x, y, z) - CUT));
}

/**
 * A chamber of the opened heart: its muscle where both regions are negative. All chambers are cut from one surface, so
 * they meet without a seam.
 */
const opened = (one: Distance, other: Distance) => (): Mesh => cut(cut(backHalf(), one), other);

/**
 * Each border is one region and its negation, so the parts meet exactly there, without the overlap
 * that the whole heart's shares have. The septum is no part of its own here but goes with the left
 * ventricle.
 */
export function openedHeart(): Group {
  return group(
    "opened-heart",
    "Opened heart",
    "Cor apertum",
    part(
      "opened-left-ventricle",
      "Left ventricle",
      "Ventriculus sinister",
      "lined-muscle",
      opened(not(inAtria), leftWithSeptum),
    ),
    part(
      "opened-right-ventricle",
      "Right ventricle",
      "Ventriculus dexter",
      "lined-muscle",
      opened(not(inAtria), not(leftWithSeptum)),
    ),
    part("opened-left-atrium", "Left atrium", "Atrium sinistrum", "lined-muscle", opened(inAtria, inLeftAtrium)),
    part("opened-right-atrium", "Right atrium", "Atrium dextrum", "lined-muscle", opened(inAtria, not(inLeftAtrium))),
  );
}
