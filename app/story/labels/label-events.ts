import type { Label } from "./label";

/** Where a label's anchor is on the canvas, in CSS pixels. */
export interface LabelPositionEvent {
  positionUpdate: { id: string; canvasPos: { x: number; y: number }; occluded: boolean };
  onCanvas: boolean;
}

export interface LabelDisplayEvent {
  id: string;
  /** On the canvas, whether hidden there or not. */
  inView: boolean;
  shown: boolean;
  /** Nothing while the object is unknown. */
  objectShown?: boolean;
}

export interface LabelOffsetEvent {
  labelId: string;
  offset: number[];
}

export interface LabelUpdatedEvent {
  label: Label;
  /** Whether anything has changed. */
  shouldPreserve?: boolean;
}

export interface LabelHoverEvent {
  labelId: string;
}
