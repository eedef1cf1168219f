/*
 * Renders a question as a form of radio cards and keeps the current choice in `chosen`. There are
 * two ways out: a pointer click on an answer card emits `responseSelected` at once, and submitting
 * the form emits `advanceSelected`. Arrow keys only move the choice, so keyboard users confirm
 * with the button. The free-text answer is assembled from `description` and leaves through the
 * form alone, since a click on its card must first open the text box.
 */
import { Component, booleanAttribute, computed, input, linkedSignal, output, signal } from "@angular/core";
import { FormsModule } from "@angular/forms";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { AutoFocusDirective } from "@app/ui/forms/auto-focus.directive";
import { InputDirective } from "@app/ui/forms/input.directive";
import { AccountQuestionResponseComponent } from "./account-question-response.component";
import type { AccountQuestion, AccountQuestionResponse } from "./account-questions";
import { OTHER } from "./account-vocabulary";
import { getAnswerLabel } from "./answer-labels";

/** One question with its answer cards, an optional free-text answer, and the button that moves on. */
@Component({
  selector: "app-account-question",
  imports: [AccountQuestionResponseComponent, AutoFocusDirective, ButtonComponent, FormsModule, InputDirective],
  template: `
    @if (shown()) {
      <form (ngSubmit)="advance()">
        <fieldset class="min-w-0">
          <legend>
            <h1 class="text-2xl leading-tight font-semibold break-words outline-0" tabindex="-1">
              {{ question().label }}
            </h1>
          </legend>
          @if (question().hint; as hint) {
            <p class="mt-2 text-ink-muted">{{ hint }}</p>
          }
          <div class="mt-6 flex flex-col gap-2">
            @for (response of question().responses; track response.value) {
              <app-account-question-response
                [title]="response.label ?? getAnswerLabel(response.value)"
                [value]="response"
                [description]="response.hint"
                [tag]="response.tag"
                [icon]="response.icon"
                [content]="response.content"
                [compact]="!response.content"
                [responsive]="responsive()"
                [selected]="chosen()?.value === response.value"
                (checked)="chosen.set($event)"
                (responseSelected)="handleResponseSelected(response)"
              />
            }
            @if (other()) {
              <app-account-question-response
                title="Other"
                i18n-title
                [value]="otherResponse()"
                [responsive]="responsive()"
                [selected]="isOtherSelected()"
                (checked)="chosen.set($event)"
              >
                @if (isOtherSelected()) {
                  <div class="px-4 pb-4">
                    <input
                      appInput
                      appAutoFocus
                      name="description"
                      [placeholder]="question().label"
                      [attr.aria-label]="question().label"
                      [(ngModel)]="description"
                    />
                  </div>
                }
              </app-account-question-response>
            }
          </div>
        </fieldset>
        <button
          type="submit"
          class="mt-6 w-full"
          app-button
          buttonType="primary"
          buttonSize="xl"
          [disabled]="!isAdvanceEnabled()"
        >
          {{ advanceLabel() }}
        </button>
      </form>
    }
  `,
})
export class AccountQuestionComponent {
  readonly question = input.required<AccountQuestion>();
  readonly other = input(true, { transform: booleanAttribute });
  readonly advanceLabel = input($localize`Continue`);
  /**
   * Holds back submitting only. The cards can still be selected while this is false.
   */
  readonly advanceEnabled = input(true, { transform: booleanAttribute });
  /**
   * A preselection. The component reports the user's choice through its outputs and does not write
   * it back here.
   */
  readonly selectedResponse = input<AccountQuestionResponse>();
  readonly shown = input(false, { transform: booleanAttribute });
  /** On the last question a click only selects. */
  readonly isLast = input(false, { transform: booleanAttribute });
  readonly responsive = input(false, { transform: booleanAttribute });
  /**
   * Emitted for the listed answers only, not for the free-text card.
   */
  readonly responseSelected = output<AccountQuestionResponse>();
  readonly advanceSelected = output<AccountQuestionResponse>();

  /**
   * A template can reach only members of its class, so the imported function is made available
   * here.
   */
  protected readonly getAnswerLabel = getAnswerLabel;
  /**
   * Starts with the parent's preselection and can then be set by the user. It falls back to the
   * preselection whenever that becomes a different object, so a parent that builds a new object
   * with an equal value would discard the user's choice.
   */
  protected readonly chosen = linkedSignal(() => this.selectedResponse());
  /**
   * Kept while another card is selected, so the text is still there when the user comes back to
   * "Other".
   */
  protected readonly description = signal("");
  /**
   * Every keystroke gives a new object, so the one stored in `chosen` may hold an older text. That
   * is why the selection is compared by `value` and `advance` sends this signal instead of
   * `chosen`.
   */
  protected readonly otherResponse = computed(() => ({ value: OTHER, description: this.description() }));
  /**
   * With no listed answers the text box is open from the start. This happens for the role question
   * when the business field has no roles of its own.
   */
  protected readonly isOtherSelected = computed(
    () => !this.question().responses.length || this.chosen()?.value === OTHER,
  );
  /**
   * Any text that is not empty will do, a single space included.
   */
  private readonly isOtherValid = computed(() => this.description() !== "");
  /**
   * With listed answers and no choice yet this is false. Once "Other" is chosen it stays false
   * until something is typed, even though `chosen` is already set.
   */
  protected readonly isAdvanceEnabled = computed(
    () => this.advanceEnabled() && (this.isOtherSelected() ? this.isOtherValid() : !!this.chosen()),
  );

  /**
   * Sets the choice itself, because the click arrives before the `change` event that would do so.
   * A click on the answer already chosen causes no `change` at all, yet still moves on.
   */
  protected handleResponseSelected(response: AccountQuestionResponse): void {
    this.chosen.set(response);
    if (!this.isLast()) this.responseSelected.emit(response);
  }

  /**
   * Tests the condition again because the signals may be ahead of the rendered button. It also
   * justifies the `!`: without "Other", an enabled state means that `chosen` is set.
   */
  protected advance(): void {
    if (this.isAdvanceEnabled())
      this.advanceSelected.emit(this.isOtherSelected() ? this.otherResponse() : this.chosen()!);
  }
}
