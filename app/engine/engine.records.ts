import type { Tool } from "@app/core/records/tool";
import type { ScrollCaptureMode } from "@app/core/view/view.records";
import type { Graph, GraphNode } from "./nodes/graph";
import type { GraphMetadata } from "./nodes/graph-metadata";
import type { PickHit } from "./pick-hit";

/** Height class of the engine canvas: low canvases hide part of the viewer's controls. */
export enum CanvasHeightBreakpoint {
  Tiny = 0,
  Small = 1,
  Standard = 2,
}

/** Also the canvas's stacking order. */
export enum EngineVisibility {
  Hidden = -1,
  Shown = 0,
}

/** Where the engine canvas lies on the page, in page pixels. */
export interface EnginePosition {
  /** CSS positioning; with "static" the four edges don't count */
  position: string;
  viewportWidth: number;
  viewportHeight: number;
  left: number;
  top: number;
  width: number;
  height: number;
  right?: number;
  bottom?: number;
  visibility: EngineVisibility;
  scale: number;
}

/** Settings of the automatic walk through the chapters; times in milliseconds. */
export interface PlaythroughSettings {
  enabled: boolean;
  countdown: number;
  /** wait before a delayed countdown starts again */
  countdownDelay: number;
  forceAudio: boolean;
  loop: boolean;
  /** shortest time that a chapter stays */
  minimum: number;
}

export interface PickState {
  clickEnabled: boolean;
  hoverEnabled: boolean;
}

/** Orders of the view graph's nodes, by node id. */
export interface ViewGraphRank {
  depthFirstRank: ReadonlyMap<string, number>;
  /** shown nodes first, then by name */
  initiallyShownRank: ReadonlyMap<string, number>;
}

export interface EngineContextMenu {
  node: GraphNode | null;
  hit: PickHit | null;
}

/** State `engine`. */
export interface EngineStateModel {
  ready: boolean;
  engine: string;
  chapter: string;
  /** false takes the canvas out of the layout */
  display: boolean;
  /** false makes the canvas fully transparent */
  visible: boolean;
  scrollMode: ScrollCaptureMode;
  viewGraph: Graph;
  viewGraphMetadata?: GraphMetadata;
  viewGraphRank: ViewGraphRank;
  hoveredNode?: GraphNode | null;
  labelEditNode?: GraphNode | null;
  queryingAnatomy: boolean;
  contextMenu: EngineContextMenu;
  showProgressBar: boolean;
  showCameraBar: boolean;
  showLabels: boolean;
  activeTool: Tool;
  animationPlaying: boolean;
  autoplay: boolean;
  playbackSpeed: number;
  xrayModeEnabled: boolean;
  watermarkEnabled: boolean;
  webGLContextName?: string;
  stats: { enabled: boolean; showAdvancedTools: boolean };
  pickState: PickState;
  playthrough: PlaythroughSettings;
  enginePosition: EnginePosition;
}
