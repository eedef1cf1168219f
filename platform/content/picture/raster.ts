/** A small software renderer: it draws the chapter pictures, so that the maker needs no browser. */
import type { Picture } from "../formats/png.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { cross, dot, subtract, unit } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";

/**
 * Colours are given as shown on a screen, from 0 to 1. They are turned into linear light before
 * any shading.
 */
export interface Drawn {
  mesh: Mesh;
  color: Point;
  /** Colour by texture place, where it differs over the surface. */
  paint?: (u: number, v: number) => Point;
  /** Below 1 the surface is laid over what stands behind it. */
  opacity?: number;
  shine?: number;
}

export interface View {
  eye: Point;
  look: Point;
  /** Vertical angle in degrees. */
  fov?: number;
  width: number;
  height: number;
  /**
   * The colour in the middle, then the one towards the corners.
   */
  background?: readonly [Point, Point];
}

/**
 * Colours are linear light, three floats a pixel. Depth is measured along the viewing direction
 * and is Infinity where no solid surface has been drawn.
 */
interface Canvas {
  width: number;
  height: number;
  color: Float32Array;
  depth: Float32Array;
}

/**
 * The three directions are unit vectors at right angles to each other. `focal` is 1 / tan of half
 * the vertical angle.
 */
interface Eye {
  at: Point;
  right: Point;
  up: Point;
  ahead: Point;
  focal: number;
}

const linear = (color: Point): Point => color.map((v) => v ** 2.2) as unknown as Point;

function light(normal: Point, eye: Eye, color: Point, shine: number): Point {
  // The normal is expressed in the camera's own directions, with the third number positive towards
  // the viewer. The lights therefore move with the camera.
  const n: Point = [dot(normal, eye.right), dot(normal, eye.up), -dot(normal, eye.ahead)];
  const key = Math.max(0, n[0] * -0.45 + n[1] * 0.55 + n[2] * 0.7);
  const fill = Math.max(0, n[0] * 0.8 + n[1] * 0.1 + n[2] * 0.45);
  const sky = 0.5 + 0.5 * n[1];
  const half = Math.max(0, n[0] * -0.25 + n[1] * 0.3 + n[2] * 0.92);
  // The high power keeps the highlight small: 0.9 ** 40 is about 0.015. Gleam and rim are added
  // without the surface colour, so they look white.
  const gleam = shine * half ** 40;
  const rim = 0.12 * (1 - Math.abs(n[2])) ** 3;
  const amount = [0, 1, 2].map(
    (k) =>
      color[k] * (key * [0.82, 0.78, 0.74][k] + fill * [0.2, 0.23, 0.28][k] + sky * [0.2, 0.22, 0.25][k] + 0.08) +
      gleam +
      rim,
  );
  return amount as unknown as Point;
}

/**
 * Light is worked out once for each vertex and blended over the triangles. `color` must already be
 * linear here, while the results of `paint` are converted below.
 */
function drawMesh(canvas: Canvas, eye: Eye, { mesh, color, paint, opacity = 1, shine = 0.15 }: Drawn): void {
  const { width, height } = canvas;
  const count = mesh.positions.length / 3;
  const screen = new Float32Array(count * 3);
  const shade = new Float32Array(count * 4);
  for (let i = 0; i < count; i++) {
    const p = subtract([mesh.positions[i * 3], mesh.positions[i * 3 + 1], mesh.positions[i * 3 + 2]], eye.at);
    const depth = dot(p, eye.ahead);
    // Pixels for one unit of length at this depth. The lower limit avoids dividing by zero or a
    // negative depth; triangles with such corners are skipped later.
    const size = (eye.focal * height) / 2 / Math.max(depth, 0.01);
    screen[i * 3] = width / 2 + dot(p, eye.right) * size;
    screen[i * 3 + 1] = height / 2 - dot(p, eye.up) * size;
    screen[i * 3 + 2] = depth;
    const normal: Point = [mesh.normals[i * 3], mesh.normals[i * 3 + 1], mesh.normals[i * 3 + 2]];
    const own = paint ? linear(paint(mesh.uvs[i * 2], mesh.uvs[i * 2 + 1])) : color;
    shade.set(light(normal, eye, own, shine), i * 4);
    // See-through surfaces approach 0.7 where they are seen edge-on. With opacity 0.3, a normal at
    // 60 degrees to the view gives 0.3 + 0.4 × 0.5 ** 3 = 0.35.
    shade[i * 4 + 3] = opacity < 1 ? opacity + (0.7 - opacity) * (1 - Math.abs(dot(normal, unit(p)))) ** 3 : 1;
  }
  for (let t = 0; t < mesh.indices.length; t += 3) {
    const [a, b, c] = [mesh.indices[t], mesh.indices[t + 1], mesh.indices[t + 2]];
    const [ax, ay, az] = [screen[a * 3], screen[a * 3 + 1], screen[a * 3 + 2]];
    const [bx, by, bz] = [screen[b * 3], screen[b * 3 + 1], screen[b * 3 + 2]];
    const [cx, cy, cz] = [screen[c * 3], screen[c * 3 + 1], screen[c * 3 + 2]];
    const area = (bx - ax) * (cy - ay) - (by - ay) * (cx - ax);
    // Screen y grows downwards, so triangles that run counter-clockwise to the viewer have a
    // negative area. The rest are back faces or have no area, which would also break the division
    // below. Corners nearer than 0.1 drop the whole triangle.
    if (area >= 0 || az < 0.1 || bz < 0.1 || cz < 0.1) continue;
    // Bounds go by pixel centres: a left edge at 2.3 starts with pixel 2, whose centre is 2.5.
    const left = Math.max(0, Math.ceil(Math.min(ax, bx, cx) - 0.5));
    const right = Math.min(width - 1, Math.floor(Math.max(ax, bx, cx) - 0.5));
    const top = Math.max(0, Math.ceil(Math.min(ay, by, cy) - 0.5));
    const bottom = Math.min(height - 1, Math.floor(Math.max(ay, by, cy) - 0.5));
    for (let y = top; y <= bottom; y++)
      for (let x = left; x <= right; x++) {
        const px = x + 0.5;
        const py = y + 0.5;
        // Weights of the three corners, which add up to 1. Dividing by the negative area makes
        // them positive inside.
        const u = ((bx - px) * (cy - py) - (by - py) * (cx - px)) / area;
        const v = ((cx - px) * (ay - py) - (cy - py) * (ax - px)) / area;
        const w = 1 - u - v;
        if (u < 0 || v < 0 || w < 0) continue;
        const depth = u * az + v * bz + w * cz;
        const i = y * width + x;
        // At equal depth the surface drawn first stays.
        if (depth >= canvas.depth[i]) continue;
        const cover = u * shade[a * 4 + 3] + v * shade[b * 4 + 3] + w * shade[c * 4 + 3];
        for (let k = 0; k < 3; k++) {
          const value = u * shade[a * 4 + k] + v * shade[b * 4 + k] + w * shade[c * 4 + k];
          canvas.color[i * 3 + k] = canvas.color[i * 3 + k] * (1 - cover) + value * cover;
        }
        // See-through surfaces leave no depth, so they do not hide each other. The caller's order
        // decides how they blend, and the farthest should come first.
        if (opacity >= 1) canvas.depth[i] = depth;
      }
  }
}

/** Darkens places that nearby surfaces stand in front of, which makes forms readable. */
function shadeHollows(canvas: Canvas, eye: Eye): void {
  const { width, height, depth, color } = canvas;
  // Twelve x, y pairs on a spiral. The square root spreads them evenly over a disc of radius 1.
  const turns = Float32Array.from(
    { length: 24 },
    (_, i) => (i % 2 ? Math.sin : Math.cos)((i >> 1) * 2.4) * Math.sqrt(((i >> 1) + 0.5) / 12),
  );
  // Hollows are soft, so every second pixel both ways is enough.
  for (let y = 0; y < height; y += 2)
    for (let x = 0; x < width; x += 2) {
      const here = depth[y * width + x];
      if (here === Infinity) continue;
      const pixels = (eye.focal * height) / 2 / here;
      let hidden = 0;
      for (const reach of [0.8, 3]) {
        // At least 2 pixels, so that distant surfaces are still compared with places beyond their
        // closest neighbours.
        const size = Math.max(2, reach * pixels);
        for (let i = 0; i < turns.length; i += 2) {
          const sx = Math.round(x + turns[i] * size);
          const sy = Math.round(y + turns[i + 1] * size);
          if (sx < 0 || sy < 0 || sx >= width || sy >= height) continue;
          const rise = here - depth[sy * width + sx];
          // Small rises are ignored, so gentle slopes do not darken themselves. The effect fades
          // out at five times the reach: for reach 3, a rise of 3 counts 0.8 and one of 15
          // nothing. Background gives minus Infinity and never counts.
          if (rise > 0.05 * reach) hidden += Math.min(rise / reach, 1) * Math.max(0, 1 - rise / (reach * 5));
        }
      }
      // Of 24 samples, a sum of 13 already gives the darkest factor, 0.38.
      const shade = 1 - 0.62 * Math.min(1, hidden / 13);
      // Six numbers are two neighbouring pixels. With the row below they make a block of 2 × 2,
      // which fits because the canvas has even sides.
      for (let o = 0; o < 6; o++) {
        color[(y * width + x) * 3 + o] *= shade;
        color[((y + 1) * width + x) * 3 + o] *= shade;
      }
    }
}

/** Pixels are drawn this much finer both ways and then averaged. */
const FINER = 2;

function emptyCanvas(view: View): Canvas {
  const width = view.width * FINER;
  const height = view.height * FINER;
  const color = new Float32Array(width * height * 3);
  const [inner, outer] = (
    view.background ?? [
      [0.96, 0.965, 0.975],
      [0.8, 0.83, 0.87],
    ]
  ).map(linear);
  for (let y = 0, o = 0; y < height; y++)
    for (let x = 0; x < width; x++, o += 3) {
      const u = x / width - 0.5;
      const v = y / height - 0.5;
      // Grows with the squared distance from the middle: 0.5625 at the middle of a side, and
      // capped at 1 just before the corners.
      const r = Math.min(1, (u * u + v * v) * 2.25);
      color[o] = inner[0] + (outer[0] - inner[0]) * r;
      color[o + 1] = inner[1] + (outer[1] - inner[1]) * r;
      color[o + 2] = inner[2] + (outer[2] - inner[2]) * r;
    }
  return { width, height, color, depth: new Float32Array(width * height).fill(Infinity) };
}

/** Light as it is shown on a screen, in 4096 steps. */
const ON_SCREEN = Uint8Array.from({ length: 4096 }, (_, i) => Math.round(255 * (i / 4095) ** (1 / 2.2)));

function averaged({ color, width }: Canvas, view: View): Picture {
  const pixels = new Uint8Array(view.width * view.height * 4).fill(255);
  const row = width * 3;
  for (let y = 0; y < view.height; y++)
    for (let x = 0; x < view.width; x++)
      for (let k = 0; k < 3; k++) {
        // The first of the 2 × 2 fine pixels behind one final pixel. The four fixed offsets below
        // hold only for FINER = 2.
        const o = y * FINER * row + x * FINER * 3 + k;
        const light = (color[o] + color[o + 3] + color[o + row] + color[o + row + 3]) / 4;
        // The average is taken in linear light and converted afterwards. Highlights can exceed 1,
        // hence the cap at the last table entry.
        pixels[(y * view.width + x) * 4 + k] = ON_SCREEN[Math.min(4095, Math.round(light * 4095))];
      }
  return { width: view.width, height: view.height, pixels };
}

/** Draws solid meshes first, then the see-through ones in the given order. */
export function draw(drawn: readonly Drawn[], view: View): Picture {
  const canvas = emptyCanvas(view);
  const ahead = unit(subtract(view.look, view.eye));
  // When the view is almost straight up or down, the usual up direction is nearly parallel to it
  // and the cross product would vanish, so another axis is used.
  const right = unit(cross(ahead, Math.abs(ahead[1]) > 0.99 ? [0, 0, -1] : [0, 1, 0]));
  const focal = 1 / Math.tan(((view.fov ?? 30) * Math.PI) / 360);
  const eye: Eye = { at: view.eye, ahead, right, up: cross(right, ahead), focal };
  // Converts a copy, so the caller can draw the same item again without its colour being converted
  // twice.
  const inLight = (item: Drawn): Drawn => ({ ...item, color: linear(item.color) });
  for (const item of drawn) if ((item.opacity ?? 1) >= 1) drawMesh(canvas, eye, inLight(item));
  // Must come between the two passes. See-through meshes leave no depth, so darkening after them
  // would stain them with the hollows of what stands behind.
  shadeHollows(canvas, eye);
  for (const item of drawn) if ((item.opacity ?? 1) < 1) drawMesh(canvas, eye, inLight(item));
  return averaged(canvas, view);
}
