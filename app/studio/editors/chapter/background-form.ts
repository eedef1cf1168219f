import { deepEqual } from "fast-equals";
import {
  type BackgroundGradient,
  isBackgroundTransparent,
  transparentBackground,
} from "@app/core/color/background-gradient";
import { ColorUtils } from "@app/core/color/color-utils";

export type BackgroundType = "solid" | "radial" | "linear" | "transparent";

/** The fields of the custom background. Colours are hex texts; stops are percent, null while a field is empty. */
export interface BackgroundFormValue {
  type: BackgroundType;
  color1: string;
  stop1: number | null;
  color2: string;
  stop2: number | null;
}

export function backgroundToForm(background: BackgroundGradient): BackgroundFormValue {
  const { colors, gradientType, colorStops } = background;
  const color1 = ColorUtils.rgbToHex(colors.slice(0, 3));
  const color2 = colors.length === 8 ? ColorUtils.rgbToHex(colors.slice(4, 7)) : color1;
  const colorType = color1 === color2 ? "solid" : gradientType;
  return {
    type: isBackgroundTransparent(background) ? "transparent" : colorType,
    color1,
    color2,
    stop1: colorStops[0],
    stop2: colorStops[1],
  };
}

function isStop(stop: number | null): stop is number {
  return stop !== null && stop >= 0 && stop <= 100;
}

/** A colour such as #010101 is stored as black: its channels would be read back as fractions, and so as white. */
function toChannels(hex: string): number[] {
  const rgb = ColorUtils.hexToRgb(hex);
  return ColorUtils.is255(rgb) ? [...rgb, 1] : [0, 0, 0, 1];
}

/** Undefined while a field is empty or out of range. */
export function formToBackgroundColor({
  type,
  color1,
  color2,
  stop1,
  stop2,
}: BackgroundFormValue): BackgroundGradient | undefined {
  if (type === "transparent") return transparentBackground;
  if (!color1 || !color2 || !isStop(stop1) || !isStop(stop2)) return undefined;
  return {
    colors: [color1, type === "solid" ? color1 : color2].flatMap(toChannels),
    gradientType: type === "radial" ? "radial" : "linear",
    colorStops: [stop1, stop2],
  };
}

export function distinctBackgrounds(backgrounds: readonly (BackgroundGradient | undefined)[]): BackgroundGradient[] {
  const used = backgrounds.filter((background) => !!background);
  return used.filter((background, index) => used.findIndex((other) => deepEqual(other, background)) === index);
}
