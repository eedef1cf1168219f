/*
 * Shows a tracked hand as one mesh node for each joint. All joint matrices lie in a single
 * Float32Array, and each node works on its own 16-number window of it. Every update has the
 * platform fill poses and radii in bulk, then scales each matrix by its radius and hands it to the
 * node.
 */
import { mat4, type vec3 } from "gl-matrix";
import type { KestrovaneMeshNode } from "../scene/kestrovane-mesh-node";
import { SceneNode } from "../scene/scene-node";
import { handJointGeometry } from "./pointer-ray";
import type { TrackedInputOptions } from "./tracked-input";

/**
 * Fixes the size of both arrays, so a hand can't have more joints than this.
 */
const JOINT_COUNT = 25;

interface Joint {
  node: KestrovaneMeshNode;
  matrix: Float32Array;
  space: XRJointSpace;
}

/** The calls of hand tracking that fill many poses at once. */
interface HandFrame extends XRFrame {
  fillPoses?(spaces: XRSpace[], base: XRSpace, transforms: Float32Array): boolean;
  fillJointRadii?(spaces: XRJointSpace[], radii: Float32Array): boolean;
}

/** A sphere at each joint of a tracked hand; the platform writes the poses straight into the nodes' matrices. */
export class HandModel {
  readonly node: SceneNode;
  private readonly matrices = new Float32Array(16 * JOINT_COUNT);
  private readonly radii = new Float32Array(JOINT_COUNT);
  private readonly joints: Joint[] = [];
  private readonly spaces: XRJointSpace[] = [];

  constructor(hand: XRHand, handedness: XRHandedness, options: TrackedInputOptions) {
    this.node = new SceneNode({ name: `hand.${handedness}` });
    const geometry = handJointGeometry(options.makeGeometry);
    for (const [name, space] of hand.entries()) {
      const start = 16 * this.joints.length;
      // subarray shares memory, so what fillPoses writes appears here without copying.
      const matrix = this.matrices.subarray(start, start + 16);
      const node = options.makeMeshNode(geometry, options.handMaterial, { name, arrays: { matrix } });
      this.node.add(node);
      this.joints.push({ node, matrix, space });
      // Joints and spaces must keep the same order, since radii and matrices are matched by index.
      this.spaces.push(space);
    }
  }

  update(frame: HandFrame, gripSpace: XRSpace): void {
    if (!frame.fillPoses?.(this.spaces, gripSpace, this.matrices)) return;
    if (!frame.fillJointRadii?.(this.spaces, this.radii)) return;
    this.joints.forEach(({ node, matrix }, index) => {
      const radius = this.radii[index];
      // fillPoses has just rewritten the matrix, so scaling in place doesn't add up over frames.
      mat4.scale(matrix as unknown as mat4, matrix as unknown as mat4, [radius, radius, radius] as vec3);
      node.setMatrix(matrix as unknown as mat4);
    });
  }
}
