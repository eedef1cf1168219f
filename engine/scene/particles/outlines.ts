/*
 * Builds wireframes as line lists, in which each pair of indices draws one line. Round shapes are
 * made of rings of `SEGMENTS` points stored one after another, so a ring's first index is its
 * number times `SEGMENTS`. `makeOutline` joins points and edges, with bounds that reach `size` to
 * each side of the origin.
 */
import { bigEnoughUintArray, KestrovaneGeometry, MeshTopology } from "../geometry";

type Point = [number, number, number];

const SEGMENTS = 32;

function makeOutline(points: Point[], edges: number[], size: number): KestrovaneGeometry {
  const geometry = new KestrovaneGeometry(
    { position: points.flat(), indices: bigEnoughUintArray(points.length, edges) },
    { min: [-size, -size, -size], max: [size, size, size] },
  );
  geometry.topology = MeshTopology.lines;
  return geometry;
}

/** A cube of side 1. */
export function boxOutline(): KestrovaneGeometry {
  const h = 0.5;
  const face = (z: number): Point[] => [
    [h, h, z],
    [-h, h, z],
    [-h, -h, z],
    [h, -h, z],
  ];
  // Points 0 to 3 are the face at z = −0.5 and 4 to 7 the one at 0.5: four edges around each, then
  // four that join k to k + 4.
  const edges = [0, 1, 1, 2, 2, 3, 3, 0, 4, 5, 5, 6, 6, 7, 7, 4, 0, 4, 1, 5, 2, 6, 3, 7];
  return makeOutline([...face(-h), ...face(h)], edges, h);
}

function circle(place: (cos: number, sin: number) => Point): Point[] {
  return Array.from({ length: SEGMENTS }, (_, k) => {
    const angle = ((k + 1) * 2 * Math.PI) / SEGMENTS;
    return place(Math.cos(angle), Math.sin(angle));
  });
}

function circleEdges(first: number): number[] {
  // The remainder closes the ring: with `first` = 32, k = 31 gives the pair 63, 32.
  return Array.from({ length: SEGMENTS }, (_, k) => [first + k, first + ((k + 1) % SEGMENTS)]).flat();
}

/** Three circles of radius 1. */
export function sphereOutline(): KestrovaneGeometry {
  const points = [
    ...circle((cos, sin) => [cos, sin, 0]),
    ...circle((cos, sin) => [cos, 0, sin]),
    ...circle((cos, sin) => [0, sin, cos]),
  ];
  return makeOutline(
    points,
    [0, 1, 2].flatMap((ring) => circleEdges(ring * SEGMENTS)),
    1,
  );
}

/** Radius 1, from y = −1 to y = 1. */
export function cylinderOutline(): KestrovaneGeometry {
  const ring = (y: number) => circle((cos, sin) => [cos, y, sin]);
  const points: Point[] = [...ring(1), ...ring(-1), [0, 1, 0], [0, -1, 0]];
  const [upperCentre, lowerCentre] = [2 * SEGMENTS, 2 * SEGMENTS + 1];
  const edges = [...circleEdges(0), ...circleEdges(SEGMENTS)];
  // Every fourth point gets a side line and two spokes, eight sets in all: k = 4 gives 4–36, 4–64
  // and 36–65.
  for (let k = 0; k < SEGMENTS; k += 4) {
    edges.push(k, k + SEGMENTS, k, upperCentre, k + SEGMENTS, lowerCentre);
  }
  return makeOutline(points, edges, 1);
}
