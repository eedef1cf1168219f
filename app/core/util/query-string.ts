/** "?a=1&b=x%20y": every field that has a value, in order. */
export function toQueryString(record: object): string {
  const pairs = Object.entries(record)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`);
  return `?${pairs.join("&")}`;
}
