/*
 * Wraps an inner Map so that writes announce themselves through the inherited emitter. A value is
 * copied and frozen, as the options say, then stored, and the events follow, so a listener that
 * reads the key already sees the new state, or undefined after a deletion.
 */
import { deepCopy, deepFreeze } from "./deep-copy";
import { EventEmitter } from "./event-emitter";

export interface EmitterMapOptions {
  /** Store deep copies (default). */
  clone?: boolean;
  /** Freeze what is stored; only possible for copies, and their default. */
  freeze?: boolean;
}

/** A map that emits its changes: "add" (key) for a new key, "change" (key) always, "delete" (key) at the end. */
export class EmitterMap<K, V> extends EventEmitter {
  private readonly map = new Map<K, V>();
  private readonly clone: boolean;
  private readonly freeze: boolean;

  constructor(entries: Iterable<readonly [K, V]> | null = null, options: EmitterMapOptions = {}) {
    super();
    this.clone = options.clone ?? true;
    // With cloning off, freezing stays off even when asked for, since it would lock the caller's
    // own object.
    this.freeze = this.clone && (options.freeze ?? true);
    for (const [key, value] of entries ?? []) this.set(key, value);
  }

  get size(): number {
    return this.map.size;
  }

  get(key: K): V | undefined {
    return this.map.get(key);
  }

  has(key: K): boolean {
    return this.map.has(key);
  }

  set(key: K, value: V): this {
    const known = this.map.has(key);
    // Object.is counts NaN as equal to itself, so storing NaN twice emits nothing the second time.
    if (known && Object.is(this.map.get(key), value)) return this;
    const copy = this.clone ? deepCopy(value) : value;
    this.map.set(key, this.freeze ? deepFreeze(copy) : copy);
    if (!known) this.emit("add", key);
    this.emit("change", key);
    return this;
  }

  delete(key: K): boolean {
    if (!this.map.delete(key)) return false;
    this.emit("change", key);
    this.emit("delete", key);
    return true;
  }

  clear(): void {
    // The keys are saved first because the map is empty before the first event; a key that a
    // listener adds meanwhile survives.
    const keys = [...this.map.keys()];
    this.map.clear();
    for (const key of keys) {
      this.emit("change", key);
      this.emit("delete", key);
    }
  }

  forEach(visit: (value: V, key: K, map: this) => void): void {
    for (const [key, value] of this.map) visit(value, key, this);
  }

  keys(): MapIterator<K> {
    return this.map.keys();
  }

  values(): MapIterator<V> {
    return this.map.values();
  }

  entries(): MapIterator<[K, V]> {
    return this.map.entries();
  }

  [Symbol.iterator](): MapIterator<[K, V]> {
    return this.map.entries();
  }

  override destroy(): void {
    // Must come before the base teardown, which drops the listeners that are to hear of these
    // deletions.
    this.clear();
    super.destroy();
  }
}
