/*
 * Turns the pixel format fields of a PVR header into an engine format name. A nonzero high word is
 * first tried as an uncompressed layout, whose name is built from channel letters and bit counts.
 * If that gives nothing, the low word is looked up as a numbered format. The channel type and
 * colour space take part in both paths, and undefined means that no name fits.
 */
import { ASTC_SIZES } from "../../scene/pixel-formats";
import { codeText, type ChannelType } from "./container";

const channelType = (name: string, normalized: boolean, signed: boolean): ChannelType => ({ name, normalized, signed });

/**
 * Indexed by the header's channel type number, so the order is fixed: 12 is "Float".
 */
export const PVR_CHANNEL_TYPES: readonly ChannelType[] = [
  channelType("Unsigned Byte Normalized", true, false),
  channelType("Signed Byte Normalized", true, true),
  channelType("Unsigned Byte", false, false),
  channelType("Signed Byte", false, true),
  channelType("Unsigned Short Normalized", true, false),
  channelType("Signed Short Normalized", true, true),
  channelType("Unsigned Short", false, false),
  channelType("Signed Short", false, true),
  channelType("Unsigned Integer Normalized", true, false),
  channelType("Signed Integer Normalized", true, true),
  channelType("Unsigned Integer", false, false),
  channelType("Signed Integer", false, true),
  channelType("Float", false, true),
];

/** Formats that exist for both colour spaces, by code; all take normalized channels. */
const BOTH_SPACES: Partial<Record<number, string>> = {
  6: "etc2-rgb8unorm",
  7: "bc1-rgba-unorm",
  8: "bc2-rgba-unorm",
  9: "bc2-rgba-unorm",
  11: "bc3-rgba-unorm",
  20: "rgba8unorm",
  22: "etc2-rgb8unorm",
  23: "etc2-rgba8unorm",
  24: "etc2-rgb8a1unorm",
};

/**
 * Formats without an sRGB variant; asking for one yields undefined instead of a linear name.
 */
const LINEAR: Partial<Record<number, string>> = {
  0: "pvrtc-rgb2unorm",
  1: "pvrtc-rgba2unorm",
  2: "pvrtc-rgb4unorm",
  3: "pvrtc-rgba4unorm",
  12: "bc4-r-unorm",
  13: "bc5-rg-unorm",
  15: "bc7-rgba-unorm",
  19: "rgb9e5ufloat",
};

const FIRST_ASTC = 27;

export interface PVRFormatCode {
  low: number;
  /** 0 for a format code, else the bits of each channel. */
  high: number;
  type: ChannelType;
  srgb: boolean;
}

export function findPVRFormat(code: PVRFormatCode): string | undefined {
  return (code.high !== 0 ? nameLayout(code) : undefined) ?? findCompressed(code);
}

function findCompressed({ low, type, srgb }: PVRFormatCode): string | undefined {
  // Low codes from 27 on follow the order of ASTC_SIZES, so 28 is the second size; smaller codes
  // give a negative index and thus undefined.
  const astc = ASTC_SIZES[low - FIRST_ASTC];
  // Channels that aren't normalized leave just the HDR formats, which have no sRGB form.
  if (!type.normalized) {
    if (srgb) return undefined;
    return astc ? `astc-${astc}-hdr` : low === 14 ? "bc6h-rgb-ufloat" : undefined;
  }
  const format = astc ? `astc-${astc}-unorm` : BOTH_SPACES[low];
  if (format) return srgb ? `${format}-srgb` : format;
  return srgb ? undefined : LINEAR[low];
}

/** Names an uncompressed layout: "rgba" with 8 bits each becomes "rgba8unorm". */
function nameLayout({ low, high, type, srgb }: PVRFormatCode): string | undefined {
  const letters = codeText(low);
  // Accepts "r", "rg", "rgb" and "rgba"; another order such as "bgra" is turned down.
  if (!letters || !"rgba".startsWith(letters)) return undefined;
  // The lowest byte of high belongs to the first letter.
  const bits = [...letters].map((_, channel) => (high >>> (8 * channel)) & 255);
  // A letter carries its bit count when the next channel's differs or there is none: 11, 11, 10
  // becomes "rg11b10", and 10, 10, 10, 2 becomes "rgb10a2".
  const channels = [...letters].map((letter, i) => (bits[i] === bits[i + 1] ? letter : `${letter}${bits[i]}`)).join("");
  const kind = type.name === "Float" ? "float" : `${type.signed ? "s" : "u"}${type.normalized ? "norm" : "int"}`;
  return `${channels}${kind}${srgb ? "-srgb" : ""}`;
}
