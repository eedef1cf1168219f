/*
 * Supplies the two shapes that tracked inputs are drawn with, a pointer ray and a hand joint. The
 * plain vertex data is turned into geometry by a factory that the caller passes in, and the result
 * is cached under that factory.
 */
import type { ReadonlyBox } from "../scene/picking/aabb";
import { type KestrovaneGeometry, type GeometryInput } from "../scene/geometry";

export type GeometryFactory = (attributes: GeometryInput, bounds?: ReadonlyBox) => KestrovaneGeometry;

/**
 * An equilateral triangle around the z axis, with its corners 0.0025 from the centre.
 */
const CORNERS = [
  [0, -0.0025],
  [0.002165, 0.00125],
  [-0.002165, 0.00125],
];

/** A thin prism along −z from 0 to −1: its z scale is the ray's length. */
const XR_POINTER_RAY_GEOMETRY: GeometryInput = {
  position: CORNERS.flatMap(([x, y]) => [x, y, 0, x, y, -1]),
  indices: [1, 2, 0, 3, 4, 2, 5, 0, 4, 1, 3, 2, 3, 5, 4, 5, 1, 0],
};

/**
 * Gives 4 rows of 5 vertices, 20 in all, and 16 triangles.
 */
const AROUND = 4;
const DOWN = 3;

/** A coarse unit sphere, drawn at each joint of a hand. */
function sphereInput(): GeometryInput {
  const position: number[] = [];
  const texcoord: number[] = [];
  const indices: number[] = [];
  const rowLength = AROUND + 1;
  for (let row = 0; row <= DOWN; row++) {
    for (let column = 0; column <= AROUND; column++) {
      const u = column / AROUND,
        v = row / DOWN;
      // Radius of the row: 0 at both poles, so their vertices coincide there.
      const ring = Math.sin(v * Math.PI);
      position.push(-Math.cos(u * 2 * Math.PI) * ring, Math.cos(v * Math.PI), Math.sin(u * 2 * Math.PI) * ring);
      texcoord.push(u, 1 - v);
      // The last row and column only close the quads before them. The extra column repeats the
      // first one's positions with u = 1 instead of 0.
      if (row === DOWN || column === AROUND) continue;
      const here = row * rowLength + column;
      const below = here + rowLength;
      // Quads at the poles shrink to one triangle each, so the empty one is left out. For row 1,
      // column 0, `here` is 5 and `below` is 10, giving 6, 5, 11 and 5, 10, 11.
      if (row > 0) indices.push(here + 1, here, below + 1);
      if (row < DOWN - 1) indices.push(here, below, below + 1);
    }
  }
  return { position, normal: [...position], texcoord, indices };
}

/** Each factory makes a shape once; all tracked inputs share it. */
function sharedShape(input: () => GeometryInput): (make: GeometryFactory) => KestrovaneGeometry {
  // The key is the function's identity: passing a fresh arrow function at each call would build
  // the shape anew.
  const shapes = new WeakMap<GeometryFactory, KestrovaneGeometry>();
  return (make) => {
    let shape = shapes.get(make);
    if (!shape) shapes.set(make, (shape = make(input())));
    return shape;
  };
}

export const pointerRayGeometry = sharedShape(() => XR_POINTER_RAY_GEOMETRY);
export const handJointGeometry = sharedShape(sphereInput);
