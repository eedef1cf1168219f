import { DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { QuizState } from "@app/story/quiz/quiz.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";

/** The user's choice after the last chapter; undefined when the dialog was closed. */
export type PlaythroughChoice = "explore" | "takeQuiz" | "playAgain";

/** Asks what to do after the last chapter of a playthrough. */
@Component({
  selector: "app-view-playthrough-modal",
  imports: [ButtonComponent, IconComponent],
  template: `
    <div class="flex w-[280px] flex-col gap-3">
      <button
        app-button
        cdkFocusInitial
        type="button"
        buttonType="primary"
        buttonSize="lg"
        (click)="handleAction('explore')"
      >
        <app-icon icon="arrow-pointer" />
        <ng-container i18n>Explore on Your Own</ng-container>
      </button>
      @if (hasQuiz() && isQuizEnabled()) {
        <button
          app-button
          type="button"
          buttonType="secondary"
          buttonTheme="dark"
          buttonSize="lg"
          (click)="handleAction('takeQuiz')"
          i18n
        >
          Take Quiz
        </button>
      }
      <button
        app-button
        type="button"
        buttonType="secondary"
        buttonTheme="dark"
        buttonSize="lg"
        (click)="handleAction('playAgain')"
      >
        <app-icon icon="rotate-left" />
        <ng-container i18n>Play Again</ng-container>
      </button>
    </div>
  `,
  host: { class: "theme-dark flex size-full items-center justify-center bg-gray-950/75" },
})
export class PlaythroughModalComponent {
  private readonly dialogRef = inject<DialogRef<PlaythroughChoice>>(DialogRef);
  private readonly store = inject(Store);
  protected readonly hasQuiz = this.store.selectSignal(QuizState.hasQuiz);
  protected readonly isQuizEnabled = this.store.selectSignal(QuizState.getQuizEnabled);

  protected handleAction(choice: PlaythroughChoice): void {
    this.dialogRef.close(choice);
  }
}
