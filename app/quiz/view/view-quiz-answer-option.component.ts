/*
 * Frames projected answer content with an icon, a text for screen readers and matching colours.
 * The one input has three states, and the template and the host's classes must tell them apart in
 * the same way.
 */
import { Component, computed, input } from "@angular/core";
import { IconComponent } from "@app/ui/icon.component";

/** A box around one answer that shows whether it is correct; neutral without a result. */
@Component({
  selector: "app-view-quiz-answer-option",
  imports: [IconComponent],
  template: `
    @switch (correct()) {
      @case (true) {
        <app-icon class="w-4 shrink-0 text-center text-green-600" icon="check-circle" />
        <span class="sr-only" i18n>Correct answer</span>
      }
      @case (false) {
        <app-icon class="w-4 shrink-0 text-center text-red-600" icon="times-circle" />
        <span class="sr-only" i18n>Incorrect answer</span>
      }
      @default {
        <span class="mt-0.5 size-4 shrink-0 rounded-full border border-line"></span>
      }
    }
    <div class="min-w-0 flex-1 wrap-break-word"><ng-content /></div>
  `,
  host: { "[class]": "look()" },
})
export class ViewQuizAnswerOptionComponent {
  /**
   * Has no default, because undefined means that there is no result to show.
   */
  readonly correct = input<boolean>();

  protected readonly look = computed(() => {
    const shape = "flex min-w-0 items-start gap-3 rounded border px-3 py-2.5 text-sm text-ink";
    // Tested first, since undefined is falsy and would otherwise get the red look of a wrong
    // answer.
    if (this.correct() === undefined) return `${shape} border-line`;
    // Class names are written out in full, because Tailwind finds them by scanning the source.
    return this.correct() ? `${shape} border-green-600 bg-green-500/10` : `${shape} border-red-600 bg-red-500/10`;
  });
}
