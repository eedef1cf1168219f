import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { distinctUntilChanged, filter, pairwise, Subscription, switchMap } from "rxjs";
import type { LayerGroup } from "@app/story/chapters/chapter";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { computeGroupPositionsByFraction, getObjectVisibilityFromGroups } from "./layer-arithmetic";
import { LayerMovesService } from "./layer-moves.service";
import { SceneService } from "@app/engine/scene/scene.service";

/** Layers in groups, each with a position of its own. */
@Injectable({ providedIn: "root" })
export class VisibilityLayersService {
  private readonly store = inject(Store);
  private readonly moves = inject(LayerMovesService);
  private readonly sceneService = inject(SceneService);

  readonly computeGroupPositionsByFraction = computeGroupPositionsByFraction;
  readonly getObjectVisibilityFromGroups = getObjectVisibilityFromGroups;

  private subscriptions = new Subscription();

  initObservables(): void {
    this.destroyObservables();
    this.subscriptions = this.store
      .select(StoryChaptersState.getSelectedChapterId)
      .pipe(
        filter((id) => !!id),
        distinctUntilChanged(),
        switchMap(() => this.listenForCurrentLayerGroupsChanges()),
      )
      .subscribe(([previous, groups]) => this.showGroups(previous, groups));
  }

  /** The selected chapter's groups before and after each change; the first ones are those that it opens with. */
  listenForCurrentLayerGroupsChanges() {
    return this.store.select(StoryChaptersState.getSelectedChapterLayerGroups).pipe(
      filter((groups) => groups.length > 0),
      pairwise(),
    );
  }

  destroyObservables(): void {
    this.subscriptions.unsubscribe();
  }

  /** A layer may name a group that also holds what the chapter doesn't offer, such as another chapter's body. */
  syncLayerGroupsToScene(groups: readonly LayerGroup[]): void {
    const nodes = this.store.selectSnapshot(EngineNodesState.getAvailableNodes);
    const shown = Object.entries(getObjectVisibilityFromGroups(groups)).filter(([id]) => id in nodes);
    this.sceneService.setShownObjects({ showObjects: Object.fromEntries(shown) });
  }

  /** While another chapter loads, the nodes are still those of the former one. */
  syncLayerGroupsToState(chapterId: string, groups: readonly LayerGroup[], record: boolean): void {
    if (chapterId !== this.store.selectSnapshot(EngineNodesState.getActiveChapter)) return;
    this.store.dispatch(new UpdateNodesShown(false, null, getObjectVisibilityFromGroups(groups), record));
  }

  /** Applies only the groups that were moved: in the others, single objects may have been hidden or shown. */
  private showGroups(previous: readonly LayerGroup[], groups: readonly LayerGroup[]): void {
    const byLayer = getObjectVisibilityFromGroups(groups.filter((group) => !previous.includes(group)));
    const shown = this.moves.move(previous, groups, Object.keys(byLayer)) ?? byLayer;
    this.store.dispatch(new UpdateNodesShown(false, null, shown, false));
  }
}
