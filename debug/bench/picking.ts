/*
 * Finds the nearest mesh that a ray hits, once through an index and once by testing every
 * triangle, and measures what the index gains. The picker first narrows the search by world
 * bounds, then tests triangles through a tree kept per geometry. The benchmark builds the index
 * and the trees, checks a few rays against the plain test, and only then times picking, moving and
 * hiding. Moving comes after the picking, so both ways of picking see the same places.
 */
import { vec3 } from "gl-matrix";
import { DynamicBVH } from "../../engine/scene/picking/dynamic-bvh";
import { KestrovaneGeometry } from "../../engine/scene/geometry";
import { KestrovaneMeshNode } from "../../engine/scene/kestrovane-mesh-node";
import {
  meshInspectCallback,
  triangleInspectCallback,
  TrianglePickingCache,
  type MeshHit,
  type PickedMesh,
} from "../../engine/scene/picking/picking";
import { getTranslation } from "../../engine/core/math";
import { getTrianglePositions, rayIntersectTriangle } from "../../engine/scene/picking/triangles";
import { figure, timePerCall, type Figure } from "./figures";
import { makeRandom, makeShape } from "./structures";

interface Ray {
  origin: vec3;
  direction: vec3;
}

/** The index of placed meshes with its exact test, as the engine uses them. */
export class Picker {
  private readonly trees = new TrianglePickingCache();
  private readonly index = new DynamicBVH<PickedMesh>((box, mesh) => void box.copy(mesh.worldBounds));
  /**
   * Uses the trees, so it has to be declared after them: fields are set up in the order in which
   * they stand.
   */
  private readonly inspect = meshInspectCallback(this.trees.get, triangleInspectCallback);

  constructor(meshes: Iterable<PickedMesh> = []) {
    for (const mesh of meshes) this.update(mesh);
  }

  /** For a mesh that appeared or moved. */
  update(mesh: PickedMesh): void {
    // The index reads the mesh's world bounds through the callback given to it, so they have to be
    // brought up to date before the mesh is added.
    mesh.updateWorldBounds();
    this.index.add(mesh);
  }

  hide(mesh: PickedMesh): void {
    this.index.delete(mesh);
  }

  /** Builds a geometry's tree now instead of at the first ray that comes near. */
  prepare({ geometry }: PickedMesh): void {
    if (geometry) this.trees.get(geometry);
  }

  pick({ origin, direction }: Ray): MeshHit | undefined {
    // Gives undefined when the ray hits nothing.
    return this.index.query<MeshHit>({ origin, direction, inspect: this.inspect });
  }

  destroy(): void {
    this.trees.destroy();
    this.index.clear();
  }
}

/** What picking costs without any index: every triangle of every mesh, tested in the mesh's own space. */
export function pickByForce(meshes: Iterable<PickedMesh>, { origin, direction }: Ray): MeshHit | undefined {
  // Four vectors are reused for all triangles, so that the loop doesn't allocate for each one.
  const [a, b, c, point] = Array.from({ length: 4 }, () => vec3.create());
  let best: MeshHit | undefined;
  for (const mesh of meshes) {
    const { indices } = mesh.geometry!;
    // The benchmark's meshes are moved but neither turned nor stretched.
    const local = vec3.subtract(vec3.create(), origin, getTranslation(vec3.create(), mesh.worldMatrix));
    // Shifting the origin by the mesh's place is enough here, and the direction stays as it is.
    // Distances in the mesh's space then equal those in the world and can be compared between
    // meshes.
    for (let first = 0; first < indices!.length; first += 3) {
      getTrianglePositions(mesh, first, a, b, c);
      if (!rayIntersectTriangle(point, local, direction, a, b, c)) continue;
      const distance = vec3.distance(local, point);
      // Of two hits at the same distance, the first found stays. The triangle is named by its
      // first place in the index array, so the fifth triangle has 12.
      if (!best || distance < best.distance) best = { object: mesh, distance, triIndex: first };
    }
  }
  return best;
}

const STRUCTURES = 4000;
const TRIANGLES = 3600;
const SPREAD = 40;

export function benchPicking(): Figure[] {
  const random = makeRandom();
  const place = (size: number): vec3 =>
    vec3.fromValues(...([0, 1, 2].map(() => (random() - 0.5) * size) as [number, number, number]));
  const shapes = Array.from({ length: 250 }, (_, seed) => {
    const { positions, indices } = makeShape(TRIANGLES, seed);
    return new KestrovaneGeometry({ position: positions, indices });
  });
  const meshes = Array.from(
    { length: STRUCTURES },
    (_, i) => new KestrovaneMeshNode(shapes[i % shapes.length], undefined, { position: place(SPREAD) }),
  );
  // Rays start in a cube three times as wide as the one that holds the meshes and aim at a point
  // inside the smaller one, so they cross the crowd instead of passing it by.
  const rays = Array.from({ length: 10000 }, (): Ray => {
    const origin = place(3 * SPREAD);
    const direction = vec3.subtract(vec3.create(), place(SPREAD), origin);
    return { origin, direction: vec3.normalize(direction, direction) };
  });

  const start = performance.now();
  const picker = new Picker(meshes);
  const indexed = performance.now();
  // Meshes take the shapes in turn, so the first 250 cover each shape once and no tree is asked
  // for twice.
  for (const mesh of meshes.slice(0, shapes.length)) picker.prepare(mesh);
  const prepared = performance.now();

  // Few, because one ray without the index goes through the triangles of all 4000 meshes, about 14
  // million at 3600 each.
  const few = rays.slice(0, 5);
  // Compares the meshes, not the distances. A ray that misses both ways gives undefined twice and
  // counts as agreement.
  const wrong = few.filter((ray) => picker.pick(ray)?.object !== pickByForce(meshes, ray)?.object).length;
  if (wrong > 0) throw new Error(`${wrong} of ${few.length} rays hit another structure than without the index.`);
  const fast = timePerCall(rays.length, (i) => picker.pick(rays[i]));
  // One run instead of the usual five, for the same reason of cost.
  const slow = timePerCall(few.length, (i) => pickByForce(meshes, few[i]), 1);
  // Over five runs each mesh drifts by 0.05 in x. The position is written in place, so the matrix
  // has to be marked stale before the picker computes new bounds.
  const move = timePerCall(STRUCTURES, (i) => {
    meshes[i].position[0] += 0.01;
    meshes[i].dirtyMatrix();
    picker.update(meshes[i]);
  });
  // Each mesh is put back at once, so the index is complete again for the next call. The figure
  // covers the pair of steps.
  const hide = timePerCall(STRUCTURES, (i) => {
    picker.hide(meshes[i]);
    picker.update(meshes[i]);
  });
  picker.destroy();
  return [
    figure(`index ${STRUCTURES} structures`, indexed - start, "ms"),
    figure(
      `build the triangle trees of ${shapes.length} shapes, ${Math.round((shapes.length * TRIANGLES) / 1000)}k triangles`,
      prepared - indexed,
      "ms",
    ),
    figure("pick with one ray", fast * 1000, "µs"),
    figure("faster than testing every triangle", slow / fast, "×"),
    figure("move one structure", move * 1000, "µs"),
    figure("hide and show one structure", hide * 1000, "µs"),
  ];
}
