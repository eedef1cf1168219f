/*
 * Changes the velocity, colour or sprite frame of particles from one tick to the next. Factories
 * turn a definition record into an object that names the arrays it works on and updates them in
 * place, for the slots from first up to but not including end. The force kinds share one loop,
 * which asks a small function for a push, scales it by a random force and the tick's length, and
 * adds it to the velocity. All but the sprite animation can be limited to a shape, which is tested
 * against each particle's position.
 */
import { spriteSheet, type ParticleArrays } from "./particle-arrays";
import {
  lengthOf,
  normalize,
  numberOf,
  settable,
  spread,
  spreadDirection,
  vectorOf,
  type ParticleComponentFactory,
  type ParticleKinds,
} from "./particle-component";
import { Path } from "./particle-path";
import { makeShapeTest, setShapeKey } from "./particle-shapes";
import type { ParticleComponentDefinition } from "./particle-system";

/**
 * One scratch vector serves all the forces, so that no array is made per particle. Its content
 * holds only until the next push is made, so it must be used up at once.
 */
const push = [0, 0, 0];

/** Fills `push` with what one particle's velocity gains, but for the force. False: it gains nothing. */
type PushMaker<P> = (parameters: P, position: Float32Array, offset: number, dt: number) => boolean;

interface Force {
  forceAverage: number;
  forceVariance: number;
}

/** An updater that pushes each particle; most differ only in where to. */
function forceUpdater<P extends object>(
  makeParameters: (record: ParticleComponentDefinition) => P,
  makePush: PushMaker<P>,
  fixed: (keyof P)[] = [],
): ParticleComponentFactory {
  return (record) => {
    const parameters: P & Force = {
      ...makeParameters(record),
      forceAverage: numberOf(record, "forceAverage"),
      forceVariance: numberOf(record, "forceVariance"),
    };
    const set = settable(parameters);
    const test = makeShapeTest(record);
    return {
      components: ["velocity", "position"],
      set(key, x, y, z) {
        // Shape keys are tried first, then the fixed ones are dropped, and what remains changes a
        // parameter.
        if (!setShapeKey(test?.shape, key, x, y, z) && !fixed.includes(key as keyof P)) set(key, x, y, z);
      },
      update({ position, velocity }, first, end, dt) {
        for (let i = first; i < end; i++) {
          if (test && !test.acts(position, i)) continue;
          // A particle that gains nothing is skipped before a random force is drawn for it.
          if (!makePush(parameters, position, 3 * i, dt)) continue;
          const force = spread(parameters.forceAverage, parameters.forceVariance) * dt;
          for (let axis = 0; axis < 3; axis++) velocity[3 * i + axis] += force * push[axis];
        }
      },
    };
  };
}

const AxisForce = forceUpdater(
  (record) => {
    const direction = vectorOf(record["direction"]);
    // The projection below is a true distance only along a direction of length 1. The direction is
    // normalized just here, which is why it is fixed against later changes.
    normalize(direction);
    return { position: vectorOf(record["position"]), direction };
  },
  ({ position, direction }, particles, offset) => {
    let along = 0;
    for (let axis = 0; axis < 3; axis++) along += (particles[offset + axis] - position[axis]) * direction[axis];
    for (let axis = 0; axis < 3; axis++) {
      // Taking away the part along the axis leaves the part that points straight out from it. With
      // the axis along y through the origin, a particle at (3, 5, 0) has along = 5 and is pushed
      // towards (1, 0, 0).
      push[axis] = particles[offset + axis] - position[axis] - along * direction[axis];
    }
    // A particle on the axis itself has no outward direction and is left alone.
    return normalize(push) > 0;
  },
  ["position", "direction"],
);

const BrownianMotion = forceUpdater(
  (record) => ({ frequency: numberOf(record, "frequency") }),
  ({ frequency }, _particles, _offset, dt) => {
    // The chance of a kick grows with the tick: frequency 3 and dt 0.1 give 0.3. From a product of
    // 1 upwards each particle is kicked at every tick.
    if (Math.random() >= frequency * dt) return false;
    spreadDirection(push, undefined, 1);
    return true;
  },
);

/** Pulls with the inverse square of the distance; within the radius the pull falls off towards the centre. */
const Gravity = forceUpdater(
  (record) => ({ position: vectorOf(record["position"]), radius: numberOf(record, "radius") }),
  ({ position, radius }, particles, offset) => {
    if (radius === 0) return false;
    for (let axis = 0; axis < 3; axis++) push[axis] = position[axis] - particles[offset + axis];
    // The push still has the length of the distance, so dividing by the cube leaves the inverse
    // square. With radius 2, the pull is 4 / 64 = 1/16 at distance 4, 2 / 8 = 1/4 at the radius
    // and 1 / 8 at distance 1. The radius also keeps the divisor from reaching zero at the centre.
    const reach = Math.max(lengthOf(push), radius);
    for (let axis = 0; axis < 3; axis++) push[axis] /= reach * reach * reach;
    return true;
  },
);

const RadialForce = forceUpdater(
  (record) => ({ position: vectorOf(record["position"]) }),
  ({ position }, particles, offset) => {
    for (let axis = 0; axis < 3; axis++) push[axis] = particles[offset + axis] - position[axis];
    return normalize(push) > 0;
  },
);

const UniformForce = forceUpdater(
  (record) => ({
    directionAverage: vectorOf(record["directionAverage"]),
    directionVariance: numberOf(record, "directionVariance"),
  }),
  ({ directionAverage, directionVariance }) => {
    // Without variance the average is used as it stands, so its length also scales the force.
    if (directionVariance !== 0) spreadDirection(push, directionAverage, directionVariance);
    else for (let axis = 0; axis < 3; axis++) push[axis] = directionAverage[axis];
    return true;
  },
);

const Friction: ParticleComponentFactory = (record) => {
  const parameters = { friction: numberOf(record, "friction") };
  const set = settable(parameters);
  const test = makeShapeTest(record);
  return {
    components: ["velocity", "position"],
    set(key, x, y, z) {
      if (!setShapeKey(test?.shape, key, x, y, z)) set(key, x, y, z);
    },
    update({ position, velocity }, first, end, dt) {
      // More than all of the velocity can't be lost.
      const kept = Math.max(1 - parameters.friction, 0) ** dt;
      // The power makes the loss independent of the tick rate: friction 0.5 keeps half after one
      // tick of 1, and as much after two ticks of 0.5.
      for (let i = first; i < end; i++) {
        if (test && !test.acts(position, i)) continue;
        for (let axis = 0; axis < 3; axis++) velocity[3 * i + axis] *= kept;
      }
    },
  };
};

const AgeColorBlend: ParticleComponentFactory = (record) => {
  const colors = (record["colors"] ?? []) as readonly (readonly number[])[];
  const test = makeShapeTest(record);
  return {
    components: ["position", "age", "lifetime", "color"],
    set(key, x, y, z) {
      setShapeKey(test?.shape, key, x, y, z);
    },
    update({ position, age, lifetime, color }, first, end) {
      if (colors.length === 0) return;
      for (let i = first; i < end; i++) {
        if (test && !test.acts(position, i)) continue;
        // Age is mapped onto the gaps between colours: with three colours, age 1 of lifetime 4
        // gives 0.25 * 2 = 0.5, halfway from the first to the second. A lifetime of zero shows the
        // first colour instead of dividing by zero.
        const place = lifetime[i] > 0 ? (age[i] / lifetime[i]) * (colors.length - 1) : 0;
        const from = Math.floor(place);
        // At full age there is no next colour, so the last one blends with itself.
        const to = Math.min(from + 1, colors.length - 1);
        for (let channel = 0; channel < 4; channel++) {
          color[4 * i + channel] =
            colors[from][channel] + (colors[to][channel] - colors[from][channel]) * (place - from);
        }
      }
    },
  };
};

const SpriteAnimation: ParticleComponentFactory = (_record, _context, definition) => {
  const { rows, columns, startFrame, endFrame } = spriteSheet(definition);
  // The end frame itself is never shown.
  const frames = endFrame - startFrame;
  return {
    components: ["uvTranslate", "spriteFrameDuration", "spriteCurrentTime"],
    update({ uvTranslate, spriteFrameDuration, spriteCurrentTime }: ParticleArrays, first, end, dt) {
      if (frames <= 0) return;
      for (let i = first; i < end; i++) {
        const duration = spriteFrameDuration[i];
        // A duration of zero marks a particle that isn't animated, and would divide by zero below.
        if (duration === 0) continue;
        // The time wraps after a full round: 4 frames of 0.5 last 2, so 1.9 + 0.2 goes on from
        // about 0.1.
        spriteCurrentTime[i] = (spriteCurrentTime[i] + dt) % (frames * duration);
        // The cap holds the frame in range should rounding bring the quotient up to the number of
        // frames.
        const frame = startFrame + Math.min(Math.floor(spriteCurrentTime[i] / duration), frames - 1);
        uvTranslate[2 * i] = (frame % columns) / columns;
        // Frames run along the rows, and v is negative, counted by the row's far edge. Frame 5 on
        // a sheet of 4 columns and 2 rows gives u = 1/4 and v = -(1 + 1) / 2 = -1.
        uvTranslate[2 * i + 1] = -(Math.floor(frame / columns) + 1) / rows;
      }
    },
  };
};

/** What changes moving particles at every tick. */
export const particleUpdaters: ParticleKinds = {
  AgeColorBlend,
  AxisForce,
  BrownianMotion,
  Friction,
  Gravity,
  Path,
  RadialForce,
  SpriteAnimation,
  UniformForce,
};
