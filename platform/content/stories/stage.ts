/** A story's structures with their made shapes: what a chapter shows of them, and where its pins sit. */
import { type Group, isGroup, objectIdOf, type Part } from "../anatomy/parts.ts";
import type { Point } from "../shapes/vectors.ts";
import type { Camera } from "./camera.ts";
import type { Spot } from "./sight.ts";
import type { Surfaces } from "./surfaces.ts";

export interface Stage {
  /** Object ids begin with it and a hyphen. */
  owner: string;
  tree: Group;
  surfaces: Surfaces;
}

export interface Paint {
  opacity?: number;
  /** Multiplies the tissue's colour. */
  tint?: Point;
}

export interface Setting {
  camera: Camera;
  /** Objects to show or hide; children follow their parents unless they are named themselves. */
  show: Record<string, boolean>;
  paint?: Readonly<Record<string, Paint>>;
}

export interface PinPlan {
  /** Without a side, the pin goes to the side that shows better. */
  part: string;
  /** The landmark that the pin names, where the part is larger than that. */
  near?: Point;
}

export function shownParts({ owner, tree }: Stage, { show, paint = {} }: Setting): (Paint & { part: Part })[] {
  const visit = (node: Part | Group, above: boolean, inherited: Paint): (Paint & { part: Part })[] => {
    const id = objectIdOf(owner, node.id);
    const [shown, look] = [show[id] ?? above, { ...inherited, ...paint[id] }];
    if (isGroup(node)) return node.children.flatMap((child) => visit(child, shown, look));
    return shown ? [{ part: node, ...look }] : [];
  };
  return visit(tree, false, {});
}

const NOWHERE: Omit<Spot, "part"> = {
  primitiveIndex: 0,
  barycentric: [1, 0, 0],
  pos: [0, 0, 0],
  dir: [0, 0, 1],
  screen: [0, 0],
};

/** A place for each pin on its own structure, as the setting shows it. A pin without one is a fault of `where`. */
export function placePins(stage: Stage, setting: Setting, pins: readonly PinPlan[], where: string): Spot[] {
  if (!pins.length) return [];
  const opaque = shownParts(stage, setting).flatMap(({ part, opacity = 1 }) => (opacity < 1 ? [] : part));
  const sight = stage.surfaces.sight(setting.camera, opaque);
  return pins.map(({ part, near }) => {
    const spot = sight.spot([part, `left-${part}`, `right-${part}`], near);
    if (!spot) stage.surfaces.faults.push(`${where}: ${part} can't be seen${near ? ` at ${near.join(", ")}` : ""}`);
    return spot ?? { ...NOWHERE, part };
  });
}

/** Pixels of the view that tags are laid out for, and between two tags on one side. */
const VIEW_HEIGHT = 760;
const TAG_SPACING = 46;
/** Height of a view that has to hold all tags though it is no wider than high: the studio's on a small laptop. */
const SMALL_VIEW = 580;
const SHORTEST_WIRE = 18;

/** What is left between a tag's outer end and the edge of a small view, with the shortest wire. */
const roomBeside = (side: number, x: number, tagWidth: number): number =>
  SMALL_VIEW / 2 - 10 - side * x * SMALL_VIEW - SHORTEST_WIRE - tagWidth;

/** Shortens a wire until the tag stays inside a small view. */
export function fitWire(length: number, { screen }: Spot, tagWidth: number): number {
  const room = roomBeside(Math.sign(length), screen[0], tagWidth);
  return Math.sign(length) * Math.min(Math.abs(length), SHORTEST_WIRE + Math.max(0, Math.round(room)));
}

/** From each pin to its tag in pixels: outwards, and apart where two tags would meet. */
export function tagOffsets(spots: readonly Spot[], tagWidths: readonly number[]): [number, number][] {
  const offsets = spots.map((): [number, number] => [0, 0]);
  const byX = spots.map(({ screen }, i) => ({ i, x: screen[0] * VIEW_HEIGHT, y: screen[1] * VIEW_HEIGHT }));
  byX.sort((a, b) => a.x - b.x);
  // Pins near the middle go to whichever side has fewer.
  const [surelyLeft, maybeLeft] = [-60, 60].map((limit) => byX.filter(({ x }) => x < limit).length);
  const leftCount = Math.max(surelyLeft, Math.min(maybeLeft, byX.length >> 1));
  const sideOf = byX.map(({ i }, place) => {
    const side = place < leftCount ? -1 : 1;
    // A long title that doesn't fit beside the model goes over it.
    const [room, other] = [side, -side].map((way) => roomBeside(way, spots[i].screen[0], tagWidths[i]));
    return room < 0 && other > room ? -side : side;
  });
  for (const side of [-1, 1]) {
    let last = -Infinity;
    for (const { i, x, y } of byX.filter((_, place) => sideOf[place] === side).sort((a, b) => a.y - b.y)) {
      last = Math.max(y - 24, last + TAG_SPACING);
      const length = side * Math.max(50, Math.min(140, 170 - side * x));
      offsets[i] = [fitWire(Math.round(length), spots[i], tagWidths[i]), Math.round(last - y)];
    }
  }
  return offsets;
}
