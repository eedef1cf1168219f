import { mat4 } from "gl-matrix";
import { EventEmitter } from "../core/event-emitter";
import type { SceneNode } from "../scene/scene-node";
import type { XRTrackedInput } from "./tracked-input";

export interface GrabTarget {
  object: SceneNode;
  distance: number;
}

/** The nearest thing that a pose points at. */
export type TargetFinder = (pose: XRPose) => GrabTarget | undefined;

const carried = mat4.create();

/** Carries one object with a controller. Events: "grab" and "release" {object}, "destroy". */
export class XRGrabber extends EventEmitter {
  /** The object that is held. */
  object: SceneNode | undefined;
  private candidate: SceneNode | undefined;
  private readonly pose = mat4.create();
  /** Where the held object stands, seen from the ray. */
  private readonly offset = mat4.create();

  constructor(
    private readonly findTarget: TargetFinder,
    private readonly trackedInput: XRTrackedInput,
  ) {
    super();
  }

  /** What is held, else what the ray points at. */
  get target(): SceneNode | undefined {
    return this.object ?? this.candidate;
  }

  update(frame: XRFrame, referenceSpace: XRReferenceSpace): void {
    const pose = frame.getPose(this.trackedInput.inputSource.targetRaySpace, referenceSpace);
    if (!pose) return;
    const matrix = pose.transform.matrix as unknown as mat4;
    if (this.object) {
      this.object.setWorldMatrix(mat4.multiply(carried, matrix, this.offset));
      return;
    }
    const target = this.findTarget(pose);
    this.candidate = target?.object;
    this.trackedInput.distance = target?.distance ?? Infinity;
    if (target) mat4.copy(this.pose, matrix);
  }

  grab(): boolean {
    const { candidate } = this;
    if (this.object || !candidate) return false;
    this.object = candidate;
    this.emit("grab", { object: candidate });
    candidate.updateWorldMatrix();
    if (!mat4.invert(this.offset, this.pose)) mat4.identity(this.offset);
    mat4.multiply(this.offset, this.offset, candidate.worldMatrix);
    return true;
  }

  release(): boolean {
    const { object } = this;
    if (!object) return false;
    this.object = undefined;
    this.emit("release", { object });
    return true;
  }

  override destroy(): void {
    this.release();
    this.emit("destroy");
    super.destroy();
  }
}
