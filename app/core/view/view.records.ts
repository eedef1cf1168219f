import type { NodeInfoSource } from "../records/node-info-source";
import type { InputMode } from "../records/input-mode";
import type { Tool } from "../records/tool";
import type { WhiteboardAnnotateMode } from "./whiteboard-annotate-mode";

/** What the info column or drawer shows. */
export enum ContentMode {
  NodeInfo = "nodeInfo",
  LabelInfo = "labelInfo",
  ChapterInfo = "chapterInfo",
  Quiz = "Quiz",
  Search = "Search",
  VisibilityLayers = "VisibilityLayers",
}

/** Start interaction over the model. */
export enum InteractType {
  None = "none",
  Play = "play",
  Button = "button",
  Hand = "hand",
  Summary = "summary",
}

/** Overlay windows. When several are open, the one with the lowest value shows. */
export enum ViewWindow {
  XRLoader = 0,
  OnDemand = 1,
  Interact = 2,
  Loader = 3,
  Tutorial = 4,
  Whiteboard = 5,
  Help = 6,
}

/** Tabs of the help dialog by position. */
export enum HelpTab {
  Basics = 0,
  All = 1,
  Shortcuts = 2,
}

export enum XRMode {
  None = "none",
  VR = "vr",
  AR = "ar",
}

/** What the mouse wheel does over the model. */
export enum ScrollCaptureMode {
  Capture = "capture",
  /** scrolls the page and says how to zoom, unless Ctrl is held */
  DoNotCaptureShowMessage = "do_not_capture_show_message",
  /** zooms only while Ctrl is held */
  DoNotCapture = "do_not_capture",
}

/** Where the info panel is wanted. */
export enum ViewLayout {
  Default = 0,
  DrawerOnly = "drawer",
  ColumnOnly = "column",
}

export enum Theme {
  Dark = "dark",
  Light = "light",
}

/** Where a message from the web service shows. */
export enum MessagePlacement {
  Modal = "Modal",
  Footer = "Footer",
  Notification = "Notification",
}

/** Index of a box clipping plane by its side. */
export enum ClippingPlaneSide {
  left = 0,
  right = 1,
  bottom = 2,
  top = 3,
  front = 4,
  back = 5,
}

export type ClippingPlaneSideText = keyof typeof ClippingPlaneSide;

export const ClippingPlaneSideName: readonly ClippingPlaneSideText[] = [
  "left",
  "right",
  "bottom",
  "top",
  "front",
  "back",
];

export type PreventFadeoutEvent = "mouseenter" | "focusin" | "overlay";

export interface TutorialPages {
  pageSize: number;
  /** -1 is the introduction */
  pageIndex: number;
}

export interface WhiteboardSettings {
  enabled: boolean;
  locked: boolean;
  hasPaint: boolean;
  hasText: boolean;
  brushSize: number;
  brushColor: string;
  textSize: number;
  eraserSize: number;
  annotateMode: WhiteboardAnnotateMode;
}

/** State `view`. */
export interface ViewStateModel {
  autoplay: boolean;
  contentMode: ContentMode;
  lang: string;
  canFullscreen: boolean;
  canHover: boolean;
  canTouch: boolean;
  drawerCoversContent: boolean;
  /** milliseconds until the tools fade out; 0 for never */
  fadeout: number;
  preventFadeoutEvents: Record<PreventFadeoutEvent, boolean>;
  forceAudio: boolean;
  fullscreenActive: boolean;
  help: { tab: HelpTab };
  inputEnabled: boolean;
  inputMode: InputMode;
  interactType: InteractType;
  isMobileWeb: boolean;
  onDemand: boolean;
  layout: ViewLayout;
  /** pixels */
  labelsBreakpoint: number;
  menuOpen: boolean;
  multiPickModeEnabled: boolean;
  openWindows: ViewWindow[];
  toggledPanels: Record<string, boolean>;
  presentationActive: boolean;
  startingColumn: string;
  preferredColumn: string | null;
  startingTool: Tool | null;
  nodeInfo: { show: boolean; fallback: NodeInfoSource };
  tutorial: TutorialPages;
  tutorialSeen: boolean;
  usePrintImage: boolean;
  whiteboard: WhiteboardSettings;
  chapterCallToActionSeen: boolean;
}
