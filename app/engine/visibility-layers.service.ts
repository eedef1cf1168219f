/*
 * Keeps the nodes shown in the 3D view in step with the layer groups of the selected chapter. A
 * non-empty chapter id starts a fresh listener on that chapter's groups, and a later change of
 * them becomes a record of visible objects that is dispatched to the store. The two sync methods
 * bypass this path: one writes visibility straight to the scene, the other stores new positions.
 */
import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { distinctUntilChanged, filter, skip, Subscription, switchMap } from "rxjs";
import type { LayerGroup } from "@app/story/chapter";
import { SetTheCurrentGroupLayersPosition } from "@app/story/story-chapters.actions";
import { StoryChaptersState } from "@app/story/story-chapters.state";
import { UpdateNodesShown } from "./engine-nodes.actions";
import { computeGroupPositionsByFraction, getObjectVisibilityFromGroups } from "./layer-arithmetic";
import { SceneService } from "./scene.service";

/** Layers in groups, each with a position of its own. */
@Injectable({ providedIn: "root" })
export class VisibilityLayersService {
  private readonly store = inject(Store);
  private readonly sceneService = inject(SceneService);

  readonly computeGroupPositionsByFraction = computeGroupPositionsByFraction;
  readonly getObjectVisibilityFromGroups = getObjectVisibilityFromGroups;

  private subscriptions = new Subscription();

  initObservables(): void {
    // Ends an earlier subscription first, so repeated calls don't dispatch the same change twice.
    this.destroyObservables();
    this.subscriptions = this.store
      .select(StoryChaptersState.getSelectedChapterId)
      .pipe(
        filter((id) => !!id),
        distinctUntilChanged(),
        switchMap(() => this.listenForCurrentLayerGroupsChanges()),
      )
      .subscribe((groups) => {
        const shown = getObjectVisibilityFromGroups(groups);
        this.store.dispatch(new UpdateNodesShown(false, null, shown, false));
      });
  }

  /** The selected chapter's groups each time they change; the first ones are those that it opens with. */
  listenForCurrentLayerGroupsChanges() {
    // Empty lists are dropped before skip counts, so it is the first filled list that is passed
    // over. switchMap subscribes anew for each chapter, which starts the count again.
    return this.store.select(StoryChaptersState.getSelectedChapterLayerGroups).pipe(
      filter((groups) => groups.length > 0),
      skip(1),
    );
  }

  destroyObservables(): void {
    this.subscriptions.unsubscribe();
  }

  /**
   * Changes the scene alone; nothing is dispatched, so the stored positions stay as they were.
   */
  syncLayerGroupsToScene(groups: readonly LayerGroup[]): void {
    this.sceneService.setShownObjects({ showObjects: getObjectVisibilityFromGroups(groups) });
  }

  syncLayerGroupsToState(chapterId: string, groups: LayerGroup[], record: boolean): void {
    this.store.dispatch(new SetTheCurrentGroupLayersPosition(chapterId, groups, record));
  }
}
