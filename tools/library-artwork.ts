// Draws the explore page's pictures from the sample body: node tools/library-artwork.ts
// The film is made only when FFMPEG names that program.
import { execFileSync } from "node:child_process";
import type { Part } from "../platform/content/anatomy/parts.ts";
import { jpeg } from "../platform/content/formats/jpeg.ts";
import { png } from "../platform/content/formats/png.ts";
import { type Drawn, type View, draw } from "../platform/content/picture/raster.ts";
import type { Point } from "../platform/content/shapes/vectors.ts";
import {
  femaleFigure,
  femaleInner,
  femaleSkin,
  figure,
  inner,
  isUnderMuscles,
  muscular,
  partsIn,
  saveAsset,
  saveCutOut,
} from "./figures.ts";

const WEB = "assets/web";

/**
 * Reads the pairs of digits after the "#": "#B47552" gives 180, 117 and 82, so about 0.71, 0.46
 * and 0.32.
 */
const rgb = (hex: string) => [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16) / 255) as unknown as Point;
const ground = (top: string, bottom: string) => ({ background: [rgb(top), rgb(bottom)] as const });

/** Shows `span` centimetres around the height `y`, from `turn` degrees to the body's left. */
function view(y: number, span: number, turn: number, width: number, height: number): View {
  // Half the span over the tangent of half the viewing angle: the 10 here must stay half of the
  // fov of 20 below. A span of 92 puts the eye about 261 cm away.
  const distance = span / 2 / Math.tan((10 * Math.PI) / 180);
  const angle = (turn * Math.PI) / 180;
  // Turn 0 looks from straight ahead, along z. The eye stands higher than its target by 4 % of the
  // distance, about 10 cm at 261, so it looks slightly down.
  const eye: Point = [Math.sin(angle) * distance, y + distance * 0.04, Math.cos(angle) * distance];
  return { look: [0, y, 0], eye, fov: 20, width, height };
}

/**
 * Of the inner parts only bones, eyes and the like join the muscles; the other organs are not
 * drawn.
 */
const muscleParts = [...muscular, ...inner.filter(isUnderMuscles)];
const skinParts = partsIn("integumentary-system");
const isOfEye = ({ id, tissue }: Part) => /eye|iris|pupil|cornea|sclera|lens/.test(`${id} ${tissue}`);
const eyes = inner.filter(isOfEye);
/** Eyes and the nose's cartilage look odd without a face around them. */
const faceless = (...systems: string[]) =>
  partsIn(...systems).filter((part) => !isOfEye(part) && part.id !== "nose-cartilage");
const asGlass = (skin: Drawn): Drawn => ({ ...skin, color: [0.55, 0.75, 1], opacity: 0.06 });
/**
 * Takes just the first part of the integumentary system, so the order of that system's parts
 * matters here.
 */
const glass = (aside = 0) => figure(skinParts.slice(0, 1), aside).map(asGlass);

/**
 * Skin and nails take the tone itself and lips a redder shade of it: "#B47552" gives lips of about
 * 0.65, 0.35, 0.25. The tissue's name up to its first hyphen picks the tint; any other tissue
 * keeps its own colour.
 */
function skinned(tone: string, aside = 0): Drawn[] {
  const color = rgb(tone);
  const tints: Record<string, Point> = {
    skin: color,
    nail: color,
    lip: [color[0] * 0.92, color[1] * 0.76, color[2] * 0.78],
  };
  // figure() returns one drawing for each part in the same order, so the index finds the part
  // again.
  const outside = figure(skinParts, aside).map((drawn, i) => ({
    ...drawn,
    color: tints[skinParts[i].tissue.split("-")[0]] ?? drawn.color,
  }));
  return [...outside, ...figure(eyes, aside)];
}

const muscles = figure(muscleParts);
const organs = figure(inner);
const chest = figure(faceless("cardiovascular-system", "respiratory-system"));
/**
 * Ribs, costal cartilage and breastbone are left out by id, so they don't cover the vessels of the
 * chest.
 */
const vessels = figure(
  faceless("cardiovascular-system", "skeletal-system").filter(({ id }) => !/rib|costal|stern|xiph|manubr/.test(id)),
);
const nerves = figure(faceless("nervous-system"));
const softOrgans = figure(
  faceless("cardiovascular-system", "respiratory-system", "digestive-system", "urinary-system", "nervous-system"),
);

saveCutOut(`${WEB}/hero/hero-kestrovane-lady.png`, [...softOrgans, ...glass()], view(141, 92, -22, 720, 1000));

/**
 * The three bodies stand 46 cm apart: muscles at −46, skin at 0, the woman's organs in a glass
 * skin at 46.
 */
const woman = [...femaleFigure(femaleInner, 46), ...femaleFigure(femaleSkin, 46).map(asGlass)];
const trio = [...figure(muscleParts, -46), ...skinned("#B47552"), ...woman];
saveCutOut(`${WEB}/bento/complete-anatomy-male-female.png`, trio, view(137, 92, 0, 1080, 720));

// From transparent to dark: the skin, then beside it the muscles, then the organs.
["", "#F3DAC9", "#DBAC89", "#B47552", "#725344"].forEach((tone, index) => {
  const outside = (aside: number) => (tone ? skinned(tone, aside) : [...figure(inner, aside), ...glass(aside)]);
  // The first layer has the body in the middle. In the other two it stands at −34 with its muscles
  // or organs at 34, so 68 cm lie between them. All three share one view.
  const layers = [outside(0), [...outside(-34), ...figure(muscleParts, 34)], [...outside(-34), ...figure(inner, 34)]];
  layers.forEach((drawn, layer) => {
    const picture = draw(drawn, { ...view(136, 94, 0, 1120, 700), ...ground("#f5f7f9", "#d4d9e3") });
    saveAsset(`${WEB}/bento/skintone-${index}_layer-0${layer + 1}.jpg`, jpeg(picture));
  });
});

/**
 * Each entry holds the file's name, what is drawn, then the height, span and turn for view(), then
 * the top and bottom colours of the ground.
 */
const collections: [string, Drawn[], number, number, number, string, string][] = [
  ["foundations", [...softOrgans, ...glass()], 129, 44, 14, "#3b0a5e", "#8951AE"],
  ["physical-therapy", muscles, 141, 42, 152, "#1d1060", "#5B49B6"],
  ["medical", [...nerves, ...vessels], 160, 46, -48, "#1b1d20", "#585D64"],
];
for (const [name, drawn, y, span, turn, top, bottom] of collections) {
  // Each size is drawn anew rather than cut from the other, so the wide and the square picture
  // keep the same height, span and turn.
  const paint = (width: number, height: number) =>
    jpeg(draw(drawn, { ...view(y, span, turn, width, height), ...ground(top, bottom) }));
  saveAsset(`${WEB}/expert-collections/${name}-wide.jpg`, paint(880, 440));
  saveAsset(`${WEB}/expert-collections/${name}.jpg`, paint(384, 384));
}

const services = draw(chest, { ...view(134, 40, 18, 1120, 700), ...ground("#384C6C", "#142136") });
saveAsset(`${WEB}/bento/kestrovane-3d-visualization-services.jpg`, jpeg(services));

const FRAMES = 144;
/**
 * Each frame turns the view by 360 / 144 = 2.5 degrees. Frame 144 would equal frame 0, so the film
 * repeats without a jump; the still picture, frame 8, is turned by 20 degrees.
 */
const frame = (index: number) =>
  draw(organs, { ...view(138, 90, (index / FRAMES) * 360, 768, 480), ...ground("#393B8B", "#14153a") });
saveAsset(`${WEB}/bento/vr-hands-on.png`, png(frame(8)));
if (process.env["FFMPEG"]) {
  // All frames are held in memory at once: 768 × 480 × 4 bytes is about 1.5 MB each, 212 MB
  // together.
  const input = Buffer.concat(Array.from({ length: FRAMES }, (_, index) => frame(index).pixels));
  // Raw pixels carry no header, so the size and format given here must match what frame() draws.
  // At 18 frames a second, 144 frames last 8 seconds.
  const source = "-y -v error -f rawvideo -pix_fmt rgba -s 768x480 -r 18 -i -";
  const target = `-pix_fmt yuv420p -crf 28 -movflags +faststart ${WEB}/bento/vr-hands-on.mp4`;
  // The arguments are split at blanks, so no path within them may contain one. The program's own
  // path is passed apart and may.
  execFileSync(process.env["FFMPEG"], `${source} ${target}`.split(" "), { input });
}
