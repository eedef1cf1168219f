/*
 * Holds axis-aligned boxes and the measurements made on them: growing, joining, comparing,
 * overlap, surface area, and distance along a ray or from a sphere's centre. An empty box has its
 * corners at opposite infinities, so growing needs no special first case. The two distance
 * functions on bare corners take offsets, so that many boxes can lie in one flat array; the
 * versions for box objects pass on to them. Both use −Infinity for a miss, which callers must tell
 * apart from 0, the answer from inside.
 */
import { vec3, type ReadonlyVec3 } from "gl-matrix";
import { EPSILON } from "../../core/constants";
import { Pool } from "../../core/pool";

/** Anything with two corners; `min` above `max` in a component means empty. */
export interface Box {
  min: vec3;
  max: vec3;
}

export interface ReadonlyBox {
  readonly min: ReadonlyVec3;
  readonly max: ReadonlyVec3;
}

export function emptyBox(): Box {
  // Any finite point is below Infinity and above −Infinity, so the first one added becomes both
  // corners.
  return { min: [Infinity, Infinity, Infinity], max: [-Infinity, -Infinity, -Infinity] };
}

/**
 * Copies the numbers, so the two boxes share no corners afterwards.
 */
export function copyBox<T extends Box>(target: T, source: ReadonlyBox): T {
  vec3.copy(target.min, source.min);
  vec3.copy(target.max, source.max);
  return target;
}

/** True when each pair of components differs by no more than rounding. */
export function vec3Equals(a: ReadonlyVec3, b: ReadonlyVec3): boolean {
  return nearlyEqual(a[0], b[0]) && nearlyEqual(a[1], b[1]) && nearlyEqual(a[2], b[2]);
}

function nearlyEqual(a: number, b: number): boolean {
  // The tolerance is absolute up to size 1 and grows with the larger number beyond it. Equal
  // infinities need the first test, as their difference is not a number. The cap at MAX_VALUE
  // keeps the tolerance finite, so that Infinity does not equal 5.
  return (
    a === b ||
    Math.abs(a - b) <=
      EPSILON * Math.max(1, Math.min(Math.abs(a), Number.MAX_VALUE), Math.min(Math.abs(b), Number.MAX_VALUE))
  );
}

export class AABB implements Box {
  readonly min: vec3 = [Infinity, Infinity, Infinity];
  readonly max: vec3 = [-Infinity, -Infinity, -Infinity];

  expand(box: ReadonlyBox): this {
    const { min, max } = this;
    for (let axis = 0; axis < 3; axis++) {
      // An empty box changes nothing here, since its corners never pass these comparisons.
      if (box.min[axis] < min[axis]) min[axis] = box.min[axis];
      if (box.max[axis] > max[axis]) max[axis] = box.max[axis];
    }
    return this;
  }

  expandPoint(point: ReadonlyVec3): this {
    vec3.min(this.min, this.min, point);
    vec3.max(this.max, this.max, point);
    return this;
  }

  /** Becomes the box around two others; returns whether that changed it. */
  join(a: AABB, b: AABB): boolean {
    const { min, max } = this;
    let changed = false;
    for (let axis = 0; axis < 3; axis++) {
      // Both ends of an axis are read before either is written, so one of the two boxes may be
      // this one.
      const low = a.min[axis] < b.min[axis] ? a.min[axis] : b.min[axis];
      const high = a.max[axis] > b.max[axis] ? a.max[axis] : b.max[axis];
      // The comparison is exact, not within rounding: even the smallest shift counts as a change.
      if (low === min[axis] && high === max[axis]) continue;
      min[axis] = low;
      max[axis] = high;
      changed = true;
    }
    return changed;
  }

  overlaps({ min, max }: ReadonlyBox): boolean {
    for (let axis = 0; axis < 3; axis++) {
      // One separated axis is enough to rule out an overlap. Boxes that merely touch do overlap.
      if (min[axis] > this.max[axis] || max[axis] < this.min[axis]) return false;
    }
    return true;
  }

  equals(box: ReadonlyBox): boolean {
    return vec3Equals(this.min, box.min) && vec3Equals(this.max, box.max);
  }

  clear(): this {
    vec3.set(this.min, Infinity, Infinity, Infinity);
    vec3.set(this.max, -Infinity, -Infinity, -Infinity);
    return this;
  }

  copy(box: ReadonlyBox): this {
    return copyBox(this, box);
  }
}

/** Scratch boxes; cleared when they come back. */
export const boxPool = new Pool<AABB>(
  () => new AABB(),
  (box) => box.clear(),
);

/**
 * The distance at which a ray enters the box: 0 from inside, negative when the box lies behind, −Infinity for a miss.
 */
export function boundsRayDistance(
  min: ArrayLike<number>,
  max: ArrayLike<number>,
  origin: ReadonlyVec3,
  direction: ReadonlyVec3,
  minOffset = 0,
  maxOffset = 0,
): number {
  // The ray is inside the box where it is between both planes on every axis: from the latest
  // entry, near, to the earliest exit, far. Distances count in lengths of the direction: a box
  // from 2 to 4 ahead is entered at 2 with direction 1, but at 1 with direction 2.
  let near = -Infinity;
  let far = Infinity;
  for (let axis = 0; axis < 3; axis++) {
    const d = direction[axis];
    const low = min[minOffset + axis] - origin[axis];
    const high = max[maxOffset + axis] - origin[axis];
    if (d === 0) {
      // A ray parallel to these planes never crosses them, so it must start between them; the
      // border counts as between. Dividing could give 0 / 0 here.
      if (low > 0 || high < 0) return -Infinity;
      continue;
    }
    const t1 = low / d;
    const t2 = high / d;
    if (t1 < t2) {
      if (t1 > near) near = t1;
      if (t2 < far) far = t2;
    } else {
      // With a negative direction the upper plane is crossed first, so the two swap roles.
      if (t2 > near) near = t2;
      if (t1 < far) far = t1;
    }
  }
  // The exit lies behind the origin: a box from -4 to -2 with direction 1 gives -2.
  if (far < 0) return far;
  return near > far ? -Infinity : Math.max(0, near);
}

/** The distance from the centre to the box: 0 from inside, −Infinity beyond the radius. */
export function boundsSphereDistance(
  min: ArrayLike<number>,
  max: ArrayLike<number>,
  centre: ReadonlyVec3,
  radius: number,
  minOffset = 0,
  maxOffset = 0,
): number {
  const limit = radius * radius;
  let sum = 0;
  for (let axis = 0; axis < 3; axis++) {
    const c = centre[axis];
    // At most one of the two differences is positive for a proper box, and between the planes the
    // 0 wins. For a box from 0 to 1 on each axis and the centre (4, 5, 0.5), the parts are 3, 4
    // and 0, so the distance is 5.
    const outside = Math.max(min[minOffset + axis] - c, 0, c - max[maxOffset + axis]);
    sum += outside * outside;
    // The sum can only grow, so the other axes need no look. A box exactly at the radius still
    // counts as reached.
    if (sum > limit) return -Infinity;
  }
  return Math.sqrt(sum);
}

export function boxRayDistance(
  box: ReadonlyBox | null | undefined,
  origin: ReadonlyVec3,
  direction: ReadonlyVec3,
): number {
  // A box that isn't there counts as a miss.
  return box ? boundsRayDistance(box.min, box.max, origin, direction) : -Infinity;
}

export function boxSphereDistance(box: ReadonlyBox | null | undefined, centre: ReadonlyVec3, radius: number): number {
  // A negative radius must be caught here, because squaring it would make it look positive.
  return box && !(radius < 0) ? boundsSphereDistance(box.min, box.max, centre, radius) : -Infinity;
}

export function boxCenter(box: ReadonlyBox, axis: number): number {
  // The axis is 0, 1 or 2. An empty box has no centre and gives "not a number".
  return (box.min[axis] + box.max[axis]) / 2;
}

export function surfaceArea(box: ReadonlyBox): number {
  const { min, max } = box;
  return cornersArea(min[0], min[1], min[2], max[0], max[1], max[2]);
}

/** The surface area of the smallest box that holds both. */
export function jointArea(a: ReadonlyBox, b: ReadonlyBox): number {
  // Works on the bare corners, so no joined box has to be made. An empty box adds nothing to the
  // other's area.
  return cornersArea(
    Math.min(a.min[0], b.min[0]),
    Math.min(a.min[1], b.min[1]),
    Math.min(a.min[2], b.min[2]),
    Math.max(a.max[0], b.max[0]),
    Math.max(a.max[1], b.max[1]),
    Math.max(a.max[2], b.max[2]),
  );
}

function cornersArea(x0: number, y0: number, z0: number, x1: number, y1: number, z1: number): number {
  // Empty boxes have negative sides, two of which would multiply to a positive area; at zero they
  // give 0. Sides of 1, 2 and 3 give 2 * (2 + 3 + 6) = 22.
  const x = Math.max(0, x1 - x0),
    y = Math.max(0, y1 - y0),
    z = Math.max(0, z1 - z0);
  return 2 * (x * y + x * z + y * z);
}
