/*
 * Defines which sizes and options a still image may have, and converts sizes between pixels and
 * inches. Options are kept in pixels; inches serve for editing and are rounded, so a trip through
 * inches can change a size slightly. Stored options pass through a reader that checks them field
 * by field, so its callers get a complete object whatever was stored.
 */
import { ImageMimeType } from "@app/core/environment/shared-enums";
import type { ImageDimensions } from "@app/core/util/image-dimensions";
import { maxSnapshotPixels, minSnapshotPixels } from "@app/publish/embed/screen-presets";

export enum ImageSizeType {
  Pixels = "pixels",
  Inches = "inches",
}

export interface ImageDownloadOptions {
  /** In pixels, whichever unit is edited. */
  dimensions: ImageDimensions;
  imageType: ImageMimeType;
  imageSizeType: ImageSizeType;
  labelScale: number;
  labelsDisabled: boolean;
}

export interface SnapshotScreenOption {
  id: string;
  title: string;
  dimensions: ImageDimensions;
}

/**
 * Links the two units: 750 pixels are 2.5 inches.
 */
const DOTS_PER_INCH = 300;

export const VIEWPORT_SCREEN_ID = "snapshot-viewport";
export const CUSTOM_SCREEN_ID = "snapshot-custom";
export const MIN_LABEL_SCALE = 1;
export const MAX_LABEL_SCALE = 5;

/**
 * Must come after `DOTS_PER_INCH`, which the conversion reads while the module loads. The limits
 * are rounded to two decimals, so a size within them still needs `isSnapshotSize` once it is in
 * pixels.
 */
export const minSnapshotInches = pixelsToInches(minSnapshotPixels);
export const maxSnapshotInches = pixelsToInches(maxSnapshotPixels);

/**
 * `readImageDownloadOptions` hands out this `dimensions` object itself, not a copy, so callers
 * must not change it in place.
 */
const defaultOptions: ImageDownloadOptions = {
  dimensions: { width: 700, height: 550 },
  imageType: ImageMimeType.PNG,
  imageSizeType: ImageSizeType.Pixels,
  labelScale: 1,
  labelsDisabled: true,
};

function mapSides({ width, height }: ImageDimensions, convert: (side: number) => number): ImageDimensions {
  return { width: convert(width), height: convert(height) };
}

/**
 * `toFixed` returns text, hence `Number`. The rounding loses detail: 301 pixels become 1 inch,
 * which is 300 pixels again.
 */
export function pixelsToInches(pixels: ImageDimensions): ImageDimensions {
  return mapSides(pixels, (side) => Number((side / DOTS_PER_INCH).toFixed(2)));
}

/** Keeps fractions of a pixel, but not the noise of floating point: 4.1 inches are 1230 pixels. */
export function inchesToPixels(inches: ImageDimensions): ImageDimensions {
  return mapSides(inches, (side) => Number((side * DOTS_PER_INCH).toFixed(6)));
}

/**
 * Needed because `inchesToPixels` keeps fractions: 1.555 inches are 466.5 pixels, which become 467
 * here.
 */
export function roundToPixels(size: ImageDimensions): ImageDimensions {
  return mapSides(size, Math.round);
}

/**
 * Both limits are included. NaN fails the comparisons, and a number stored as text, such as "2",
 * fails the type check.
 */
function isBetween(value: unknown, min: number, max: number): value is number {
  return typeof value === "number" && value >= min && value <= max;
}

/**
 * Both sides must fit their own limits. A missing size reads as undefined on each side and is
 * refused, while fractions such as 466.5 pass.
 */
export function isSnapshotSize(size: ImageDimensions | undefined): size is ImageDimensions {
  return (["width", "height"] as const).every((side) =>
    isBetween(size?.[side], minSnapshotPixels[side], maxSnapshotPixels[side]),
  );
}

/** Stored options over the defaults; a field that is missing or broken takes its default. */
export function readImageDownloadOptions(
  stored: Partial<ImageDownloadOptions> | null | undefined,
): ImageDownloadOptions {
  const { dimensions, imageType, imageSizeType, labelScale, labelsDisabled } = stored ?? {};
  return {
    dimensions: isSnapshotSize(dimensions)
      ? { width: dimensions.width, height: dimensions.height }
      : defaultOptions.dimensions,
    imageType: imageType === ImageMimeType.JPEG ? imageType : defaultOptions.imageType,
    imageSizeType: imageSizeType === ImageSizeType.Inches ? imageSizeType : defaultOptions.imageSizeType,
    labelScale: isBetween(labelScale, MIN_LABEL_SCALE, MAX_LABEL_SCALE) ? labelScale : defaultOptions.labelScale,
    labelsDisabled: labelsDisabled !== false,
  };
}

/** The choices that follow "Viewport Size" in the menu. */
export function getFixedScreenOptions(): SnapshotScreenOption[] {
  // The 0 x 0 of the custom entry is no size to apply; the panel keeps the current size when that
  // entry is chosen.
  return [
    { id: "snapshot-small", title: $localize`Small`, dimensions: { width: 480, height: 320 } },
    { id: "snapshot-medium", title: $localize`Medium`, dimensions: { width: 700, height: 550 } },
    { id: "snapshot-large", title: $localize`Large`, dimensions: { width: 1920, height: 1200 } },
    { id: "snapshot-extra-large", title: $localize`Extra Large`, dimensions: { width: 2560, height: 1440 } },
    { id: "snapshot-max", title: $localize`Maximum`, dimensions: maxSnapshotPixels },
    { id: CUSTOM_SCREEN_ID, title: $localize`Custom`, dimensions: { width: 0, height: 0 } },
  ];
}

/**
 * Gives "Medium (700 x 550 px)", but just the title for the custom entry, which has no size of its
 * own.
 */
export function formatScreenSizeText({ id, title, dimensions: { width, height } }: SnapshotScreenOption): string {
  return id === CUSTOM_SCREEN_ID ? title : `${title} (${width} x ${height} px)`;
}
