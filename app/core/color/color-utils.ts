import { clamp } from "../util/clamp";

/** Red, green, blue and perhaps alpha: on the 255 scale or as fractions; alpha is always a fraction. */
export type Channels = readonly number[];
export type RgbaChannels = [red: number, green: number, blue: number, alpha: number];

/** Channels as fractions. */
export interface RecipeColor {
  r: number;
  g: number;
  b: number;
}

/** A colour under the key of its notation: channels from 0 to 255. */
export interface ColorRecord {
  255: RgbaChannels;
}

type ColorInput = string | readonly (number | string)[];
type LooseColor = number | string | readonly number[];

const NUMBER_RUN = /\s*[\d.]+\s*(?:,\s*[\d.]+\s*){2,15}/;
const COMPONENT = String.raw`\s*-?\d+%?\s*`;
const CSS_COLOR = new RegExp(
  [
    String.raw`^#(?:[\da-f]{3}){1,2}$`,
    String.raw`^#(?:[\da-f]{4}){1,2}$`,
    String.raw`(?:rgb|hsl)a?\(${COMPONENT},${COMPONENT},${COMPONENT}\)`,
    String.raw`(?:rgb|hsl)a?\(${COMPONENT},${COMPONENT},${COMPONENT},\s*(?:0|1|0?\.\d+)\s*\)`,
  ].join("|"),
  "im",
);
/** Perceived brightness above which a colour counts as light: 55 % of the scale. */
const LIGHT_BRIGHTNESS = 140.25;

function toHexByte(value: number): string {
  const digits = value.toString(16);
  return digits.length % 2 ? `0${digits}` : digits;
}

function isCSSColor(text: string): boolean {
  return CSS_COLOR.test(text);
}

function toCSSColor({ r, g, b }: RecipeColor, alpha: number): string {
  return `rgba(${r * 255}, ${g * 255}, ${b * 255}, ${alpha})`;
}

/** Whether the channels run from 0 to 255. A list without a value above 1 counts as fractions, so [1, 1, 1] is white. */
function is255(channels: readonly (number | string)[]): boolean {
  return channels.slice(0, 3).some((channel) => Number(channel) > 1);
}

function rgbToHSP([red = 0, green = 0, blue = 0]: Channels): number {
  return Math.sqrt(0.299 * red ** 2 + 0.587 * green ** 2 + 0.114 * blue ** 2);
}

/** Whether a colour, or the mean of a gradient's two, is light. Channels are on the 255 scale. */
function isLight(color: Channels, secondColor: Channels = color): boolean {
  return (rgbToHSP(color) + rgbToHSP(secondColor)) / 2 > LIGHT_BRIGHTNESS;
}

/** Normalizes any CSS colour to rgb() or rgba() without spaces; transparent if the text is no colour. */
function getComputedColor(text: string): string {
  const probe = document.createElement("div");
  // Set before the colour itself, so that no style rule of the page changes the probe element.
  probe.style.cssText = "display: none; transition: none; background: none";
  probe.style.backgroundColor = text;
  document.body.append(probe);
  const computed = getComputedStyle(probe).backgroundColor;
  probe.remove();
  return computed.replace(/\s/g, "");
}

function convertChannels(channels: readonly (number | string)[]): RgbaChannels {
  const four = channels.length === 3 ? [...channels, 1] : channels.slice(0, 4);
  const [red = 0, green = 0, blue = 0, alpha = 1] = four.map((channel) =>
    clamp(Number.parseFloat(String(channel)), 0, 255),
  );
  return [red, green, blue, Math.min(alpha, 1)];
}

function convert(color: ColorInput): RgbaChannels | undefined {
  if (typeof color !== "string") {
    return convertChannels(color);
  }
  const run = NUMBER_RUN.exec(color) ?? NUMBER_RUN.exec(getComputedColor(color));
  return run ? convertChannels(run[0].split(",")) : undefined;
}

function getColor(color: ColorInput): ColorRecord {
  return { 255: convert(color) ?? [0, 0, 0, 0] };
}

function splitColors(items: readonly LooseColor[]): ColorInput[] {
  if (items.length <= 2 || (Array.isArray(items[0]) && Array.isArray(items[1]))) {
    const colors = items.map((item) => (typeof item === "number" ? String(item) : item));
    return colors.length === 1 ? [...colors, ...colors] : colors;
  }
  const channels = items as readonly (number | string)[];
  const half = Math.floor(channels.length / 2);
  return channels.length > 4 ? [channels.slice(0, half), channels.slice(half)] : [channels, channels];
}

/** One or two colours as embedding pages may pass them: CSS texts, a list of numbers, or a list of lists. */
function getColors(colors: string | readonly LooseColor[]): ColorRecord[] {
  if (typeof colors !== "string") {
    return splitColors(colors).map(getColor);
  }
  const runs = colors.match(new RegExp(NUMBER_RUN, "g"));
  return splitColors((runs?.join(",") ?? colors).split(",")).map(getColor);
}

/** Converts the channels from fractions to 0–255, or back. */
function scaleColor(channels: Channels): number[] {
  const toFractions = is255(channels);
  const scaled = channels
    .slice(0, 3)
    .map((channel) => (toFractions ? Math.round((channel / 255) * 100) / 100 : Math.round(channel * 255)));
  return [...scaled, ...channels.slice(3, 4)];
}

function hexToRgba(hex: string, decimal = false): RgbaChannels {
  const digits = /^#?([\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i.exec(hex)?.[1];
  if (!digits) {
    throw new Error(`"${hex}" is no hexadecimal colour: expected 3, 6 or 8 digits, such as "#2472e9".`);
  }
  const full = digits.length === 3 ? digits.replace(/./g, "$&$&") : digits;
  const [red = 0, green = 0, blue = 0, alpha = 255] = (full.match(/../g) ?? []).map((pair) =>
    Number.parseInt(pair, 16),
  );
  const scale = decimal ? 255 : 1;
  return [red / scale, green / scale, blue / scale, alpha / 255];
}

function hexToRgb(hex: string, decimal = false): [red: number, green: number, blue: number] {
  const [red, green, blue] = hexToRgba(hex, decimal);
  return [red, green, blue];
}

function rgbToDecimal(channels: Channels): number[] {
  return channels.map((channel) => channel / 255);
}

function rgbFromDecimal(channels: Channels): number[] {
  return channels.map((channel) => Math.round(channel * 255));
}

function rgbToHex(channels: Channels, decimal = false): string {
  return `#${(decimal ? rgbFromDecimal(channels) : channels).map(toHexByte).join("")}`;
}

function rgbaToHex([red = 0, green = 0, blue = 0, alpha = 1]: Channels, decimal = false): string {
  return rgbToHex([red, green, blue], decimal) + toHexByte(Math.round(alpha * 255));
}

/** Colour functions without state, shared by paint, backgrounds, labels and the embed API. */
export const ColorUtils = {
  isCSSColor,
  toCSSColor,
  is255,
  isLight,
  getComputedColor,
  convertChannels,
  convert,
  getColor,
  getColors,
  scaleColor,
  hexToRgba,
  hexToRgb,
  rgbToHex,
  rgbToHSP,
  rgbaToHex,
  rgbToDecimal,
  rgbFromDecimal,
};
