import type { Patch } from "immer";
import type { PaintRecipe } from "@app/core/color/paint-recipe";

/** State of one anatomy object in one chapter. */
export interface NodeState {
  objectId: string;
  /** part of the viewer's current selection */
  checked: boolean;
  /** the one object that the information panel describes */
  selected: boolean;
  paint: PaintRecipe;
  /** false lets picks pass through the object */
  pickable: boolean;
  shown: boolean;
  /** the object's last show came from an animation */
  shownSetByTween: boolean;
  /** the object belongs to the chapter */
  available: boolean;
  /** index of the object's variant */
  variant: number;
}

/** Object id → node state, for every object of the scene. */
export type ChapterNodeStates = Record<string, NodeState>;

/** Chapter id → node states. */
export type NodeStates = Record<string, ChapterNodeStates>;

/** One changed field; its path is "nodeState", chapter id, object id, field name. */
export type NodeStatePatch = Patch;

/** What a reader has selected by name, until the selection or the chapter changes. */
export interface FoundNode {
  objectId: string;
  /** the leaves that show in a body of glass; absent where the object is in sight anyway */
  revealedIds?: readonly string[];
  /** the chapter's undo steps from before */
  undoCount: number;
}

/** State `engineNodes`. */
export interface EngineNodesStateModel {
  activeChapterId?: string;
  nodeState?: NodeStates;
  foundNode?: FoundNode;
  /** the last published change, which the canvas host applies to the scene next */
  patches: NodeStatePatch[];
  /** each chapter's change log, oldest first */
  patchesForChapter: Record<string, NodeStatePatch[]>;
}
