import { deepEqual } from "fast-equals";

/** A copy with the item at `from` taken out and put in at `to`, a position after the removal. */
export function moveArrayItem<T>(items: readonly T[], from: number, to: number): T[] {
  const moved = [...items];
  moved.splice(to, 0, ...moved.splice(from, 1));
  return moved;
}

/**
 * Keeps a list of choices free of duplicates: finds the entry that changed between the two lists
 * and gives every other entry equal to it the replacement.
 */
export function replaceChangedItem<T>(previous: readonly T[], next: readonly T[], replacement: T): T[] {
  const changedAt = next.findIndex((item, index) => !deepEqual(item, previous[index]));
  const changed = next[changedAt];
  return next.map((item, index) => (index !== changedAt && deepEqual(item, changed) ? replacement : item));
}

/** From each key to its position; a key that occurs twice maps to its last one. */
export function toIndexMap(keys: readonly string[]): Record<string, number> {
  return Object.fromEntries(keys.map((key, index) => [key, index]));
}

/** The items without duplicates; the first occurrence stays. */
export function unique<T>(items: readonly T[]): T[] {
  return [...new Set(items)];
}
