import { type Gesture, GestureRecognizer } from "@app/ui/gesture-recognizer";
import type { Point, WhiteboardDrawing } from "./whiteboard-drawing";

export interface DrawingListener {
  started: () => void;
  /** Also after a single dot, which neither starts nor finishes a stroke. */
  painted: () => void;
  finished: () => void;
}

const getPoint = ({ srcEvent }: Gesture): Point => ({ x: srcEvent.clientX, y: srcEvent.clientY });

/** Turns pans and taps on the canvas into strokes and dots; every finger draws its own line. */
export function drawWithPointers(
  canvas: HTMLCanvasElement,
  drawing: WhiteboardDrawing,
  listener: DrawingListener,
): GestureRecognizer {
  const last = new Map<number, Point>();
  const drawTo = (gesture: Gesture) => {
    const { pointerId } = gesture.srcEvent;
    const point = getPoint(gesture);
    const from = last.get(pointerId);
    if (from) drawing.segment(from, point);
    else drawing.dot(point);
    last.set(pointerId, point);
  };
  return new GestureRecognizer(canvas)
    .on("singletap", (gesture) => {
      drawing.dot(getPoint(gesture));
      listener.painted();
    })
    .on("panstart", (gesture) => {
      const { x, y } = getPoint(gesture);
      // The pointer has moved a little before it counts as drawing: the line begins where it went down.
      const start = gesture.pointers === 1 ? { x: x - gesture.deltaX, y: y - gesture.deltaY } : { x, y };
      drawing.dot(start);
      last.set(gesture.srcEvent.pointerId, start);
      listener.started();
    })
    .on("pan", drawTo)
    .on("panend", () => {
      last.clear();
      listener.painted();
      listener.finished();
    });
}
