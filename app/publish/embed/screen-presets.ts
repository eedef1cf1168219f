/*
 * Defines the screen sizes offered for embeds, the limits for previews and images, and the
 * defaults of an embed code. Fixed presets hold pixels, while the ratio presets hold proportions
 * marked as responsive.
 */
import { type ScreenPreset, type ViewerDimensions, ViewerSizeType } from "@app/core/view/publish.records";

/**
 * Width and height are a proportion here: 16 and 9 mean a shape, not a frame of 16 pixels.
 */
const ratio = (id: string, title: string, width: number, height: number): ScreenPreset => ({
  id,
  title,
  type: "aspectRatio",
  dimensions: { width, height, type: ViewerSizeType.Responsive },
  orientation: "horizontal",
});

/**
 * Its dimensions have no type, so getWidgetEmbed writes them as 700 by 550 pixels.
 */
export const defaultScreenPreset: ScreenPreset = {
  id: "default-screen",
  title: $localize`Desktop`,
  type: "desktop",
  dimensions: { width: 700, height: 550 },
  orientation: "vertical",
};
export const standardAspectRatioPreset = ratio("responsive-standard", $localize`Standard Aspect Ratio (4:3)`, 4, 3);
export const wideAspectRatioPreset = ratio("responsive-wide", $localize`Widescreen Aspect Ratio (16:9)`, 16, 9);
export const squareAspectRatioPreset = ratio("responsive-square", $localize`Square Aspect Ratio (1:1)`, 1, 1);
/**
 * Starts as 4:3 but has its own id, and isn't part of the list below.
 */
export const customAspectRatioPreset = ratio("custom-aspect-ratio", $localize`Custom`, 4, 3);
export const aspectRatioPresets = [standardAspectRatioPreset, wideAspectRatioPreset, squareAspectRatioPreset];

/** Bounds of the studio's preview. */
export const minPreviewSize: ViewerDimensions = { width: 320, height: 256 };
export const maxPreviewSize: ViewerDimensions = { width: 5120, height: 2880 };

/** Bounds of downloaded images, in pixels. */
export const minSnapshotPixels: ViewerDimensions = { width: 300, height: 300 };
export const maxSnapshotPixels: ViewerDimensions = { width: 5120, height: 2880 };

/**
 * Used by getWidgetEmbed when the caller gives no dimensions; every embed code gets the same
 * element id.
 */
export const embedCodeDefaults = {
  id: "embedded-xandu",
  dimensions: defaultScreenPreset.dimensions,
  allowFullScreen: true,
};
