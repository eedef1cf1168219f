/*
 * Makes an array whose index writes, deletions and length changes emit events, even when built-in
 * methods such as `push` cause them. The constructor hands out a proxy in place of the array, and
 * the proxy's handler updates the raw list before it emits. Both sides share one emitter, which
 * the list's own methods look up by the proxy.
 */
import { EventEmitter, type Listener } from "./event-emitter";

const emitters = new WeakMap<object, EventEmitter>();

/**
 * A list that emits writes and deletions: "change" {index, value, previous}, then "add" {index, value}
 * for a slot that was empty or "delete" {index, previous} for one that becomes empty.
 */
export class ObservableArray<T> extends Array<T> {
  /** Copies made by `map`, `filter` and their like are plain lists. */
  static override get [Symbol.species](): ArrayConstructor {
    return Array;
  }

  constructor(items: Iterable<T> = []) {
    // Called without arguments, because Array takes a single number as a length. The items then go
    // into the raw array, so filling it emits nothing.
    super();
    super.push(...items);
    const emitter = new EventEmitter();
    const proxy = new Proxy<this>(this, new SlotWatcher<T>(emitter));
    // Keyed by the proxy, since that is `this` when callers use `on`, `off` or `emit`.
    emitters.set(proxy, emitter);
    return proxy;
  }

  on<P = unknown>(name: string, listener: Listener<P>): void {
    emitters.get(this)!.on(name, listener);
  }

  off(name: string, listener: Listener<never>): void {
    emitters.get(this)!.off(name, listener);
  }

  emit(name: string, payload?: unknown): void {
    emitters.get(this)!.emit(name, payload);
  }

  destroy(): void {
    emitters.get(this)!.destroy();
  }
}

class SlotWatcher<T> implements ProxyHandler<T[]> {
  constructor(private readonly emitter: EventEmitter) {}

  set(list: T[], key: string | symbol, value: unknown): boolean {
    if (key === "length") return this.setLength(list, value as number);
    const index = slotIndex(key);
    if (index < 0) return Reflect.set(list, key, value);
    // Tells a hole from a slot that holds undefined; only filling a hole counts as "add".
    const filled = Object.hasOwn(list, index);
    const previous = list[index];
    if (filled && Object.is(previous, value)) return true;
    list[index] = value as T;
    this.emitter.emit("change", { index, value, previous });
    if (!filled) this.emitter.emit("add", { index, value });
    return true;
  }

  deleteProperty(list: T[], key: string | symbol): boolean {
    const index = slotIndex(key);
    if (index < 0) return Reflect.deleteProperty(list, key);
    // `pop` deletes the last slot and then sets the length; the second step finds a hole here, so
    // the events come once.
    if (!Object.hasOwn(list, index)) return true;
    const previous = list[index];
    delete list[index];
    this.emitter.emit("change", { index, value: undefined, previous });
    this.emitter.emit("delete", { index, previous });
    return true;
  }

  private setLength(list: T[], length: number): boolean {
    // Shrinking deletes from the end through the trap above: going from length 3 to 1 reports slot
    // 2, then slot 1.
    for (let index = list.length - 1; index >= length; index--) this.deleteProperty(list, String(index));
    list.length = length;
    return true;
  }
}

/**
 * Gives −1 for keys that are no list position, such as "length", "-1", "1.5" or "01"; the last
 * fails because 1 is written back as "1".
 */
function slotIndex(key: string | symbol): number {
  if (typeof key === "symbol") return -1;
  const index = Number(key);
  return Number.isInteger(index) && index >= 0 && String(index) === key ? index : -1;
}
