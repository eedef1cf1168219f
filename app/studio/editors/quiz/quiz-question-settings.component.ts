/*
 * Edits one question's label display, button text and starting camera, and saves changes to the
 * store without a save button. The two form fields go through an edit window: typing schedules it,
 * and its callback writes the form's values. The camera skips the form and is written at once by
 * remove, or by capture after the thumbnail upload. In the other direction an effect watches the
 * stored question and refills the form, and the shown field lets it tell its own saves from
 * changes made elsewhere.
 */
import { Component, computed, effect, inject, model, signal, untracked } from "@angular/core";
import { ReactiveFormsModule } from "@angular/forms";
import { MatCheckbox } from "@angular/material/checkbox";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { CameraAction } from "@app/engine/camera/camera.records";
import { SetCamera } from "@app/engine/camera/engine-camera.actions";
import { PositionsService } from "@app/stage/positions.service";
import { toMediaAddress } from "@app/media/media-address";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { watchOpening } from "@app/story/open/opening";
import { MessageService } from "@app/core/events/message.service";
import type { QuestionSceneConfig, QuizQuestion } from "@app/story/quiz/quiz-question";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { createEditWindow } from "@app/core/undo/pending-edits.service";
import { PopupData } from "@app/ui/popup/popup-config";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { createRecordGroup, patchChanged } from "../blocks/record-forms";

const PLACEHOLDER_URL = "./assets/web/card-thumbnail-placeholder.png";

/** A question's settings: chapter labels, text of the next button, and starting camera position. */
@Component({
  selector: "app-quiz-question-settings",
  imports: [ButtonComponent, FormFieldComponent, InputDirective, MatCheckbox, ReactiveFormsModule],
  template: `
    <app-form-field isCompact label="Label Display" i18n-label [labelElement]="false">
      <mat-checkbox [formControl]="form.controls.showChapterLabels" i18n
        >Show chapter labels for this question</mat-checkbox
      >
    </app-form-field>
    <app-form-field isCompact label="Next Question Button Text" i18n-label>
      <input
        appInput
        size="md"
        placeholder="e.g. Proceed to next question"
        i18n-placeholder
        [formControl]="form.controls.nextLabel"
      />
    </app-form-field>
    <app-form-field isCompact label="Starting Position" i18n-label [labelElement]="false">
      <span class="flex items-start gap-3">
        @if (camera()?.location) {
          <img
            class="size-18 rounded border border-line object-cover"
            alt="Camera Position"
            i18n-alt
            [src]="thumbnailUrl()"
          />
        }
        <span class="flex flex-1 flex-wrap gap-2 *:grow">
          <button
            type="button"
            app-button
            buttonType="secondary"
            class="w-full"
            [disabled]="capturing()"
            (click)="capture()"
            i18n
          >
            Capture Position
          </button>
          @if (camera()?.location) {
            <button type="button" app-button buttonType="secondary" [disabled]="capturing()" (click)="remove()" i18n>
              Remove
            </button>
            <button type="button" app-button buttonType="secondary" [disabled]="capturing()" (click)="preview()" i18n>
              Preview
            </button>
          }
        </span>
      </span>
    </app-form-field>
  `,
  host: { class: "small-choices flex flex-col gap-4" },
})
export class QuizQuestionSettingsComponent {
  /**
   * Starts with the id from the popup's data when there is one; without an id no question is found
   * and the handlers change nothing.
   */
  readonly questionId = model(inject<{ questionId?: string } | undefined>(PopupData, { optional: true })?.questionId);

  private readonly store = inject(Store);
  private readonly positionsService = inject(PositionsService);
  private readonly messages = inject(MessageService);
  private readonly questions = this.store.selectSignal(QuizState.getAllQuestions);
  private readonly question = computed(() => this.questions().find(({ id }) => id === this.questionId()));

  protected readonly form = createRecordGroup({ nextLabel: "", showChapterLabels: false });
  protected readonly capturing = signal(false);
  protected readonly camera = computed(() => this.question()?.sceneConfig?.camera);
  protected readonly thumbnailUrl = computed(
    () => toMediaAddress(this.question()?.sceneConfig?.thumbnail?.urls?.small) || PLACEHOLDER_URL,
  );

  /** The settings that the form last loaded or saved, with the question's id. */
  private shown?: Pick<QuizQuestion, "id" | "nextLabel" | "showChapterLabels">;
  /**
   * Saves under the id in shown, not questionId(), because a flush may run after questionId has
   * moved on to another question. Updating shown before the dispatch makes fill recognise the
   * resulting store change as its own and leave the form alone.
   */
  private readonly editWindow = createEditWindow(() => {
    if (!this.shown) return;
    this.shown = { id: this.shown.id, ...this.form.getRawValue() };
    this.update(this.shown.id, () => this.form.getRawValue());
  });

  constructor() {
    // Depends on the question alone; untracked keeps anything read while filling or flushing from
    // triggering the effect again.
    effect(() => {
      const question = this.question();
      if (question) untracked(() => this.fill(question));
    });
    this.form.valueChanges.subscribe(() => this.editWindow.schedule());
  }

  protected async capture(): Promise<void> {
    const question = this.question();
    if (!question || this.capturing()) return;
    // Taken before the await and asked after it, so that a thumbnail arriving once the story is no
    // longer open is not written.
    const isOpen = watchOpening(this.store);
    // Read before the upload, during which the author may move the camera.
    const camera = { action: CameraAction.FlyTo, location: this.positionsService.getCamera().location };
    this.capturing.set(true);
    try {
      const urls = await this.positionsService.captureAdditionalPositionThumbnail(question.chapterId);
      // Uses the id from the start of the capture, so switching questions during the upload
      // doesn't move the result to the wrong one.
      if (isOpen()) this.updateScene(question.id, { camera, thumbnail: { urls } });
    } catch {
      void this.messages.show($localize`Unable to capture the view. Please try again.`);
    } finally {
      this.capturing.set(false);
    }
  }

  /**
   * The keys are passed explicitly as undefined: spread over sceneConfig they overwrite the stored
   * values, whereas leaving them out would keep them.
   */
  protected remove(): void {
    this.updateScene(this.questionId(), { camera: undefined, thumbnail: undefined });
  }

  protected preview(): void {
    const camera = this.camera();
    if (!camera) return;
    // Goes to the chapter's camera first, so that a flight to the question's position starts there
    // and not from wherever the author left the view.
    this.store.dispatch(new SetCamera(this.store.selectSnapshot(StoryChaptersSelectors.getChapterCamera), false));
    this.store.dispatch(
      new SetCamera(camera.location, camera.action === CameraAction.FlyTo, undefined, camera.rotationCenter),
    );
  }

  /**
   * Missing settings get the same defaults as the empty form, so comparing them with shown doesn't
   * report a difference between absent and blank.
   */
  private fill({ id, nextLabel = "", showChapterLabels = false }: QuizQuestion): void {
    // The store's update after a save must not overwrite text typed since.
    if (deepEqual(this.shown, { id, nextLabel, showChapterLabels })) return;
    // Must come before shown is replaced. If "Go" was typed for q1 and q2 arrives, the flush still
    // saves "Go" to q1; afterwards the callback would write it to q2.
    if (id !== this.shown?.id) this.editWindow.flush();
    this.shown = { id, nextLabel, showChapterLabels };
    patchChanged(this.form, this.shown);
  }

  private updateScene(questionId: string | undefined, changes: QuestionSceneConfig): void {
    this.update(questionId, ({ sceneConfig }) => ({ sceneConfig: { ...sceneConfig, ...changes } }));
  }

  /** Merges into the current record, which the question editor changes too. */
  private update(questionId: string | undefined, change: (question: QuizQuestion) => object): void {
    const stored = this.store.selectSnapshot(QuizState.getAllQuestions).find(({ id }) => id === questionId);
    const question = stored && { ...stored, ...change(stored) };
    // An unknown id leaves question undefined, and a change that alters nothing is not dispatched.
    if (question && !deepEqual(question, stored)) this.store.dispatch(new QuizActions.SetQuestion(question));
  }
}
