/** Four bytes each: min x, y, z, max x, y, z, then two whole numbers (see `PackedTree`). */
export const NODE_WORDS = 8;

/** From here on nodes are halved by count, which bounds the depth for whatever input. */
const MAX_SPATIAL_DEPTH = 40;

/** No tree gets deeper, so a walk's stack of this size never overflows. */
export const MAX_DEPTH = MAX_SPATIAL_DEPTH + 33;

/**
 * A hierarchy of boxes in two typed arrays. A node's word 7 is the number of its items, 0 for an inner node. Word 6
 * is where a leaf's items begin in `order`, or the node that is an inner node's right child; the left one follows it.
 */
export class PackedTree {
  /** Item numbers, leaf by leaf. */
  readonly order: Uint32Array;
  readonly floats: Float32Array;
  readonly words: Uint32Array;
  maxDepth = 0;
  private nodeCount = 0;

  /** Bounds hold six numbers for each item: min x, y, z, max x, y, z. */
  constructor(bounds: Float32Array, maxLeafItems: number, maxNodeDepth = Infinity) {
    const count = bounds.length / 6;
    const buffer = new ArrayBuffer(4 * NODE_WORDS * Math.max(1, 2 * count - 1));
    this.floats = new Float32Array(buffer);
    this.words = new Uint32Array(buffer);
    // Centre and number of each item travel together, so that every pass reads memory in sequence.
    const centres = new Float32Array(4 * count);
    const numbers = new Uint32Array(centres.buffer);
    for (let i = 0, b = 0; i < count; i++, b += 6) {
      centres[4 * i] = bounds[b] + bounds[b + 3];
      centres[4 * i + 1] = bounds[b + 1] + bounds[b + 4];
      centres[4 * i + 2] = bounds[b + 2] + bounds[b + 5];
      numbers[4 * i + 3] = i;
    }
    this.build(new Items(bounds, centres, numbers, Math.max(1, maxLeafItems), maxNodeDepth), 0, count, 0);
    this.order = Uint32Array.from({ length: count }, (_, i) => numbers[4 * i + 3]);
    const used = 4 * NODE_WORDS * this.nodeCount;
    this.floats = new Float32Array(buffer.slice(0, used));
    this.words = new Uint32Array(this.floats.buffer);
  }

  private build(items: Items, start: number, end: number, depth: number): number {
    const node = this.nodeCount++;
    const at = node * NODE_WORDS;
    if (depth > this.maxDepth) this.maxDepth = depth;
    if (end - start <= items.maxLeafItems || depth >= items.maxNodeDepth) {
      this.words[at + 6] = start;
      this.words[at + 7] = end - start;
      items.writeBounds(this.floats, at, start, end);
      return node;
    }
    const middle = depth < MAX_SPATIAL_DEPTH ? items.split(start, end) : (start + end) >> 1;
    const left = this.build(items, start, middle, depth + 1) * NODE_WORDS;
    const right = this.build(items, middle, end, depth + 1);
    this.words[at + 6] = right;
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
  constructor(
    private readonly bounds: Float32Array,
    private readonly centres: Float32Array,
    private readonly numbers: Uint32Array,
    readonly maxLeafItems: number,
    readonly maxNodeDepth: number,
  ) {}

  writeBounds(out: Float32Array, at: number, start: number, end: number): void {
    const { bounds, numbers } = this;
    for (let axis = 0; axis < 3; axis++) {
      let low = Infinity;
      let high = -Infinity;
      for (let i = start; i < end; i++) {
        const b = 6 * numbers[4 * i + 3] + axis;
        if (bounds[b] < low) low = bounds[b];
        if (bounds[b + 3] > high) high = bounds[b + 3];
      }
      out[at + axis] = low;
      out[at + 3 + axis] = high;
    }
  }

  /** Parts the items at the middle of their widest extent; in half by count when that leaves a side empty. */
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
