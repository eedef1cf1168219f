import { Injectable, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { Actions, Store, ofActionDispatched, ofActionSuccessful } from "@ngxs/store";
import { mat4 } from "gl-matrix";
import { EMPTY, delay, distinctUntilChanged, filter, merge, of, pairwise, switchMap, takeUntil } from "rxjs";
import type { KestrovaneAnatomyObject, KestrovaneMeshNode } from "@engine";
import { isBoundaryValid } from "@app/engine/camera/boundary";
import { toPoint, toScenePoint } from "@app/engine/camera/camera-points";
import { CameraService } from "@app/engine/camera/camera.service";
import { SetCamera } from "@app/engine/camera/engine-camera.actions";
import { FlyToObject } from "@app/engine/engine.actions";
import { engineLibrary } from "@app/engine/engine-library";
import { EngineService } from "@app/engine/engine.service";
import { PatchFoundNode, SetFoundNode, UpdateNodesChecked } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import type { FoundNode } from "@app/engine/nodes/node-state";
import { SceneService } from "@app/engine/scene/scene.service";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { injectChapterShown } from "@app/stage/chapter-shown";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { RemoveContextLabel } from "@app/story/labels/labels.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { UndoState } from "@app/story/undo/undo.state";
import { ViewService } from "@app/viewer/page/state/view.service";

/** How many points of a structure are looked at. */
const SAMPLES = 60;
/** The share of them that must show: of less, such as a bone among muscles, nobody can make out the shape. */
const SEEN = 0.5;
const CENTROID = [1 / 3, 1 / 3, 1 / 3];

/** Brings a structure that a reader has selected by name into the picture. */
@Injectable({ providedIn: "root" })
export class StructureFinder {
  private readonly store = inject(Store);
  private readonly engineService = inject(EngineService);
  private readonly cameraService = inject(CameraService);
  private readonly sceneService = inject(SceneService);
  private readonly viewService = inject(ViewService);

  constructor() {
    const actions = inject(Actions);
    const cameraMoves = actions.pipe(ofActionDispatched(SetCamera, FlyToObject));
    const lastMove = toSignal(cameraMoves);
    const getChapterCamera = () => this.store.selectSnapshot(StoryChaptersSelectors.getChapterCamera);
    // "Isolate" and embedding pages place the camera before the glass ends.
    const isPlaced = () => {
      const move = lastMove();
      return move instanceof SetCamera && move.camera !== getChapterCamera();
    };
    // Other steps of undo have nothing to do with the glass, and leave the camera alone.
    const revealUndone = actions.pipe(ofActionSuccessful(PatchFoundNode));
    const isChapterShown = injectChapterShown();
    // Where a structure is hidden or covered again, nothing else would be left in the picture. Whoever ends the glass may
    // move the camera, though, or find the next structure.
    this.store
      .select(EngineNodesState.getFoundNode)
      .pipe(
        distinctUntilChanged((a, b) => a?.revealedIds === b?.revealedIds),
        pairwise(),
        switchMap(([before, found]) =>
          before?.revealedIds && !found?.revealedIds
            ? merge(of(found), revealUndone).pipe(
                delay(0),
                filter(() => !isPlaced()),
                filter(() => isChapterShown() && !this.hasOthersSelected(before) && !this.isInSight(before.objectId)),
                takeUntil(cameraMoves),
              )
            : EMPTY,
        ),
      )
      .subscribe(() => this.store.dispatch(new SetCamera(getChapterCamera())));
  }

  /** Whoever selects everything else, to hide or fade that, wants to keep the structure in view. */
  private hasOthersSelected({ revealedIds }: FoundNode): boolean {
    const checkedIds = this.store.selectSnapshot(EngineNodesState.getCheckedNodeIds);
    return checkedIds.length > 0 && !checkedIds.some((id) => revealedIds?.includes(id));
  }

  /** `others` are revealed already and stay so. */
  async show(objectId: string, others?: readonly string[]): Promise<void> {
    // A quiz may ask for what is hidden.
    const isQuiz = this.store.selectSnapshot(QuizState.getQuizModeActive);
    const isPlain = isQuiz || (!others && this.isInSight(objectId));
    const revealed = isPlain ? undefined : this.getLeavesToReveal(objectId);
    const revealedIds = revealed && [...(others ?? []), ...revealed.map((leaf) => leaf.objectId)];
    const foundNode = { objectId, revealedIds, undoCount: this.store.selectSnapshot(UndoState.getUndoCount) };
    this.store.dispatch([new SetFoundNode(foundNode), new RemoveContextLabel()]);
    // On phones and upright tablets the panel covers the picture.
    const width = this.store.selectSnapshot(BreakpointState.getHorizontalBreakpoint) ?? HorizontalBreakpoint.Large;
    if (width <= HorizontalBreakpoint.Medium) this.viewService.toggleSearch(undefined, false);
    if (revealed?.some(({ loaded }) => !loaded)) {
      await this.sceneService.getObjectsLoaded(revealed);
      if (this.store.selectSnapshot(EngineNodesState.getFoundNode) !== foundNode) return;
    }
    this.store.dispatch(new FlyToObject(objectId));
  }

  /** Ends what `show` began when the structure is chosen again; false where there is nothing to end. */
  leave(objectId: string, event?: Event | null): boolean {
    const found = this.store.selectSnapshot(EngineNodesState.getFoundNode);
    // A part of what was found counts as selected, too, but is to be found now.
    if (found && found.objectId !== objectId) this.store.dispatch(new UpdateNodesChecked(false));
    if (found?.objectId !== objectId || !found.revealedIds) return false;
    // Half of a double click doesn't take back the other.
    if ((event as UIEvent | undefined)?.detail !== 2) this.viewService.clearSelectedNodes();
    return true;
  }

  /** Of a group that shows in part, such as one form of an organ, the rest stays hidden. */
  private getLeavesToReveal(id: string): KestrovaneAnatomyObject[] {
    const leaves = this.sceneService.getLeaves(id);
    const shown = leaves.filter((leaf) => leaf.shown);
    return shown.length ? shown : leaves;
  }

  /** Whether the structure will show once the camera has flown to it. */
  private isInSight(id: string): boolean {
    const { engine } = this.engineService;
    const boundary = this.sceneService.getObjectBoundaryByIds([id]);
    if (!engine || !isBoundaryValid(boundary)) return false;
    const eye = toScenePoint(this.cameraService.getCameraAfterFlyTo(boundary).eye);
    const parts = this.sceneService.getLeaves(id).flatMap(({ objectId, renderables }) => {
      return renderables.map(({ meshNode }, index) => ({ objectId, index, meshNode }));
    });
    const own = new Set<unknown>(parts.map(({ meshNode }) => meshNode));
    const { meshOccludesMarkers } = engineLibrary().KestrovaneScreenMarker;
    const filter = (mesh: KestrovaneMeshNode) => own.has(mesh) || meshOccludesMarkers(mesh, engine);
    const perPart = Math.ceil(SAMPLES / parts.length);
    let seen = 0;
    for (const { objectId, index, meshNode } of parts) {
      const triangles = (meshNode?.geometry?.count ?? 0) / 3;
      for (let sample = 0.5; sample < perPart; sample++) {
        const first = 3 * Math.floor((sample / perPart) * triangles);
        const point = this.sceneService.getWorldPosition(objectId, first, CENTROID, index);
        const ray = point && mat4.targetTo(mat4.create(), eye, toScenePoint(toPoint(point)), [0, 1, 0]);
        const hit = ray && engine.rayCast(ray, { near: 0, filter });
        if (hit && own.has(hit.object)) seen++;
      }
    }
    return seen >= SEEN * perPart * parts.length;
  }
}
