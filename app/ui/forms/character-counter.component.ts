/*
 * Copies the length and the maximum of a field into signals, from which the texts are computed. A
 * recount follows the field's own changes and also every render. Native inputs and self-counting
 * controls are told apart at run time by the members they have.
 */
import {
  Component,
  LOCALE_ID,
  afterEveryRender,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  signal,
} from "@angular/core";
import { formatNumber } from "@angular/common";
import { type Observable, fromEvent, merge } from "rxjs";
import { CONTROL_CHANGED } from "./input.directive";

/** A control that counts its own text, such as the rich-text editor. */
export interface CountableField {
  textValue: string;
  maxLength: number;
  /**
   * Only the moment of an emission counts; its value is ignored and `textValue` is read instead.
   */
  getValueChanges(): Observable<unknown>;
}

type Field = HTMLInputElement | HTMLTextAreaElement | CountableField;

/** How much of a field's length is used; shows nothing for a field without a maximum. */
@Component({
  selector: "app-character-counter",
  template: `
    @if (max() > 0) {
      <span [class]="counterClass()">
        @if (mode() === "remaining") {
          @if (remainingCount() === 1) {
            <ng-container i18n>{{ remainingCount() }} character remaining</ng-container>
          } @else {
            <ng-container i18n>{{ remainingCount() }} characters remaining</ng-container>
          }
        } @else {
          {{ countText() }}
        }
      </span>
    }
  `,
  styles: `
    :host {
      color: light-dark(rgb(56, 76, 108), rgb(137, 153, 179));
    }
  `,
})
export class CharacterCounterComponent {
  readonly field = input.required<Field>();
  readonly display = input<"block" | "inline">("block");
  readonly mode = input<"count" | "remaining">("count");
  readonly padded = input(true, { transform: booleanAttribute });

  protected readonly count = signal(0);
  protected readonly max = signal(0);
  /**
   * Falls below zero if a form writes a text that is too long: 62 characters of 60 give -2.
   */
  protected readonly remainingCount = computed(() => this.max() - this.count());

  private readonly locale = inject(LOCALE_ID);
  protected readonly countText = computed(
    () => `${formatNumber(this.count(), this.locale)}/${formatNumber(this.max(), this.locale)}`,
  );
  protected readonly counterClass = computed(() =>
    [
      "text-xs tabular-nums",
      this.display() === "block" ? "block w-full text-end" : "inline-block",
      this.padded() ? "py-1" : "",
    ].join(" "),
  );

  constructor() {
    // A bound maximum and a value that a form writes reach the field without an event.
    afterEveryRender({ read: () => this.recount() });
    // Runs again when another field is bound; the cleanup first ends the subscription to the
    // former one.
    effect((onCleanup) => {
      const field = this.field();
      const changes =
        "getValueChanges" in field
          ? field.getValueChanges()
          : merge(fromEvent(field, "input"), fromEvent(field, CONTROL_CHANGED));
      const subscription = changes.subscribe(() => this.recount());
      onCleanup(() => subscription.unsubscribe());
    });
  }

  /**
   * Setting a signal to the number it already holds notifies nobody, so recounting after every
   * render doesn't lead to endless renders.
   */
  private recount(): void {
    const field = this.field();
    // Counts UTF-16 units, as the `maxlength` attribute does, so an emoji may count as two.
    this.count.set(("textValue" in field ? field.textValue : field.value).length);
    // A native field without the attribute reports -1, which passes through here and is stopped by
    // the template's `max() > 0`.
    this.max.set(field.maxLength || 0);
  }
}
