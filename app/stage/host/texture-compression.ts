/** Parses the query parameter: "true" turns all compressed textures off, a list those of the named families. */
export function parseDisableTextureCompression(
  text: string | null | undefined,
): true | Record<string, true> | undefined {
  if (text === null || text === undefined) return undefined;
  if (text === "true") return true;
  return Object.fromEntries(text.split(",").map((name) => [name.trim().toLowerCase(), true]));
}
