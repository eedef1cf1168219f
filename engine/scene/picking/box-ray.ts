import type { ReadonlyVec3 } from "gl-matrix";

/** Rounding must not lose a ray that runs along the border of two boxes. */
const BORDER = 1 + 1e-6;

/** Tests one ray against many boxes. */
export class BoxRay {
  /** Origin, then the reciprocals of the direction. */
  private readonly ray = new Float64Array(6);

  aim(origin: ReadonlyVec3, direction: ReadonlyVec3): this {
    for (let axis = 0; axis < 3; axis++) {
      this.ray[axis] = origin[axis];
      // A finite stand-in for 1 / 0 keeps "not a number" out of the test.
      this.ray[3 + axis] = direction[axis] === 0 ? 1e30 : 1 / direction[axis];
    }
    return this;
  }

  /** Where the ray enters the box whose corners stand at these places, 0 from inside; infinity for a miss. */
  enter(min: ArrayLike<number>, max: ArrayLike<number>, minOffset = 0, maxOffset = 0): number {
    const { ray } = this;
    const x0 = (min[minOffset] - ray[0]) * ray[3];
    const x1 = (max[maxOffset] - ray[0]) * ray[3];
    const y0 = (min[minOffset + 1] - ray[1]) * ray[4];
    const y1 = (max[maxOffset + 1] - ray[1]) * ray[4];
    const z0 = (min[minOffset + 2] - ray[2]) * ray[5];
    const z1 = (max[maxOffset + 2] - ray[2]) * ray[5];
    const near = Math.max(Math.min(x0, x1), Math.min(y0, y1), Math.min(z0, z1), 0);
    const far = Math.min(Math.max(x0, x1), Math.max(y0, y1), Math.max(z0, z1));
    return near > far * BORDER ? Infinity : near;
  }
}
