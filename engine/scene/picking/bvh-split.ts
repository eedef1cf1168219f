/*
 * Turns an overfull leaf into a subtree by cutting its entries in two by their centroids along one
 * axis, then doing the same to each half. The helpers that choose the cut reorder the entry array
 * in place and report just an axis and a position, so the slices depend on the order they leave
 * behind. Boxes are fitted bottom-up as the recursion returns.
 */
import { DynamicBVHNode, BVHSplitMethod, refitUpward, unionSurfaceArea, type BVHEntry } from "./bvh-nodes";

/** Splits a leaf until no node holds more than `maxLeafObjects` entries. */
export function splitBVHNode<T>(node: DynamicBVHNode<T>, maxLeafObjects: number, method: BVHSplitMethod): void {
  const entries = node.objects;
  // At least 1, since a single entry would halve into 0 and 1 and recurse forever.
  if (!entries || entries.length <= Math.max(1, maxLeafObjects)) return;
  const { axis, middle } =
    method === BVHSplitMethod.SurfaceArea ? splitBySurface(entries) : splitBySpread(entries, method);
  node.objects = undefined;
  node.axis = axis;
  node.left = new DynamicBVHNode(entries.slice(0, middle));
  node.right = new DynamicBVHNode(entries.slice(middle));
  splitBVHNode(node.left, maxLeafObjects, method);
  splitBVHNode(node.right, maxLeafObjects, method);
  refitUpward(node, false);
}

interface Split {
  axis: number;
  /** Entries before this position go left. */
  middle: number;
}

function splitBySurface<T>(entries: BVHEntry<T>[]): Split {
  const middle = entries.length >> 1;
  let bestAxis = 0;
  let bestCost = Infinity;
  let lastAxis = 0;
  for (let axis = 0; axis < 3 && bestCost > 0; axis++) {
    selectNth(entries, middle, axis);
    lastAxis = axis;
    const cost =
      unionSurfaceArea(entries, 0, middle) * middle + unionSurfaceArea(entries, middle) * (entries.length - middle);
    if (cost >= bestCost) continue;
    bestCost = cost;
    bestAxis = axis;
  }
  // Each trial reorders the shared array. With costs 8, 5 and 6 it is left selected along z though
  // y won, so y is selected again.
  if (bestAxis !== lastAxis) selectNth(entries, middle, bestAxis);
  return { axis: bestAxis, middle };
}

function splitBySpread<T>(entries: BVHEntry<T>[], method: BVHSplitMethod): Split {
  let axis = 0;
  let widest = -Infinity;
  let centre = 0;
  for (let candidate = 0; candidate < 3; candidate++) {
    let low = Infinity;
    let high = -Infinity;
    for (const { centroid } of entries) {
      low = Math.min(low, centroid[candidate]);
      high = Math.max(high, centroid[candidate]);
    }
    if (high - low <= widest) continue;
    widest = high - low;
    axis = candidate;
    centre = (low + high) / 2;
  }
  if (method === BVHSplitMethod.Center) {
    const middle = partition(entries, axis, centre);
    if (middle >= 1 && entries.length - middle >= 2) return { axis, middle };
  }
  // Equal centroids end here under Center too: all are <= the centre, which leaves the right side
  // empty. Halving two or more entries fills both sides.
  const middle = entries.length >> 1;
  selectNth(entries, middle, axis);
  return { axis, middle };
}

function partition<T>(entries: BVHEntry<T>[], axis: number, limit: number): number {
  let low = 0;
  for (let i = 0; i < entries.length; i++) {
    if (entries[i].centroid[axis] <= limit) swap(entries, low++, i);
  }
  return low;
}

/** Reorders so that the `nth` entries with the smallest centroids come first (quickselect). */
function selectNth<T>(entries: BVHEntry<T>[], nth: number, axis: number): void {
  let low = 0;
  let high = entries.length - 1;
  while (low < high) {
    const pivot = entries[(low + high) >> 1].centroid[axis];
    let i = low;
    let j = high;
    while (i <= j) {
      while (entries[i].centroid[axis] < pivot) i++;
      while (entries[j].centroid[axis] > pivot) j--;
      if (i <= j) swap(entries, i++, j--);
    }
    // Now low to j is at most the pivot and i to high at least; a position between them is already
    // settled.
    if (nth <= j) high = j;
    else if (nth >= i) low = i;
    else return;
  }
}

function swap<T>(list: T[], a: number, b: number): void {
  const item = list[a];
  list[a] = list[b];
  list[b] = item;
}
