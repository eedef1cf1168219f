import { vec2, vec3, type ReadonlyMat4 } from "gl-matrix";
import type { KestrovaneEngine, RayView } from "./kestrovane-engine";
import { MeshAlphaModeEnum, meshAlphaMode } from "./render/shaders/mesh-alpha-mode";
import type { CameraNode } from "./scene/cameras";
import { KESTROVANE_SCENE_SCALE } from "./core/constants";
import type { KestrovaneMeshNode } from "./scene/kestrovane-mesh-node";
import { KestrovaneMarker, type MarkerOptions } from "./scene/markers/marker";
import { getTranslation, planeDistanceToPoint } from "./core/math";
import { canvasSpace, projectScreenSpace } from "./scene/projection";
import type { KestrovaneAnatomyObject } from "./scene/story/anatomy-object";
import type { KestrovaneChapter } from "./scene/story/chapter";

/** The ray to a marker ends a little before it, or the marker's own surface would hide it. */
const MARKER_OCCLUSION_MARGIN = 0.5 * KESTROVANE_SCENE_SCALE;

/** A sharp clipping plane takes a part away, through which rays pass, and leaves the rest as opaque as it was. */
const SHARP_CUTS = { maxClipDistances: Infinity };

export interface MarkerView extends RayView {
  transform: { matrix: ReadonlyMat4; inverse: { matrix: ReadonlyMat4 } };
}

const viewerPosition = vec3.create();

/** A marker as seen on the screen. */
export class KestrovaneScreenMarker {
  readonly marker3D: KestrovaneMarker;
  /** Normalised device coordinates. */
  readonly position = vec3.create();
  readonly viewPosition = vec3.create();
  /** Pixels of the overlay element, or of the canvas, from the top left. */
  readonly screenPosition = vec2.create();
  private isVisible = false;
  private isClipped = false;
  private isOccluded = false;
  private readonly camera: CameraNode;
  private readonly occludes = (mesh: KestrovaneMeshNode): boolean =>
    KestrovaneScreenMarker.meshOccludesMarkers(mesh, this.engine);

  constructor(
    private readonly engine: KestrovaneEngine,
    chapter: KestrovaneChapter,
    options: MarkerOptions,
    readonly id: string,
    private readonly overlayElement?: HTMLElement,
  ) {
    this.marker3D = new KestrovaneMarker(chapter, options);
    this.camera = chapter.story.camera;
  }

  /** Whether labels behind the mesh are hidden by it. */
  static meshOccludesMarkers(mesh: KestrovaneMeshNode, engine: KestrovaneEngine): boolean {
    const object = engine.story?.anatomySceneGraph.findAnatomyObject(mesh);
    if (!object) return false;
    if (object.occludesMarkers !== "auto") return object.occludesMarkers === "always";
    return meshAlphaMode(mesh, engine.renderer.clippingPlanes, SHARP_CUTS) === MeshAlphaModeEnum.opaque;
  }

  get title(): string {
    return this.marker3D.title;
  }

  get anatomyObject(): KestrovaneAnatomyObject {
    return this.marker3D.anatomyObject;
  }

  get visible(): boolean {
    return this.isVisible;
  }

  /** Off the screen or behind the viewer. */
  get clipped(): boolean {
    return this.isClipped;
  }

  /** Behind something opaque. */
  get occluded(): boolean {
    return this.isOccluded;
  }

  /** Once per frame, after the scene's matrices are up to date. */
  update(xrView?: MarkerView): void {
    const { marker3D, position, viewPosition } = this;
    marker3D.update();
    this.isVisible = marker3D.visible;
    this.isClipped = true;
    this.isOccluded = true;
    if (!this.isVisible) return;
    this.project(xrView);
    this.isClipped = Math.abs(position[0]) > 1 || Math.abs(position[1]) > 1 || viewPosition[2] > 0;
    if (!this.isClipped) this.isOccluded = this.isCutAway() || this.isHidden(xrView);
  }

  destroy(): void {
    this.marker3D.destroy();
  }

  private project(xrView?: MarkerView): void {
    const { camera, position, viewPosition } = this;
    const point = this.marker3D.position;
    if (xrView) {
      vec3.transformMat4(viewPosition, point, xrView.transform.inverse.matrix);
      vec3.transformMat4(position, viewPosition, xrView.projectionMatrix);
      getTranslation(viewerPosition, xrView.transform.matrix);
    } else {
      projectScreenSpace(position, camera, point);
      vec3.transformMat4(viewPosition, point, camera.worldMatrixInverse);
      getTranslation(viewerPosition, camera.worldMatrix);
    }
    canvasSpace(this.screenPosition, this.overlayElement ?? this.engine.renderer.canvas, position);
  }

  /** Without what it marks, the marker would float in the air. */
  private isCutAway(): boolean {
    const { position } = this.marker3D;
    return this.engine.renderer.clippingPlanes.some(({ plane }) => planeDistanceToPoint(plane, position) < 0);
  }

  private isHidden(xrView?: MarkerView): boolean {
    const distance = vec3.distance(viewerPosition, this.marker3D.position);
    const radius = Math.max(0, distance - Math.min(0.1 * distance, MARKER_OCCLUSION_MARGIN));
    const { canvas } = this.engine.renderer;
    const element = this.overlayElement ?? canvas;
    // The ray counts in pixels of the drawing buffer.
    const x = (this.screenPosition[0] * canvas.width) / element.clientWidth;
    const y = (this.screenPosition[1] * canvas.height) / element.clientHeight;
    return this.engine.rayCastCamera(x, y, { radius, filter: this.occludes }, xrView) !== undefined;
  }
}
