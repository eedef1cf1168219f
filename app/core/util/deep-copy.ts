/** A deep copy that keeps the classes of records, which `structuredClone` loses. */
export function deepCopy<T>(value: T): T {
  if (typeof value !== "object" || value === null) return value;
  if (Array.isArray(value)) return value.map(deepCopy) as T;
  // Only the values of a Map are copied; its keys stay shared with the source.
  if (value instanceof Map) return new Map([...value].map(([key, item]) => [key, deepCopy(item)])) as T;
  if (value instanceof Set) return new Set([...value].map(deepCopy)) as T;
  if (ArrayBuffer.isView(value) || value instanceof Date || value instanceof Blob) return structuredClone(value);
  const copy = Object.create(Object.getPrototypeOf(value)) as Record<PropertyKey, unknown>;
  // Takes symbol and non-enumerable keys too, and a getter becomes its current value. The value
  // must hold no cycle, or this recursion never ends.
  for (const key of Reflect.ownKeys(value)) copy[key] = deepCopy((value as Record<PropertyKey, unknown>)[key]);
  return copy as T;
}
