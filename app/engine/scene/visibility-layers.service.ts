import { inject, Injectable } from "@angular/core";
import { Actions, ofActionDispatched, Store } from "@ngxs/store";
import { distinctUntilChanged, filter, pairwise, Subscription, switchMap } from "rxjs";
import type { LayerGroup } from "@app/story/chapters/chapter";
import { SetTheCurrentGroupLayersPosition } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { UndoActions } from "@app/story/undo/undo.actions";
import { UpdateNodesShown } from "../nodes/engine-nodes.actions";
import { EngineNodesState } from "../nodes/engine-nodes.state";
import { computeGroupPositionsByFraction, getObjectVisibilityFromGroups } from "./layer-arithmetic";
import { SceneService } from "./scene.service";

/** Layers in groups, each with a position of its own. */
@Injectable({ providedIn: "root" })
export class VisibilityLayersService {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly sceneService = inject(SceneService);

  readonly computeGroupPositionsByFraction = computeGroupPositionsByFraction;
  readonly getObjectVisibilityFromGroups = getObjectVisibilityFromGroups;

  private subscriptions = new Subscription();
  /**
   * What was shown when the groups left these positions. An undo brings the very same list back, and with it the single
   * objects that had been hidden or shown against their layer.
   */
  private readonly shownAt = new WeakMap<readonly LayerGroup[], Record<string, boolean>>();
  /** Only a single step back returns to that: undoing everything takes back what was done to those objects too. */
  private stepsBack = false;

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
    const steps = this.actions.pipe(ofActionDispatched(UndoActions.Undo, UndoActions.UndoAll, UndoActions.Redo));
    this.subscriptions.add(steps.subscribe((step) => (this.stepsBack = step instanceof UndoActions.Undo)));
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

  syncLayerGroupsToScene(groups: readonly LayerGroup[]): void {
    this.sceneService.setShownObjects({ showObjects: getObjectVisibilityFromGroups(groups) });
  }

  syncLayerGroupsToState(chapterId: string, groups: LayerGroup[], record: boolean): void {
    this.store.dispatch(new SetTheCurrentGroupLayersPosition(chapterId, groups, record));
  }

  private showGroups(previous: readonly LayerGroup[], groups: readonly LayerGroup[]): void {
    const shown = (this.stepsBack && this.shownAt.get(groups)) || getObjectVisibilityFromGroups(groups);
    const nodes = this.store.selectSnapshot(EngineNodesState.getNodes);
    this.shownAt.set(previous, Object.fromEntries(Object.keys(shown).map((id) => [id, !!nodes[id]?.shown])));
    this.store.dispatch(new UpdateNodesShown(false, null, shown, false));
  }
}
