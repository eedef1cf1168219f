/*
 * Defines the messages by which the app asks for changes to the 3D view or announces what happened
 * there. NGXS finds the handlers of an action by its static type string, so each string has to
 * stay unique; renaming a class alone changes nothing at run time. The constructor arguments are
 * the payload, read-only because one instance reaches every handler and listener. Some actions
 * form a sequence, such as a query and its success or failure, while others carry a complete value
 * or just the fields to change.
 */
import type { NodeInfoSource } from "@app/core/records/node-info-source";
import type { NodeDescription } from "./nodes/node-info";
import type { Tool } from "@app/core/records/tool";
import type { ScrollCaptureMode } from "@app/core/view/view.records";
import type { EnginePosition, PickState, PlaythroughSettings } from "./engine.records";
import type { Graph, GraphNode } from "./nodes/graph";
import type { ChapterNodeStates } from "./nodes/node-state";
import type { PickHit } from "./pick-hit";

export class EngineLoad {
  static readonly type = "[Engine] Load";
}

export class EngineLoadSuccess {
  static readonly type = "[Engine] Load Success";
  constructor(readonly result: string) {}
}

/**
 * Carries the flag itself, so the same action can also take readiness back.
 */
export class SetReady {
  static readonly type = "[Engine] Set Ready";
  constructor(readonly ready: boolean) {}
}

/**
 * Separate from SetVisibilityOf3DScene: the state's display flag decides whether the canvas takes
 * part in the layout, while its visible flag makes it transparent and leaves its place on the
 * page.
 */
export class SetDisplayOf3DScene {
  static readonly type = "[Engine] Set Display of 3D Scene";
  constructor(readonly display: boolean) {}
}

/**
 * Takes a ScrollCaptureMode, not a boolean, so a caller has to choose one of the modes instead of
 * passing true or false.
 */
export class SetZoomViaScrollAllowed {
  static readonly type = "[Engine] Set Zoom via scroll Allowed";
  constructor(readonly scrollMode: ScrollCaptureMode) {}
}

/** Announces that the wheel hint is due, or no longer. */
export class SetScrollAlertShwon {
  static readonly type = "[Engine] Set Scroll Alert Shwon";
  constructor(readonly shown: boolean) {}
}

export class SetVisibilityOf3DScene {
  static readonly type = "[Engine] Set Visibility of 3D Scene";
  constructor(readonly visible: boolean) {}
}

/** Fades the canvas to a colour; `FadeComplete` follows. */
export class Fade {
  static readonly type = "[Engine] Fade";
  constructor(
    readonly color: string,
    /** seconds */
    readonly duration: number,
  ) {}
}

/**
 * Carries neither colour nor duration: a listener that must know which fade has ended has to
 * remember the one it asked for.
 */
export class FadeComplete {
  static readonly type = "[Engine] Fade Complete";
}

export class SetGraph {
  static readonly type = "[Engine] Set Graph";
  constructor(readonly graph: Graph) {}
}

/**
 * Has no payload, so the handler can work only on a graph that is already held. Dispatch it after
 * the graph has been set.
 */
export class CreateGraphSearchIndex {
  static readonly type = "[Engine] Create Graph Search Index";
}

export class GetGraphMetadata {
  static readonly type = "[Engine] Get Graph Metadata";
}

export class ClearGraph {
  static readonly type = "[Engine] Clear Graph";
}

export class SetXrayMode {
  static readonly type = "[Engine] Set Xray Mode";
  constructor(readonly enabled: boolean) {}
}

export class SetEngineChapter {
  static readonly type = "[Engine] Set Engine Chapter";
  constructor(readonly chapterId: string) {}
}

/** Announces a tap or click on the canvas; `node` is null beside the model. */
export class ClickNode {
  static readonly type = "[Engine] Click Node";
  constructor(
    readonly node: GraphNode | null,
    readonly event: Event | null,
    readonly hit: PickHit | null,
  ) {}
}

/**
 * Carries the same pair as EngineContextMenu in the state. Either may be null, so a reader has to
 * check the node and the hit separately.
 */
export class SetContextmenu {
  static readonly type = "[Engine] Set Contextmenu";
  constructor(
    readonly node: GraphNode | null,
    readonly hit: PickHit | null,
  ) {}
}

/** The canvas host moves the camera. */
export class FlyToObject {
  /**
   * The duration comes last, so giving one means giving animate too: ("heart", true, 2) flies for
   * two seconds, while ("heart") animates for a time that depends on the distance.
   */
  static readonly type = "[Engine] Fly To Object";
  constructor(
    readonly objectId: string,
    readonly animate = true,
    /** seconds; by distance when absent */
    readonly animationDuration?: number,
  ) {}
}

/**
 * The record's values are unknown, so the changed objects are to be read from its keys and their
 * new state looked up in nodes, not taken from the values.
 */
export class SynchronizeVisibleNodesOnTree {
  static readonly type = "[Engine] Synchronize Visible Nodes On Tree";
  constructor(
    /** its keys are the objects that changed */
    readonly leafVisibilityState: Readonly<Record<string, unknown>>,
    readonly nodes: Readonly<ChapterNodeStates>,
  ) {}
}

/**
 * Unlike the visible, pickable and available variants, this one brings no node states along, so
 * its handler has just the record to go by.
 */
export class SynchronizeRenderableStateOfNodesOnTree {
  static readonly type = "[Engine] Synchronize Renderable State of Nodes On Tree";
  constructor(readonly leafRenderableState: Readonly<Record<string, unknown>>) {}
}

export class SynchronizePickableStateOfNodesOnTree {
  static readonly type = "[Engine] Synchronize Pickable State of Nodes On Tree";
  constructor(
    readonly leafPickableState: Readonly<Record<string, unknown>>,
    readonly nodes: Readonly<ChapterNodeStates>,
  ) {}
}

export class SynchronizeAvailableStateOfNodesOnTree {
  static readonly type = "[Engine] Synchronize Available State of Nodes On Tree";
  constructor(
    readonly leafAvailableState: Readonly<Record<string, unknown>>,
    readonly nodes: Readonly<ChapterNodeStates>,
  ) {}
}

/**
 * Carries the wanted state instead of flipping the present one, so dispatching it twice with the
 * same value asks for the same result.
 */
export class ToggleCameraBar {
  static readonly type = "[Engine] Toggle Camera Bar";
  constructor(readonly show: boolean) {}
}

export class ToggleProgressBar {
  static readonly type = "[Engine] Toggle Progress Bar";
  constructor(readonly show: boolean) {}
}

/**
 * Here show may be left out. The handler then receives undefined, which it must tell apart from
 * false: a plain truthiness test would treat both alike.
 */
export class ToggleLabels {
  static readonly type = "[Engine] Toggle Labels";
  constructor(readonly show?: boolean) {}
}

export class SetActiveTool {
  static readonly type = "[Engine] Set active tool";
  constructor(readonly tool: Tool) {}
}

export class PlayChapterAnimation {
  static readonly type = "[Engine] Play chapter animation";
}

/**
 * Plays by default: new PlayAnimation() carries true, and stopping takes an explicit false.
 */
export class PlayAnimation {
  static readonly type = "[Engine] Play animation";
  constructor(readonly play = true) {}
}

export class SetAnimationPlaying {
  static readonly type = "[Engine] Set animation playing";
  constructor(readonly playing: boolean) {}
}

export class SetPlaybackSpeed {
  static readonly type = "[Engine] Set playback speed";
  constructor(readonly speed: number) {}
}

/** The canvas host restarts the chapter. */
export class PlayChapterFromStart {
  static readonly type = "[Engine] Play chapter from start";
}

export class SetAutoplay {
  static readonly type = "[Engine] Set autoplay";
  constructor(readonly enable: boolean) {}
}

/**
 * One layer number applies to the whole list, so nodes meant for different layers need an action
 * each.
 */
export class SetObjectLayerOrder {
  static readonly type = "[Engine] Set object layer order";
  constructor(
    readonly nodes: readonly GraphNode[],
    readonly layer: number,
  ) {}
}

/**
 * Names the node by id, not by object, so the sender needs no GraphNode at hand.
 */
export class SetObjectDisplayName {
  static readonly type = "[Engine] Set object display name";
  constructor(
    readonly nodeId: string,
    readonly displayName: string,
  ) {}
}

export class AutoSortObjectLayerOrders {
  static readonly type = "[Engine] Auto Sort object layer orders";
}

export class ResetObjectLayerOrders {
  static readonly type = "[Engine] Reset object layer orders";
}

/**
 * Takes a complete position, not a partial one: every field but right and bottom must be given,
 * even where the CSS position is "static" and the edges don't count.
 */
export class SetEnginePosition {
  static readonly type = "[Engine] Set Engine Position";
  constructor(readonly position: EnginePosition) {}
}

export class ResetEnginePosition {
  static readonly type = "[Engine] Reset Engine Position";
}

/** Announces that the studio has reset its scene. */
export class ResetInteractions {
  static readonly type = "[Engine] Reset Interactions";
}

/** One effect with its parameters, as a chapter stores it. */
export interface PostProcessingEffect {
  effect: string;
  [parameter: string]: unknown;
}

export class SetPostProcessingEffects {
  static readonly type = "[Engine] Set Post Processing Effects";
  constructor(readonly effects: readonly PostProcessingEffect[]) {}
}

/** Chapter properties by dotted key, such as "fog.density". */
export class SetProperties {
  static readonly type = "[Engine] Set Properties";
  constructor(readonly properties: Readonly<Record<string, unknown>>) {}
}

/**
 * The mode is a plain string, so the compiler catches no misspelling.
 * EngineRendererService.setTransparencyMode takes the same kind of string and hands the chapter's
 * fallback along for a mode that the renderer lacks.
 */
export class SetTransparencyMode {
  static readonly type = "[Engine] Set Transparency Mode";
  constructor(readonly mode: string) {}
}

export class ExpandViewTreeNode {
  static readonly type = "[Engine] Expand ViewTree Node";
  constructor(readonly node: GraphNode) {}
}

export class CollapseViewTreeNode {
  static readonly type = "[Engine] Collapse ViewTree Node";
  constructor(readonly node: GraphNode) {}
}

export class CollapseAllViewTreeNodes {
  static readonly type = "[Engine] Collapse All ViewTree Nodes";
}

/**
 * A null node means that nothing is hovered. Event and hit may be left out as well as null, unlike
 * in ClickNode, so readers have to expect undefined too.
 */
export class HoverNode {
  static readonly type = "[Engine] Hover Node";
  constructor(
    readonly node: GraphNode | null,
    readonly event?: Event | null,
    readonly hit?: PickHit | null,
  ) {}
}

/**
 * The node is a required argument, so ending the edit takes an explicit null.
 */
export class SetLabelEditNode {
  static readonly type = "[Engine] Set Label Edit Node";
  constructor(readonly node: GraphNode | null) {}
}

export class SetNodeInfo {
  static readonly type = "[Engine] Set Node Info";
  constructor(
    readonly node: GraphNode,
    readonly info?: NodeDescription | null,
  ) {}
}

/**
 * The answer comes as QueryNodeInfoSuccess or QueryNodeInfoFailure. Both repeat the node, so an
 * answer can be matched to its query even when several are under way and finish out of order.
 */
export class QueryNodeInfo {
  static readonly type = "[Engine] Query Node Info";
  constructor(
    readonly node: GraphNode,
    readonly fallback: NodeInfoSource,
    readonly lang: string,
  ) {}
}

/**
 * Success doesn't promise a description: info may be null or absent, and a reader has to handle
 * that apart from QueryNodeInfoFailure.
 */
export class QueryNodeInfoSuccess {
  static readonly type = "[Engine] Query Node Info Success";
  constructor(
    readonly node: GraphNode,
    readonly info?: NodeDescription | null,
  ) {}
}

export class QueryNodeInfoFailure {
  static readonly type = "[Engine Nodes] Query Node Info Failure";
  constructor(readonly node: GraphNode) {}
}

export class SetWatermarkEnabled {
  static readonly type = "[Engine] Set Watermark Enabled";
  constructor(readonly enabled: boolean) {}
}

/**
 * Carries the context's name as text, not the WebGL context object, which keeps the payload plain
 * data.
 */
export class SetEngineWebGLContext {
  static readonly type = "[Engine] Set Engine WebGL Context";
  constructor(readonly context?: string) {}
}

/**
 * Both flags are required, as in the state's stats pair, so switching one means restating the
 * other.
 */
export class SetEngineStatsEnabled {
  static readonly type = "[Engine] Set Engine Stats Enabled";
  constructor(
    readonly enabled: boolean,
    readonly showAdvancedTools: boolean,
  ) {}
}

/**
 * Partial, so that clicking can be switched without knowing the setting for hovering. The handler
 * has to merge the fields into the state: replacing it with { clickEnabled: false } would lose
 * hoverEnabled.
 */
export class SetPickState {
  static readonly type = "[Engine] Set Pick State";
  constructor(readonly pickState: Partial<PickState>) {}
}

/**
 * Fields left out are meant to stay as they are: { loop: true } says nothing about the countdown.
 * Leave a key out instead of passing undefined, which a spread would copy over the old value.
 */
export class SetPlaythrough {
  static readonly type = "[Engine] Set Playthrough";
  constructor(readonly playthrough: Partial<PlaythroughSettings>) {}
}

export class SetPlaythroughEnabled {
  static readonly type = "[Engine] Set Playthrough Enabled";
  constructor(readonly enabled: boolean) {}
}
