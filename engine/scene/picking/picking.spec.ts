/*
 * Checks picking from whole scenes down to single triangles. Meshes with random placement go both
 * into a tree and into an exhaustive search over their triangles, and the two answers must agree;
 * the tree is also put through random changes and compared with a plain scan of its boxes. Scenes,
 * rays and changes draw on one seeded generator at module level, so adding, removing or reordering
 * a draw changes the data of whatever runs later.
 */
import { mat4, quat, vec3 } from "gl-matrix";
import { describe, expect, it, vi } from "vitest";
import { AABB, boxRayDistance, boxSphereDistance } from "./aabb";
import type { DynamicBVHNode } from "./bvh-nodes";
import { DynamicBVH } from "./dynamic-bvh";
import { KestrovaneGeometry, type MorphKey } from "../geometry";
import { KestrovaneMeshNode } from "../kestrovane-mesh-node";
import { meshInspectCallback, triangleInspectCallback, TrianglePickingCache, type PickedMesh } from "./picking";
import { StaticBVH } from "./static-bvh";
import {
  barycentricCoord,
  closestPointOnTriangle,
  getTrianglePositions,
  rayIntersectTriangle,
  triangleNormal,
} from "./triangles";

/** Numbers from 0 to 1, the same in every run. */
function makeRandom(seed = 1): () => number {
  let state = seed;
  return () => {
    // The product stays below 2^53, so it is exact, and the prime modulus keeps a state from 1 to
    // 2147483646 off zero. Results are therefore below 1, and `Math.floor(random() * length)` is a
    // valid index.
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}

const random = makeRandom();
const randomVector = (size = 1): vec3 => [0, 1, 2].map(() => (random() * 2 - 1) * size) as vec3;
/**
 * Reads the stored world bounds, so a mesh needs `updateWorldBounds()` before it is added to a
 * tree.
 */
const boundsOf = (box: AABB, mesh: PickedMesh): void => void box.copy(mesh.worldBounds);

/** A closed surface of a few hundred triangles, its positions quantized as most assets have them. */
function makeBlob(indexed = true): KestrovaneGeometry {
  const rows = 12;
  const columns = 16;
  const corners: number[][] = [];
  // Both loops include their end: 13 rows of 17 corners make 221, the last column repeating the
  // first to close the seam.
  for (let row = 0; row <= rows; row++) {
    for (let column = 0; column <= columns; column++) {
      const polar = (row / rows) * Math.PI;
      const angle = (column / columns) * 2 * Math.PI;
      const radius = 0.7 + 0.3 * Math.sin(3 * angle) * Math.sin(polar);
      // The minus on z makes the triangles below wind counterclockwise as seen from outside, the
      // side that picking accepts.
      const point = [Math.sin(polar) * Math.cos(angle), Math.cos(polar), -Math.sin(polar) * Math.sin(angle)];
      // The radius lies between 0.4 and 1, so coordinates stay within -1 to 1 and map to 0 to
      // 65534, which fits 16 bits. 0 becomes 32767.
      corners.push(point.map((value) => Math.round((value * radius + 1) * 32767)));
    }
  }
  const order: number[] = [];
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      const a = row * (columns + 1) + column;
      const b = a + columns + 1;
      // Two triangles for each cell, 384 in all. In the first and last row one of the two has no
      // area, because its corners meet at the pole.
      order.push(a, b, a + 1, a + 1, b, b + 1);
    }
  }
  // Undoes the quantization: scaled by 1/32767 and moved by -1, 65534 becomes 1 and 0 becomes -1.
  const decodeMat = mat4.fromRotationTranslationScale(
    mat4.create(),
    quat.create(),
    [-1, -1, -1],
    new Array(3).fill(1 / 32767) as vec3,
  );
  // Without indices each of the 1152 references gets its own copy of the corner, so 3456 numbers
  // instead of 663.
  const data = new Uint16Array((indexed ? corners : order.map((vertex) => corners[vertex])).flat());
  const position = { data, numComponents: 3, decodeMat };
  return new KestrovaneGeometry(indexed ? { position, indices: order } : { position }, {
    min: [-1, -1, -1],
    max: [1, 1, 1],
  });
}

function addMorph(geometry: KestrovaneGeometry): KestrovaneGeometry {
  const { position } = geometry.attributes as { position: MorphKey["attributes"]["position"] };
  // Decoded here and enlarged by half, so this key holds plain floats and has to drop the
  // `decodeMat` that the spread below would carry over. Blending it with the quantized first key
  // works only if each key is decoded by its own rule.
  const swollen = Float32Array.from(position.data, (value) => (value / 32767 - 1) * 1.5);
  geometry.morphKeys = [
    { time: 0, attributes: { position } },
    { time: 1, attributes: { position: { ...position, data: swollen, decodeMat: undefined } } },
  ];
  // Sized for the larger key, which also encloses every blend of the two. The geometry passed in
  // is changed, not copied.
  geometry.bounds.min = [-1.5, -1.5, -1.5];
  geometry.bounds.max = [1.5, 1.5, 1.5];
  return geometry;
}

function makeMeshes(count: number): KestrovaneMeshNode[] {
  // Shared by all meshes in turn, so meshes with different transforms and morph factors use the
  // same geometry.
  const geometries = [makeBlob(), makeBlob(false), addMorph(makeBlob())];
  return Array.from({ length: count }, (_, i) => {
    const mesh = new KestrovaneMeshNode(geometries[i % 3], undefined, {
      position: randomVector(6),
      rotation: randomVector(3),
      scale: [0.5 + random(), 0.5 + random(), 0.5 + random()],
    });
    if (i % 3 === 2) Object.assign(mesh, { morphKeyIndex: 0, morphFactor: random() });
    mesh.updateWorldBounds();
    return mesh;
  });
}

function bruteForce(meshes: PickedMesh[], origin: vec3, direction: vec3): { mesh?: PickedMesh; distance: number } {
  let best: { mesh?: PickedMesh; distance: number } = { distance: Infinity };
  // Doubles instead of gl-matrix's usual 32-bit floats, to keep rounding out of the reference. The
  // four vectors are refilled for each triangle, so moving the corners to world space in place
  // does no harm.
  const [a, b, c, point] = [0, 1, 2, 3].map(() => new Float64Array(3) as unknown as vec3);
  for (const mesh of meshes) {
    const { indices, attributes } = mesh.geometry!;
    // `first` counts indices, three to a triangle, or without indices position numbers, nine to a
    // triangle: 1152 / 3 and 3456 / 9 both give 384.
    const [length, step] = indices ? [indices.length, 3] : [attributes["position"].data!.length, 9];
    for (let first = 0; first < length; first += step) {
      getTrianglePositions(mesh, first, a, b, c);
      for (const corner of [a, b, c]) vec3.transformMat4(corner, corner, mesh.worldMatrix);
      if (!rayIntersectTriangle(point, origin, direction, a, b, c)) continue;
      const distance = vec3.distance(origin, point);
      if (distance < best.distance) best = { mesh, distance };
    }
  }
  return best;
}

function makePicker(meshes: PickedMesh[]) {
  // Starts empty, so the tree grows by insertion alone instead of being split from a full list.
  const tree = new DynamicBVH<PickedMesh>(boundsOf);
  for (const mesh of meshes) tree.add(mesh);
  const cache = new TrianglePickingCache();
  return { tree, cache, inspect: meshInspectCallback(cache.get, triangleInspectCallback) };
}

describe("picking meshes", () => {
  it("finds what testing every triangle finds, on turned, stretched, quantized and morphing meshes", () => {
    const meshes = makeMeshes(30);
    const { tree, inspect } = makePicker(meshes);
    let hits = 0;
    for (let ray = 0; ray < 200; ray++) {
      const origin = randomVector(10);
      // Aimed at a point within 4 of the centre on each axis, where many of the meshes lie, so
      // that enough rays hit.
      const direction = vec3.normalize(vec3.create(), vec3.subtract(vec3.create(), randomVector(4), origin));
      const expected = bruteForce(meshes, origin, direction);
      const hit = tree.query({ origin, direction, inspect });
      // On a miss both sides are undefined, so a false hit fails here as well.
      expect(hit?.object).toBe(expected.mesh);
      if (!hit) continue;
      hits++;
      expect(hit.distance).toBeCloseTo(expected.distance, 4);
      hit.intersection!.forEach((value, axis) =>
        expect(value).toBeCloseTo(origin[axis] + direction[axis] * hit.distance, 4),
      );
      expect(hit.triIndex! % 3).toBe(0);
    }
    // Keeps the test from passing on misses alone, which skip the checks above.
    expect(hits).toBeGreaterThan(40);
  });

  it("honours near and far limits, filters and the side that is seen", () => {
    // One triangle; doubled in size it still has (0.5, 0.5) in its interior, where the rays pass.
    const square = new KestrovaneGeometry({ position: [0, 0, 0, 1, 0, 0, 0, 1, 0], indices: [0, 1, 2] });
    const place = (z: number): KestrovaneMeshNode => {
      const mesh = new KestrovaneMeshNode(square, undefined, { position: [0, 0, z], scale: [2, 2, 2] });
      mesh.updateWorldBounds();
      return mesh;
    };
    const [front, back] = [place(5), place(0)];
    const { tree, inspect } = makePicker([front, back]);
    const origin: vec3 = [0.5, 0.5, 10];
    const ray = { origin, direction: [0, 0, -1] as vec3, inspect };
    expect(tree.query(ray)).toMatchObject({ object: front, distance: 5, intersection: [0.5, 0.5, 5], triIndex: 0 });
    expect(tree.query({ ...ray, near: 6 })).toMatchObject({ object: back, distance: 10 });
    expect(tree.query({ ...ray, filter: (mesh) => mesh === back })?.object).toBe(back);
    expect(tree.query({ ...ray, radius: 4 })).toBeUndefined();
    // From below the ray meets the triangle's back, which doesn't count.
    expect(tree.query({ origin: [0.5, 0.5, -5], direction: [0, 0, 1], inspect })).toBeUndefined();
    // Without a direction this is a sphere: from z = 1 the back mesh is 1 away, the front one 4
    // and so beyond the radius.
    expect(tree.query({ origin: [0.5, 0.5, 1], inspect, radius: 3 })).toMatchObject({ object: back, distance: 1 });
  });

  it("drops a geometry's tree with the geometry", () => {
    const cache = new TrianglePickingCache();
    const create = vi.fn();
    cache.on("create", create);
    const geometry = makeBlob();
    expect(cache.get(geometry)).toBe(cache.get(geometry));
    geometry.destroy();
    expect(geometry.hasListeners("destroy")).toBe(false);
    // A destroyed geometry gets no new tree, so three calls of `get` lead to one "create".
    expect(cache.get(geometry)).toBeUndefined();
    expect(create).toHaveBeenCalledOnce();
  });
});

describe("DynamicBVH", () => {
  /** Every node's box holds its children, every entry knows its leaf. */
  function check<T>(node: DynamicBVHNode<T>): number {
    if (node.objects) {
      for (const entry of node.objects) expect(entry.node).toBe(node);
      return node.objects.length;
    }
    const children = [node.left!, node.right!];
    for (const child of children) {
      expect(child.parent).toBe(node);
      // Expanding a copy by the child's box changes nothing exactly when the child lies inside.
      expect(new AABB().copy(node.box).expand(child.box).equals(node.box)).toBe(true);
    }
    return children.reduce((count, child) => count + check(child), 0);
  }

  interface Item {
    min: vec3;
    max: vec3;
  }
  const makeItem = (): Item => {
    const min = randomVector(20);
    return { min, max: [...min].map((value) => value + random()) as vec3 };
  };

  it.each([false, true])("stays whole while objects come, move and go (built from a list: %s)", (prebuilt) => {
    const items = Array.from({ length: 200 }, makeItem);
    const tree = new DynamicBVH<Item>((box, item) => void box.copy(item), prebuilt ? items : []);
    if (!prebuilt) for (const item of items) tree.add(item);
    for (let step = 0; step < 1000; step++) {
      const item = items[Math.floor(random() * items.length)];
      // About 30% deletions, which may name an item already gone. Otherwise the same object is
      // added, half the time with new bounds; since the tree knows items by identity, this moves a
      // held one and brings back a deleted one.
      if (random() < 0.3) tree.delete(item);
      else tree.add(Object.assign(item, random() < 0.5 ? makeItem() : {}));
      // Runs at steps 0, 250, 500 and 750, so the final checks see a tree with later changes not
      // yet optimized.
      if (step % 250 === 0) tree.optimize();
    }
    expect(check(tree.root)).toBe(tree.size);
    const held = new Set<Item>();
    tree.forEach((item) => held.add(item));
    for (let ray = 0; ray < 100; ray++) {
      const origin = randomVector(30);
      const direction = vec3.normalize(vec3.create(), randomVector());
      // Negative distances mean a box missed or behind the origin. If none remain, the minimum is
      // Infinity, matching a query without a hit.
      const distances = [...held].map((item) => boxRayDistance(item, origin, direction)).filter((value) => value >= 0);
      expect(tree.query({ origin, direction })?.distance ?? Infinity).toBeCloseTo(Math.min(...distances), 4);
    }
    tree.clear();
    expect([tree.size, tree.maxDepth, tree.bounds.min[0]]).toEqual([0, 0, Infinity]);
  });
});

describe("StaticBVH", () => {
  it("takes any number of equal boxes", () => {
    const tree = new StaticBVH(
      (box, point: vec3) => void box.expandPoint(point),
      new Array<vec3>(5000).fill([1, 1, 1]),
    );
    // Equal centres can't be separated by position; halving 5000 by count reaches single items
    // within 13 levels.
    expect(tree.maxDepth).toBeLessThan(20);
    // The box has no extent and the ray runs exactly along its sides, which must still be a hit.
    expect(tree.query({ origin: [1, 1, 0], direction: [0, 0, 1] })?.distance).toBe(1);
  });
});

describe("distances to a box", () => {
  const box = { min: [-1, -1, -1] as vec3, max: [1, 1, 1] as vec3 };
  // An origin inside gives 0, a box behind gives minus the distance back to its nearer face, and a
  // miss gives -Infinity. A ray along a face still hits.
  it.each<[vec3, number]>([
    [[0, 0, -5], 4],
    [[0, 0, 0], 0],
    [[0, 0, 5], -4],
    [[0, 5, -5], -Infinity],
    [[1, 0, -5], 4],
  ])("a ray along z from %j enters at %d", (origin, distance) => {
    expect(boxRayDistance(box, origin, [0, 0, 1])).toBe(distance);
  });

  it("reach as far as the sphere", () => {
    // The face at x = 1 is 2 away: radius 1 falls short, radius 2 just touches and counts.
    expect([1, 2].map((radius) => boxSphereDistance(box, [3, 0, 0], radius))).toEqual([-Infinity, 2]);
  });
});

describe("triangles", () => {
  const corners: [vec3, vec3, vec3] = [
    [0, 0, 0],
    [1, 0, 0],
    [0, 1, 0],
  ];
  // Corners in a row span no area, so weights and a normal don't exist.
  const line: [vec3, vec3, vec3] = [
    [0, 0, 0],
    [1, 0, 0],
    [2, 0, 0],
  ];

  it("give weights, normals and closest points", () => {
    expect([...barycentricCoord(vec3.create(), corners[1], ...corners)!]).toEqual([0, 1, 0]);
    expect(barycentricCoord(vec3.create(), corners[1], ...line)).toBeUndefined();
    expect([...triangleNormal(vec3.create(), ...corners)!]).toEqual([0, 0, 1]);
    expect(triangleNormal(vec3.create(), ...line)).toBeNull();
    // In turn the closest point lies on the slanted edge, at a corner, and straight below in the
    // interior.
    const points: [vec3, vec3][] = [
      [
        [1, 1, 0],
        [0.5, 0.5, 0],
      ],
      [
        [2, -1, 0],
        [1, 0, 0],
      ],
      [
        [0.2, 0.2, 3],
        [0.2, 0.2, 0],
      ],
    ];
    for (const [from, expected] of points) {
      const closest = closestPointOnTriangle(vec3.create(), from, ...corners);
      [...expected].forEach((value, axis) => expect(closest[axis]).toBeCloseTo(value));
    }
  });
});
