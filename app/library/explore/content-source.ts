export interface BentoLink {
  /** The button's `data-test` marker. */
  dataId: string;
  title: string;
  url: string;
  target?: string;
}

export interface ImageGroup {
  label: string;
  /** The colour of the group's swatch. */
  color: string;
  imageUrls: string[];
}

export type ContentSourceMedia =
  | { type: "image"; url: string }
  | { type: "images"; groups?: ImageGroup[] }
  | { type: "video"; url: string; banner: string };

export interface ContentSourceDialogData {
  title: string;
  colors: string[];
  /** Markdown. */
  summary?: string;
  /** Markdown. */
  description?: string;
  ui?: ContentSourceMedia;
  links: BentoLink[];
}

/** A CSS background with the colours at even stops; empty without colours. */
export function getGradientCSS(colors: readonly string[], degrees = 180): string {
  if (colors.length < 2) return colors[0] ?? "";
  const stops = colors.map((color, index) => `${color} ${(index / (colors.length - 1)) * 100}%`);
  return `linear-gradient(${degrees}deg, ${stops.join(",")})`;
}
