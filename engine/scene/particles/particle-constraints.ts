/*
 * Marks particles dead or stopped by age or shape, and bounces them off surfaces. Each factory
 * turns a record into an object whose `update` runs over a slot range and writes the flag or
 * velocity arrays that it names in `components`. Shape constraints share one loop and differ in
 * the act passed in; those that trap also share the `trap` array through the build context.
 */
import { vec3 } from "gl-matrix";
import type { ParticleArrays, ParticleComponentName } from "./particle-arrays";
import type { ParticleComponentFactory, ParticleKinds } from "./particle-component";
import { pathEndConstraint, PathRadius } from "./particle-path";
import { makeShapeTest, setShapeKey, shapeLocalPosition, type ParticleShape } from "./particle-shapes";

function lifetimeConstraint(flag: "dead" | "stopped"): ParticleComponentFactory {
  return () => ({
    components: ["lifetime", "age", flag],
    update(arrays, first, end) {
      const { age, lifetime } = arrays;
      for (let i = first; i < end; i++) if (age[i] >= lifetime[i]) arrays[flag][i] = 1;
    },
  });
}

type Act = (arrays: ParticleArrays, slot: number, shape: ParticleShape) => void;

/** Acts on particles on one side of a shape; with `trap` only on those that it has seen on the other side. */
function shapeConstraint(component: ParticleComponentName, act: Act): ParticleComponentFactory {
  return (record, context) => {
    const test = makeShapeTest(record);
    if (!test) throw new Error(`The particle constraint ${record.type} needs a shape.`);
    // Takes a bit of its own from the shared context, so that several trapping constraints can
    // remember different things about a particle in one `trap` value. Without trapping the bit is
    // 0, and the array isn't requested.
    const bit = record["trap"] === true ? 1 << context.trapId++ : 0;
    return {
      components: bit === 0 ? [component] : [component, "trap"],
      set(key, x, y, z) {
        setShapeKey(test.shape, key, x, y, z);
      },
      update(arrays, first, end) {
        const { position, trap } = arrays;
        for (let i = first; i < end; i++) {
          if (test.acts(position, i)) {
            if (bit === 0 || (trap[i] & bit) !== 0) act(arrays, i, test.shape);
          } else if (bit !== 0) {
            // Arms the trap: once seen on the other side, the particle stays marked for this
            // constraint.
            trap[i] |= bit;
          }
        }
      },
    };
  };
}

const place = vec3.create();
const normal = vec3.create();

/** Puts a particle on the surface and mirrors its velocity there. */
const bounce: Act = ({ position, velocity }, slot, shape) => {
  shapeLocalPosition(place, shape, position, slot);
  shape.project(place, normal);
  const offset = 3 * slot;
  // The part of the velocity along the normal; taking it away twice reverses it. Velocity (1, 2,
  // 3) at normal (0, 0, 1) gives 3, so z becomes 3 − 6 = −3 and the rest stays.
  let into = 0;
  for (let axis = 0; axis < 3; axis++) into += velocity[offset + axis] * normal[axis];
  for (let axis = 0; axis < 3; axis++) {
    position[offset + axis] = place[axis];
    velocity[offset + axis] -= 2 * into * normal[axis];
  }
};

/** What stops, removes or turns back particles after they have moved. */
export const particleConstraints: ParticleKinds = {
  LifetimeKill: lifetimeConstraint("dead"),
  LifetimeStop: lifetimeConstraint("stopped"),
  PathKill: pathEndConstraint("dead"),
  PathStop: pathEndConstraint("stopped"),
  PathRadius,
  ShapeBounce: shapeConstraint("velocity", bounce),
  ShapeKill: shapeConstraint("dead", ({ dead }, slot) => {
    dead[slot] = 1;
  }),
  ShapeStop: shapeConstraint("stopped", ({ stopped }, slot) => {
    stopped[slot] = 1;
  }),
};
