/*
 * Checks the order of SceneNode's events, what becomes of children when their parent ends, and
 * that transforms survive being composed into matrices and read back. The event tests write to one
 * log shared by several nodes, so they compare order across nodes as well as within one.
 */
import { mat4, quat, vec3 } from "gl-matrix";
import { describe, expect, it } from "vitest";
import { eulerXYZFromMatrix, eulerZYXFromMatrix, quatFromEulerXYZ, quatFromEulerZYX } from "../core/math";
import { SceneNode } from "./scene-node";

const EVENTS = ["add", "remove", "parent", "dirty", "destroy", "change"];

function record(nodes: Record<string, SceneNode>): string[] {
  const log: string[] = [];
  for (const [name, node] of Object.entries(nodes)) {
    for (const event of EVENTS) node.on(event, () => log.push(`${name} ${event}`));
  }
  return log;
}

describe("SceneNode", () => {
  it("tells both parents and the child of a move, in that order", () => {
    const [from, to, child, grandchild] = ["from", "to", "child", "grandchild"].map((name) => new SceneNode({ name }));
    from.add(child);
    child.add(grandchild);
    // Also updates child and from on the way, which clears their flags. Nodes that are still dirty
    // announce no "dirty", and the last two entries expected below would be missing.
    grandchild.updateWorldMatrix();
    const log = record({ from, to, child, grandchild });
    child.parent = from;
    expect(log).toEqual([]);
    child.parent = to;
    // The grandchild comes before the child because the flag goes down the subtree before a node
    // announces itself.
    expect(log).toEqual(["from remove", "to add", "child parent", "grandchild dirty", "child dirty"]);
  });

  it("leaves its children alive when it ends", () => {
    const parent = new SceneNode();
    const child = new SceneNode();
    parent.add(child);
    const log = record({ parent, child });
    parent.destroy();
    // No "dirty" appears for the child: it has never been updated, so it was dirty already.
    expect(log).toEqual(["parent remove", "child parent", "parent destroy"]);
    expect(child.parent).toBeUndefined();
  });

  it("builds its matrix about its origin, and reads its transform back from a world matrix", () => {
    const parent = new SceneNode({ position: [10, 0, 0], scale: [2, 2, 2] });
    const node = new SceneNode({ origin: [1, 0, 0], rotation: [0, 0, Math.PI / 2] });
    parent.add(node);
    node.updateWorldMatrix();
    // The origin stays where it is while all else turns about it.
    expect([...vec3.transformMat4(vec3.create(), [1, 0, 0], node.worldMatrix)]).toEqual([12, 0, 0]);
    expect(node.rotationSource).toBe("euler");
    // The update has filled the quaternion from the angles: a turn of 90° about z gives z = sin
    // 45°.
    expect(node.quaternion[2]).toBeCloseTo(Math.SQRT1_2);

    const target = mat4.fromRotationTranslationScale(
      mat4.create(),
      quatFromEulerZYX(quat.create(), 0.3, -0.2, 0.5),
      [4, 5, 6],
      [2, 3, 0.5],
    );
    node.setWorldMatrix(target);
    node.updateWorldMatrix();
    [...target].forEach((value, i) => expect(node.worldMatrix[i]).toBeCloseTo(value, 5));
    [0.3, -0.2, 0.5].forEach((angle, axis) => expect(node.rotation[axis]).toBeCloseTo(angle, 5));
    // Forces a rebuild from position, rotation and scale, so the parts read back are tested and
    // not just the stored matrix.
    node.dirtyMatrix();
    node.updateWorldMatrix();
    [...target].forEach((value, i) => expect(node.worldMatrix[i]).toBeCloseTo(value, 5));
  });

  it("tells of changed constraints", () => {
    const node = new SceneNode({ constraints: [{ type: "copyPosition" }] });
    const log = record({ node });
    node.constraints.push({ type: "copyRotation" });
    expect(log).toEqual(["node change"]);
  });
});

describe("Euler angles", () => {
  // In the locked pose y is a quarter turn, where x and z turn about the same axis and a matrix
  // can't tell them apart. The readers are expected to return 0 for both.
  const orders = [
    { order: "ZYX", toQuat: quatFromEulerZYX, fromMatrix: eulerZYXFromMatrix, locked: [0, Math.PI / 2, 0] },
    { order: "XYZ", toQuat: quatFromEulerXYZ, fromMatrix: eulerXYZFromMatrix, locked: [0, Math.PI / 2, 0] },
  ];
  it.each(orders)("survive the way through a matrix in $order order", ({ toQuat, fromMatrix, locked }) => {
    // The middle angle y stays within ±π/2, since beyond that the same rotation reads back as
    // other angles.
    for (const angles of [[0.3, -0.2, 0.5], [-2, 1.2, 3], locked]) {
      const matrix = mat4.fromQuat(mat4.create(), toQuat(quat.create(), angles[0], angles[1], angles[2]));
      const read = fromMatrix(vec3.create(), matrix);
      // Near the poles an arc sine in single precision is good to about three digits.
      angles.forEach((angle, axis) => expect(read[axis]).toBeCloseTo(angle, 3));
    }
  });
});
