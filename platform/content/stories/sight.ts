/** Which structure a camera sees at each pixel, so that pins are put where a reader sees their own structure. */
import type { Mesh } from "../shapes/mesh.ts";
import { clamp, length, subtract, unit } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { axesOf, type Camera, HALF_HEIGHT } from "./camera.ts";

export interface Spot {
  part: string;
  /** Where the triangle begins in the mesh's indices. */
  primitiveIndex: number;
  barycentric: Point;
  pos: Point;
  dir: Point;
  /** From the middle of the view, in heights of the view; y downwards. */
  screen: readonly [number, number];
}

/** Pixels of the square view, both ways. */
const SIZE = 1100;
/** A pin has at least this many pixels of its own structure to every side, itself included. */
const LEAST_MARGIN = 2;
/** Pins keep this many pixels apart where they can. */
const PIN_SPACING = 50;
/** How far a pin may lie from the landmark that it names, in story units. */
const LANDMARK_REACH = 2.2;

interface Projected {
  id: string;
  mesh: Mesh;
  /** x, y and one over the depth for each vertex. */
  screen: Float32Array;
  /** The pixels that it covers lie within left, top, right, bottom. */
  box: number[];
}

export class Sight {
  readonly #eye: Point;
  readonly #parts: Projected[];
  /** For each pixel the number of its part, counted from 1, its triangle, and one over its depth. */
  readonly #owner = new Uint16Array(SIZE * SIZE);
  readonly #triangle = new Uint32Array(SIZE * SIZE);
  readonly #taken: Spot[] = [];
  readonly #nearness = new Float32Array(SIZE * SIZE);

  constructor(camera: Camera, meshes: ReadonlyMap<string, Mesh>) {
    this.#eye = camera.eye;
    this.#parts = [...meshes].map(([id, mesh]) => ({
      id,
      mesh,
      screen: project(camera, mesh.positions),
      box: [SIZE, SIZE, 0, 0],
    }));
    this.#parts.forEach((part, i) => this.#draw(part, i + 1));
  }

  /**
   * The place well inside what shows of one of these parts, as close to the landmark `near` as that allows.
   * Nothing when they are hidden, out of view, or seen only as a rim.
   */
  spot(ids: readonly string[], near?: Point): Spot | undefined {
    const found = this.#parts.flatMap((part, i) => (ids.includes(part.id) ? this.#bestOf(part, i + 1, near) : []));
    const spot = found.sort((a, b) => b.score - a.score)[0]?.spot;
    if (spot) this.#taken.push(spot);
    return spot;
  }

  #bestOf(part: Projected, number: number, near?: Point): { spot: Spot; score: number }[] {
    const inner = this.#innerPixels(part, number);
    const middle = [0, 1].map((k) => inner.reduce((sum, pixel) => sum + pixel[k], 0) / inner.length);
    const widest = inner.reduce((most, [, , margin]) => Math.max(most, margin), 0);
    // A vessel's trunk has more room than its branches; a bone's shaft has enough, though its ends have more.
    const ample = Math.min(widest * 0.8, clamp(widest * 0.4, 6, 22));
    let best: { x: number; y: number; score: number } | undefined;
    for (const [x, y, margin] of inner) {
      const away = near ? length(subtract(this.#spotAt(part, x, y).pos, near)) : 0;
      if (away > LANDMARK_REACH) continue;
      const cost = near ? away * 2.5 : Math.hypot(x - middle[0], y - middle[1]) / 400 + this.#crowding(x, y);
      const score = Math.log(Math.min(margin, near ? 22 : ample)) - cost;
      if (!best || score > best.score) best = { x, y, score };
    }
    return best ? [{ spot: this.#spotAt(part, best.x, best.y), score: best.score }] : [];
  }

  /** Above 0 near an earlier pin, and near the top and the bottom of the view, where the bars are. */
  #crowding(x: number, y: number): number {
    const gaps = this.#taken.map(({ screen }) =>
      Math.hypot(x - (screen[0] + 0.5) * SIZE, y - (screen[1] + 0.5) * SIZE),
    );
    return Math.max(0, 1 - Math.min(...gaps) / PIN_SPACING) * 0.6 + Math.max(0, Math.abs(y / SIZE - 0.5) - 0.36) * 10;
  }

  /** The part's pixels that can take a pin: x, y and the distance to the nearest pixel of anything else. */
  #innerPixels({ box: [left, top, right, bottom] }: Projected, number: number): [number, number, number][] {
    if (right < left) return [];
    const width = right - left + 3;
    const margins = new Float32Array(width * (bottom - top + 3));
    const at = (x: number, y: number): number => (y - top + 1) * width + x - left + 1;
    const spread = (i: number, way: 1 | -1): number =>
      Math.min(
        margins[i - way] + 1,
        margins[i - way * width] + 1,
        margins[i - way * width - 1] + Math.SQRT2,
        margins[i - way * width + 1] + Math.SQRT2,
      );
    for (let y = top; y <= bottom; y++)
      for (let x = left; x <= right; x++)
        if (this.#owner[y * SIZE + x] === number) margins[at(x, y)] = spread(at(x, y), 1);
    const inner: [number, number, number][] = [];
    for (let y = bottom; y >= top; y--)
      for (let x = right; x >= left; x--) {
        const i = at(x, y);
        margins[i] = Math.min(margins[i], spread(i, -1));
        // A label on the first triangle reads as one without a triangle; in wide areas few pixels need a look.
        const isTried = margins[i] < 6 || (x % 3 === 0 && y % 3 === 0);
        if (margins[i] >= LEAST_MARGIN && isTried && this.#triangle[y * SIZE + x] > 0) inner.push([x, y, margins[i]]);
      }
    return inner;
  }

  #spotAt({ id, mesh, screen }: Projected, x: number, y: number): Spot {
    const primitiveIndex = this.#triangle[y * SIZE + x];
    const corners = [0, 1, 2].map((k) => mesh.indices[primitiveIndex + k] * 3);
    const weights = corners.map((own, k) => {
      const [b, c] = [corners[(k + 1) % 3], corners[(k + 2) % 3]];
      return doubleArea(x + 0.5, y + 0.5, screen[b], screen[b + 1], screen[c], screen[c + 1]) * screen[own + 2];
    });
    const barycentric = weights.map((w) => w / (weights[0] + weights[1] + weights[2])) as unknown as Point;
    const pos = [0, 1, 2].map((axis) =>
      corners.reduce((sum, corner, k) => sum + mesh.positions[corner + axis] * barycentric[k], 0),
    ) as unknown as Point;
    const dir = unit(subtract(this.#eye, pos));
    return { part: id, primitiveIndex, barycentric, pos, dir, screen: [x / SIZE - 0.5, y / SIZE - 0.5] };
  }

  #draw({ mesh: { indices }, screen, box }: Projected, number: number): void {
    for (let t = 0; t < indices.length; t += 3) {
      const a = indices[t] * 3;
      const b = indices[t + 1] * 3;
      const c = indices[t + 2] * 3;
      const area = doubleArea(screen[a], screen[a + 1], screen[b], screen[b + 1], screen[c], screen[c + 1]);
      if (area >= 0 || screen[a + 2] <= 0 || screen[b + 2] <= 0 || screen[c + 2] <= 0) continue;
      const left = Math.max(0, Math.ceil(Math.min(screen[a], screen[b], screen[c]) - 0.5));
      const right = Math.min(SIZE - 1, Math.floor(Math.max(screen[a], screen[b], screen[c]) - 0.5));
      const top = Math.max(0, Math.ceil(Math.min(screen[a + 1], screen[b + 1], screen[c + 1]) - 0.5));
      const bottom = Math.min(SIZE - 1, Math.floor(Math.max(screen[a + 1], screen[b + 1], screen[c + 1]) - 0.5));
      for (let y = top; y <= bottom; y++)
        for (let x = left; x <= right; x++) {
          const u = doubleArea(x + 0.5, y + 0.5, screen[b], screen[b + 1], screen[c], screen[c + 1]) / area;
          const v = doubleArea(x + 0.5, y + 0.5, screen[c], screen[c + 1], screen[a], screen[a + 1]) / area;
          if (u < 0 || v < 0 || u + v > 1) continue;
          const nearness = u * screen[a + 2] + v * screen[b + 2] + (1 - u - v) * screen[c + 2];
          const i = y * SIZE + x;
          if (nearness <= this.#nearness[i]) continue;
          this.#nearness[i] = nearness;
          this.#owner[i] = number;
          this.#triangle[i] = t;
          if (x < box[0]) box[0] = x;
          if (y < box[1]) box[1] = y;
          if (x > box[2]) box[2] = x;
          if (y > box[3]) box[3] = y;
        }
    }
  }
}

const doubleArea = (ax: number, ay: number, bx: number, by: number, cx: number, cy: number): number =>
  (bx - ax) * (cy - ay) - (by - ay) * (cx - ax);

function project(camera: Camera, positions: Float32Array): Float32Array {
  const { right, up, ahead } = axesOf(camera);
  const screen = new Float32Array(positions.length);
  for (let i = 0; i < positions.length; i += 3) {
    const x = positions[i] - camera.eye[0];
    const y = positions[i + 1] - camera.eye[1];
    const z = positions[i + 2] - camera.eye[2];
    const nearness = 1 / (x * ahead[0] + y * ahead[1] + z * ahead[2]);
    const size = (SIZE / 2 / HALF_HEIGHT) * nearness;
    screen[i] = SIZE / 2 + (x * right[0] + y * right[1] + z * right[2]) * size;
    screen[i + 1] = SIZE / 2 - (x * up[0] + y * up[1] + z * up[2]) * size;
    screen[i + 2] = nearness;
  }
  return screen;
}
