/*
 * Connects the palette template to StudioPaintPaletteService, which owns the list of palettes and
 * the selected id, so this component keeps no state of its own. Importing and deleting follow the
 * same order: await the dialog, change the list, move the selection, then report the result.
 */
import { Component, computed, inject } from "@angular/core";
import { MatDivider } from "@angular/material/divider";
import { MatMenuModule } from "@angular/material/menu";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { SwatchComponent } from "@app/ui/color-picker/swatch.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { IconComponent } from "@app/ui/icon.component";
import type { Palette } from "./palette";
import { getRecipeTitle } from "./recipe-texts";
import { RecipeTooltipTriggerDirective } from "./recipe-tooltip-trigger.directive";
import { StudioPaintPaletteService } from "./studio-paint-palette.service";
import { StudioPaintService } from "./studio-paint.service";

/** The palette chooser with the chosen palette's swatches and its menu. */
@Component({
  selector: "app-paint-palettes",
  imports: [
    ButtonComponent,
    IconComponent,
    InputDirective,
    MatDivider,
    MatMenuModule,
    RecipeTooltipTriggerDirective,
    SwatchComponent,
  ],
  templateUrl: "./paint-palettes.component.html",
  host: { class: "flex flex-col gap-2" },
})
export class PaintPalettesComponent {
  protected readonly studioPaintService = inject(StudioPaintService);
  protected readonly service = inject(StudioPaintPaletteService);
  protected readonly getRecipeTitle = getRecipeTitle;
  protected readonly currentPalette = this.service.currentPalette;
  /** Position of the last custom palette in the list. */
  protected readonly customPaletttesEnd = computed(() => this.service.customPalettes().length);
  /**
   * Compares by identity, which works because currentPalette is found in a list that spreads this
   * same array. The fixed and the computed palettes give false.
   */
  protected readonly currentPaletteisCustom = computed(() =>
    this.service.customPalettes().some((palette) => palette === this.currentPalette()),
  );

  protected async importPalette(): Promise<void> {
    const palette = await this.service.openImportPaletteDialog();
    if (!palette) return;
    await this.service.createCustomPalette(palette);
    // Comes after the palette is in the state, because currentPalette looks the id up there and
    // would be undefined until then.
    this.service.currentPaletteId.set(palette.id);
    await this.service.reportStored($localize`"${palette.label}:label:" successfully imported.`);
  }

  protected async deletePalette(palette: Palette): Promise<void> {
    // When this resolves with true, the palette has already been removed.
    if (!(await this.service.confirmDeletePalette(palette))) return;
    // A deleted palette's id would match nothing, so the selection moves to the fixed palette.
    this.service.currentPaletteId.set(this.service.kestrovanePalette.id);
    await this.service.reportStored($localize`"${palette.label}:label:" successfully deleted.`);
  }
}
