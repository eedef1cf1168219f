/*
 * Lets the user pick a skin theme and set its opacity. The choices come from the schema, and the
 * selected one is derived from the engine's node states, so a pick only dispatches actions and the
 * highlight follows from the store. Opacity is different: slider moves paint the scene's leaves
 * directly, and the recipes are copied from the scene to the store when the change is to be kept.
 */
import { Component, booleanAttribute, computed, inject, input, linkedSignal } from "@angular/core";
import { MatTooltipModule } from "@angular/material/tooltip";
import { UpdateNodeVariants, UpdateNodesPaint, UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { PaintService } from "@app/engine/paint/paint.service";
import { SceneService } from "@app/engine/scene/scene.service";
import type { ExportType } from "@app/core/environment/environment.types";
import { TextUtils } from "@app/core/util/text-utils";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import {
  DEFAULT_RECIPE_PARAMETERS,
  type PaintRecipe,
  isFresnelParameter,
  isRecipeParameterSet,
} from "@app/core/color/paint-recipe";
import { Store } from "@ngxs/store";
import {
  type SkinChoice,
  type SkinSchema,
  createSkinChoices,
  findSelectedChoice,
  getObjectIds,
  getObjectOpacity,
  getSchemaTitle,
  offSkinTheme,
} from "./skin-themes";

/** The skin picker: "Off", the story's skin themes, and an opacity slider. */
@Component({
  selector: "app-view-skin-variants",
  imports: [MatTooltipModule],
  templateUrl: "./view-skin-variants.component.html",
  styleUrl: "./view-skin-variants.component.css",
  host: { "[class.compact]": "compact()" },
})
export class ViewSkinVariantsComponent {
  readonly lang = input.required<string>();
  readonly schema = input.required<SkinSchema>();
  readonly contentId = input.required<string>();
  readonly contentType = input.required<ExportType | undefined>();
  readonly compact = input(false, { transform: booleanAttribute });

  private readonly store = inject(Store);
  private readonly paintService = inject(PaintService);
  private readonly sceneService = inject(SceneService);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly nodes = this.store.selectSignal(EngineNodesState.getNodes);

  protected readonly schemaTitle = computed(() => getSchemaTitle(this.schema()));
  protected readonly themes = computed(() => createSkinChoices(this.schema()));
  protected readonly selectedThemeIndex = computed(() => findSelectedChoice(this.themes(), this.nodes()));
  /**
   * With no matching theme the index is −1, which reads as undefined; the object ids are then
   * empty, and slider changes paint nothing.
   */
  private readonly selectedTheme = computed((): SkinChoice | undefined => this.themes()[this.selectedThemeIndex()]);
  protected readonly isOffThemeSelected = computed(() => this.selectedTheme()?.id === "off");
  private readonly selectedObjectIds = computed(() => Object.keys(this.selectedTheme()?.objectVariants ?? {}));

  /**
   * Over all themes, because "Off" lists no objects of its own and must still hide those of every
   * theme.
   */
  private readonly allObjectIds = computed(() => getObjectIds(this.themes()));
  private readonly selectedSkinId = computed(() => this.selectedObjectIds().find((id) => id.includes("skin")));

  /** Read from a leaf: a skin that is a group keeps no paint of its own. */
  private readonly storedOpacity = computed(() => {
    const skinId = this.selectedSkinId();
    // An id without leaves stands for itself.
    const leafId = skinId && (this.sceneService.getLeafIds(skinId)[0] ?? skinId);
    return 100 * getObjectOpacity(this.nodes()[leafId ?? ""]?.paint?.opacity);
  });
  /** Follows the slider while it moves, and the chapter otherwise. */
  protected readonly opacity = linkedSignal(() => Math.round(this.storedOpacity()));

  handleThemeSelected({ id, objectVariants }: SkinChoice): void {
    const isOff = id === "off";
    // A theme shows just the objects it names; objects that only other themes name keep their
    // state.
    const ids = isOff ? this.allObjectIds() : Object.keys(objectVariants);
    this.store.dispatch(new UpdateNodesShown(!isOff, ids));
    this.store.dispatch(new UpdateNodeVariants(objectVariants));
    this.analytics.track("Skin Type", {
      skinType: TextUtils.toTitleCase(id),
      contentId: this.contentId(),
      contentType: this.contentType(),
      lang: this.lang(),
    });
  }

  handleSliderChange(percent: number, toScene: boolean, toState: boolean): void {
    this.opacity.set(percent);
    // Painting must come before the dispatch below, which reads the recipes back from the scene:
    // at 40 percent the leaves get 0.4 first, and that is what is stored.
    if (toScene) for (const id of this.selectedObjectIds()) this.setObjectOpacity(id, percent / 100);
    if (toState) this.store.dispatch(new UpdateNodesPaint(null, null, this.readRecipes()));
  }

  /** Only ever turns the skin off: which theme to turn on is the user's choice. */
  toggleVisibility(visible: boolean): void {
    if (!visible) this.handleThemeSelected(offSkinTheme);
  }

  private setObjectOpacity(objectId: string, value: number): void {
    for (const id of this.sceneService.getLeafIds(objectId)) {
      const current = this.paintService.getLeafObjectRecipe(id)?.opacity;
      // A leaf with no opacity set starts from the default parameter, so the new one has a
      // complete shape.
      const parameter = isRecipeParameterSet(current) ? current : DEFAULT_RECIPE_PARAMETERS.opacity;
      // Only the center of a Fresnel parameter moves; its other fields are kept, so the effect
      // survives the slider.
      const opacity = isFresnelParameter(parameter) ? { ...parameter, center: value } : { ...parameter, value };
      this.paintService.paintLeafObject(id, { opacity });
    }
  }

  /** What the scene shows now, leaf by leaf: a group keeps no paint of its own. */
  private readRecipes(): Record<string, PaintRecipe> {
    const ids = this.selectedObjectIds().flatMap((id) => this.sceneService.getLeafIds(id));
    const recipes = ids.map((id) => [id, this.paintService.getLeafObjectRecipe(id)] as const);
    // Leaves without a recipe are dropped, so the action gets no empty entries.
    return Object.fromEntries(recipes.filter((entry): entry is [string, PaintRecipe] => !!entry[1]));
  }
}
