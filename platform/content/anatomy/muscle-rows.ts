/** How muscles are written down: a table row each, made into a pair of parts. */
import { melt } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import { muscle } from "../shapes/sweep.ts";
import type { MuscleOptions } from "../shapes/sweep.ts";
import type { Point } from "../shapes/vectors.ts";
import { headForm } from "./head-form.ts";
import { pair } from "./parts.ts";
import type { Part } from "./parts.ts";
import { bodyForm } from "./skin.ts";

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

/** How thick skin and fat lie over the muscles. */
export const SKIN = 0.55;
