import { jointArea } from "./aabb";
import { nodeSurfaceArea, refitUpward, type DynamicBVHNode } from "./bvh-nodes";

/** A node's children and grandchildren, in the order that candidates name them. */
const [L, R, LL, LR, RL, RR] = [0, 1, 2, 3, 4, 5];

type Side = readonly [number] | readonly [number, number];
type Subtrees<T> = readonly (DynamicBVHNode<T> | undefined)[];

/** The ways to re-arrange a node's grandchildren: what comes left, what comes right. */
export const BVH_ROTATION_CANDIDATES: readonly { left: Side; right: Side }[] = [
  { left: [RL], right: [L, RR] },
  { left: [RR], right: [RL, L] },
  { left: [R, LR], right: [LL] },
  { left: [LL, R], right: [LR] },
  { left: [RR, LR], right: [RL, LL] },
  { left: [RL, LR], right: [LL, RR] },
];

/** Less than this share of the children's surface isn't worth the change. */
const MIN_GAIN = 0.1;

/**
 * How much one side of a candidate changes the surface of the tree: a pair gets a node of its own in place of the old
 * child's, a single subtree comes as it is. Infinite when a subtree is missing.
 */
export function rotationCost<T>(subtrees: Subtrees<T>, [first, second]: Side, replacedArea: number): number {
  const a = subtrees[first];
  if (!a) return Infinity;
  if (second === undefined) return 0;
  const b = subtrees[second];
  return b ? jointArea(a.box, b.box) - replacedArea : Infinity;
}

/** Re-arranges the grandchildren in the way that saves most surface, if any does. */
export function rotateBVHNode<T>(node: DynamicBVHNode<T>): void {
  const { left, right } = node;
  if (!left || !right || (left.objects && right.objects)) return;
  const subtrees = [left, right, left.left, left.right, right.left, right.right];
  const leftArea = nodeSurfaceArea(left);
  const rightArea = nodeSurfaceArea(right);
  let best = -MIN_GAIN * (leftArea + rightArea);
  let chosen: (typeof BVH_ROTATION_CANDIDATES)[number] | undefined;
  for (const candidate of BVH_ROTATION_CANDIDATES) {
    const cost = rotationCost(subtrees, candidate.left, leftArea) + rotationCost(subtrees, candidate.right, rightArea);
    if (cost >= best) continue;
    best = cost;
    chosen = candidate;
  }
  if (!chosen) return;
  node.left = joinSide(left, subtrees, chosen.left);
  node.right = joinSide(right, subtrees, chosen.right);
}

function joinSide<T>(joint: DynamicBVHNode<T>, subtrees: Subtrees<T>, [first, second]: Side): DynamicBVHNode<T> {
  if (second === undefined) return subtrees[first]!;
  joint.left = subtrees[first];
  joint.right = subtrees[second];
  refitUpward(joint, false);
  return joint;
}
