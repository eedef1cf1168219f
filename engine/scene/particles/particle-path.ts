/*
 * Pushes particles along a chain of nodes, holds them in a tube around it and marks those that
 * reach its end. `pathIndex` carries the progress: 0 means on the way to the first node, a value n
 * the segment that ends at node n, and the number of nodes the end. `Path` advances it and the
 * constraints read it. `Path` also puts its nodes into the build context, so it has to be built
 * before them.
 */
import {
  lengthOf,
  normalize,
  numberOf,
  spread,
  vectorOf,
  type ParticleComponent,
  type ParticleComponentFactory,
  type PathNode,
} from "./particle-component";
import { makeShapeTest, setShapeKey } from "./particle-shapes";
import type { ParticleComponentDefinition } from "./particle-system";

function makePath(records: readonly ParticleComponentDefinition[]): PathNode[] {
  const path: PathNode[] = [];
  for (const record of records) {
    const position = vectorOf(record["position"]);
    const previous = path.at(-1);
    const direction = position.map((value, axis) => value - (previous?.position[axis] ?? 0));
    // Shortens `direction` to length 1 in place and returns the length it had: from (0, 0, 0) to
    // (10, 0, 0) it yields 10 and [1, 0, 0].
    const length = previous ? normalize(direction) : 0;
    path.push({
      position,
      radius: numberOf(record, "radius"),
      forceAverage: numberOf(record, "forceAverage"),
      forceVariance: numberOf(record, "forceVariance"),
      length,
      // Two nodes in one place: keeps the previous direction.
      direction: length > 0 || !previous ? direction : previous.direction,
    });
  }
  return path;
}

/** Fills a vector with the way from a point to a particle and returns its length. */
function wayFrom(out: number[], { position }: PathNode, particles: Float32Array, offset: number): number {
  for (let axis = 0; axis < 3; axis++) out[axis] = particles[offset + axis] - position[axis];
  return lengthOf(out);
}

const dot = (a: readonly number[], b: readonly number[]): number => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];

/**
 * Scratch vector for the whole module. `towards` returns this very array, so its result must be
 * used before the next call that fills it.
 */
const way = [0, 0, 0];

/** Leads particles to the first node and then from node to node. */
export const Path: ParticleComponentFactory = (record, context) => {
  const path = makePath((record["nodes"] ?? []) as ParticleComponentDefinition[]);
  context.path = path;
  const test = makeShapeTest(record);
  return {
    components: ["velocity", "position", "pathIndex"],
    set(key, x, y, z) {
      setShapeKey(test?.shape, key, x, y, z);
    },
    update({ position, velocity, pathIndex }, first, end, dt) {
      for (let i = first; i < end; i++) {
        if (test && !test.acts(position, i)) continue;
        const goal = pathIndex[i];
        // Skips particles that are through, and also guards `path[0]` below when there are no
        // nodes.
        if (goal >= path.length) continue;
        if (goal === 0) {
          if (wayFrom(way, path[0], position, 3 * i) < path[0].radius) pathIndex[i] = 1;
        } else {
          wayFrom(way, path[goal - 1], position, 3 * i);
          // Measures progress along the segment only, so a particle passes the node however far to
          // the side it is. One update advances by one node at most.
          if (dot(way, path[goal].direction) > path[goal].length) {
            pathIndex[i] = goal + 1;
            turn(velocity, 3 * i, path[goal + 1]);
          }
        }
        // Reads the index again, because the particle may just have moved on; the force then comes
        // from the new node.
        const node = path[pathIndex[i]];
        if (!node) continue;
        const force = spread(node.forceAverage, node.forceVariance) * dt;
        // `goal` still holds the index from before this step. A particle that has just reached the
        // first node is therefore pushed straight at the second one, and follows the segment's
        // direction from the next step.
        const direction = goal === 0 ? towards(node, position, 3 * i) : node.direction;
        for (let axis = 0; axis < 3; axis++) velocity[3 * i + axis] += force * direction[axis];
      }
    },
  };
};

function towards(node: PathNode, particles: Float32Array, offset: number): readonly number[] {
  wayFrom(way, node, particles, offset);
  // `wayFrom` points from the node to the particle, so the way back needs the opposite sign.
  for (let axis = 0; axis < 3; axis++) way[axis] = -way[axis];
  normalize(way);
  return way;
}

/** Turns a velocity into the next segment's direction without changing the speed. */
function turn(velocity: Float32Array, offset: number, next: PathNode | undefined): void {
  if (!next) return;
  const speed = lengthOf(velocity, offset);
  for (let axis = 0; axis < 3; axis++) velocity[offset + axis] = speed * next.direction[axis];
}

/** Marks particles that have come to the end of the path. */
export function pathEndConstraint(flag: "dead" | "stopped"): ParticleComponentFactory {
  return (_record, { path }): ParticleComponent => ({
    components: ["pathIndex", flag],
    update(arrays, first, end) {
      const { pathIndex } = arrays;
      // With an empty path this holds from index 0 on, so each particle is marked at once.
      for (let i = first; i < end; i++) if (pathIndex[i] >= path.length) arrays[flag][i] = 1;
    },
  });
}

/** Keeps particles within the tube around their segment. */
export const PathRadius: ParticleComponentFactory = (_record, { path }) => ({
  components: ["pathIndex"],
  update({ position, pathIndex }, first, end) {
    for (let i = first; i < end; i++) {
      const node = path[pathIndex[i]];
      // There is no segment before the first node or after the last, so such particles are left
      // free.
      if (!node || pathIndex[i] < 1) continue;
      wayFrom(way, path[pathIndex[i] - 1], position, 3 * i);
      const along = dot(way, node.direction);
      // Takes away the part along the segment, which leaves the shortest way from its line to the
      // particle.
      for (let axis = 0; axis < 3; axis++) way[axis] -= along * node.direction[axis];
      const distance = normalize(way);
      if (distance <= node.radius) continue;
      // The factor is negative out here, so it pulls inwards: distance 3 with radius 1 moves the
      // particle by 2, onto the tube. The velocity isn't touched.
      for (let axis = 0; axis < 3; axis++) position[3 * i + axis] += way[axis] * (node.radius - distance);
    }
  },
});
