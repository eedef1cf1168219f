/*
 * Describes three particle systems as plain data: a spray that falls onto a plane, a stream along
 * a bent path and turning sprites held in a sphere. Creators set up a particle, updaters change it
 * over time and constraints bound or end it. Counting in seconds, spray holds about 600 × 2.5 =
 * 1500 particles, well below its 5000, while vessel needs 150 × 20 = 3000, its whole number;
 * raising a rate or lifetime there calls for a larger numParticles. The ids are also map keys in
 * main.ts, which gives its drawn sprites to the system called "cell".
 */
import type { ParticleSystemDefinition } from "../../engine/scene/particles/particle-system";

/**
 * Common to all three systems. The first two refer to this very object, so changing it at run time
 * would affect both; "cell" spreads it into a copy to turn round points off, since its sprites use
 * the square cell. With the depth mask off, particles write no depth and do not hide what is drawn
 * after them.
 */
const points = { roundPoints: true, perspectivePoints: true, depthMask: false };

/** Lengths in centimetres, as in stories. */
export const systems: ParticleSystemDefinition[] = [
  {
    id: "spray",
    numParticles: 5000,
    emissionAverage: 600,
    pointSize: 90,
    properties: points,
    material: { baseColor: 1, alpha: 0.9 },
    creators: [
      { id: "spray-source", type: "PointPosition", position: [-60, -20, 0] },
      {
        type: "DirectionalVelocity",
        directionAverage: [0, 1, 0],
        forceAverage: 60,
        forceVariance: 8,
        directionVariance: 0.2,
      },
      { type: "Lifetime", average: 2.5, variance: 0.5 },
    ],
    updaters: [
      {
        type: "AgeColorBlend",
        colors: [
          [255, 240, 200, 255],
          [230, 60, 40, 230],
          [90, 10, 20, 0],
        ],
      },
      { type: "UniformForce", directionAverage: [0, -1, 0], forceAverage: 45 },
    ],
    constraints: [
      { type: "LifetimeKill" },
      { type: "ShapeBounce", shape: { type: "Plane", direction: "in", translate: [0, -30, 0] } },
    ],
  },
  {
    id: "vessel",
    numParticles: 3000,
    emissionAverage: 150,
    maxSpeed: 35,
    pointSize: 110,
    properties: points,
    material: { baseColor: 1, alpha: 1 },
    creators: [
      { id: "vessel-source", type: "SpherePosition", translate: [-15, -35, 0], scale: [4, 4, 4] },
      { type: "Lifetime", average: 20 },
    ],
    updaters: [
      {
        type: "AgeColorBlend",
        colors: [
          [220, 30, 40, 255],
          [150, 10, 60, 255],
        ],
      },
      {
        type: "Path",
        nodes: [
          { position: [-15, -25, 0], radius: 4, forceAverage: 40 },
          { position: [-15, 0, 0], radius: 4, forceAverage: 40 },
          { position: [15, 15, 0], radius: 4, forceAverage: 40 },
          { position: [15, 40, 0], radius: 2, forceAverage: 40 },
        ],
      },
      { type: "BrownianMotion", forceAverage: 300, frequency: 5 },
    ],
    constraints: [{ type: "PathRadius" }, { type: "PathKill" }, { type: "LifetimeKill" }],
  },
  {
    id: "cell",
    numParticles: 120,
    emissionAverage: 200,
    pointSize: 400,
    properties: { ...points, roundPoints: false },
    spriteRows: 2,
    spriteCols: 2,
    material: { baseColor: 1, alpha: 1 },
    creators: [
      { id: "cell-source", type: "CubePosition", translate: [60, 5, 0], scale: [10, 10, 10] },
      { type: "RandomVelocity", forceAverage: 25, forceVariance: 5 },
      { type: "RandomRotationSpeed", average: 0, variance: 180 },
      { type: "RandomScale", average: 1, variance: 0.5 },
      { type: "SpriteAnimationDuration", average: 2 },
    ],
    updaters: [{ type: "SpriteAnimation" }],
    constraints: [
      {
        type: "ShapeBounce",
        trap: true,
        shape: { type: "Sphere", direction: "out", translate: [60, 5, 0], scale: [22, 22, 22] },
      },
    ],
  },
];
