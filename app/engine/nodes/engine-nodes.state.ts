/*
 * Keeps the flags, paint and variant of every node per chapter, along with the patches from which
 * the scene learns what to change. Most handlers compute a change from the current state, which
 * yields a final state plus forward and inverse patches; `store` writes that state and may save
 * the patches as one undo step. Such a step names the action that replays it, so undone changes
 * come back through `patchNodes` and `patchFoundNode`. The found node lies over the chapter's
 * nodes: what it reveals looks shown without the nodes being written. A handler that touches both
 * has to update the found node before it computes the node change.
 */
import { inject, Injectable } from "@angular/core";
import { Action, createSelector, Selector, State, type StateContext } from "@ngxs/store";
import { applyNodeShownPatch } from "./nodes-shown";
import { UndoActions, type UndoPatch } from "@app/core/undo/undo.actions";
import type { PaintRecipe } from "@app/core/color/paint-recipe";
import { EngineConfigState } from "../engine-config.state";
import {
  CopyNodesPaint,
  DuplicateNodeState,
  EngineNodesReset,
  InitNodes,
  PatchFoundNode,
  PatchNodes,
  SetActiveChapter,
  SetFoundNode,
  UpdateNodesAvailable,
  UpdateNodesChecked,
  UpdateNodesPaint,
  UpdateNodesPickable,
  UpdateNodesSelected,
  UpdateNodesShown,
  UpdateNodeVariants,
  UpdateTweenNodesShown,
} from "./engine-nodes.actions";
import { filterAvailable } from "./graph";
import type {
  ChapterNodeStates,
  EngineNodesStateModel,
  FoundNode,
  NodeState,
  NodeStatePatch,
  NodeStates,
} from "./node-state";
import { applyNodePatches, NodeStateRecorder } from "./node-state-recorder";
import {
  copyNodeStateProperty,
  logElsewhere,
  publishPatches,
  readdressPatches,
  type RecordedChange,
  recordNodeChange,
  updateFlags,
  updatePaint,
} from "./node-state-updates";
import { SetXrayMode } from "../engine.actions";
import { SceneService } from "../scene/scene.service";

type Context = StateContext<EngineNodesStateModel>;

/**
 * One shared object, so that `getNodes` returns the same reference while there is nothing to show
 * and the memoized selectors built on it don't run again.
 */
const noNodes: ChapterNodeStates = {};

/** Runs after every change of any node, so it avoids building a filtered copy first. */
function findAvailable(nodes: ChapterNodeStates, flag: "checked" | "selected", showUnavailable: boolean): NodeState[] {
  const found: NodeState[] = [];
  for (const id in nodes) {
    const node = nodes[id];
    // The flag alone isn't enough: a checked node that is unavailable is found only while
    // unavailable nodes are shown.
    if (node[flag] && (showUnavailable || node.available)) found.push(node);
  }
  return found;
}

/** What is shown, painted, pickable and selected, for every chapter; the scene follows through `patches`. */
@State<EngineNodesStateModel>({ name: "engineNodes", defaults: { patches: [], patchesForChapter: {} } })
@Injectable()
export class EngineNodesState {
  private readonly sceneService = inject(SceneService);

  @Selector()
  static getState(state: EngineNodesStateModel): EngineNodesStateModel {
    return state;
  }

  @Selector()
  static getAllNodeState(state: EngineNodesStateModel): NodeStates | undefined {
    return state.nodeState;
  }

  @Selector()
  static getActiveChapter(state: EngineNodesStateModel): string | undefined {
    return state.activeChapterId;
  }

  @Selector()
  static getPatches(state: EngineNodesStateModel): NodeStatePatch[] {
    return state.patches;
  }

  @Selector()
  static getFoundNode({ foundNode }: EngineNodesStateModel): FoundNode | undefined {
    return foundNode;
  }

  @Selector([EngineNodesState.getFoundNode])
  static getRevealedIds(foundNode?: FoundNode): readonly string[] | undefined {
    return foundNode?.revealedIds;
  }

  /**
   * Falls back to the shared empty object before any node state is set and for a chapter that has
   * none, so the selectors below needn't handle undefined.
   */
  static getNodes = createSelector(
    [EngineNodesState.getAllNodeState, EngineNodesState.getActiveChapter],
    (nodeState: NodeStates | undefined, chapterId: string | undefined): ChapterNodeStates =>
      nodeState?.[chapterId ?? ""] ?? noNodes,
  );

  /**
   * With unavailable nodes shown, the chapter's own object is passed on, which spares both the
   * filtering and a new reference.
   */
  static getAvailableNodes = createSelector(
    [EngineNodesState.getNodes, EngineConfigState.getShowUnavailableNodes],
    (nodes: ChapterNodeStates, showUnavailable: boolean): ChapterNodeStates =>
      showUnavailable ? nodes : filterAvailable(nodes),
  );

  /** The chapter's nodes as the scene shows them: what is revealed counts as shown. */
  static getVisibleNodes = createSelector(
    [EngineNodesState.getNodes, EngineNodesState.getRevealedIds],
    (nodes: ChapterNodeStates, revealedIds?: readonly string[]): ChapterNodeStates =>
      revealedIds
        ? { ...nodes, ...Object.fromEntries(revealedIds.map((id) => [id, { ...nodes[id], shown: true }])) }
        : nodes,
  );

  /** Object id → the object's paint in the active chapter. */
  static getNodePaint = createSelector(
    [EngineNodesState.getNodes],
    (nodes: ChapterNodeStates) =>
      (objectId: string): PaintRecipe | undefined =>
        nodes[objectId]?.paint,
  );

  static getNodeIds = createSelector([EngineNodesState.getNodes], (nodes: ChapterNodeStates) => Object.keys(nodes));

  static getCheckedNodes = createSelector(
    [EngineNodesState.getNodes, EngineConfigState.getShowUnavailableNodes],
    (nodes: ChapterNodeStates, showUnavailable: boolean) => findAvailable(nodes, "checked", showUnavailable),
  );

  static getCheckedNodeIds = createSelector([EngineNodesState.getCheckedNodes], (nodes: NodeState[]) =>
    nodes.map((node) => node.objectId),
  );

  /**
   * A number compares by value, so whoever reads the count isn't disturbed when the list is
   * rebuilt with the same length, as happens when some other node changes.
   */
  static getCheckedNodesCount = createSelector(
    [EngineNodesState.getCheckedNodes],
    (nodes: NodeState[]) => nodes.length,
  );

  /**
   * `updateNodesSelected` leaves at most one node selected, so the first one found is the
   * selection. It reads as undefined while that node is unavailable and such nodes aren't shown.
   */
  static getSelectedNode = createSelector(
    [EngineNodesState.getNodes, EngineConfigState.getShowUnavailableNodes],
    (nodes: ChapterNodeStates, showUnavailable: boolean): NodeState | undefined =>
      findAvailable(nodes, "selected", showUnavailable)[0],
  );

  @Action(EngineNodesReset)
  reset(ctx: Context) {
    // Replaces the state as a whole. A `patchState` would merge and leave the old node state,
    // active chapter and found node in place.
    ctx.setState({ patches: [], patchesForChapter: {} });
  }

  @Action(InitNodes)
  initNodes(ctx: Context, { nodeState }: InitNodes) {
    ctx.patchState({ nodeState });
  }

  @Action(SetActiveChapter)
  setActiveChapter(ctx: Context, { activeChapterId }: SetActiveChapter) {
    const { nodeState, patchesForChapter } = ctx.getState();
    // The log lists the patches a chapter has gathered; a chapter without one starts with an empty
    // list, which is entered under its id below.
    const log = patchesForChapter[activeChapterId] ?? [];
    const nodes = nodeState?.[activeChapterId];
    // One write for all of it, so that no selector sees the new chapter's id together with the
    // patches or the found node of the previous one. A chapter without nodes still becomes active,
    // and the node state then stays as it is.
    ctx.patchState({
      activeChapterId,
      foundNode: undefined,
      ...(nodes && { nodeState: { ...nodeState, [activeChapterId]: this.adoptVariants(nodes, log) } }),
      // A new list each time: the second of two equal calls must reach the scene as well.
      patches: [...log],
      patchesForChapter: { ...patchesForChapter, [activeChapterId]: log },
    });
  }

  @Action(DuplicateNodeState)
  duplicateNodeState(ctx: Context, { originalChapterId, copyChapterId }: DuplicateNodeState) {
    const { nodeState, patchesForChapter } = ctx.getState();
    const original = nodeState?.[originalChapterId];
    if (!original) return;
    // The second element of a patch's path is the chapter id, so copied patches have to name the
    // copy; otherwise they would go on addressing the original.
    const log = readdressPatches(patchesForChapter[originalChapterId] ?? [], copyChapterId);
    // Both chapters now refer to the same node object. Nodes must therefore be replaced and not
    // written in place, or a change to one chapter would show in the other.
    ctx.patchState({
      nodeState: { ...nodeState, [copyChapterId]: original },
      patchesForChapter: { ...patchesForChapter, [copyChapterId]: log },
    });
  }

  @Action(PatchNodes)
  patchNodes(ctx: Context, { patches }: PatchNodes) {
    const state = ctx.getState();
    if (!state.nodeState) return;
    // The patches are applied to the node state whichever chapter they belong to; only the way
    // they reach the scene differs. With chapter "a" active, patches for "a" and "b" both change
    // `nodeState`, but only the one for "a" is published, while the one for "b" goes to the logs.
    const nodeState = applyNodePatches(state.nodeState, patches);
    // During a chapter change, an undo may affect the next chapter. Its patches must not reach the scene yet.
    const isShown = ({ path }: NodeStatePatch) => path[1] === state.activeChapterId;
    const patchesForChapter = logElsewhere(
      state.patchesForChapter,
      patches.filter((patch) => !isShown(patch)),
    );
    // Starts from the logs computed above, so what was logged for other chapters is kept in the
    // same write.
    ctx.setState(publishPatches({ ...state, nodeState, patchesForChapter }, patches.filter(isShown)));
  }

  @Action(UpdateTweenNodesShown)
  updateTweenNodesShown(ctx: Context, { show, objectIds }: UpdateTweenNodesShown) {
    const change = applyNodeShownPatch(
      ctx.getState(),
      new UpdateNodesShown(show, objectIds, null, false, true, true),
      this.sceneService,
    );
    // Takes over the nodes alone. The patch list stays the same, so nothing is announced to the
    // scene through it, and no undo step is saved.
    if (change) ctx.patchState({ nodeState: change.finalState.nodeState });
  }

  @Action(UpdateNodesShown)
  updateNodesShown(ctx: Context, action: UpdateNodesShown) {
    // Has to come first, because it may write the found node, and the change below is computed
    // from the state read afterwards. In the opposite order `store` would write a final state that
    // still holds the old found node and bring the reveal back.
    const reveal = this.reduceReveal(ctx, action);
    return this.store(ctx, applyNodeShownPatch(ctx.getState(), action, this.sceneService), action.record, reveal);
  }

  @Action(UpdateNodesSelected)
  updateNodesSelected(ctx: Context, { objectId }: UpdateNodesSelected) {
    const change = recordNodeChange(ctx.getState(), (nodes) => {
      // Writes the flag on each node, so selecting one deselects the others, and an id that isn't
      // among the nodes clears the selection.
      for (const id in nodes.nodes) nodes.set(id, "selected", id === objectId);
    });
    if (change) ctx.patchState({ nodeState: change.finalState.nodeState });
  }

  @Action(UpdateNodesChecked)
  updateNodesChecked(ctx: Context, { checked: value, objectIds, patch }: UpdateNodesChecked) {
    const change = recordNodeChange(
      ctx.getState(),
      (nodes) => updateFlags(this.sceneService, nodes, ["checked"], { value, objectIds, patch }),
      false,
    );
    // Set on the final state and not by a second write, so the new check marks and the end of the
    // find arrive together. If nothing changed, the found node stays.
    if (change) change.finalState.foundNode = undefined;
    return this.store(ctx, change, false);
  }

  @Action(SetFoundNode)
  setFoundNode(ctx: Context, { foundNode }: SetFoundNode) {
    ctx.patchState({ foundNode });
  }

  @Action(PatchFoundNode)
  patchFoundNode(ctx: Context, { foundNodes }: PatchFoundNode) {
    // The last entry counts, since each one is a complete found node and not a difference. The
    // list must not be empty.
    const foundNode = foundNodes.at(-1)!;
    const current = ctx.getState().foundNode;
    // The selection may have ended since.
    if (current?.objectId === foundNode.objectId) ctx.patchState({ foundNode });
  }

  /** Whoever switches x-ray mode decides what is glass from then on. */
  @Action(SetXrayMode)
  forgetFoundNode(ctx: Context) {
    ctx.patchState({ foundNode: undefined });
  }

  @Action(UpdateNodesPickable)
  updateNodesPickable(ctx: Context, { pickable: value, objectIds, patch }: UpdateNodesPickable) {
    const change = recordNodeChange(ctx.getState(), (nodes) =>
      updateFlags(this.sceneService, nodes, ["pickable"], { value, objectIds, patch }),
    );
    return this.store(ctx, change);
  }

  @Action(UpdateNodesPaint)
  updateNodesPaint(ctx: Context, { recipe: value, objectIds, patch, record, keepsRevealed }: UpdateNodesPaint) {
    // What was only revealed is about to become shown for good: the found node gives up its ids,
    // and the same objects get `shown` in the node change. Without `keepsRevealed` the list is
    // empty and both steps fall away.
    const revealedIds = (keepsRevealed && ctx.getState().foundNode?.revealedIds) || [];
    const reveal = revealedIds.length ? this.setRevealedIds(ctx) : undefined;
    const change = recordNodeChange(ctx.getState(), (nodes) => {
      updatePaint(this.sceneService, nodes, { value, objectIds, patch });
      // Without this, an object that was visible only through the reveal would vanish once the
      // reveal has ended.
      for (const id of revealedIds) nodes.set(id, "shown", true);
    });
    return this.store(ctx, change, record, reveal);
  }

  @Action(UpdateNodesAvailable)
  updateNodesAvailable(ctx: Context, { available: value, objectIds, patch }: UpdateNodesAvailable) {
    // Both flags get the same value in one change, so what becomes unavailable can't be picked
    // either, and undo restores the two together.
    const change = recordNodeChange(ctx.getState(), (nodes) =>
      updateFlags(this.sceneService, nodes, ["available", "pickable"], { value, objectIds, patch }),
    );
    return this.store(ctx, change);
  }

  @Action(CopyNodesPaint)
  copyNodesPaint(ctx: Context, { objectIds, sourceChapterId }: CopyNodesPaint) {
    const source = ctx.getState().nodeState?.[sourceChapterId];
    if (!source) return;
    const change = recordNodeChange(ctx.getState(), (nodes) =>
      copyNodeStateProperty(this.sceneService, source, nodes, objectIds, "paint"),
    );
    return this.store(ctx, change);
  }

  @Action(UpdateNodeVariants)
  updateNodeVariants(ctx: Context, { objectVariants, record }: UpdateNodeVariants) {
    const change = recordNodeChange(ctx.getState(), (nodes) => {
      // Only the objects named here are written; the others keep their variant.
      for (const id in objectVariants) nodes.set(id, "variant", objectVariants[id]);
    });
    return this.store(ctx, change, record);
  }

  /** What is hidden on purpose isn't revealed either. A patch says itself what shows from then on. */
  private reduceReveal(ctx: Context, { show, objectIds, patch }: UpdateNodesShown): UndoPatch | undefined {
    if (patch) return this.setRevealedIds(ctx);
    const { revealedIds } = ctx.getState().foundNode ?? {};
    // Hiding may name a group, while the reveal is compared leaf by leaf. With "a" and "b"
    // revealed, hiding a group that contains "b" leaves "a". When showing, the set stays empty and
    // the reveal is untouched.
    const hidden = new Set(show ? [] : objectIds?.flatMap((id) => this.sceneService.getLeafIds(id)));
    if (!revealedIds?.some((id) => hidden.has(id))) return undefined;
    return this.setRevealedIds(
      ctx,
      revealedIds.filter((id) => !hidden.has(id)),
    );
  }

  /**
   * Leaving out the ids ends the reveal but keeps the found node. The returned patch holds the
   * whole found node before and after, as `patchFoundNode` replaces it entirely. Nothing is
   * written or returned if no reveal is under way.
   */
  private setRevealedIds(ctx: Context, revealedIds?: readonly string[]): UndoPatch | undefined {
    const before = ctx.getState().foundNode;
    if (!before?.revealedIds) return undefined;
    const foundNode = { ...before, revealedIds };
    ctx.patchState({ foundNode });
    return { forward: [foundNode], inverse: [before], patchAction: PatchFoundNode };
  }

  /** Objects keep their variant when the chapter changes, unless the new chapter's log names another. */
  private adoptVariants(nodes: ChapterNodeStates, log: readonly NodeStatePatch[]): Readonly<ChapterNodeStates> {
    // In a patch's path the third element is the object id and the fourth the property. An object
    // whose variant the log sets is skipped below, so that the scene's present variant doesn't
    // override it.
    const chosen = new Set(log.filter(({ path }) => path[3] === "variant").map(({ path }) => path[2]));
    const recorder = new NodeStateRecorder(nodes, "");
    for (const [id, { variant }] of this.sceneService.getObjects()) {
      if (!chosen.has(id)) recorder.set(id, "variant", variant);
    }
    return recorder.nodes;
  }

  /**
   * The state is written before the undo step is dispatched, so that whoever handles the step
   * finds the new state. The dispatch is returned, which lets the action complete only after the
   * step is saved. Leaving out `record` means saving.
   */
  private store(ctx: Context, change: RecordedChange | undefined, record = true, reveal?: UndoPatch) {
    const step: UndoPatch[] = [];
    if (change) {
      const { finalState, patches: forward, inversePatches: inverse } = change;
      ctx.setState(finalState);
      // A change may alter the state without yielding patches; it is still written above but adds
      // nothing to undo.
      if (forward.length) step.push({ forward, inverse, patchAction: PatchNodes });
    }
    // Last, since glass goes over the objects' own paint.
    if (reveal) step.push(reveal);
    return record && step.length ? ctx.dispatch(new UndoActions.SavePatches(step)) : undefined;
  }
}
