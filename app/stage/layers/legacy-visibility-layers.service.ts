/*
 * Peels a chapter's layers by an index, the number of outer layers that are hidden, and a
 * position, how far the layer at that index has faded. A drag can change the scene alone through
 * `syncLayersToScene`, while a changed slider record in the store arrives in `followSlider` and
 * changes the node states too. The two index fields hold what was applied last, so that only the
 * layers between the old and the new index are touched. The index has to be applied before the
 * position, because the fade finds its layer by the index.
 */
import { inject, Injectable } from "@angular/core";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { combineLatest, debounceTime, Subscription } from "rxjs";
import { SetTheCurrentVisibilityLayersIndexAndPosition } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import type { SliderLayers } from "@app/story/chapters/chapter";
import type { VisibilityLayer } from "@app/story/open/story.records";
import { DEFAULT_RECIPE_PARAMETERS, isFresnelParameter, type SetParameter } from "@app/core/color/paint-recipe";
import { SetActiveChapter, UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { EngineSelectors } from "@app/engine/engine.selectors";
import * as arithmetic from "./layer-arithmetic";
import { LayerMovesService } from "./layer-moves.service";
import { groupIds, PaintService } from "@app/engine/paint/paint.service";
import { SceneService } from "@app/engine/scene/scene.service";

type Layers = readonly VisibilityLayer[];
type CurrentLayers = SliderLayers["currentLayers"];

/** Multiplies an opacity parameter by a factor. */
function scaleOpacity(opacity: SetParameter<number>, factor: number): SetParameter<number> {
  // A Fresnel opacity has two values, and both take the factor: center 0.2 and edge 0.8 become 0.1
  // and 0.4 at a factor of 0.5. The result is a copy, so the remembered opacity stays unscaled.
  return isFresnelParameter(opacity)
    ? { ...opacity, center: opacity.center * factor, edge: opacity.edge * factor }
    : { ...opacity, value: opacity.value * factor };
}

/** One slider that peels a chapter's layers from the outside. */
@Injectable({ providedIn: "root" })
export class LegacyVisibilityLayersService {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly sceneService = inject(SceneService);
  private readonly paintService = inject(PaintService);
  private readonly moves = inject(LayerMovesService);

  readonly getThreshold = arithmetic.getThreshold;
  readonly fractionToIndex = arithmetic.fractionToIndex;
  readonly fractionToPosition = arithmetic.fractionToPosition;
  readonly indexPositionToFraction = arithmetic.indexPositionToFraction;
  readonly fractionToPercent = arithmetic.fractionToPercent;
  readonly percentToFraction = arithmetic.percentToFraction;

  /** The layer index last applied through the store, and the one last applied to the scene directly. */
  private nodesLayerIndex = 0;
  /**
   * During a drag only this index moves. The next change through the store starts from
   * `nodesLayerIndex` and so covers the whole way of the drag.
   */
  private objectsLayerIndex = 0;
  /**
   * The opacity from the chapter's node states, by object id. Fades multiply this base and not the
   * last faded value: going from position 0.5 to 0.6 gives a factor of 0.4, not 0.5 * 0.4.
   */
  private nodeChapterOpacities = new Map<string, SetParameter<number>>();
  private subscriptions = new Subscription();

  initObservables(): void {
    this.destroyObservables();
    this.nodesLayerIndex = 0;
    this.objectsLayerIndex = 0;
    this.nodeChapterOpacities.clear();
    // A closed `Subscription` at once ends whatever is added to it, so each start needs a new one.
    this.subscriptions = new Subscription();
    const chapterId = this.store.select(StoryChaptersState.getSelectedChapterId);
    const shownChapter = this.store.select(EngineSelectors.getChapter);
    this.subscriptions.add(
      combineLatest([chapterId, shownChapter]).subscribe(([id, shown]) => {
        // The selected and the shown chapter may change at different moments. The opacities are
        // read once both agree.
        if (id && id === shown) this.updateNodeChapterOpacities(id);
      }),
    );
    // Activating a chapter repaints its objects, so the slider's half-faded layer must be faded again.
    this.subscriptions.add(
      this.actions.pipe(ofActionDispatched(SetActiveChapter), debounceTime(0)).subscribe(() => {
        // The action is reported before its handlers run. `debounceTime(0)` puts this off to a
        // later task, after their synchronous part.
        const { layers, position } =
          this.store.selectSnapshot(StoryChaptersState.getSelectedChapter)?.sliderLayers?.currentLayers ?? {};
        if (layers && position) this.updateLayerPosition(position, layers, true);
      }),
    );
    let last: { id: string; slider: CurrentLayers } | undefined;
    this.subscriptions.add(
      this.store.select(StoryChaptersState.getSelectedChapter).subscribe((chapter) => {
        const slider = chapter?.sliderLayers.currentLayers;
        // The chapter also emits for changes that don't concern the slider; those keep the same
        // slider record and end here.
        if (!slider || slider === last?.slider) return;
        // A record of another chapter is no earlier position of this slider, so it isn't passed
        // on.
        const previous = last?.id === chapter.id ? last.slider : undefined;
        last = { id: chapter.id, slider };
        this.followSlider(slider, previous);
      }),
    );
  }

  destroyObservables(): void {
    this.subscriptions.unsubscribe();
  }

  syncLayersToState(chapterId: string, index: number, position: number): void {
    this.store.dispatch(new SetTheCurrentVisibilityLayersIndexAndPosition(chapterId, index, position, true));
  }

  /** With `useNodes` the store changes too; without it only the scene does, as while the slider is dragged. */
  syncLayersToScene(layers: Layers, index: number, position: number, useNodes: boolean): void {
    this.updateLayerIndex(index, layers, useNodes);
    this.updateLayerPosition(position, layers, useNodes);
  }

  getCurrentLayerIndexProp(useNodes: boolean): "nodesLayerIndex" | "objectsLayerIndex" {
    return useNodes ? "nodesLayerIndex" : "objectsLayerIndex";
  }

  updateLayerIndex(index: number, layers: Layers, useNodes: boolean): void {
    const previous = this[this.getCurrentLayerIndexProp(useNodes)];
    if (index === previous) return;
    this.restoreLayers(index, previous, layers, useNodes);
    if (useNodes) this.nodesLayerIndex = index;
    // A change through the store reaches the scene too, so this index follows in both cases.
    this.objectsLayerIndex = index;
  }

  updateLayerPosition(position: number, layers: Layers, useNodes: boolean): void {
    // Uses the index that `updateLayerIndex` has just stored. A position of 0.25 leaves this layer
    // 0.75 of its opacity.
    const layer = layers[this[this.getCurrentLayerIndexProp(useNodes)]];
    if (layer?.objectIds.length) this.setObjectsOpacity(layer.objectIds, 1 - position);
  }

  /** Hides the layers that were passed on the way in, or brings them back on the way out. */
  restoreLayers(newIndex: number, oldIndex: number, layers: Layers, useNodes: boolean): void {
    const peels = newIndex > oldIndex;
    // Going in from index 1 to 3, slice(1, 3) hides layers 1 and 2. Going back from 3 to 1,
    // slice(2, 4) gives layers 2 and 3 their full opacity.
    const passed = peels ? layers.slice(oldIndex, newIndex) : layers.slice(newIndex + 1, oldIndex + 1);
    const ids = passed.flatMap(({ objectIds }) => objectIds);
    this.setObjectsOpacity(ids, peels ? 0 : 1);
    // On the way out the layer at the new index was hidden as well, so it is shown again. Its
    // opacity is left to `updateLayerPosition`, which must follow.
    const shown = peels ? ids : [...ids, ...(layers[newIndex]?.objectIds ?? [])];
    if (shown.length === 0) return;
    if (useNodes) this.setNodesShown(shown, !peels);
    else this.setObjectsShown(shown, !peels);
  }

  setObjectsOpacity(objectIds: readonly string[], factor: number): void {
    // Objects that the chapter has no opacity for start from the default one. Those with the same
    // opacity are then painted together.
    const getOpacity = (id: string) => this.nodeChapterOpacities.get(id) ?? DEFAULT_RECIPE_PARAMETERS.opacity;
    for (const [opacity, ids] of groupIds(objectIds, getOpacity)) {
      this.paintService.paintLeafObjects(ids, { opacity: scaleOpacity(opacity, factor) });
    }
  }

  setObjectsShown(objectIds: readonly string[], shown: boolean): void {
    this.sceneService.setShownObjects({ showObjects: Object.fromEntries(objectIds.map((id) => [id, shown])) });
  }

  setNodesShown(objectIds: readonly string[], shown: boolean): void {
    this.store.dispatch(new UpdateNodesShown(shown, objectIds, null, false));
  }

  /** Applies the chapter's slider position to the scene; `previous` is the position before. */
  private followSlider(slider: CurrentLayers, previous?: CurrentLayers): void {
    const { layers = [], index, position } = slider;
    // Compared by value, because a new slider record may hold an equal copy of the layers.
    const isMove = !!previous && deepEqual(previous.layers ?? [], layers);
    // Another list of layers has come: an index of the old one means nothing in it.
    if (!isMove) this.nodesLayerIndex = this.objectsLayerIndex = index ?? 0;
    const objectIds = layers.flatMap((layer) => layer.objectIds);
    // Has to run before the scene is synchronized: it notes what is shown at the position being
    // left, and the next step overwrites that.
    const shown = isMove ? this.moves.move(previous, slider, objectIds) : undefined;
    if (index === undefined || position === undefined) return;
    // When both indexes were set to `index` above, `updateLayerIndex` finds no difference, and
    // only the fade is applied.
    this.syncLayersToScene(layers, index, position, true);
    // Comes last, so that the flags remembered for this position overrule those that the layers
    // alone have set.
    if (shown) this.store.dispatch(new UpdateNodesShown(false, null, shown, false));
  }

  /**
   * Clearing first drops the objects of the former chapter. A chapter without node states leaves
   * the map empty, and `setObjectsOpacity` then uses the default opacity.
   */
  updateNodeChapterOpacities(chapterId: string): void {
    this.nodeChapterOpacities.clear();
    const nodes = this.store.selectSnapshot(EngineNodesState.getAllNodeState)?.[chapterId] ?? {};
    for (const { objectId, paint } of Object.values(nodes)) {
      this.nodeChapterOpacities.set(objectId, paint.opacity || DEFAULT_RECIPE_PARAMETERS.opacity);
    }
  }
}
