import { Component, input } from "@angular/core";

/** The number of a pin, as the 3D view shows it. */
@Component({
  selector: "app-view-quiz-answer-number",
  template: `{{ number() }}`,
  host: {
    class:
      "inline-flex size-6 shrink-0 items-center justify-center rounded-full border border-line bg-surface-sunken " +
      "text-xs font-bold text-ink",
  },
})
export class ViewQuizAnswerNumberComponent {
  readonly number = input.required<number>();
}
