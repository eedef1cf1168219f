/** Long tendons to fingers and toes, and the small muscles between the bones of hand and foot. */
import { joined } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { tube } from "../../shapes/sweep.ts";
import { add, mix } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { pointInFoot, TOE_JOINTS } from "../bones/foot.ts";
import { JOINTS, pointInHand } from "../bones/hand.ts";
import { pair } from "../parts.ts";
import type { Part } from "../parts.ts";

type Place = (point: Point) => Point;

/** A tendon through points of the limb's own frame with the given half width. */
export const strand = (place: Place, points: readonly Point[], width: number): Mesh =>
  tube(
    points.map((point, i) => [...place(point), i % (points.length - 1) ? width : width * 0.6]),
    { sides: 8, step: 0.6 },
  );

/** The mesh with the texture of a muscle's tendon all over. */
export const allTendon = (mesh: Mesh): Mesh => ({ ...mesh, uvs: mesh.uvs.map((value, i) => (i % 2 ? 0.06 : value)) });

/** How far a finger's tendons lie before and behind its joints and, between them, the middles of its bones. */
const LIFTS = {
  palm: [0.95, 0.45, 0.54, 0.4, 0.45, 0.36],
  back: [-0.9, -0.52, -0.5, -0.44, -0.42, -0.38],
};

/** They leave the muscle's tendon above the wrist and lie on the bones of the four fingers. */
function fingerTendons(side: keyof typeof LIFTS): Mesh {
  const [muscle, wrist, palm] = side === "palm" ? [1.1, 1.25, 1.25] : [-1.46, -1.25, -0.95];
  return joined(
    JOINTS.slice(1).map((joints, f) => {
      const along = [1, 1.5, 2, 2.5, 3, 3.3].map((at, k): Point => {
        const joint = Math.floor(at);
        return add(mix(joints[joint], joints[joint + 1], at - joint), [0, 0, LIFTS[side][k]]);
      });
      const start: Point[] = [
        [(side === "palm" ? -0.05 : 1.05) - f * 0.16, side === "palm" ? 5.1 : 4.2, muscle],
        [0.75 - f * 0.4, 0.4, wrist],
        [0.85 - f * 0.5, -1.9, palm],
      ];
      return strand(pointInHand, [...start, ...along], side === "palm" ? 0.2 : 0.17);
    }),
  );
}

/** To the four smaller toes; the great toe has a muscle of its own. */
function toeTendons(): Mesh {
  return joined(
    TOE_JOINTS.slice(1).map((joints, t) => {
      const rises = [0.75, 0.7, 0.56, 0.42];
      const places = [mix(joints[0], joints[1], 0.3), ...joints.slice(1, 4)];
      const over = places.map((place, k): Point => add(place, [0, rises[k], 0]));
      const ankle: Point = [0.1 + t * 0.25, 9.2, 2.9];
      const instep: Point = [-0.5 + t * 0.45, 6.6, 4.1];
      const tarsus = add(mix(instep, over[0], 0.5), [0, 0.2 + t * 0.2, 0]);
      return strand(pointInFoot, [ankle, instep, tarsus, ...over], 0.17);
    }),
  );
}

/** Spindles that fill the gaps between neighbouring long bones. */
function between(place: Place, bones: readonly (readonly Point[])[], thick: number, sink: Point): Mesh {
  const mesh = joined(
    bones.slice(1).map((bone, i) => {
      const at = (t: number): Point => {
        const middle = mix(mix(bones[i][0], bones[i][1], t), mix(bone[0], bone[1], t), 0.5);
        return place(add(middle, sink));
      };
      const sizes = [0.3, 0.85, 1, 0.75, 0.25];
      return tube(
        sizes.map((size, k) => [...at(0.08 + k * 0.2), size * thick]),
        { sides: 10, step: 0.5 },
      );
    }),
  );
  // All belly, no tendon.
  return { ...mesh, uvs: mesh.uvs.map((value, i) => (i % 2 ? 0.35 + (value % 0.3) : value)) };
}

export const footMuscles = (): Part[] => [
  ...pair("interossei-of-foot", "Interossei of the foot", "Musculi interossei pedis", "m", "muscle", () =>
    between(pointInFoot, TOE_JOINTS, 0.55, [0, -0.1, 0]),
  ),
];

export const longTendons = (): Part[] => [
  ...pair(
    "finger-flexor-tendons",
    "Finger flexor tendons",
    "Tendines musculorum flexorum digitorum manus",
    "m",
    "tendon",
    () => fingerTendons("palm"),
  ),
  ...pair(
    "finger-extensor-tendons",
    "Finger extensor tendons",
    "Tendines musculi extensoris digitorum manus",
    "m",
    "tendon",
    () => fingerTendons("back"),
  ),
  ...pair(
    "toe-extensor-tendons",
    "Toe extensor tendons",
    "Tendines musculorum extensorum digitorum pedis",
    "m",
    "tendon",
    toeTendons,
  ),
];
