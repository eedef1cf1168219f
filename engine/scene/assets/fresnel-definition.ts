/*
 * Turns fresnel records of material JSON into the form that materials take, one function for plain
 * numbers and one for colours. Both give undefined for an absent record, check its blend mode and
 * then build one of two shapes. Gradient stops, when present, replace power, edge and centre
 * altogether; otherwise those members are copied, with defaults if the caller names an edge.
 */
import type { ColorFresnel, ValueFresnel } from "../materials";
import { colorArray, type FresnelDefinition } from "./material-definition";

type FresnelMode = ValueFresnel["blendMode"];

/** Checks a fresnel record; the mode stays absent when it isn't given. */
function readMode(name: string, { blendMode }: FresnelDefinition): { blendMode?: FresnelMode } {
  // JSON null counts as absent too, which leaves the callers free to put "multiply".
  if (blendMode == null) return {};
  if (blendMode === "add" || blendMode === "multiply") return { blendMode };
  throw new Error(`Fresnel (${name}) has invalid blend mode: ${blendMode}`);
}

/** With an `edge`, missing members get defaults: that edge, and 1 − `edge` as the centre. */
export function valueFresnel(
  name: string,
  definition: FresnelDefinition | undefined,
  edge?: number,
): ValueFresnel | undefined {
  if (!definition) return undefined;
  const { gradientStops, ...given } = definition;
  const mode = readMode(name, definition);
  if (gradientStops) {
    const stops = gradientStops.map(({ value = 0, position, power }) => ({ value, position, power }));
    return { blendMode: "multiply", ...mode, gradientStops: stops };
  }
  const defaults = edge === undefined ? {} : { power: 1, edge, center: 1 - edge };
  // Given members come after the defaults and win: { power: 2 } with edge 0 becomes power 2, edge
  // 0, center 1.
  return { ...defaults, ...given, blendMode: mode.blendMode ?? "multiply" } as ValueFresnel;
}

export function colorFresnel(
  name: string,
  definition: FresnelDefinition | undefined,
  edge?: number,
): ColorFresnel | undefined {
  if (!definition) return undefined;
  const { gradientStops, ...given } = definition;
  const mode = readMode(name, definition);
  if (gradientStops) {
    const stops = gradientStops.map(({ color = 0, position, power }) => ({
      color: colorArray(color),
      position,
      power,
    }));
    return { blendMode: "multiply", ...mode, gradientStops: stops };
  }
  // Edge 0 asks for defaults as well, hence the test against undefined: an empty record then gets
  // edge [0, 0, 0] and center [1, 1, 1].
  const filled = edge !== undefined;
  return {
    ...(filled && { power: 1 }),
    ...given,
    blendMode: mode.blendMode ?? "multiply",
    edge: colorArray(filled ? given.edge || edge : given.edge),
    center: colorArray(filled ? given.center || 1 - edge : given.center),
  };
}
