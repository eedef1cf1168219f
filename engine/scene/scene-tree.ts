import { KestrovaneMeshNode } from "./kestrovane-mesh-node";
import { SceneNode } from "./scene-node";

type CloneNode = (node: SceneNode) => SceneNode;

/** The first node that the test accepts: the node itself, then each child's subtree in order. */
export function findSceneNode(
  node: SceneNode | null | undefined,
  test: (node: SceneNode) => boolean,
): SceneNode | null {
  if (!node || test(node)) return node ?? null;
  for (const child of node.children) {
    const found = findSceneNode(child, test);
    if (found) return found;
  }
  return null;
}

export function findSceneNodeByName(node: SceneNode | null | undefined, name: string): SceneNode | null {
  return findSceneNode(node, (candidate) => candidate.name === name);
}

/** A node with the same name, transform and constraints, without children. */
export function cloneSceneNode(node: SceneNode): SceneNode {
  return new SceneNode(node);
}

/** Mesh nodes keep their geometry and material, which both then share. */
export function cloneWithMeshes(node: SceneNode): SceneNode {
  return node instanceof KestrovaneMeshNode
    ? new KestrovaneMeshNode(node.geometry, node.material, node)
    : cloneSceneNode(node);
}

export function cloneSceneTree(node: SceneNode, clone: CloneNode = cloneSceneNode): SceneNode {
  const copy = clone(node);
  for (const child of node.children) copy.add(cloneSceneTree(child, clone));
  return copy;
}
