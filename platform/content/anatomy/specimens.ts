/** Tissues, cells and molecules. Each is drawn about the origin at some 20 units across, whatever its true size. */
import { ball, block, carve, egg, melt, placed, rods, rough, type Shape, within } from "../shapes/field.ts";
import { joined, type Mesh, moved } from "../shapes/mesh.ts";
import { noise, randomStream } from "../shapes/noise.ts";
import { surface } from "../shapes/surface.ts";
import { tube } from "../shapes/sweep.ts";
import { type Point, scale } from "../shapes/vectors.ts";
import { clinical } from "./clinical.ts";
import { group, type Group, part, solid } from "./parts.ts";

/**
 * Builds the drawings of tissues, cells and molecules, one function per specimen, and gathers them
 * under a single group. Each part is handed a function that makes its mesh, so helpers such as
 * `alpha`, `wall` or `vessel` are closures to be called by the part, not finished meshes. Solids
 * are fields, negative inside and positive outside, which are melted, carved or cut by another
 * field and then turned into a surface; strands are tubes along points whose fourth number is a
 * radius. Repeated round things go through `beads` and `around`. Parts of a specimen share one set
 * of coordinates, with +z towards the viewer, so moving one part usually means moving its
 * neighbours.
 */
const bead = (radius: number): Mesh => surface(ball([0, 0, 0], radius), radius / 2.6, radius / 30);
/**
 * One sphere is meshed and then moved to each place, so the cost of meshing is paid once however
 * many places there are. This relies on `moved` leaving its argument as it was.
 */
const beads = (radius: number, places: readonly Point[]): Mesh => {
  const one = bead(radius);
  return joined(places.map((place) => moved(one, place)));
};

/** Evenly spread directions. */
const around = (count: number): Point[] =>
  Array.from({ length: count }, (_, i) => {
    // Each height is the middle of one of `count` equal bands, so no direction falls on a pole:
    // with 7 the heights run from 6/7 down to -6/7. The turn of 2.39996 radians, about 137.5
    // degrees, keeps successive directions from lining up.
    const y = 1 - (2 * i + 1) / count;
    return [Math.cos(i * 2.39996) * Math.sqrt(1 - y * y), y, Math.sin(i * 2.39996) * Math.sqrt(1 - y * y)];
  });

/** The two fatty acids of a phospholipid, from its head at `side` to the middle of the membrane. */
const tails = ([x, , z]: Point, side: number): Mesh[] =>
  [-1, 1].map((turn) =>
    tube(
      [0, 1, 2, 3].map((i) => [
        x + turn * 0.2 + (i % 2) * 0.12,
        side * (2.3 - i * 0.7),
        z + noise(x, i, z) * 0.2,
        0.11,
      ]),
      { sides: 5, step: 0.5 },
    ),
  );

/**
 * Distance of the heads from the middle plane of the membrane. `tails` has its own start at 2.3,
 * just under the head, and ends at 0.2, short of the other leaflet; change the two together or
 * heads and tails come apart.
 */
const LIPID_HEIGHT = 2.6;

/** Places of phospholipid heads in both leaflets, on a grid of so many columns and rows. */
export function lipidPlaces(columns: number, rows: number): Point[] {
  // Twice the grid, because each grid place gives one head above and one below.
  return Array.from({ length: columns * rows * 2 }, (_, i) => {
    // Neighbouring even and odd indices share a column and row and differ only in side. With 22
    // columns, 45 gives 45 >> 1 = 22, so column 0 of row 1, in the lower leaflet.
    const [column, row, side] = [(i >> 1) % columns, Math.floor((i >> 1) / columns), i % 2 ? -1 : 1];
    // Odd rows are shifted by half a column. With steps of 1.1 and 0.96 the nearest head in the
    // next row is also about 1.1 away, so the heads pack evenly. Row 0 lies at z = 0 and the
    // others go back from there.
    const [x, z] = [(column - (columns - 1) / 2 + (row % 2) * 0.5) * 1.1, -row * 0.96];
    return [x, side * LIPID_HEIGHT + noise(x * 0.5, side, z * 0.5) * 0.15, z];
  });
}

function pump(): Group {
  // Leaves an oval hole for the protein, from about -3.3 to 4.5 in x and 3.1 to either side in z.
  // It is off centre because the beta stalk passes at x = 3.7. Heads and tails both take their
  // places from here, so the same lipids are missing from both.
  const lipids = () => lipidPlaces(22, 9).filter(([x, , z]) => Math.hypot((x - 0.6) / 1.25, z) > 3.1);
  // Nine rods in a ring, 0.698 radians or about 40 degrees apart, which closes the circle. Indices
  // 1 to 3 stand near 50, 90 and 130 degrees, on the +z side, and these are the ones `alpha`
  // drops; a change of the count or the offset moves that opening.
  const helices = Array.from({ length: 9 }, (_, i) => {
    const [x, z] = [Math.cos(i * 0.698 + 0.17) * 2.1, Math.sin(i * 0.698 + 0.17) * 2.1];
    return rods([
      [x * 0.9, 3.6, z * 0.9, 0.85],
      [x, 0, z, 0.9],
      [x * 1.05, -3.8, z * 1.05, 0.85],
    ]);
  });
  // The lobes below the membrane. The first reaches forward to about z = 0.5, so the sodium ions
  // at z = 1.3 stand in front of it and stay visible.
  const domains = [
    egg([0, -5.6, -1.4], [2.5, 1.9, 1.9]),
    egg([-2.9, -7.2, -0.8], [1.7, 1.9, 1.6]),
    egg([1.9, -8.6, -1], [2.1, 2, 1.7]),
  ];
  // The two helices that face the viewer are left out, to show the ions' way.
  const alpha = () => rough(melt(0.7, ...helices.filter((_, i) => i < 1 || i > 3), ...domains), 0.22, 0.8);
  // Runs through the membrane beside the ring of helices and ends inside the egg that `beta` melts
  // onto it.
  const stalk = rods([
    [3.7, -3.4, -0.6, 0.55],
    [3.7, 1, -0.6, 0.6],
    [3, 4.4, -0.8, 0.7],
  ]);
  const beta = () => rough(melt(0.8, stalk, egg([2.4, 5.9, -1.2], [2.3, 1.7, 1.8])), 0.2, 0.7);
  // Neighbours are 0.7 to 0.9 apart, less than the 0.92 diameter of a bead, so the six beads touch
  // and read as one chain.
  const atp: Point[] = [
    [3.3, -8.6, 1.1],
    [3.9, -8.2, 1.3],
    [4.5, -8.6, 1.4],
    [5.2, -8.3, 1.5],
    [5.9, -8.8, 1.5],
    [6.5, -8.4, 1.5],
  ];
  // Sodium is placed below the membrane and potassium above it, both in front of the opened ring.
  // The last part is one lipid with its head at the origin: `tails` builds for a head at
  // `LIPID_HEIGHT`, so its tails are lowered by that much.
  return group(
    "pump",
    "Sodium-potassium pump",
    "Antlia natrii et kalii",
    part("lipid-heads", "Phospholipid heads", "Capita phospholipidorum", "lipid", () => beads(0.52, lipids())),
    part("lipid-tails", "Fatty acid tails", "Caudae phospholipidorum", "valve", () =>
      joined(lipids().flatMap((place) => tails(place, Math.sign(place[1])))),
    ),
    part("alpha-subunit", "Alpha subunit", "Subunitas alpha", "protein", solid(alpha, 0.24)),
    part("beta-subunit", "Beta subunit", "Subunitas beta", "second-protein", solid(beta, 0.22)),
    part("sodium-ions", "Sodium ions", "Iones natrii", "sodium", () =>
      beads(0.5, [
        [-0.55, -6.2, 1.3],
        [0.55, -6.2, 1.3],
        [0, -5.3, 1.3],
      ]),
    ),
    part("potassium-ions", "Potassium ions", "Iones kalii", "potassium", () =>
      beads(0.62, [
        [-0.4, 6.9, 1.3],
        [0.3, 5.8, 1.3],
      ]),
    ),
    part("atp", "ATP", "Adenosini triphosphas", "nerve", () => beads(0.46, atp)),
    part("phospholipid", "Phospholipid", "Phospholipidum", "lipid", () =>
      joined([bead(0.52), ...tails([0, 0, 0], 1).map((tail) => moved(tail, [0, -LIPID_HEIGHT, 0]))]),
    ),
  );
}

/** One unit is a micrometre. */
function blood(): Group {
  // The egg supplies everything but `at`. Its radii of 4 and 1.4 are a little more than the disc's
  // own reach of 3.8 and 1.2, and must stay so if the disc grows.
  const disc: Shape = {
    ...egg([0, 0, 0], [4, 1.4, 4]),
    at: (x, y, z) => {
      const r = Math.hypot(x, z);
      // Beyond 2.6 the rim is a ring of thickness radius 1.2. Within it the half thickness is 0.85
      // - 0.35 cos(πr / 2.6): 0.5 in the middle and 1.2 at r = 2.6, which meets the rim without a
      // step. Changing 0.85, 0.35 or 1.2 alone would break that join.
      return r > 2.6 ? Math.hypot(r - 2.6, y) - 1.2 : Math.abs(y) - 0.85 + 0.35 * Math.cos((r / 2.6) * Math.PI);
    },
  };
  // Place first, then turn about each axis. Both are of type `Point`, so the compiler won't notice
  // if they are swapped.
  const red: readonly (readonly [Point, Point])[] = [
    [
      [-11, 7, 0],
      [70, 0, 20],
    ],
    [
      [-12, -3, 2],
      [50, 30, -30],
    ],
    [
      [-4, 10.5, -4],
      [40, -20, 10],
    ],
    [
      [-5, -10, 0],
      [80, 10, 0],
    ],
    [
      [12, 8, -3],
      [60, -30, 30],
    ],
    [
      [4, 11, -6],
      [100, 30, 0],
    ],
    [
      [5, -11, -4],
      [30, 0, -30],
    ],
  ];
  // The threads visit the same four centres as the eggs, in the same order; a lobe that is moved
  // needs its thread point moved too.
  const lobes = () =>
    melt(
      1,
      egg([-3, 1.4, 0], [1.9, 2.2, 1.7]),
      egg([0.6, 2.9, 0], [2, 1.6, 1.6]),
      egg([2.4, -0.9, 0], [1.7, 2.1, 1.7]),
      egg([-1, -3, 0], [1.7, 1.3, 1.4]),
      // Threads tie the lobes together.
      rods([
        [-3, 1.4, 0, 0.4],
        [0.6, 2.9, 0, 0.4],
        [2.4, -0.9, 0, 0.4],
        [-1, -3, 0, 0.4],
      ]),
    );
  // The index also sets the middle turn of each platelet, 0, 50 and 100, so that they don't lie
  // parallel.
  const platelets: Point[] = [
    [-7.4, 2.2, 4],
    [7, 5.4, 3],
    [0.4, -8, 4],
  ];
  // The cluster's centre is about 7.6 from the origin and its beads reach at most 1.4 from there,
  // so it lies just against the neutrophil of radius 6 without sinking in.
  const cocci: Point[] = around(9).map(([x, y, z]) => [5.8 + x * 0.8, -3.6 + y * 0.9, 3.4 + z * 0.8]);
  return group(
    "blood",
    "Blood cells",
    "Haemocyti",
    part("erythrocytes", "Erythrocytes", "Erythrocyti", "red-cell", () =>
      joined(red.map(([place, turn]) => surface(placed(disc, place, turn), 0.35))),
    ),
    part(
      "neutrophil",
      "Neutrophil",
      "Granulocytus neutrophilus",
      "coat",
      solid(() => rough(ball([0, 0, 0], 6), 0.3, 1.4), 0.35),
    ),
    part("neutrophil-nucleus", "Lobed nucleus", "Nucleus segmentatus", "nucleus", solid(lobes, 0.3)),
    part(
      "lymphocyte",
      "Lymphocyte",
      "Lymphocytus",
      // Its round nucleus fills nearly the whole cell.
      "nucleus",
      solid(() => rough(ball([12.5, -3, -1], 3.8), 0.3, 0.7), 0.22),
    ),
    part("platelets", "Platelets", "Thrombocyti", "gland", () =>
      joined(
        platelets.map((place, i) => surface(rough(egg(place, [1.3, 0.5, 1.1], [60, i * 50, 20]), 0.12, 0.6), 0.16)),
      ),
    ),
    part("staphylococci", "Staphylococci", "Staphylococci", "microbe", () => beads(0.5, cocci)),
  );
}

function blastocyst(): Group {
  // Keeps what lies behind z = 0.5, which opens the sphere towards the viewer. Wall and shell both
  // pass through it, so their cut faces are level.
  const opened = (shape: Shape): Shape => within(shape, (_x, _y, z) => z - 0.5, 0.2);
  // Balls centred further forward than 0.25 × 7.4 = 1.85 are skipped, as they would lie almost
  // wholly in front of the cut.
  const wall = () =>
    melt(
      0.3,
      ...around(90)
        .filter(([, , z]) => z < 0.25)
        .map((way) => ball(scale(way, 7.4), 1.75)),
    );
  // The balls reach out to 7.4 + 1.75 = 9.15, which would poke through the zona, whose inside is
  // at 8.6. They are therefore trimmed to 8.5 before the cavity of 6.6 is carved. The cut comes
  // last, so it goes through the finished wall.
  const hollow = () => opened(carve(within(wall(), ball([0, 0, 0], 8.5).at, 0.4), 0.5, ball([0, 0, 0], 6.6)));
  // Every third cell is kept nearer the middle, which fills the clump instead of leaving a shell.
  // The clump lies high in the cavity, and its sides sag: a direction with x = 1 and y = 0 gives a
  // height of 4.2 - 0.8 = 3.4.
  const mass = around(22).map(([x, y, z], i): Point => [
    x * (i % 3 ? 3 : 1.6),
    4.2 + y * 1.3 - x * x * 0.8,
    z * 1.7 - 1.2,
  ]);
  const zona = () => opened(carve(ball([0, 0, 0], 9.5), 0.1, ball([0, 0, 0], 8.6)));
  return group(
    "blastocyst",
    "Blastocyst",
    "Blastocystis",
    part("zona-pellucida", "Zona pellucida", "Zona pellucida", "coat", solid(zona, 0.35)),
    part("trophoblast", "Trophoblast", "Trophoblastus", "stomach", solid(hollow, 0.28)),
    part("embryoblast", "Embryoblast", "Embryoblastus", "nucleus", () => beads(1.15, mass)),
  );
}

function skinBlock(): Group {
  // Height of the border between epidermis and dermis, from 3.55 to 4.25. It is the lower bound of
  // one layer and the upper bound of the other, so the two fit with no gap; `floor` does the same
  // for dermis and fat.
  const ridges = (x: number, z: number): number => 3.9 + 0.35 * Math.sin(x * 3) * Math.cos(z * 3);
  const floor = (x: number, z: number): number => -2.6 + 0.6 * noise(x * 0.4, 0, z * 0.4);
  // Returns a builder, which is why the fat calls the result once more before roughening it. The
  // field is negative between the two heights. A difference in height overstates the distance to a
  // sloping surface: the ridges' steepest slope is 1.05, and 1 / √(1 + 1.05²) is about 0.69, hence
  // the factor 0.7. The block's front face is z = 0, where the embedded parts are placed so that
  // they show.
  const layer = (from: (x: number, z: number) => number, to: (x: number, z: number) => number) => () =>
    within(block([0, -0.8, -4], [9, 6, 4], 0.1), (x, y, z) => Math.max(from(x, z) - y, y - to(x, z)) * 0.7, 0.05);
  // The loops climb 0.06 per point while their width shrinks from 1 to about 0.58. The last point
  // comes out near (5.7, -0.2), just below the start of `duct`, so the two lists join into one
  // tube in that order.
  const coil = Array.from({ length: 26 }, (_, i) => [
    5.4 + Math.cos(i * 1.3) * (1 - i / 60),
    -2.3 + i * 0.06 + Math.sin(i * 1.3) * 0.7,
    0.15 + Math.sin(i * 0.9) * 0.25,
    0.2,
  ]);
  // Ends at 5.2, just above the epidermis at 5.1, so that the duct opens on the surface.
  const duct = [
    [5.6, 1, 0, 0.16],
    [5.3, 3, 0, 0.15],
    [5.7, 4.2, 0, 0.13],
    [5.4, 5.2, 0, 0.13],
  ];
  // The front of the sheath is near z = 0.6 at its lower end, where the hair shaft also starts;
  // further back, the hair would vanish inside it.
  const follicle = () =>
    melt(
      0.5,
      rods([
        [-4.4, -1.6, -0.2, 0.8],
        [-1.9, 4.6, -0.3, 0.62],
      ]),
      ball([-4.6, -2, -0.1], 1.1),
    );
  // The neck ends at (-2.4, 3), inside the follicle, whose axis at that height is near x = -2.5.
  // Without it the gland would stand apart.
  const gland = () =>
    melt(
      0.15,
      ...around(7).map(([x, y, z]) => ball([-1.2 + x * 0.6, 2 + y * 0.6, z * 0.3], 0.5)),
      rods([
        [-1.4, 2.3, 0, 0.3],
        [-2.4, 3, 0, 0.2],
      ]),
    );
  /** A vessel through the dermis with one limb of each capillary loop, which turns right under the epidermis. */
  const vessel = (y: number, aside: number) => () =>
    joined([
      tube(
        [-9, -6, -3, 0, 3, 6, 9].map((x, i) => [x * 0.98, y + (i % 2) * 0.2, 0, 0.2]),
        { sides: 10 },
      ),
      ...[-7.8, -6.4, 0.8, 2.2, 3.6, 7.4].map((x) =>
        tube(
          [
            [x + aside, y, 0, 0.1],
            [x + aside, 2.6, 0, 0.08],
            [x + aside * 0.8, 3, 0, 0.07],
            [x, 3.2, 0, 0.07],
          ],
          { sides: 6 },
        ),
      ),
    ]);
  // Arteriole and venule pass opposite values of `aside`, yet both end each limb at (x, 3.2, 0),
  // so the two limbs meet as one loop. That height stays below the lowest ridge at 3.55.
  return group(
    "skin-block",
    "Layers of the skin",
    "Strata cutis",
    part(
      "epidermis",
      "Epidermis",
      "Epidermis",
      "lip-light",
      solid(
        layer(ridges, () => 5.1),
        0.2,
      ),
    ),
    part("dermis", "Dermis", "Dermis", "brain", solid(layer(floor, ridges), 0.24)),
    part(
      "subcutis",
      "Subcutaneous fat",
      "Tela subcutanea",
      "fat",
      solid(() => rough(layer(() => -6.6, floor)(), 0.14, 0.8), 0.26),
    ),
    part("hair-follicle", "Hair follicle", "Folliculus pili", "gullet", solid(follicle, 0.16)),
    part("hair-shaft", "Hair", "Pilus", "hair", () =>
      tube(
        [
          [-4.5, -1.7, 0.6, 0.34],
          [-1.9, 4.8, 0.25, 0.24],
          [0.2, 8.6, 0, 0.1],
        ],
        { sides: 10 },
      ),
    ),
    part("sebaceous-gland", "Sebaceous gland", "Glandula sebacea", "gland", solid(gland, 0.11)),
    part("arrector-pili", "Arrector pili", "Musculus arrector pili", "muscle", () =>
      tube(
        [
          [-3.4, -0.2, 0, 0.15],
          [-0.6, 0.8, 0.05, 0.36],
          [1.8, 3.4, 0, 0.14],
        ],
        { sides: 10 },
      ),
    ),
    part("sweat-gland", "Sweat gland", "Glandula sudorifera", "second-protein", () =>
      tube([...coil, ...duct], { sides: 8, step: 0.15 }),
    ),
    part("skin-arteriole", "Arteriole", "Arteriola", "artery", vessel(-1.1, -0.3)),
    part("skin-venule", "Venule", "Venula", "vein", vessel(-1.8, 0.3)),
  );
}

function narrowedArtery(): Group {
  // Thickness of the plaque along the vessel: 4 at the middle and about 1.5 at 4.6 to either side.
  const bulge = (x: number): number => 4 * Math.exp(-((x / 4.6) ** 2));
  // Negative in the open channel. Its centre rises by half the bulge while its radius shrinks by
  // the same half, so the upper edge stays at y = 3 and only the lower one moves: at x = 0 the
  // channel runs from 1 to 3.
  const lumen = (x: number, y: number, z: number): number => Math.hypot(y - bulge(x) / 2, z * 0.95) - 3 + bulge(x) / 2;
  /** The half behind the cut; outer layers are shorter, as in a drawing. */
  const half = (at: Shape["at"], length: number) =>
    solid(() => within(block([0, 0, -2.8], [length, 5.6, 2.8], 0.1), at, 0.1), 0.2);
  // Ignores x, so the outer coats stay straight tubes. The coats share their radii, 4.5 and 3.5,
  // and so touch without overlapping.
  const ring = (inner: number, outer: number) => (_x: number, y: number, z: number) =>
    Math.max(inner - Math.hypot(y, z), Math.hypot(y, z) - outer);
  // Stays 0.7 away from the channel and within 3.05 of the axis. Both can hold only where the
  // bulge exceeds 0.65, up to about 6.2 from the middle, so the core tapers off by itself. The
  // intima subtracts this same field, which leaves a cap over the core.
  const core = (x: number, y: number, z: number) => Math.max(lumen(x, y, z) * -1 + 0.7, Math.hypot(y, z) - 3.05);
  return group(
    "narrowed-artery",
    "Artery with a plaque",
    "Arteria cum atheromate",
    part("tunica-adventitia", "Tunica adventitia", "Tunica externa", "gullet", half(ring(4.5, 5.2), 10)),
    part("tunica-media", "Tunica media", "Tunica media", "heart-muscle", half(ring(3.5, 4.5), 11.2)),
    part(
      "tunica-intima",
      "Tunica intima",
      "Tunica intima",
      "brain",
      half((x, y, z) => Math.max(-lumen(x, y, z), Math.hypot(y, z) - 3.5, -core(x, y, z)), 12.4),
    ),
    part("lipid-core", "Lipid core of the plaque", "Atheroma", "fat", half(core, 8)),
  );
}

function tumour(): Group {
  // Only the even cells of `lump` draw from this stream, in index order, so another draw before or
  // between them reshapes the lump.
  const next = randomStream("tumour");
  // Odd cells lie on a shell of 3.6, even ones at a drawn depth from 2.6 on; then the whole is
  // stretched and centred at (0, 0.6, -1).
  const lump = around(60).map((way, i): Point => {
    const [x, y, z] = scale(way, i % 2 ? 3.6 : 2.6 + next());
    return [x * 1.1, y * 1.15 + 0.6, z * 0.8 - 1];
  });
  // Four rows of eleven, from -10.5 to 10.5 in x and going back from z = 0. The step of 2.1 leaves
  // 0.1 between cells 2 wide.
  const cells = Array.from({ length: 44 }, (_, i): Point => [((i % 11) - 5) * 2.1, 2, -Math.floor(i / 11) * 2.1]);
  const cell = () => surface(block([0, 0, 0], [1, 1.7, 1], 0.55), 0.25);
  // Starts on the large vessel at twice `x` and narrows as it climbs to `x`, so the branches
  // converge and end within the lump.
  const branch = (x: number) =>
    tube(
      [
        [x * 2, -6.4, 0, 0.4],
        [x * 1.5, -4.8, 0.8, 0.3],
        [x, -2.6, 1.2, 0.16],
      ],
      { sides: 8 },
    );
  return group(
    "tumour",
    "Carcinoma",
    "Carcinoma",
    part("epithelium", "Normal epithelium", "Epithelium", "stomach", () => {
      // Places within 4 of (0, -1) in x and z are left to the lump. That drops the three middle
      // columns in the first three rows, 9 cells, and leaves 35.
      const one = cell();
      return joined(cells.filter(([x, , z]) => Math.hypot(x, z + 1) > 4).map((place) => moved(one, place)));
    }),
    part(
      "basement-membrane",
      "Basement membrane",
      "Membrana basalis",
      "cartilage",
      solid(() => carve(block([0, 0, -3.1], [11.8, 0.3, 4.3], 0.2), 0.2, ball([0, 0, -0.5], 4)), 0.2),
    ),
    part("cancer-cells", "Cancer cells", "Cellulae carcinomatosae", "nucleus", () => beads(1.15, lump)),
    part("tumour-vessels", "New blood vessels", "Vasa nova", "artery", () =>
      joined([
        tube(
          [
            [-11, -6.8, 0, 0.7],
            [0, -6.4, 0, 0.7],
            [11, -6.9, 0, 0.7],
          ],
          { sides: 14, cut: [true, true] },
        ),
        ...[-2.4, 0.3, 2.2].map(branch),
      ]),
    ),
  );
}

function mastCell(): Group {
  // A unit direction from an angle in the picture plane and a height towards the viewer. `z` must
  // lie between -1 and 1, or the root gives NaN.
  const way = (degrees: number, z: number): Point => {
    const [angle, flat] = [(degrees * Math.PI) / 180, Math.sqrt(1 - z * z)];
    return [Math.cos(angle) * flat, Math.sin(angle) * flat, z];
  };
  // An allergen binds two neighbours: only that makes the cell release its histamine.
  const bridges = [way(28, 0.1), way(100, -0.2), way(172, 0.15), way(322, 0.2)];
  // The angles repeat those of `bridges` in the same order, because the index fetches the matching
  // z. For 28 the antibodies stand at 18 and 38; the nearer arm of each ends about 0.7 from the
  // allergen's centre, inside its radius of 0.75.
  const bridged = [28, 100, 172, 322].flatMap((at, i) => [-10, 10].map((aside) => way(at + aside, bridges[i][2])));
  const free = [way(65, 0.4), way(136, 0.3), way(208, -0.1), way(232, 0.4), way(262, 0), way(288, -0.3)];
  /** Y-shaped, with its stem on the cell. */
  const antibody = ([x, y, z]: Point): Mesh[] =>
    [-1, 1].map((arm) =>
      tube(
        [
          [...scale([x, y, z], 5.8), 0.24],
          [...scale([x, y, z], 7.2), 0.24],
          [x * 8.3 - y * arm * 0.8, y * 8.3 + x * arm * 0.8, z * 8.3, 0.22],
        ],
        { sides: 8 },
      ),
    );
  // Depths of 3.4, 4.2 and 5 keep the granules between the nucleus and the membrane. The filter
  // clears those in front of the nucleus, so it can be seen. Within this chain `way` is a
  // direction and hides the function above.
  const granules = around(70)
    .map((way, i) => scale(way, 3.4 + (i % 3) * 0.8))
    .filter(([x, y, z]) => z < 1 || Math.hypot(x, y) > 2.6);
  return group(
    "mast-cell",
    "Mast cell",
    "Mastocytus",
    part(
      "mast-cell-membrane",
      "Cell membrane",
      "Plasmalemma",
      "coat",
      solid(() => rough(ball([0, 0, 0], 6), 0.2, 1.8), 0.35),
    ),
    part(
      "mast-cell-nucleus",
      "Nucleus",
      "Nucleus",
      "protein",
      solid(() => egg([0, 0, 0], [2.4, 2, 2]), 0.3),
    ),
    part("histamine-granules", "Granules with histamine", "Granula mastocyti", "nucleus", () => beads(0.55, granules)),
    part("ige-antibodies", "IgE antibodies", "Immunoglobulina E", "second-protein", () =>
      joined([...bridged, ...free].flatMap(antibody)),
    ),
    part("allergens", "Allergen", "Allergenum", "nerve", () =>
      beads(
        0.75,
        bridges.map((middle) => scale(middle, 8.5)),
      ),
    ),
  );
}

/**
 * Each call runs every builder again and returns a new tree.
 */
export const specimens = (): Group =>
  group(
    "specimens",
    "Tissues and cells",
    "Textus et cellulae",
    pump(),
    blood(),
    blastocyst(),
    skinBlock(),
    narrowedArtery(),
    tumour(),
    mastCell(),
    clinical(),
  );
