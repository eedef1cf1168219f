export interface Point {
  x: number;
  y: number;
}

/** The drawing on the whiteboard, in CSS pixels of the window. */
export class WhiteboardDrawing {
  private readonly context: CanvasRenderingContext2D;
  private color = "#000000";
  private width = 1;
  private erases = false;
  /** The drawing as it was at the last change of size, in the largest size so far. */
  private kept?: OffscreenCanvas;

  constructor(private readonly canvas: HTMLCanvasElement) {
    const context = canvas.getContext("2d", { willReadFrequently: true });
    if (!context) throw new Error("The browser gives no drawing surface for the whiteboard.");
    this.context = context;
  }

  /** Width of strokes and diameter of dots. */
  get lineWidth(): number {
    return this.width;
  }

  setColor(color: string): void {
    this.color = color;
    this.apply();
  }

  setBrush(width: number, erases: boolean): void {
    this.width = width;
    this.erases = erases;
    this.apply();
  }

  /** Keeps the drawing in place, including parts that a smaller window hides for a while. */
  resize(width: number, height: number): void {
    const { canvas, context } = this;
    const kept = new OffscreenCanvas(
      Math.max(1, canvas.width, this.kept?.width ?? 0),
      Math.max(1, canvas.height, this.kept?.height ?? 0),
    );
    const keeper = kept.getContext("2d")!;
    if (this.kept) keeper.drawImage(this.kept, 0, 0);
    keeper.clearRect(0, 0, canvas.width, canvas.height);
    if (canvas.width && canvas.height) keeper.drawImage(canvas, 0, 0);
    this.kept = kept;
    Object.assign(canvas, { width, height });
    context.drawImage(kept, 0, 0);
    // Resizing a canvas resets its context.
    this.apply();
  }

  dot({ x, y }: Point): void {
    this.context.beginPath();
    this.context.arc(x, y, this.width / 2, 0, 2 * Math.PI);
    this.context.fill();
  }

  /** A stroke from one point to the next, which ends round. */
  segment(from: Point, to: Point): void {
    this.context.beginPath();
    this.context.moveTo(from.x, from.y);
    this.context.lineTo(to.x, to.y);
    this.context.stroke();
    this.dot(to);
  }

  clear(): void {
    this.kept = undefined;
    this.context.clearRect(0, 0, this.canvas.width, this.canvas.height);
  }

  hasPaint(): boolean {
    const { width, height } = this.canvas;
    if (!width || !height) return false;
    const { buffer } = this.context.getImageData(0, 0, width, height).data;
    return new Uint32Array(buffer).some((pixel) => pixel !== 0);
  }

  private apply(): void {
    Object.assign(this.context, {
      fillStyle: this.color,
      strokeStyle: this.color,
      lineWidth: this.width,
      lineJoin: "round",
      globalCompositeOperation: this.erases ? "destination-out" : "source-over",
    });
  }
}
