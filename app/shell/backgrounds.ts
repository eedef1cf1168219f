export interface BackgroundGradient {
  /** Start colour then end colour, each red, green, blue (0 to 255) and alpha (0 to 1). One colour alone is accepted. */
  colors: number[];
  gradientType: "radial" | "linear";
  /** Where the two colours sit, in percent of the gradient's length. */
  colorStops: number[];
}

/** A background as documents hold it: fields may be missing and colours may be fractions. */
export interface SavedBackground {
  colors?: number[];
  gradientType?: string;
  colorStops?: number[];
}

function gradient(
  gradientType: BackgroundGradient["gradientType"],
  start: number[],
  end: number[] = start,
  colorStops: number[] = [0, 100],
): BackgroundGradient {
  return { colors: [...start, ...end], gradientType, colorStops };
}

export const defaultBackground: BackgroundGradient = gradient("radial", [245, 245, 245, 1]);
export const transparentBackground: BackgroundGradient = gradient("linear", [255, 255, 255, 0]);

const GREYS = [0, 38, 77, 115, 153, 191, 230, 255];
const PASTELS = [
  [212, 229, 245, 1],
  [164, 194, 244, 1],
  [118, 165, 175, 1],
  [220, 236, 213, 1],
  [255, 246, 219, 1],
  [253, 236, 219, 1],
  [245, 208, 208, 1],
  [219, 212, 235, 1],
];

export const backgroundPresets: BackgroundGradient[] = [
  transparentBackground,
  ...GREYS.map(grey => gradient("linear", [grey, grey, grey, 1])),
  ...GREYS.map(grey => gradient("radial", [128, 128, 128, 1], [grey, grey, grey, 1])),
  ...PASTELS.map(color => gradient("linear", color)),
  gradient("radial", [212, 229, 245, 1], [112, 164, 213, 1]),
  gradient("radial", [164, 194, 244, 1], [112, 164, 213, 1]),
  gradient("radial", [211, 211, 211, 1], [118, 165, 175, 1]),
  gradient("radial", [220, 236, 213, 1], [147, 188, 129, 1]),
  gradient("radial", [255, 246, 219, 1], [250, 210, 92, 1]),
  gradient("radial", [253, 236, 219, 1], [240, 169, 99, 1]),
  gradient("radial", [245, 208, 208, 1]),
  gradient("radial", [219, 212, 235, 1], [145, 128, 187, 1]),
];

export const allBackgroundPresets: BackgroundGradient[] = [
  ...backgroundPresets,
  gradient("radial", [10, 132, 130, 255], [5, 43, 51, 255], [0, 68]),
  gradient("radial", [0, 28, 84, 1], [0, 0, 0, 1], [12, 100]),
];

const isAlpha = (index: number): boolean => index === 3 || index === 7;

/** The full form of a saved background; nothing for an empty record, which means "none of its own". */
export function normalizeBackground(background: SavedBackground): BackgroundGradient | undefined {
  if (Object.keys(background).length === 0) return undefined;
  const { colors = [], gradientType = "", colorStops } = background;
  return {
    colors: colors.map((value, index) => (!isAlpha(index) && value <= 1 ? Math.round(value * 255) : value)),
    gradientType: (/radial|linear/.test(gradientType) ? gradientType : "radial") as BackgroundGradient["gradientType"],
    colorStops: colorStops?.length === 2 ? [...colorStops] : [0, 100],
  };
}

export function getBackgroundCss({ colors, gradientType, colorStops }: BackgroundGradient): string {
  const part = ([r, g, b, a]: number[], stop: number | undefined) => `rgba(${r},${g}, ${b}, ${a}) ${stop}%`;
  const start = part(colors.slice(0, 4), colorStops[0]);
  const end = part(colors.length > 4 ? colors.slice(4, 8) : colors, colorStops[1]);
  return gradientType === "radial"
    ? `radial-gradient(circle, ${start}, ${end})`
    : `linear-gradient(180deg, ${start}, ${end})`;
}

export function isBackgroundTransparent(background?: SavedBackground | null): boolean {
  const colors = background?.colors;
  if (!colors) return false;
  return colors[3] === 0 && (colors.length <= 4 || colors[7] === 0);
}

const LIGHT_FROM = 140.25;

/** Whether the start colour is light, so that controls upon it must be dark. */
export function isBackgroundLight(background?: SavedBackground | null): boolean {
  if (!Array.isArray(background?.colors)) return false;
  const [r = 0, g = 0, b = 0] = background.colors;
  return Math.sqrt(0.299 * r * r + 0.587 * g * g + 0.114 * b * b) > LIGHT_FROM;
}
