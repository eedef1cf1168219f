/** The scale that buttons, inputs and swatches share. */
export type ControlSize = "xs" | "sm" | "md" | "lg" | "xl";
export type Theme = "light" | "dark";

/** Control heights: 24, 28, 32, 40 and 52 px. */
export const heightClasses: Record<ControlSize, string> = {
  xs: "h-control-xs",
  sm: "h-control-sm",
  md: "h-control-md",
  lg: "h-control-lg",
  xl: "h-control-xl",
};

/** Text sizes: 10, 12, 12, 14 and 16 px. */
export const textClasses: Record<ControlSize, string> = {
  xs: "text-2xs",
  sm: "text-xs",
  md: "text-xs",
  lg: "text-sm",
  xl: "text-base",
};
