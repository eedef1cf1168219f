import { CONTEXT_LABEL_ID, type Label, LabelTheme, PinType } from "../label";

/** How pin, wire and tag are drawn. */
export type LabelLook = "annotation" | "studio" | "context";

const looks: Record<LabelTheme, LabelLook> = {
  [LabelTheme.Annotation]: "annotation",
  [LabelTheme.Classic]: "annotation",
  [LabelTheme.StudioNext]: "studio",
  [LabelTheme.Custom]: "studio",
  [LabelTheme.Context]: "context",
};

export const getLabelLook = (theme: LabelTheme): LabelLook => looks[theme] ?? "studio";

/** Width in pixels from which labels grow with the canvas. */
const FULL_WIDTH = 1440;
/** Height of the label's box; its middle lies on the anchor. */
const BOX = 32;
/** Height of a title of one line. */
const TITLE_HEIGHT = 18;

/** A fixed scale of 0 follows the canvas. */
export function getLabelScale(fixedScale: number, canvasWidth: number): number {
  return fixedScale || Math.max(canvasWidth / FULL_WIDTH, 1);
}

/** Scales the label's box about its middle. */
export function getBoxTransform(scale: number): string {
  const shift = -(BOX * scale - BOX) / 2;
  return `translate(${shift}px, ${shift}px) scale(${scale})`;
}

type Placed = Pick<Label, "id" | "theme" | "pinType" | "hideWire">;

/** Where the tag's top left corner stands in the label's box, in pixels before scaling. */
export function getTagPosition(
  { id, theme, pinType, hideWire }: Placed,
  offset: readonly number[],
  tagWidth: number,
  isRightToLeft: boolean,
): [x: number, y: number] {
  let x = offset[0] ?? 0;
  const y = offset[1] ?? 0;
  let hangsRight = (pinType === PinType.None && hideWire) || x > 0;
  const isAnnotation = getLabelLook(theme) === "annotation";
  let baseX = isAnnotation ? (hangsRight ? 22 : 18) : 20;
  if (id === CONTEXT_LABEL_ID && isRightToLeft) {
    hangsRight = !hangsRight;
    baseX = -baseX;
    x = -x;
  }
  return [baseX + x - (hangsRight ? 0 : tagWidth), y + (isAnnotation ? 10 : 6)];
}

/** Pixels between a tag and the canvas's edge. */
const EDGE_GAP = 8;
/** Width of the buttons that float at the canvas's edges, with their distance from it and from a tag. */
const CONTROLS_GAP = 60;

/** Height of the logo at the canvas's lower edge, likewise. */
const LOGO_GAP = 44;

const getGap = (wanted: number) => (tagSize: number, canvasSize: number) =>
  Math.max(Math.min(wanted, (canvasSize - tagSize) / 2), EDGE_GAP);

/** The distance that a tag keeps from an edge with buttons: clear of them, if the canvas is large enough. */
export const getControlsGap = getGap(CONTROLS_GAP);
export const getLogoGap = getGap(LOGO_GAP);

/** The anchor, shifted by the least amount that keeps the box inside the canvas. `start` and `end` are relative to it. */
export function keepInside(anchor: number, start: number, end: number, size: number): number {
  return Math.max(Math.min(anchor, size - end), -start);
}

/** Half a pin and a little air, in pixels. */
const PIN_ROOM = 14;
/** Among more pins than this there is no free place. */
const MOST_PINS = 20;

export interface Box {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** The least vertical shift with which the box covers no pin and stays on the canvas; 0 if there is none. */
export function avoidPins(box: Box, pins: readonly (readonly [x: number, y: number])[], height: number): number {
  const near = pins.filter(([x]) => x > box.left - PIN_ROOM && x < box.right + PIN_ROOM).map(([, y]) => y);
  const covers = (shift: number) =>
    near.some((y) => y > box.top + shift - PIN_ROOM + 0.5 && y < box.bottom + shift + PIN_ROOM - 0.5);
  if (!covers(0) || near.length > MOST_PINS) return 0;
  const shifts = near
    .flatMap((y) => [y - PIN_ROOM - box.bottom, y + PIN_ROOM - box.top])
    .filter((shift) => box.top + shift >= EDGE_GAP && box.bottom + shift <= height - EDGE_GAP && !covers(shift));
  return shifts.sort((a, b) => Math.abs(a) - Math.abs(b))[0] ?? 0;
}

/** How far a new label's tag stands from its pin, in pixels; without a wire the tag stands nearer. */
export function getWireLength({ hideWire }: Pick<Label, "hideWire">): number {
  return hideWire ? 20 : 32;
}

/** The wire from the middle of the pin to the tag; it meets the line under an annotation's title. */
export function getWire(
  { theme }: Pick<Label, "theme">,
  offset: readonly number[],
  titleHeight: number,
): { length: number; angle: number } {
  const x = offset[0] ?? 0;
  const y = (offset[1] ?? 0) + (getLabelLook(theme) === "annotation" ? titleHeight - TITLE_HEIGHT : 0);
  return { length: Math.hypot(x, y), angle: Math.atan2(y, x) };
}
