/*
 * Holds the paint tool's slice of the NGXS store. The actions enter through the handlers, which
 * replace parts of the state, and components read the result through the selectors.
 * `uniqueStoryRecipes` is derived from `storyRecipes`, so both handlers that write the chapter
 * lists rebuild it right afterwards. The other fields are independent of each other.
 */
import { Injectable } from "@angular/core";
import { Action, Selector, State, type StateContext, type StateToken } from "@ngxs/store";
import type { PaintRecipe } from "@app/core/color/paint-recipe";
import { BLUE_RECIPE } from "@app/core/color/recipe-presets";
import { uniqueSortedRecipes } from "@app/core/color/recipe-sort";
import { type CurrentPaint, STUDIO_PAINT } from "@app/core/color/studio-paint.token";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import type { Palette } from "./palette";
import * as actions from "./studio-paint.actions";

export interface StudioPaintStateModel extends CurrentPaint {
  /** Newest first. */
  recentRecipes: PaintRecipe[];
  /** The recipes in use, by chapter id. */
  storyRecipes: Record<string, PaintRecipe[]>;
  /**
   * Derived from `storyRecipes`; it must be rebuilt whenever that changes.
   */
  uniqueStoryRecipes: PaintRecipe[];
  customPalettes: Palette[];
}

type Context = StateContext<StudioPaintStateModel>;

/**
 * The same token object under a wider type, so code that selects by the shared token reads this
 * very slice.
 */
const TOKEN = STUDIO_PAINT as StateToken<StudioPaintStateModel>;

/**
 * A function, so that each reset gets new arrays and objects instead of sharing them with an
 * earlier state.
 */
const createDefaults = (): StudioPaintStateModel => ({
  currentRecipe: BLUE_RECIPE,
  recentRecipes: [],
  storyRecipes: {},
  uniqueStoryRecipes: [],
  customPalettes: [],
});

/** The paint tool's current recipe and the lists from which the user picks one. */
@State<StudioPaintStateModel>({ name: TOKEN, defaults: createDefaults() })
@Injectable()
export class StudioPaintState {
  @Selector([TOKEN])
  static getCurrentRecipe(state: StudioPaintStateModel): PaintRecipe {
    return state.currentRecipe;
  }

  @Selector([TOKEN])
  static getRecentRecipes(state: StudioPaintStateModel): PaintRecipe[] {
    return state.recentRecipes;
  }

  @Selector([TOKEN])
  static getUniqueStoryRecipes(state: StudioPaintStateModel): PaintRecipe[] {
    return state.uniqueStoryRecipes;
  }

  @Selector([TOKEN])
  static getCustomPalettes(state: StudioPaintStateModel): Palette[] {
    return state.customPalettes;
  }

  /**
   * Recomputed when the paint state or the selected chapter changes. The result is undefined, not
   * an empty list, when nothing is stored for the chapter.
   */
  @Selector([TOKEN, StoryChaptersSelectors.getSelectedChapterId])
  static getCurrentChapterRecipes(state: StudioPaintStateModel, chapterId: string | null): PaintRecipe[] | undefined {
    return state.storyRecipes[chapterId ?? ""];
  }

  @Action(actions.ResetPaint)
  resetPaint({ setState }: Context): void {
    setState(createDefaults());
  }

  @Action(actions.SetColorRecipe)
  setCurrentRecipe({ patchState }: Context, { currentRecipe }: actions.SetColorRecipe): void {
    patchState({ currentRecipe });
  }

  @Action(actions.SetRecentRecipes)
  setRecentRecipes({ patchState }: Context, { recentRecipes }: actions.SetRecentRecipes): void {
    // The copy separates the state from the sender's array and turns the readonly list into the
    // mutable type of the model.
    patchState({ recentRecipes: [...recentRecipes] });
  }

  @Action(actions.SetStoryRecipes)
  setStoryRecipesForChapter(context: Context, { storyRecipes }: actions.SetStoryRecipes): void {
    // Has to come before the rebuild, which reads the chapter lists back from the state.
    context.patchState({ storyRecipes });
    this.setUniqueStoryRecipes(context);
  }

  @Action(actions.SetStoryChapterRecipes)
  setStoryChapterRecipes(context: Context, { chapterId, recipes }: actions.SetStoryChapterRecipes): void {
    context.patchState({ storyRecipes: { ...context.getState().storyRecipes, [chapterId]: [...recipes] } });
    this.setUniqueStoryRecipes(context);
  }

  @Action(actions.SetCustomPalettes)
  setPalettes({ patchState }: Context, { customPalettes }: actions.SetCustomPalettes): void {
    patchState({ customPalettes: [...customPalettes] });
  }

  /**
   * Joins the lists of all chapters before removing repeats: with [r1, r2] in one chapter and [r2]
   * in another, `uniqueSortedRecipes` receives [r1, r2, r2].
   */
  private setUniqueStoryRecipes({ getState, patchState }: Context): void {
    patchState({ uniqueStoryRecipes: uniqueSortedRecipes(Object.values(getState().storyRecipes).flat()) });
  }
}
