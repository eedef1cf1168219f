import type { Point } from "./whiteboard-drawing";

/** A text label's box in window pixels. */
export interface LabelBox extends Point {
  width: number;
  height: number;
}

/** The handle above the box moves it; those at its corners, counted clockwise from the top left, resize it. */
export type LabelHandle = "translate" | "corner1" | "corner2" | "corner3" | "corner4";

export const labelHandles: LabelHandle[] = ["corner1", "corner2", "corner3", "corner4", "translate"];

const START_SIZE = { width: 110, height: 40 };
const MOVE_HANDLE_DISTANCE = 10;

export function createLabelBox({ x, y }: Point): LabelBox {
  return { x, y, ...START_SIZE };
}

export function getHandlePosition({ x, y, width, height }: LabelBox, handle: LabelHandle): Point {
  if (handle === "translate") return { x: x + width / 2, y: y - MOVE_HANDLE_DISTANCE };
  const isLeft = handle === "corner1" || handle === "corner4";
  const isTop = handle === "corner1" || handle === "corner2";
  return { x: isLeft ? x : x + width, y: isTop ? y : y + height };
}

/** The box after its handle went to that point. It never turns inside out. */
export function dragHandle(box: LabelBox, handle: LabelHandle, to: Point): LabelBox {
  if (handle === "translate") {
    const from = getHandlePosition(box, handle);
    return { ...box, x: box.x + to.x - from.x, y: box.y + to.y - from.y };
  }
  const right = box.x + box.width;
  const bottom = box.y + box.height;
  const isLeft = handle === "corner1" || handle === "corner4";
  const isTop = handle === "corner1" || handle === "corner2";
  const x = isLeft ? Math.min(to.x, right) : box.x;
  const y = isTop ? Math.min(to.y, bottom) : box.y;
  return {
    x,
    y,
    width: Math.max(0, (isLeft ? right : to.x) - x),
    height: Math.max(0, (isTop ? bottom : to.y) - y),
  };
}
