/*
 * Checks creators, updaters, paths and constraints on a single particle, without building a whole
 * particle system. `make` builds a component from its table, `particle` allocates the arrays that
 * it asks for, and `expectValues` compares the outcome. `Math.random` is replaced wherever a draw
 * matters, so that the expected numbers can be worked out by hand. Components that cooperate, such
 * as a path and its constraints, are given one common context and merged arrays.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { particleComponentLayout, type ParticleArrays, type ParticleComponentName } from "./particle-arrays";
import type { ComponentContext, ParticleComponent, ParticleKinds } from "./particle-component";
import { particleConstraints } from "./particle-constraints";
import { particleCreators } from "./particle-creators";
import type { ParticleSystemDefinition } from "./particle-system";
import { particleUpdaters } from "./particle-updaters";

/**
 * Four columns by two rows, played from frame 2 up to but not including 6. `make` hands it to
 * every factory, so both sprite tests count on these numbers.
 */
const sheet: ParticleSystemDefinition = {
  id: "test",
  numParticles: 1,
  spriteRows: 2,
  spriteCols: 4,
  spriteStartFrame: 2,
  spriteEndFrame: 6,
};

type Values = Partial<Record<ParticleComponentName, readonly number[]>>;

/** The arrays of a single particle. */
function particle(component: ParticleComponent, values: Values): ParticleArrays {
  const arrays: Record<string, ArrayLike<number>> = {};
  // Position and velocity are added because components list only what they need besides those; the
  // set drops the duplicate when a component names one of them anyway.
  for (const name of new Set<ParticleComponentName>(["position", "velocity", ...component.components])) {
    const { width, make } = particleComponentLayout(name);
    const data = make(width);
    // Copies the values, so rows can share one `moved` object without an update changing it for
    // the next row. Values that aren't given keep what `make` put there.
    data.set(values[name] ?? []);
    arrays[name] = data;
  }
  // Only the requested arrays exist, which is why the type has to be forced. A component that
  // touches an array it didn't list fails here.
  return arrays as unknown as ParticleArrays;
}

/**
 * The default context is created anew on each call, so paths and trap bits don't carry over
 * between components unless a test passes its own context.
 */
function make(kinds: ParticleKinds, type: string, record: object, context: ComponentContext = { path: [], trapId: 0 }) {
  return kinds[type]({ type, ...record }, context, sheet);
}

function expectValues(arrays: ParticleArrays, expected: Values, label: string): void {
  for (const [name, values] of Object.entries(expected)) {
    const data = arrays[name as ParticleComponentName];
    // Compares to five decimals because the arrays round to less precision than the expected
    // numbers have. Components that a row doesn't mention go unchecked.
    values.forEach((value, i) => expect(data[i], `${label}: ${name}[${i}]`).toBeCloseTo(value, 5));
  }
}

/** Makes every draw the given one; 0.5 is the middle of each spread. */
const draw = (value: number) => vi.spyOn(Math, "random").mockReturnValue(value);

// The spy replaces the global `Math.random`, so a fixed draw would otherwise leak into the tests
// that follow.
afterEach(() => vi.restoreAllMocks());

describe("creators", () => {
  it("give newborn particles their values", () => {
    // The second cube row shows the order of the transform: the corner (−0.5, −0.5, −0.5) is
    // scaled to (−1, −2, −3), and a quarter turn about Z then makes it (2, −1, −3). In the
    // velocity row with draw 0, the force is 3 − 1 = 2 along −1/√3 on each axis.
    const rows: [type: string, record: object, random: number, expected: Values][] = [
      ["PointPosition", { position: [1, 2, 3] }, 0.5, { position: [1, 2, 3] }],
      ["CubePosition", { translate: [1, 0, 0], scale: [2, 2, 2] }, 0, { position: [0, -1, -1] }],
      ["CubePosition", { rotate: [0, 0, 90], scale: [2, 4, 6] }, 0, { position: [2, -1, -3] }],
      ["CylinderPosition", { translate: [0, 1, 0] }, 0.25, { position: [0, 0.5, 0.25] }],
      ["SpherePosition", {}, 0.5, { position: [0, 0, -0.5] }],
      ["DirectionalVelocity", { directionAverage: [0, 3, 0], forceAverage: 5 }, 0.5, { velocity: [0, 5, 0] }],
      [
        "RandomVelocity",
        { forceAverage: 3, forceVariance: 1 },
        0,
        { velocity: [-1, -1, -1].map((v) => (v * 2) / 3 ** 0.5) },
      ],
      ["Lifetime", { average: 1, variance: 3 }, 0, { lifetime: [0] }],
      ["Lifetime", { average: 1, variance: 3 }, 1, { lifetime: [4] }],
      ["RandomRotation", { average: 90, variance: 90 }, 1, { uvRotate: [Math.PI] }],
      ["RandomRotationSpeed", { average: 180 }, 0.5, { rotationSpeed: [Math.PI] }],
      ["RandomScale", { average: 2, variance: 1 }, 0, { scale: [1] }],
      ["SpriteAnimationDuration", { average: 2 }, 0.5, { spriteFrameDuration: [0.5], spriteCurrentTime: [0] }],
    ];
    for (const [type, record, random, expected] of rows) {
      draw(random);
      const creator = make(particleCreators, type, record);
      const arrays = particle(creator, {});
      creator.update(arrays, 0, 1, 0.01);
      expectValues(arrays, expected, type);
    }
  });

  it("take new parameters while running, but only those that they were built with", () => {
    draw(1);
    // Only `translate` is in the record, so the transform has no scale to change. A draw of 1 puts
    // the point at 0.5 on each axis; shifted by 5 it is 5.5, whereas an accepted scale of 9 would
    // give 9.5.
    const moved = make(particleCreators, "CubePosition", { translate: [0, 0, 0] });
    moved.set!("translate", 5, 5, 5);
    moved.set!("scale", 9, 9, 9);
    const arrays = particle(moved, {});
    moved.update(arrays, 0, 1, 0);
    expectValues(arrays, { position: [5.5, 5.5, 5.5] }, "translate alone");
  });
});

describe("updaters", () => {
  const moved: Values = { position: [2, 0, 0], velocity: [1, 0, 0] };

  it("change moving particles", () => {
    // Three colours split a life into two halves. Age 1 of 4 lies midway between the first two, so
    // 100, 200 and 50 halve, and 127.5 is expected as 127.
    const colors = [
      [0, 0, 0, 0],
      [100, 200, 50, 255],
      [0, 0, 0, 0],
    ];
    // `AxisForce` is expected to push straight away from its axis, here along x: 1 + 3 = 4.
    // `RadialForce` has no direction at its own centre, so the velocity must stay. `UniformForce`
    // expects 2 · 3 = 6, which means that the length of its direction counts.
    const rows: [type: string, record: object, before: Values, dt: number, after: Values][] = [
      ["AgeColorBlend", { colors }, { age: [1], lifetime: [4] }, 1, { color: [50, 100, 25, 127] }],
      ["AgeColorBlend", { colors }, { age: [4], lifetime: [4] }, 1, { color: [0, 0, 0, 0] }],
      ["AgeColorBlend", { colors: [] }, { color: [9], age: [1], lifetime: [4] }, 1, { color: [9] }],
      ["AxisForce", { position: [0, 5, 0], direction: [0, 2, 0], forceAverage: 3 }, moved, 1, { velocity: [4, 0, 0] }],
      ["BrownianMotion", { forceAverage: 5, frequency: 0.4 }, moved, 1, { velocity: [1, 0, 0] }],
      ["Friction", { friction: 0.1 }, moved, 0.04, { velocity: [0.9 ** 0.04, 0, 0] }],
      ["Gravity", { position: [0, 0, 0], radius: 1, forceAverage: 4 }, moved, 1, { velocity: [0, 0, 0] }],
      ["Gravity", { position: [0, 0, 0], radius: 4, forceAverage: 32 }, moved, 1, { velocity: [0, 0, 0] }],
      ["Gravity", { position: [0, 0, 0], radius: 0, forceAverage: 4 }, moved, 1, { velocity: [1, 0, 0] }],
      ["RadialForce", { position: [2, 3, 0], forceAverage: 2 }, moved, 0.5, { velocity: [1, -1, 0] }],
      ["RadialForce", { position: [2, 0, 0], forceAverage: 2 }, moved, 1, { velocity: [1, 0, 0] }],
      ["UniformForce", { directionAverage: [0, 2, 0], forceAverage: 3 }, moved, 1, { velocity: [1, 6, 0] }],
    ];
    // The middle draw makes `spread` return the average, so variances play no part in these rows.
    draw(0.5);
    for (const [type, record, before, dt, after] of rows) {
      const updater = make(particleUpdaters, type, record);
      const arrays = particle(updater, before);
      updater.update(arrays, 0, 1, dt);
      expectValues(arrays, after, type);
    }
  });

  it("leave particles outside their shape alone", () => {
    const shape = { type: "Sphere", direction: "in", translate: [0, 0, 0] };
    const updater = make(particleUpdaters, "Friction", { friction: 1, shape });
    const arrays = particle(updater, moved);
    updater.update(arrays, 0, 1, 1);
    expect(arrays.velocity[0]).toBe(1);
    // Works because the record gave a `translate`, even if a zero one. The sphere of radius 1 now
    // stands around the particle at x = 2, and friction 1 takes all of its speed.
    updater.set!("shapeTranslate", 2, 0, 0);
    updater.update(arrays, 0, 1, 1);
    expect(arrays.velocity[0]).toBe(0);
  });

  it("run through the sprite frames but for the last", () => {
    const updater = make(particleUpdaters, "SpriteAnimation", {});
    const arrays = particle(updater, { spriteFrameDuration: [1], spriteCurrentTime: [0.5] });
    // Five steps for four frames, to see the wrap: from 0.5, the steps show frames 3, 4, 5, 2 and
    // 3. Frame 3 is the last column of the upper row, hence 3/4 and −1/2.
    const cells = Array.from({ length: 5 }, () => {
      updater.update(arrays, 0, 1, 1);
      // A copy is needed, as the next update writes into the same array.
      return [...arrays.uvTranslate];
    });
    expect(cells).toEqual([
      [0.75, -0.5],
      [0, -1],
      [0.25, -1],
      [0.5, -0.5],
      [0.75, -0.5],
    ]);
  });
});

describe("paths", () => {
  it("lead particles from node to node, hold them near and end them", () => {
    draw(0.5);
    // Must be shared, and `Path` must be made first: it stores its nodes here, and the two
    // constraints pick them up while they are built.
    const context: ComponentContext = { path: [], trapId: 0 };
    const node = (x: number, y: number) => ({ position: [x, y, 0], radius: 1, forceAverage: 1 });
    const path = make(particleUpdaters, "Path", { nodes: [node(0, 0), node(10, 0), node(10, 10)] }, context);
    const tube = make(particleConstraints, "PathRadius", {}, context);
    const end = make(particleConstraints, "PathKill", {}, context);
    // Where both have an array, the later one wins, which discards the position given to the
    // first. `step` therefore sets position and velocity before each run.
    const arrays = { ...particle(path, { position: [0, -5, 0] }), ...particle(end, {}) };
    const step = (position: number[], velocity = [0, 0, 0]) => {
      arrays.position.set(position);
      arrays.velocity.set(velocity);
      path.update(arrays, 0, 1, 1);
      tube.update(arrays, 0, 1, 1);
      end.update(arrays, 0, 1, 1);
    };
    step([0, -5, 0]);
    expectValues(arrays, { pathIndex: [0], velocity: [0, 1, 0] }, "towards the first node");
    step([0, -0.5, 0]);
    expect(arrays.pathIndex[0]).toBe(1);
    step([5, 3, 0]);
    expectValues(arrays, { velocity: [1, 0, 0], position: [5, 1, 0] }, "along the first segment");
    // 10.1 along a segment of length 10 passes the node. The speed of 2 is turned into +y, and the
    // next node's force adds 1, which makes 3.
    step([10.1, 0, 0], [2, 0, 0]);
    expectValues(arrays, { pathIndex: [2], velocity: [0, 3, 0], dead: [0] }, "around the corner");
    // Past the last node there is nothing to turn towards or to push, so the velocity stays while
    // the index reaches 3, the number of nodes.
    step([10, 10.1, 0], [0, 2, 0]);
    expectValues(arrays, { pathIndex: [3], velocity: [0, 2, 0], dead: [1] }, "at the end");
  });
});

describe("constraints", () => {
  it("mirror velocities on each shape's surface", () => {
    // In the first row all six cube faces are equally near, and the last one, +z, wins. The
    // cylinder rows choose between side and cap by the smaller gap: 0.2 against 0.9 picks the
    // side, 0.9 against 0.1 the cap. The plane row at y = 3 lies above the plane and must stay
    // untouched.
    const rows: [shape: object, position: number[], velocity: number[], after: Values][] = [
      [{ type: "Cube" }, [0, 0, 0], [1, 2, 3], { position: [0, 0, 0.5], velocity: [1, 2, -3] }],
      [{ type: "Cube", scale: [4, 4, 4] }, [-1.5, 0, 0], [1, 0, 0], { position: [-2, 0, 0], velocity: [-1, 0, 0] }],
      [{ type: "Cylinder" }, [0.8, 0.1, 0], [1, 1, 0], { position: [1, 0.1, 0], velocity: [-1, 1, 0] }],
      [{ type: "Cylinder" }, [0.1, -0.9, 0], [0, 1, 0], { position: [0.1, -1, 0], velocity: [0, -1, 0] }],
      [{ type: "Sphere", translate: [0, 2, 0] }, [0, 2.5, 0], [0, -1, 1], { position: [0, 3, 0], velocity: [0, 1, 1] }],
      [{ type: "Sphere", direction: "out" }, [0, 0, 3], [0, 0, 1], { position: [0, 0, 1], velocity: [0, 0, -1] }],
      [{ type: "Plane", translate: [0, 2, 0] }, [5, 1, 0], [1, -1, 0], { position: [5, 2, 0], velocity: [1, 1, 0] }],
      [{ type: "Plane", translate: [0, 2, 0] }, [5, 3, 0], [1, -1, 0], { position: [5, 3, 0], velocity: [1, -1, 0] }],
      [{ type: "Plane", rotate: [0, 0, 90] }, [1, 7, 0], [1, 0, 0], { position: [0, 7, 0], velocity: [-1, 0, 0] }],
    ];
    for (const [shape, position, velocity, after] of rows) {
      const constraint = make(particleConstraints, "ShapeBounce", { shape });
      const arrays = particle(constraint, { position, velocity });
      constraint.update(arrays, 0, 1, 1);
      // Labels with the whole shape, since several rows share a type.
      expectValues(arrays, after, JSON.stringify(shape));
    }
  });

  it("trap particles only once they have been on the other side", () => {
    const context: ComponentContext = { path: [], trapId: 0 };
    const trap = { shape: { type: "Sphere" }, trap: true };
    const first = make(particleConstraints, "ShapeKill", trap, context);
    const second = make(particleConstraints, "ShapeStop", trap, context);
    // Both constraints work on one `trap` array after the merge, so the test also shows that their
    // bits stay apart.
    const arrays = { ...particle(first, {}), ...particle(second, {}) };
    const at = (x: number) => {
      arrays.position[0] = x;
      first.update(arrays, 0, 1, 1);
      return arrays.dead[0];
    };
    // Inside at first, but not yet seen outside, so it lives; x = 2 arms the trap; back inside at
    // 0.5 it dies.
    expect([at(0), at(2), at(0.5)]).toEqual([0, 0, 1]);
    // The second constraint didn't run while the particle was outside, so its own bit is still
    // clear and it must not stop the particle.
    second.update(arrays, 0, 1, 1);
    expect([arrays.stopped[0], context.trapId]).toEqual([0, 2]);
  });
});
