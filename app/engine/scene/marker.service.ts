/*
 * Creates screen markers for labels and keeps them by id, one for each. A marker follows either a
 * point on a triangle or a position on its object. Once an engine is created, its frames move all
 * markers and then announce the new positions with one event; when the engine is destroyed, the
 * markers go too. Positions come in and go out in model units, while the markers themselves work
 * in scene units.
 */
import { inject, Injectable } from "@angular/core";
import type { KestrovaneEngine, KestrovaneScreenMarker } from "@engine";
import { isBoundaryValid, type Vector3 } from "../camera/boundary";
import { EngineEvent } from "../engine-event";
import { engineLibrary } from "../engine-library";
import { EngineService } from "../engine.service";
import { SceneService } from "./scene.service";
import { MODEL_SCALE, SCENE_SCALE } from "../units";

/** What a marker takes from a label. */
export interface MarkerRequest {
  id: string;
  /**
   * Without a chapter of this id, the marker belongs to the active chapter.
   */
  chapterId?: string;
  objectId?: string;
  /** position of the triangle's first index */
  primitiveIndex?: number;
  renderableIndex?: number;
  barycentric?: readonly number[];
  /** model units */
  pos?: readonly number[];
}

type MarkerView = NonNullable<Parameters<KestrovaneScreenMarker["update"]>[0]>;

interface XRFrameEvent {
  viewerPose?: { views: readonly MarkerView[] } | null;
}

/**
 * Equal weights that add up to 1, which is the middle of a triangle.
 */
const CENTROID: Vector3 = [1 / 3, 1 / 3, 1 / 3];

/** Keeps the screen positions of labels on the model. */
@Injectable({ providedIn: "root" })
export class MarkerService {
  private readonly engineService = inject(EngineService);
  private readonly sceneService = inject(SceneService);
  private readonly markers = new Map<string, KestrovaneScreenMarker>();

  constructor() {
    this.engineService.engineCreated$.subscribe((engine) => this.follow(engine));
    this.engineService.engineDestroyed$.subscribe(() => this.deleteMarkers());
  }

  /**
   * Gives undefined, with a warning, when the object, the engine or a chapter is lacking; a marker
   * that already has this id then stays in place.
   */
  createMarker(request: MarkerRequest): KestrovaneScreenMarker | undefined {
    const { id, objectId, primitiveIndex, renderableIndex = 0, barycentric = CENTROID } = request;
    const { engine } = this.engineService;
    const chapter = engine?.story?.chapters.find(({ id: chapterId }) => chapterId === request.chapterId);
    const owner = chapter ?? engine?.story?.activeChapter;
    if (!objectId) {
      console.warn("An object id is required for creating a marker.", id);
      return undefined;
    }
    const object = this.sceneService.getObjectById(objectId);
    if (!object || !engine || !owner) {
      console.warn("A valid object id is required for creating a marker.", id, objectId);
      return undefined;
    }
    // 0 is a valid index, the first triangle's, so a plain truth test would be wrong here.
    const isOnSurface = typeof primitiveIndex === "number" && primitiveIndex >= 0;
    // A given position comes first; on a surface none is needed, as the triangle and its weights
    // fix the point, and otherwise the object's centre serves.
    const position = request.pos ?? (isOnSurface ? undefined : this.getCenter(objectId));
    const marker = new (engineLibrary().KestrovaneScreenMarker)(
      engine,
      owner,
      {
        object,
        trackingMode: isOnSurface ? "primitive" : "object",
        renderableIndex,
        primitiveIndex,
        barycenter: barycentric as Vector3,
        worldPosition: position?.map((value) => value * SCENE_SCALE) as Vector3 | undefined,
        variantIndex: object.variant,
      },
      id,
      this.hasPageOverlay(engine) ? document.body : undefined,
    );
    // The old marker goes before the new one is stored; the other way round, this call would
    // destroy the new one.
    this.deleteMarker(id);
    this.markers.set(id, marker);
    // Places the marker at once instead of at the next frame.
    marker.update();
    return marker;
  }

  deleteMarker(id: string): void {
    this.markers.get(id)?.destroy();
    this.markers.delete(id);
  }

  deleteMarkers(): void {
    for (const id of [...this.markers.keys()]) this.deleteMarker(id);
  }

  getMarkerById(id: string): KestrovaneScreenMarker | undefined {
    return this.markers.get(id);
  }

  /** In model units. */
  getMarkerWorldPosition(marker?: KestrovaneScreenMarker | null): Vector3 | undefined {
    if (!marker) return undefined;
    const [x, y, z] = marker.marker3D.position;
    return [x * MODEL_SCALE, y * MODEL_SCALE, z * MODEL_SCALE];
  }

  /** CSS pixels from the top left corner of the canvas. */
  getCanvasPosition(marker?: KestrovaneScreenMarker | null): [number, number] | undefined {
    return marker ? [marker.screenPosition[0], marker.screenPosition[1]] : undefined;
  }

  /** The centre of the object's boundary, or the origin while its meshes haven't loaded. */
  private getCenter(objectId: string): Vector3 {
    const boundary = this.sceneService.getObjectBoundaryByIds([objectId]);
    return isBoundaryValid(boundary) ? this.sceneService.getObjectBoundaryCenter(objectId) : [0, 0, 0];
  }

  private follow(engine: KestrovaneEngine): void {
    // Just one of the two handlers acts on a frame: this one without a page overlay, the other
    // with it, because there the position depends on the viewer's pose.
    engine.renderer.on("update", () => {
      if (!this.hasPageOverlay(engine)) this.updateMarkers();
    });
    engine.renderer.on<XRFrameEvent>("xrframe", ({ viewerPose }) => {
      // Only the first view counts; a frame without a pose leaves the markers where they were.
      const view = viewerPose?.views[0];
      if (view && this.hasPageOverlay(engine)) this.updateMarkers(view);
    });
  }

  /** Whether an XR session shows the page over what the camera sees. */
  private hasPageOverlay({ renderer }: KestrovaneEngine): boolean {
    return !!renderer.xrSession?.domOverlayState;
  }

  private updateMarkers(view?: MarkerView): void {
    // Without markers no event is fired, which spares listeners a call on each frame.
    if (this.markers.size === 0) return;
    for (const marker of this.markers.values()) marker.update(view);
    this.engineService.fireEvent(EngineEvent.SceneMarkersUpdated, this.markers);
  }
}
