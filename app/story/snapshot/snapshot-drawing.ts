/*
 * Does the canvas work of a snapshot that needs no engine: it creates the canvas, works out which
 * part of the source to show, fills the background and places the logo. The functions share no
 * state; rectangles pass from the two that calculate to the caller that draws.
 */
import type { BackgroundGradient } from "@app/core/color/background-gradient";
import type { SnapshotConfig } from "./snapshot.records";

export interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

export function createCanvas(width: number, height: number): [HTMLCanvasElement, CanvasRenderingContext2D] {
  const canvas = document.createElement("canvas");
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext("2d");
  // Callers get a context that is never null, so they can draw without checking.
  if (!context) throw new Error(`A picture of ${width} × ${height} pixels is too large for this device.`);
  return [canvas, context];
}

/** The part of the engine's canvas that the picture shows. */
export function cropCanvas(
  canvas: { width: number; height: number },
  target: { width: number; height: number },
  crop: SnapshotConfig["crop"],
): Rectangle {
  const { width, height } = canvas;
  if (crop === "square") {
    // The largest centered square: a canvas of 1920 × 1080 gives a side of 1080 at x 420.
    const side = Math.min(width, height);
    return { x: (width - side) / 2, y: (height - side) / 2, width: side, height: side };
  }
  if (crop === "original") {
    // Keeps the full height and takes the width that the target's proportions ask for: 1000 × 800
    // with a square target gives a part 800 wide at x 100. For a target of wider proportions than
    // the canvas, x is negative and the part reaches past both sides.
    const part = (target.width / target.height) * height;
    return { x: (width - part) / 2, y: 0, width: part, height };
  }
  return { x: 0, y: 0, width, height };
}

export function drawBackground(
  context: CanvasRenderingContext2D,
  { colors, colorStops, gradientType }: BackgroundGradient,
): void {
  if (gradientType !== "radial" && gradientType !== "linear") return;
  const { width, height } = context.canvas;
  const [x, y] = [width / 2, height / 2];
  const [start, end] = colorStops.map((stop) => stop / 100);
  // Half the diagonal, so that a stop of 100 reaches the corners: 600 × 800 gives 500.
  const radius = Math.hypot(x, y);
  const gradient =
    gradientType === "radial"
      ? context.createRadialGradient(x, y, start * radius, x, y, end * radius)
      : context.createLinearGradient(x, y, x, height);
  // Eight numbers are two RGBA colors. With only four, both ends get the same color and the fill
  // is plain.
  const endColors = colors.length > 4 ? colors.slice(4) : colors;
  gradient.addColorStop(start, `rgba(${colors.slice(0, 4).join(",")})`);
  gradient.addColorStop(end, `rgba(${endColors.join(",")})`);
  context.fillStyle = gradient;
  context.fillRect(0, 0, width, height);
}

/**
 * The share of the free space that lies before the logo.
 */
const ALIGN = { left: 0, top: 0, center: 0.5, right: 1, bottom: 1 };

/** At least a tenth of the picture's width; larger logos keep their size. */
export function placeLogo(
  picture: { width: number; height: number },
  logo: { width: number; height: number },
  { copyrightPosition, copyrightOffset }: Pick<SnapshotConfig, "copyrightPosition" | "copyrightOffset">,
): Rectangle {
  // A logo of 100 × 50 on a picture 2000 wide becomes 200 × 100, its proportions kept.
  const width = Math.max(logo.width, picture.width * 0.1);
  const height = logo.height * (width / logo.width);
  return {
    x: (picture.width - width) * ALIGN[copyrightPosition.x] + copyrightOffset.x,
    y: (picture.height - height) * ALIGN[copyrightPosition.y] + copyrightOffset.y,
    width,
    height,
  };
}

export async function loadLogo(path: string): Promise<HTMLImageElement> {
  const image = new Image();
  // A cross-origin image loaded without CORS would taint the canvas.
  image.crossOrigin = "anonymous";
  // Setting the source starts the loading, so it comes after the CORS mode.
  image.src = path;
  await image.decode();
  return image;
}
