export interface Point {
  x: number;
  y: number;
}

/** A dot, or a stroke from one point to the next, which ends round. Lengths are those of the model. */
interface Mark {
  from?: Point;
  to: Point;
  width: number;
  color: string;
  erases: boolean;
}

/** The drawing on the whiteboard, which keeps its place on the model. Callers use CSS pixels of the window. */
export class WhiteboardDrawing {
  private readonly context: CanvasRenderingContext2D;
  private readonly marks: Mark[] = [];
  private view = new DOMMatrix();
  private color = "#000000";
  private width = 1;
  private erases = false;

  constructor(private readonly canvas: HTMLCanvasElement) {
    const context = canvas.getContext("2d", { willReadFrequently: true });
    if (!context) throw new Error("The browser gives no drawing surface for the whiteboard.");
    this.context = context;
  }

  setColor(color: string): void {
    this.color = color;
  }

  /** `width` is that of strokes, and the diameter of dots. */
  setBrush(width: number, erases: boolean): void {
    this.width = width;
    this.erases = erases;
  }

  /** `view` leads from the model to the window. What a smaller window hides comes back with a larger one. */
  resize(width: number, height: number, view: DOMMatrix): void {
    this.view = view;
    // This also empties the canvas and resets its context.
    Object.assign(this.canvas, { width, height });
    this.context.setTransform(view);
    for (const mark of this.marks) this.paint(mark);
  }

  dot(point: Point): void {
    this.add(point);
  }

  segment(from: Point, to: Point): void {
    this.add(to, from);
  }

  clear(): void {
    this.marks.length = 0;
    this.resize(this.canvas.width, this.canvas.height, this.view);
  }

  hasPaint(): boolean {
    const { width, height } = this.canvas;
    if (!width || !height) return false;
    const { buffer } = this.context.getImageData(0, 0, width, height).data;
    return new Uint32Array(buffer).some((pixel) => pixel !== 0);
  }

  private add(to: Point, from?: Point): void {
    const { color, erases, view } = this;
    const toModel = view.inverse();
    const mark: Mark = {
      from: from && toModel.transformPoint(from),
      to: toModel.transformPoint(to),
      width: this.width / view.a,
      color,
      erases,
    };
    this.marks.push(mark);
    this.paint(mark);
  }

  private paint({ from, to, width, color, erases }: Mark): void {
    const { context } = this;
    Object.assign(context, {
      fillStyle: color,
      strokeStyle: color,
      lineWidth: width,
      globalCompositeOperation: erases ? "destination-out" : "source-over",
    });
    if (from) {
      context.beginPath();
      context.moveTo(from.x, from.y);
      context.lineTo(to.x, to.y);
      context.stroke();
    }
    context.beginPath();
    context.arc(to.x, to.y, width / 2, 0, 2 * Math.PI);
    context.fill();
  }
}
