/*
 * Shows a recipe as a swatch, a title and its effect values, with the texts computed from the
 * recipe model. The recipe comes from a parent's binding or, when the component is the content of
 * a popup, from the injected PopupData.
 */
import { Component, computed, inject, model } from "@angular/core";
import { type PaintRecipe, getRecipeParameter } from "@app/core/color/paint-recipe";
import { ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import { SwatchComponent } from "@app/ui/color-picker/swatch.component";
import { PopupData } from "@app/ui/popup/popup-config";
import { RecipeEffectDisplayComponent } from "./recipe-effect-display.component";
import { effectNames, getRecipeTitle } from "./recipe-texts";

/** A recipe in one row: swatch, name or colour, and the four effects. */
@Component({
  selector: "app-recipe-display",
  imports: [RecipeEffectDisplayComponent, SwatchComponent],
  template: `
    <app-swatch [color]="recipe()" [highlightSelected]="false" />
    <div class="flex flex-col gap-0.5">
      <span class="max-w-56 truncate text-xs font-medium">{{ title() }}</span>
      <div class="flex gap-3 text-ink-muted">
        @for (effect of effects(); track effect.name) {
          <app-recipe-effect-display [modifierName]="effect.name" [modifier]="effect.parameter" />
        }
      </div>
    </div>
  `,
  host: { class: "flex items-center gap-2.5 p-2" },
})
export class RecipeDisplayComponent {
  /**
   * The injected data is only the initial value, which a binding replaces. Outside a popup the
   * optional injection gives null, and the original recipe is used.
   */
  readonly recipe = model(inject<PaintRecipe>(PopupData, { optional: true }) ?? ORIGINAL_RECIPE);

  protected readonly title = computed(() => getRecipeTitle(this.recipe()));
  /**
   * getRecipeParameter supplies a parameter even for effects that the recipe leaves out, as the
   * required modifier input needs one.
   */
  protected readonly effects = computed(() =>
    effectNames.map((name) => ({ name, parameter: getRecipeParameter(name, this.recipe()) })),
  );
}
