/*
 * Draws one numbered label of a question by filling the generic label with a body that fits the
 * mode. While editing or viewing, the body is a select bound to the form control handed in; in the
 * summary it tells whether the choice was right, naming both structures if it was not. Edits to
 * the label and moves of its tag leave through one output as a whole label, and nothing is stored
 * here. The pin can be dragged in edit mode only, the tag in every mode.
 */
import { Component, computed, inject, input, output } from "@angular/core";
import { type FormControl, ReactiveFormsModule } from "@angular/forms";
import { Store } from "@ngxs/store";
import type { Label } from "../label";
import { GenericLabelComponent } from "./generic-label.component";
import { LabelsState } from "../labels.state";
import { copyRecord } from "@app/core/undo/state-patch";
import { EventFenceDirective } from "@app/ui/event-fence.directive";
import { IconComponent } from "@app/ui/icon.component";
import type { QuestionOption } from "@app/story/quiz/quiz-question";
import { QuizLabelAnatomySelectComponent } from "./quiz-label-anatomy-select.component";

/** What can be done with the labels of a question: place them, answer, or read the result. */
export type QuizLabelMode = "edit" | "view" | "summary";

/** One structure that a question asks for, numbered on the model. */
@Component({
  selector: "app-quiz-label",
  imports: [
    EventFenceDirective,
    GenericLabelComponent,
    IconComponent,
    QuizLabelAnatomySelectComponent,
    ReactiveFormsModule,
  ],
  template: `
    <app-generic-label
      [label]="option().label"
      [fit]="mode() === 'summary' ? 'fixed' : 'auto'"
      [opaque]="true"
      [fixedScale]="labelScale()"
      [pinDraggable]="mode() === 'edit'"
      [tagDraggable]="true"
      [isCollapsed]="collapsed()"
      [descriptionCollapsed]="false"
      [hasContent]="true"
      [sequence]="sequence()"
      (labelUpdated)="labelUpdated.emit($event.label)"
      (offsetUpdated)="moveTag($event.offset)"
    >
      <div labelBody>
        @if (mode() !== "summary") {
          <app-quiz-label-anatomy-select
            appEventFence
            class="w-36"
            [pinNumber]="sequence()"
            [options]="options()"
            [formControl]="control()"
          />
        } @else if (correct()) {
          <div class="flex gap-2">
            <app-icon icon="check-circle" class="text-green-600" />
            <strong>{{ title() }}. </strong>
          </div>
        } @else {
          <div class="flex gap-2">
            <app-icon icon="times-circle" class="text-red-600" />
            <div>
              <div i18n>
                You selected <strong>{{ chosenTitle() }}</strong>.
              </div>
              <div i18n>
                This is the <strong>{{ title() }}</strong>.
              </div>
            </div>
          </div>
        }
      </div>
    </app-generic-label>
  `,
  host: { class: "contents" },
})
export class QuizLabelComponent {
  /**
   * Owned by the parent, which also fills and disables it. The select writes to it, and the
   * summary reads the choice from it.
   */
  readonly control = input.required<FormControl<string>>();
  /** The number on the pin. */
  readonly sequence = input(0);
  readonly collapsed = input(false);
  /**
   * All structures of the question, from which the learner picks; the chosen id is looked up here.
   */
  readonly options = input.required<readonly QuestionOption<Label>[]>();
  /**
   * The structure that this pin marks, and so the right answer.
   */
  readonly option = input.required<QuestionOption<Label>>();
  /**
   * Matters in the summary alone, where undefined is drawn like a wrong answer.
   */
  readonly correct = input<boolean>();
  readonly mode = input.required<QuizLabelMode>();
  readonly labelUpdated = output<Label>();

  protected readonly labelScale = inject(Store).selectSignal(LabelsState.getLabelScale);
  /**
   * Trimmed so that the full stop in the template follows the last letter.
   */
  protected readonly title = computed(() => this.option().label.title.trim());
  /**
   * A control's value is not a signal, so a later change to it alone would not renew this text;
   * the switch to the summary does. An empty or unknown id gives the empty text, and an id whose
   * title is " Aorta " gives "Aorta".
   */
  protected readonly chosenTitle = computed(() => {
    // The result is read once the choice can't change any more.
    const chosen = this.mode() === "summary" ? this.control().value : "";
    return (
      this.options()
        .find(({ value }) => value === chosen)
        ?.label.title.trim() ?? ""
    );
  });

  protected moveTag(offset: number[]): void {
    // Only the offset differs from the label in hand. Sending the full label lets the parent treat
    // a move just like any other edit.
    this.labelUpdated.emit(copyRecord(this.option().label, { offset }));
  }
}
