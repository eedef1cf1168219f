import type { ViewerDimensions } from "@app/core/view/publish.records";
import type { WidgetOptions } from "@app/core/view/view-ui.records";

/** A background as the embed API takes it. */
export interface EmbedBackground {
  /** The start and the end colour: eight numbers. */
  colors: number[];
  gradientType?: unknown;
  colorStops?: unknown;
}

/** How the preview shows a widget. */
export interface WidgetEmbedSettings {
  /** Pixels for a fixed size, the ratio's terms for a responsive one. */
  dimensions: ViewerDimensions;
  labelsEnabled: boolean;
  labelScale: number;
  /** The preview may shrink the widget to fit. */
  scalable: boolean;
  /** Null for the model's own. */
  backgroundColor: EmbedBackground | null;
  options?: Partial<WidgetOptions>;
}
