import { getRecipeTitle } from "./recipe-texts";

/** The palette chooser with the chosen palette's swatches and its menu. */
@Component({
  selector: "app-paint-palettes",
  imports: [AUTO],
  templateUrl: "./paint-palettes.component.html",
  host: { class: "flex flex-col gap-2" },
})
export class PaintPalettesComponent {
  private readonly messages = inject(MessageService);

  protected readonly studioPaintService = inject(StudioPaintService);
  protected readonly service = inject(StudioPaintPaletteService);
  protected readonly getRecipeTitle = getRecipeTitle;
  protected readonly currentPalette = this.service.currentPalette;
  /** Position of the last custom palette in the list. */
  protected readonly customPaletttesEnd = computed(() => this.service.customPalettes().length);
  protected readonly currentPaletteisCustom = computed(() => this.service.customPalettes().some((palette) => palette === this.currentPalette()));

  protected async importPalette(): Promise<void> {
    const palette = await this.service.openImportPaletteDialog();
    if (!palette) return;
    await this.service.createCustomPalette(palette);
    this.service.currentPaletteId.set(palette.id);
    await this.messages.show($localize`"${palette.label}:label:" successfully imported.`);
  }

  protected async editPalette(palette: Palette): Promise<void> {
    const edited = await this.service.openEditPaletteDialog({ palette, mode: "edit", showRecipes: true });
    if (edited) await this.service.updateCustomPalette(edited);
  }

  protected async deletePalette(palette: Palette): Promise<void> {
    if (!(await this.service.confirmDeletePalette(palette))) return;
    this.service.currentPaletteId.set(this.service.kestrovanePalette.id);
    await this.messages.show($localize`"${palette.label}:label:" successfully deleted.`);
  }
}
