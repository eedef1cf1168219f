// Readers of what a call brings. Each gives nothing for a value of another kind, which then counts as left out.
import { isRecord } from "@app/core/util/records";
import type { Vector3, Vector3Array } from "@app/core/util/vector3-utils";

export type Fields = Readonly<Record<string, unknown>>;

/** No length, angle or time comes near it, and products of such numbers still fit the engine's 32-bit floats. */
const LARGEST_NUMBER = 1e9;

export const readFields = (value: unknown): Fields => (isRecord(value) ? value : {});

export const readText = (value: unknown): string | undefined => (typeof value === "string" ? value : undefined);

export const readFlag = (value: unknown): boolean | undefined => (typeof value === "boolean" ? value : undefined);

export const readNumber = (value: unknown): number | undefined =>
  typeof value === "number" && Math.abs(value) <= LARGEST_NUMBER ? value : undefined;

export function readMember<Member>(members: Record<string, Member>, value: unknown): Member | undefined {
  return Object.values(members).find((member) => member === value);
}

export function readNumbers(value: unknown, length: number): number[] | undefined {
  const isList = Array.isArray(value) && value.length === length;
  return isList && value.every((entry) => readNumber(entry) !== undefined) ? [...(value as number[])] : undefined;
}

export const readList = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

/** The texts of a list; a single text counts as a list of one. */
export const readTexts = (value: unknown): string[] => [value].flat().filter((entry) => typeof entry === "string");

/** Takes a list of three numbers or a record {x, y, z}. */
export function readTriple(value: unknown): Vector3Array | undefined {
  return readNumbers(isRecord(value) ? [value["x"], value["y"], value["z"]] : value, 3) as Vector3Array | undefined;
}

export function readVector(value: unknown): Vector3 | undefined {
  const triple = readTriple(value);
  return triple && { x: triple[0], y: triple[1], z: triple[2] };
}

/** The record without its absent fields, so that it can be laid over another. */
export function present<Values extends object>(values: Values): { [Key in keyof Values]?: NonNullable<Values[Key]> } {
  return Object.fromEntries(Object.entries(values).filter(([, value]) => value !== undefined && value !== null)) as {
    [Key in keyof Values]?: NonNullable<Values[Key]>;
  };
}

/** The flags and the usable numbers of a record of settings. */
export function readSettings<Settings>(value: unknown): Partial<Settings> {
  const usable = Object.entries(readFields(value)).filter(
    ([, entry]) => (readFlag(entry) ?? readNumber(entry)) !== undefined,
  );
  return Object.fromEntries(usable) as Partial<Settings>;
}
