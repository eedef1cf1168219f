const single = new Float32Array(1);
const bits = new Uint32Array(single.buffer);

export const HALF_ONE = 0x3c00;

/** The half-precision pattern of a number, rounded to nearest; what is too large becomes infinite. */
export function toHalfFloat(value: number): number {
  single[0] = value;
  const sign = (bits[0] >>> 16) & 0x8000;
  const magnitude = Math.abs(single[0]);
  if (!(magnitude < 65536)) return sign | 0x7c00;
  if (magnitude < 2 ** -24) return sign;
  const exponent = ((bits[0] >>> 23) & 255) - 112;
  const mantissa = bits[0] & 0x7fffff;
  if (exponent > 0) return sign | (((exponent << 10) | (mantissa >>> 13)) + ((mantissa >>> 12) & 1));
  const shift = 14 - exponent;
  const full = mantissa | 0x800000;
  return sign | ((full >>> shift) + ((full >>> (shift - 1)) & 1));
}

/** Turns texels of four bytes into half floats by a rule for a colour channel and its texel's fourth byte. */
export function expandColours(bytes: Uint8Array, rule: (channel: number, alpha: number) => number): Uint16Array {
  // Only 65,536 pairs exist, fewer than a light map has channels.
  const table = Uint16Array.from({ length: 65536 }, (_, pair) => toHalfFloat(rule(pair >>> 8, pair & 255)));
  const halves = new Uint16Array(bytes.length);
  for (let i = 0; i + 3 < bytes.length; i += 4) {
    const alpha = bytes[i + 3];
    halves[i] = table[(bytes[i] << 8) | alpha];
    halves[i + 1] = table[(bytes[i + 1] << 8) | alpha];
    halves[i + 2] = table[(bytes[i + 2] << 8) | alpha];
    halves[i + 3] = HALF_ONE;
  }
  return halves;
}
