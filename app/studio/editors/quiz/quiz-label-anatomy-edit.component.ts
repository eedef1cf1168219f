/*
 * Edits the answers of a label question as a list of rows, one for each label picked on the 3D
 * model. A stored value comes in through valueToForm, which flattens each option into a row, and
 * goes out through formToValue, which folds the edited title back into its label. New rows come
 * from the inherited click stream, and the template moves, removes and edits rows in the same
 * list. Row order carries meaning, because the correct answer is derived from it whenever the
 * value is built.
 */
import { Component, inject } from "@angular/core";
import { FormGroup, ReactiveFormsModule } from "@angular/forms";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineSelectors } from "@app/engine/engine.selectors";
import type { PickHit } from "@app/engine/pick-hit";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { Label } from "@app/story/labels/label";
import { type QuizLabelHit, createLabelOption, createQuizLabel } from "@app/story/quiz/create-question";
import type { LabelAnatomyData, QuestionOption } from "@app/story/quiz/quiz-question";
import { copyRecord } from "@app/core/undo/state-patch";
import { IconButtonComponent } from "@app/ui/buttons/icon-button.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { provideValueAccessor } from "../blocks/record-control";
import { EntryList } from "../blocks/record-forms";
import { DragListImports } from "../dragging/drag-list-imports";
import { AddAnswersComponent } from "./add-answers.component";
import { QuizDataComponent } from "./quiz-data.component";

/**
 * Flat form of an option: the title is lifted out of the label so that a text input can bind to
 * it, while labelModel carries the label's other data.
 */
interface OptionRow {
  optionId: string;
  title: string;
  labelModel: Label;
}

const toRow = ({ value, label }: QuestionOption<Label>): OptionRow => ({
  optionId: value,
  title: label.title,
  labelModel: label,
});

@Component({
  selector: "app-quiz-label-anatomy-edit",
  imports: [
    AddAnswersComponent,
    DragListImports,
    FormFieldComponent,
    IconButtonComponent,
    InputDirective,
    ReactiveFormsModule,
  ],
  template: `
    <app-form-field
      isCompact
      label="Answer Choices"
      i18n-label
      labelHelp="Select answers on the 3D model"
      i18n-labelHelp
      [labelElement]="false"
    >
      <div cdkDropList (cdkDropListDropped)="options.move($event)">
        @for (option of options.controls; track option; let index = $index) {
          <div cdkDrag class="group/row -ms-2 flex items-center gap-1 py-1">
            <button
              app-drag-handle
              aria-label="Drag to move, click to open menu"
              i18n-aria-label
              cdkDragHandle
              [matMenuTriggerFor]="menu"
            ></button>
            <mat-menu #menu>
              <button mat-menu-item (click)="options.removeAt(index)">
                <span class="text-red-700 dark:text-red-300" i18n>Remove</span>
              </button>
            </mat-menu>
            <span
              class="me-1 flex size-5 shrink-0 items-center justify-center rounded-full bg-ink/10 text-2xs font-semibold"
              >{{ index + 1 }}</span
            >
            <input appInput size="md" aria-label="Label" i18n-aria-label [formControl]="option.controls.title" />
            <button app-icon-button icon="times" label="Remove" i18n-label (click)="options.removeAt(index)"></button>
            <div *cdkDragPlaceholder class="drag-placeholder"></div>
          </div>
        }
      </div>
      <app-add-answers [isPicking]="isPicking()" (requested)="startPicking()" />
    </app-form-field>
  `,
  styleUrl: "../dragging/drag-list.css",
  host: { class: "block" },
  providers: [provideValueAccessor(() => QuizLabelAnatomyEditComponent)],
})
export class QuizLabelAnatomyEditComponent extends QuizDataComponent<
  LabelAnatomyData,
  FormGroup<{ options: EntryList<OptionRow> }>
> {
  private readonly cameraService = inject(CameraService);

  /**
   * Field initializers run right after the base constructor returns, so the inherited form must be
   * available by then, and createForm can't use this field.
   */
  protected readonly options = this.form.controls.options;

  constructor() {
    super();
    // Clicks that lack a node or a hit, such as one on the empty background, add nothing.
    this.clicks$.subscribe(({ node, hit }) => node && hit && this.addOption(hit));
  }

  protected createForm() {
    return new FormGroup({ options: new EntryList<OptionRow>({ optionId: "", title: "", labelModel: new Label("") }) });
  }

  protected override valueToForm({ options }: LabelAnatomyData): void {
    this.options.fill(options.map(toRow));
  }

  /** The correct answer of each label is its own option, so the correct order is that of the options. */
  protected override formToValue(): LabelAnatomyData {
    const rows = this.options.getRawValue();
    // Both lists come from the same rows, so they can't disagree: dragging row b above row a
    // yields options b, a and correctAnswer [b, a]. The copied label takes its title from the
    // input, which replaces the one in labelModel.
    return {
      options: rows.map(({ optionId, title, labelModel }) => ({
        value: optionId,
        label: copyRecord(labelModel, { title }),
      })),
      correctAnswer: rows.map(({ optionId }) => optionId),
    };
  }

  private addOption(hit: PickHit): void {
    // An object that the view graph doesn't contain has nothing to attach a label to, so the pick
    // is dropped.
    const node = this.store.selectSnapshot(EngineSelectors.getViewGraph).nodes.get(hit.objectId ?? "");
    if (!node) return;
    const chapterId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId) ?? "";
    // The spread hands the label its own plain array instead of the one the camera service
    // returned.
    const label = createQuizLabel(chapterId, node, hit as QuizLabelHit, [...this.cameraService.getDirection(hit)]);
    this.options.add(toRow(createLabelOption(label)));
  }
}
