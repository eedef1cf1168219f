/*
 * Filters recipes and sorts them by a chain of keys. The tint becomes hue, saturation and
 * lightness, compared in that order; the four scalar parameters decide only when the tints tie or
 * can't be compared. Sorting works on a fresh list, so the caller's array keeps its order.
 */
import { deepEqual } from "fast-equals";
import type { PaintRecipe, RecipeColor, RecipeParameter } from "./paint-recipe";
import { isFresnelParameter, isRecipeParameterSet, recipeHasParameters } from "./paint-recipe";

type ColorKey = [hue: number, saturation: number, lightness: number];

/**
 * Below the lowest hue, 0, so recipes without a tint come before plain tinted ones.
 */
const untinted: ColorKey = [-1, -1, -1];

function toHsl({ r, g, b }: RecipeColor): ColorKey {
  const max = Math.max(r, g, b);
  const min = Math.min(r, g, b);
  const chroma = max - min;
  const lightness = (max + min) / 2;
  // Greys have no hue; returning here also avoids dividing by a chroma of zero.
  if (chroma === 0) return [0, 0, lightness];
  const sector =
    max === r ? (g - b) / chroma + (g < b ? 6 : 0) : max === g ? (b - r) / chroma + 2 : (r - g) / chroma + 4;
  // For (0.996, 0.25, 0.33) the sector is -0.08 / 0.746 + 6, about 5.89, which gives hue 0.98,
  // saturation 0.99 and lightness 0.62.
  return [sector / 6, chroma / (1 - Math.abs(2 * lightness - 1)), lightness];
}

/** The tint by which a recipe is sorted. Null for one that varies over the object: it counts as equal to any other. */
function getColorKey({ tintColor }: PaintRecipe): ColorKey | null {
  if (!isRecipeParameterSet(tintColor)) return untinted;
  return isFresnelParameter(tintColor) ? null : toHsl(tintColor.value);
}

function getScalar(parameter: RecipeParameter<number>, unset: number): number {
  if (!isRecipeParameterSet(parameter)) return unset;
  return isFresnelParameter(parameter) ? parameter.center : parameter.value;
}

function getScalars({ opacity, saturation, brightness, contrast }: PaintRecipe): number[] {
  // An opacity of 0 sorts as 1, like an unset one. This includes a varying opacity whose centre is
  // 0.
  return [getScalar(opacity, 1) || 1, getScalar(saturation, 0), getScalar(brightness, 0), getScalar(contrast, 0)];
}

function compareLists(first: readonly number[], second: readonly number[]): number {
  const index = first.findIndex((value, position) => value !== second[position]);
  return index < 0 ? 0 : first[index] - second[index];
}

function compareRecipes(first: PaintRecipe, second: PaintRecipe): number {
  const [firstColor, secondColor] = [getColorKey(first), getColorKey(second)];
  const byColor = firstColor && secondColor ? compareLists(firstColor, secondColor) : 0;
  return byColor || compareLists(getScalars(first), getScalars(second));
}

/** The recipes that paint anything, each once, by colour, opacity, saturation, brightness and contrast. */
export function uniqueSortedRecipes(recipes: readonly PaintRecipe[]): PaintRecipe[] {
  const unique: PaintRecipe[] = [];
  for (const recipe of recipes) {
    // The label takes part in the comparison: recipes that differ only in label both stay.
    if (recipeHasParameters(recipe) && !unique.some((kept) => deepEqual(kept, recipe))) unique.push(recipe);
  }
  return unique.sort(compareRecipes);
}
