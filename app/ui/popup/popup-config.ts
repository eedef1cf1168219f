import type { ConnectedPosition } from "@angular/cdk/overlay";
import type { ComponentType } from "@angular/cdk/portal";
import { InjectionToken, type TemplateRef } from "@angular/core";

export type PopupPositionName = "above" | "below" | "left" | "right";

/** An element, or a point in the window's pixels. */
export type PopupOrigin = Element | { x: number; y: number };

export interface PopupConfig {
  origin: PopupOrigin;
  /** Candidate places in order of preference. */
  positions?: (PopupPositionName | ConnectedPosition)[];
  width?: string | number;
  height?: string | number;
  maxWidth?: string | number;
  maxHeight?: string | number;
  panelClass?: string | string[];
  /** A backdrop catches clicks outside the popup and closes it. On unless false. */
  hasBackdrop?: boolean;
  backdropClass?: string;
  /** Escape doesn't close the popup. */
  disableClose?: boolean;
  /** Opens another popup even when one with the same contents is open. */
  multiples?: boolean;
  /** Width of the frame: that of its content, or 256, 320 or 448 pixels. */
  size?: "auto" | "sm" | "md" | "lg";
  /** The popup can be dragged by its header. */
  draggable?: boolean;
  /** Dragging keeps the popup inside this element. */
  boundary?: HTMLElement;
  padded?: boolean;
  /** No header: neither title, tabs nor close button. */
  ghost?: boolean;
}

export interface PopupContent {
  content: ComponentType<unknown> | TemplateRef<unknown>;
  title?: string;
  /** What the content gets by injecting `PopupData`. */
  data?: unknown;
}

export interface PopupCloseEvent {
  type: "close" | "backdropClick";
}

/** Injects the `data` with which a popup's content was opened; absent outside a popup. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- every content knows its own data
export const PopupData = new InjectionToken<any>("PopupData");

const GAP = 12;

const namedPositions: Record<PopupPositionName, ConnectedPosition> = {
  above: { originX: "center", originY: "top", overlayX: "center", overlayY: "bottom", offsetY: -GAP },
  below: { originX: "center", originY: "bottom", overlayX: "center", overlayY: "top", offsetY: GAP },
  left: { originX: "start", originY: "top", overlayX: "end", overlayY: "top", offsetX: -GAP },
  right: { originX: "end", originY: "center", overlayX: "start", overlayY: "center", offsetX: GAP },
};

export function toConnectedPositions(
  positions: PopupConfig["positions"] = ["above", "below", "left", "right"],
): ConnectedPosition[] {
  return positions.map((position) => (typeof position === "string" ? namedPositions[position] : position));
}
