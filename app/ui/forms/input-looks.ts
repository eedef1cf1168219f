/*
 * Lookup tables from a theme or a size to class names or, in the two tables of pixel values, to
 * CSS lengths. InputDirective joins the classes into its host class and passes the lengths to the
 * Material select as style variables.
 */
import type { ControlSize, Theme } from "./control-size";

/**
 * The resting classes apply in every state; the other two are alternatives for the border.
 */
interface InputLook {
  rest: string;
  hover: string;
  invalid: string;
}

/**
 * The light look has dark variants and so follows the page's mode, while the dark look is dark in
 * both.
 */
export const inputLooks: Record<Theme, InputLook> = {
  light: {
    rest: "bg-white text-gray-900 placeholder:text-gray-500 dark:bg-transparent dark:text-white dark:placeholder:text-gray-400",
    hover: "border-gray-200 hover:border-gray-400 dark:border-gray-700 dark:hover:border-gray-600",
    invalid: "border-red-600",
  },
  dark: {
    rest: "scheme-dark bg-transparent text-white placeholder:text-gray-400",
    hover: "border-gray-700 hover:border-gray-600",
    invalid: "border-red-600",
  },
};

/**
 * Takes the place of the hover or invalid border on a disabled or readonly field.
 */
export const restingBorder: Record<Theme, string> = { light: "border-line", dark: "border-gray-700" };

export const textAreaHeights: Record<ControlSize, string> = {
  xs: "h-12",
  sm: "h-14",
  md: "h-18",
  lg: "h-22",
  xl: "h-28",
};

export const horizontalPadding: Record<ControlSize, string> = {
  xs: "px-1",
  sm: "px-1",
  md: "px-3",
  lg: "px-3",
  xl: "px-3",
};
export const verticalPadding: Record<ControlSize, string> = { xs: "", sm: "", md: "py-2", lg: "py-2.5", xl: "py-3.5" };

/** Text size and line height for controls that take them as style variables. */
export const controlTextSizes: Record<ControlSize, string> = {
  xs: "10px",
  sm: "12px",
  md: "12px",
  lg: "14px",
  xl: "16px",
};

export const controlHeights: Record<ControlSize, string> = {
  xs: "24px",
  sm: "28px",
  md: "32px",
  lg: "40px",
  xl: "52px",
};
