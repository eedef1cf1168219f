/** Writes a number as a GLSL float literal: whole numbers need a decimal point. */
export function floatString(value: number): string {
  // Past 1e21 plain text turns to an exponent, to which ".0" can't be appended.
  return Number.isInteger(value) ? `${Math.abs(value) < 1e21 ? value : BigInt(value)}.0` : String(value);
}
