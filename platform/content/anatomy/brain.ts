/*
 * Builds the brain, the spinal cord with its roots, and the eyes as groups of named parts. Most
 * shapes are distance fields, negative inside, modelled in the head's own coordinates, moved into
 * place by HEAD and handed to solid with a step. The four lobes are cut from the same furrowed
 * half brain by three dividing fields. Cord and roots take another path: they are tubes laid out
 * directly in body coordinates.
 */
import { blades, bothSides, carve, egg, grown, melt, placed, rods, within } from "../shapes/field.ts";
import type { Distance, Shape } from "../shapes/field.ts";
import { joined } from "../shapes/mesh.ts";
import { noise } from "../shapes/noise.ts";
import { tube } from "../shapes/sweep.ts";
import { group, pair, part, solid } from "./parts.ts";
import type { Group } from "./parts.ts";
import { bodyOf } from "./vertebrae.ts";
import { braincase, HEAD } from "./skull-form.ts";

/** Winding furrows of even width, like the brain's: the zero places of a bent gyroid. */
function furrowed(shape: Shape): Shape {
  return {
    ...shape,
    at: (x, y, z) => {
      const d = shape.at(x, y, z);
      // Far from the surface the plain distance will do, which saves the noise. The term added
      // below stays between -0.12 and 0.46, so skipping it at these limits can't change a sign.
      if (d > 1 || d < -1.5) return d;
      const bend = 1.5;
      const u = (x + bend * noise(x * 0.3 + 1, y * 0.3, z * 0.3 + 7)) * 2.5;
      const v = (y + bend * noise(x * 0.3 + 5, y * 0.3 + 2, z * 0.3)) * 2.5;
      const w = (z + bend * noise(x * 0.3, y * 0.3 + 9, z * 0.3 + 3)) * 2.5;
      const fold = Math.abs(Math.sin(u) * Math.cos(v) + Math.sin(v) * Math.cos(w) + Math.sin(w) * Math.cos(u));
      // In the middle of a furrow fold is 0 and 0.58 - 0.12 = 0.46 is added, which sinks the
      // surface; well away from it nearly -0.12 remains, so the ridges swell slightly.
      return d + 0.58 * Math.exp(-((fold / 0.42) ** 2)) - 0.12;
    },
  };
}

function hemisphere(): Shape {
  const room = grown(braincase(), -0.32);
  // Keeps what lies above y = -1.5, but the floor climbs to 1.35 at the back, over the cerebellum,
  // and rises again in front: at z = 5 it lies at -1.5 + 2 * 0.55 = -0.4.
  const floor: Distance = (_x, y, z) =>
    Math.max(-1.5 - y + Math.max(0, z - 3) * 0.55, 1.35 - y - Math.max(0, z + 1.2) * 3);
  const half = within(within(room, floor, 0.9), (x) => 0.13 - x, 0.5);
  const sylvian = rods([
    [4.8, 1.3, 4.6, 0.16],
    [5.9, 2.2, 2.4, 0.2],
    [6.4, 3.5, -0.6, 0.16],
    [6.4, 4.2, -2.4, 0.1],
  ]);
  // The furrows come after the carving, so they also run over the walls of the cuts.
  return furrowed(carve(half, 0.5, sylvian, egg([0, 1.0, 0.2], [1.4, 2.2, 2.2])));
}

/**
 * Positive in front, negative behind. The border leans forwards on its way down: near z = 0.6 at y
 * = 7, near 1.56 at y = 4.
 */
const central: Distance = (x, y, z) => z - 0.6 - (7 - y) * 0.32 - 0.1 * Math.sin(y * 2 + x);
const parietalBack: Distance = (_x, y, z) => z + 5.0 + (y - 5) * 0.35;
/**
 * Negative below a border that climbs towards the back: y = 1.52 at z = 4, 3.2 at z = 0.
 */
const belowFissure: Distance = (_x, y, z) => y - 3.2 + z * 0.42 - Math.max(0, -z - 3) * 0.25;

/**
 * A region is kept where it is negative. Neighbours use the same border with opposite signs, and
 * the 0.02 draws each back a little so that their faces don't coincide.
 */
const lobe = (region: Distance) =>
  solid(
    () =>
      placed(
        within(hemisphere(), (x, y, z) => region(x, y, z) + 0.02, 0.12),
        HEAD,
      ),
    0.22,
  );

function cerebellum(): Shape {
  const body = melt(
    1.2,
    bothSides(egg([2.5, -0.9, -5.0], [3.1, 1.9, 2.7], [0, 0, -8])),
    egg([0, -0.8, -4.6], [1.6, 1.7, 2.4]),
  );
  // Adds between 0 and 0.13, so the leaves are only cut into the body and never swell it. They
  // repeat every pi / 5.2, about 0.6.
  return placed(
    { ...body, at: (x, y, z) => body.at(x, y, z) + 0.13 * Math.abs(Math.sin((y + 0.05 * x * x - 0.3 * z) * 5.2)) },
    HEAD,
  );
}

const stem = (): Shape =>
  placed(
    melt(
      0.5,
      rods([
        [0, 1.8, 0.4, 1.05],
        [0, 0.4, 0.7, 1.15],
        [0, -1.6, -0.6, 0.85],
        [0, -3.6, -1.3, 0.62],
      ]),
      egg([0, -0.1, 1.0], [1.6, 1.25, 1.15]),
    ),
    HEAD,
  );

/** The cord keeps behind the vertebral bodies, in the middle of their canal. */
const CORD = ["C2", "C4", "C6", "T1", "T4", "T7", "T10", "T12"].map((level) => {
  const [x, y, z] = bodyOf(level);
  // Levels compare as strings: "C4" sorts before "D" and goes 1.85 back, "T7" goes 2.25. The list
  // must run downwards, since the tube follows it in order.
  return [x, y, z - (level < "D" ? 1.85 : level < "T" ? 2.3 : 2.25), 0.5];
});

export function nerveCentre(): Group {
  return group(
    "central-nervous-system",
    "Brain and spinal cord",
    "Systema nervosum centrale",
    group(
      "cerebrum",
      "Cerebrum",
      "Cerebrum",
      pair(
        "frontal-lobe",
        "Frontal lobe",
        "Lobus frontalis",
        "m",
        "brain",
        lobe((x, y, z) => Math.max(-central(x, y, z), -belowFissure(x, y, z) - Math.max(0, z - 4.6) * 3)),
      ),
      pair(
        "parietal-lobe",
        "Parietal lobe",
        "Lobus parietalis",
        "m",
        "brain",
        lobe((x, y, z) => Math.max(central(x, y, z), -belowFissure(x, y, z), -parietalBack(x, y, z))),
      ),
      pair(
        "temporal-lobe",
        "Temporal lobe",
        "Lobus temporalis",
        "m",
        "brain",
        lobe((x, y, z) => Math.max(belowFissure(x, y, z) + Math.max(0, z - 4.6) * 3, -parietalBack(x, y, z))),
      ),
      pair("occipital-lobe", "Occipital lobe", "Lobus occipitalis", "m", "brain", lobe(parietalBack)),
      part(
        "corpus-callosum",
        "Corpus callosum",
        "Corpus callosum",
        "brainstem",
        solid(
          () =>
            placed(
              blades(
                [
                  [0, 2.2, 3.6, 0.7, 0.3],
                  [0, 3.9, 3.2, 0.75, 0.3],
                  [0, 4.6, 0.6, 0.8, 0.28],
                  [0, 4.1, -2.0, 0.8, 0.32],
                  [0, 3.1, -2.8, 0.75, 0.35],
                ],
                [1, 0, 0],
              ),
              HEAD,
            ),
          0.18,
        ),
      ),
    ),
    part("cerebellum", "Cerebellum", "Cerebellum", "cerebellum", solid(cerebellum, 0.15)),
    part("brainstem", "Brainstem", "Truncus encephali", "brainstem", solid(stem, 0.2)),
    part("spinal-cord", "Spinal cord", "Medulla spinalis", "brainstem", () =>
      tube([[0, 165.0, -1.0, 0.6], ...CORD, [0, 118.6, -5.5, 0.18]], { sides: 12, step: 0.8 }),
    ),
    part("cauda-equina", "Cauda equina", "Cauda equina", "nerve", () =>
      joined(
        [-3, -2, -1, 0, 1, 2, 3].map((i) =>
          tube(
            [
              [i * 0.1, 121.5, -6.2, 0.07],
              [i * 0.17, 114, -5.2, 0.07],
              [i * 0.2, 107.5, -5.6, 0.06],
              [i * 0.28, 100.5, -8.0, 0.05],
            ],
            { sides: 5, step: 1.4 },
          ),
        ),
      ),
    ),
  );
}

export function senses(): Group {
  const eye = (shape: () => Shape, step: number): (() => ReturnType<ReturnType<typeof solid>>) =>
    solid(() => placed(shape(), HEAD), step);
  // Each layer reaches slightly further forwards than the one behind it, or it would be hidden:
  // the eyeball's front egg ends at z = 8.21, the iris at 8.26, the pupil at 8.29.
  return group(
    "sense-organs",
    "Eyes",
    "Oculi",
    pair(
      "eyeball",
      "Eyeball",
      "Bulbus oculi",
      "m",
      "eyeball",
      eye(() => melt(0.2, egg([3.2, 1.85, 6.9], [1.2, 1.2, 1.2]), egg([3.25, 1.85, 7.55], [0.62, 0.62, 0.66])), 0.14),
    ),
    pair(
      "iris",
      "Iris",
      "Iris",
      "f",
      "iris",
      eye(() => egg([3.25, 1.85, 7.92], [0.6, 0.6, 0.34]), 0.07),
    ),
    pair(
      "pupil",
      "Pupil",
      "Pupilla",
      "f",
      "pupil",
      eye(() => egg([3.25, 1.85, 8.1], [0.25, 0.25, 0.19]), 0.05),
    ),
  );
}
