import { inject, Injectable } from "@angular/core";
import { mat4, type ReadonlyMat4, vec3 } from "gl-matrix";
import type { EngineHit, KestrovaneEngine, KestrovaneMeshNode } from "@engine";
import type { Vector3 } from "./camera/boundary";
import { EngineEvent } from "./engine-event";
import { engineLibrary } from "./engine-library";
import { EngineService } from "./engine.service";
import type { PickHit, PickOptions } from "./pick-hit";
import { MODEL_SCALE } from "./units";

const worldInverse = mat4.create();
const localPoint = vec3.create();

/** Where thin nerves and vessels are looked for behind something faint, in pixels from the pointer. */
const NEARBY = [
  [0, 0],
  [0, -3],
  [3, 0],
  [0, 3],
  [-3, 0],
];

/** The engine's canvas: drawing on demand and picking. */
@Injectable({ providedIn: "root" })
export class EngineRendererService {
  private readonly engineService = inject(EngineService);

  get canvas(): HTMLCanvasElement {
    return this.engine.renderer.canvas;
  }

  getCanvas(): HTMLCanvasElement {
    return this.canvas;
  }

  /**
   * The canvas keeps no picture between frames: whoever reads it draws one first, in the same task. Throws where the
   * canvas would stay empty.
   */
  forceRenderFrame(): void {
    if (this.canvas.getContext("webgl2")?.isContextLost()) {
      throw new Error("The 3D view can't be drawn until the browser gives it a new WebGL context.");
    }
    this.engine.renderer.render();
  }

  /** What lies under a canvas position in pixels: nothing before an engine runs. */
  pick(x: number, y: number, { full = true, click, seesThrough, wanted }: PickOptions = {}): PickHit {
    const canvasPos = { x, y };
    let hit = this.engineService.engine?.rayCastCamera(x, y, { filter: this.isPickable });
    if (seesThrough && hit && this.isFaint(hit.object)) hit = this.pickBehind(x, y, wanted) ?? hit;
    return hit ? this.report({ canvasPos, click, ...this.describe(hit, full) }) : { canvasPos };
  }

  /** What lies along the negative z axis of a pose, such as that of a controller. */
  pickMatrix(matrix: ReadonlyMat4, full = true): PickHit | undefined {
    const hit = this.engine.rayCast(matrix, { near: 0, filter: this.isPickable });
    return hit && this.report(this.describe(hit, full));
  }

  /** Takes points in model units. */
  getViewMat(): mat4 {
    return toModelUnits(this.engine.camera.worldMatrixInverse);
  }

  getProjMat(): mat4 {
    return toModelUnits(this.engine.camera.projectionMatrix);
  }

  /**
   * Replaces a mode that the renderer lacks as showing the chapter does. Does nothing once the engine is gone: the page
   * may have been left while its code was fetched.
   */
  setTransparencyMode(mode: string): void {
    const { renderer, story } = this.engineService.engine ?? {};
    renderer?.chooseTransparencyMode(mode, story?.activeChapter?.fallbackTransparency);
  }

  private get engine(): KestrovaneEngine {
    const { engine } = this.engineService;
    if (!engine) throw new Error("Engine not defined, cannot use canvas");
    return engine;
  }

  private findObject(mesh: KestrovaneMeshNode) {
    return this.engine.story?.anatomySceneGraph.findAnatomyObject(mesh);
  }

  private readonly isPickable = (mesh: KestrovaneMeshNode): boolean => this.findObject(mesh)?.pickable === true;

  private isFaint(mesh: KestrovaneMeshNode): boolean {
    const { value, fresnel } = this.findObject(mesh)?.modifiers.get("opacity") ?? {};
    return [fresnel?.center ?? value, mesh.material?.opacity].some((opacity) => Number(opacity) < 0.5);
  }

  private pickBehind(x: number, y: number, wanted: readonly string[] = []): EngineHit | undefined {
    const isWanted = (mesh?: KestrovaneMeshNode) => !!mesh && wanted.includes(this.findObject(mesh)?.objectId ?? "");
    const isClear = (mesh: KestrovaneMeshNode) => !this.isFaint(mesh) && this.isPickable(mesh);
    let behind: EngineHit | undefined;
    for (const [right, down] of NEARBY) {
      behind ??= this.engine.rayCastCamera(x + right, y + down, { filter: isClear });
    }
    if (!wanted.length || isWanted(behind?.object)) return behind;
    const filter = (mesh: KestrovaneMeshNode) => isClear(mesh) || (isWanted(mesh) && this.isPickable(mesh));
    const front = this.engine.rayCastCamera(x, y, { filter });
    return isWanted(front?.object) ? front : behind;
  }

  private report(hit: PickHit): PickHit {
    this.engineService.fireEvent(EngineEvent.PickPicked, hit);
    return hit;
  }

  private describe({ object: mesh, intersection, triIndex = 0 }: EngineHit, full: boolean): PickHit {
    const object = this.findObject(mesh);
    const renderableIndex = object?.renderables.findIndex(({ meshNode }) => meshNode === mesh) ?? -1;
    const hit = { objectId: object?.objectId, renderableIndex, triIndex };
    return full && intersection ? { ...hit, ...describeSurface(mesh, intersection as vec3, triIndex) } : hit;
  }
}

function toModelUnits(matrix: ReadonlyMat4): mat4 {
  const copy = mat4.clone(matrix);
  for (const entry of [12, 13, 14]) copy[entry] *= MODEL_SCALE;
  return copy;
}

function toTriple([x, y, z]: vec3): Vector3 {
  return [x, y, z];
}

function describeSurface(mesh: KestrovaneMeshNode, intersection: vec3, triIndex: number): PickHit {
  const { barycentricCoord, getTrianglePositions, triangleNormal } = engineLibrary();
  const corners = [vec3.create(), vec3.create(), vec3.create()] as const;
  const barycentric = vec3.create();
  const normal = vec3.create();
  mat4.invert(worldInverse, mesh.worldMatrix);
  vec3.transformMat4(localPoint, intersection, worldInverse);
  getTrianglePositions(mesh, triIndex, ...corners);
  barycentricCoord(barycentric, localPoint, ...corners);
  for (const corner of corners) vec3.transformMat4(corner, corner, mesh.worldMatrix);
  triangleNormal(normal, ...corners);
  return {
    barycentric: toTriple(barycentric),
    worldPos: toTriple(vec3.scale(vec3.create(), intersection, MODEL_SCALE)),
    normal: toTriple(normal),
  };
}
