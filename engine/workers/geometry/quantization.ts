/*
 * Converts between stored integers and real numbers. A decode matrix carries one scale and one
 * translation for each axis, and whoever needs real values gets both back through
 * scaleAndTranslation. Normals go another way: they are unpacked from pairs without a matrix.
 */
import type { Boundary, DecodedAttribute } from "./decoded";

/** A block of translations, then scales, as the matrix that undoes quantization: 4×4 for three axes, 3×3 for two. */
export function makeDecodeMatrix(block: Float32Array): Float32Array {
  // Six numbers give 3 axes and a side of 4, four numbers give 2 axes and a side of 3.
  const axes = block.length / 2;
  const side = axes + 1;
  const matrix = new Float32Array(side * side);
  for (let axis = 0; axis < axes; axis++) {
    // The layout is column-major: for three axes the scales land at 0, 5 and 10 and the
    // translations at 12, 13 and 14.
    matrix[axis * side + axis] = block[axes + axis];
    matrix[axes * side + axis] = block[axis];
  }
  matrix[side * side - 1] = 1;
  return matrix;
}

/** Factors and addends of each axis, the identity where there is no matrix. */
export function scaleAndTranslation({ numComponents, decodeMat }: DecodedAttribute): {
  scale: number[];
  translation: number[];
} {
  const side = numComponents + 1;
  const axes = Array.from({ length: numComponents }, (_, axis) => axis);
  return {
    scale: axes.map((axis) => decodeMat?.[axis * side + axis] ?? 1),
    translation: axes.map((axis) => decodeMat?.[numComponents * side + axis] ?? 0),
  };
}

/** The attribute as real numbers, without its matrix. */
export function dequantize(attribute: DecodedAttribute): DecodedAttribute {
  // Attributes without a matrix come back as the same object, so the result may share its data
  // with the input.
  if (!attribute.decodeMat) return attribute;
  const { data, numComponents } = attribute;
  const { scale, translation } = scaleAndTranslation(attribute);
  const values = new Float32Array(data.length);
  for (let i = 0; i < data.length; i++) {
    const axis = i % numComponents;
    values[i] = data[i] * scale[axis] + translation[axis];
  }
  return { numComponents, data: values };
}

/** The bounds of the real positions. */
export function measure(position: DecodedAttribute): Boundary {
  const { data } = position;
  const low = [Infinity, Infinity, Infinity];
  const high = [-Infinity, -Infinity, -Infinity];
  for (let axis = 0; axis < 3; axis++) {
    let min = Infinity;
    let max = -Infinity;
    for (let i = axis; i < data.length; i += 3) {
      const value = data[i];
      if (value < min) min = value;
      if (value > max) max = value;
    }
    low[axis] = min;
    high[axis] = max;
  }
  const { scale, translation } = scaleAndTranslation(position);
  // Stored extremes are converted only here, once for each corner. A negative scale swaps them: 0
  // and 10 with scale -2 and translation 5 become 5 and -15, hence the min and max below.
  const ends = [low, high].map((corner) => corner.map((value, axis) => value * scale[axis] + translation[axis]));
  return {
    min: ends[0].map((value, axis) => Math.min(value, ends[1][axis])),
    max: ends[0].map((value, axis) => Math.max(value, ends[1][axis])),
  };
}

/**
 * An empty list gives Infinity as min and -Infinity as max.
 */
export function joinBoundaries(boundaries: Boundary[]): Boundary {
  return {
    min: [0, 1, 2].map((axis) => Math.min(...boundaries.map(({ min }) => min[axis]))),
    max: [0, 1, 2].map((axis) => Math.max(...boundaries.map(({ max }) => max[axis]))),
  };
}

/** Unit normals from pairs in octahedral encoding. */
export function decodeNormals({ data }: DecodedAttribute): DecodedAttribute {
  const normals = new Float32Array((data.length / 2) * 3);
  for (let i = 0, out = 0; i < data.length; i += 2, out += 3) {
    // A signed byte reaches -128, and -128 / 127 lies just below -1, so it is clamped.
    let x = Math.max(data[i] / 127, -1);
    let y = Math.max(data[i + 1] / 127, -1);
    const z = 1 - Math.abs(x) - Math.abs(y);
    // A negative z marks the lower half, whose corners were folded outwards. The pair 127, 127
    // gives z = -1 and folds back to 0, 0, so the normal is 0, 0, -1.
    if (z < 0) {
      // The line for y needs x as it was before folding.
      const unfolded = x;
      x = (1 - Math.abs(y)) * (x >= 0 ? 1 : -1);
      y = (1 - Math.abs(unfolded)) * (y >= 0 ? 1 : -1);
    }
    const length = Math.sqrt(x * x + y * y + z * z);
    normals[out] = x / length;
    normals[out + 1] = y / length;
    normals[out + 2] = z / length;
  }
  return { numComponents: 3, data: normals };
}
