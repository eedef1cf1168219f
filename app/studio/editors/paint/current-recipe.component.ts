/*
 * Coordinates the editing of the current recipe: which effect's editor is open, switching to the
 * eyedropper, resetting, and saving the recipe to a palette. The recipe comes from the store, and
 * changes to it go through the paint service. Palettes are handled by the palette service, whose
 * current palette id is moved to a palette once it has been updated or created. Fresnel parameters
 * are locked unless the application variant allows editing them, and a locked effect can't be
 * active.
 */
import { Component, computed, inject, signal } from "@angular/core";
import { MatDivider } from "@angular/material/divider";
import { MatMenuModule } from "@angular/material/menu";
import { Store, select } from "@ngxs/store";
import {
  type RecipeParameterName,
  getRecipeParameter,
  isFresnelParameter,
  recipeParameterNames,
} from "@app/core/color/paint-recipe";
import { ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { Tool } from "@app/core/records/tool";
import { SetActiveTool } from "@app/engine/engine.actions";
import { IconButtonComponent } from "@app/ui/buttons/icon-button.component";
import { SwatchComponent } from "@app/ui/color-picker/swatch.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { ColorModifierInputComponent } from "./color-modifier-input.component";
import { CurrentRecipeEffectComponent } from "./current-recipe-effect.component";
import { type Palette, createPalette } from "./palette";
import { type EffectName, effectNames } from "./recipe-texts";
import { ScalarModifierInputComponent } from "./scalar-modifier-input.component";
import { StudioPaintPaletteService } from "./studio-paint-palette.service";
import { StudioPaintService } from "./studio-paint.service";
import { StudioPaintState } from "./studio-paint.state";

/** The editor of the recipe that painting applies. */
@Component({
  selector: "app-current-recipe",
  imports: [
    ColorModifierInputComponent,
    CurrentRecipeEffectComponent,
    IconButtonComponent,
    InputDirective,
    MatDivider,
    MatMenuModule,
    ScalarModifierInputComponent,
    SwatchComponent,
  ],
  templateUrl: "./current-recipe.component.html",
  host: { class: "flex flex-col gap-2" },
})
export class CurrentRecipeComponent {
  private readonly store = inject(Store);
  private readonly studioPaintService = inject(StudioPaintService);
  private readonly studioPaintPaletteService = inject(StudioPaintPaletteService);
  /**
   * The user's last choice, which may be locked by now. Read `activeEffect` to learn what is open.
   */
  private readonly chosenEffect = signal<EffectName | undefined>(undefined);

  protected readonly effectNames = effectNames;
  protected readonly enableFresnel = environment.application === Application.Vond;
  protected readonly currentRecipe = select(StudioPaintState.getCurrentRecipe);
  protected readonly customPalettes = this.studioPaintPaletteService.customPalettes;
  protected readonly isEyeDropperMode = this.studioPaintService.isEyeDropperMode;
  protected readonly hasLockedParameter = computed(() => recipeParameterNames.some((name) => this.isLocked(name)));
  /**
   * Derived rather than reset: if a newly applied recipe makes the chosen effect fresnel and
   * thereby locked, its editor closes, and it returns once a later recipe unlocks the effect.
   */
  protected readonly activeEffect = computed(() => {
    const name = this.chosenEffect();
    return name && !this.isLocked(name) ? name : undefined;
  });

  /** Fresnel parameters can be applied in every edition, but changed in the partner edition only. */
  protected isLocked(name: RecipeParameterName): boolean {
    return !this.enableFresnel && isFresnelParameter<unknown>(getRecipeParameter(name, this.currentRecipe()));
  }

  protected toggleEyedropper(): void {
    // Leaving the eyedropper leads to the paint tool, whichever tool was active before it.
    this.store.dispatch(new SetActiveTool(this.isEyeDropperMode() ? Tool.Paint : Tool.Eyedropper));
  }

  protected reset(): void {
    // The first `true` is the dispatch flag that the parameter editors set at the end of an edit,
    // so a reset is stored at once and not just previewed.
    this.studioPaintService.setCurrentRecipe(ORIGINAL_RECIPE, true, true);
  }

  protected handleEffectClick(name: EffectName): void {
    // A second click on the chosen effect closes its editor; a click on another one replaces it,
    // so at most one is open.
    this.chosenEffect.update((chosen) => (chosen === name ? undefined : name));
  }

  protected async addCurrentRecipeToPalette(palette: Palette): Promise<void> {
    const updated = await this.studioPaintPaletteService.addRecipeToCustomPalette(this.currentRecipe(), palette);
    // Without a returned palette, the selection stays as it was and no success is reported.
    if (!updated) return;
    this.studioPaintPaletteService.currentPaletteId.set(updated.id);
    await this.studioPaintPaletteService.reportStored($localize`"${updated.label}:label:" successfully updated.`);
  }

  protected async createPalette(): Promise<void> {
    const service = this.studioPaintPaletteService;
    // The draft is a local object holding the current recipe as its single entry. Cancelling the
    // dialog discards it, as nothing has been stored by then.
    const draft = { ...createPalette(), recipes: [this.currentRecipe()] };
    const palette = await service.openEditPaletteDialog({ palette: draft, mode: "create", showRecipes: true });
    if (!palette) return;
    // Awaited before the palette becomes current: if creating it fails, the id doesn't move to a
    // palette that wasn't created, and no success is reported.
    await service.createCustomPalette(palette);
    service.currentPaletteId.set(palette.id);
    await service.reportStored($localize`"${palette.label}:label:" successfully created.`);
  }
}
