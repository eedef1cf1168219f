import { Injectable, inject } from "@angular/core";
import { engineLibrary } from "@app/engine/engine-library";
import { SceneService } from "@app/engine/scene/scene.service";
import type { Gesture } from "@app/ui/gesture-recognizer";
import type { SceneNode } from "@engine";
import { mat4, vec3 } from "gl-matrix";

const MIN_SCALE = 0.25;
const MAX_SCALE = 4;
/** Degrees for each pixel per millisecond. */
const ROTATE_SPEED = 1;
const MOVE_SPEED = 0.5;
/** Movement in pixels from which a two-finger gesture is clearly a pan. */
const FAR = 60;

type Placement = Record<"position" | "rotation" | "scale" | "origin", number[]>;
type Mode = "pan" | "pinch";

/** The mode of a two-finger gesture. Only a clear pinch or a clear pan changes it. */
export function chooseMode(mode: Mode | undefined, { deltaX, deltaY, scale }: Gesture): Mode {
  const movedFar = Math.abs(deltaX) > FAR || Math.abs(deltaY) > FAR;
  const scaledFar = scale > 1.5 || scale < 0.5;
  if (!mode) return scaledFar ? "pinch" : "pan";
  if (mode === "pan") return scaledFar && !movedFar ? "pinch" : "pan";
  return movedFar && !scaledFar ? "pan" : "pinch";
}

/** Rotates, moves and scales the model in an AR session, and restores it. */
@Injectable()
export class XrModelTransform {
  private readonly sceneService = inject(SceneService);
  private initial = this.capture();
  /** Scale factor of earlier pinches. */
  private pinchFactor = 1;
  private mode?: Mode;
  private scale = 1;
  /** Height of the model's lowest point above its scaling origin, at scale 1. */
  private footHeight?: number;

  /** Returns the scale that was applied, which is limited. */
  applySceneScale(scale: number): number {
    const held = Math.min(MAX_SCALE, Math.max(MIN_SCALE, scale));
    // An organ lies far above its body's origin: scaled about that, it would move out of view.
    const lift = held === this.scale ? 0 : (this.scale - held) * (this.footHeight ??= this.measureFootHeight());
    this.scale = held;
    this.forEachRoot((id, { position: [x, y, z] }) => {
      this.sceneService.transformObject(id, { scale: { x: held, y: held, z: held }, translate: { x, y: y + lift, z } });
    });
    return held;
  }

  applySceneRotate({ velocityX }: Gesture): void {
    this.forEachRoot((id, node) => {
      const degrees = (node.rotation[1] * 180) / Math.PI + velocityX * ROTATE_SPEED;
      this.sceneService.transformObject(id, { rotate: { y: degrees } });
    });
  }

  startPinch(): void {
    this.mode = undefined;
  }

  /** Moves the model, or scales it and returns the applied scale. */
  pinch(gesture: Gesture): number | undefined {
    this.mode = chooseMode(this.mode, gesture);
    if (this.mode === "pinch") return this.applySceneScale(this.pinchFactor * gesture.scale);
    this.applySceneMove(gesture);
    return undefined;
  }

  endPinch({ scale }: Gesture): void {
    if (this.mode === "pinch") this.pinchFactor = Math.min(MAX_SCALE, Math.max(MIN_SCALE, this.pinchFactor * scale));
    this.mode = undefined;
  }

  /** The next pinch starts from the model's original size. */
  resetScale(): number {
    this.pinchFactor = 1;
    return this.applySceneScale(1);
  }

  /** Restores the original scale, position and rotation. */
  reset(): void {
    this.resetScale();
    this.footHeight = undefined;
    for (const [id, placement] of this.initial) {
      const node = this.sceneService.getObjectById(id)?.sceneNode;
      if (!node) continue;
      for (const name of Object.keys(placement) as (keyof Placement)[]) {
        placement[name].forEach((value, axis) => (node[name][axis] = value));
      }
      node.dirtyMatrix();
    }
  }

  private applySceneMove({ velocityX, velocityY }: Gesture): void {
    this.forEachRoot((id, { position: [x, y, z] }) => {
      const translate = { x: x + MOVE_SPEED * velocityX, y: y - MOVE_SPEED * velocityY, z };
      this.sceneService.transformObject(id, { translate });
    });
  }

  private measureFootHeight(): number {
    const nodes = this.sceneService.getRootObjects().map(({ sceneNode }) => sceneNode);
    const [root] = nodes;
    const { min } = this.sceneService.getSceneNodeBounds(nodes, new (engineLibrary().AABB)());
    const toParent = root?.parent && mat4.invert(mat4.create(), root.parent.worldMatrix);
    if (!toParent || !Number.isFinite(min[1])) return 0;
    const [, lowest] = vec3.transformMat4(vec3.create(), min, toParent);
    return (lowest - root.position[1] - root.origin[1]) / this.scale;
  }

  private capture(): Map<string, Placement> {
    const placements = new Map<string, Placement>();
    this.forEachRoot((id, { position, rotation, scale, origin }) => {
      placements.set(id, { position: [...position], rotation: [...rotation], scale: [...scale], origin: [...origin] });
    });
    return placements;
  }

  private forEachRoot(change: (id: string, node: SceneNode) => void): void {
    for (const { objectId, sceneNode } of this.sceneService.getRootObjects()) change(objectId, sceneNode);
  }
}
