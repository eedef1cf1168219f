/** Percent-encodes a part of a URL, but leaves "/", "," and ":" as they are: ids and number lists stay readable. */
export const encodeReadably = (value: string | number | boolean): string =>
  encodeURIComponent(value).replace(/%(?:2F|2C|3A)/g, decodeURIComponent);

/** Makes a text safe between an attribute's double quotes. "&" stays, so URLs read the same in code and in links. */
export const escapeAttribute = (text: string): string =>
  text.replaceAll('"', "&quot;").replaceAll("<", "&lt;").replaceAll(">", "&gt;");
