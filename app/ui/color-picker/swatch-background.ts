/*
 * Turns a swatch's colour into a string for the CSS `background` property. Strings pass through
 * untouched, recipes are drawn here and chapter backgrounds go to `getBackgroundCss`. A recipe
 * that matches a named preset gets a fixed picture; the rest are drawn from their opacity and tint
 * alone.
 */
import { type BackgroundGradient, getBackgroundCss } from "@app/core/color/background-gradient";
import { ColorUtils, type RecipeColor } from "@app/core/color/color-utils";
import {
  DEFAULT_RECIPE_PARAMETERS,
  type PaintRecipe,
  type RecipeParameter,
  isFresnelParameter,
  isRecipe,
  isRecipeParameterSet,
} from "@app/core/color/paint-recipe";
import {
  DESATURATE_RECIPE,
  GLASS_RECIPE,
  GRAYSCALE_RECIPE,
  ORIGINAL_RECIPE,
  getNamedPresetRecipe,
} from "@app/core/color/recipe-presets";

/** A CSS colour or background, a paint recipe or a chapter's background. */
export type SwatchColor = string | PaintRecipe | BackgroundGradient;

/**
 * A Map finds object keys by identity, so only these very preset objects have an entry; an equal
 * copy would miss.
 */
const presetBackgrounds = new Map<PaintRecipe, string>([
  [ORIGINAL_RECIPE, "white"],
  [
    GRAYSCALE_RECIPE,
    "linear-gradient(135deg, rgba(0, 0, 0, 0) 50%, rgba(0, 0, 0, 0.40) 50%), linear-gradient(135deg, rgba(0, 0, 0, 0) 0%, #5D5B5B 100%), white",
  ],
  [
    DESATURATE_RECIPE,
    "linear-gradient(135deg, rgba(0, 0, 0, 0) 50%, rgba(0, 0, 0, 0.20) 50%), linear-gradient(135deg, #EFEFEF 20%, #ABABAB 100%)",
  ],
  [GLASS_RECIPE, "linear-gradient(135deg, rgba(0, 0, 0, 0) 50%, rgba(0, 0, 0, 0.20) 50%), rgba(240, 240, 240, 0.5)"],
]);

/** The parameter's values at the centre and at the edge; its default twice when it isn't set. */
function getEnds<Value>(parameter: RecipeParameter<Value>, standard: Value): [center: Value, edge: Value] {
  if (!isRecipeParameterSet(parameter)) {
    return [standard, standard];
  }
  return isFresnelParameter(parameter) ? [parameter.center, parameter.edge] : [parameter.value, parameter.value];
}

function getRecipeCss(recipe: PaintRecipe): string {
  const preset = getNamedPresetRecipe(recipe);
  if (preset) {
    // A named preset without a picture of its own falls back to plain white.
    return presetBackgrounds.get(preset) ?? "white";
  }
  const [centerOpacity, edgeOpacity] = getEnds(recipe.opacity, DEFAULT_RECIPE_PARAMETERS.opacity.value);
  const [centerTint, edgeTint] = getEnds<RecipeColor>(recipe.tintColor, DEFAULT_RECIPE_PARAMETERS.tintColor.value);
  const center = ColorUtils.toCSSColor(centerTint, centerOpacity);
  const edge = ColorUtils.toCSSColor(edgeTint, edgeOpacity);
  // Ends are compared as finished CSS strings. With neither opacity nor tint set, both ends take
  // the defaults, the strings match and a flat colour results; a tint that differs at the edge
  // gives a gradient.
  return center === edge ? center : `radial-gradient(${center}, ${edge})`;
}

export function getSwatchCss(color: SwatchColor): string {
  if (typeof color === "string") {
    return color;
  }
  return isRecipe(color) ? getRecipeCss(color) : getBackgroundCss(color as BackgroundGradient);
}
