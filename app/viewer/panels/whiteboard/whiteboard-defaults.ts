/**
 * Holds the fixed choices of a whiteboard: sizes for text, brush and eraser, a palette, and the
 * values it starts with. The size lists are built from bare pixel numbers, and the palette takes
 * black and white from the same defaults object.
 */
export interface WhiteboardSizeOption {
  label: string;
  /** pixels */
  size: number;
}

export interface WhiteboardColorOption {
  label: string;
  color: string;
}

/**
 * The number doubles as its own label: `sizes(12, 16)` starts with `{ label: "12", size: 12 }`.
 */
const sizes = (...pixels: number[]): WhiteboardSizeOption[] => pixels.map((size) => ({ label: `${size}`, size }));

/** The whiteboard's options and their initial values. */
export const WhiteboardDefaults = {
  textSizes: sizes(12, 16, 20, 24, 32, 48),
  brushSizes: sizes(2, 4, 6, 10, 16),
  eraserSizes: sizes(10, 20, 32, 48),
  black: "#000000",
  white: "#ffffff",
  penOnLight: "#000000",
  penOnDark: "#ffffff",
  brushSize: 4,
  brushColor: "#000000",
  textSize: 20,
  eraserSize: 20,
} as const;

export const brushColors: WhiteboardColorOption[] = [
  { label: $localize`Black`, color: WhiteboardDefaults.black },
  { label: $localize`Red`, color: "#ff0000" },
  { label: $localize`Yellow`, color: "#ffff00" },
  { label: $localize`Green`, color: "#00ff00" },
  { label: $localize`Cyan`, color: "#00ffff" },
  { label: $localize`Blue`, color: "#0000ff" },
  { label: $localize`Pink`, color: "#ff00ff" },
  { label: $localize`White`, color: WhiteboardDefaults.white },
];
