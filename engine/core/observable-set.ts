import { deepCopy, deepFreeze } from "./deep-copy";
import { EventEmitter } from "./event-emitter";

export interface ObservableSetOptions {
  /** Store deep copies of added items; on by default. */
  clone?: boolean;
  /** Make stored items read-only throughout; by default the same as `clone`. */
  freeze?: boolean;
}

/** A set that reports "add" and "delete" with the item. */
export class ObservableSet<T> extends EventEmitter implements Iterable<T> {
  private readonly items = new Set<T>();
  private readonly clone: boolean;
  private readonly freeze: boolean;

  constructor(items: Iterable<T> = [], options: ObservableSetOptions = {}) {
    super();
    this.clone = options.clone ?? true;
    this.freeze = options.freeze ?? this.clone;
    for (const item of items) this.add(item);
  }

  get size(): number {
    return this.items.size;
  }

  has(item: T): boolean {
    return this.items.has(item);
  }

  add(item: T): this {
    if (this.items.has(item)) return this;
    const copy = this.clone ? deepCopy(item) : item;
    const stored = this.freeze ? deepFreeze(copy) : copy;
    this.items.add(stored);
    this.emit("add", stored);
    return this;
  }

  delete(item: T): boolean {
    if (!this.items.delete(item)) return false;
    this.emit("delete", item);
    return true;
  }

  clear(): void {
    const items = [...this.items];
    this.items.clear();
    for (const item of items) this.emit("delete", item);
  }

  forEach(visit: (item: T, sameItem: T, set: ObservableSet<T>) => void): void {
    for (const item of this.items) visit(item, item, this);
  }

  [Symbol.iterator](): Iterator<T> {
    return this.items.values();
  }
}
