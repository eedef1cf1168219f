/**
 * Stores values under key sequences of any length in a tree of nested Maps, where each key leads
 * one level down. Lookups, writes and removals walk from the root, and the node reached at the end
 * holds the value. A node may be a mere step towards longer sequences, so `filled` tells a stored
 * value, even undefined, from none.
 */
interface KeyNode<V> {
  filled: boolean;
  value: V | undefined;
  children: Map<unknown, KeyNode<V>> | undefined;
}

const emptyNode = <V>(): KeyNode<V> => ({ filled: false, value: undefined, children: undefined });

/** Maps a sequence of keys to a value: a tree with one level for each key. */
export class MultiKeyMap<V, K extends readonly unknown[] = readonly unknown[]> {
  private root = emptyNode<V>();
  private count = 0;

  /** Rows hold the keys followed by the value. */
  constructor(rows: Iterable<readonly unknown[]> = []) {
    // The row ["a", 1, "x"] stores "x" under "a", 1.
    for (const row of rows) this.store(row.slice(0, -1), row.at(-1) as V);
  }

  get size(): number {
    return this.count;
  }

  has(...keys: K): boolean {
    return this.find(keys)?.filled ?? false;
  }

  get(...keys: K): V | undefined {
    return this.find(keys)?.value;
  }

  set(...keysAndValue: [...K, V]): this {
    const value = keysAndValue[keysAndValue.length - 1] as V;
    return this.store(keysAndValue.slice(0, -1), value);
  }

  delete(...keys: K): boolean {
    return this.remove(this.root, keys, 0);
  }

  clear(): void {
    this.root = emptyNode();
    this.count = 0;
  }

  forEach(visit: (value: V, ...keys: K) => void, receiver?: unknown): void {
    for (const [keys, value] of this) visit.call(receiver, value, ...keys);
  }

  *[Symbol.iterator](): IterableIterator<[K, V]> {
    yield* this.walk(this.root, []);
  }

  private store(keys: readonly unknown[], value: V): this {
    let node = this.root;
    for (const key of keys) {
      node.children ??= new Map();
      let child = node.children.get(key);
      if (!child) node.children.set(key, (child = emptyNode()));
      node = child;
    }
    // Overwriting keeps the count; a node that was a mere step until now raises it.
    if (!node.filled) this.count++;
    node.filled = true;
    node.value = value;
    return this;
  }

  private find(keys: readonly unknown[]): KeyNode<V> | undefined {
    let node: KeyNode<V> | undefined = this.root;
    for (let i = 0; node && i < keys.length; i++) node = node.children?.get(keys[i]);
    return node;
  }

  private remove(node: KeyNode<V>, keys: readonly unknown[], depth: number): boolean {
    if (depth === keys.length) {
      const removed = node.filled;
      if (removed) this.count--;
      node.filled = false;
      node.value = undefined;
      return removed;
    }
    const child = node.children?.get(keys[depth]);
    if (!child) return false;
    const removed = this.remove(child, keys, depth + 1);
    // Prunes on the way back up, so that removed sequences leave no branches behind. With values
    // under ("a") and ("a", "b"), deleting the longer one drops node "b", but "a" stays because it
    // is filled.
    if (!child.filled && !child.children) node.children!.delete(keys[depth]);
    if (node.children!.size === 0) node.children = undefined;
    return removed;
  }

  /**
   * Goes depth first, so a sequence comes before its extensions and the order may differ from that
   * of insertion: ("a", 1), ("b"), ("a", 2) come out as ("a", 1), ("a", 2), ("b").
   */
  private *walk(node: KeyNode<V>, keys: unknown[]): IterableIterator<[K, V]> {
    if (node.filled) yield [keys as unknown as K, node.value as V];
    for (const [key, child] of node.children ?? []) yield* this.walk(child, [...keys, key]);
  }
}
