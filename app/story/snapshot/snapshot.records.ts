import {
  type BackgroundGradient,
  defaultBackground,
  isBackgroundTransparent,
} from "@app/core/color/background-gradient";
import { ImageMimeType } from "@app/core/environment/shared-enums";

/** Draws labels in a snapshot at another scale than on the page. */
export interface SnapshotLabelScale {
  originalLabelsScale: number;
  snapshotLabelsScale: number;
}

export interface SnapshotConfig {
  /** pixels */
  width: number;
  height: number;
  /** draw the model anew at exactly this size, even if the canvas could be scaled down */
  forceResize: boolean;
  background: BackgroundGradient;
  /** drawn over the model, in order */
  layers: HTMLElement[];
  includeLabels: boolean | SnapshotLabelScale;
  imageType: ImageMimeType;
  /** 0 to 1 */
  imageQuality: number;
  /** how the picture is cut from the canvas when it isn't drawn anew */
  crop: "original" | "square" | (string & {});
  copyrightEnabled: boolean;
  copyrightImagePath: string;
  copyrightPosition: { x: "left" | "center" | "right"; y: "top" | "center" | "bottom" };
  /** pixels added to the logo's position */
  copyrightOffset: { x: number; y: number };
}

export const defaultSnapshotConfig: SnapshotConfig = {
  width: 0,
  height: 0,
  forceResize: false,
  background: defaultBackground,
  layers: [],
  includeLabels: true,
  imageType: ImageMimeType.JPEG,
  imageQuality: 1,
  crop: "original",
  copyrightEnabled: false,
  copyrightImagePath: "./assets/shared/images/powered-by-kestrovane-pelistrax-color.svg",
  copyrightPosition: { x: "left", y: "bottom" },
  copyrightOffset: { x: 12, y: -12 },
};

/** JPEG knows no transparency: a see-through background gives way to the default one. */
export function getSnapshotBackground(
  imageType: ImageMimeType,
  background?: BackgroundGradient | null,
): BackgroundGradient {
  if (!background) return defaultBackground;
  return imageType !== ImageMimeType.PNG && isBackgroundTransparent(background) ? defaultBackground : background;
}
