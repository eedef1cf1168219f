import { inject, Injectable } from "@angular/core";
import { Action, State, type StateContext } from "@ngxs/store";
import { catchError, filter, finalize, from, mergeMap, switchMap, take } from "rxjs";
import { injectLazy } from "@app/core/util/lazy-service";
import { Tool } from "@app/core/records/tool";
import { ScrollCaptureMode } from "@app/core/view/view.records";
import { type RuleMap, SynchronizeRule } from "./nodes/election";
import { EngineCameraState } from "./camera/engine-camera.state";
import * as actions from "./engine.actions";
import { type EnginePosition, type EngineStateModel, EngineVisibility } from "./engine.records";
import { ENGINE, EngineSelectors } from "./engine.selectors";
import { EngineService } from "./engine.service";
import { applyLatinLabels, createGraph, getAncestorIds, getAvailableSubgraph, type StateValues } from "./nodes/graph";
import { GraphService } from "./nodes/graph.service";
import type { ChapterNodeStates } from "./nodes/node-state";
import { PostProcessingService } from "./scene/post-processing.service";
import { SceneService } from "./scene/scene.service";
import { completePosition, rankViewGraph, republish, sortIntoLayers, stateMapToNodeIds } from "./nodes/view-graph";

type Context = StateContext<EngineStateModel>;
type Keys = Readonly<Record<string, unknown>>;

const defaultEnginePosition: EnginePosition = {
  position: "static",
  viewportWidth: 0,
  viewportHeight: 0,
  left: 0,
  top: 0,
  width: 0,
  height: 0,
  visibility: EngineVisibility.Hidden,
  scale: 1,
};

const noRank = { depthFirstRank: new Map<string, number>(), initiallyShownRank: new Map<string, number>() };

/** What the page knows of the 3D view, and the anatomy tree of the open story. */
@State<EngineStateModel>({
  name: ENGINE,
  defaults: {
    ready: false,
    engine: "",
    chapter: "",
    display: true,
    visible: true,
    scrollMode: ScrollCaptureMode.Capture,
    viewGraph: createGraph(),
    viewGraphRank: noRank,
    queryingAnatomy: false,
    contextMenu: { node: null, hit: null },
    showProgressBar: true,
    showCameraBar: true,
    showLabels: true,
    activeTool: Tool.Select,
    animationPlaying: false,
    autoplay: true,
    playbackSpeed: 1,
    xrayModeEnabled: false,
    watermarkEnabled: false,
    stats: { enabled: false, showAdvancedTools: false },
    pickState: { clickEnabled: true, hoverEnabled: true },
    playthrough: {
      enabled: false,
      countdown: 3000,
      countdownDelay: 2000,
      forceAudio: true,
      loop: false,
      minimum: 10000,
    },
    enginePosition: defaultEnginePosition,
  },
  children: [EngineCameraState],
})
@Injectable()
export class EngineState extends EngineSelectors {
  private readonly engineService = inject(EngineService);
  private readonly graphService = inject(GraphService);
  private readonly sceneService = inject(SceneService);
  private readonly postProcessing = inject(PostProcessingService);

  // Their code comes with the first use, not with the first screen.
  private readonly contentInfo = injectLazy(
    async () => (await import("./nodes/content-info.service")).ContentInfoService,
  );
  private readonly graphMetadata = injectLazy(
    async () => (await import("./nodes/graph-metadata.service")).GraphMetadataService,
  );
  private readonly renderer = injectLazy(async () => (await import("./engine-renderer.service")).EngineRendererService);

  @Action(actions.EngineLoad)
  load(ctx: Context) {
    return ctx.dispatch(new actions.EngineLoadSuccess("engine"));
  }

  @Action(actions.EngineLoadSuccess)
  loadSuccess(ctx: Context, { result: engine }: actions.EngineLoadSuccess) {
    ctx.patchState({ engine });
  }

  @Action(actions.SetReady)
  setReady(ctx: Context, { ready }: actions.SetReady) {
    ctx.patchState({ ready });
  }

  @Action(actions.SetDisplayOf3DScene)
  setDisplay(ctx: Context, { display }: actions.SetDisplayOf3DScene) {
    ctx.patchState({ display });
  }

  @Action(actions.SetZoomViaScrollAllowed)
  setScrollMode(ctx: Context, { scrollMode }: actions.SetZoomViaScrollAllowed) {
    ctx.patchState({ scrollMode });
  }

  @Action(actions.SetVisibilityOf3DScene)
  setVisible(ctx: Context, { visible }: actions.SetVisibilityOf3DScene) {
    ctx.patchState({ visible });
  }

  @Action(actions.SetXrayMode)
  setXrayMode(ctx: Context, { enabled: xrayModeEnabled }: actions.SetXrayMode) {
    ctx.patchState({ xrayModeEnabled });
  }

  @Action(actions.SetEngineChapter)
  setChapter(ctx: Context, { chapterId: chapter }: actions.SetEngineChapter) {
    ctx.patchState({ chapter });
  }

  @Action(actions.SetContextmenu)
  setContextMenu(ctx: Context, { node, hit }: actions.SetContextmenu) {
    ctx.patchState({ contextMenu: { node, hit } });
  }

  @Action(actions.HoverNode)
  hoverNode(ctx: Context, { node: hoveredNode }: actions.HoverNode) {
    ctx.patchState({ hoveredNode });
  }

  @Action(actions.SetLabelEditNode)
  setLabelEditNode(ctx: Context, { node: labelEditNode }: actions.SetLabelEditNode) {
    ctx.patchState({ labelEditNode });
  }

  @Action(actions.ToggleCameraBar)
  toggleCameraBar(ctx: Context, { show: showCameraBar }: actions.ToggleCameraBar) {
    ctx.patchState({ showCameraBar });
  }

  @Action(actions.ToggleProgressBar)
  toggleProgressBar(ctx: Context, { show: showProgressBar }: actions.ToggleProgressBar) {
    ctx.patchState({ showProgressBar });
  }

  @Action(actions.ToggleLabels)
  toggleLabels(ctx: Context, { show }: actions.ToggleLabels) {
    ctx.patchState({ showLabels: show ?? !ctx.getState().showLabels });
  }

  @Action(actions.SetActiveTool)
  setActiveTool(ctx: Context, { tool: activeTool }: actions.SetActiveTool) {
    ctx.patchState({ activeTool });
  }

  @Action(actions.SetWatermarkEnabled)
  setWatermark(ctx: Context, { enabled: watermarkEnabled }: actions.SetWatermarkEnabled) {
    ctx.patchState({ watermarkEnabled });
  }

  @Action(actions.SetEngineWebGLContext)
  setWebGLContext(ctx: Context, { context: webGLContextName }: actions.SetEngineWebGLContext) {
    ctx.patchState({ webGLContextName });
  }

  @Action(actions.SetEngineStatsEnabled)
  setStats(ctx: Context, { enabled, showAdvancedTools }: actions.SetEngineStatsEnabled) {
    ctx.patchState({ stats: { enabled, showAdvancedTools } });
  }

  @Action(actions.SetPickState)
  setPickState(ctx: Context, { pickState }: actions.SetPickState) {
    ctx.patchState({ pickState: { ...ctx.getState().pickState, ...pickState } });
  }

  @Action(actions.SetPlaythrough)
  setPlaythrough(ctx: Context, { playthrough }: actions.SetPlaythrough) {
    const given = Object.entries(playthrough).filter(([, value]) => value !== undefined);
    ctx.patchState({ playthrough: { ...ctx.getState().playthrough, ...Object.fromEntries(given) } });
  }

  @Action(actions.SetPlaythroughEnabled)
  setPlaythroughEnabled(ctx: Context, { enabled }: actions.SetPlaythroughEnabled) {
    ctx.patchState({ playthrough: { ...ctx.getState().playthrough, enabled } });
  }

  @Action(actions.SetEnginePosition)
  setEnginePosition(ctx: Context, { position }: actions.SetEnginePosition) {
    ctx.patchState({ enginePosition: completePosition(position) });
  }

  @Action(actions.ResetEnginePosition)
  resetEnginePosition(ctx: Context) {
    ctx.patchState({ enginePosition: defaultEnginePosition });
  }

  // Animation and rendering

  @Action(actions.SetAnimationPlaying)
  setAnimationPlaying(ctx: Context, { playing: animationPlaying }: actions.SetAnimationPlaying) {
    ctx.patchState({ animationPlaying });
  }

  @Action(actions.SetPlaybackSpeed)
  setPlaybackSpeed(ctx: Context, { speed: playbackSpeed }: actions.SetPlaybackSpeed) {
    ctx.patchState({ playbackSpeed });
  }

  @Action(actions.SetAutoplay)
  setAutoplay(ctx: Context, { enable: autoplay }: actions.SetAutoplay) {
    ctx.patchState({ autoplay });
  }

  @Action(actions.SetPostProcessingEffects)
  setPostProcessingEffects(_ctx: Context, { effects }: actions.SetPostProcessingEffects) {
    // At once: another chapter may be about to show.
    this.postProcessing.setPostProcessingFeatures(effects);
  }

  @Action(actions.SetProperties)
  setProperties(_ctx: Context, { properties }: actions.SetProperties) {
    this.engineService.setProperties({ ...properties });
  }

  @Action(actions.SetTransparencyMode)
  async setTransparencyMode(_ctx: Context, { mode }: actions.SetTransparencyMode) {
    (await this.renderer()).setTransparencyMode(mode);
  }

  // View graph: nodes change in place, then the graph is published anew.

  @Action(actions.SetGraph)
  setGraph(ctx: Context, { graph }: actions.SetGraph) {
    ctx.patchState({ viewGraph: republish(graph), viewGraphRank: rankViewGraph(graph) });
    return ctx.dispatch(new actions.CreateGraphSearchIndex());
  }

  @Action(actions.ClearGraph)
  clearGraph(ctx: Context) {
    ctx.patchState({ viewGraph: createGraph(), viewGraphRank: noRank });
    return ctx.dispatch(new actions.CreateGraphSearchIndex());
  }

  @Action(actions.CreateGraphSearchIndex)
  createGraphSearchIndex(ctx: Context) {
    const { viewGraph } = ctx.getState();
    // Nobody waits for it: the search works without an index, only slower.
    this.sceneService
      .setViewGraphSearchIndex(viewGraph, getAvailableSubgraph(viewGraph))
      .catch((error: unknown) => console.warn("The anatomy tree's search index could not be made", error));
  }

  @Action(actions.GetGraphMetadata)
  getGraphMetadata(ctx: Context) {
    if (ctx.getState().viewGraphMetadata?.titlesToLatin.size) return undefined;
    return from(this.graphMetadata()).pipe(
      switchMap((service) => service.getGraphMetadata()),
      filter((metadata) => metadata !== undefined),
      take(1),
      mergeMap((viewGraphMetadata) => {
        const viewGraph = republish(applyLatinLabels(ctx.getState().viewGraph, viewGraphMetadata));
        ctx.patchState({ viewGraphMetadata, viewGraph });
        // The index made with the graph knows no Latin name yet.
        return ctx.dispatch(new actions.CreateGraphSearchIndex());
      }),
    );
  }

  @Action(actions.SynchronizeVisibleNodesOnTree)
  synchronizeVisible(ctx: Context, { leafVisibilityState, nodes }: actions.SynchronizeVisibleNodesOnTree) {
    this.synchronize(ctx, leafVisibilityState, { shown: SynchronizeRule.TrueWins }, (id) => nodes[id]?.shown);
    this.publish(ctx);
  }

  @Action(actions.SynchronizeAvailableStateOfNodesOnTree)
  synchronizeAvailable(ctx: Context, action: actions.SynchronizeAvailableStateOfNodesOnTree) {
    const nodes: ChapterNodeStates = action.nodes;
    const rules = { available: SynchronizeRule.TrueWins };
    this.synchronize(ctx, action.leafAvailableState, rules, (id) => nodes[id]?.available);
    this.publish(ctx);
  }

  @Action(actions.SynchronizePickableStateOfNodesOnTree)
  synchronizePickable(ctx: Context, { leafPickableState }: actions.SynchronizePickableStateOfNodesOnTree) {
    const objects = this.sceneService.getObjects();
    const rules = { pickable: SynchronizeRule.TrueWins };
    this.synchronize(ctx, leafPickableState, rules, (id) => objects.get(id)?.pickable);
    this.publish(ctx);
  }

  /** Only changes the nodes: nothing shows this flag at once. */
  @Action(actions.SynchronizeRenderableStateOfNodesOnTree)
  synchronizeRenderable(ctx: Context, action: actions.SynchronizeRenderableStateOfNodesOnTree) {
    this.synchronize(ctx, action.leafRenderableState, { renderable: SynchronizeRule.FalseWins }, () => true);
  }

  @Action(actions.SetObjectLayerOrder)
  setObjectLayerOrder(ctx: Context, { nodes, layer }: actions.SetObjectLayerOrder) {
    const value = Number.isFinite(layer) ? layer : 0;
    const { viewGraph } = ctx.getState();
    const ids = nodes.flatMap(({ id }) => this.graphService.getDescendants(viewGraph, id, true));
    this.setLayers(
      ctx,
      ids.map((id) => ({ id, layer: value })),
    );
  }

  @Action(actions.AutoSortObjectLayerOrders)
  autoSortLayers(ctx: Context) {
    const candidates = this.sceneService.getEnabledLeafIds();
    this.setLayers(ctx, sortIntoLayers(this.sceneService.getObjectLayerValues(candidates)));
  }

  @Action(actions.ResetObjectLayerOrders)
  resetLayers(ctx: Context) {
    this.setLayers(
      ctx,
      this.sceneService.getEnabledLeafIds().map((id) => ({ id, layer: 0 })),
    );
  }

  @Action(actions.SetObjectDisplayName)
  setObjectDisplayName(ctx: Context, { nodeId, displayName }: actions.SetObjectDisplayName) {
    const object = this.sceneService.getObjectById(nodeId);
    if (object) object.displayName = displayName;
    const node = ctx.getState().viewGraph.nodes.get(nodeId);
    if (!node) return;
    node.label = displayName;
    this.publish(ctx);
  }

  @Action(actions.ExpandViewTreeNode)
  expandNode(ctx: Context, { node }: actions.ExpandViewTreeNode) {
    this.setExpanded(ctx, getAncestorIds(ctx.getState().viewGraph, node.id, true), true);
  }

  @Action(actions.CollapseViewTreeNode)
  collapseNode(ctx: Context, { node }: actions.CollapseViewTreeNode) {
    this.setExpanded(ctx, [node.id], false);
  }

  @Action(actions.CollapseAllViewTreeNodes)
  collapseAllNodes(ctx: Context) {
    this.setExpanded(ctx, ctx.getState().viewGraph.nodes.keys(), false);
  }

  // Descriptions of anatomy

  @Action(actions.QueryNodeInfo)
  queryNodeInfo(ctx: Context, { node, fallback, lang }: actions.QueryNodeInfo) {
    ctx.patchState({ queryingAnatomy: true });
    return from(this.contentInfo()).pipe(
      switchMap((service) => service.queryNodeInfo(node.label ?? "", fallback, lang)),
      switchMap((info) => ctx.dispatch(new actions.QueryNodeInfoSuccess(node, info))),
      catchError(() => ctx.dispatch(new actions.QueryNodeInfoFailure(node))),
      finalize(() => ctx.patchState({ queryingAnatomy: false })),
    );
  }

  @Action(actions.QueryNodeInfoSuccess)
  queryNodeInfoSuccess(ctx: Context, { node, info }: actions.QueryNodeInfoSuccess) {
    return ctx.dispatch(new actions.SetNodeInfo(node, info));
  }

  @Action(actions.SetNodeInfo)
  setNodeInfo(ctx: Context, { node, info }: actions.SetNodeInfo) {
    const viewNode = ctx.getState().viewGraph.nodes.get(node.id);
    if (!viewNode || !info) return;
    Object.assign(viewNode, { description: info.description, info });
    this.publish(ctx);
  }

  private publish(ctx: Context): void {
    ctx.patchState({ viewGraph: republish(ctx.getState().viewGraph) });
  }

  /** Gives each changed node the flag that one of its scene leaves has, and elects its ancestors anew. */
  private synchronize(
    ctx: Context,
    changed: Keys,
    rules: RuleMap,
    readLeaf: (id: string) => boolean | undefined,
  ): void {
    const { viewGraph } = ctx.getState();
    const [name] = Object.keys(rules);
    const hasFlag = this.sceneService.makeLeafTest(readLeaf);
    const states = new Map<string, StateValues>();
    for (const id of stateMapToNodeIds(viewGraph, changed)) {
      const value = hasFlag(id);
      // Most callers hand over every node, whatever few have changed: the others' parents need no new election.
      if (viewGraph.nodes.get(id)?.boolState[name] !== value) states.set(id, { [name]: value });
    }
    this.graphService.synchronize(viewGraph, rules, states);
  }

  private setLayers(ctx: Context, layers: readonly { id: string; layer: number }[]): void {
    const objects = this.sceneService.getObjects();
    for (const { id, layer } of layers) {
      this.sceneService.setObjectLayer(objects, id, layer);
      this.graphService.setState(ctx.getState().viewGraph, id, { layer });
    }
    this.publish(ctx);
  }

  private setExpanded(ctx: Context, ids: Iterable<string>, expanded: boolean): void {
    const { viewGraph } = ctx.getState();
    for (const id of ids) this.graphService.setState(viewGraph, id, { expanded });
    this.publish(ctx);
  }
}
