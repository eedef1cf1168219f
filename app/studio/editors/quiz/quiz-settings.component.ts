/*
 * Shows the quiz-wide options and writes each change straight to the store, with no form or save
 * step in between. Visibility is read from and written to the bookmark state, while the feedback
 * and interface flags belong to the quiz state. The controls take their values from store
 * selectors, so a dispatched change comes back through the same signals. Without a quiz they are
 * all disabled.
 */
import { Component, inject } from "@angular/core";
import { MatCheckbox } from "@angular/material/checkbox";
import { MatRadioModule } from "@angular/material/radio";
import { MatTooltip } from "@angular/material/tooltip";
import { Store } from "@ngxs/store";
import { SetBookmarkViewMode } from "@app/bookmarks/bookmarks.actions";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import type { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import type { QuizSettings } from "@app/story/quiz/quiz-question";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { quizViewModes } from "./quiz-view-modes";

/**
 * One box of checkboxes. The template builds a checkbox for each entry and passes its name to set,
 * so a new flag needs just an entry in groups besides its key in QuizSettings.
 */
interface SettingGroup {
  title: string;
  /** With the viewer's defaults for settings that the stored story lacks. */
  settings: { name: keyof QuizSettings; label: string; whenMissing: boolean }[];
}

/** Who sees the quiz, and which feedback and controls it shows. */
@Component({
  selector: "app-quiz-settings",
  imports: [FormFieldComponent, MatCheckbox, MatRadioModule, MatTooltip],
  template: `
    <app-form-field isCompact label="Visibility" i18n-label [labelElement]="false">
      <mat-radio-group
        class="flex flex-col items-start"
        [value]="bookmarkViewMode()"
        [disabled]="!hasQuiz()"
        (change)="setViewMode($event.value)"
      >
        @for (mode of viewModes; track mode.value) {
          <mat-radio-button matTooltipPosition="after" [value]="mode.value" [matTooltip]="mode.description">{{
            mode.label
          }}</mat-radio-button>
        }
      </mat-radio-group>
    </app-form-field>
    @for (group of groups; track group.title) {
      <app-form-field isCompact [label]="group.title" [labelElement]="false">
        <span class="flex flex-col gap-1">
          @for (setting of group.settings; track setting.name) {
            <mat-checkbox
              [checked]="quizSettings()[setting.name] ?? setting.whenMissing"
              [disabled]="!hasQuiz()"
              (change)="set(setting.name, $event.checked)"
            >
              {{ setting.label }}
            </mat-checkbox>
          }
        </span>
      </app-form-field>
    }
  `,
  host: { class: "small-choices flex flex-col gap-4" },
})
export class QuizSettingsComponent {
  private readonly store = inject(Store);

  protected readonly quizSettings = this.store.selectSignal(QuizState.getQuizSettings);
  protected readonly hasQuiz = this.store.selectSignal(QuizState.hasQuiz);
  protected readonly bookmarkViewMode = this.store.selectSignal(BookmarksSelectors.getSelectedBookmarkViewMode);
  protected readonly viewModes = quizViewModes;
  /**
   * The defaults apply through ??, so a stored false stays false. With nothing stored, showSummary
   * appears checked and showProgress unchecked. Titles and names also serve as the track keys and
   * must stay distinct.
   */
  protected readonly groups: SettingGroup[] = [
    {
      title: $localize`Feedback`,
      settings: [
        { name: "showSummary", label: $localize`Show quiz summary at end`, whenMissing: true },
        { name: "showExplanation", label: $localize`Show answers and explanations`, whenMissing: true },
      ],
    },
    {
      title: $localize`Quiz Interface`,
      settings: [
        { name: "showProgress", label: $localize`Show progress indicator`, whenMissing: false },
        { name: "showSubmit", label: $localize`Show “Submit” button after each question`, whenMissing: true },
      ],
    },
  ];

  protected setViewMode(viewMode: BookmarkViewMode): void {
    this.store.dispatch(new SetBookmarkViewMode(viewMode));
  }

  protected set(name: keyof QuizSettings, isOn: boolean): void {
    // Copies the current settings and replaces one key, so the other flags go along unchanged.
    // Flags that were missing stay missing: from { showSummary: false }, turning showProgress on
    // gives { showSummary: false, showProgress: true }, and showSubmit still falls back to its
    // default.
    this.store.dispatch(new QuizActions.SetQuizSettings({ ...this.quizSettings(), [name]: isOn }));
  }
}
