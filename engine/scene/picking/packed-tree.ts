/** A node takes this many words of four bytes. */
export const NODE_WORDS = 8;

/** Where a node's members stand among its words, after the six floats of its box: min x, y, z, max x, y, z. */
export enum StaticBVHNode {
  /** Of an inner node: the node that is its right child. The left one follows it. */
  right = 6,
  /** Of a leaf: where its items begin in the tree's `order`. */
  first = right,
  /** The number of items; 0 for an inner node. */
  count = 7,
}

/** From here on nodes are halved by count, which bounds the depth for whatever input. */
const MAX_SPATIAL_DEPTH = 40;

/** No tree gets deeper, so a walk's stack of this size never overflows. */
export const MAX_DEPTH = MAX_SPATIAL_DEPTH + 33;

/** A hierarchy of boxes in two typed arrays: one holds the nodes, the other their items. */
export class PackedTree {
  /** Item numbers, leaf by leaf. */
  readonly order: Uint32Array;
  floats: Float32Array;
  words: Uint32Array;
  maxDepth = 0;
  private nodeCount = 0;

  /** Bounds hold six numbers for each item: min x, y, z, max x, y, z. */
  constructor(bounds: Float32Array, maxLeafItems: number, maxNodeDepth = Infinity) {
    const count = bounds.length / 6;
    // A guess; most trees have about three nodes for each full leaf's worth of items.
    this.floats = new Float32Array(NODE_WORDS * Math.ceil(1 + (4 * count) / maxLeafItems));
    this.words = new Uint32Array(this.floats.buffer);
    const items = new Items(bounds, Math.max(1, maxLeafItems), maxNodeDepth);
    this.build(items, 0, count, 0);
    this.order = items.order();
    this.resize(this.nodeCount);
  }

  private resize(nodes: number): void {
    const floats = new Float32Array(NODE_WORDS * nodes);
    floats.set(this.floats.subarray(0, floats.length));
    this.floats = floats;
    this.words = new Uint32Array(floats.buffer);
  }

  private build(items: Items, start: number, end: number, depth: number): number {
    const node = this.nodeCount++;
    const at = node * NODE_WORDS;
    if (at === this.floats.length) this.resize(2 * node);
    if (depth > this.maxDepth) this.maxDepth = depth;
    if (end - start <= items.maxLeafItems || depth >= items.maxNodeDepth) {
      this.words[at + StaticBVHNode.first] = start;
      this.words[at + StaticBVHNode.count] = end - start;
      items.writeBounds(this.floats, at, start, end);
      return node;
    }
    const middle = depth < MAX_SPATIAL_DEPTH ? items.split(start, end) : (start + end) >> 1;
    const left = this.build(items, start, middle, depth + 1) * NODE_WORDS;
    const right = this.build(items, middle, end, depth + 1);
    this.words[at + StaticBVHNode.right] = right;
    this.joinBounds(at, left, right * NODE_WORDS);
    return node;
  }

  private joinBounds(at: number, left: number, right: number): void {
    const { floats } = this;
    for (let i = 0; i < 3; i++) {
      floats[at + i] = Math.min(floats[left + i], floats[right + i]);
      floats[at + 3 + i] = Math.max(floats[left + 3 + i], floats[right + 3 + i]);
    }
  }
}

class Items {
  /** Each item's centre (doubled) and number travel together, so that every pass reads memory in sequence. */
  private readonly centres: Float32Array;
  private readonly numbers: Uint32Array;

  constructor(
    private readonly bounds: Float32Array,
    readonly maxLeafItems: number,
    readonly maxNodeDepth: number,
  ) {
    const centres = new Float32Array((4 * bounds.length) / 6);
    const numbers = new Uint32Array(centres.buffer);
    for (let i = 0, b = 0; b < bounds.length; i += 4, b += 6) {
      centres[i] = bounds[b] + bounds[b + 3];
      centres[i + 1] = bounds[b + 1] + bounds[b + 4];
      centres[i + 2] = bounds[b + 2] + bounds[b + 5];
      numbers[i + 3] = b;
    }
    this.centres = centres;
    this.numbers = numbers;
  }

  order(): Uint32Array {
    const { numbers } = this;
    const order = new Uint32Array(numbers.length / 4);
    for (let i = 0; i < order.length; i++) order[i] = numbers[4 * i + 3] / 6;
    return order;
  }

  writeBounds(out: Float32Array, at: number, start: number, end: number): void {
    const { bounds, numbers } = this;
    let x0 = Infinity;
    let y0 = Infinity;
    let z0 = Infinity;
    let x1 = -Infinity;
    let y1 = -Infinity;
    let z1 = -Infinity;
    for (let i = 4 * start + 3; i < 4 * end; i += 4) {
      const b = numbers[i];
      if (bounds[b] < x0) x0 = bounds[b];
      if (bounds[b + 1] < y0) y0 = bounds[b + 1];
      if (bounds[b + 2] < z0) z0 = bounds[b + 2];
      if (bounds[b + 3] > x1) x1 = bounds[b + 3];
      if (bounds[b + 4] > y1) y1 = bounds[b + 4];
      if (bounds[b + 5] > z1) z1 = bounds[b + 5];
    }
    out[at] = x0;
    out[at + 1] = y0;
    out[at + 2] = z0;
    out[at + 3] = x1;
    out[at + 4] = y1;
    out[at + 5] = z1;
  }

  /** Splits the items at the middle of their widest extent, or by count when that leaves a side empty. */
  split(start: number, end: number): number {
    const { centres } = this;
    let x0 = Infinity,
      y0 = Infinity,
      z0 = Infinity;
    let x1 = -Infinity,
      y1 = -Infinity,
      z1 = -Infinity;
    for (let i = 4 * start; i < 4 * end; i += 4) {
      const x = centres[i],
        y = centres[i + 1],
        z = centres[i + 2];
      if (x < x0) x0 = x;
      if (x > x1) x1 = x;
      if (y < y0) y0 = y;
      if (y > y1) y1 = y;
      if (z < z0) z0 = z;
      if (z > z1) z1 = z;
    }
    const dx = x1 - x0,
      dy = y1 - y0,
      dz = z1 - z0;
    const axis = dx >= dy && dx >= dz ? 0 : dy >= dz ? 1 : 2;
    const limit = axis === 0 ? (x0 + x1) / 2 : axis === 1 ? (y0 + y1) / 2 : (z0 + z1) / 2;
    const middle = this.partition(start, end, axis, limit);
    return middle > start && middle < end ? middle : (start + end) >> 1;
  }

  private partition(start: number, end: number, axis: number, limit: number): number {
    const { centres } = this;
    let low = start;
    let high = end - 1;
    for (;;) {
      while (low <= high && centres[4 * low + axis] < limit) low++;
      while (low <= high && !(centres[4 * high + axis] < limit)) high--;
      if (low >= high) return low;
      this.swap(4 * low++, 4 * high--);
    }
  }

  private swap(a: number, b: number): void {
    // As whole numbers: an item's number copied as a float could be altered on the way.
    const { numbers } = this;
    for (let i = 0; i < 4; i++) {
      const word = numbers[a + i];
      numbers[a + i] = numbers[b + i];
      numbers[b + i] = word;
    }
  }
}
