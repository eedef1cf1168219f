import { LiveAnnouncer } from "@angular/cdk/a11y";
import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { produceWithPatches } from "immer";
import { firstValueFrom } from "rxjs";
import { applyNodeShownPatch } from "./nodes-shown";
import { UndoActions, type UndoPatch } from "@app/core/undo/undo.actions";
import { recipeParameterNames } from "@app/core/color/paint-recipe";
import { GLASS_RECIPE } from "@app/core/color/recipe-presets";
import { STUDIO_PAINT } from "@app/core/color/studio-paint.token";
import { isBoundaryValid } from "../camera/boundary";
import { CameraService } from "../camera/camera.service";
import { PatchCameraState } from "../camera/engine-camera.actions";
import { EngineCameraState } from "../camera/engine-camera.state";
import {
  PatchNodes,
  UpdateNodesChecked,
  UpdateNodesPaint,
  UpdateNodesSelected,
  UpdateNodesShown,
} from "./engine-nodes.actions";
import { EngineNodesState } from "./engine-nodes.state";
import { EngineSelectors } from "../engine.selectors";
import type { Graph } from "./graph";
import { GraphService } from "./graph.service";
import { SelectedChapterSelectors } from "../selected-chapter";
import { SceneService } from "../scene/scene.service";

/** How long an isolate waits for objects that were never loaded, in milliseconds. */
const LOAD_LIMIT = 10_000;

/** User operations on the model's objects: show, isolate, fade and paint. */
@Injectable({ providedIn: "root" })
export class NodeService {
  private readonly store = inject(Store);
  private readonly announcer = inject(LiveAnnouncer);
  private readonly cameraService = inject(CameraService);
  private readonly graphService = inject(GraphService);
  private readonly sceneService = inject(SceneService);

  show(show: boolean, ...objectIds: string[]): void {
    this.store.dispatch(new UpdateNodesShown(show, objectIds));
  }

  /** Isolates the objects: hides all others and frames them, as one step for undo. */
  async hideInverse(objectIds: readonly string[]): Promise<void> {
    const chapterId = this.selectedChapterId;
    const scene = this.sceneService.getAnatomySceneGraph();
    const steps = [this.hideOthers(objectIds)];
    try {
      steps.push(await this.frame(objectIds));
    } finally {
      // The model may have been left while objects loaded; the next one has a selection and a history of its own.
      if (scene === this.sceneService.getAnatomySceneGraph()) {
        this.clearSelection();
        const done = steps.filter((step) => step !== undefined);
        this.store.dispatch(new UndoActions.SavePatches(done, chapterId));
      }
    }
  }

  fade(objectIds: readonly string[], keepsRevealed = false): void {
    this.store.dispatch(new UpdateNodesPaint(GLASS_RECIPE, objectIds, null, true, keepsRevealed)).subscribe(() => {
      void this.announcer.announce($localize`Fade complete`);
    });
  }

  fadeInverse(objectIds: readonly string[]): void {
    const others = this.graphService.getInverseSelection(this.viewGraph, objectIds);
    // Nothing to fade, so nothing to announce either.
    if (others.length > 0) this.fade(others, true);
  }

  /** Applies the current recipe of the studio's paint tool. */
  applyCurrentRecipe(objectIds: readonly string[]): void {
    const recipe = this.store.selectSnapshot(STUDIO_PAINT)?.currentRecipe;
    if (!recipe) return;
    const unset = Object.fromEntries(recipeParameterNames.map((name) => [name, recipe[name] ?? false]));
    this.store.dispatch(new UpdateNodesPaint({ ...recipe, ...unset }, objectIds));
    this.sceneService.setNodesProperty(Object.fromEntries(objectIds.map((id) => [id, false])), "selected");
  }

  clearSelection(): void {
    this.store.dispatch([new UpdateNodesSelected(), new UpdateNodesChecked(false)]);
  }

  private get selectedChapterId(): string | null {
    return this.store.selectSnapshot(SelectedChapterSelectors.getSelectedChapterId);
  }

  private get viewGraph(): Graph {
    return this.store.selectSnapshot(EngineSelectors.getViewGraph);
  }

  private hideOthers(objectIds: readonly string[]): UndoPatch | undefined {
    const graph = this.viewGraph;
    const groups = objectIds.map((id) => this.graphService.getLeafDescendants(graph, id));
    const state = this.store.selectSnapshot(EngineNodesState.getState);
    const change = applyNodeShownPatch(state, { patch: this.graphService.isolate(graph, groups) }, this.sceneService);
    if (!change) return undefined;
    const { patches: forward, inversePatches: inverse } = change;
    this.store.dispatch(new PatchNodes(forward));
    return { forward, inverse, patchAction: PatchNodes };
  }

  /** Flies the camera to the objects. Returns the undo patch, or undefined when they have no valid boundary. */
  private async frame(objectIds: readonly string[]): Promise<UndoPatch | undefined> {
    const chapterId = this.selectedChapterId;
    const scene = this.sceneService.getAnatomySceneGraph();
    if (!(await this.waitForObjects(objectIds))) console.warn("Error loading objects for isolation...");
    // Another chapter or model has come meanwhile, with a camera of its own.
    if (this.selectedChapterId !== chapterId || scene !== this.sceneService.getAnatomySceneGraph()) return undefined;
    const boundary = this.sceneService.getObjectBoundaryByIds(objectIds);
    if (!isBoundaryValid(boundary)) return undefined;
    const camera = this.cameraService.getCameraAfterFlyTo(boundary);
    const { cameraFlyTo } = this.store.selectSnapshot(EngineCameraState.getState);
    const [, forward, inverse] = produceWithPatches({ cameraFlyTo }, (draft) => {
      draft.cameraFlyTo = camera;
    });
    await firstValueFrom(this.store.dispatch(new PatchCameraState(forward)), { defaultValue: undefined });
    void this.announcer.announce($localize`Isolate complete`);
    return { forward, inverse, patchAction: PatchCameraState };
  }

  /** Waits for the objects' leaves (groups emit no "load"), with a timeout, since a failed load emits no event. */
  private async waitForObjects(objectIds: readonly string[]): Promise<boolean> {
    const leaves = objectIds.flatMap((id) => this.sceneService.getLeaves(id));
    const timeLimit = new Promise<boolean[]>((resolve) => setTimeout(() => resolve([false]), LOAD_LIMIT));
    const loaded = await Promise.race([this.sceneService.getObjectsLoaded(leaves), timeLimit]);
    return loaded.every(Boolean);
  }
}
