/** What the order of drawing depends on. */
export interface SortableItem {
  readonly programInfo: { readonly id: number } | null;
  readonly bufferInfo: { readonly id: number } | null;
  readonly vertexArrayInfo: { readonly id: number } | null;
  readonly layer: number;
  readonly renderOrder: number;
  /** The third component is the depth. */
  readonly screenPosition: ArrayLike<number>;
}

const DIGIT_BITS = 11;
const DIGITS = 1 << DIGIT_BITS;
const MASK = DIGITS - 1;

// Scratch of one sort, kept so that a frame allocates nothing. Sorting by digits instead of comparisons keeps
// thousands of items in a small part of a millisecond, whatever their order was.
const histogram = new Uint32Array(DIGITS);
const floatKey = new Float32Array(1);
const floatBits = new Uint32Array(floatKey.buffer);
let keys = new Uint32Array(0);
let order = new Uint32Array(0);
let nextOrder = new Uint32Array(0);
const unsorted: (SortableItem | undefined)[] = [];

/** Keeps items with the same program and buffers together, and within them draws near ones first. */
export function sortRenderItems<T extends SortableItem>(items: T[]): T[] {
  start(items);
  sortByState(items);
  return finish(items);
}

/** By layer, then render order, then as `sortRenderItems`. */
export function sortTransparentRenderItems<T extends SortableItem>(items: T[]): T[] {
  start(items);
  sortByState(items);
  for (let i = 0; i < items.length; i++) keys[i] = sortableBits(items[i].renderOrder);
  sortByKeys(items.length);
  for (let i = 0; i < items.length; i++) keys[i] = sortableBits(items[i].layer);
  sortByKeys(items.length);
  return finish(items);
}

/** Whether the order of a sorted list depends on depth, so that it must be sorted again for another view. */
export function dependsOnDepth(sorted: readonly SortableItem[]): boolean {
  for (let i = 1; i < sorted.length; i++) if (buffersKey(sorted[i]) === buffersKey(sorted[i - 1])) return true;
  return false;
}

function buffersKey({ vertexArrayInfo, bufferInfo }: SortableItem): number {
  return (vertexArrayInfo ?? bufferInfo)?.id ?? 0;
}

function start(items: readonly SortableItem[]): void {
  const { length } = items;
  if (length > keys.length) {
    const capacity = Math.max(256, length * 2);
    keys = new Uint32Array(capacity);
    order = new Uint32Array(capacity);
    nextOrder = new Uint32Array(capacity);
  }
  for (let i = 0; i < length; i++) order[i] = i;
}

/** Sorts by one key after the other. Each sort is stable, so the least important key comes first. */
function sortByState(items: readonly SortableItem[]): void {
  const { length } = items;
  for (let i = 0; i < length; i++) keys[i] = sortableBits(items[i].screenPosition[2]);
  sortByKeys(length);
  for (let i = 0; i < length; i++) keys[i] = buffersKey(items[i]);
  sortByKeys(length);
  for (let i = 0; i < length; i++) keys[i] = items[i].programInfo?.id ?? 0;
  sortByKeys(length);
}

/** Maps a float to an unsigned integer so that their order is the same. */
function sortableBits(value: number): number {
  floatKey[0] = value;
  const bits = floatBits[0];
  return (bits & 0x80000000 ? ~bits : bits | 0x80000000) >>> 0;
}

function sortByKeys(length: number): void {
  let differing = 0;
  for (let i = 1; i < length; i++) differing |= keys[i] ^ keys[0];
  for (let shift = 0; shift < 32; shift += DIGIT_BITS) {
    if ((differing >>> shift) & MASK) sortByDigit(length, shift);
  }
}

function sortByDigit(length: number, shift: number): void {
  histogram.fill(0);
  for (let i = 0; i < length; i++) histogram[(keys[i] >>> shift) & MASK]++;
  let before = 0;
  for (let digit = 0; digit < DIGITS; digit++) {
    const count = histogram[digit];
    histogram[digit] = before;
    before += count;
  }
  for (let i = 0; i < length; i++) {
    const item = order[i];
    nextOrder[histogram[(keys[item] >>> shift) & MASK]++] = item;
  }
  const sorted = nextOrder;
  nextOrder = order;
  order = sorted;
}

function finish<T extends SortableItem>(items: T[]): T[] {
  const { length } = items;
  for (let i = 0; i < length; i++) unsorted[i] = items[i];
  for (let i = 0; i < length; i++) items[i] = unsorted[order[i]] as T;
  for (let i = 0; i < length; i++) unsorted[i] = undefined; // keeps no removed item alive
  return items;
}
