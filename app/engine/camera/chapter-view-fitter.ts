import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import type { KestrovaneChapter, KestrovaneEngine } from "@engine";
import { vectorDistance } from "./boundary";
import { frameBoundary, getNarrowStep } from "./camera-flight";
import { normalizeVector, toModelPoint, toScenePoint, toVector } from "./camera-points";
import type { BoundaryModel, CameraLocation, Point } from "./camera.records";
import { engineLibrary } from "../engine-library";
import { EngineService } from "../engine.service";
import { SceneService } from "../scene/scene.service";
import { SelectedChapterSelectors } from "../selected-chapter";
import { SCENE_SCALE } from "../units";

/** The share of a narrow canvas's height that the chapter's bar leaves free, above and below the middle. */
const UNCOVERED = 0.8;

/** A view for wide canvases. */
interface WideView {
  view: CameraLocation;
  /** How far the camera must step back from it in a canvas narrower than high, in scene units. */
  getStep: (aspect: number) => number;
}

/** The camera that shows the view in a canvas of this shape. */
interface FittedView extends WideView {
  shown: CameraLocation;
  aspect: number;
}

/** Shows a chapter's own view, or a structure, from farther away in a canvas too narrow for it. */
@Injectable({ providedIn: "root" })
export class ChapterViewFitter {
  private readonly engineService = inject(EngineService);
  private readonly sceneService = inject(SceneService);
  private readonly store = inject(Store);
  private readonly engines = new WeakSet<KestrovaneEngine>();

  /** The last view that the camera was sent to, if it was a chapter's own or a structure's. */
  fitted?: FittedView;
  /** The last structure's view that was asked for. */
  private framed?: FittedView;
  /** The chapter's own view. It is measured when the chapter opens: what moves or is hidden later would change it. */
  private opened?: WideView & { chapter?: KestrovaneChapter };

  /** The studio stores what it shows, so it doesn't ask for this: there every view stays as it is. */
  enable(engine: KestrovaneEngine): void {
    this.engines.add(engine);
  }

  /** A story that is gone must not keep its geometry. */
  forget(): void {
    this.fitted = this.framed = this.opened = undefined;
  }

  /**
   * The camera that shows a view. Chapters' own views are told by identity: a saved position or an embedding page may
   * name the same place, and means just that.
   */
  fit(view: CameraLocation): CameraLocation {
    this.fitted = undefined;
    if (!this.isEnabled) return view;
    if (this.isOwn(view)) return this.show(this.open(view));
    // An isolated structure's view comes back as a copy, since it can be undone.
    if (!this.framed || !deepEqual(view, this.framed.shown)) return view;
    this.fitted = this.framed;
    return this.framed.shown;
  }

  /** The camera that shows the boundary from the same side as the given one. */
  frame(camera: CameraLocation, boundary: BoundaryModel): CameraLocation {
    const view = frameBoundary(camera, boundary);
    if (!this.isEnabled) return view;
    const getStep = (aspect: number) => {
      const half = Math.tan(this.fov / 2);
      return SCENE_SCALE * getNarrowStep(view, boundary, aspect * half, UNCOVERED * half);
    };
    this.framed = this.fitToCanvas({ view, getStep });
    return this.framed.shown;
  }

  /** Where the author wants the model to turn about; undefined for other views than the chapter's own. */
  getRotationCenter(view: CameraLocation): Point | undefined {
    return this.isOwn(view) ? this.store.selectSnapshot(SelectedChapterSelectors.getChapterRotationCenter) : undefined;
  }

  /** The view while it is fitted to a canvas of another shape. */
  get outdated(): FittedView | undefined {
    return this.fitted?.aspect === this.getCanvasAspect() ? undefined : this.fitted;
  }

  show(view: WideView): CameraLocation {
    this.fitted = this.fitToCanvas(view);
    return this.fitted.shown;
  }

  isOwn(view: CameraLocation): boolean {
    return view === this.store.selectSnapshot(SelectedChapterSelectors.getChapterCamera);
  }

  private get isEnabled(): boolean {
    const { engine } = this.engineService;
    return !!engine && this.engines.has(engine);
  }

  /** The vertical field of view, in radians. */
  private get fov(): number {
    return this.engineService.engine?.camera.fov ?? 0;
  }

  private open(view: CameraLocation): WideView {
    const chapter = this.sceneService.getChapter();
    if (this.opened?.view === view && this.opened.chapter === chapter) return this.opened;
    const { getObjectOutline, getStepBack } = engineLibrary();
    const shown = [...this.sceneService.getObjects().values()].filter((object) => object.shown);
    const outlines = shown.map(getObjectOutline);
    const [position, target, up] = [toScenePoint(view.eye), toScenePoint(view.look), toVector(view.up)];
    const getStep = (aspect: number) => getStepBack(outlines, { position, target, up, fov: this.fov }, aspect);
    this.opened = { view, chapter, getStep };
    return this.opened;
  }

  private fitToCanvas({ view, getStep }: WideView): FittedView {
    const aspect = this.getCanvasAspect();
    return { view, getStep, shown: this.stepBack(view, aspect < 1 ? getStep(aspect) : 0), aspect };
  }

  private getCanvasAspect(): number {
    const { width = 1, height = 1 } = this.engineService.engine?.renderer?.canvas ?? {};
    return width / height || 1;
  }

  private stepBack(view: CameraLocation, step: number): CameraLocation {
    const { story } = this.engineService.engine ?? {};
    if (!story || step === 0) return view;
    const [position, target] = [toScenePoint(view.eye), toScenePoint(view.look)];
    const distance = vectorDistance(position, target) + step;
    // A limit that was chosen for a wide canvas would cut the structures off again.
    const { cameraController } = story;
    cameraController.maxDistance = Math.max(cameraController.maxDistance, distance);
    const direction = normalizeVector(position.map((value, axis) => value - target[axis]));
    return { ...view, eye: toModelPoint(target.map((value, axis) => value + distance * direction[axis])) };
  }
}
