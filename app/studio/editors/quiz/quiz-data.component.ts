/*
 * Links an answer editor to the store and to clicks in the 3D view. A subclass supplies the form
 * and subscribes to `clicks$`, which passes a click only while the quiz tool is on and this
 * editor's question is the active one. The tool and the active question are read at the time of
 * the click, so the subscription can stay in place while they change.
 */
import { Directive, computed, inject, input } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import type { FormGroup } from "@angular/forms";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { type Observable, filter } from "rxjs";
import { Tool } from "@app/core/records/tool";
import { ClickNode, SetActiveTool } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { isShiftHeld } from "@app/quiz/view/scene-answers";
import { QuizState } from "@app/story/quiz/quiz.state";
import { RecordControl } from "../blocks/record-control";
import { patchChanged } from "../blocks/record-forms";

/** Base of the answer editors: a form control over a question's `data`. */
@Directive({ selector: "app-quiz-data" })
export abstract class QuizDataComponent<Data extends object, Form extends FormGroup> extends RecordControl<Data, Form> {
  readonly questionId = input.required<string>();

  protected readonly store = inject(Store);
  private readonly activeTool = this.store.selectSignal(EngineSelectors.getActiveTool);
  private readonly activeQuestionId = this.store.selectSignal(QuizState.getActiveQuestionId);

  /**
   * Tells only that the quiz tool is on, for whichever question; `isActive` ties it to this one.
   */
  protected readonly isPicking = computed(() => this.activeTool() === Tool.Quiz);
  protected readonly isActive = computed(() => this.activeQuestionId() === this.questionId());

  /** Clicks in the 3D view while this question is edited, including those that hit no object. */
  protected readonly clicks$: Observable<ClickNode> = inject(Actions).pipe(
    ofActionDispatched(ClickNode),
    filter(({ event }) => this.isPicking() && this.isActive() && !isShiftHeld(event)),
    takeUntilDestroyed(),
  );

  protected valueToForm(data: Data): void {
    patchChanged(this.form, data);
  }

  /**
   * Switches the tool but does not make this question the active one, which `clicks$` requires
   * too.
   */
  protected startPicking(): void {
    this.store.dispatch(new SetActiveTool(Tool.Quiz));
  }
}
