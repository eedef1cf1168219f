import { Injectable, inject } from "@angular/core";
import type { GraphNode } from "@app/engine/nodes/graph";
import { GraphService } from "@app/engine/nodes/graph.service";
import {
  UpdateNodesChecked,
  UpdateNodesPaint,
  UpdateNodesSelected,
  UpdateNodesShown,
} from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { ExpandViewTreeNode, FlyToObject, QueryNodeInfo, SetActiveTool } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { QuizState } from "@app/story/quiz/quiz.state";
import type { Label } from "@app/story/labels/label";
import { SelectLabel } from "@app/story/labels/labels.actions";
import { GLASS_RECIPE } from "@app/core/color/recipe-presets";
import { Tool } from "@app/core/records/tool";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { UndoActions } from "@app/core/undo/undo.actions";
import { UndoService } from "@app/story/undo/undo.service";
import { UndoState } from "@app/story/undo/undo.state";
import { Store } from "@ngxs/store";
import { ViewState } from "./view.state";

type Node = GraphNode | null | undefined;

/** A tap's source event tells whether shift was held. */
interface ClickEvent {
  shiftKey?: boolean;
  srcEvent?: { shiftKey?: boolean };
}

/** What a click on the model does, and which objects and labels are chosen. */
@Injectable({ providedIn: "root" })
export class ViewSelectionController {
  private readonly store = inject(Store);
  private readonly undoService = inject(UndoService);
  private readonly graphService = inject(GraphService);

  selectTool(tool: Tool): void {
    this.store.dispatch(new SetActiveTool(this.isAnswering() && tool === Tool.Select ? Tool.Quiz : tool));
  }

  delegateNodeClick(node: Node, event?: ClickEvent | null): void {
    this.clearSelectedLabel();
    const isShifted = !!(event?.srcEvent?.shiftKey ?? event?.shiftKey);
    if (this.isAnswering()) {
      if (node && !isShifted) this.useTool(node);
    } else if (!node) {
      if (!isShifted) this.clearSelectedNodes();
    } else if (isShifted || this.store.selectSnapshot(ViewState.getMultiPickModeEnabled)) {
      this.checkNode(node);
    } else {
      this.useTool(node);
    }
  }

  /** A second click on a selected object deselects it; one that was found by name still waits for its first. */
  selectNode(node: GraphNode): void {
    const { checked, selected } = this.store.selectSnapshot(EngineNodesState.getNodes)[node.id] ?? {};
    const found = checked ? this.store.selectSnapshot(EngineNodesState.getFoundNode) : undefined;
    if (found?.revealedIds) {
      // A new selection would hide it again.
      if (selected) this.clearSelectedNodes();
      else this.store.dispatch(new UpdateNodesSelected(node.id));
    } else {
      this.store.dispatch(new UpdateNodesChecked(false));
      if (!checked || found) {
        this.store.dispatch(new UpdateNodesChecked(true, [node.id]));
        this.store.dispatch(new UpdateNodesSelected(node.id));
      }
    }
    this.store.dispatch(new ExpandViewTreeNode(node));
    const source = this.store.selectSnapshot(ViewState.getNodeInfoFallback);
    this.store.dispatch(new QueryNodeInfo(node, source, this.store.selectSnapshot(ViewState.getViewLanguage)));
  }

  checkNode(node: Node, checked?: boolean): void {
    if (!node) return;
    this.store.dispatch(new UpdateNodesChecked(!(checked ?? this.isChecked(node)), [node.id]));
    this.store.dispatch(new UpdateNodesSelected(node.id));
  }

  hideNode({ id }: GraphNode): void {
    this.store.dispatch(new UpdateNodesShown(false, [id]));
    // The rest of what is revealed stays.
    if (!this.isAnswering() && !this.isRevealing()) this.store.dispatch(new UpdateNodesChecked(false));
  }

  isolateNode({ id }: GraphNode): void {
    const graph = this.store.selectSnapshot(EngineSelectors.getViewGraph);
    const shown = this.graphService.isolate(graph, [this.graphService.getLeafDescendants(graph, id)]);
    this.store.dispatch(new UpdateNodesShown(false, [], shown));
  }

  fadeNode({ id }: GraphNode): void {
    this.store.dispatch(new UpdateNodesPaint(GLASS_RECIPE, [id]));
  }

  hideSelectedStructures(): void {
    this.store.dispatch(new UpdateNodesShown(false, this.store.selectSnapshot(EngineNodesState.getCheckedNodeIds)));
  }

  clearSelectedNodes(): void {
    this.store.dispatch(new UpdateNodesSelected());
    this.store.dispatch(new UpdateNodesChecked(false));
  }

  /**
   * Takes back every recorded change of the chapter, fading among them, for good: in a quiz, redo would reveal the right
   * answers of an earlier attempt.
   */
  clearFadedNodes(): void {
    void this.undoService.undoAll();
    const chapterId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    if (chapterId) this.store.dispatch(new UndoActions.Reset(chapterId));
  }

  selectLabel(label: Label, flyTo = false): void {
    this.store.dispatch(new SelectLabel(label));
    // A label with states says itself where the camera goes.
    if (flyTo && label.objectId && !label.states?.length) this.store.dispatch(new FlyToObject(label.objectId, true));
  }

  clearSelectedLabel(): void {
    this.store.dispatch(new SelectLabel());
  }

  /** What was revealed is no step of its own, but goes before the steps that are older. */
  undo(): void {
    const found = this.store.selectSnapshot(EngineNodesState.getFoundNode);
    const isNewest = found?.revealedIds && this.store.selectSnapshot(UndoState.getUndoCount) <= found.undoCount;
    if (isNewest) this.clearSelectedNodes();
    else void this.undoService.undo();
  }

  redo(): void {
    void this.undoService.redo();
  }

  /** In a quiz the checked objects are the learner's answer, which the quiz alone changes. */
  private isAnswering(): boolean {
    return this.store.selectSnapshot(QuizState.getQuizModeActive);
  }

  private isRevealing(): boolean {
    return !!this.store.selectSnapshot(EngineNodesState.getRevealedIds);
  }

  private isChecked({ id }: GraphNode): boolean {
    return this.store.selectSnapshot(EngineNodesState.getNodes)?.[id]?.checked ?? false;
  }

  private useTool(node: GraphNode): void {
    const tool = this.store.selectSnapshot(EngineSelectors.getActiveTool);
    if (tool === Tool.Hide) this.hideNode(node);
    else if (tool === Tool.Select && !this.isAnswering()) this.selectNode(node);
    else if (tool === Tool.Isolate) this.isolateNode(node);
    else if (tool === Tool.Fade) this.fadeNode(node);
  }
}
