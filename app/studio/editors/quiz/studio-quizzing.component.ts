/*
 * Manages the questions of the selected chapter: adding, copying, reordering, removing, previewing
 * and opening one for editing. Insertions and moves follow one path: flush pending edits, read the
 * chapter's questions from the store, build a new array and write it back. Which question is open
 * is store state too, and an effect reacts to it by preparing the 3D view and scrolling to the
 * row. Row indexes count within the chapter, so they must be mapped before they can address the
 * whole quiz.
 */
import type { CdkDragDrop } from "@angular/cdk/drag-drop";
import { Component, ElementRef, type OnDestroy, computed, effect, inject, signal, untracked } from "@angular/core";
import { Store } from "@ngxs/store";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { Tool } from "@app/core/records/tool";
import { moveArrayItem } from "@app/core/util/arrays";
import { idWithPrefix } from "@app/core/util/ids";
import { SetActiveTool } from "@app/engine/engine.actions";
import { EngineService } from "@app/engine/engine.service";
import { UpdateNodesChecked } from "@app/engine/nodes/engine-nodes.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { copyQuestion, createQuestion } from "@app/story/quiz/create-question";
import { getChapterQuestions, orderQuestionsByChapters } from "@app/story/quiz/quiz-order";
import {
  type QuizQuestion,
  QuizQuestionType,
  questionDescriptionsMap,
  questionTypesMap,
} from "@app/story/quiz/quiz-question";
import { isQuestionValid } from "@app/story/quiz/quiz-score";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { IconButtonComponent } from "@app/ui/buttons/icon-button.component";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";
import { DialogService } from "@app/ui/dialog/dialog.service";
import type { PopupConfig, PopupContent } from "@app/ui/popup/popup-config";
import type { PopupRef } from "@app/ui/popup/popup-ref";
import { PopupService } from "@app/ui/popup/popup.service";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { StudioPreviewService } from "../../workspace/preview/studio-preview.service";
import { DragFeedback } from "../dragging/drag-feedback";
import { DragListImports } from "../dragging/drag-list-imports";
import { InsertStripComponent } from "../dragging/insert-strip.component";
import { EditToggleComponent } from "../edit-toggle.component";
import { QuizEditComponent } from "./quiz-edit.component";
import { QuizQuestionSettingsComponent } from "./quiz-question-settings.component";
import { QuizSettingsComponent } from "./quiz-settings.component";
import { quizViewModes } from "./quiz-view-modes";
import { QuizViewComponent } from "./quiz-view.component";

const { SelectAnatomy, LabelAnatomy, MultipleChoice, Instructions } = QuizQuestionType;

/** Lists the selected chapter's questions, one of them open in its editor. */
@Component({
  selector: "app-studio-quizzing",
  imports: [
    AlertComponent,
    ButtonComponent,
    DragListImports,
    EditToggleComponent,
    IconButtonComponent,
    IconComponent,
    InsertStripComponent,
    MultipartMenuItemComponent,
    QuizEditComponent,
    QuizViewComponent,
  ],
  templateUrl: "./studio-quizzing.component.html",
  styleUrl: "../dragging/drag-list.css",
  host: { class: "block pe-3" },
})
export class StudioQuizzingComponent implements OnDestroy {
  private readonly store = inject(Store);
  private readonly pendingEdits = inject(PendingEditsService);
  private readonly popupService = inject(PopupService);
  private readonly dialogService = inject(DialogService);
  private readonly engineService = inject(EngineService);
  private readonly studioPreviewService = inject(StudioPreviewService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  private readonly chapterIds = this.store.selectSignal(StoryChaptersSelectors.getStoryChapterIds);
  private readonly chapterId = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterId);
  private readonly questions = this.store.selectSignal(QuizState.getAllQuestions);
  private readonly viewMode = this.store.selectSignal(BookmarksSelectors.getSelectedBookmarkViewMode);
  private quizSettingsPopup?: PopupRef;
  private questionSettingsPopup?: PopupRef;
  private insertedId?: string;

  protected readonly types = [SelectAnatomy, LabelAnatomy, MultipleChoice, Instructions];
  protected readonly titles = questionTypesMap;
  protected readonly descriptions = questionDescriptionsMap;
  protected readonly drag = new DragFeedback(380);
  protected readonly copied = signal<QuizQuestion | undefined>(undefined);
  protected readonly activeId = this.store.selectSignal(QuizState.getActiveQuestionId);
  protected readonly total = this.store.selectSignal(QuizState.getQuestionTotal);
  /**
   * A mode that matches no entry, or none at all, falls back to the first, "Quiz Optional".
   */
  protected readonly viewModeLabel = computed(
    () => (quizViewModes.find(({ value }) => value === this.viewMode()) ?? quizViewModes[0]).shortLabel,
  );
  /**
   * indexOf compares by identity, so both helpers have to return the stored question objects and
   * not copies. If chapter A holds q1 and q2 and the selected chapter B holds q3, that row has
   * index 0 but quizIndex 2.
   */
  protected readonly rows = computed(() => {
    const inQuizOrder = orderQuestionsByChapters(this.questions(), this.chapterIds());
    return getChapterQuestions(this.questions(), this.chapterId() ?? "").map((question) => ({
      question,
      quizIndex: inQuizOrder.indexOf(question),
      isValid: isQuestionValid(question),
    }));
  });

  constructor() {
    effect(() => {
      // Reading chapterId() makes it the one dependency, so switching chapters closes the open
      // question. The effect also runs once on creation.
      this.chapterId();
      untracked(() => this.setActive(undefined));
    });
    effect((onCleanup) => {
      const id = this.activeId();
      // Runs before the check for an id, because closing the editor must reset the tool and the
      // marks as well.
      untracked(() => this.activate());
      if (!id) return;
      // Waits for the menu that added the question to close and restore the focus to its button.
      const timer = setTimeout(() => {
        const row = this.element.querySelector(`[data-question-id="${CSS.escape(id)}"]`);
        // Focus goes to the text box just for the question inserted last; others are merely
        // scrolled into view.
        if (id === this.insertedId) row?.querySelector<HTMLElement>("[role=textbox]")?.focus();
        row?.scrollIntoView({ block: "center" });
      });
      // Opening another question before the timer fires cancels it, so the view doesn't jump to
      // the earlier row.
      onCleanup(() => clearTimeout(timer));
    });
  }

  /**
   * The popups are opened through a service and not in this component's template, so the component
   * closes them itself.
   */
  ngOnDestroy(): void {
    this.quizSettingsPopup?.close();
    this.questionSettingsPopup?.close();
  }

  protected setActive(questionId: string | undefined): void {
    // Saves the closing editor's last input before another question takes its place.
    this.pendingEdits.flush();
    this.store.dispatch(new QuizActions.SetActiveQuestion(questionId));
  }

  protected add(type: QuizQuestionType, position?: number): void {
    const question = createQuestion(type);
    if (question) this.insert(question, position);
  }

  /**
   * Reads after a flush, so the duplicate has the text typed last, and places it directly below
   * the original.
   */
  protected duplicate(index: number): void {
    this.insertCopy(this.readChapterQuestions()[index], index + 1);
  }

  /**
   * Keeps the question itself, which paste copies under an id made for that paste. It can
   * therefore be pasted more than once and into another chapter.
   */
  protected copy(index: number): void {
    this.copied.set(this.readChapterQuestions()[index]);
  }

  protected paste(index: number): void {
    const copied = this.copied();
    if (copied) this.insertCopy(copied, index + 1);
  }

  protected remove(index: number): void {
    this.removeQuestions([this.readChapterQuestions()[index]], true);
  }

  protected reorder({ previousIndex, currentIndex, container, previousContainer }: CdkDragDrop<unknown>): void {
    if (container !== previousContainer || previousIndex === currentIndex) return;
    this.writeChapterQuestions(moveArrayItem(this.readChapterQuestions(), previousIndex, currentIndex));
  }

  protected preview(index: number): void {
    // The preview counts through all chapters, hence quizIndex and not the row's index.
    void this.studioPreviewService.open("light", true, this.rows()[index].quizIndex);
  }

  protected removeChapterQuestions(): void {
    this.confirmRemoval(
      this.readChapterQuestions(),
      $localize`Delete This Chapter's Questions`,
      $localize`Would you like to delete all the questions in this chapter? This cannot be undone.`,
    );
  }

  /**
   * Needs no flush before listing the questions, as the removal uses just their ids and not their
   * text.
   */
  protected removeAllQuestions(): void {
    this.confirmRemoval(
      this.questions(),
      $localize`Delete Questions from All Chapters`,
      $localize`Would you like to delete all the questions in this quiz? This cannot be undone.`,
    );
  }

  protected openQuizSettings(): void {
    this.quizSettingsPopup?.close();
    this.quizSettingsPopup = this.openPopup(
      { draggable: false, hasBackdrop: true, backdropClass: "scrim" },
      { title: $localize`Quiz Settings`, content: QuizSettingsComponent },
    );
  }

  /**
   * Without a backdrop the model stays usable, so the author can move the camera before capturing
   * it in this popup. The popup keeps the id it was opened with; activate closes it once another
   * question becomes active.
   */
  protected openQuestionSettings(questionId: string): void {
    this.questionSettingsPopup?.close();
    this.questionSettingsPopup = this.openPopup(
      { draggable: true, hasBackdrop: false },
      { title: $localize`Question Settings`, content: QuizQuestionSettingsComponent, data: { questionId } },
    );
  }

  /** Prepares the 3D view for the active question; a select-anatomy editor then marks its own answers. */
  private activate(): void {
    this.questionSettingsPopup?.close();
    const type = this.store.selectSnapshot(QuizState.getActiveQuestion)?.type;
    // Called with no ids, this clears the marks of all nodes, so that the previous question's
    // answers don't show up for the next.
    this.store.dispatch(new UpdateNodesChecked(false));
    this.store.dispatch(new SetActiveTool(type === SelectAnatomy || type === LabelAnatomy ? Tool.Quiz : Tool.Select));
  }

  /** Flushes pending edits first, so that the questions include the text typed last. */
  private readChapterQuestions(): QuizQuestion[] {
    this.pendingEdits.flush();
    return getChapterQuestions(this.store.selectSnapshot(QuizState.getAllQuestions), this.chapterId() ?? "");
  }

  private writeChapterQuestions(questions: QuizQuestion[]): void {
    this.store.dispatch(new QuizActions.SetChapterQuestions(this.chapterId() ?? "", questions));
  }

  private insert(question: QuizQuestion, position?: number): void {
    const questions = this.readChapterQuestions();
    // Position 0 is kept, because ?? replaces just a missing position. Among three questions, no
    // position inserts at index 3, the end. toSpliced returns a new array and leaves the one it is
    // called on untouched.
    this.writeChapterQuestions(questions.toSpliced(position ?? questions.length, 0, question));
    // Set before setActive, since the effect compares the active id with it. The question is
    // already stored by then, so activate can find its type.
    this.insertedId = question.id;
    this.setActive(question.id);
  }

  private insertCopy(question: QuizQuestion, position: number): void {
    // Takes the chapter selected now, which may differ from that of the copied question.
    this.insert(copyQuestion(question, idWithPrefix("question"), this.chapterId() ?? "", true), position);
  }

  /**
   * Works on the list as it was when the dialog opened. Anything but a truthy result, such as
   * dismissing the dialog, removes nothing. The flag passed on is false, matching the dialogs'
   * warning that this can't be undone, while the removal of a single question passes true.
   */
  private confirmRemoval(questions: QuizQuestion[], titleText: string, bodyText: string): void {
    this.dialogService.openConfirmDialog({ data: { titleText, bodyText } }).closed.subscribe((isConfirmed) => {
      if (isConfirmed) this.removeQuestions(questions, false);
    });
  }

  /** Closes an open editor first, which also stops picking answers on the model. */
  private removeQuestions(questions: QuizQuestion[], record: boolean): void {
    const ids = questions.map(({ id }) => id);
    if (ids.includes(this.activeId() ?? "")) this.setActive(undefined);
    this.store.dispatch(new QuizActions.RemoveQuestions(ids, record));
  }

  /**
   * Anchors popups to the 3D view, or to this list while the engine has no element. The config
   * comes after the defaults, so a caller can override them.
   */
  private openPopup(config: Partial<PopupConfig>, content: PopupContent): PopupRef {
    return this.popupService.open(
      {
        origin: this.engineService.getElement() ?? this.element,
        positions: [{ originX: "start", originY: "top", overlayX: "start", overlayY: "top", offsetX: 12, offsetY: 12 }],
        padded: true,
        size: "md",
        ...config,
      },
      content,
    );
  }
}
