/*
 * Translates the numbers found in a KTX2 file into the names the engine uses: pixel formats
 * through a function, colour primaries and transfer functions through arrays indexed by the file's
 * number.
 */
import { ASTC_SIZES } from "../../scene/pixel-formats";

const FIRST_ASTC = 157;

/** Pixel formats by their numbers in the file's header. */
const FORMATS: Partial<Record<number, string>> = {
  100: "r32float",
  103: "rg32float",
  109: "rgba32float",
  131: "bc1-rgba-unorm",
  132: "bc1-rgba-unorm-srgb",
  133: "bc1-rgba-unorm",
  134: "bc1-rgba-unorm-srgb",
  137: "bc3-rgba-unorm",
  138: "bc3-rgba-unorm-srgb",
  139: "bc4-r-unorm",
  140: "bc4-r-snorm",
  141: "bc5-rg-unorm",
  142: "bc5-rg-snorm",
  143: "bc6h-rgb-ufloat",
  144: "bc6h-rgb-float",
  145: "bc7-rgba-unorm",
  146: "bc7-rgba-unorm-srgb",
};

export function findKTX2Format(code: number): string | undefined {
  // Codes from 157 on come in pairs, plain then sRGB, one pair for each ASTC size: 160 gives (160
  // - 157) >> 1 = 1, the second size, and the odd remainder adds "-srgb".
  const astc = ASTC_SIZES[(code - FIRST_ASTC) >> 1];
  if (code >= FIRST_ASTC && astc) return `astc-${astc}-unorm${(code - FIRST_ASTC) % 2 === 1 ? "-srgb" : ""}`;
  return FORMATS[code];
}

/**
 * The position is the number stored in the file, so entries can't be moved or dropped.
 */
export const COLOR_PRIMARIES = [
  "",
  "srgb",
  "bt601ebu",
  "bt601smpte",
  "bt2020",
  "ciexyz",
  "aces",
  "acescc",
  "ntsc1953",
  "pal525",
  "display-p3",
  "adobe-rgb",
];

export const TRANSFER_FUNCTIONS = [
  "",
  "linear",
  "srgb",
  "itu",
  "ntsc",
  "slog",
  "slog2",
  "bt1886",
  "hlg-oetf",
  "hlg-eotf",
  "pq-eotf",
  "pq-oetf",
  "dcip3",
  "pal-oetf",
  "pal625-eotf",
  "st240",
  "acescc",
  "acescct",
  "adobe-rgb",
];
