import { isTypedArray } from "../../core/functions";

/** A text that two option values share exactly when they are equal, whatever the order of their members. */
export function objectKey(value: unknown): string {
  if (typeof value === "string") return JSON.stringify(value);
  if (value === null || typeof value !== "object") return String(value);
  if (Array.isArray(value)) return listKey(value);
  if (isTypedArray(value)) return value.constructor.name + listKey(Array.from(value as ArrayLike<number>));
  if (value instanceof Set) return `Set${listKey([...value], true)}`;
  if (value instanceof Map) return `Map${entriesKey([...value].map(([key, member]) => [objectKey(key), member]))}`;
  return entriesKey(Object.entries(value).map(([name, member]) => [JSON.stringify(name), member]));
}

function listKey(members: readonly unknown[], anyOrder = false): string {
  const keys = members.map(objectKey);
  return `[${(anyOrder ? keys.sort() : keys).join(",")}]`;
}

function entriesKey(entries: [key: string, member: unknown][]): string {
  entries.sort(([a], [b]) => (a < b ? -1 : a > b ? 1 : 0));
  return `{${entries.map(([key, member]) => `${key}:${objectKey(member)}`).join(",")}}`;
}

/** Makes the function that names a program's variant. Only fields of the default record enter the name. */
export function shaderOptionsKey(defaults: object): (options: object) => string {
  const names = Object.keys(defaults).sort();
  return (options) => {
    const values = options as Record<string, unknown>;
    const set = names.filter((name) => values[name] !== undefined);
    return `{${set.map((name) => `${name}:${objectKey(values[name])}`).join(",")}}`;
  };
}
