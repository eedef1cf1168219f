/*
 * Draws one answer as a card and reports two separate things: that its radio button became
 * checked, and that the card was clicked. A transparent radio button covers the whole label row,
 * so the browser provides grouping and arrow keys while the card provides the looks. The selection
 * itself lives in the parent, which has to pass it back through `selected`. A pointer click on a
 * new answer sends both events, an arrow key only `checked`, and a click on the answer already
 * checked only `responseSelected`.
 */
import { Component, booleanAttribute, input, output } from "@angular/core";
import { IconComponent } from "@app/ui/icon.component";
import { isSecondClick } from "@app/ui/popup/double-click-guard";
import type { AccountQuestionResponse } from "./account-questions";

/** One answer of a question, as a card around a radio button. */
@Component({
  selector: "app-account-question-response",
  imports: [IconComponent],
  template: `
    <div
      class="rounded-lg border outline-offset-2 outline-blue-600 transition-colors has-[[type=radio]:focus-visible]:outline-2"
      [class]="selected() ? 'border-blue-600 bg-blue-50' : 'border-line hover:border-gray-400'"
    >
      <label class="relative flex items-center gap-3 px-4" [class]="compact() ? 'min-h-12 py-2' : 'min-h-16 py-3'">
        <input
          type="radio"
          name="response"
          class="absolute inset-0 z-1 size-full cursor-pointer opacity-0"
          [attr.aria-label]="title()"
          [checked]="selected()"
          (change)="checked.emit(value())"
          (click)="handleClick($event)"
        />
        @if (icon(); as name) {
          <app-icon
            class="w-6 text-center text-base"
            [class]="selected() ? 'text-blue-600' : 'text-ink-muted'"
            [icon]="name"
          />
        }
        <span class="flex min-w-0 flex-1 gap-x-3" [class]="responsive() ? 'flex-col' : 'items-center justify-between'">
          <span>
            <span class="block" [class]="compact() ? 'text-sm' : 'text-base font-semibold'">{{ title() }}</span>
            @if (description()) {
              <span class="block text-xs text-ink-muted">{{ description() }}</span>
            }
          </span>
          @if (tag()) {
            <span class="text-2xs font-semibold text-ink-muted uppercase">{{ tag() }}</span>
          }
        </span>
        <app-icon class="text-base text-blue-600" icon="check-circle" [class.invisible]="!selected()" />
      </label>
      <ng-content />
      @let details = content();
      @if (selected() && details && (details.title || details.content.length)) {
        <div class="px-4 pb-3">
          <p>{{ details.title }}</p>
          <ul class="list-disc ps-5">
            @for (line of details.content; track $index) {
              <li>{{ line }}</li>
            }
          </ul>
        </div>
      }
    </div>
  `,
  host: { class: "block" },
})
export class AccountQuestionResponseComponent {
  /**
   * Also the accessible name of the radio button. It replaces the label's text there, so a screen
   * reader does not get the description or the tag as part of the name.
   */
  readonly title = input.required<string>();
  /**
   * `checked` hands out this very object, so the parent can go on using what it passed in.
   */
  readonly value = input.required<AccountQuestionResponse>();
  readonly description = input<string>();
  readonly tag = input<string>();
  readonly icon = input<string>();
  /**
   * Drawn only while the card is selected, and only if there is a title or at least one line.
   */
  readonly content = input<AccountQuestionResponse["content"]>();
  /**
   * The card never sets this itself. If the parent ignores `checked`, the border, the icon and the
   * details stay as they were.
   */
  readonly selected = input(false, { transform: booleanAttribute });
  /**
   * Affects only height, padding and text size, and is on unless the parent turns it off.
   */
  readonly compact = input(true, { transform: booleanAttribute });
  readonly responsive = input(false, { transform: booleanAttribute });
  /** The radio button was checked, by pointer or keyboard. */
  readonly checked = output<AccountQuestionResponse>();
  /** The card was clicked or tapped. Arrow keys also send clicks, but only move the selection. */
  readonly responseSelected = output();

  /**
   * `detail` counts pointer clicks: a first click has 1 and may pass, while a click caused by a
   * key has 0 and ends here. The browser sends `click` before `change`, so `responseSelected`
   * comes before `checked`, and a listener must not expect the selection to be updated already.
   */
  protected handleClick(event: MouseEvent): void {
    // The second click of a double click would skip the next question.
    if (event.detail > 0 && !isSecondClick(event)) this.responseSelected.emit();
  }
}
