const single = new Float32Array(1);
const bits = new Uint32Array(single.buffer);

const HALF_ONE = 0x3c00;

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

/** Turns texels of four bytes into half floats, by a rule for a colour channel and its texel's fourth byte. */
export class ColourExpander {
  /** Results by channel and fourth byte, found once each: light maps have many more texels than there are pairs. */
  private readonly known = new Int32Array(65536).fill(-1);

  constructor(private readonly rule: (channel: number, alpha: number) => number) {}

  expand(bytes: Uint8Array): Uint16Array {
    const halves = new Uint16Array(bytes.length);
    for (let i = 0; i + 3 < bytes.length; i += 4) {
      const alpha = bytes[i + 3];
      halves[i] = this.convert(bytes[i], alpha);
      halves[i + 1] = this.convert(bytes[i + 1], alpha);
      halves[i + 2] = this.convert(bytes[i + 2], alpha);
      halves[i + 3] = HALF_ONE;
    }
    return halves;
  }

  private convert(channel: number, alpha: number): number {
    const pair = (channel << 8) | alpha;
    if (this.known[pair] < 0) this.known[pair] = toHalfFloat(this.rule(channel, alpha));
    return this.known[pair];
  }
}
