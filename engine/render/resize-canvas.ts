/**
 * Fits the canvas's pixels to its place on the page; tells whether anything changed.
 * The smallest ratio wins over the largest dimension.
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
