/** Vessels are drawn as lines of places with a radius. */
import { joined } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { tube } from "../../shapes/sweep.ts";
import { pair, part } from "../parts.ts";
import type { Part } from "../parts.ts";

/** Branches of one vessel: [x, y, z, radius] points each. */
export type Lines = readonly (readonly (readonly number[])[])[];
export type Row = readonly [id: string, name: string, latin: string, ...Lines];

export const drawn = (lines: Lines) => (): Mesh =>
  joined(
    lines.map((line) =>
      tube(
        line.map(([x, y, z, r]) => [x, y, z, Math.max(r, 0.05)]),
        { step: 1.2 },
      ),
    ),
  );

export const both = (tissue: string, rows: readonly Row[]): Part[] =>
  rows.flatMap(([id, name, latin, ...lines]) => pair(id, name, latin, "f", tissue, drawn(lines)));

export const single = (tissue: string, rows: readonly Row[]): Part[] =>
  rows.map(([id, name, latin, ...lines]) => part(id, name, latin, tissue, drawn(lines)));
