import { type CameraLocation, ErrandType, type FlyToCameraErrand } from "@app/engine/camera/camera.records";
import { idWithPrefix } from "@app/core/util/ids";
import type { ContentBlock } from "../blocks/content-block";
import { deepCopy } from "@app/core/util/deep-copy";
import { DraftableRecord } from "@app/core/records/draftable-record";

/** What a label's pin shows. */
export enum PinType {
  Default = "default",
  Plus = "plus",
  Minus = "minus",
  /** Plus while the label is closed, minus while it is open. */
  PlusMinus = "plusMinus",
  /** The label's letter or number in its chapter. */
  Sequential = "sequential",
  None = "none",
}

export enum SequentialType {
  Alphabetical = "alphabetical",
  Numerical = "numerical",
}

/** The look of pin, wire and tag. */
export enum LabelTheme {
  Annotation = "annotation",
  Classic = "classic",
  StudioNext = "studioNext",
  Context = "context",
  Custom = "custom",
}

/** Whether collapsed labels open while selected. */
export enum LabelCollapsedMode {
  Toggle = "toggle",
  None = "none",
}

export enum LabelFlyToTarget {
  Object = "object",
  Position = "position",
}

/** The id of the one label that stands beside a clicked object. */
export const CONTEXT_LABEL_ID = "context-label";

export interface LabelThemeStyles {
  /** "#" and eight hexadecimal digits: red, green, blue, alpha. */
  pinForegroundColor: string;
  pinBackgroundColor: string;
}

export const DEFAULT_LABEL_THEME_STYLES: LabelThemeStyles = {
  pinForegroundColor: "#FFFFFFFF",
  pinBackgroundColor: "#000000FF",
};

export interface LabelAnchor {
  /** From the pin towards the tag; x grows to the right, y downwards. */
  readonly direction: readonly [x: number, y: number];
  readonly label: string;
}

const anchor = (x: number, y: number, label: string): LabelAnchor => ({ direction: [x, y], label });

/** The eight places of a tag around its pin. */
export const LABEL_ANCHORS = {
  top: anchor(0, -1, $localize`Top`),
  topRight: anchor(1, -1, $localize`Top right`),
  right: anchor(1, 0, $localize`Right`),
  bottomRight: anchor(1, 1, $localize`Bottom right`),
  bottom: anchor(0, 1, $localize`Bottom`),
  bottomLeft: anchor(-1, 1, $localize`Bottom left`),
  left: anchor(-1, 0, $localize`Left`),
  topLeft: anchor(-1, -1, $localize`Top left`),
};

export type LabelAnchorKey = keyof typeof LABEL_ANCHORS;

/** Returns the camera to the chapter's own. */
export class FlyToChapterErrand {
  readonly type = ErrandType.flyToChapter;
  readonly value = null;
}

export class FlyToObjectErrand {
  readonly type = ErrandType.flyToObject;

  constructor(public value: string) {}
}

export type LabelErrand = FlyToChapterErrand | FlyToObjectErrand | FlyToCameraErrand;

/** A label's display state, closed or open, with what happens when the label enters it. */
export class LabelState extends DraftableRecord {
  declare id?: string;
  declare title?: string | null;
  declare description?: string | null;
  errands: LabelErrand[] = [];
}

/** An annotation anchored on one point of a scene object, shown in one chapter. */
export class Label extends DraftableRecord {
  declare id: string;
  declare chapterId: string;
  title: string;
  declare contentBlocks?: ContentBlock[];

  declare objectId: string;
  declare renderableIndex?: number;
  /** Position of the triangle's first index in its mesh. */
  declare primitiveIndex?: number;
  declare barycentric?: number[];
  /** Model units. */
  declare pos?: number[];
  /** Unit vector from the point towards the camera that saw it when the label was made. */
  declare dir?: number[];
  /** From the pin to the tag in screen pixels, y downwards. */
  declare offset: number[];

  declare occludable?: boolean;
  declare shown?: boolean;
  pinType = PinType.PlusMinus;
  sequentialType = SequentialType.Alphabetical;
  theme = LabelTheme.StudioNext;
  declare themeStyles?: LabelThemeStyles;

  expandTag = true;
  hideTag = false;
  showDescription = true;
  collapseDescription = false;
  pinGlow = false;
  hideWire = false;

  declare flyTo?: boolean;
  declare flyToTarget?: LabelFlyToTarget | ErrandType;
  declare cameraPosition?: CameraLocation | null;
  /** The closed state, then the open one. Labels of the annotation theme have none. */
  declare states?: LabelState[];

  constructor(title: string) {
    super();
    this.title = title;
  }
}

/** An embedding page may give labels of several chapters the same id. */
export type LabelKey = Pick<Label, "chapterId" | "id">;

/** What the `labels` state holds. */
export interface LabelsStateModel {
  /** Labels of every chapter; their order decides the letters and numbers of sequential pins. */
  labels: Label[];
  contextLabel?: Label;
  selectedLabel?: string;
  labelsCollapsed: boolean;
  labelsCollapsedMode: LabelCollapsedMode;
  labelScale: number;
  draggable: LabelsDraggable;
  enableContextLabel: ContextLabelSwitches;
}

export interface LabelsDraggable {
  pin: boolean;
  tag: boolean;
}

export interface ContextLabelSwitches {
  enable: boolean;
  enableInfo: boolean;
  enableActions: boolean;
  enableAudio: boolean;
}

function createLabelState(): LabelState {
  return Object.assign(new LabelState(), { id: idWithPrefix("label-state") });
}

/** A deep copy of the states in which the closed and the open one exist. */
export function ensureLabelStates(states?: readonly LabelState[] | null): LabelState[] {
  const [closed, open, ...others] = deepCopy([...(states ?? [])]);
  return [closed ?? createLabelState(), open ?? createLabelState(), ...others];
}

/** An offset's direction on the screen as a compass angle: 0° is up, growing clockwise. */
export function getWireAngle(x: number, y: number): string {
  let angle = Math.atan2(y, x) * (180 / Math.PI);
  if (angle < 0) angle += 360;
  return `${(angle + 90) % 360}°`;
}

export function getLabelActiveState(label: Label): LabelState | undefined {
  return label.states?.[1];
}

export function getLabelErrand(label: Label): LabelErrand | undefined {
  return getLabelActiveState(label)?.errands[0];
}
