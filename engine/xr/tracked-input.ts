/*
 * Places a controller or hand in the scene from the poses of its input source. The node itself
 * follows the grip, and the pointer and the model hang below it, so both move with it. `update`
 * runs once per frame and attaches or detaches these children as tracking and the blend mode of
 * the session require. A hand model is made at once, while a controller model arrives later
 * through `load`; until then only the ray is drawn.
 */
import { type mat4 } from "gl-matrix";
import { MAX_FLOAT32 } from "../core/constants";
import type { Geometry } from "../scene/geometry";
import type { KestrovaneMeshNode, KestrovaneMeshNodeOptions } from "../scene/kestrovane-mesh-node";
import type { Material } from "../scene/materials";
import { clamp } from "../core/math";
import { SceneNode, type SceneNodeOptions } from "../scene/scene-node";
import { ControllerModel } from "./controller-model";
import { HandModel } from "./hand-model";
import { pointerRayGeometry, type GeometryFactory } from "./pointer-ray";
import type { GLTFOptions } from "../scene/gltf/process-gltf";

export interface TrackedInputOptions extends GLTFOptions, SceneNodeOptions {
  makeGeometry: GeometryFactory;
  makeMeshNode: (geometry: Geometry, material: Material, options?: KestrovaneMeshNodeOptions) => KestrovaneMeshNode;
  lineMaterial: Material;
  handMaterial: Material;
  /** Draw models also where the real controller or hand can be seen. */
  renderOpaque?: boolean;
}

/** A controller or hand in the scene, with the ray that it points. */
export class XRTrackedInput extends SceneNode {
  readonly pointer = new SceneNode({ name: "pointer" });
  private readonly ray: KestrovaneMeshNode;
  private readonly hand: HandModel | undefined;
  private controller: ControllerModel | undefined;
  private rayLength = MAX_FLOAT32;
  /**
   * The first load, kept so that later calls of `load` wait for the same promise instead of
   * loading again.
   */
  private pending: Promise<void> | undefined;
  private destroyed = false;

  constructor(
    readonly inputSource: XRInputSource,
    private readonly options: TrackedInputOptions,
  ) {
    super({ ...options, name: options.name ?? `input.${inputSource.handedness}` });
    this.ray = options.makeMeshNode(pointerRayGeometry(options.makeGeometry), options.lineMaterial, { name: "line" });
    // The shape is one unit long, so its z scale is the length in the parent's units.
    this.ray.scale[2] = this.rayLength;
    this.pointer.add(this.ray);
    if (inputSource.hand) this.hand = new HandModel(inputSource.hand, inputSource.handedness, options);
  }

  /** The drawn length of the ray. */
  get distance(): number {
    return this.rayLength;
  }

  set distance(distance: number) {
    // An infinite distance becomes MAX_FLOAT32, a finite number that a matrix can hold.
    const length = clamp(distance, -MAX_FLOAT32, MAX_FLOAT32);
    if (length === this.rayLength) return;
    this.rayLength = length;
    this.ray.scale[2] = length;
    // Writing one element of `scale` doesn't go through a setter, so the change has to be
    // announced.
    this.ray.dirtyMatrix();
  }

  /** Completes when the model is ready; a missing model leaves the ray. */
  load(): Promise<void> {
    return (this.pending ??= this.hand ? Promise.resolve() : this.loadController());
  }

  update(frame: XRFrame, referenceSpace: XRReferenceSpace): void {
    const { gripSpace, targetRaySpace } = this.inputSource;
    const grip = gripSpace && frame.getPose(gripSpace, referenceSpace);
    // A source may have no grip space, and `getPose` gives null while tracking is lost. The
    // pointer and model are then taken off this node, which stays in the scene itself, and a later
    // frame with a pose puts them back.
    if (!gripSpace || !grip) {
      this.pointer.parent = undefined;
      this.showModel(false);
      return;
    }
    this.setWorldMatrix(grip.transform.matrix as unknown as mat4);
    this.add(this.pointer);
    // The pointer is a child of this node, so its aim is asked for relative to the grip, not to
    // the reference space.
    const aim = relativePose(frame, targetRaySpace, gripSpace) ?? grip;
    this.pointer.setMatrix(aim.transform.matrix as unknown as mat4);

    // A session that reports no blend mode counts as opaque. With "opaque" the model is shown;
    // with "alpha-blend" or "additive" the real thing is visible, and the model appears only if
    // `renderOpaque` is set.
    const seesThrough = (frame.session.environmentBlendMode ?? "opaque") !== "opaque";
    this.showModel(this.options.renderOpaque === true || !seesThrough);
    // The grip space is the frame of this node, under which the hand model hangs.
    this.hand?.update(frame, gripSpace);
    this.controller?.update();
  }

  override destroy(): void {
    if (this.destroyed) return;
    this.destroyed = true;
    this.ray.destroy();
    this.pointer.destroy();
    super.destroy();
  }

  private showModel(shown: boolean): void {
    // While a controller model is still loading there is nothing to attach; the next `update`
    // after its arrival does it.
    const model = this.hand?.node ?? this.controller?.node;
    if (model) model.parent = shown ? this : undefined;
  }

  private async loadController(): Promise<void> {
    const model = await ControllerModel.load(this.inputSource, this.options);
    // The node may have been destroyed during the wait and must not take a model any more.
    if (!this.destroyed) this.controller = model;
  }
}

/**
 * A pose that is null and a call that throws both come out as undefined, so one failed lookup
 * doesn't end the frame.
 */
function relativePose(frame: XRFrame, space: XRSpace, base: XRSpace): XRPose | undefined {
  try {
    return frame.getPose(space, base) ?? undefined;
  } catch {
    return undefined;
  }
}
