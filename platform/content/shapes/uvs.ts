import { boundsOf } from "./mesh.ts";

/** Centimetres that one repeat of a tissue texture covers. */
const REPEAT = 4;

/**
 * Texture places round the longest axis. The angle is folded at front and back instead of
 * wrapping, so there is no seam and no vertex has to be doubled.
 */
export function foldedUvs(positions: Float32Array): Float32Array {
  const { low, high } = boundsOf(positions);
  const size = high.map((v, k) => v - low[k]);
  const along = size.indexOf(Math.max(...size));
  const a = (along + 1) % 3;
  const b = (along + 2) % 3;
  const middle = low.map((v, k) => (v + high[k]) / 2);
  const around = Math.max(1, Math.round(((size[a] + size[b]) * 0.8) / REPEAT));
  const uvs = new Float32Array((positions.length / 3) * 2);
  for (let i = 0; i < uvs.length / 2; i++) {
    const angle = Math.atan2(positions[i * 3 + a] - middle[a], positions[i * 3 + b] - middle[b]);
    uvs[i * 2] = (Math.abs(angle) / Math.PI) * around;
    uvs[i * 2 + 1] = (positions[i * 3 + along] - low[along]) / REPEAT;
  }
  return uvs;
}
