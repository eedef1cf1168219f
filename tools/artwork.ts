// Draws the figures that stand beside the sign-in forms from the sample body: node tools/artwork.ts
import type { View } from "../platform/content/picture/raster.ts";
import type { Point } from "../platform/content/shapes/vectors.ts";
import { figure, inner, isUnderMuscles, muscular, saveCutOut } from "./figures.ts";

/** Two figures, half the distance between them in centimetres. */
const APART = 44;

const muscles = figure([...muscular, ...inner.filter(isUnderMuscles)], -APART);
const bones = figure(inner, APART);
const front = (look: Point, distance: number, width: number, height: number): View => ({
  look,
  eye: [look[0], look[1] + distance * 0.04, look[2] + distance],
  fov: 20,
  width,
  height,
});
saveCutOut("assets/web/female/Female_side-by-side_v4.png", [...muscles, ...bones], front([0, 88, 0], 545, 800, 820));
saveCutOut("assets/web/signup-art.png", figure(inner, 0), front([0, 143, 0], 240, 720, 620));
