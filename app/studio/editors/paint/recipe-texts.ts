import {
  type PaintRecipe,
  type RecipeParameterName,
  formatRecipeValue,
  getRecipeParameter,
  isFresnelParameter,
  pickRecipeParameters,
  recipesEqual,
} from "@app/core/color/paint-recipe";
import { DESATURATE_RECIPE, GLASS_RECIPE, GRAYSCALE_RECIPE, ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";

export type EffectName = Exclude<RecipeParameterName, "tintColor">;

/** In display order. */
export const effectNames: readonly EffectName[] = ["saturation", "opacity", "contrast", "brightness"];

export function getParameterTitle(name: RecipeParameterName): string {
  return {
    tintColor: $localize`Color`,
    saturation: $localize`Saturation`,
    opacity: $localize`Opacity`,
    contrast: $localize`Contrast`,
    brightness: $localize`Brightness`,
  }[name];
}

/** The recipe's label, or else its tint. */
export function getRecipeTitle(recipe: PaintRecipe): string {
  if (recipe.label) return recipe.label;
  const tint = getRecipeParameter("tintColor", recipe);
  return isFresnelParameter(tint)
    ? `${formatRecipeValue(tint.center)} |  ${formatRecipeValue(tint.edge)}`
    : formatRecipeValue(tint.value);
}

/**
 * Painting merges recipes, so an object can keep the label of a preset that it no longer matches: a blue object would
 * be called "Original (no color)".
 */
export function withoutStaleLabel(paint: PaintRecipe): PaintRecipe {
  const preset = [ORIGINAL_RECIPE, GRAYSCALE_RECIPE, DESATURATE_RECIPE, GLASS_RECIPE].find(
    ({ label }) => label === paint.label,
  );
  return preset && !recipesEqual(preset, paint) ? pickRecipeParameters(paint) : paint;
}
