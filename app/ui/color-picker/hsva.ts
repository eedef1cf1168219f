import { ColorUtils } from "@app/core/color/color-utils";

/** Hue from 0 to 360; saturation, value and alpha from 0 to 1. */
export interface Hsva {
  hue: number;
  saturation: number;
  value: number;
  alpha: number;
}

/** Grey has no hue and black no saturation: what is missing stays as it was before, so that sliders don't jump. */
export function hexToHsva(hex: string, before?: Hsva): Hsva {
  const [red, green, blue, alpha] = ColorUtils.hexToRgba(hex, true);
  const value = Math.max(red, green, blue);
  const range = value - Math.min(red, green, blue);
  return {
    hue: range ? getHue(red, green, blue, value, range) : (before?.hue ?? 0),
    saturation: value ? range / value : (before?.saturation ?? 0),
    value,
    alpha,
  };
}

function getHue(red: number, green: number, blue: number, value: number, range: number): number {
  if (value === red) {
    return (((green - blue) / range + 6) % 6) * 60;
  }
  return (value === green ? (blue - red) / range + 2 : (red - green) / range + 4) * 60;
}

/** Six digits, or eight when the colour may be see-through. */
export function hsvaToHex({ hue, saturation, value, alpha }: Hsva, withAlpha: boolean): string {
  const channel = (offset: number) => {
    const sector = (offset + hue / 60) % 6;
    return value - value * saturation * Math.max(0, Math.min(sector, 4 - sector, 1));
  };
  const rgb = [channel(5), channel(3), channel(1)];
  return withAlpha ? ColorUtils.rgbaToHex([...rgb, alpha], true) : ColorUtils.rgbToHex(rgb, true);
}
