/** Width class of the window; numbers, so that screens can compare them. */
export enum HorizontalBreakpoint {
  XSmall = 0,
  Small = 1,
  Medium = 2,
  Large = 3,
  XLarge = 4,
}

/** Height class of the window. */
export enum VerticalBreakpoint {
  Tiny = 0,
  Small = 1,
  Medium = 2,
}

/** Media queries by class; the first that matches decides. */
export const horizontalQueries = [
  "(max-width: 374px)",
  "(max-width: 599px)",
  "(max-width: 959px)",
  "(max-width: 1439px)",
  "(min-width: 1440px)",
];

export const verticalQueries = ["(max-height: 374px)", "(max-height: 479px)", "(min-height: 480px)"];
