import {
  type AfterViewInit,
  Component,
  type ElementRef,
  ViewEncapsulation,
  booleanAttribute,
  computed,
  input,
  viewChild,
} from "@angular/core";
import { NgTemplateOutlet } from "@angular/common";
import type { Theme } from "./control-size";

/** A control with its label, and under it a place for messages (`form-field-help`). */
@Component({
  selector: "app-form-field",
  imports: [NgTemplateOutlet],
  template: `
    <div data-test="formField" class="w-full" [class.mb-4]="!isCompact()">
      @if (labelElement()) {
        <!-- Without its aria-label, counters and messages inside would become part of the control's name. -->
        <!-- eslint-disable-next-line @angular-eslint/template/label-has-associated-control -->
        <label #box [class]="boxClass()" [attr.aria-label]="label() || null">
          <ng-container [ngTemplateOutlet]="content" />
        </label>
      } @else {
        <div role="group" [class]="boxClass()" [attr.aria-label]="label() || null">
          <ng-container [ngTemplateOutlet]="content" />
        </div>
      }
    </div>

    <ng-template #content>
      @if (label()) {
        <span data-test="formFieldLabel" class="block text-xs font-medium" [class]="labelClass()"
          >{{ label() }}
          @if (required()) {
            <span aria-hidden="true">*</span>
          }
        </span>
      }
      @if (labelHelp()) {
        <span class="my-1 block text-xs" [class]="labelClass()">{{ labelHelp() }}</span>
      }
      <span class="block min-w-0 flex-1" [class.mt-1]="display() === 'block'">
        <ng-content />
        <span
          class="form-field-help block text-xs"
          [class]="theme() === 'dark' ? 'text-gray-400' : 'text-gray-500 dark:text-gray-400'"
          ><ng-content select="[form-field-help]"
        /></span>
      </span>
    </ng-template>
  `,
  host: { class: "block w-full", "[class.scheme-dark]": "theme() === 'dark'" },
  encapsulation: ViewEncapsulation.None,
  styles: `
    .form-field-help:not(:empty) {
      margin-top: 0.25rem;
    }
  `,
})
export class FormFieldComponent implements AfterViewInit {
  readonly theme = input<Theme>("light");
  readonly label = input<string>();
  /** Marks the label; the control itself says so to screen readers. */
  readonly required = input(false, { transform: booleanAttribute });
  readonly labelHelp = input<string>();
  readonly display = input<"block" | "inline">("block");
  readonly isCompact = input(false, { transform: booleanAttribute });
  /** False for content that no label element may wrap, such as a group of controls. */
  readonly labelElement = input(true, { transform: booleanAttribute });
  /** Accepted from callers; the field's own texts are written as they are. */
  readonly uppercase = input(true, { transform: booleanAttribute });

  private readonly box = viewChild<ElementRef<HTMLLabelElement>>("box");

  protected readonly boxClass = computed(() => (this.display() === "inline" ? "flex items-center" : "block"));
  protected readonly labelClass = computed(() =>
    [
      this.theme() === "dark" ? "text-gray-400" : "text-gray-600 dark:text-gray-400",
      this.display() === "inline" ? "mr-2" : "",
    ].join(" "),
  );

  ngAfterViewInit(): void {
    const label = this.box()?.nativeElement;
    if (label?.querySelector("[contenteditable]")) {
      // A label passes clicks on to its control, which would move the caret to the start of the text.
      label.addEventListener("click", (event) => event.preventDefault());
    }
  }
}
