import type { PaintRecipe } from "@app/core/color/paint-recipe";
import type { FoundNode, NodeStatePatch, NodeStates } from "./node-state";

export class EngineNodesReset {
  static readonly type = "[Engine Nodes] Reset";
}

export class InitNodes {
  static readonly type = "[Engine Nodes] init nodes";
  constructor(readonly nodeState: NodeStates) {}
}

/** Publishes the chapter's whole change log, so that the scene returns to its edited state. */
export class SetActiveChapter {
  static readonly type = "[Engine Nodes] set active chapter";
  constructor(readonly activeChapterId: string) {}
}

export class DuplicateNodeState {
  static readonly type = "[Engine Nodes] Duplicate node state";
  constructor(
    readonly originalChapterId: string,
    readonly copyChapterId: string,
  ) {}
}

export class PatchNodes {
  static readonly type = "[Engine Nodes] patch nodes";
  constructor(readonly patches: NodeStatePatch[]) {}
}

/** Follows an animation that has already shown or hidden the objects in the scene. */
export class UpdateTweenNodesShown {
  static readonly type = "[Engine Nodes] update tween nodes shown";
  constructor(
    readonly show: boolean,
    readonly objectIds?: readonly string[],
  ) {}
}

/*
 * The updates below act on the active chapter. `patch` (object id → value) goes before `objectIds`, whose
 * descendants follow; without either every object changes. With `record` the change can be undone.
 */

export class UpdateNodesShown {
  static readonly type = "[Engine Nodes] update nodes shown";
  constructor(
    readonly show: boolean,
    readonly objectIds?: readonly string[] | null,
    readonly patch?: Readonly<Record<string, boolean>> | null,
    readonly record = true,
    readonly setByTween = false,
    readonly includeUnavailable = false,
  ) {}
}

/** Selects one object, or none. */
export class UpdateNodesSelected {
  static readonly type = "[Engine Nodes] update nodes selected";
  constructor(readonly objectId?: string | null) {}
}

export class SetFoundNode {
  static readonly type = "[Engine Nodes] set found node";
  constructor(readonly foundNode: FoundNode) {}
}

/** Undoes or redoes what was hidden of a revealed object: the last one counts. */
export class PatchFoundNode {
  static readonly type = "[Engine Nodes] patch found node";
  constructor(readonly foundNodes: readonly FoundNode[]) {}
}

export class UpdateNodesChecked {
  static readonly type = "[Engine Nodes] update nodes checked";
  constructor(
    readonly checked: boolean,
    readonly objectIds?: readonly string[] | null,
    readonly patch?: Readonly<Record<string, boolean>> | null,
  ) {}
}

export class UpdateNodesPickable {
  static readonly type = "[Engine Nodes] update nodes pickable";
  constructor(
    readonly pickable: boolean,
    readonly objectIds?: readonly string[] | null,
    readonly patch?: Readonly<Record<string, boolean>> | null,
  ) {}
}

/** Merges the recipe, or each object's recipe of `patch`, into the objects' paint. */
export class UpdateNodesPaint {
  static readonly type = "[Engine Nodes] update nodes paint";
  constructor(
    readonly recipe: PaintRecipe | null,
    readonly objectIds?: readonly string[] | null,
    readonly patch?: Readonly<Record<string, PaintRecipe>> | null,
    readonly record = true,
    /** what is revealed in a body of glass shows from then on without it */
    readonly keepsRevealed = false,
  ) {}
}

/** Unavailable objects can't be picked either. */
export class UpdateNodesAvailable {
  static readonly type = "[Engine Nodes] update nodes available";
  constructor(
    readonly available: boolean,
    readonly objectIds?: readonly string[] | null,
    readonly patch?: Readonly<Record<string, boolean>> | null,
  ) {}
}

export class CopyNodesPaint {
  static readonly type = "[Engine Nodes] copy nodes paint";
  constructor(
    readonly objectIds: readonly string[],
    readonly sourceChapterId: string,
  ) {}
}

export class UpdateNodeVariants {
  static readonly type = "[Engine Nodes] update node variants";
  constructor(
    /** object id → variant index */
    readonly objectVariants: Readonly<Record<string, number>>,
    readonly record = true,
  ) {}
}
