/*
 * Defines the messages through which the rest of the app changes the paint state;
 * `StudioPaintState` has one handler for each. NGXS finds the handler by the static `type` string,
 * so these strings must stay unique. The payloads are whole replacement values, not additions to
 * what is stored.
 */
import type { PaintRecipe } from "@app/core/color/paint-recipe";
import type { Palette } from "./palette";

export class ResetPaint {
  static readonly type = "[Studio Paint] Reset Paint";
}

export class SetColorRecipe {
  static readonly type = "[Studio Paint] Set Color Recipe";
  constructor(readonly currentRecipe: PaintRecipe) {}
}

export class SetRecentRecipes {
  static readonly type = "[Studio Paint] Set Recent Recipes";
  constructor(readonly recentRecipes: readonly PaintRecipe[]) {}
}

export class SetStoryRecipes {
  static readonly type = "[Studio Paint] Set Story Recipes";
  /** By chapter id. */
  constructor(readonly storyRecipes: Record<string, PaintRecipe[]>) {}
}

/**
 * Replaces the list of one chapter and leaves those of the other chapters as they are.
 */
export class SetStoryChapterRecipes {
  static readonly type = "[Studio Paint] Set Story Chapter Recipes";
  constructor(
    readonly chapterId: string,
    readonly recipes: readonly PaintRecipe[],
  ) {}
}

export class SetCustomPalettes {
  static readonly type = "[Studio Paint] Set Custom Palettes";
  constructor(readonly customPalettes: readonly Palette[]) {}
}
