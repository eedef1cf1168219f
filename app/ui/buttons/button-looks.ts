/*
 * Holds the colour classes of buttons as plain strings, looked up first by theme and then by
 * button type. `ButtonComponent` takes one entry and uses either `active` alone or `rest` followed
 * by `hover`. The `Record` types make the compiler reject a button type that lacks a look in
 * either theme.
 */
import type { Theme } from "../forms/control-size";

export type ButtonType = "primary" | "secondary" | "tertiary" | "glass" | "ghost";

interface ButtonLook {
  rest: string;
  /** Added to the look at rest while the pointer may be over the button. */
  hover: string;
  /**
   * Takes the place of `rest` and `hover` instead of adding to them, so it has to name background,
   * border and text colour itself.
   */
  active: string;
}

/**
 * Shared by both themes. `active` equals `rest`, so a pressed primary button differs only in
 * losing its hover colours.
 */
const primary: ButtonLook = {
  rest: "bg-red-600 border-red-600 text-white",
  hover: "hover:bg-red-700 hover:border-red-700",
  active: "bg-red-600 border-red-600 text-white",
};
/**
 * The pressed look of the tertiary, glass and ghost types. Secondary spells out its own because it
 * keeps a grey border around the blue.
 */
const chosen = "bg-blue-600 border-blue-600 text-white";

/** The light looks are the default, and turn dark inside a dark region. */
export const buttonLooks: Record<Theme, Record<ButtonType, ButtonLook>> = {
  light: {
    primary,
    secondary: {
      rest: "bg-white/10 border-gray-200 text-gray-900 dark:bg-black/10 dark:border-gray-600 dark:text-white",
      hover: "hover:bg-gray-100 hover:border-gray-300 dark:hover:bg-gray-800 dark:hover:border-gray-500",
      active: "bg-blue-600 border-gray-100 text-white dark:border-gray-600",
    },
    tertiary: {
      rest: "bg-gray-100 border-transparent text-gray-950 dark:bg-gray-800 dark:text-white",
      hover: "hover:bg-gray-200 dark:hover:bg-gray-700",
      active: chosen,
    },
    glass: {
      rest: "bg-black/10 border-transparent text-gray-950 dark:bg-white/10 dark:text-white",
      hover: "hover:bg-black/15 dark:hover:bg-white/15",
      active: chosen,
    },
    ghost: {
      rest: "bg-transparent border-transparent text-gray-900 dark:text-white",
      hover: "hover:bg-gray-900/10 dark:hover:bg-white/10",
      active: chosen,
    },
  },
  dark: {
    primary,
    secondary: {
      rest: "bg-black/10 border-gray-600 text-white",
      hover: "hover:bg-gray-900",
      active: "bg-blue-600 border-gray-600 text-white",
    },
    tertiary: {
      rest: "bg-gray-800 border-gray-800 text-white",
      hover: "hover:bg-gray-700 hover:border-gray-700",
      active: chosen,
    },
    glass: {
      rest: "bg-white/10 border-transparent text-white",
      hover: "hover:bg-white/15",
      active: chosen,
    },
    ghost: {
      rest: "bg-transparent border-transparent text-white",
      hover: "hover:bg-white/10",
      active: chosen,
    },
  },
};
