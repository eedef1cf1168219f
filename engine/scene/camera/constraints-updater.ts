/*
 * Keeps a set of the constrained nodes below a root and, on update, moves them to the viewer's
 * pose. The monitor reports nodes that come and go, and a node's change event reports edits of its
 * constraints. A constraint reads the pose from module-level vectors and leaves its result in the
 * shared matrix `moved`, which must be compared and applied before the next one runs.
 */
import { mat4, quat, vec3, type ReadonlyMat4 } from "gl-matrix";
import { getRotation } from "../../core/math";
import { SceneGraphMonitor } from "../scene-graph-monitor";
import type { SceneNode } from "../scene-node";

const viewerPosition = vec3.create();
const viewerRotation = quat.create();
const position = vec3.create();
const scale = vec3.create();
const moved = mat4.create();

/** What a constraint type does with a node's world matrix; the viewer's position and rotation are at hand. */
type Constraint = (world: ReadonlyMat4) => void;

const copyPositionConstraint: Constraint = (world) => {
  // Works on a copy: writing into the node's own matrix would make the later comparison find no
  // difference.
  mat4.copy(moved, world);
  moved[12] = viewerPosition[0];
  moved[13] = viewerPosition[1];
  moved[14] = viewerPosition[2];
};

const copyRotationConstraint: Constraint = (world) => {
  mat4.getTranslation(position, world);
  mat4.getScaling(scale, world);
  mat4.fromRotationTranslationScale(moved, viewerRotation, position, scale);
};

const CONSTRAINTS = new Map([
  ["copyPosition", copyPositionConstraint],
  ["copyRotation", copyRotationConstraint],
]);

/** Keeps nodes with "copyPosition" or "copyRotation" constraints at the viewer's position or rotation. */
export class ConstraintsUpdater {
  private readonly constrained = new Set<SceneNode>();
  private readonly monitor = new SceneGraphMonitor();

  constructor(root: SceneNode) {
    // The listeners come first, so that nodes reported while the root is being set aren't missed.
    this.monitor.on("add", this.onAdd);
    this.monitor.on("remove", this.onRemove);
    this.monitor.root = root;
  }

  /** Once per frame. */
  update(viewerMatrix: ReadonlyMat4): void {
    if (this.constrained.size === 0) return;
    mat4.getTranslation(viewerPosition, viewerMatrix);
    getRotation(viewerRotation, viewerMatrix);
    for (const node of this.constrained) {
      for (const { type } of node.constraints) {
        const constrain = CONSTRAINTS.get(type);
        if (!constrain) continue;
        // Needed for each constraint, as an earlier one may just have moved the node; with both
        // types the second builds on the first's result.
        node.updateWorldMatrix();
        constrain(node.worldMatrix);
        // A node that stands right stays clean, so that a still scene isn't drawn again.
        if (!mat4.equals(moved, node.worldMatrix)) node.setWorldMatrix(moved);
      }
    }
  }

  destroy(): void {
    this.monitor.destroy();
    this.constrained.clear();
  }

  private readonly track = (node: SceneNode): void => {
    // Runs for additions and edits alike, so it must also drop a node whose last constraint is
    // gone; the set ignores repeats.
    if (node.hasConstraints) this.constrained.add(node);
    else this.constrained.delete(node);
  };

  private readonly onChange = ({ node, property }: { node: SceneNode; property: string }): void => {
    if (property === "constraints") this.track(node);
  };

  private readonly onAdd = (node: SceneNode): void => {
    node.on("change", this.onChange);
    this.track(node);
  };

  private readonly onRemove = (node: SceneNode): void => {
    node.off("change", this.onChange);
    this.constrained.delete(node);
  };
}
