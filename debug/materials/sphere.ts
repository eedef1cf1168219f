/*
 * Builds a unit sphere as a grid of 49 by 65 vertices, whose first and last columns coincide so
 * that the texture can run on across the seam.
 */
import { KestrovaneGeometry } from "../../engine/scene/geometry";

const ROWS = 48;
const COLUMNS = 64;

export function makeSphere(): KestrovaneGeometry {
  const position: number[] = [];
  const texcoord: number[] = [];
  const indices: number[] = [];
  for (let row = 0; row <= ROWS; row++) {
    for (let column = 0; column <= COLUMNS; column++) {
      const theta = (row / ROWS) * Math.PI;
      const phi = (column / COLUMNS) * 2 * Math.PI;
      position.push(Math.sin(theta) * Math.cos(phi), Math.cos(theta), -Math.sin(theta) * Math.sin(phi));
      texcoord.push((4 * column) / COLUMNS, 2 - (2 * row) / ROWS);
      // The last row and column only close the grid; a cell begun there would reach beyond it.
      if (row === ROWS || column === COLUMNS) continue;
      const corner = row * (COLUMNS + 1) + column;
      const below = corner + COLUMNS + 1;
      indices.push(corner, below, corner + 1, corner + 1, below, below + 1);
    }
  }
  // Around the origin, a unit sphere's normals equal its positions.
  return new KestrovaneGeometry({ position, normal: [...position], texcoord, indices });
}
