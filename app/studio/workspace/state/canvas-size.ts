/*
 * Holds the canvas sizes on offer and turns a chosen one into the engine's position within its
 * area. The viewport record is a marker without real dimensions, so the calculation replaces it
 * with the area's own size.
 */
import { DeviceType } from "@app/core/view/publish.records";
import { type EnginePosition, EngineVisibility } from "@app/engine/engine.records";
import type { CanvasSize } from "./edit.records";

export interface CanvasSizePreset {
  canvas: CanvasSize;
  icon: string;
  deviceType?: DeviceType;
}

/** The canvas fills its area. Recognised by identity: store this record, never a copy. */
export const VIEWPORT_SIZE: CanvasSize = { label: $localize`Viewport`, width: -1, height: -1 };
export const DESKTOP_SIZE: CanvasSize = { label: $localize`Desktop`, width: 1280, height: 720 };

export const CANVAS_SIZE_PRESETS: readonly CanvasSizePreset[] = [
  { canvas: VIEWPORT_SIZE, icon: "maximize" },
  { canvas: DESKTOP_SIZE, icon: "desktop", deviceType: DeviceType.Desktop },
  {
    canvas: { label: $localize`Tablet`, width: 768, height: 1024 },
    icon: "tablet-alt",
    deviceType: DeviceType.Tablet,
  },
  { canvas: { label: $localize`Mobile`, width: 360, height: 640 }, icon: "mobile-alt", deviceType: DeviceType.Mobile },
];

/**
 * The desktop preset gives "Desktop: 1280 x 720".
 */
export const describeSize = ({ label, width, height }: CanvasSize): string => `${label}: ${width} x ${height}`;

/** Centres a canvas of the given size in its area and shrinks it until it fits. */
export function computeEnginePosition(area: { width: number; height: number }, size: CanvasSize): EnginePosition {
  // An equal copy would miss this branch and be laid out with its literal -1 by -1.
  const fills = size === VIEWPORT_SIZE;
  const { width, height } = fills ? area : size;
  // Offsets are computed from the unscaled size and may be negative. Desktop in an area of 640 x
  // 720 gets left (640 - 1280) / 2 = -320, top 0 and scale min(0.5, 1, 1) = 0.5. The 1 keeps a
  // small canvas from being enlarged.
  return {
    position: fills ? "static" : "absolute",
    viewportWidth: area.width,
    viewportHeight: area.height,
    left: (area.width - width) / 2,
    top: (area.height - height) / 2,
    width,
    height,
    scale: fills ? 1 : Math.min(area.width / width, area.height / height, 1),
    visibility: EngineVisibility.Shown,
  };
}
