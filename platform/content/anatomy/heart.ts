/*
 * Models the heart in the body's coordinates: four hollow chambers, valves, conducting fibres,
 * fat, coronary vessels and the great vessels. Each chamber has one function that yields its
 * outline at any depth, and the same function gives the outer wall, the cavity and the space its
 * neighbours must leave free. Valves, strings and vessels are placed by hand-set points that match
 * these outlines, so moving a chamber means moving them as well. The opened heart reuses the
 * finished chambers and cuts them with one plane.
 */
import { carve, egg, grown, melt, onSurface, rods, rough, within } from "../shapes/field.ts";
import type { Distance, Shape } from "../shapes/field.ts";
import { joined } from "../shapes/mesh.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { membrane, tube } from "../shapes/sweep.ts";
import { surface } from "../shapes/surface.ts";
import { add, cross, curve, scale, sideways, unit } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { group, part, solid } from "./parts.ts";
import type { Group } from "./parts.ts";

/**
 * `less` is how far the surface is drawn in: 0 is the outside, 1.05 the cavity. At the apex 1.15 -
 * 1.05 would leave 0.1, so the radius is held at 0.25 to keep the cavity open to its end.
 */
const leftVentricleAt = (less: number): Shape =>
  rods([
    [2.5, 134.5, 1.9, 2.85 - less],
    [4.4, 133.2, 3.5, 3.15 - less],
    [6.5, 131.4, 5.7, 2.45 - less],
    [7.9, 130.1, 7.2, Math.max(1.15 - less, 0.25)],
  ]);

/**
 * The first run of rods is the chamber's body, the second its way up to the pulmonary trunk. Only
 * the apex has a floor, so `less` must stay below 1.35 or the upper end would lose its radius.
 */
const rightVentricleAt = (less: number): Shape =>
  melt(
    1.2,
    rods([
      [-0.9, 132.9, 4.9, 2.5 - less],
      [1.9, 131.3, 6.7, 2.35 - less],
      [5.2, 130.0, 7.9, Math.max(1.35 - less, 0.3)],
    ]),
    rods([
      [1.6, 132.6, 6.7, 2.25 - less],
      [2.1, 135.4, 6.2, 1.75 - less],
      [1.9, 137.6, 4.5, 1.35 - less],
    ]),
  );

/**
 * The egg is the atrium itself and the rods its auricle. The auricle's tip gives up only 0.6 of
 * `less`: at 0.42 it keeps a radius of 0.3, where the full amount would leave 0.13.
 */
const leftAtriumAt = (less: number): Shape =>
  melt(
    0.8,
    egg([0.9, 136.1, -0.3], [3.2 - less, 2.35 - less, 1.95 - less], [0, 0, 6]),
    rods([
      [3.3, 136.8, 0.5, 1.05 - less],
      [4.7, 136.9, 2.2, 0.95 - less],
      [4.6, 136.4, 3.8, 0.55 - less * 0.6],
    ]),
  );

/**
 * Built like the left atrium, with the same gentler shrinking at the auricle's tip: 0.6 becomes
 * 0.35 at a depth of 0.42.
 */
const rightAtriumAt = (less: number): Shape =>
  melt(
    0.8,
    egg([-2.6, 134.2, 2.7], [2.25 - less, 3.5 - less, 2.5 - less], [0, 0, -6]),
    rods([
      [-2.4, 136.4, 4.0, 1.25 - less],
      [-1.1, 137.0, 5.4, 1.0 - less],
      [0.2, 137.1, 6.0, 0.6 - less * 0.6],
    ]),
  );

/**
 * The smooth outside of both ventricles, which the atria are cut against.
 */
const ventricles = (): Shape => melt(0.5, leftVentricleAt(0), rightVentricleAt(0));

/** The heart's outline, for neighbours that make room for it. */
export const heartBody = (): Shape => melt(1, ventricles(), leftAtriumAt(0), rightAtriumAt(0));

/**
 * A broad pattern and a finer, weaker one on top. It is applied before carving, so the cavities
 * stay smooth.
 */
const wall = (shape: Shape): Shape => rough(rough(shape, 0.035, 1.3), 0.012, 0.4);

/** The doors between atria and ventricles, where the large valves hang. */
const leftDoor = (): Shape =>
  rods([
    [0.9, 136.0, 0.4, 1.2],
    [2.3, 134.9, 1.6, 1.36],
    [3.4, 134.0, 2.6, 1.2],
  ]);
/**
 * The middle point is also the centre of the tricuspid valve. The valve's radius of 1.55 is a
 * little more than the 1.45 here, so its rim sits in the wall; the left door and the mitral valve
 * are matched in the same way, with 1.36 and 1.45.
 */
const rightDoor = (): Shape =>
  rods([
    [-2.4, 134.2, 3.3, 1.2],
    [-0.9, 133.4, 4.4, 1.45],
    [0.4, 132.7, 5.4, 1.2],
  ]);

/**
 * The wall is about 1.05 thick, and about 0.9 at the apex because of the floor there. The egg
 * widens the cavity at its upper end beside the door.
 */
export const leftVentricle = (): Shape =>
  carve(wall(leftVentricleAt(0)), 0.1, leftVentricleAt(1.05), egg([1.9, 135.4, 1.2], [1.5, 1.1, 1.4]), leftDoor());
/**
 * Where the ventricles overlap, the left one wins: it is cut out of this one with a gap of 0.03.
 * The wall is only 0.5 thick, about half that of the left.
 */
export const rightVentricle = (): Shape =>
  carve(wall(rightVentricleAt(0)), 0.12, grown(leftVentricleAt(0), 0.03), rightVentricleAt(0.5), rightDoor());
/**
 * The atria yield to the ventricles. The door is the same shape that is cut from the ventricle, so
 * the two openings line up.
 */
export const leftAtrium = (): Shape =>
  carve(wall(leftAtriumAt(0)), 0.12, grown(ventricles(), 0.04), leftAtriumAt(0.42), leftDoor());
/**
 * Last in the order of precedence, this chamber yields to both ventricles and to the left atrium.
 * Two neighbours must not both yield, or a gap as wide as their overlap would open between them.
 */
export const rightAtrium = (): Shape =>
  carve(
    wall(rightAtriumAt(0)),
    0.12,
    grown(ventricles(), 0.04),
    grown(leftAtriumAt(0), 0.04),
    rightAtriumAt(0.42),
    rightDoor(),
  );

function septum(): Shape {
  // The right ventricle widened by 0.35 serves as the limit: what lies inside it is the side of
  // the left ventricle that faces the right one.
  const beside = grown(rightVentricleAt(0), 0.35);
  // Drawn in by 0.55 and grown again by 0.28, the surface lies about 0.27 beneath the left
  // ventricle's outside.
  return within(grown(leftVentricleAt(0.55), 0.28), beside.at, 0.2);
}

/** A valve: a ring with leaflets that close towards `axis` and meet in the middle. */
function valve(center: Point, axis: Point, radius: number, leaflets: number, depth: number): Mesh {
  const along = unit(axis);
  // `u` and `v` span the plane of the ring, at right angles to the valve's axis.
  const u = sideways([0, 1, 0.2], along);
  const v = cross(along, u);
  // A point at `angle` round the axis, `r` away from it and `h` along it from the centre.
  const frame = (angle: number, r: number, h: number): Point =>
    add(center, add(scale(along, h), add(scale(u, Math.cos(angle) * r), scale(v, Math.sin(angle) * r))));
  const skin = membrane(
    (share, angle) => {
      // Zero at as many evenly spaced angles as there are leaflets, for three at 0, 120 and 240
      // degrees: these are the creases where leaflets meet. The power below 1 keeps the creases
      // narrow and the leaflets broad.
      const seam = Math.abs(Math.sin((angle * leaflets) / 2)) ** 0.6;
      // At the rim, where `share` is 1, both terms vanish, so the leaflets hang from the ring. For
      // a depth of 0.9, the middle of a leaflet sinks 1.13 halfway in, and a crease only 0.37
      // there. This gives each leaflet its belly.
      const drop = depth * (1 - share ** 2) * (0.55 + 0.45 * seam) + depth * 0.5 * seam * Math.sin(share * Math.PI);
      return frame(angle, radius * share, drop);
    },
    0.05,
    9,
    48,
  );
  // 25 points for 24 steps: the last falls on the first and closes the ring. The fourth number is
  // the tube's radius.
  const rim = Array.from({ length: 25 }, (_, i) => [...frame((i / 24) * 2 * Math.PI, radius, 0), 0.14]);
  return joined([skin, tube(rim, { sides: 8, step: 0.25 })]);
}

/** Small muscles of the left chamber and the strings that hold its valve. */
function papillary(): Mesh {
  // Each pair is the foot in the ventricle's wall and the tip from which the strings start.
  const cones: readonly (readonly [Point, Point])[] = [
    [
      [6.1, 132.6, 4.4],
      [4.3, 133.8, 3.2],
    ],
    [
      [5.4, 130.9, 5.0],
      [3.9, 132.6, 3.2],
    ],
  ];
  // Four strings fan out from each tip to points around the middle of the mitral valve. These ends
  // are written out here and not taken from the valve, so they have to be moved along with it.
  const strings = cones.flatMap(([, tip], c) =>
    [0, 1, 2, 3].map((i) =>
      tube(
        [
          [...tip, 0.06],
          [2.9 + c * 0.3 - i * 0.25, 134.2 - c * 0.5 + i * 0.22, 1.7 + i * 0.15, 0.04],
        ],
        { sides: 5, step: 0.5 },
      ),
    ),
  );
  // The muscles are melted and meshed as a surface with a step of 0.16. The strings are at most
  // 0.06 in radius, too fine for that step, and are therefore added as tubes.
  return joined([
    surface(
      melt(
        0.1,
        ...cones.map(([foot, tip]) =>
          rods([
            [...foot, 0.75],
            [...tip, 0.28],
          ]),
        ),
      ),
      0.16,
    ),
    ...strings,
  ]);
}

/** A vessel that runs along the heart's surface. */
export function surfaceVessel(points: readonly (readonly number[])[], lift: number): Mesh {
  const heart = heartBody();
  // Each point is x, y, z and radius; the course is smoothed first and then laid on the heart.
  // With a lift of 0.55 the middle of the vessel lies 1.45 radii above the surface: a radius of
  // 0.2 gives 0.29, which leaves 0.09 beneath the vessel, enough to clear the roughness of the
  // wall.
  return tube(
    curve(points, points.length * 3).map((p) => [...onSurface(heart, [p[0], p[1], p[2]], p[3] * (lift + 0.9)), p[3]]),
    { sides: 8, step: 0.3 },
  );
}

/** Fat fills the grooves in which the vessels run. */
function fat(): Shape {
  const heart = heartBody();
  // The three lines follow the anterior interventricular, the right coronary and the circumflex
  // artery, nearly point for point. If one of those is moved in CORONARIES, its groove has to
  // follow.
  const grooves = [
    [
      [2.4, 136.9, 3.4, 0.5],
      [4.0, 135.7, 5.3, 0.55],
      [5.0, 133.8, 6.9, 0.5],
      [6.4, 131.6, 8.1, 0.42],
      [7.5, 130.2, 8.3, 0.3],
    ],
    [
      [0.4, 136.9, 5.6, 0.45],
      [-1.0, 135.4, 6.6, 0.6],
      [-1.9, 133.2, 6.2, 0.62],
      [-1.7, 131.2, 4.4, 0.55],
      [0.2, 130.6, 2.4, 0.5],
    ],
    [
      [3.2, 136.8, 3.4, 0.4],
      [4.6, 135.8, 3.4, 0.5],
      [5.6, 134.9, 1.4, 0.5],
      [4.4, 133.6, -0.4, 0.5],
      [2.0, 133.0, -0.8, 0.5],
      [-0.4, 132.2, 0.0, 0.45],
    ],
  ];
  // The negative height sinks the middle of a strip by 0.7 of its radius. A strip of 0.5 thus
  // rises only 0.15 above the heart, and the vessels, which lie higher, stay in sight.
  const strips = grooves.map((line) =>
    rods(curve(line, 16).map((p) => [...onSurface(heart, [p[0], p[1], p[2]], -0.7 * p[3]), p[3]])),
  );
  return rough(rough(melt(0.3, ...strips), 0.13, 0.75), 0.05, 0.3);
}

/**
 * Id, name, Latin name, tissue, and the lines that make up the vessel: the main course first, then
 * its branches. The arteries thin out along their lines. The vein is listed the other way round,
 * from its thin beginning to its wide end, so its radii grow.
 */
const CORONARIES: readonly (readonly [string, string, string, string, readonly (readonly (readonly number[])[])[]])[] =
  [
    [
      "anterior-interventricular-artery",
      "Anterior interventricular artery",
      "Ramus interventricularis anterior",
      "artery",
      [
        [
          [2.6, 136.9, 3.4, 0.2],
          [4.0, 135.7, 5.3, 0.2],
          [5.0, 133.8, 6.9, 0.17],
          [6.4, 131.6, 8.1, 0.14],
          [7.6, 130.0, 8.3, 0.09],
        ],
        [
          [4.4, 135.0, 6.0, 0.12],
          [6.2, 134.0, 5.8, 0.1],
          [7.6, 132.4, 6.2, 0.06],
        ],
        [
          [5.3, 133.3, 7.2, 0.1],
          [7.0, 132.2, 7.0, 0.08],
          [8.2, 131.0, 7.0, 0.05],
        ],
      ],
    ],
    [
      "circumflex-artery",
      "Circumflex artery",
      "Ramus circumflexus",
      "artery",
      [
        [
          [2.7, 136.9, 3.4, 0.18],
          [4.6, 135.8, 3.4, 0.17],
          [5.6, 134.9, 1.4, 0.15],
          [4.4, 133.6, -0.4, 0.12],
          [2.6, 132.5, -0.3, 0.08],
        ],
        [
          [5.5, 135.0, 2.2, 0.12],
          [7.2, 133.2, 2.8, 0.1],
          [8.2, 131.6, 4.6, 0.05],
        ],
      ],
    ],
    [
      "right-coronary-artery",
      "Right coronary artery",
      "Arteria coronaria dextra",
      "artery",
      [
        [
          [0.4, 136.9, 5.6, 0.19],
          [-1.0, 135.4, 6.6, 0.18],
          [-1.9, 133.2, 6.2, 0.17],
          [-1.6, 131.2, 4.4, 0.15],
          [0.4, 130.6, 2.4, 0.13],
          [2.4, 130.8, 1.6, 0.1],
        ],
        [
          [-1.8, 132.4, 5.8, 0.11],
          [1.0, 130.1, 7.4, 0.09],
          [4.0, 129.1, 7.8, 0.05],
        ],
        [
          [1.6, 130.7, 1.9, 0.11],
          [4.0, 130.0, 3.6, 0.09],
          [6.4, 129.4, 5.6, 0.05],
        ],
      ],
    ],
    [
      "great-cardiac-vein",
      "Great cardiac vein",
      "Vena cardiaca magna",
      "vein",
      [
        [
          [7.3, 130.3, 8.4, 0.08],
          [6.1, 132.0, 8.0, 0.13],
          [4.7, 134.0, 6.8, 0.15],
          [4.3, 135.6, 4.8, 0.17],
          [5.5, 135.3, 2.0, 0.19],
          [4.6, 134.1, -0.2, 0.22],
          [2.0, 133.4, -1.0, 0.26],
          [-0.6, 132.6, -0.2, 0.28],
        ],
      ],
    ],
  ];

/** The fibres that carry the beat from the right atrium into both ventricles. */
function conduction(): Mesh {
  // This point and `split` are shared by several lines, so that the tubes meet exactly.
  const node: Point = [-0.3, 134.2, 3.0];
  const split: Point = [1.8, 133.6, 4.4];
  // Radii swell at both ends of the first line and shrink between them, which makes the two nodes
  // stand out. The last two lines start at points copied from the left branch, the fourth line; if
  // that branch is moved, they must be moved too.
  const lines = [
    [
      [-3.0, 137.0, 3.4, 0.28],
      [-2.2, 136.0, 2.6, 0.12],
      [-1.2, 135.0, 2.6, 0.12],
      [...node, 0.24],
    ],
    [
      [-3.0, 137.0, 3.4, 0.2],
      [-1.2, 137.2, 1.2, 0.1],
      [1.4, 137.0, 0.2, 0.06],
    ],
    [
      [...node, 0.24],
      [0.8, 134.0, 3.8, 0.16],
      [...split, 0.16],
    ],
    [
      [...split, 0.14],
      [4.0, 132.4, 5.8, 0.13],
      [6.8, 130.6, 7.0, 0.11],
      [7.6, 131.6, 6.2, 0.08],
      [7.0, 133.4, 4.2, 0.04],
    ],
    [
      [...split, 0.14],
      [3.2, 131.6, 6.6, 0.12],
      [5.2, 130.2, 7.6, 0.1],
      [3.0, 130.2, 7.8, 0.07],
      [0.4, 131.0, 7.0, 0.04],
    ],
    [
      [4.0, 132.4, 5.8, 0.1],
      [5.4, 131.0, 4.6, 0.08],
      [5.2, 130.9, 3.2, 0.04],
    ],
    [
      [6.8, 130.6, 7.0, 0.09],
      [5.6, 133.2, 6.4, 0.06],
      [4.6, 135.0, 5.0, 0.03],
    ],
  ];
  return joined(lines.map((line) => tube(line, { sides: 8, step: 0.3 })));
}

/**
 * The axes of the valves point into the ventricles, and the leaflets sink that way. The mitral and
 * tricuspid centres are the middles of the doors. The coronary vessels are joined so that each
 * artery or vein is one part, branches included.
 */
export function heart(): Group {
  return group(
    "heart",
    "Heart",
    "Cor",
    part("left-ventricle", "Left ventricle", "Ventriculus sinister", "heart-muscle", solid(leftVentricle, 0.24)),
    part("right-ventricle", "Right ventricle", "Ventriculus dexter", "heart-muscle", solid(rightVentricle, 0.24)),
    part(
      "interventricular-septum",
      "Interventricular septum",
      "Septum interventriculare",
      "heart-muscle",
      solid(septum, 0.24),
    ),
    part("left-atrium", "Left atrium", "Atrium sinistrum", "atrium", solid(leftAtrium, 0.22)),
    part("right-atrium", "Right atrium", "Atrium dextrum", "atrium", solid(rightAtrium, 0.22)),
    part("papillary-muscles", "Papillary muscles", "Musculi papillares", "heart-muscle", papillary),
    part("conduction-system", "Conduction system", "Complexus stimulans et conducens cordis", "conduction", conduction),
    group(
      "heart-valves",
      "Heart valves",
      "Valvae cordis",
      part("mitral-valve", "Mitral valve", "Valva mitralis", "valve", () =>
        valve([2.3, 134.9, 1.6], [0.7, -0.55, 0.5], 1.45, 2, 0.9),
      ),
      part("tricuspid-valve", "Tricuspid valve", "Valva tricuspidalis", "valve", () =>
        valve([-0.9, 133.4, 4.4], [0.75, -0.45, 0.5], 1.55, 3, 0.9),
      ),
      part("aortic-valve", "Aortic valve", "Valva aortae", "valve", () =>
        valve([0.9, 136.9, 2.8], [0.3, -0.9, 0.2], 1.05, 3, 0.5),
      ),
      part("pulmonary-valve", "Pulmonary valve", "Valva trunci pulmonalis", "valve", () =>
        valve([1.8, 138.0, 4.3], [0.1, -0.9, 0.4], 1.05, 3, 0.5),
      ),
    ),
    part("heart-fat", "Epicardial fat", "Textus adiposus epicardialis", "fat", solid(fat, 0.17)),
    group(
      "coronary-vessels",
      "Coronary vessels",
      "Vasa coronaria",
      CORONARIES.map(([id, name, latin, tissue, lines]) =>
        part(id, name, latin, tissue, () => joined(lines.map((line) => surfaceVessel(line, 0.55)))),
      ),
    ),
  );
}

/** A cut through all four chambers; what lies in front of it and above is taken away. */
const CUT: Distance = (x, y, z) => x * 0.115 + y * 0.82 + z * 0.56 - 111.55;

export function openedHeart(): Group {
  // The plane is applied to the finished, hollow chamber, so the cut shows both wall and cavity.
  // It keeps what has a negative distance and passes within 0.15 of the left ventricle's middle
  // line: at 4.4, 133.2, 3.5 its value is 0.14. The step of 0.15 is finer than that of the whole
  // heart.
  const half = (shape: () => Shape) => solid(() => within(shape(), CUT, 0.16), 0.15);
  return group(
    "opened-heart",
    "Opened heart",
    "Cor apertum",
    part("opened-left-ventricle", "Left ventricle", "Ventriculus sinister", "heart-muscle", half(leftVentricle)),
    part("opened-right-ventricle", "Right ventricle", "Ventriculus dexter", "heart-muscle", half(rightVentricle)),
    part("opened-left-atrium", "Left atrium", "Atrium sinistrum", "atrium", half(leftAtrium)),
    part("opened-right-atrium", "Right atrium", "Atrium dextrum", "atrium", half(rightAtrium)),
  );
}

/** The vessels that meet in the heart; they belong to the heart's picture as much as to the vessels'. */
export function greatVessels(): Group {
  // The ends at the heart start inside it, so that no gap shows: the pulmonary veins within the
  // left atrium, the vena cava within the right. `cut` has one flag for each end of a tube, and it
  // is set at the end away from the heart. The vena cava is listed from the top down, so its flags
  // are the other way round. The pulmonary veins have the tissue "artery", unlike the vena cava.
  return group(
    "great-vessels",
    "Great vessels",
    "Vasa magna",
    part("ascending-aorta", "Ascending aorta and arch", "Aorta ascendens et arcus aortae", "artery", () =>
      tube(
        [
          [1.0, 136.2, 2.9, 1.3],
          [0.6, 137.6, 3.2, 1.5],
          [-0.7, 140.4, 3.7, 1.4],
          [-0.5, 143.3, 2.9, 1.35],
          [1.1, 144.7, 0.8, 1.3],
          [2.6, 143.6, -1.7, 1.25],
          [2.9, 141.0, -3.0, 1.2],
        ],
        { sides: 22, step: 0.5, cut: [false, true] },
      ),
    ),
    part("pulmonary-trunk", "Pulmonary trunk", "Truncus pulmonalis", "lung-artery", () =>
      joined([
        tube(
          [
            [1.9, 137.2, 4.7, 1.3],
            [1.9, 138.8, 3.9, 1.35],
            [1.9, 140.4, 2.0, 1.3],
            [2.4, 140.9, 0.2, 1.05],
            [4.4, 140.9, -1.2, 0.9],
            [6.3, 140.2, -1.7, 0.7],
          ],
          { sides: 20, step: 0.5, cut: [false, true] },
        ),
        tube(
          [
            [2.0, 140.4, 1.2, 1.0],
            [0.2, 140.0, 0.5, 1.0],
            [-2.6, 139.5, 0.2, 0.95],
            [-5.0, 138.8, -0.3, 0.75],
          ],
          { sides: 18, step: 0.5, cut: [false, true] },
        ),
      ]),
    ),
    part("superior-vena-cava", "Superior vena cava", "Vena cava superior", "vein", () =>
      tube(
        [
          [-2.7, 145.4, 3.6, 0.95],
          [-2.9, 141.5, 3.2, 1.0],
          [-2.8, 136.6, 2.6, 1.1],
        ],
        { sides: 18, step: 0.6, cut: [true, false] },
      ),
    ),
    part("pulmonary-veins", "Pulmonary veins", "Venae pulmonales", "artery", () =>
      joined(
        [
          [
            [2.8, 136.9, -0.6, 0.75],
            [4.6, 137.4, -1.4, 0.65],
            [6.6, 138.2, -2.0, 0.5],
          ],
          [
            [2.7, 135.4, -0.9, 0.75],
            [4.4, 134.8, -1.9, 0.65],
            [6.4, 134.0, -2.4, 0.5],
          ],
          [
            [-1.2, 136.9, -0.6, 0.75],
            [-3.2, 137.3, -0.9, 0.65],
            [-5.4, 137.2, -1.4, 0.5],
          ],
          [
            [-1.2, 135.4, -0.8, 0.75],
            [-3.4, 134.7, -1.2, 0.65],
            [-5.6, 134.0, -1.8, 0.5],
          ],
        ].map((line) => tube(line, { sides: 14, step: 0.5, cut: [false, true] })),
      ),
    ),
  );
}
