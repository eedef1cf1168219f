type Fields = Record<string, unknown>;

/** Whether the value is an object with named members, and no list. */
export const isRecord = (value: unknown): value is Fields =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/** Reduces the value records of a settings list to the two members that readers use. */
function normalizeSettings(settings: readonly Fields[]): Fields[] {
  return settings.map((setting) =>
    Object.fromEntries(Object.entries(setting).map(([name, value]) => [name, pickSettingFields(value)])),
  );
}

function pickSettingFields(setting: unknown): unknown {
  if (typeof setting !== "object" || setting === null || !("value" in setting)) {
    return setting;
  }
  return "description" in setting
    ? { value: setting.value, description: setting.description }
    : { value: setting.value };
}

/** One record made of all in order, later fields replacing earlier ones of the same name. */
export function mergeObjects<T extends object = Fields>(records: readonly object[], normalize = false): T {
  return Object.assign({}, ...(normalize ? normalizeSettings(records as readonly Fields[]) : records)) as T;
}

/** The inverse of `mergeObjects`: one single-member record for each member, in member order. */
export function splitObject(record: object, normalize = false): Fields[] {
  const parts = Object.entries(record).map(([name, value]) => ({ [name]: value as unknown }));
  return normalize ? normalizeSettings(parts) : parts;
}

/** A copy without the members whose value is undefined. */
export function removeAbsent<T extends object>(record: T): T {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined)) as T;
}
