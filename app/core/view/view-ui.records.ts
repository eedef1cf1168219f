import { UIQuizMode } from "./publish.records";
import type { XRMode } from "./view.records";

/** How much of the media bar is offered. */
export enum MediaControlsMode {
  None = "none",
  /** play and pause */
  Small = "small",
  /** also restart, scrubber, time and speed */
  Full = "full",
}

/** One slider through all layers, or one for each group. */
export enum VisibilityLayersMode {
  Single = "single",
  Group = "group",
}

/** Look of the start loader. */
export enum LoaderTemplate {
  None = "none",
  Circle = "circle",
  Bar = "bar",
}

export const defaultLoaderTemplate = LoaderTemplate.Circle;

/** A switch that a source may leave undecided. */
export type UIFlag = boolean | null | undefined;

/** Which parts of the viewer's interface one source (story, widget URL, embedding page) switches on or off. */
export interface ViewUIConfig {
  anatomyLabels?: UIFlag;
  audio?: UIFlag;
  camera?: UIFlag;
  column?: UIFlag;
  contextActions?: UIFlag;
  contextMenu?: UIFlag;
  description?: UIFlag;
  drawer?: UIFlag;
  drawerExpanded?: UIFlag;
  fullscreen?: UIFlag;
  help?: UIFlag;
  labelList?: UIFlag;
  labels?: UIFlag;
  legend?: UIFlag;
  loader?: LoaderTemplate | null;
  xrLoader?: XRMode | null;
  logo?: UIFlag;
  logoIsHyperLink?: UIFlag;
  media?: MediaControlsMode | null;
  nodeAudio?: UIFlag;
  nodeInfo?: UIFlag;
  pagination?: UIFlag;
  playthrough?: UIFlag;
  quizPrompt?: UIFlag;
  search?: UIFlag;
  titleOnly?: UIFlag;
  toggleLabels?: UIFlag;
  toolbar?: UIFlag;
  tools?: UIFlag;
  tutorial?: UIFlag;
  undo?: UIFlag;
  visibilityLayers?: UIFlag;
  visibilityLayersMode?: VisibilityLayersMode | null;
  skinLayers?: UIFlag;
  whiteboard?: UIFlag;
  all?: UIFlag;
  layout?: unknown;
  startingColumn?: unknown;
  fadeout?: unknown;
}

/** Interface options of a published widget, as they are stored and written into its address. */
export class WidgetOptions {
  background: { colors: number[] | null } = { colors: null };
  uiAnnotations = false;
  uiAudio = true;
  uiMedia = MediaControlsMode.Full;
  uiInfo = true;
  uiFullscreen = true;
  uiScrubber = false;
  uiHelp = true;
  uiKv = "";
  /** degrees per second */
  loadRotate: number | null = null;
  initial = { button: false, handHint: false, play: false, summary: false };
  disableScroll = { alert: false, overlay: false };
  uiQuiz: { mode?: UIQuizMode; number?: number | null } = { mode: UIQuizMode.Enabled, number: undefined };
  autoLoad = true;
  playthrough = false;
  uiTour = false;
  uiNav = true;
  uiSearch = true;
  uiTools = true;
  uiUndo = true;
  uiLabelList = true;
  uiChapterList = false;
  all = false;
  collapseLabel: unknown = null;
  uiMenu = true;
  uiAnatomyDescriptions = true;
  uiAnatomyPronunciations = true;
  uiTutorial = false;
  uiLegend = true;
  uiLoader = defaultLoaderTemplate;
  uiWhiteboard = true;
  uiVisibilityLayers = true;
  uiSkinLayers = true;
  uiAnatomyLabels = true;
}
