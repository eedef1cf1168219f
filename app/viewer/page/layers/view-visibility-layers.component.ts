/*
 * Lists the body systems of the selected chapter with a slider and a show/hide button for each,
 * next to the skin picker. Positions are counted from the node states rather than taken from the
 * chapter, so the list follows changes made by other tools. Sliders and buttons end in one method
 * that updates the scene, the chapter or both. During a drag, a local signal holds the handle's
 * position until the change is stored.
 */
import { A11yModule } from "@angular/cdk/a11y";
import { Component, ElementRef, booleanAttribute, computed, inject, input, signal, viewChild } from "@angular/core";
import { MatTooltipModule } from "@angular/material/tooltip";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { VisibilityLayersService } from "@app/stage/layers/visibility-layers.service";
import type { LayerGroup } from "@app/story/chapters/chapter";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { countShownLayers } from "@app/story/chapters/visibility-layers";
import { StoryState } from "@app/story/open/story.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { Store } from "@ngxs/store";
import { type ViewLayerGroup, createViewLayerGroups } from "./layer-groups";
import type { SkinSchema } from "./skin-themes";
import { ViewSkinVariantsComponent } from "./view-skin-variants.component";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";

/** The body's systems, each with its layers to peel and a button to hide it. */
@Component({
  selector: "app-view-visibility-layers",
  imports: [A11yModule, ButtonComponent, MatTooltipModule, ViewSkinVariantsComponent],
  templateUrl: "./view-visibility-layers.component.html",
  styleUrl: "./view-visibility-layers.component.css",
  host: { "[class.compact]": "compact()", "(keydown.escape)": "handleKeyPress()" },
})
export class ViewVisibilityLayersComponent {
  readonly compact = input(false, { transform: booleanAttribute });

  private readonly store = inject(Store);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly layersService = inject(VisibilityLayersService);
  private readonly viewService = inject(ViewService);
  /**
   * Undefined while the picker is not rendered, hence the optional call when everything is
   * toggled.
   */
  private readonly skinLayersComponent = viewChild(ViewSkinVariantsComponent);

  /** The group whose slider is being dragged. */
  private readonly moving = signal<Pick<LayerGroup, "name" | "position"> | null>(null);

  private readonly skinLayersUI = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.SkinLayers));
  private readonly visibilityLayersUI = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.VisibilityLayers));
  private readonly chapterId = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterId);
  private readonly nodes = this.store.selectSignal(EngineNodesState.getAllNodeState);
  private readonly chapterGroups = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterLayerGroups);
  /** At the positions that the model shows: the anatomy tree and the tools hide and show layers too. */
  private readonly selectedChapterLayerGroups = computed(() => {
    const nodes = this.nodes()?.[this.chapterId() ?? ""];
    // A layer whose node has no state yet counts as hidden.
    const isShown = (id: string) => !!nodes?.[id]?.shown;
    return this.chapterGroups().map((group) => ({ ...group, position: countShownLayers(group.layers, isShown) }));
  });
  private readonly schema = this.store.selectSignal(StoryState.getVariantSchema("skin"));
  protected readonly lang = this.store.selectSignal(ViewState.getViewLanguage);
  protected readonly storyId = this.store.selectSignal(StoryState.getStoryId);
  protected readonly storyType = this.store.selectSignal(StoryState.getStoryType);

  protected readonly viewGroups = computed(() => createViewLayerGroups(this.selectedChapterLayerGroups()));
  /**
   * Also true for an empty list.
   */
  protected readonly allGroupsHidden = computed(() => !this.viewGroups().some(({ visible }) => visible));
  protected readonly skinVariantsSchema = computed(() => this.schema() as SkinSchema | undefined);
  /**
   * Needs both a skin schema in the story and the enabled interface entry.
   */
  protected readonly showSkinLayers = computed(() => !!this.skinVariantsSchema() && !!this.skinLayersUI()?.enable);
  protected readonly showVisibilityLayers = computed(
    () => this.viewGroups().length > 0 && !!this.visibilityLayersUI()?.enable,
  );

  protected readonly showText = $localize`Show Layer`;
  protected readonly hideText = $localize`Hide Layer`;

  protected getGroupAriaLabel({ visible, name }: ViewLayerGroup): string {
    return visible ? $localize`Hide ${name}:name: Layer` : $localize`Show ${name}:name: Layer`;
  }

  /** The slider's filled part, 0 to 1. */
  protected getFilled({ name, position, layers }: ViewLayerGroup): number {
    // Matched by name, since the group objects are made anew whenever the node states change. A
    // group of 4 layers dragged to 3 is filled to 3 / 4 = 0.75, whatever position the nodes give.
    const moved = this.moving();
    return (moved?.name === name ? moved.position : position) / layers.length;
  }

  protected handleSliderChange(group: ViewLayerGroup, position: number, toScene: boolean, toState: boolean): void {
    // A change that goes to the state ends the drag, and the slider returns to the position
    // counted from the nodes.
    this.moving.set(toState ? null : { name: group.name, position });
    this.setLayerGroupVisibility([{ ...group, position }], toScene, toState);
  }

  protected toggleGroupVisibilityClick(group: ViewLayerGroup): void {
    // All or nothing: a group with 2 of 5 layers shown counts as visible, so a click hides the
    // rest.
    this.setFraction([group], group.visible ? 0 : 1);
  }

  protected handleToggleAllClick(groups: ViewLayerGroup[], allHidden: boolean): void {
    // One visible group is enough to make the click hide all of them; they are shown only when all
    // are hidden.
    this.setFraction(groups, allHidden ? 1 : 0);
    // Hiding everything also turns the skin off, while showing everything leaves the skin as it
    // is.
    this.skinLayersComponent()?.toggleVisibility(allHidden);
  }

  /** Escape in an open menu closes the menu alone. */
  protected handleKeyPress(): void {
    if (this.viewService.elementHasFocus(this.element) && !this.viewService.isMaterialMenuOut()) {
      this.viewService.toggleLayers(false);
    }
  }

  private setFraction(groups: readonly ViewLayerGroup[], fraction: number): void {
    // The service gets copies, so a position written to one can't change the groups held by the
    // computed signal. The copies are shallow: the layers arrays are still shared and must not be
    // altered.
    const copies = groups.map((group) => ({ ...group }));
    this.setLayerGroupVisibility(this.layersService.computeGroupPositionsByFraction(copies, fraction), true, true);
  }

  /**
   * Takes one group from a slider or many from a button, so that a toggle of all groups reaches
   * the service as one call.
   */
  private setLayerGroupVisibility(groups: LayerGroup[], toScene: boolean, toState: boolean): void {
    const chapterId = this.chapterId();
    if (toScene) this.layersService.syncLayerGroupsToScene(groups);
    // Skipped without a selected chapter, while the scene is updated regardless.
    if (toState && chapterId) this.layersService.syncLayerGroupsToState(chapterId, groups, true);
  }
}
