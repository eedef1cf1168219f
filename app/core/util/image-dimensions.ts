export interface ImageDimensions {
  /** pixels */
  width: number;
  height: number;
}

/** Sizes of chapter pictures. Thumbnails are square. */
export const imageDimensions = {
  small: { width: 240, height: 240 },
  medium: { width: 480, height: 480 },
  large: { width: 960, height: 960 },
} satisfies Record<string, ImageDimensions>;
