/*
 * Gives newborn particles their position, velocity, lifetime, rotation, scale and sprite timing.
 * Each factory reads its record once into an object that both `set` and `update` hold, so a
 * changed parameter counts from the next `update` and leaves earlier particles as they are.
 * Position creators overwrite the slot, while velocity creators add to it. Vectors are worked out
 * in scratch variables shared by the module.
 */
import { vec3 } from "gl-matrix";
import { spriteSheet } from "./particle-arrays";
import {
  normalize,
  numberOf,
  positiveSpread,
  settable,
  spread,
  spreadDirection,
  vectorOf,
  type ParticleComponentFactory,
  type ParticleKinds,
} from "./particle-component";
import { ParticleTransform } from "./particle-shapes";
import type { ParticleComponentDefinition } from "./particle-system";

const RADIANS = Math.PI / 180;

/**
 * Scratch space that is overwritten for each particle, so its values must be copied into the
 * arrays before the next draw.
 */
const point = vec3.create();
const direction = [0, 0, 0];

function averageAndVariance(record: ParticleComponentDefinition) {
  return { average: numberOf(record, "average"), variance: numberOf(record, "variance") };
}

function forceOf(record: ParticleComponentDefinition) {
  return { forceAverage: numberOf(record, "forceAverage"), forceVariance: numberOf(record, "forceVariance") };
}

/** Births within a unit shape that stands where the record says. */
function positionCreator(drawPoint: (out: vec3) => void): ParticleComponentFactory {
  return (record) => {
    const transform = new ParticleTransform(record);
    return {
      components: [],
      set: transform.set,
      update({ position }, first, end) {
        // Reads the matrix once for the whole range, since the getter rebuilds it after a
        // parameter has changed.
        const { translate, xform } = transform;
        for (let i = first; i < end; i++) {
          drawPoint(point);
          // Turning and scaling come before the shift, so `translate` is itself neither turned nor
          // scaled. A corner draw of −0.5 with scale 2 and translate 1 lands at −0.5 · 2 + 1 = 0.
          if (xform) vec3.transformMat3(point, point, xform);
          for (let axis = 0; axis < 3; axis++) position[3 * i + axis] = point[axis] + (translate ? translate[axis] : 0);
        }
      },
    };
  };
}

const PointPosition: ParticleComponentFactory = (record) => {
  const parameters = { position: vectorOf(record["position"]) };
  return {
    components: [],
    set: settable(parameters),
    update({ position }, first, end) {
      for (let i = first; i < end; i++) position.set(parameters.position, 3 * i);
    },
  };
};

const DirectionalVelocity: ParticleComponentFactory = (record) => {
  const directionAverage = vectorOf(record["directionAverage"]);
  // Brings the average to length 1, so that `directionVariance` is measured against a unit vector:
  // [0, 3, 0] counts as [0, 1, 0]. The strength comes from the force alone.
  normalize(directionAverage);
  const parameters = { ...forceOf(record), directionAverage, directionVariance: numberOf(record, "directionVariance") };
  return {
    components: ["velocity"],
    set: settable(parameters),
    update({ velocity }, first, end) {
      for (let i = first; i < end; i++) {
        spreadDirection(direction, parameters.directionAverage, parameters.directionVariance);
        const force = spread(parameters.forceAverage, parameters.forceVariance);
        // Adds instead of assigning, so that a second velocity creator contributes on top of the
        // first.
        for (let axis = 0; axis < 3; axis++) velocity[3 * i + axis] += force * direction[axis];
      }
    },
  };
};

const RandomVelocity: ParticleComponentFactory = (record) => {
  const parameters = forceOf(record);
  return {
    components: ["velocity"],
    set: settable(parameters),
    update({ velocity }, first, end) {
      for (let i = first; i < end; i++) {
        // With no direction and a variance of 1, each axis is drawn between −1 and 1 before the
        // vector gets length 1. Three draws of 0 give −1/√3 on each axis.
        spreadDirection(direction, undefined, 1);
        const force = spread(parameters.forceAverage, parameters.forceVariance);
        for (let axis = 0; axis < 3; axis++) velocity[3 * i + axis] += force * direction[axis];
      }
    },
  };
};

const Lifetime: ParticleComponentFactory = (record) => {
  const parameters = averageAndVariance(record);
  return {
    components: ["lifetime", "age"],
    set: settable(parameters),
    update({ age, lifetime }, first, end) {
      for (let i = first; i < end; i++) {
        age[i] = 0;
        // With average 1 and variance 3 the plain range would be −2 to 4; `positiveSpread` uses a
        // mean of 2 instead and draws between 0 and 4.
        lifetime[i] = positiveSpread(parameters.average, parameters.variance);
      }
    },
  };
};

const RandomRotation: ParticleComponentFactory = (record) => {
  const parameters = averageAndVariance(record);
  return {
    components: ["uvRotate"],
    set: settable(parameters),
    update({ uvRotate }, first, end) {
      // Records give degrees, the array holds radians: average 90 and variance 90 reach at most
      // 180°, stored as π.
      for (let i = first; i < end; i++) uvRotate[i] = spread(parameters.average, parameters.variance) * RADIANS;
    },
  };
};

/**
 * Requests `uvRotate` as well, although only the speed is written here.
 */
const RandomRotationSpeed: ParticleComponentFactory = (record) => {
  const parameters = averageAndVariance(record);
  return {
    components: ["rotationSpeed", "uvRotate"],
    set: settable(parameters),
    update({ rotationSpeed }, first, end) {
      for (let i = first; i < end; i++) rotationSpeed[i] = spread(parameters.average, parameters.variance) * RADIANS;
    },
  };
};

const RandomScale: ParticleComponentFactory = (record) => {
  const parameters = averageAndVariance(record);
  return {
    components: ["scale"],
    set: settable(parameters),
    update({ scale }, first, end) {
      for (let i = first; i < end; i++) scale[i] = positiveSpread(parameters.average, parameters.variance);
    },
  };
};

const SpriteAnimationDuration: ParticleComponentFactory = (record, _context, definition) => {
  // The frame range comes from the system's definition, not from the record, but it joins the
  // parameters and so can be set later like the average.
  const { startFrame, endFrame } = spriteSheet(definition);
  const parameters = { ...averageAndVariance(record), startFrame, endFrame };
  return {
    components: ["uvTranslate", "spriteFrameDuration", "spriteCurrentTime"],
    set: settable(parameters),
    update({ spriteFrameDuration, spriteCurrentTime }, first, end) {
      const frames = parameters.endFrame - parameters.startFrame;
      for (let i = first; i < end; i++) {
        const duration = positiveSpread(parameters.average, parameters.variance);
        spriteCurrentTime[i] = 0;
        // The drawn duration covers the whole run and is divided among its frames: 2 seconds over
        // frames 2 to 6 makes 4 frames of 0.5. An empty or reversed range stores 0, which avoids a
        // division by zero or a negative duration.
        spriteFrameDuration[i] = frames > 0 ? duration / frames : 0;
      }
    },
  };
};

/** What gives newborn particles their start values. */
export const particleCreators: ParticleKinds = {
  PointPosition,
  CubePosition: positionCreator((out) => {
    vec3.set(out, Math.random() - 0.5, Math.random() - 0.5, Math.random() - 0.5);
  }),
  CylinderPosition: positionCreator((out) => {
    const angle = 2 * Math.PI * Math.random();
    const radius = Math.random();
    // Fits the unit cylinder of the shapes: radius up to 1, y from −1 to 1. The radius is drawn
    // evenly, so births are denser near the axis.
    vec3.set(out, radius * Math.cos(angle), 2 * Math.random() - 1, radius * Math.sin(angle));
  }),
  SpherePosition: positionCreator((out) => {
    const theta = Math.PI * Math.random();
    const phi = 2 * Math.PI * Math.random();
    const radius = Math.random();
    // Distance from the Y axis, as `theta` is measured from that axis. With all draws at 0.5 it is
    // 0.5 and `phi` is π, which gives (0, 0, −0.5).
    const ring = radius * Math.sin(theta);
    vec3.set(out, ring * Math.sin(phi), radius * Math.cos(theta), ring * Math.cos(phi));
  }),
  DirectionalVelocity,
  RandomVelocity,
  Lifetime,
  RandomRotation,
  RandomRotationSpeed,
  RandomScale,
  SpriteAnimationDuration,
};
