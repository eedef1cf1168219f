import { deepEqual } from "fast-equals";
import type { RecipeColor } from "./color-utils";
import { ColorUtils } from "./color-utils";

export type { RecipeColor } from "./color-utils";

export type RecipeParameterName = "tintColor" | "saturation" | "contrast" | "brightness" | "opacity";

/** The same value all over the object. */
export interface UniformParameter<Value = number | RecipeColor> {
  priority: number;
  value: Value;
}

/** A value that runs from the object's centre to its silhouette. */
export interface FresnelParameter<Value = number | RecipeColor> {
  priority: number;
  center: Value;
  edge: Value;
  centerBias: number;
  edgeBias: number;
  power: number;
}

export type SetParameter<Value = number | RecipeColor> = UniformParameter<Value> | FresnelParameter<Value>;

/** When recipes are merged, an absent parameter keeps its former value; false resets it. */
export type RecipeParameter<Value = number | RecipeColor> = SetParameter<Value> | false | undefined;

/** How one anatomy object is coloured and shaded. */
export interface PaintRecipe {
  label?: string;
  tintColor?: RecipeParameter<RecipeColor>;
  /** -1 (no colour) to 1 */
  saturation?: RecipeParameter<number>;
  contrast?: RecipeParameter<number>;
  brightness?: RecipeParameter<number>;
  /** 0 to 1 */
  opacity?: RecipeParameter<number>;
}

/** The order in which an object's effects are applied, lowest first. */
export enum RecipePriority {
  Opacity = 1,
  Saturation = 2,
  TintColor = 3,
  Brightness = 4,
  Contrast = 5,
}

/** The order of older documents, which tint before they take colour away. */
export enum LegacyRecipePriority {
  Opacity = 1,
  TintColor = 2,
  Saturation = 3,
  Brightness = 4,
  Contrast = 5,
}

export const recipeParameterNames: readonly RecipeParameterName[] = [
  "tintColor",
  "saturation",
  "contrast",
  "brightness",
  "opacity",
];

const currentPriorities = toPriorities(RecipePriority);
const legacyPriorities = toPriorities(LegacyRecipePriority);

function toPriorities(table: typeof RecipePriority | typeof LegacyRecipePriority): Record<RecipeParameterName, number> {
  return {
    tintColor: table.TintColor,
    saturation: table.Saturation,
    contrast: table.Contrast,
    brightness: table.Brightness,
    opacity: table.Opacity,
  };
}

/** The values that apply while a parameter isn't set. */
export const DEFAULT_RECIPE_PARAMETERS = {
  opacity: { priority: RecipePriority.Opacity, value: 1 },
  saturation: { priority: RecipePriority.Saturation, value: 0 },
  tintColor: { priority: RecipePriority.TintColor, value: { r: 1, g: 1, b: 1 } },
  contrast: { priority: RecipePriority.Contrast, value: 0 },
  brightness: { priority: RecipePriority.Brightness, value: 0 },
} as const;

export function isRecipeParameterSet<Value>(parameter: RecipeParameter<Value>): parameter is SetParameter<Value> {
  return parameter !== false && parameter !== undefined;
}

export function isFresnelParameter<Value>(parameter: SetParameter<Value>): parameter is FresnelParameter<Value> {
  return ["center", "edge", "centerBias", "edgeBias", "power"].every((field) => field in parameter);
}

export function isScalarParameter(parameter: SetParameter): parameter is SetParameter<number> {
  return typeof (isFresnelParameter(parameter) ? parameter.center : parameter.value) === "number";
}

export function isRecipe(value: unknown): value is PaintRecipe {
  return typeof value === "object" && value !== null && recipeParameterNames.some((name) => name in value);
}

export function recipeHasParameters(recipe: PaintRecipe | null | undefined): boolean {
  return !!recipe && recipeParameterNames.some((name) => isRecipeParameterSet<unknown>(recipe[name]));
}

/** The recipe without its label. */
export function pickRecipeParameters({
  tintColor,
  saturation,
  contrast,
  brightness,
  opacity,
}: PaintRecipe): PaintRecipe {
  return { tintColor, saturation, contrast, brightness, opacity };
}

/** Compares two recipes without their labels. An absent parameter differs from one that is off. */
export function recipesEqual(first: PaintRecipe, second: PaintRecipe): boolean {
  return deepEqual(pickRecipeParameters(first), pickRecipeParameters(second));
}

/** A copy of `base` in which every field that `overriding` holds, off ones included, replaces the base's. */
export function mergeRecipe(base: PaintRecipe, overriding: PaintRecipe | null | undefined): PaintRecipe {
  const merged: Record<string, unknown> = { ...base };
  for (const [field, value] of Object.entries(overriding ?? {})) if (value !== undefined) merged[field] = value;
  return merged;
}

export function getRecipeParameter<Name extends RecipeParameterName>(
  name: Name,
  recipe: PaintRecipe | null | undefined,
): Exclude<PaintRecipe[Name], false | undefined> {
  const parameter: RecipeParameter = recipe?.[name];
  const found = isRecipeParameterSet(parameter) ? parameter : structuredClone(DEFAULT_RECIPE_PARAMETERS[name]);
  return found as Exclude<PaintRecipe[Name], false | undefined>;
}

export function getPriority(name: RecipeParameterName, legacy: boolean): number {
  return (legacy ? legacyPriorities : currentPriorities)[name];
}

export function formatRecipeValue(value: number | RecipeColor): string {
  if (typeof value === "number") return (100 * value).toFixed(2);
  return ColorUtils.rgbToHex([value.r, value.g, value.b], true).toUpperCase();
}

export function toPercent(fraction: number): number {
  return Math.round(fraction * 100 * 100) / 100;
}

export function fromPercent(percent: number): number {
  return percent / 100;
}
