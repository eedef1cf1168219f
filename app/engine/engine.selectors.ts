/*
 * Reads the engine state for components and services. The decorated methods each take one value
 * from the slice that the ENGINE token names, and the selectors built with createSelector at the
 * end combine those values with configuration and XR state. NGXS remembers a selector's last
 * result and compares its inputs by reference, so a derived graph is computed again only when an
 * input is replaced. State must therefore be changed by putting new objects in place.
 */
import { createSelector, Selector, StateToken } from "@ngxs/store";
import type { Tool } from "@app/core/records/tool";
import type { ScrollCaptureMode } from "@app/core/view/view.records";
import { EngineConfigState } from "./engine-config.state";
import {
  CanvasHeightBreakpoint,
  type EngineContextMenu,
  type EnginePosition,
  type EngineStateModel,
  type PlaythroughSettings,
  type ViewGraphRank,
} from "./engine.records";
import { getAvailableSubgraph, type Graph, type GraphNode } from "./nodes/graph";
import type { GraphMetadata } from "./nodes/graph-metadata";
import { getHeightBreakpoint } from "./nodes/view-graph";
import { XR } from "./xr/xr-state.model";

/** State token for services that `EngineState` injects: importing the class would be a cycle. */
export const ENGINE = new StateToken<EngineStateModel>("engine");

/** Selectors of the `engine` state, which `EngineState` inherits. */
export class EngineSelectors {
  /**
   * Gives the string kept in the state. The running engine object is not in the store:
   * EngineService holds it.
   */
  @Selector([ENGINE])
  static getEngine(state: EngineStateModel): string {
    return state.engine;
  }

  @Selector([ENGINE])
  static getReady(state: EngineStateModel): boolean {
    return state.ready;
  }

  /**
   * Whether the canvas takes part in the layout; getVisible tells whether it is transparent there,
   * so a canvas that can be seen needs both.
   */
  @Selector([ENGINE])
  static getDisplay(state: EngineStateModel): boolean {
    return state.display;
  }

  @Selector([ENGINE])
  static getScrollMode(state: EngineStateModel): ScrollCaptureMode {
    return state.scrollMode;
  }

  @Selector([ENGINE])
  static getVisible(state: EngineStateModel): boolean {
    return state.visible;
  }

  /**
   * The node lookup, the chapter's graph and the tree's graph all build on this. Nodes changed
   * inside the same Graph object would leave the two derived graphs stale.
   */
  @Selector([ENGINE])
  static getViewGraph(state: EngineStateModel): Graph {
    return state.viewGraph;
  }

  /**
   * Undefined while the state holds no metadata, so readers can't count on it as soon as there is
   * a graph.
   */
  @Selector([ENGINE])
  static getViewGraphMetadata(state: EngineStateModel): GraphMetadata | undefined {
    return state.viewGraphMetadata;
  }

  @Selector([ENGINE])
  static getEnginePosition(state: EngineStateModel): EnginePosition {
    return state.enginePosition;
  }

  @Selector([ENGINE])
  static getChapter(state: EngineStateModel): string {
    return state.chapter;
  }

  @Selector([ENGINE])
  static getActiveTool(state: EngineStateModel): Tool {
    return state.activeTool;
  }

  @Selector([ENGINE])
  static getShowCameraBar(state: EngineStateModel): boolean {
    return state.showCameraBar;
  }

  @Selector([ENGINE])
  static getShowProgressBar(state: EngineStateModel): boolean {
    return state.showProgressBar;
  }

  @Selector([ENGINE])
  static getShowLabels(state: EngineStateModel): boolean {
    return state.showLabels;
  }

  @Selector([ENGINE])
  static getAnimationPlaying(state: EngineStateModel): boolean {
    return state.animationPlaying;
  }

  @Selector([ENGINE])
  static getAutoplay(state: EngineStateModel): boolean {
    return state.autoplay;
  }

  @Selector([ENGINE])
  static getXrayModeEnabled(state: EngineStateModel): boolean {
    return state.xrayModeEnabled;
  }

  /**
   * Both null and undefined mean no node, so test for either instead of comparing with null
   * strictly.
   */
  @Selector([ENGINE])
  static getHoveredNode(state: EngineStateModel): GraphNode | null | undefined {
    return state.hoveredNode;
  }

  @Selector([ENGINE])
  static getLabelEditNode(state: EngineStateModel): GraphNode | null | undefined {
    return state.labelEditNode;
  }

  @Selector([ENGINE])
  static getContextMenu(state: EngineStateModel): EngineContextMenu {
    return state.contextMenu;
  }

  @Selector([ENGINE])
  static getPlaybackSpeed(state: EngineStateModel): number {
    return state.playbackSpeed;
  }

  @Selector([ENGINE])
  static getWatermarkEnabled(state: EngineStateModel): boolean {
    return state.watermarkEnabled;
  }

  @Selector([ENGINE])
  static getWebGLContextName(state: EngineStateModel): string | undefined {
    return state.webGLContextName;
  }

  /**
   * Both orders are maps by node id. An id that isn't in them gives undefined, which a sort has to
   * deal with before subtracting ranks.
   */
  @Selector([ENGINE])
  static getViewGraphRank(state: EngineStateModel): ViewGraphRank {
    return state.viewGraphRank;
  }

  @Selector([ENGINE])
  static getQuerying(state: EngineStateModel): boolean {
    return state.queryingAnatomy;
  }

  /**
   * Picks the single flag instead of the stats object, so a change of showAdvancedTools alone
   * doesn't reach those who select this.
   */
  @Selector([ENGINE])
  static getStatsEnabled(state: EngineStateModel): boolean {
    return state.stats.enabled;
  }

  @Selector([ENGINE])
  static getShowAdvancedStatsTools(state: EngineStateModel): boolean {
    return state.stats.showAdvancedTools;
  }

  @Selector([ENGINE])
  static getClickPickEnabled(state: EngineStateModel): boolean {
    return state.pickState.clickEnabled;
  }

  @Selector([ENGINE])
  static getHoverPickEnabled(state: EngineStateModel): boolean {
    return state.pickState.hoverEnabled;
  }

  /**
   * Changes with any of the settings. Whoever needs just the switch is better served by
   * getPlaythroughEnabled, which stays the same when, say, the countdown changes.
   */
  @Selector([ENGINE])
  static getPlaythroughSettings(state: EngineStateModel): PlaythroughSettings {
    return state.playthrough;
  }

  @Selector([ENGINE])
  static getPlaythroughEnabled(state: EngineStateModel): boolean {
    return state.playthrough.enabled;
  }

  /** Node id → the view graph's node. */
  static getViewGraphNode = createSelector(
    [EngineSelectors.getViewGraph],
    (graph: Graph) =>
      (id: string): GraphNode | undefined =>
        graph.nodes.get(id),
  );

  /** The nodes that belong to the chapter. */
  static getChapterViewGraph = createSelector([EngineSelectors.getViewGraph], (graph: Graph) =>
    getAvailableSubgraph(graph),
  );

  /** What the anatomy tree shows. */
  static getTreeGraph = createSelector(
    [EngineSelectors.getViewGraph, EngineConfigState.getShowUnavailableNodes],
    (graph: Graph, showUnavailable: boolean) => (showUnavailable ? graph : getAvailableSubgraph(graph)),
  );

  /**
   * An active XR session counts as Standard whatever the canvas's height on the page. The inner
   * selector narrows the XR state to its active flag, so other XR changes don't cause a new
   * calculation. A missing position passes an undefined height on to getHeightBreakpoint.
   */
  static getCanvasHeightBreakpoint = createSelector(
    [EngineSelectors.getEnginePosition, createSelector([XR], ({ active }) => active)],
    (position: EnginePosition | undefined, xrActive: boolean): CanvasHeightBreakpoint =>
      xrActive ? CanvasHeightBreakpoint.Standard : getHeightBreakpoint(position?.height),
  );
}
