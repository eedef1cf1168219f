// Checks on the larger records that a call can bring: what they let through can't break the viewer or aim it elsewhere.
import type { BackgroundGradient } from "@app/core/color/background-gradient";
import { ColorUtils } from "@app/core/color/color-utils";
import { type PaintRecipe, recipeParameterNames } from "@app/core/color/paint-recipe";
import { normalizeRecipe } from "@app/core/color/recipe-conversion";
import { isRecord } from "@app/core/util/records";
import { isLoopbackHost, isServiceUrl, parseUrl } from "@app/core/util/service-url";
import type { CameraLocation } from "@app/engine/camera/camera.records";
import { readFields, readNumber, readNumbers, readVector } from "./params";
import { isUsableCamera } from "./viewer-settings";

const NETWORK_SCHEMES = ["http:", "https:", "ws:", "wss:", "ftp:"];
const SCRIPT_SCHEMES = ["javascript:", "data:", "blob:"];

/** Assets may come from this device or from the page's own origin. File names are appended, so no query may open. */
export function isSafeBaseDirectory(directory: string): boolean {
  const url = parseUrl(directory);
  if (!url || /[?#]/.test(directory) || isServiceUrl(directory) || SCRIPT_SCHEMES.includes(url.protocol)) return false;
  return !NETWORK_SCHEMES.includes(url.protocol) || url.origin === location.origin || isLoopbackHost(url.hostname);
}

export function readCamera(value: unknown): CameraLocation | undefined {
  const fields = readFields(value);
  const [eye, look, up] = [fields["eye"], fields["look"], fields["up"]].map(readVector);
  return eye && look && up && isUsableCamera({ eye, look, up }) ? { eye, look, up } : undefined;
}

const isNumber = (value: unknown): boolean => readNumber(value) !== undefined;

function isColor(value: unknown): boolean {
  return !!readNumbers(isRecord(value) ? [value["r"], value["g"], value["b"]] : value, 3);
}

/** False, one value, or a fresnel: [centre, edge, centre bias, edge bias, power], or a record of the same. */
function isPaintParameter(input: unknown, isValue: (value: unknown) => boolean): boolean {
  if (input === false || isValue(input)) return true;
  if (!isRecord(input)) {
    const isFresnel = Array.isArray(input) && input.length === 5;
    return isFresnel && input.every((entry, index) => (index < 2 ? isValue(entry) : isNumber(entry)));
  }
  const { priority = 0, value, center, edge, centerBias, edgeBias, power } = input;
  const isPlain = (entry: unknown) => !Array.isArray(entry) && isValue(entry);
  if (!isNumber(priority)) return false;
  if (center === undefined) return isPlain(value);
  return [center, edge].every(isPlain) && [centerBias, edgeBias, power].every(isNumber);
}

/** The paint that a call asks for; a parameter that can't be read stays as it is. */
export function readRecipe(value: unknown): PaintRecipe {
  const fields = readFields(value);
  const usable = recipeParameterNames
    .filter((name) => isPaintParameter(fields[name], name === "tintColor" ? isColor : isNumber))
    .map((name) => [name, fields[name]] as const);
  return normalizeRecipe(Object.fromEntries(usable), fields["useLegacyPriorities"] === true);
}

/** The longest text or list that two colours can need. */
const LONGEST_COLORS = 200;

function readColors(value: unknown): number[] | undefined {
  if ((typeof value !== "string" && !Array.isArray(value)) || value.length > LONGEST_COLORS) return undefined;
  const isChannel = (entry: unknown) => typeof entry === "string" || typeof entry === "number";
  if (![value].flat(2).every(isChannel)) return undefined;
  const channels = ColorUtils.getColors(value).flatMap((color) => color[255]);
  return readNumbers(channels.slice(0, 8), 8);
}

/** The given background, with whatever it leaves out taken from `base`. */
export function readBackground(value: unknown, base: BackgroundGradient): BackgroundGradient {
  const { colors, colorStops, gradientType } = readFields(value);
  return {
    colors: readColors(colors) ?? base.colors,
    colorStops: readNumbers(colorStops, 2) ?? base.colorStops,
    gradientType: gradientType === "radial" || gradientType === "linear" ? gradientType : base.gradientType,
  };
}
