/*
 * Decides which labels show over the model and turns clicks on the model into labels. Store
 * selectors feed computed signals that gate the story, context and quiz labels separately, and
 * story labels are drawn in growing batches. In the other direction, a click either clears the
 * selection, adds a story label or toggles the context label, always by dispatching actions whose
 * results come back through the selectors. The layer also registers its own element as the
 * container by which labels are measured and placed.
 */
import { Component, DestroyRef, ElementRef, afterRenderEffect, computed, inject, linkedSignal } from "@angular/core";
import { Store } from "@ngxs/store";
import { injectFollow } from "@app/core/events/follow";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { ClickNode, SetContextmenu } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import type { GraphNode } from "@app/engine/nodes/graph";
import type { PickHit } from "@app/engine/pick-hit";
import { QuizQuestionType } from "@app/story/quiz/quiz-question";
import { QuizLabelsComponent } from "./quiz-labels.component";
import { QuizState } from "@app/story/quiz/quiz.state";
import { Tool } from "@app/core/records/tool";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import type { Label } from "../label";
import { AddLabel, RemoveContextLabel, SelectLabel, SetContextLabel } from "../labels.actions";
import { LabelsService } from "../labels.service";
import { LabelsState } from "../labels.state";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { ContextLabelComponent } from "./context-label.component";
import { LabelCamera } from "../label-camera";
import { LabelEventPublisher } from "../label-event-publisher";
import { createContextLabel, createLabel, getLabelDefaults } from "./label-template";
import { StoryLabelComponent } from "./story-label.component";

/** Labels that appear with each frame: a chapter with hundreds of them would block the page. */
const BATCH = 100;

/** The layer of labels over the 3D view; clicks on the model make new ones, or name what was clicked. */
@Component({
  selector: "app-labels",
  imports: [ContextLabelComponent, QuizLabelsComponent, StoryLabelComponent],
  providers: [LabelCamera, LabelEventPublisher],
  template: `
    @if (interactive()) {
      @if (contextLabel(); as label) {
        <app-context-label
          [label]="label"
          [enableInfo]="enableContextInfo() && !!nodeInfo()?.enable"
          [enableActions]="enableContextActions() && !!contextActions()?.enable"
          [enableAudio]="enableContextAudio() && !!nodeAudio()?.enable"
        />
      }
      @if (showAnatomyLabels()) {
        @for (label of labels(); track label.chapterId + label.id + label.shown + label.theme) {
          <app-story-label
            [class.hidden]="!label.shown"
            [class.contents]="label.shown"
            [label]="label"
            [pinDraggable]="draggable().pin"
            [tagDraggable]="draggable().tag"
            [collapsed]="collapsed()"
            [collapsedMode]="collapsedMode()"
          />
        }
      }
      @if (showQuizLabels()) {
        @defer (on immediate) {
          <app-quiz-labels />
        }
      }
    }
  `,
  host: { class: "pointer-events-none absolute inset-0 z-2 overflow-hidden", dir: "ltr" },
})
export class LabelsComponent {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private readonly labelsService = inject(LabelsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly follow = injectFollow();

  private readonly labelsEntry = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.Labels));
  protected readonly nodeInfo = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.NodeInfo));
  protected readonly contextActions = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.ContextActions));
  protected readonly nodeAudio = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.NodeAudio));
  protected readonly enableContextInfo = this.store.selectSignal(LabelsState.getEnableContextLabelInfo);
  protected readonly enableContextActions = this.store.selectSignal(LabelsState.getEnableContextLabelActions);
  protected readonly enableContextAudio = this.store.selectSignal(LabelsState.getEnableContextLabelAudio);
  private readonly enableContextLabel = this.store.selectSignal(LabelsState.getEnableContextLabel);
  /**
   * The label as stored. `contextLabel` decides whether it shows, so hiding it for a while doesn't
   * remove it from the store.
   */
  private readonly storedContextLabel = this.store.selectSignal(LabelsState.getContextLabel);

  private readonly isModelReady = this.store.selectSignal(StoryChaptersState.getSelectedChapterModelReady);
  protected readonly interactive = computed(() => this.isModelReady() && !this.labelsService.hidden());
  private readonly chapterLabels = this.store.selectSignal(LabelsState.getChapterLabels);
  private readonly chapterId = this.store.selectSignal(StoryChaptersState.getSelectedChapterId);
  /**
   * Falls back to one batch when the chapter changes or the labels appear or disappear, so that a
   * large chapter never starts with the count of the one before. Adding a label to the same
   * chapter doesn't reset it. `isDrawn` is declared further down, which works because the source
   * is first run when the signal is read, not here.
   */
  private readonly drawnCount = linkedSignal({
    source: () => [this.chapterId(), this.isDrawn()],
    computation: () => BATCH,
  });
  /**
   * The count may run past the end, as `slice` then simply returns all labels.
   */
  protected readonly labels = computed(() => this.chapterLabels().slice(0, this.drawnCount()));
  protected readonly collapsed = this.store.selectSignal(LabelsState.getLabelsCollapsed);
  protected readonly collapsedMode = this.store.selectSignal(LabelsState.getLabelsCollapsedMode);
  protected readonly draggable = this.store.selectSignal(LabelsState.getLabelsDraggable);
  private readonly showLabels = this.store.selectSignal(EngineSelectors.getShowLabels);
  /** Seen through the glass around a revealed object, the pins of other parts would seem to name that one. */
  private readonly revealedIds = this.store.selectSignal(EngineNodesState.getRevealedIds);
  private readonly activeTool = this.store.selectSignal(EngineSelectors.getActiveTool);
  private readonly question = this.store.selectSignal(QuizState.getActiveQuestion);

  /** A question hides the chapter's labels, which would answer it, unless it wants them or somebody makes labels. */
  protected readonly showAnatomyLabels = computed(() => {
    // While a question is active, neither the general setting for labels nor revealed objects are
    // considered.
    const question = this.question();
    return question
      ? question.showChapterLabels || this.activeTool() === Tool.Label
      : this.showLabels() && !this.revealedIds();
  });
  /** Readers who have hidden the labels still want to know what they click, unless that would answer a question. */
  protected readonly contextLabel = computed(() => {
    // Without an entry both values are undefined. `shown === false` then fails, so a missing entry
    // doesn't count as hidden by the reader.
    const { enable, shown } = this.labelsEntry() ?? {};
    const isHiddenByReader = enable !== false && shown === false;
    // During a question the context label follows the chapter's labels: where those would give the
    // answer away, so would this one.
    const isShown = this.question() ? this.showAnatomyLabels() : this.showLabels() || isHiddenByReader;
    return this.enableContextLabel() && isShown ? this.storedContextLabel() : undefined;
  });
  private readonly isDrawn = computed(() => this.interactive() && this.showAnatomyLabels());
  protected readonly showQuizLabels = computed(
    () => this.activeTool() === Tool.Quiz || this.question()?.type === QuizQuestionType.LabelAnatomy,
  );

  constructor() {
    // Runs again after each batch is rendered, because raising the count changes a signal it
    // reads. With 250 labels the count goes 100, 200, 300 and then stops, as 250 is no longer
    // above it.
    afterRenderEffect((onCleanup) => {
      if (!this.isDrawn() || this.chapterLabels().length <= this.drawnCount()) return;
      const frame = requestAnimationFrame(() => this.drawnCount.update((count) => count + BATCH));
      // Cancels a pending frame when the chapter or visibility changes, or the layer is destroyed.
      // Otherwise an old callback would add a batch to a count that has just been reset.
      onCleanup(() => cancelAnimationFrame(frame));
    });
    const container = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Until this is set, `LabelPlacementService` has nothing to measure and places no labels.
    this.labelsService.setLabelContainer(container);
    // On entering and leaving AR, the next layer may exist before this one is destroyed.
    this.destroyRef.onDestroy(() => {
      if (this.labelsService.getLabelContainer() === container) this.labelsService.setLabelContainer(null);
    });
    // Both services are provided by this component, so each layer binds instances of its own
    // rather than sharing them with another layer.
    inject(LabelEventPublisher).bind();
    inject(LabelCamera).bind();
    this.follow(ClickNode, ({ node, event, hit }) => this.handleClick(node, event, hit));
    // Opening the menu on a node takes the context label away; a change without a node leaves it
    // alone.
    this.follow(SetContextmenu, ({ node }) => node && this.store.dispatch(new RemoveContextLabel()));
  }

  private handleClick(node: GraphNode | null, event: Event | null, hit: PickHit | null): void {
    // A click that met no part of the model: `SelectLabel` without a label clears the selection,
    // and the context label goes too.
    if (!node || !hit) {
      this.store.dispatch([new SelectLabel(), new RemoveContextLabel()]);
      return;
    }
    // The event can be null, which counts as a click without Shift.
    const isShift = !!(event as MouseEvent | null)?.shiftKey;
    // With the label tool active, holding Shift skips making a label and goes on to the context
    // label, if that is enabled.
    if (this.activeTool() === Tool.Label && !isShift) this.addLabel(node, hit);
    // Deferred: the same click first checks or unchecks the node.
    else if (this.enableContextLabel()) setTimeout(() => this.toggleContextLabel(node, hit));
  }

  private addLabel(node: GraphNode, hit: PickHit): void {
    const chapterId = this.store.selectSnapshot(StoryChaptersState.getSelectedChapterId);
    // A label belongs to a chapter and its flight needs an object id, so without either nothing is
    // created.
    if (!chapterId || !hit.objectId) return;
    const template = getLabelDefaults(this.labelsService.makeDefaultStudioLabel(), this.findTemplate(), hit.objectId);
    const label = createLabel(template, node, hit, [...this.cameraService.getDirection(hit)], chapterId);
    // Set before the dispatch, so that whatever reacts to the added label already finds its id
    // here.
    this.labelsService.placedLabelId = label.id;
    this.store.dispatch(new AddLabel(label, true));
    // Comes after adding, so that the label is in the store by the time it is selected.
    this.store.dispatch(new SelectLabel(label));
  }

  /**
   * The nearest example wins: the selected label, then the last of this chapter, then the last of
   * the whole story. The first label in an empty chapter thus continues the look used elsewhere.
   * With no labels at all the result is undefined, and `getLabelDefaults` keeps the plain
   * defaults.
   */
  private findTemplate(): Label | undefined {
    const selected = this.store.selectSnapshot(LabelsState.getSelectedLabel);
    return selected ?? this.chapterLabels().at(-1) ?? this.store.selectSnapshot(LabelsState.getLabels).at(-1);
  }

  /**
   * Reads snapshots when the timeout fires, so it sees the checked nodes as the click left them. A
   * click that checks the node sets the label; one that unchecks it, or an open context menu,
   * removes it.
   */
  private toggleContextLabel(node: GraphNode, hit: PickHit): void {
    const hasMenu = !!this.store.selectSnapshot(EngineSelectors.getContextMenu).node;
    const isChecked = this.store.selectSnapshot(EngineNodesState.getCheckedNodeIds).includes(node.id);
    if (hasMenu || !isChecked) {
      this.store.dispatch(new RemoveContextLabel());
      return;
    }
    const dir = [...this.cameraService.getDirection(hit)];
    const label = createContextLabel(this.labelsService.makeDefaultStudioLabel(), node, hit, dir);
    this.store.dispatch(new SetContextLabel(label));
  }
}
