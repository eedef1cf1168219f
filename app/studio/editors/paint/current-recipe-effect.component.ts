/*
 * Draws one effect of the recipe as a toggle-like button and reports clicks to its parent, which
 * decides whether it is active. The parameter is read from the service's draft recipe rather than
 * the stored one, so it can show changes that aren't stored yet. From that parameter follow the
 * lock and the dot that marks a changed value.
 */
import { Component, computed, inject, input, output } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { DEFAULT_RECIPE_PARAMETERS, getRecipeParameter, isFresnelParameter } from "@app/core/color/paint-recipe";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { RecipeEffectDisplayComponent } from "./recipe-effect-display.component";
import { type EffectName, getParameterTitle } from "./recipe-texts";
import { StudioPaintService } from "./studio-paint.service";

/** The button of one effect of the current recipe; it follows a slider while that is dragged. */
@Component({
  selector: "app-current-recipe-effect",
  imports: [ButtonComponent, MatTooltip, RecipeEffectDisplayComponent],
  template: `
    <button
      type="button"
      app-button
      buttonType="secondary"
      class="w-full"
      alignment="start"
      [padded]="false"
      [active]="active()"
      [disabled]="isLocked()"
      [matTooltip]="title()"
      [attr.aria-pressed]="active()"
      (click)="effectClick.emit()"
    >
      <span class="sr-only">{{ title() }}</span>
      <app-recipe-effect-display class="ps-1.5" [modifierName]="modifierName()" [modifier]="modifier()" />
    </button>
    @if (!isDefault()) {
      <span class="pointer-events-none absolute -end-0.5 -top-0.5 size-2 rounded-full bg-blue-500"></span>
    }
  `,
  host: { class: "relative flex w-[58px] min-w-0 [&_.app-button-face]:min-w-0" },
})
export class CurrentRecipeEffectComponent {
  readonly modifierName = input.required<EffectName>();
  readonly enableFresnel = input.required<boolean>();
  readonly active = input(false);
  readonly effectClick = output();

  private readonly draftRecipe = inject(StudioPaintService).draftCurrentRecipe;

  protected readonly modifier = computed(() => getRecipeParameter(this.modifierName(), this.draftRecipe()));
  protected readonly title = computed(() => getParameterTitle(this.modifierName()));
  /**
   * A fresnel value can't be edited while `enableFresnel` is false. The button is then disabled
   * and `effectClick` doesn't fire, though the effect is still displayed.
   */
  protected readonly isLocked = computed(() => !this.enableFresnel() && isFresnelParameter(this.modifier()));
  /**
   * A fresnel parameter counts as changed whatever its values are. For a uniform contrast, whose
   * default is 0, a value of 0 hides the dot and 0.2 shows it.
   */
  protected readonly isDefault = computed(() => {
    const modifier = this.modifier();
    return !isFresnelParameter(modifier) && modifier.value === DEFAULT_RECIPE_PARAMETERS[this.modifierName()].value;
  });
}
