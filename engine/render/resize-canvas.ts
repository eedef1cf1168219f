/**
 * Sets the canvas's width and height to its CSS size times the pixel ratio; returns whether they changed.
 * `maxDimension` limits them, but never below `minRatio`.
 */
export function resizeCanvas(
  canvas: HTMLCanvasElement,
  ratio: number,
  maxDimension: number,
  minRatio: number,
): boolean {
  const width = pixelSize(canvas.clientWidth, ratio, maxDimension, minRatio);
  const height = pixelSize(canvas.clientHeight, ratio, maxDimension, minRatio);
  if (width === canvas.width && height === canvas.height) return false;
  canvas.width = width;
  canvas.height = height;
  return true;
}

function pixelSize(cssSize: number, ratio: number, maxDimension: number, minRatio: number): number {
  const wanted = Math.min(Math.max(1, maxDimension), cssSize * Math.max(0, ratio));
  return Math.floor(Math.max(cssSize * Math.max(0, minRatio), wanted));
}
