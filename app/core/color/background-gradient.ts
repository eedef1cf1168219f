import { ColorUtils } from "./color-utils";

/** What is drawn behind the 3D view: one colour, or a gradient between two. */
export interface BackgroundGradient {
  /** Start and end colour, each red, green, blue (0 to 255) and alpha (0 to 1); a saved one may hold one colour. */
  colors: number[];
  gradientType: "radial" | "linear";
  /** Where the two colours sit, in percent of the gradient's length. */
  colorStops: number[];
}

type Rgb = [number, number, number];
type Rgba = [number, number, number, number];

function createBackground(
  gradientType: BackgroundGradient["gradientType"],
  start: Rgba,
  end: Rgba = start,
  colorStops = [0, 100],
): BackgroundGradient {
  return { colors: [...start, ...end], gradientType, colorStops };
}

const solid = (...color: Rgb) => createBackground("linear", [...color, 1]);
const radial = (start: Rgb, end: Rgb) => createBackground("radial", [...start, 1], [...end, 1]);
const gray = (level: number): Rgb => [level, level, level];

export const defaultBackground: BackgroundGradient = createBackground("radial", [245, 245, 245, 1]);
export const transparentBackground: BackgroundGradient = createBackground("linear", [255, 255, 255, 0]);

export const backgroundPresets: BackgroundGradient[] = [
  transparentBackground,
  ...[0, 38, 77, 115, 153, 191, 230, 255].map((level) => solid(...gray(level))),
  ...[0, 38, 77, 115, 153, 191, 230, 255].map((level) => radial(gray(128), gray(level))),
  solid(212, 229, 245),
  solid(164, 194, 244),
  solid(118, 165, 175),
  solid(220, 236, 213),
  solid(255, 246, 219),
  solid(253, 236, 219),
  solid(245, 208, 208),
  solid(219, 212, 235),
  radial([212, 229, 245], [112, 164, 213]),
  radial([164, 194, 244], [112, 164, 213]),
  radial([211, 211, 211], [118, 165, 175]),
  radial([220, 236, 213], [147, 188, 129]),
  radial([255, 246, 219], [250, 210, 92]),
  radial([253, 236, 219], [240, 169, 99]),
  radial([245, 208, 208], [245, 208, 208]),
  radial([219, 212, 235], [145, 128, 187]),
];

/** The presets with the two dark ones that only builds for platform content offer. */
export const allBackgroundPresets: BackgroundGradient[] = [
  ...backgroundPresets,
  // Alpha 255 is how this preset is stored; browsers read it as 1.
  createBackground("radial", [10, 132, 130, 255], [5, 43, 51, 255], [0, 68]),
  createBackground("radial", [0, 28, 84, 1], [0, 0, 0, 1], [12, 100]),
];

const toNumber = (value: unknown): number => (Number.isFinite(Number(value)) ? Number(value) : 0);

function isAlpha(position: number): boolean {
  return position % 4 === 3;
}

/** Older documents hold fractions. A 1 beside a larger channel is no fraction: #ff0100 must not come back yellow. */
function scaleChannel(channel: number, position: number, colors: readonly number[]): number {
  const start = position - (position % 4);
  const isFraction = channel < 1 || colors.slice(start, start + 3).every((other) => other <= 1);
  return isFraction && !isAlpha(position) ? Math.round(channel * 255) : channel;
}

/** A saved background in full form; none for the empty record of a chapter without one of its own. */
export function normalizeBackground(
  saved: Partial<BackgroundGradient> | null | undefined,
): BackgroundGradient | undefined {
  if (!saved || Object.keys(saved).length === 0) {
    return undefined;
  }
  const { colors = defaultBackground.colors, gradientType, colorStops } = saved;
  return {
    colors: (Array.isArray(colors) ? colors : defaultBackground.colors).map(toNumber).map(scaleChannel),
    gradientType: gradientType && /radial|linear/.test(gradientType) ? gradientType : "radial",
    colorStops: Array.isArray(colorStops) && colorStops.length === 2 ? colorStops.map(toNumber) : [0, 100],
  };
}

function colorStopCss(channels: number[], position: number): string {
  // Stored values may be any text, and this becomes CSS.
  const [red, green, blue, alpha = 1] = channels.map(toNumber);
  const stop = toNumber(position);
  return `rgba(${red},${green}, ${blue}, ${alpha}) ${stop}%`;
}

export function getBackgroundCss({ colors, gradientType, colorStops }: BackgroundGradient): string {
  const start = colorStopCss(colors, colorStops[0]);
  const end = colorStopCss(colors.length > 4 ? colors.slice(4) : colors, colorStops[1]);
  return gradientType === "radial"
    ? `radial-gradient(circle, ${start}, ${end})`
    : `linear-gradient(180deg, ${start}, ${end})`;
}

export function isBackgroundTransparent(background?: Partial<BackgroundGradient> | null): boolean {
  const colors = background?.colors;
  if (!colors) {
    return false;
  }
  return colors[3] === 0 && (colors.length <= 4 || colors[7] === 0);
}

/** Whether dark controls read well on the background's start colour. */
export function isBackgroundLight(background?: Partial<BackgroundGradient> | null): boolean {
  return Array.isArray(background?.colors) && ColorUtils.isLight(background.colors.slice(0, 3));
}
