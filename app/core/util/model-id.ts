/** The query parameters that name a model, oldest forms included. */
export interface ModelIdParams {
  id?: string;
  be?: string;
  b?: string;
  m?: string;
  s?: string;
}

const BASE_62 = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

/** Numeric ids of early addresses, in the form in which the service knows them today. */
function toBase62(decimal: string): string {
  let rest = Number.parseInt(decimal, 10);
  // More digits than a number holds: no model has such an id, and the loop would never end.
  if (rest === Infinity) return "";
  let digits = "";
  while (rest > 0) {
    digits = BASE_62[rest % 62] + digits;
    rest = Math.floor(rest / 62);
  }
  return digits;
}

function findModelId({ id, be, b, m, s }: ModelIdParams): string {
  if (id || be) {
    return (id || be) as string;
  }
  if (b) {
    return toBase62(b);
  }
  if (!m) {
    return "";
  }
  return m.includes("/") ? m : `production/${s === "female" ? "female" : "male"}Adult/${m}`;
}

/** The id without a trailing ".json": the form in which ids are compared. */
export function normalizeModelId(id: string): string {
  return id.replace(/\.json$/, "");
}

export function getModelIdFromParams(params: ModelIdParams): string {
  // A parameter that an address repeats comes as a list: the first counts.
  const firsts = Object.entries(params).map(([name, value]) => [name, [value].flat()[0]]);
  return normalizeModelId(findModelId(Object.fromEntries(firsts)));
}

/** "module" for content of the platform, whose ids hold a slash, else "bookmark". */
export function getModelKind(params: ModelIdParams): "module" | "bookmark" {
  return getModelIdFromParams(params).includes("/") ? "module" : "bookmark";
}
