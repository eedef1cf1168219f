/** The valves and what holds them. `squeeze` runs from 0 at rest to 1 while the ventricles contract. */
import { melt, onSurface, rods, within } from "../../shapes/field.ts";
import { joined, type Mesh } from "../../shapes/mesh.ts";
import { surface } from "../../shapes/surface.ts";
import { sheet, tube } from "../../shapes/sweep.ts";
import { add, cross, length, mix, type Point, scale, sideways, subtract } from "../../shapes/vectors.ts";
import { AORTIC, form, inHeart, MITRAL, type Opening, PULMONARY, TO_APEX, TO_LEFT, TRICUSPID } from "./heart-form.ts";

const THICKNESS = 0.03;

/** A place at an opening: degrees round it from the heart's left, a share of its radius, and the way downstream. */
function round({ center, flow, radius }: Opening, degrees: number, share: number, downstream: number): Point {
  const u = sideways(TO_LEFT, flow);
  const angle = (degrees * Math.PI) / 180;
  const out = add(scale(u, Math.cos(angle)), scale(cross(flow, u), Math.sin(angle)));
  return add(center, add(scale(out, radius * share), scale(flow, downstream)));
}

const bent = (from: Point, control: Point, to: Point, t: number): Point =>
  mix(mix(from, control, t), mix(control, to, t), t);
const arch = (u: number): number => Math.sin(Math.PI * u);

/** From and to in degrees, and how far it hangs into the ventricle. */
type Leaflet = readonly [number, number, number];

const INLETS = {
  mitral: {
    opening: MITRAL,
    leaflets: [
      [35, 195, 1.75],
      [195, 395, 1.25],
    ] as readonly Leaflet[],
    /** Foot and tip of each papillary muscle. */
    muscles: [
      [inHeart(5.6, 3.1, -0.1), inHeart(3.2, 3.1, 0.15)],
      [inHeart(5.6, 1.2, -1.6), inHeart(3.2, 1.5, -0.9)],
    ],
  },
  tricuspid: {
    opening: TRICUSPID,
    leaflets: [
      [-60, 55, 1.15],
      [55, 190, 1.5],
      [190, 300, 1.25],
    ] as readonly Leaflet[],
    muscles: [
      [inHeart(5, -2.9, -0.3), inHeart(3.2, -2.9, 0)],
      [inHeart(4.4, -2, -1.8), inHeart(3, -2.2, -1.1)],
      [inHeart(3.9, -0.9, 0.2), inHeart(2.8, -1.45, 0.35)],
    ],
  },
};

/** A leaflet's place from its ring (v = 0) to its free edge; shut, the free edges meet in lines from the middle. */
function onLeaflet(opening: Opening, [from, to, hang]: Leaflet, squeeze: number, u: number, v: number): Point {
  const degrees = from + (to - from) * u;
  const reach = 0.3 + (hang - 0.3) * Math.max(arch(u), 0) ** 0.6 * (1 + 0.07 * Math.cos(u * 8 * Math.PI));
  const open = round(opening, degrees, 0.92 - 0.3 * arch(u), reach);
  const seam = round(opening, u < 0.5 ? from : to, 0.9 * Math.abs(2 * u - 1), 0.3 + 0.45 * arch(u));
  const edge = mix(open, mix(seam, open, 0.05), squeeze);
  const ring = round(opening, degrees, 1, 0);
  const belly = add(mix(ring, edge, 0.6), scale(opening.flow, -(0.15 + 0.2 * squeeze) * reach));
  return bent(ring, belly, edge, v);
}

function ringOf(opening: Opening, downstream: (degrees: number) => number, radius: number): Mesh {
  const line = Array.from({ length: 49 }, (_, i) => [...round(opening, i * 7.5, 1, downstream(i * 7.5)), radius]);
  return tube(line, { sides: 7, step: 0.2 });
}

export const inletValve = (name: keyof typeof INLETS, squeeze = 0): Mesh => {
  const { opening, leaflets } = INLETS[name];
  const sheets = leaflets.map((leaflet) =>
    sheet((u, v) => onLeaflet(opening, leaflet, squeeze, u, v), THICKNESS, 24, 7),
  );
  return joined([...sheets, ringOf(opening, () => 0, 0.11)]);
};

/** Three pockets in a crown-shaped ring; they lie against the wall while blood leaves. */
export function outletValve(name: "aortic" | "pulmonary", squeeze = 0): Mesh {
  const opening = name === "aortic" ? AORTIC : PULMONARY;
  const crown = (degrees: number): number => 0.55 - 1.05 * Math.abs(arch(degrees / 120)) ** 0.7;
  const pocket = (from: number) => (u: number, v: number) => {
    const degrees = from + 120 * u;
    const seam = round(opening, u < 0.5 ? from : from + 120, Math.abs(2 * u - 1), 0.56 - 0.22 * arch(u));
    const open = round(opening, degrees, 0.98 - 0.2 * arch(u), 0.62);
    const edge = mix(mix(seam, open, 0.07), open, squeeze);
    const bottom = add(edge, scale(opening.flow, (crown(degrees) - 0.5) * (1 - 0.4 * squeeze)));
    return bent(round(opening, degrees, 1, crown(degrees)), bottom, edge, v);
  };
  return joined([...[0, 120, 240].map((from) => sheet(pocket(from), THICKNESS, 16, 8)), ringOf(opening, crown, 0.08)]);
}

/** Each runs from the free edge of a leaflet to the nearest papillary muscle. */
export function chordae(squeeze = 0): Mesh {
  const cords = Object.values(INLETS).flatMap(({ opening, leaflets, muscles }) =>
    leaflets.flatMap((leaflet) =>
      [0.1, 0.24, 0.38, 0.62, 0.76, 0.9].map((u) => {
        const away = (tip: Point): number => length(subtract(tip, onLeaflet(opening, leaflet, 0, u, 1)));
        const [tip] = muscles.map(([, end]) => end).sort((a, b) => away(a) - away(b));
        // One long step gives the same number of rings however the cord lies.
        return tube(
          [
            [...tip, 0.055],
            [...onLeaflet(opening, leaflet, squeeze, u, 0.96), 0.035],
          ],
          { sides: 5, step: 9 },
        );
      }),
    ),
  );
  return joined(cords);
}

/** Their feet spread out and sink into the wall. */
export function papillaryMuscles(): Mesh {
  const cones = Object.entries(INLETS).flatMap(([name, { muscles }]) =>
    muscles.map(([near, tip]) => {
      const [room, size] = name === "mitral" ? [form().leftRoom, 0.68] : [form().rightRoom, 0.42];
      const foot = onSurface(room, near, 0);
      const toe = onSurface(room, add(foot, scale(TO_APEX, 1.3)), 0);
      const ridge = rods([
        [...toe, size * 0.35],
        [...foot, size],
        [...mix(foot, tip, 0.55), size * 0.8],
        [...tip, size * 0.42],
      ]);
      return within(ridge, (x, y, z) => room.at(x, y, z) - 0.2);
    }),
  );
  return surface(melt(0.1, ...cones), 0.13);
}

/** Parts that change their own shape with the beat, by their ids. */
export const POSES: Readonly<Record<string, ((squeeze: number) => Mesh) | undefined>> = {
  "mitral-valve": (squeeze) => inletValve("mitral", squeeze),
  "tricuspid-valve": (squeeze) => inletValve("tricuspid", squeeze),
  "aortic-valve": (squeeze) => outletValve("aortic", squeeze),
  "pulmonary-valve": (squeeze) => outletValve("pulmonary", squeeze),
  "chordae-tendineae": chordae,
};
