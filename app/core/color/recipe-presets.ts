/*
 * Builds the ready-made recipes by spreading a base with every parameter off and overriding single
 * parameters, so the order of the spreads matters: the later one wins. The tints also remove the
 * object's own saturation. Labels are translated as the module loads, so translations have to be
 * in place before it is imported.
 */
import type { PaintRecipe, RecipeColor } from "./paint-recipe";
import { RecipePriority, recipesEqual } from "./paint-recipe";

/** The recipe of unpainted objects: every parameter off. */
export const ORIGINAL_RECIPE: PaintRecipe = {
  label: $localize`Original (no color)`,
  tintColor: false,
  saturation: false,
  contrast: false,
  brightness: false,
  opacity: false,
};

function desaturated(value: number): Pick<PaintRecipe, "saturation"> {
  return { saturation: { priority: RecipePriority.Saturation, value } };
}

function tinted(r: number, g: number, b: number): PaintRecipe {
  const value: RecipeColor = { r, g, b };
  // Takes the label off, so that a tint doesn't carry the name of the unpainted recipe. Callers
  // that want a name add their own, as the glass recipe does.
  const { label: _, ...off } = ORIGINAL_RECIPE;
  return { ...off, ...desaturated(-1), tintColor: { priority: RecipePriority.TintColor, value } };
}

export const GRAYSCALE_RECIPE: PaintRecipe = {
  ...ORIGINAL_RECIPE,
  label: $localize`Grayscale`,
  ...desaturated(-1),
};

export const DESATURATE_RECIPE: PaintRecipe = {
  ...ORIGINAL_RECIPE,
  label: $localize`Desaturate`,
  ...desaturated(-0.5),
};

const GLASS_OPACITY = { priority: RecipePriority.Opacity, center: 0, edge: 1, centerBias: 1, edgeBias: 0, power: 1 };

/** Clear in the middle and solid at the silhouette: what fading an object applies. */
export const GLASS_RECIPE: PaintRecipe = {
  ...tinted(0, 0, 0),
  label: $localize`Glass`,
  brightness: { priority: RecipePriority.Brightness, value: 0.55 },
  opacity: GLASS_OPACITY,
};

/** For hundreds of objects in front of one: their silhouettes would add up to a wall. */
export const FAINT_GLASS_RECIPE: PaintRecipe = { ...GLASS_RECIPE, opacity: { ...GLASS_OPACITY, edge: 0.3 } };

export const GREEN_RECIPE = tinted(0.38, 0.843, 0.65);
export const CYAN_RECIPE = tinted(0.22, 0.843, 0.92);
export const BLUE_RECIPE = tinted(0.427, 0.53, 0.97);
export const YELLOW_RECIPE = tinted(1, 0.867, 0.015);
export const ORANGE_RECIPE = tinted(1, 0.5, 0.004);
export const RED_RECIPE = tinted(0.996, 0.25, 0.33);

export function getNamedPresetRecipe(recipe: PaintRecipe): PaintRecipe | undefined {
  // The plain tints are left out, having no label to show. The faint glass is left out too, though
  // it inherits the label of the full one. The result is the shared preset itself, not a copy.
  const presets = [ORIGINAL_RECIPE, DESATURATE_RECIPE, GRAYSCALE_RECIPE, GLASS_RECIPE];
  return presets.find((preset) => recipesEqual(preset, recipe));
}
