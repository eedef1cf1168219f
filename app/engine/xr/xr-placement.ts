import { vec3 } from "gl-matrix";
import { BehaviorSubject } from "rxjs";
import type { KestrovaneEngine } from "@engine";
import { XrReticle } from "./xr-reticle";
import { XrPlacementState } from "./xr.records";

/** Surfaces that tilt by more than 30° can't carry the model. */
const LEAST_UPRIGHT = Math.cos(Math.PI / 6);

const up = vec3.create();

export function judgeSurface({ x, y, z, w }: DOMPointReadOnly): XrPlacementState {
  vec3.transformQuat(up, [0, 1, 0], [x, y, z, w]);
  return up[1] < LEAST_UPRIGHT ? XrPlacementState.Invalid : XrPlacementState.Valid;
}

/** AR placement: finds a surface by hit tests and anchors the model to it. */
export class XrPlacement {
  readonly state = new BehaviorSubject(XrPlacementState.Inactive);
  readonly selecting = new BehaviorSubject(false);
  reticleVisible = true;

  private hitTestSource?: XRHitTestSource;
  private hit?: XRHitTestResult;
  private anchor?: XRAnchor;
  private reticle?: XrReticle;
  private starts = 0;
  /** Resolves the promise of `select`, which waits for the next frame. */
  private answer?: (isPlaced: boolean | Promise<boolean>) => void;

  constructor(private readonly engine: KestrovaneEngine) {}

  get isSelecting(): boolean {
    return this.selecting.value;
  }

  /** The model is detached from the scene while its location is being selected. */
  set isSelecting(selecting: boolean) {
    if (selecting === this.isSelecting) return;
    this.selecting.next(selecting);
    const { contentNode, rootNode } = this.engine;
    contentNode.parent = selecting ? undefined : rootNode;
  }

  async start(session: XRSession): Promise<void> {
    if (this.hitTestSource || !session.requestHitTestSource) return;
    const start = ++this.starts;
    const space = await session.requestReferenceSpace("viewer");
    const source = await session.requestHitTestSource({ space });
    if (start !== this.starts) return source?.cancel();
    this.hitTestSource = source;
    this.reticle ??= await XrReticle.create();
  }

  reset(): void {
    this.starts++;
    this.settle(false);
    this.isSelecting = false;
    this.hitTestSource?.cancel();
    this.hitTestSource = undefined;
    this.hit = undefined;
    this.anchor = undefined;
    this.reticle?.hide();
  }

  /** Updates hit test, reticle and anchor; called on every XR frame that has a viewer pose. */
  update(frame: XRFrame, space: XRReferenceSpace): void {
    if ((this.isSelecting || this.answer) && this.hitTestSource)
      this.hit = frame.getHitTestResults(this.hitTestSource)[0];
    if (this.answer) this.settle(this.createAnchor());
    const pose = this.isSelecting ? this.hit?.getPose(space) : undefined;
    const state = pose ? judgeSurface(pose.transform.orientation) : XrPlacementState.Missing;
    this.setState(state);
    if (pose && this.reticleVisible) {
      this.reticle?.show(this.engine.rootNode, pose.transform.matrix, state === XrPlacementState.Valid);
    } else {
      this.reticle?.hide();
    }
    this.followAnchor(frame, space);
  }

  setState(state: XrPlacementState): void {
    if (state !== this.state.value) this.state.next(state);
  }

  /** Puts the model where the reticle is; true when it will stay there. */
  async select(): Promise<boolean> {
    if (!this.isSelecting || !this.hit) return false;
    this.isSelecting = false;
    // An anchor can only be created from a hit test result of the current frame.
    return new Promise((resolve) => (this.answer = resolve));
  }

  destroyReticle(): void {
    this.reticle?.destroy();
    this.reticle = undefined;
  }

  private settle(isPlaced: boolean | Promise<boolean>): void {
    this.answer?.(isPlaced);
    this.answer = undefined;
  }

  private async createAnchor(): Promise<boolean> {
    if (!this.hit?.createAnchor) return false;
    try {
      this.anchor = await this.hit.createAnchor();
      return !!this.anchor;
    } catch (error) {
      console.warn("failed to get xrAnchor", error);
      return false;
    }
  }

  private followAnchor(frame: XRFrame, space: XRReferenceSpace): void {
    if (!this.anchor || !frame.trackedAnchors?.has(this.anchor)) return;
    const pose = frame.getPose(this.anchor.anchorSpace, space);
    if (pose) this.engine.contentNode.setMatrix(pose.transform.matrix);
  }
}
