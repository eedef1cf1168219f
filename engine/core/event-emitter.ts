export type Listener<T = unknown> = (payload: T) => void;

/** Base of everything in the engine that others watch. */
export class EventEmitter {
  private listeners: Map<string, Listener<never>[]> | undefined;
  private emitting = 0;

  on<T = unknown>(name: string, listener: Listener<T>): void {
    this.listeners ??= new Map();
    const list = this.listeners.get(name);
    if (list) list.push(listener);
    else this.listeners.set(name, [listener]);
  }

  /** Removes one registration of the listener. */
  off(name: string, listener: Listener<never>): void {
    const list = this.listeners?.get(name);
    const index = list?.indexOf(listener) ?? -1;
    if (!list || index < 0) return;
    if (list.length === 1) this.listeners!.delete(name);
    // An emit under way goes on with the list that it started with.
    else if (this.emitting > 0) this.listeners!.set(name, list.toSpliced(index, 1));
    else list.splice(index, 1);
  }

  emit(name: string, payload?: unknown): void {
    const list = this.listeners?.get(name);
    if (!list) return;
    const count = list.length;
    this.emitting++;
    try {
      for (let i = 0; i < count; i++) (list[i] as Listener)(payload);
    } finally {
      this.emitting--;
    }
  }

  /** Lets hot paths skip making a payload when there is no listener. */
  hasListeners(name: string): boolean {
    return this.listeners?.has(name) ?? false;
  }

  /** Drops every listener; subclasses do their own teardown first. */
  destroy(): void {
    this.listeners = undefined;
  }
}
