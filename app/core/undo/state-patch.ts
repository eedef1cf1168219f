import { deepEqual } from "fast-equals";

/**
 * One recorded change of a state that holds lists of records. The path names a list, the key of one of its records and
 * perhaps a field within it: a key still fits after the list was reordered, where a position would hit a neighbour.
 */
export interface StatePatch {
  op: "replace" | "add" | "remove";
  path: readonly string[];
  value?: unknown;
  /** For an added record: the keys of its chapter that stood before it, nearest first. */
  after?: readonly string[];
}

/** A change with its inverse. */
export interface RecordedChange {
  forward: StatePatch[];
  inverse: StatePatch[];
}

interface Item {
  id: string;
  chapterId?: string;
}

/** Chapters may hold records with the same id. */
const getKey = ({ id, chapterId }: Item): string => (chapterId ? `${chapterId}/${id}` : id);

type Fields = Record<string, unknown>;

/** A shallow copy that keeps the record's class. */
export function copyRecord<T extends object>(record: T, changes: Partial<T> = {}): T {
  return Object.assign(Object.create(Object.getPrototypeOf(record)) as T, record, changes);
}

function setIn(record: Fields, [name, ...rest]: readonly string[], value: unknown): Fields {
  if (!rest.length) return copyRecord(record, { [name]: value });
  const inner = record[name];
  // The parent field no longer exists.
  if (typeof inner !== "object" || inner === null) return record;
  return copyRecord(record, { [name]: setIn(inner as Fields, rest, value) });
}

function getIn(record: unknown, path: readonly string[]): unknown {
  return path.reduce((inner, name) => (inner as Fields | undefined)?.[name], record);
}

/** Records that a field of one of the list's items takes a new value. An equal value is no change. */
export function recordFieldChange(list: string, item: Item, field: readonly string[], value: unknown): RecordedChange {
  const before = getIn(item, field);
  if (deepEqual(before, value)) return { forward: [], inverse: [] };
  const path = [list, getKey(item), ...field];
  return { forward: [{ op: "replace", path, value }], inverse: [{ op: "replace", path, value: before }] };
}

function findAdded<T extends Item>(list: string, from: readonly T[], to: readonly T[]): StatePatch[] {
  const known = new Map<string, number>();
  for (const key of from.map(getKey)) known.set(key, (known.get(key) ?? 0) + 1);
  return to.flatMap((value, index) => {
    const key = getKey(value);
    const count = known.get(key) ?? 0;
    if (count) {
      known.set(key, count - 1);
      return [];
    }
    // Other chapters' records may have moved by the time of the replay.
    const before = to.slice(0, index).filter(({ chapterId }) => chapterId === value.chapterId);
    const after = before.map(getKey).reverse();
    return [{ op: "add" as const, path: [list, key], value, after }];
  });
}

function findChangedFields<T extends Item>(list: string, before: T, after: T): RecordedChange {
  const names = new Set([...Object.keys(before), ...Object.keys(after)]);
  const changes = [...names].map((name) => recordFieldChange(list, before, [name], (after as Fields)[name]));
  return { forward: changes.flatMap(({ forward }) => forward), inverse: changes.flatMap(({ inverse }) => inverse) };
}

/** Records everything in which two versions of a list differ, but for the order of what both hold. */
export function recordListChange<T extends Item>(
  list: string,
  before: readonly T[],
  after: readonly T[],
): RecordedChange {
  const added = findAdded(list, before, after);
  const removed = findAdded(list, after, before);
  const remove = ({ path }: StatePatch): StatePatch => ({ op: "remove", path });
  const forward = [...removed.map(remove), ...added];
  const inverse = [...added.map(remove), ...removed];
  for (const item of before) {
    const changed = after.find(({ id, chapterId }) => id === item.id && chapterId === item.chapterId);
    if (!changed || changed === item) continue;
    const change = findChangedFields(list, item, changed);
    forward.push(...change.forward);
    inverse.push(...change.inverse);
  }
  return { forward, inverse };
}

function insert<T extends Item>(items: readonly T[], value: T, after: readonly string[] = []): T[] {
  const keys = items.map(getKey);
  const neighbour = after.find((key) => keys.includes(key));
  const position = neighbour === undefined ? 0 : keys.lastIndexOf(neighbour) + 1;
  return [...items.slice(0, position), value, ...items.slice(position)];
}

function applyPatch<T extends Item>(
  items: readonly T[],
  { op, path: [, key, ...field], value, after }: StatePatch,
): T[] {
  if (op === "add") return insert(items, value as T, after);
  const isMeant = (item: T) => getKey(item) === key;
  const position = op === "remove" ? items.findLastIndex(isMeant) : items.findIndex(isMeant);
  if (position < 0) return [...items];
  return op === "remove"
    ? items.filter((_, index) => index !== position)
    : items.with(position, setIn(items[position] as unknown as Fields, field, value) as unknown as T);
}

/** Replays patches on a list. A patch whose record has gone meanwhile is skipped. */
export function applyListPatches<T extends Item>(items: readonly T[], patches: readonly StatePatch[]): T[] {
  return patches.reduce<T[]>(applyPatch, [...items]);
}

const isSamePath = (a: StatePatch, b: StatePatch) =>
  a.path.length === b.path.length && a.path.every((name, index) => name === b.path[index]);

/**
 * Folds a change of single fields into earlier ones: of each field the first old and the last new value stay, however
 * often a slider moved in between.
 */
export function foldFieldChanges(earlier: RecordedChange, later: RecordedChange): RecordedChange {
  const isNew = (patches: readonly StatePatch[]) => (patch: StatePatch) =>
    !patches.some((other) => isSamePath(patch, other));
  return {
    forward: [...earlier.forward.filter(isNew(later.forward)), ...later.forward],
    inverse: [...later.inverse.filter(isNew(earlier.inverse)), ...earlier.inverse],
  };
}
