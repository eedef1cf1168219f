/** What an analytic id is asked for. */
export enum WidgetShareType {
  /** one address or embed code */
  Single = "share.widget.link",
  /** all addresses of an export */
  Bulk = "share.widget.export",
}

export enum ViewerSizeType {
  /** full width with a fixed aspect ratio */
  Responsive = "responsive",
  /** pixels */
  Fixed = "fixed",
}

export enum UIQuizMode {
  Enabled = "enabled",
  Disabled = "disabled",
  Locked = "locked",
}

/** The frame in which a widget is previewed. */
export enum DeviceType {
  Desktop = "desktop",
  Tablet = "tablet",
  Mobile = "mobile",
}

export interface ViewerDimensions {
  width: number;
  height: number;
  type?: ViewerSizeType;
}

export interface ScreenPreset {
  id: string;
  title: string;
  type: "desktop" | "aspectRatio";
  dimensions: ViewerDimensions;
  orientation: "vertical" | "horizontal";
}
