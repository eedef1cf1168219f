/*
 * Runs a loop between one question in the store and a reactive form. A new `question` input is
 * written into the form by `fill`, and a change in the form goes through `save`, which merges it
 * into the stored record and dispatches it. The store then delivers the question again, and the
 * loop ends there because `save` dispatches nothing when the merged record equals the stored one.
 * Prompt and explanation are lists of blocks, of which just the rich text ones are shown, while
 * the answers are left to a child editor chosen by question type.
 */
import { ChangeDetectorRef, Component, effect, inject, untracked } from "@angular/core";
import { FormControl, FormGroup, ReactiveFormsModule } from "@angular/forms";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import type { ContentBlock, RichTextBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { createContentBlock } from "@app/story/blocks/content-blocks";
import { type QuizQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { EntryList, patchChanged } from "../blocks/record-forms";
import { RichTextEditComponent } from "../rich-text/rich-text-edit.component";
import { AbstractQuizControlComponent } from "./abstract-quiz-control.component";
import { QuizLabelAnatomyEditComponent } from "./quiz-label-anatomy-edit.component";
import { QuizMultipleChoiceEditComponent } from "./quiz-multiple-choice-edit.component";
import { QuizSelectAnatomyEditComponent } from "./quiz-select-anatomy-edit.component";

/** Typed for the blocks that are shown; blocks of other kinds pass through with their own fields. */
const createBlockList = () => new EntryList({} as RichTextBlock);

/** Edits one question's prompt, answers and explanation; every edit goes straight to the store. */
@Component({
  selector: "app-quiz-edit",
  imports: [
    FormFieldComponent,
    QuizLabelAnatomyEditComponent,
    QuizMultipleChoiceEditComponent,
    QuizSelectAnatomyEditComponent,
    ReactiveFormsModule,
    RichTextEditComponent,
  ],
  template: `
    @let type = question().type;
    @for (block of form.controls.questionPrompt.controls; track block) {
      @if (block.value.type === RichText) {
        <app-form-field isCompact label="Question Text" i18n-label>
          <app-rich-text-edit
            compact
            [rows]="6"
            [placeholder]="placeholders[type]"
            [formControl]="block.controls.markdown"
          />
        </app-form-field>
      }
    }
    @switch (type) {
      @case (Type.MultipleChoice) {
        <app-quiz-multiple-choice-edit [questionId]="question().id" [formControl]="form.controls.data" />
      }
      @case (Type.SelectAnatomy) {
        <app-quiz-select-anatomy-edit [questionId]="question().id" [formControl]="form.controls.data" />
      }
      @case (Type.LabelAnatomy) {
        <app-quiz-label-anatomy-edit [questionId]="question().id" [formControl]="form.controls.data" />
      }
    }
    @for (block of form.controls.explanation.controls; track block) {
      @if (type !== Type.Instructions && block.value.type === RichText) {
        <app-form-field isCompact label="Answer Explanation (optional)" i18n-label>
          <app-rich-text-edit
            compact
            placeholder="e.g. The correct answer was..."
            i18n-placeholder
            [rows]="6"
            [formControl]="block.controls.markdown"
          />
        </app-form-field>
      }
    }
  `,
  host: { class: "small-choices flex flex-col gap-3" },
})
export class QuizEditComponent extends AbstractQuizControlComponent {
  private readonly store = inject(Store);
  private readonly changeDetector = inject(ChangeDetectorRef);

  /**
   * Templates can reach only members of the component, so the enums are exposed as fields.
   */
  protected readonly Type = QuizQuestionType;
  protected readonly RichText = ContentBlockType.RichText;
  /**
   * Keyed by question type. Instructions have a prompt too, but neither an answer editor nor an
   * explanation field.
   */
  protected readonly placeholders = {
    [QuizQuestionType.MultipleChoice]: $localize`e.g. What is the largest organ in the human body?`,
    [QuizQuestionType.SelectAnatomy]: $localize`e.g. Identify the structures of the lymphatic system:`,
    [QuizQuestionType.LabelAnatomy]: $localize`e.g. Select the correct name for each labeled structure.`,
    [QuizQuestionType.Instructions]: $localize`e.g. The following questions pertain to the heart anatomy.`,
  };
  /**
   * `id` has no input in the template; it travels with the values so that `save` knows which
   * record they belong to.
   */
  protected readonly form = new FormGroup({
    id: new FormControl("", { nonNullable: true }),
    data: new FormControl<QuizQuestion["data"] | null>(null),
    questionPrompt: createBlockList(),
    explanation: createBlockList(),
  });

  /** Placeholder blocks for a text that the question lacks. The first edit stores them in the question. */
  private readonly emptyPrompt = createContentBlock(ContentBlockType.RichText);
  private readonly emptyExplanation = createContentBlock(ContentBlockType.RichText);

  constructor() {
    super();
    effect(() => {
      const question = this.question();
      // Untracked, so that only a new question refills the form, and not some signal read while
      // filling it.
      untracked(() => this.fill(question));
    });
    // The form belongs to this component and goes away with it, so the subscription needs no
    // teardown.
    this.form.valueChanges.subscribe(() => this.save());
  }

  private fill({ id, data, questionPrompt, explanation }: QuizQuestion): void {
    patchChanged(this.form, {
      id,
      data,
      questionPrompt: withText(questionPrompt, this.emptyPrompt),
      explanation: withText(explanation, this.emptyExplanation),
    });
    // The form is not a signal, so a change made inside the effect has to be announced for the
    // template to be checked again.
    this.changeDetector.markForCheck();
  }

  /** Merges into the current record, which the question settings change too. */
  private save(): void {
    // The raw value also includes controls that are disabled, so their content is not lost on
    // saving.
    const edited = this.form.getRawValue();
    const stored = this.store.selectSnapshot(QuizState.getAllQuestions).find(({ id }) => id === edited.id);
    // The edited fields win, and whatever the form does not know, such as `type`, comes from the
    // stored record.
    const question = { ...stored, ...edited } as QuizQuestion;
    // A question that is no longer in the store is not written back, so a late edit cannot bring
    // it to life again.
    if (stored && !deepEqual(question, stored)) this.store.dispatch(new QuizActions.SetQuestion(question));
  }
}

/**
 * Makes sure that there is at least one text block to edit. Undefined or [] becomes [empty], and a
 * list with only an image block becomes [image, empty]. A text block that is already there keeps
 * its own fields and takes from `empty` just those it lacks, and nothing is appended.
 */
function withText(blocks: ContentBlock[] | undefined, empty: RichTextBlock): ContentBlock[] {
  const complete = (blocks ?? []).map((block) => (block.type === empty.type ? { ...empty, ...block } : block));
  return complete.some(({ type }) => type === empty.type) ? complete : [...complete, empty];
}
