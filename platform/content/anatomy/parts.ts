/** How the body is written down: named parts in a tree, each with its tissue and its shape. */
import { surface } from "../shapes/surface.ts";
import type { Shape } from "../shapes/field.ts";
import type { Mesh } from "../shapes/mesh.ts";

/** One shape that the maker builds. A mirrored part takes the right side from the left one's. */
export interface Recipe {
  id: string;
  make: () => Mesh;
}

export interface Part {
  /** Unique in the body; the name of its geometry begins with it. */
  id: string;
  /** The id without its side. */
  kind: string;
  name: string;
  latin: string;
  tissue: string;
  recipe: Recipe;
  mirrored: boolean;
}

export interface Group {
  id: string;
  name: string;
  latin: string;
  children: (Part | Group)[];
}

/** The id that stories know a node by: its library's name, a hyphen, and its own id, which holds no further hyphen. */
export const objectIdOf = (owner: string, id: string): string => `${owner}-${id.replaceAll("-", "_")}`;

export const isGroup = (node: Part | Group): node is Group => "children" in node;

export const group = (
  id: string,
  name: string,
  latin: string,
  ...children: (Part | Group | (Part | Group)[])[]
): Group => ({
  id,
  name,
  latin,
  children: children.flat(),
});

export const part = (id: string, name: string, latin: string, tissue: string, make: () => Mesh): Part => ({
  id,
  kind: id,
  name,
  latin,
  tissue,
  recipe: { id, make },
  mirrored: false,
});

const SIDES: Record<string, readonly [string, string]> = {
  m: ["sinister", "dexter"],
  f: ["sinistra", "dextra"],
  n: ["sinistrum", "dextrum"],
};

/** Latin nouns whose side stands in the plural, or in the genitive for a head of a muscle. */
const MANY = [
  [/^(?:Musculi|Nervi|Tendines|Ungues|Nodi|Caput) /, ["sinistri", "dextri"]],
  [/^(?:Arteriae|Venae) /, ["sinistrae", "dextrae"]],
] as const;

/**
 * A structure on both sides of the body; `gender` is that of the Latin noun. Where the right one isn't the left one's
 * mirror image, `makeRight` makes it as it would be on the left.
 */
export function pair(
  id: string,
  name: string,
  latin: string,
  gender: "m" | "f" | "n",
  tissue: string,
  make: () => Mesh,
  makeRight?: () => Mesh,
): Part[] {
  const recipes = [{ id, make }, makeRight ? { id: `right-${id}`, make: makeRight } : { id, make }];
  const sides = MANY.find(([noun]) => noun.test(latin))?.[1] ?? SIDES[gender];
  const lower = name.startsWith("Achilles") ? name : name[0].toLowerCase() + name.slice(1);
  return [false, true].map((mirrored) => ({
    id: `${mirrored ? "right" : "left"}-${id}`,
    kind: id,
    name: `${mirrored ? "Right" : "Left"} ${lower}`,
    latin: `${latin} ${sides[mirrored ? 1 : 0]}`,
    tissue,
    recipe: recipes[Number(mirrored)],
    mirrored,
  }));
}

/** A shape as a maker of its surface; `step` is the size of the triangles in centimetres. */
export const solid = (make: () => Shape, step: number) => (): Mesh => surface(make(), step);

export function partsOf(node: Part | Group): Part[] {
  return isGroup(node) ? node.children.flatMap(partsOf) : [node];
}
