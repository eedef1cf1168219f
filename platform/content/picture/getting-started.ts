/** The clip behind Help > Getting Started Video: turn, zoom, select, next chapter. It has no words, so no language. */
import { macroblocks } from "../formats/h264.ts";
import { jpeg } from "../formats/jpeg.ts";
import type { Picture } from "../formats/png.ts";
import { streamFiles } from "../formats/video-stream.ts";
import { clamp, type Point, smoothstep } from "../shapes/vectors.ts";
import { FIELD_OF_VIEW, seenFrom } from "../stories/camera.ts";
import { draw, type Drawn } from "./raster.ts";

/** Below /umedia/, where the viewer's toolbar looks for it. */
export const CLIP_FOLDER = "video/a5b42697-64f5-43e1-97d2-48e62b8945ed";

/** What the clip shows: the heart, the heart with a chamber selected, and the opened heart. */
export interface ClipScenes<Item> {
  whole: Item[];
  selected: Item[];
  opened: Item[];
}

/**
 * SECONDS is the length of one scene: 15 × 4 = 60 frames each, 240 for the four. Width and height
 * are multiples of 16, the side of an H.264 macroblock, which gives 48 × 27 blocks.
 */
const [WIDTH, HEIGHT, RATE, SECONDS] = [768, 432, 15, 4];
const INK: Point = [16, 27, 45];
const PAPER: Point = [255, 255, 255];
const ACCENT: Point = [37, 116, 235];

type Place = readonly [number, number];

interface Shot {
  scene: keyof ClipScenes<unknown>;
  /** Degrees round the heart, and how near the camera has come from 0 to 1. */
  turn?: number;
  zoom?: number;
  pointer: Place;
  pressed?: "button" | "wheel";
}

const between = (from: Place, to: Place, share: number): Place => [
  from[0] + (to[0] - from[0]) * share,
  from[1] + (to[1] - from[1]) * share,
];
/**
 * Stays 0 until 0.4 s, reaches 1 at 1.9 s, holds until 2.2 s and is back at 0 from 3.7 s on. The
 * turn thus goes up to 72 degrees in steps of 4, and the zoom to 1 in steps of 0.1.
 */
const thereAndBack = (t: number): number => smoothstep(0.4, 1.9, t) - smoothstep(2.2, 3.7, t);
/**
 * Pixels in the frame. The last place must stay on the second chapter picture, which frameOf
 * centres at (52, 134).
 */
const [START, VENTRICLE, NEXT_CHAPTER]: Place[] = [
  [470, 230],
  [392, 300],
  [56, 140],
];

/** Each scene by its seconds. Poses come in steps, so that the way back shows the pictures of the way there. */
const SCENES: readonly ((t: number) => Shot)[] = [
  (t) => ({
    scene: "whole",
    turn: Math.round(thereAndBack(t) * 18) * 4,
    pointer: between(START, [300, 230], thereAndBack(t)),
    pressed: t > 0.3 && t < 3.8 ? "button" : undefined,
  }),
  (t) => ({
    scene: "whole",
    zoom: Math.round(thereAndBack(t) * 10) / 10,
    pointer: START,
    pressed: t > 0.3 && t < 3.8 ? "wheel" : undefined,
  }),
  (t) => ({
    scene: t > 1.5 ? "selected" : "whole",
    pointer: between(START, VENTRICLE, smoothstep(0.2, 1.2, t)),
    pressed: t > 1.3 && t < 1.8 ? "button" : undefined,
  }),
  (t) => ({
    scene: t > 1.6 ? "opened" : "selected",
    pointer: between(VENTRICLE, NEXT_CHAPTER, smoothstep(0.1, 1.3, t)),
    pressed: t > 1.4 && t < 1.9 ? "button" : undefined,
  }),
];

/** Paints what `distance` has inside, within 60 pixels of a place, from which it is measured. */
function paint(
  { pixels }: Picture,
  [left, top]: Place,
  color: Point,
  distance: (x: number, y: number) => number,
): void {
  // A shape that reaches further than 60 pixels from its place would be cut off by this box.
  for (let y = Math.max(0, Math.round(top) - 60); y < Math.min(HEIGHT, top + 60); y++)
    for (let x = Math.max(0, Math.round(left) - 60); x < Math.min(WIDTH, left + 60); x++) {
      // Distances are in pixels and negative inside. At -0.5 or less the pixel is fully covered,
      // at 0 half, and from 0.5 on not at all, which smooths the edges.
      const cover = clamp(0.5 - distance(x - left, y - top), 0, 1);
      // Blends in place and leaves alpha alone. The index assumes a picture of the full frame
      // width.
      for (let k = 0, i = (y * WIDTH + x) * 4; cover && k < 3; k++) pixels[i + k] += (color[k] - pixels[i + k]) * cover;
    }
}

/**
 * Negative inside a rectangle with round corners, centred on the origin. For the mouse body, the
 * point (30, 0) gives hypot(28, 0) - 28 = 0, so it lies on the edge.
 */
const rounded = (x: number, y: number, halfWidth: number, halfHeight: number, radius: number): number =>
  Math.hypot(Math.max(Math.abs(x) - halfWidth + radius, 0), Math.max(Math.abs(y) - halfHeight + radius, 0)) - radius;

function drawMouse(picture: Picture, pressed: Shot["pressed"]): void {
  const at: Place = [WIDTH - 76, HEIGHT - 84];
  const body = (x: number, y: number): number => rounded(x, y, 30, 46, 28);
  // Taking 3 from the distance grows the shape by 3 pixels. The paper painted over it leaves that
  // margin as an outline.
  paint(picture, at, INK, (x, y) => body(x, y) - 3);
  paint(picture, at, PAPER, body);
  // The maximum of distances is what the shapes have in common: here the part of the body left of
  // the middle and above y = -4.
  if (pressed === "button") paint(picture, at, ACCENT, (x, y) => Math.max(body(x, y), x, y + 4));
  // The minimum joins shapes: a line across at y = -4 and one from there up the middle, both 2.4
  // pixels thick and kept within the body.
  paint(picture, at, INK, (x, y) =>
    Math.max(body(x, y), Math.min(Math.abs(y + 4), Math.max(Math.abs(x), y + 4)) - 1.2),
  );
  paint(picture, at, INK, (x, y) => rounded(x, y + 24, 7.5, 13, 7));
  paint(picture, at, pressed === "wheel" ? ACCENT : PAPER, (x, y) => rounded(x, y + 24, 5.5, 11, 5));
}

function drawPointer(picture: Picture, { pointer, pressed }: Shot): void {
  // A ring from 13 to 17 pixels around the tip, painted first so that the pointer lies over it.
  if (pressed === "button") paint(picture, pointer, ACCENT, (x, y) => Math.abs(Math.hypot(x, y) - 15) - 2);
  // Three half-planes meet in a triangle whose tip is at (0, 0), so the pointer's place is the
  // point it touches.
  const head = (x: number, y: number): number => Math.max(-x, (x - y) * 0.707, x * 0.38 + y * 0.92 - 21);
  const tail = (x: number, y: number): number =>
    Math.max(Math.abs(x * 0.92 - y * 0.38) - 2.4, Math.abs(x * 0.38 + y * 0.92 - 23) - 8);
  // A light margin of 2 pixels keeps the dark pointer visible on dark ground.
  paint(picture, pointer, PAPER, (x, y) => Math.min(head(x, y), tail(x, y)) - 2);
  paint(picture, pointer, INK, (x, y) => Math.min(head(x, y), tail(x, y)));
}

function drawChapter(picture: Picture, thumbnail: Picture, [left, top]: Place, isCurrent: boolean): void {
  paint(picture, [left, top], isCurrent ? ACCENT : PAPER, (x, y) => rounded(x, y, 36, 36, 6));
  // Copies whole rows of 64 × 4 = 256 bytes, so the thumbnail must be 64 pixels square and its
  // place in whole numbers. The frame behind it is 72 wide, which leaves 4 pixels around.
  for (let y = 0; y < 64; y++)
    picture.pixels.set(thumbnail.pixels.subarray(y * 256, (y + 1) * 256), ((top - 32 + y) * WIDTH + left - 32) * 4);
}

/** The clip's files by their names. */
export function gettingStartedFiles(scenes: ClipScenes<Drawn>): [string, Uint8Array][] {
  // The opened heart has one fixed view; turn and zoom have no effect on it.
  const camera = ({ scene, turn = 0, zoom = 0 }: Omit<Shot, "pointer">) =>
    scene === "opened"
      ? seenFrom([2, 133.2, 3.2], 24, 12, 52)
      : seenFrom([1.8, 138 - zoom * 3, 3], 35 - zoom * 13, 6 + turn, 6);
  // Rendered views by scene and camera. The pointer is no part of the key, so frames that differ
  // in it alone share one rendering: the 60 frames of the first scene need at most 19.
  const views = new Map<string, Picture>();
  const viewOf = (shot: Omit<Shot, "pointer">, width = WIDTH, height = HEIGHT): Picture => {
    const view = { ...camera(shot), fov: FIELD_OF_VIEW, width, height };
    const key = JSON.stringify([shot.scene, view]);
    if (!views.has(key)) views.set(key, draw(scenes[shot.scene], view));
    return views.get(key)!;
  };
  const frameOf = (shot: Shot): Picture => {
    // The copy is needed because the drawing below changes pixels in place, and the stored view
    // serves other frames.
    const picture = { width: WIDTH, height: HEIGHT, pixels: viewOf(shot).pixels.slice() };
    drawChapter(picture, viewOf({ scene: "whole" }, 64, 64), [52, 52], shot.scene !== "opened");
    drawChapter(picture, viewOf({ scene: "opened" }, 64, 64), [52, 134], shot.scene === "opened");
    drawMouse(picture, shot.pressed);
    drawPointer(picture, shot);
    return picture;
  };
  // Times run from 0 to 59/15 s, and each scene becomes a segment of its own.
  const segments = SCENES.map((shotAt) =>
    Array.from({ length: RATE * SECONDS }, (_, i) => macroblocks(frameOf(shotAt(i / RATE)))),
  );
  return [
    ...streamFiles("viewer", { width: WIDTH, height: HEIGHT, framesPerSecond: RATE, segments }),
    ["viewer.0000022.jpg", jpeg(frameOf(SCENES[0](0)))],
  ];
}
