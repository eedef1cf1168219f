/*
 * Converts paint recipes between their full form, the compact lists and the engine's modifiers.
 * The way in from stored data and both ways out of the full form walk the same list of parameter
 * names and pass unset parameters, false or undefined, through unchanged. The way back from
 * modifiers fills in only the parameters it is given. Modifiers carry priorities but the compact
 * form doesn't, so a recipe that goes through the compact form comes back with default priorities.
 */
import type {
  FresnelParameter,
  PaintRecipe,
  RecipeColor,
  RecipeParameter,
  RecipeParameterName,
  SetParameter,
  UniformParameter,
} from "./paint-recipe";
import { getPriority, isFresnelParameter, isRecipeParameterSet, recipeParameterNames } from "./paint-recipe";

type Rgb = [number, number, number];

/** The engine's form of one set parameter. */
export interface RecipeModifier {
  applyTo: RecipeParameterName;
  priority?: number;
  value?: number | Rgb;
  fresnel?: {
    center: number | Rgb;
    edge: number | Rgb;
    centerBias: number;
    edgeBias: number;
    power: number;
  };
}

/** A parameter as embedding pages see it: a number, [r, g, b], or [centre, edge, centre bias, edge bias, power]. */
export type CompactParameter =
  number | Rgb | [number, number, number, number, number] | [Rgb, Rgb, number, number, number] | false | undefined;

export type CompactRecipe = Partial<Record<RecipeParameterName, CompactParameter>>;

/** A recipe in any stored or compact form. */
export type RecipeInput = { label?: string } & Partial<Record<RecipeParameterName, unknown>>;

/**
 * Each listed name gets a key, even where `convert` returns undefined. The cast holds only while
 * `recipeParameterNames` covers the whole of RecipeParameterName.
 */
function mapParameters<Result>(convert: (name: RecipeParameterName) => Result): Record<RecipeParameterName, Result> {
  return Object.fromEntries(recipeParameterNames.map((name) => [name, convert(name)])) as Record<
    RecipeParameterName,
    Result
  >;
}

/** Numbers above 1 are percent. */
function toFraction(value: number): number {
  // The sign is kept and exactly 1 stays whole: 50 gives 0.5, -50 gives -0.5 and 1 stays 1, but
  // 1.5 gives 0.015.
  return Math.abs(value) > 1 ? value / 100 : value;
}

function toColor([r, g, b]: readonly number[]): RecipeColor {
  return { r, g, b };
}

function toChannels(value: number | RecipeColor): number | Rgb {
  return typeof value === "number" ? value : [value.r, value.g, value.b];
}

function normalizeList(list: readonly unknown[], priority: number): SetParameter {
  // Length alone tells the list forms apart. Three entries are one colour, whose channels are
  // taken as they are, without the percent rule.
  if (list.length === 3) return { priority, value: toColor(list as number[]) };
  // [0, 100, 50, 0, 2] becomes centre 0, edge 1, centre bias 0.5, edge bias 0 and power 2; the
  // power is not scaled.
  const [center, edge, centerBias, edgeBias, power] = list as [unknown, unknown, number, number, number];
  const convert = (value: unknown) => {
    if (typeof value === "number") return toFraction(value);
    // The spread copies a colour record, so the result doesn't share it with the input.
    return Array.isArray(value) ? toColor(value) : { ...(value as RecipeColor) };
  };
  return {
    priority,
    center: convert(center),
    edge: convert(edge),
    centerBias: toFraction(centerBias),
    edgeBias: toFraction(edgeBias),
    power,
  };
}

function normalizeParameter(name: RecipeParameterName, input: unknown, priority: number): RecipeParameter {
  // Null doesn't count as unset: it passes the checks below and ends in the error.
  if (input === false || input === undefined) return input;
  if (typeof input === "number") return { priority, value: toFraction(input) };
  if (Array.isArray(input)) return normalizeList(input, priority);
  if (typeof input === "object" && input !== null) {
    // The clone keeps later changes to the result out of the stored recipe, nested colours
    // included. A record's own priority wins over the default, and its numbers are not scaled:
    // unlike in a list, 50 stays 50.
    const { priority: own = priority, ...fields } = structuredClone(input) as SetParameter;
    // Old documents write a colour bare.
    return { priority: own, ...("r" in fields ? { value: fields } : fields) } as SetParameter;
  }
  throw new Error(
    `Paint recipe: "${name}" must be a number, a list, a record or false, but is ${JSON.stringify(input)}`,
  );
}

/**
 * Full form of a stored or compact recipe, without its label. Parameters without a priority get the one of
 * older documents, or the current one when `legacy` is false.
 */
export function normalizeRecipe(recipe: RecipeInput, legacy = true): PaintRecipe {
  return mapParameters((name) => normalizeParameter(name, recipe[name], getPriority(name, legacy))) as PaintRecipe;
}

export function compactRecipe(recipe: PaintRecipe): CompactRecipe {
  return mapParameters((name): CompactParameter => {
    const parameter = recipe[name] as RecipeParameter;
    if (!isRecipeParameterSet(parameter)) return parameter;
    if (!isFresnelParameter(parameter)) return toChannels(parameter.value);
    const { center, edge, centerBias, edgeBias, power } = parameter;
    // The order must match the destructuring in `normalizeList`, which reads these five entries
    // back.
    return [toChannels(center), toChannels(edge), centerBias, edgeBias, power] as CompactParameter;
  });
}

export function recipeToModifiers(
  recipe: PaintRecipe,
): Record<RecipeParameterName, RecipeModifier | false | undefined> {
  return mapParameters((applyTo) => {
    const parameter = recipe[applyTo] as RecipeParameter;
    if (!isRecipeParameterSet(parameter)) return parameter;
    const { priority } = parameter;
    if (!isFresnelParameter(parameter)) return { applyTo, priority, value: toChannels(parameter.value) };
    const { center, edge, centerBias, edgeBias, power } = parameter;
    return {
      applyTo,
      priority,
      fresnel: { center: toChannels(center), edge: toChannels(edge), centerBias, edgeBias, power },
    };
  });
}

/**
 * A `fresnel` takes precedence over a `value` when a modifier has both.
 */
function modifierToParameter({ applyTo, priority = getPriority(applyTo, true), value, fresnel }: RecipeModifier) {
  if (fresnel) {
    const { center, edge, centerBias, edgeBias, power } = fresnel;
    const rest = { centerBias, edgeBias, power };
    if (typeof center === "number" && typeof edge === "number") {
      return { priority, center, edge, ...rest } satisfies FresnelParameter;
    }
    // Both ends must be of one kind; a number paired with a colour leaves the parameter undefined.
    if (typeof center === "number" || typeof edge === "number") return undefined;
    return { priority, center: toColor(center), edge: toColor(edge), ...rest } satisfies FresnelParameter;
  }
  // Compared with undefined, so that a value of 0 still counts as set.
  if (value === undefined) return undefined;
  return { priority, value: typeof value === "number" ? value : toColor(value) } satisfies UniformParameter;
}

/** Parameters without a modifier stay absent. */
export function modifiersToRecipe(modifiers: Iterable<RecipeModifier>): PaintRecipe {
  const recipe: Partial<Record<RecipeParameterName, unknown>> = {};
  // When several modifiers name the same parameter the last one wins, even if it converts to
  // undefined.
  for (const modifier of modifiers) recipe[modifier.applyTo] = modifierToParameter(modifier);
  return recipe as PaintRecipe;
}
