/*
 * Follows paint recipes through their forms: loose or compact input is normalized into parameters
 * with priorities, turned into modifiers and back, and compacted again. The later tests cover
 * merging, sorting and display. The presets serve as both input and expected result, so a changed
 * preset can fail tests here.
 */
import { describe, expect, it } from "vitest";
import { formatRecipeValue, getRecipeParameter, mergeRecipe, type PaintRecipe, toPercent } from "./paint-recipe";
import { compactRecipe, modifiersToRecipe, normalizeRecipe, recipeToModifiers } from "./recipe-conversion";
import {
  BLUE_RECIPE,
  getNamedPresetRecipe,
  GLASS_RECIPE,
  GRAYSCALE_RECIPE,
  ORIGINAL_RECIPE,
  RED_RECIPE,
} from "./recipe-presets";
import { uniqueSortedRecipes } from "./recipe-sort";

describe("paint recipe", () => {
  // The flag selects the priority table: saturation gets 3 in the legacy order and 2 in the
  // current one. Numbers above 1 are read as percentages, so 50 gives 0.5 and 1.5 gives 0.015,
  // while 1 stays 1. In a five-part list the order is centre, edge, their biases and power; the
  // bias of 100 becomes 1, but the power of 2 stays. A parameter that already has a priority is
  // kept as it is, even with a value of 50.
  it.each([
    [{ saturation: 50 }, true, { saturation: { priority: 3, value: 0.5 } }],
    [{ saturation: 50 }, false, { saturation: { priority: 2, value: 0.5 } }],
    [{ opacity: 1.5 }, true, { opacity: { priority: 1, value: 0.015 } }],
    [{ opacity: 1, tintColor: false }, true, { opacity: { priority: 1, value: 1 }, tintColor: false }],
    [{ tintColor: [1, 0, 0] }, false, { tintColor: { priority: 3, value: { r: 1, g: 0, b: 0 } } }],
    [
      { label: "dropped", tintColor: [[1, 0, 0], [0, 0, 1], 100, 0, 2] },
      true,
      {
        tintColor: {
          priority: 2,
          center: { r: 1, g: 0, b: 0 },
          edge: { r: 0, g: 0, b: 1 },
          centerBias: 1,
          edgeBias: 0,
          power: 2,
        },
      },
    ],
    [{ contrast: { priority: 9, value: 50 } }, true, { contrast: { priority: 9, value: 50 } }],
  ])("reads %j", (input, legacy, expected) => {
    expect(normalizeRecipe(input, legacy)).toEqual(expected);
  });

  // The message has to name the parameter at fault. Even a numeric string is refused.
  it.each(["50", true, null])("refuses the parameter %j", (value) => {
    expect(() => normalizeRecipe({ opacity: value })).toThrow("opacity");
  });

  it("comes back from the engine's and from the compact form", () => {
    const modifiers = Object.values(recipeToModifiers(GLASS_RECIPE)).filter((modifier) => !!modifier);
    // Neither the label nor the contrast, which is off in this preset, survives the way through
    // modifiers.
    const { label: _, contrast: __, ...glass } = GLASS_RECIPE;
    expect(modifiersToRecipe(modifiers)).toEqual(glass);
    const compact = compactRecipe(GLASS_RECIPE);
    expect(compact).toEqual({
      tintColor: [0, 0, 0],
      saturation: -1,
      brightness: 0.55,
      contrast: false,
      opacity: [0, 1, 1, 0, 1],
    });
    // toBe asks for the preset object itself, not an equal copy. The compact form holds no
    // priorities, so it is read with the current order.
    expect(getNamedPresetRecipe(normalizeRecipe(compact, false))).toBe(GLASS_RECIPE);
  });

  // Merging the original recipe over the blue one leaves nothing of the blue, since its off fields
  // replace those of the base.
  it("merges: an absent field keeps the base's, an off one clears it", () => {
    const merged = mergeRecipe(BLUE_RECIPE, { tintColor: false, saturation: undefined });
    expect(merged).toEqual({ ...BLUE_RECIPE, tintColor: false });
    expect(mergeRecipe(BLUE_RECIPE, ORIGINAL_RECIPE)).toEqual(ORIGINAL_RECIPE);
  });

  // Five recipes go in and three come out: the copy of the blue one and the original are dropped,
  // and the red one keeps its label.
  it("sorts each paint once, untinted ones first, then by hue", () => {
    const labelled: PaintRecipe = { ...RED_RECIPE, label: "Red" };
    const sorted = uniqueSortedRecipes([BLUE_RECIPE, ORIGINAL_RECIPE, labelled, GRAYSCALE_RECIPE, { ...BLUE_RECIPE }]);
    expect(sorted).toEqual([GRAYSCALE_RECIPE, BLUE_RECIPE, labelled]);
  });

  // Opacity is unset in the original recipe, so its default of 1 is returned. Percentages are
  // rounded to two decimals, which turns 12.345 into 12.35.
  it("shows values, and defaults for unset ones", () => {
    expect(getRecipeParameter("opacity", ORIGINAL_RECIPE)).toEqual({ priority: 1, value: 1 });
    expect([formatRecipeValue(-0.5), formatRecipeValue({ r: 1, g: 1, b: 0 })]).toEqual(["-50.00", "#FFFF00"]);
    expect([toPercent(0.843), toPercent(0.12345)]).toEqual([84.3, 12.35]);
  });
});
