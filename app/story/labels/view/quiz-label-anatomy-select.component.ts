/*
 * Shows the chosen structure's title and lays the browser's nearly invisible select over it, so
 * the look is custom while the list and its keyboard handling stay native. It works as a form
 * control: the form writes through writeValue, the user through choose, and both end in the same
 * value signal, from which the text and the selected option are drawn. Only a user's choice is
 * reported back to the form, whereas valueChange fires for both.
 */
import { Component, computed, forwardRef, input, output, signal } from "@angular/core";
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from "@angular/forms";
import type { Label } from "../label";
import { IconComponent } from "@app/ui/icon.component";
import type { QuestionOption } from "@app/story/quiz/quiz-question";

/**
 * Compares by the rules of the runtime's language; one collator is shared by all instances.
 */
const byTitle = new Intl.Collator();

/** Chooses the name of a structure from the names of all that the question asks for. */
@Component({
  selector: "app-quiz-label-anatomy-select",
  imports: [IconComponent],
  template: `
    <span class="min-w-0 flex-1 truncate" [class.text-ink-muted]="value() === ''">
      @if (chosenTitle()) {
        {{ chosenTitle() }}
      } @else {
        <ng-container i18n>Select</ng-container>
      }
    </span>
    <app-icon icon="caret-down" class="text-ink-muted" />
    @if (!disabled()) {
      <!-- The platform's own list opens where the shown text is. -->
      <select
        class="absolute inset-0 h-full w-full cursor-pointer opacity-1"
        [attr.aria-label]="name()"
        [value]="value()"
        (change)="choose($event)"
        (blur)="reportTouched()"
      >
        <option value="" i18n>Select</option>
        @for (option of sortedOptions(); track option.value) {
          <option [value]="option.value" [selected]="option.value === value()">{{ option.label.title }}</option>
        }
      </select>
    }
  `,
  host: {
    class:
      "relative flex h-control-sm items-center gap-2 rounded border border-line bg-surface px-2 text-xs text-ink " +
      "has-focus-visible:outline-2 has-focus-visible:outline-blue-600",
  },
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => QuizLabelAnatomySelectComponent), multi: true },
  ],
})
export class QuizLabelAnatomySelectComponent implements ControlValueAccessor {
  readonly options = input<readonly QuestionOption<Label>[]>([]);
  /** The number on the pin that this list names. */
  readonly pinNumber = input.required<number>();
  readonly outline = input(true);
  /** The chosen option's id; the empty text for none. */
  readonly valueChange = output<string>();

  /**
   * Gives the select its accessible name, such as "Select Option 3" for pin 3.
   */
  protected readonly name = computed(() => `${$localize`Select Option`} ${this.pinNumber()}`);
  protected readonly value = signal("");
  /**
   * When true, the select is taken out of the page, which leaves just the text and the caret.
   */
  protected readonly disabled = signal(false);
  /**
   * Sorts a copy, because the order of the given options belongs to the caller.
   */
  protected readonly sortedOptions = computed(() =>
    this.options().toSorted((a, b) => byTitle.compare(a.label.title, b.label.title)),
  );
  /**
   * Undefined for the empty text or an id that no option has, and the template then falls back to
   * "Select".
   */
  protected readonly chosenTitle = computed(
    () => this.options().find(({ value }) => value === this.value())?.label.title,
  );

  /**
   * Does nothing until the forms library registers its callback, so a list used without a form
   * still works.
   */
  private reportChange: (value: string) => void = () => undefined;
  protected reportTouched: () => void = () => undefined;

  writeValue(value: string | null): void {
    // Forms may write null, which counts as nothing chosen.
    const chosen = value ?? "";
    // Writing the value already held is dropped, so valueChange doesn't fire again for it.
    if (chosen === this.value()) return;
    this.value.set(chosen);
    this.valueChange.emit(chosen);
  }

  registerOnChange(callback: (value: string) => void): void {
    this.reportChange = callback;
  }

  registerOnTouched(callback: () => void): void {
    this.reportTouched = callback;
  }

  setDisabledState(isDisabled: boolean): void {
    this.disabled.set(isDisabled);
  }

  protected choose({ target }: Event): void {
    const { value } = target as HTMLSelectElement;
    // The signal is set first, so that listeners of the two reports below already find the new
    // value here. Picking the first entry sends the empty text, which clears the choice.
    this.value.set(value);
    this.reportChange(value);
    this.valueChange.emit(value);
  }
}
