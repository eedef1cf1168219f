/** How muscles are written down: a table row each, made into a pair of parts. */
import { melt } from "../../shapes/field.ts";
import type { Distance, Shape } from "../../shapes/field.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { muscle, sheet } from "../../shapes/sweep.ts";
import type { ByPlace, MuscleOptions } from "../../shapes/sweep.ts";
import { clamp } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { bodyForm } from "../body-form.ts";
import { headForm } from "../head-form.ts";
import { pair } from "../parts.ts";
import type { Part } from "../parts.ts";

type Fibre = readonly Point[];
/** Name, Latin name, measures, then the guide fibres from origin to insertion. */
export type Row = readonly [id: string, name: string, latin: string, options: MuscleOptions, ...fibres: Fibre[]];

let outlines: { body: Shape; head: Shape } | undefined;
export const outline = (): { body: Shape; head: Shape } =>
  (outlines ??= { body: melt(2, bodyForm(), headForm()), head: headForm() });

export const rows = (list: readonly Row[], form: "body" | "head" = "body"): Part[] =>
  list.flatMap(([id, name, latin, options, ...fibres]) =>
    pair(id, name, latin, "m", "muscle", () => muscle(outline()[form], fibres, options)),
  );

/**
 * The muscle with its texture laid by place, for tendons that don't follow its ends: `inside` tells how many
 * centimetres within the red flesh a place lies.
 */
export function fleshed(mesh: Mesh, inside: Distance): Mesh {
  const uvs = mesh.uvs.slice();
  for (let i = 0; i < uvs.length / 2; i++) {
    const [x, y, z] = mesh.positions.subarray(i * 3, i * 3 + 3);
    uvs[i * 2 + 1] = flesh(inside(x, y, z));
  }
  return { ...mesh, uvs };
}

const flesh = (inside: number): number => clamp(0.14 + inside * 0.06, 0, 0.5);

/**
 * A thin muscle: `at` gives its place across (u) and along (v), both from 0 to 1, and `texture` which fibre runs
 * there and how many centimetres within the red flesh the place lies.
 */
export function fleshSheet(
  at: (u: number, v: number) => Point,
  half: ByPlace,
  across: number,
  along: number,
  texture: (u: number, v: number) => readonly [fibre: number, inside: number],
): Mesh {
  const mesh = sheet(at, half, across, along);
  const uvs = mesh.uvs.slice();
  const row = 2 * (across + 1);
  for (let i = 0; i < uvs.length / 2; i++) {
    const place = i % row;
    const u = place <= across ? place : row - 1 - place;
    const [fibre, inside] = texture(u / across, Math.floor(i / row) / along);
    uvs.set([fibre, flesh(inside)], i * 2);
  }
  return { ...mesh, uvs };
}

/** How thick skin and fat lie over the muscles. */
export const SKIN = 0.55;
