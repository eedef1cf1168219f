/** Centimetres that one repeat of a tissue texture covers. */
const REPEAT = 4;

/**
 * Texture places seen along a slanted direction: no seams and no poles, at the price of some
 * stretching, which the soft patterns of tissues hide.
 */
export function slantedUvs(positions: Float32Array): Float32Array {
  const uvs = new Float32Array((positions.length / 3) * 2);
  for (let i = 0; i < uvs.length / 2; i++) {
    const [x, y, z] = positions.subarray(i * 3, i * 3 + 3);
    uvs[i * 2] = (x * 0.8 + z * 0.62 + y * 0.17) / REPEAT;
    uvs[i * 2 + 1] = (y * 0.86 - x * 0.36 + z * 0.43) / REPEAT;
  }
  return uvs;
}
