/*
 * Turns a mesh's modifiers into GLSL blocks that change `fragColor` one after another, and
 * declares the uniforms they read. Sorting comes first, since position in the list ties a block to
 * its uniforms. A table then maps each kind to a maker, which works out a strength from a plain
 * value or a viewing-angle ramp and may fade it with distance. Opacity and colour blocks are
 * joined separately, so a program can place them at different points.
 */
import { samplerUniformChunk } from "../chunk-factories";
import { fresnelChunks, fresnelFunction } from "./fresnel-chunks";
import type { ModifierOptions, ShaderOptions } from "../shader-options";
import type { ChunkResolver, ChunkTable } from "../shader-source";

const KIND_ORDER = ["opacity", "tintColor", "saturation", "brightness", "contrast"];

interface OrderedModifier {
  applyTo: string;
  priority?: number;
  range?: unknown;
  fresnel?: unknown;
}

/**
 * Each `||` moves on to the next criterion when the difference so far is 0. The order shows in the
 * picture because the operations don't commute: brightening before a contrast change gives another
 * colour than after it. Full ties keep the order of the input, as the sort is stable.
 */
function compareModifiers(a: OrderedModifier, b: OrderedModifier): number {
  return (
    (a.priority ?? 0) - (b.priority ?? 0) ||
    kindRank(a.applyTo) - kindRank(b.applyTo) ||
    Number(Boolean(a.range)) - Number(Boolean(b.range)) ||
    Number(Boolean(a.fresnel)) - Number(Boolean(b.fresnel))
  );
}

/**
 * Kinds outside the list share the rank after the last one, here 5, instead of the -1 that would
 * put them first.
 */
function kindRank(kind: string): number {
  const rank = KIND_ORDER.indexOf(kind);
  return rank < 0 ? KIND_ORDER.length : rank;
}

/**
 * Fills the list with a mesh's modifiers in the order in which shaders apply them.
 * A modifier's place in it is the index of its uniforms.
 */
export function sortModifiers<T extends OrderedModifier>(modifiers: Iterable<T>, out: T[] = []): T[] {
  // The list is emptied before the input is read, so `modifiers` must not be `out` itself.
  out.length = 0;
  for (const modifier of modifiers) out.push(modifier);
  return out.sort(compareModifiers);
}

/** The uniforms of each modifier and the ramps that its strength may follow. */
export const modifierUniformChunks: ChunkTable = {
  ...samplerUniformChunk("vec3", "modifierCenter"),
  ...samplerUniformChunk("vec2", "modifierRadius"),
  ...samplerUniformChunk("vec3", "modifierColorValue"),
  ...samplerUniformChunk("float", "modifierValue"),
  ...samplerUniformChunk("vec3", "modifierFresnelCenter"),
  ...samplerUniformChunk("vec3", "modifierFresnelEdge"),
  ...samplerUniformChunk("float", "modifierFresnelBiasCenter"),
  ...samplerUniformChunk("float", "modifierFresnelBiasEdge"),
  ...samplerUniformChunk("float", "modifierFresnelPower"),
  // 1 within the inner radius, 0 from the outer one on.
  modifierFactor: (_stage, index, _options, resolve) => {
    // The radius holds the inner radius in x and the width of the fade in y, not the outer radius.
    // With (2, 4) a distance of 3 gives 1 - 1 / 4 = 0.75, and 0 is reached at 6. y is a divisor
    // and has to be above zero.
    const radius = resolve("modifierRadius", index);
    const distance = `distance(${resolve("worldPosition")}, ${resolve("modifierCenter", index)})`;
    return { symbol: `(1.0 - clamp((${distance} - ${radius}.x) / ${radius}.y, 0.0, 1.0))` };
  },
  fresnel: fresnelFunction,
  ...fresnelChunks("baseColorFresnel", "vec3"),
  ...fresnelChunks("opacityFresnel", "float"),
};

/** Writes the statements by which one modifier changes the program's `fragColor`. */
export type ModifierStatementMaker = (
  modifier: ModifierOptions,
  index: number,
  resolve: ChunkResolver,
  options: ShaderOptions,
) => string;

export type ModifierTable = Readonly<Record<string, ModifierStatementMaker>>;

interface ModifierKind {
  type: "float" | "vec3";
  /** The strength that changes nothing; a range fades towards it. */
  neutral: string;
  /**
   * Receives a GLSL expression, not a number.
   */
  apply: (strength: string) => string;
}

const MODIFIER_KINDS: Record<string, ModifierKind> = {
  tintColor: {
    type: "vec3",
    neutral: "vec3(1.0)",
    apply: (tint) => `fragColor.rgb *= ${tint};`,
  },
  saturation: {
    type: "float",
    neutral: "0.0",
    // The amount 0 keeps the colour, -1 gives grey and positive amounts move away from grey. With
    // grey 0.5, a channel of 0.7 becomes 0.5 at -1 and 0.8 at 0.5.
    apply: (amount) =>
      `fragColor.rgb = max(vec3(0.0), fragColor.rgb - ${amount} * (dot(fragColor.rgb, vec3(0.299, 0.587, 0.114)) - fragColor.rgb));`,
  },
  brightness: {
    type: "float",
    neutral: "0.0",
    apply: (amount) => `fragColor.rgb = max(vec3(0.0), fragColor.rgb + ${amount});`,
  },
  contrast: {
    type: "float",
    neutral: "1.0",
    // Values spread around 0.5: with factor 2, 0.7 becomes 0.9. Only the lower end is clamped, so
    // results may exceed 1.
    apply: (factor) => `fragColor.rgb = max(vec3(0.0), (fragColor.rgb - 0.5) * ${factor} + 0.5);`,
  },
  opacity: {
    type: "float",
    neutral: "1.0",
    apply: (factor) => `fragColor.a *= ${factor};`,
  },
};

function modifierStrength(type: string, modifier: ModifierOptions, index: number, resolve: ChunkResolver): string {
  if (!modifier.fresnel) return resolve(type === "vec3" ? "modifierColorValue" : "modifierValue", index);
  const uniform = (part: string) => resolve(`modifierFresnel${part}`, index);
  // The ramp's edge and centre uniforms are vec3 for every kind, so float kinds read just x.
  const component = type === "vec3" ? "" : ".x";
  const amount = `${resolve("fresnel")}(${resolve("surfaceToView")}, ${resolve("texturedViewNormal")}, ${uniform("BiasEdge")}, ${uniform("BiasCenter")}, ${uniform("Power")})`;
  return `mix(${uniform("Edge")}${component}, ${uniform("Center")}${component}, ${amount})`;
}

function statementMaker({ type, neutral, apply }: ModifierKind): ModifierStatementMaker {
  return (modifier, index, resolve) => {
    const full = modifierStrength(type, modifier, index, resolve);
    // Outside its range a modifier fades to the neutral strength, so the statement still runs but
    // leaves the colour alone.
    const strength = modifier.range ? `mix(${neutral}, ${full}, ${resolve("modifierFactor", index)})` : full;
    // The braces give each block its own `strength`; without them a second modifier would declare
    // the same variable again.
    return `{\n  ${type} strength = ${strength};\n  ${apply("strength")}\n}`;
  };
}

export const modifierChunks: ModifierTable = Object.fromEntries(
  Object.entries(MODIFIER_KINDS).map(([name, kind]) => [name, statementMaker(kind)]),
);

/** The legacy program applies modifiers as the others do. */
export const legacyModifierChunks: ModifierTable = { ...modifierChunks };

export function opacityModifierStatements(
  table: ModifierTable,
  options: ShaderOptions,
  resolve: ChunkResolver,
): string {
  return joinModifiers(table, options, resolve, (kind) => kind === "opacity");
}

export function colorModifierStatements(table: ModifierTable, options: ShaderOptions, resolve: ChunkResolver): string {
  return joinModifiers(table, options, resolve, (kind) => kind !== "opacity");
}

function joinModifiers(
  table: ModifierTable,
  options: ShaderOptions,
  resolve: ChunkResolver,
  selects: (kind: string) => boolean,
): string {
  const blocks: string[] = [];
  // The index counts all modifiers, also those that `selects` turns down. Filtering the list first
  // would shift the numbers and tie blocks to the wrong uniforms.
  options.modifiers.forEach((modifier, index) => {
    if (!selects(modifier.applyTo)) return;
    // `Object.hasOwn` keeps inherited names such as "toString" from passing as makers. An unknown
    // kind is reported and skipped, and the others still apply.
    if (Object.hasOwn(table, modifier.applyTo)) blocks.push(table[modifier.applyTo](modifier, index, resolve, options));
    else console.warn("modifier not implemented", modifier.applyTo);
  });
  return blocks.join("\n");
}
