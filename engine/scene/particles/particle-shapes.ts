import { mat3, quat, vec3 } from "gl-matrix";
import { clamp, quatFromEulerZYX } from "../../core/math";
import { setVector, vectorOf, type SetParameter } from "./particle-component";
import type { ParticleComponentDefinition } from "./particle-system";

const RADIANS = Math.PI / 180;

const rotation = quat.create();

/** Scale first, then the rotation about X, Y and Z. Angles in radians. */
export function buildRotationScaleMat3(out: mat3, rotate: readonly number[], scale: readonly number[]): mat3 {
  mat3.fromQuat(out, quatFromEulerZYX(rotation, rotate[0], rotate[1], rotate[2]));
  for (let i = 0; i < 9; i++) out[i] *= scale[Math.floor(i / 3)];
  return out;
}

/** Where a unit shape stands. Members that its record didn't give don't exist and can't be set. */
export class ParticleTransform {
  readonly translate: number[] | undefined;
  /** Radians. */
  readonly rotate: number[] | undefined;
  readonly scale: number[] | undefined;
  private readonly matrices = { xform: mat3.create(), inverseXform: mat3.create(), normalXform: mat3.create() };
  private dirty = true;

  constructor(record: Record<string, unknown>) {
    if (record["translate"]) this.translate = vectorOf(record["translate"]);
    if (!record["rotate"] && !record["scale"]) return;
    this.rotate = vectorOf(record["rotate"]).map((degrees) => degrees * RADIANS);
    this.scale = vectorOf(record["scale"], [1, 1, 1]);
  }

  /** The rotation and scale, where there are any. */
  get xform(): mat3 | undefined {
    return this.rebuilt()?.xform;
  }

  get inverseXform(): mat3 | undefined {
    return this.rebuilt()?.inverseXform;
  }

  get normalXform(): mat3 | undefined {
    return this.rebuilt()?.normalXform;
  }

  /** Takes "translate", "rotate" (degrees) and "scale". */
  readonly set: SetParameter = (key, x, y, z) => {
    if (key === "translate" && this.translate) setVector(this.translate, x, y, z);
    else if (key === "rotate" && this.rotate) setVector(this.rotate, x * RADIANS, scaled(y), scaled(z));
    else if (key === "scale" && this.scale) setVector(this.scale, x, y, z);
    this.dirty = true;
  };

  private rebuilt() {
    const { rotate, scale, matrices } = this;
    if (!rotate || !scale) return undefined;
    if (this.dirty) {
      buildRotationScaleMat3(matrices.xform, rotate, scale);
      // A shape pressed flat has no inverse: take it as very thin.
      const solid = scale.map((factor) => factor || 1e-6);
      mat3.invert(matrices.inverseXform, buildRotationScaleMat3(matrices.inverseXform, rotate, solid));
      mat3.transpose(matrices.normalXform, matrices.inverseXform);
      this.dirty = false;
    }
    return matrices;
  }
}

function scaled(degrees: number | undefined): number | undefined {
  return degrees === undefined ? undefined : degrees * RADIANS;
}

/** Something that particles are inside or outside of. */
export interface ParticleShape {
  set: SetParameter;
  /** Fills a vector with a particle's position as the shape sees it. */
  toLocal(out: vec3, positions: Float32Array, offset: number): void;
  /** A point on the surface is both inside and outside. */
  isInside(local: vec3): boolean;
  isOutside(local: vec3): boolean;
  /** Moves a local position to the nearest surface, in the system's frame, and fills the outward normal there. */
  project(local: vec3, normal: vec3): void;
}

/** Fills a vector with the position of the particle in a slot, in the shape's own frame. */
export function shapeLocalPosition(out: vec3, shape: ParticleShape, positions: Float32Array, slot: number): void {
  shape.toLocal(out, positions, 3 * slot);
}

/** A unit shape placed by a transform. */
abstract class TransformedShape implements ParticleShape {
  private readonly transform: ParticleTransform;

  constructor(record: Record<string, unknown>) {
    this.transform = new ParticleTransform(record);
  }

  get set(): SetParameter {
    return this.transform.set;
  }

  toLocal(out: vec3, positions: Float32Array, offset: number): void {
    const { translate, inverseXform } = this.transform;
    for (let axis = 0; axis < 3; axis++) out[axis] = positions[offset + axis] - (translate ? translate[axis] : 0);
    if (inverseXform) vec3.transformMat3(out, out, inverseXform);
  }

  project(local: vec3, normal: vec3): void {
    this.projectUnit(local, normal);
    const { translate, xform, normalXform } = this.transform;
    if (xform && normalXform) {
      vec3.transformMat3(local, local, xform);
      vec3.normalize(normal, vec3.transformMat3(normal, normal, normalXform));
    }
    if (translate) for (let axis = 0; axis < 3; axis++) local[axis] += translate[axis];
  }

  abstract isInside(local: vec3): boolean;
  abstract isOutside(local: vec3): boolean;
  protected abstract projectUnit(local: vec3, normal: vec3): void;
}

/** Side 1, around the origin. */
class Cube extends TransformedShape {
  isInside(local: vec3): boolean {
    return Math.abs(local[0]) <= 0.5 && Math.abs(local[1]) <= 0.5 && Math.abs(local[2]) <= 0.5;
  }

  isOutside(local: vec3): boolean {
    return Math.abs(local[0]) >= 0.5 || Math.abs(local[1]) >= 0.5 || Math.abs(local[2]) >= 0.5;
  }

  protected projectUnit(local: vec3, normal: vec3): void {
    let nearest = Infinity;
    let face = 0;
    // In the order −x, +x, −y, +y, −z, +z; equally near faces yield to the later one.
    for (let i = 0; i < 6; i++) {
      const distance = Math.abs(local[i >> 1] - (i % 2 === 0 ? -0.5 : 0.5));
      if (distance > nearest) continue;
      nearest = distance;
      face = i;
    }
    const side = face % 2 === 0 ? -1 : 1;
    vec3.set(normal, 0, 0, 0);
    normal[face >> 1] = side;
    local[face >> 1] = side * 0.5;
    for (let axis = 0; axis < 3; axis++) local[axis] = clamp(local[axis], -0.5, 0.5);
  }
}

/** Radius 1 around the Y axis, from y = −1 to y = 1. */
class Cylinder extends TransformedShape {
  isInside(local: vec3): boolean {
    return local[0] * local[0] + local[2] * local[2] <= 1 && Math.abs(local[1]) <= 1;
  }

  isOutside(local: vec3): boolean {
    return local[0] * local[0] + local[2] * local[2] >= 1 || Math.abs(local[1]) >= 1;
  }

  protected projectUnit(local: vec3, normal: vec3): void {
    const [x, y, z] = local;
    const radius = Math.hypot(x, z);
    if (Math.abs(y) < 1 && radius > 0 && (radius >= 1 || 1 - Math.abs(y) >= 1 - radius)) {
      local[0] /= radius;
      local[2] /= radius;
      vec3.set(normal, local[0], 0, local[2]);
    } else {
      local[1] = y < 0 ? -1 : 1;
      vec3.set(normal, 0, local[1], 0);
    }
  }
}

/** Radius 1, around the origin. */
class Sphere extends TransformedShape {
  isInside(local: vec3): boolean {
    return vec3.squaredLength(local) <= 1;
  }

  isOutside(local: vec3): boolean {
    return vec3.squaredLength(local) >= 1;
  }

  protected projectUnit(local: vec3, normal: vec3): void {
    // The centre is equally near to all of the surface.
    if (vec3.squaredLength(local) === 0) vec3.set(local, 0, 1, 0);
    vec3.normalize(local, local);
    vec3.copy(normal, local);
  }
}

/** Through its `translate`, facing up until it is turned. Particles below it are inside. */
class Plane implements ParticleShape {
  private readonly translate: number[];
  private readonly rotate: number[];
  private readonly normal = vec3.create();
  private distance = 0;

  constructor(record: Record<string, unknown>) {
    this.translate = vectorOf(record["translate"]);
    this.rotate = vectorOf(record["rotate"]).map((degrees) => degrees * RADIANS);
    this.rebuild();
  }

  readonly set: SetParameter = (key, x, y, z) => {
    if (key === "translate") setVector(this.translate, x, y, z);
    else if (key === "rotate") setVector(this.rotate, x * RADIANS, scaled(y), scaled(z));
    else return;
    this.rebuild();
  };

  toLocal(out: vec3, positions: Float32Array, offset: number): void {
    for (let axis = 0; axis < 3; axis++) out[axis] = positions[offset + axis];
  }

  isInside(local: vec3): boolean {
    return vec3.dot(local, this.normal) <= this.distance;
  }

  isOutside(local: vec3): boolean {
    return vec3.dot(local, this.normal) >= this.distance;
  }

  project(local: vec3, normal: vec3): void {
    vec3.copy(normal, this.normal);
    vec3.scaleAndAdd(local, local, normal, this.distance - vec3.dot(local, normal));
  }

  private rebuild(): void {
    vec3.set(this.normal, 0, 1, 0);
    vec3.transformQuat(
      this.normal,
      this.normal,
      quatFromEulerZYX(rotation, ...(this.rotate as [number, number, number])),
    );
    this.distance = vec3.dot(this.translate as [number, number, number], this.normal);
  }
}

export const particleShapes: Readonly<Record<string, new (record: Record<string, unknown>) => ParticleShape>> = {
  Cube,
  Cylinder,
  Plane,
  Sphere,
};

/** Passes "shapeTranslate", "shapeRotate" and "shapeScale" on to a shape; false for any other key. */
export function setShapeKey(shape: ParticleShape | undefined, key: string, x: number, y?: number, z?: number): boolean {
  const member = { shapeTranslate: "translate", shapeRotate: "rotate", shapeScale: "scale" }[key];
  if (!member) return false;
  shape?.set(member, x, y, z);
  return true;
}

const local = vec3.create();

/** A shape with the side of it on which a component acts. */
class ShapeTest {
  private readonly outside: boolean;

  constructor(
    readonly shape: ParticleShape,
    direction: unknown,
  ) {
    this.outside = direction === "out";
  }

  acts(positions: Float32Array, slot: number): boolean {
    shapeLocalPosition(local, this.shape, positions, slot);
    return this.outside ? this.shape.isOutside(local) : this.shape.isInside(local);
  }
}

/** The test of a component's `shape`; none when its record has no shape. */
export function makeShapeTest(component: ParticleComponentDefinition): ShapeTest | undefined {
  const record = component["shape"] as Record<string, unknown> | null | undefined;
  if (!record) return undefined;
  const type = String(record["type"]);
  if (!Object.hasOwn(particleShapes, type)) {
    throw new Error(`Unknown particle shape '${type}': expected one of ${Object.keys(particleShapes).join(", ")}.`);
  }
  return new ShapeTest(new particleShapes[type](record), record["direction"]);
}
