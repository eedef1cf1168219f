/*
 * Draws one swatch and works out whether it is the colour in use. The fill comes from
 * `getSwatchCss`, while two store selectors supply the current recipe and the selected chapter's
 * background to compare against. Everything is a computed signal, so the ring follows both the
 * inputs and the store without any subscription.
 */
import { Component, booleanAttribute, computed, inject, input } from "@angular/core";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { type BackgroundGradient, defaultBackground } from "@app/core/color/background-gradient";
import { isRecipe, recipeHasParameters, recipesEqual } from "@app/core/color/paint-recipe";
import type { CurrentPaint } from "@app/core/color/studio-paint.token";
import type { ControlSize } from "../forms/control-size";
import { type SwatchColor, getSwatchCss } from "./swatch-background";

interface ChapterBackgrounds {
  selectedChapter?: string | null;
  chapters: { id: string; background?: BackgroundGradient }[];
}

/** The states that hold the colours in use; each exists only once its area is open. */
interface ColorsInUse {
  studioPaint?: CurrentPaint;
  storyChapters?: ChapterBackgrounds;
}

/**
 * The host's width and height both take this value, so the default "lg" gives a square of 2rem.
 */
const sizes: Record<ControlSize, string> = { xs: "1rem", sm: "1.25rem", md: "1.5rem", lg: "2rem", xl: "2.75rem" };

/** A colour, a paint recipe or a background as a small square, ringed while it is the one in use. */
@Component({
  selector: "app-swatch",
  template: `
    <span class="fill" [style.background]="background()"></span>
    @if (isCrossedOut()) {
      <svg class="absolute inset-0 size-full" viewBox="0 0 16 16" aria-hidden="true">
        <path d="M1 15 15 1" stroke="#d4d9e3" stroke-width="1" />
      </svg>
    }
  `,
  host: {
    "[style.width]": "length()",
    "[style.height]": "length()",
    "[class.selected]": "isSelected()",
  },
  styles: `
    :host {
      position: relative;
      display: inline-block;
      flex: none;
      overflow: hidden;
      border-radius: 4px;
      background: repeating-conic-gradient(#f0f0f0 0 25%, #bababa 0 50%) 0 0 / 6px 6px white;
      vertical-align: middle;
      forced-color-adjust: none;
    }

    :host(.selected) {
      overflow: visible;
      box-shadow:
        0 0 0 1px white,
        0 0 0 3px var(--color-blue-600);
    }

    .fill {
      position: absolute;
      inset: 0;
      border: 1px solid rgb(12 23 38 / 0.12);
      border-radius: inherit;
    }
  `,
})
export class SwatchComponent {
  readonly color = input.required<SwatchColor>();
  readonly size = input<ControlSize>("lg");
  readonly highlightSelected = input(true, { transform: booleanAttribute });

  /**
   * The optional chaining matters: while the store has no `studioPaint` state this yields
   * undefined, and no recipe swatch is ringed.
   */
  private readonly currentRecipe = inject(Store).selectSignal(
    ({ studioPaint }: ColorsInUse) => studioPaint?.currentRecipe,
  );
  private readonly selectedBackground = inject(Store).selectSignal(({ storyChapters }: ColorsInUse) =>
    getSelectedBackground(storyChapters),
  );

  protected readonly length = computed(() => sizes[this.size()]);
  protected readonly background = computed(() => getSwatchCss(this.color()));
  /**
   * A recipe without parameters gets a diagonal line across its fill; strings and backgrounds
   * never do.
   */
  protected readonly isCrossedOut = computed(() => {
    const color = this.color();
    return isRecipe(color) && !recipeHasParameters(color);
  });
  /**
   * Recipes are compared with the studio's current recipe, backgrounds with the selected
   * chapter's. Plain strings have no counterpart in the store and are never ringed.
   */
  protected readonly isSelected = computed(() => {
    const color = this.color();
    if (typeof color === "string" || !this.highlightSelected()) {
      return false;
    }
    if (isRecipe(color)) {
      const recipe = this.currentRecipe();
      return recipe !== undefined && recipesEqual(color, recipe);
    }
    // Without a selected chapter the right side is undefined, which no background equals.
    return deepEqual(color, this.selectedBackground());
  });
}

/**
 * Gives undefined when no chapter is selected. A selected chapter that has no background, or whose
 * id isn't in the list, counts as having `defaultBackground`, so the swatch for that default is
 * ringed.
 */
function getSelectedBackground(state?: ChapterBackgrounds): BackgroundGradient | undefined {
  return state?.selectedChapter
    ? (state.chapters.find(({ id }) => id === state.selectedChapter)?.background ?? defaultBackground)
    : undefined;
}
