import { MultiKeyMap } from "./multi-key-map";

export type TypedArray =
  | Int8Array
  | Uint8Array
  | Uint8ClampedArray
  | Int16Array
  | Uint16Array
  | Int32Array
  | Uint32Array
  | Float32Array
  | Float64Array;

/** True for a numeric view on a binary buffer; a plain data view is none. */
export function isTypedArray(value: unknown): value is TypedArray {
  return ArrayBuffer.isView(value) && !(value instanceof DataView);
}

/** The list make(0), make(1), … make(count − 1). */
export function fill<T>(count: number, make: (index: number) => T): T[] {
  return Array.from({ length: count }, (_, index) => make(index));
}

export function partial<First extends unknown[], Rest extends unknown[], R>(
  run: (...args: [...First, ...Rest]) => R,
  ...first: First
): (...rest: Rest) => R {
  return (...rest) => run(...first, ...rest);
}

/**
 * Stores each result under its whole argument list. Empty results (absent, false, 0, "") are computed again.
 * A promise is stored as such, so a failure stays unless the caller uses `memoizeLoads`.
 */
export function memoize<A extends unknown[], R>(run: (...args: A) => R): (...args: A) => R {
  const results = new MultiKeyMap<R, A>();
  return (...args) => {
    const stored = results.get(...args);
    if (stored) return stored;
    const result = run(...args);
    results.set(...args, result);
    return result;
  };
}

/** Like `memoize` for loaders, but a load that failed is forgotten, so that the next request tries again. */
export function memoizeLoads<A extends unknown[], R>(load: (...args: A) => Promise<R>): (...args: A) => Promise<R> {
  const loads = new MultiKeyMap<Promise<R>, A>();
  return (...args) => {
    const stored = loads.get(...args);
    if (stored) return stored;
    const pending = load(...args);
    loads.set(...args, pending);
    pending.catch(() => {
      if (loads.get(...args) === pending) loads.delete(...args);
    });
    return pending;
  };
}
