import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import type { KestrovaneEngine } from "@engine";
import { vectorDistance } from "./boundary";
import { normalizeVector, toModelPoint, toScenePoint, toVector } from "./camera-points";
import type { CameraLocation, Point } from "./camera.records";
import { engineLibrary } from "../engine-library";
import { EngineService } from "../engine.service";
import { SceneService } from "../scene/scene.service";
import { SelectedChapterSelectors } from "../selected-chapter";

/** A chapter's own view, and the camera that shows it in a canvas of this shape. */
interface FittedView {
  view: CameraLocation;
  shown: CameraLocation;
  aspect: number;
}

/** Shows a chapter's own view from farther away in a canvas too narrow for it. */
@Injectable({ providedIn: "root" })
export class ChapterViewFitter {
  private readonly engineService = inject(EngineService);
  private readonly sceneService = inject(SceneService);
  private readonly store = inject(Store);
  private readonly engines = new WeakSet<KestrovaneEngine>();

  /** The last view that was asked for, if it was a chapter's own. */
  fitted?: FittedView;

  /** The studio stores what it shows, so it doesn't ask for this: there every view stays as it is. */
  enable(engine: KestrovaneEngine): void {
    this.engines.add(engine);
  }

  /**
   * The camera that shows a view. Chapters' own views are told by identity: a saved position or an embedding page may
   * name the same place, and means just that.
   */
  fit(view: CameraLocation): CameraLocation {
    this.fitted = undefined;
    const { engine } = this.engineService;
    return engine && this.engines.has(engine) && this.isOwn(view) ? this.show(view) : view;
  }

  /** Where the author wants the model to turn about; undefined for other views than the chapter's own. */
  getRotationCenter(view: CameraLocation): Point | undefined {
    return this.isOwn(view) ? this.store.selectSnapshot(SelectedChapterSelectors.getChapterRotationCenter) : undefined;
  }

  /** The view while it is fitted to a canvas of another shape. */
  get outdated(): FittedView | undefined {
    return this.fitted?.aspect === this.getCanvasAspect() ? undefined : this.fitted;
  }

  show(view: CameraLocation): CameraLocation {
    const aspect = this.getCanvasAspect();
    const shown = this.stepBack(view, aspect);
    this.fitted = { view, shown, aspect };
    return shown;
  }

  private isOwn(view: CameraLocation): boolean {
    return view === this.store.selectSnapshot(SelectedChapterSelectors.getChapterCamera);
  }

  private getCanvasAspect(): number {
    const { width = 1, height = 1 } = this.engineService.engine?.renderer?.canvas ?? {};
    return width / height || 1;
  }

  private stepBack(view: CameraLocation, aspect: number): CameraLocation {
    const { camera, story } = this.engineService.engine ?? {};
    if (!camera || !story) return view;
    const [position, target, up] = [toScenePoint(view.eye), toScenePoint(view.look), toVector(view.up)];
    const framing = { position, target, up, fov: camera.fov };
    const step = engineLibrary().getStepBack(this.sceneService.getObjects().values(), framing, aspect);
    if (step === 0) return view;
    const distance = vectorDistance(position, target) + step;
    // A limit that was chosen for a wide canvas would cut the structures off again.
    const { cameraController } = story;
    cameraController.maxDistance = Math.max(cameraController.maxDistance, distance);
    const direction = normalizeVector(position.map((value, axis) => value - target[axis]));
    return { ...view, eye: toModelPoint(target.map((value, axis) => value + distance * direction[axis])) };
  }
}
