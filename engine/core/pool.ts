import { vec3 } from "gl-matrix";

/** A free list of spare objects, so that per-frame code allocates nothing. */
export class Pool<T> {
  /** Objects handed out and not yet returned. */
  activeCount = 0;
  private readonly spares: T[] = [];

  constructor(
    private readonly create: () => T,
    private readonly reset?: (object: T) => void,
    private readonly maxSize = 100,
  ) {}

  get size(): number {
    return this.spares.length;
  }

  get(): T {
    this.activeCount++;
    return this.spares.pop() ?? this.create();
  }

  release(object: T): void {
    if (this.activeCount === 0) throw new Error("Pool: too many objects released.");
    this.activeCount--;
    if (this.spares.length >= this.maxSize) return;
    this.reset?.(object);
    this.spares.push(object);
  }
}

/** Scratch vectors for the whole engine: pair every `get` with a `release` in the same operation. */
export const vec3Pool = new Pool<vec3>(
  () => vec3.create(),
  (vector) => vec3.set(vector, 0, 0, 0),
);
