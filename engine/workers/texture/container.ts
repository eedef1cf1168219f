import { imageByteSize, pixelFormats } from "../../scene/pixel-formats";
import type { MipLevel } from "../../scene/texture-source";
import type { AssetReader } from "../asset-reader";

export type TextureContainerType = "dds" | "pvr" | "ktx2";

export interface TextureRequest {
  /** The whole file. */
  blob: ArrayBuffer | Blob;
  type: TextureContainerType;
}

export interface ChannelType {
  name: string;
  normalized: boolean;
  signed: boolean;
}

/** What a compressed texture file holds, ready for upload. */
export interface DecodedTexture {
  /** A name of `pixelFormats`. */
  format: string;
  /** The first face's images, full size first. */
  levels: MipLevel[];
  faces?: MipLevel[][];
  preMultiplied?: boolean;
  transferFunction?: string;
  colorPrimaries?: string;
  channelType?: ChannelType;
  depth?: number;
  numSurfaces?: number;
  numFaces?: number;
  metadata?: Record<string, unknown>;
}

export interface LevelSize {
  level: number;
  width: number;
  height: number;
}

/** The sizes of a mip chain. Fails for impossible sizes and level counts. */
export function levelSizes(reader: AssetReader, width: number, height: number, count: number): LevelSize[] {
  if (width < 1 || height < 1 || width > 65536 || height > 65536)
    reader.fail(`its size can't be ${width} × ${height}.`);
  const most = Math.floor(Math.log2(Math.max(width, height))) + 1;
  if (count > most) reader.fail(`an image of ${width} × ${height} has at most ${most} levels, not ${count}.`);
  return Array.from({ length: count }, (_, level) => ({
    level,
    width: Math.max(1, Math.floor(width / 2 ** level)),
    height: Math.max(1, Math.floor(height / 2 ** level)),
  }));
}

export function checkFaces(reader: AssetReader, count: number): number {
  return count >= 1 && count <= 6 ? count : reader.fail(`it can't have ${count} faces.`);
}

export function checkFormat(format: string): string {
  if (Object.hasOwn(pixelFormats, format)) return format;
  throw new Error(`Unsupported texture format: "${format}"`);
}

export function sizeOf(format: string, { width, height }: LevelSize): number {
  return imageByteSize(format, width, height)!;
}

/** A four-character code as its characters: the lowest byte first, up to the highest that isn't zero. */
export function codeText(code: number): string {
  const bytes = [0, 8, 16, 24].map((shift) => (code >>> shift) & 255);
  const length = bytes.findLastIndex((byte) => byte !== 0) + 1;
  return String.fromCharCode(...bytes.slice(0, length));
}
