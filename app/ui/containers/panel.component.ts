import { Component, EventEmitter, Input, Output, booleanAttribute, forwardRef, input, signal } from "@angular/core";
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from "@angular/forms";
import { EventFenceDirective } from "../event-fence.directive";
import { IconComponent } from "../icon.component";
import { MarkdownDirective } from "../markdown.directive";

let nextPanelId = 0;

/**
 * A section with a header that may open and close it; the open state is also its form value. Without any `open`
 * value the body shows. Looks follow the light or dark region around it.
 */
@Component({
  selector: "app-panel",
  imports: [EventFenceDirective, IconComponent, MarkdownDirective],
  templateUrl: "./panel.component.html",
  styleUrl: "./panel.component.css",
  host: { "[class.compact]": "isCompact()", "[class.no-padding]": "noPadding()", "[class.inactive]": "!active()" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => PanelComponent), multi: true }],
})
export class PanelComponent implements ControlValueAccessor {
  /** Markdown. */
  readonly label = input<string>();
  /** Shows under the header while the panel is not open. */
  readonly hint = input<string>();
  readonly showHeader = input(true, { transform: booleanAttribute });
  readonly toggleType = input<"arrow" | "checkbox" | "none">("none");
  /** Whether a click on the header may toggle. */
  readonly toggleable = input(true, { transform: booleanAttribute });
  readonly isCompact = input(false, { transform: booleanAttribute });
  readonly noPadding = input(false, { transform: booleanAttribute });
  readonly active = input(true, { transform: booleanAttribute });
  readonly dataTestAttributeVal = input<string>();

  @Output() readonly opened = new EventEmitter<boolean>();

  protected readonly bodyId = `panel-body-${nextPanelId++}`;
  protected readonly isOpen = signal<boolean | undefined>(undefined);
  protected readonly disabled = signal(false);
  private reportChange: (open: boolean | undefined) => void = () => undefined;

  @Input()
  get open(): boolean | undefined {
    return this.isOpen();
  }

  set open(open: boolean | undefined) {
    if (open !== this.isOpen()) {
      this.isOpen.set(open);
      this.reportChange(open);
    }
  }

  /** The open state as the form's value. */
  @Input()
  get value(): boolean | undefined {
    return this.open;
  }

  set value(value: boolean | undefined) {
    this.open = value;
  }

  writeValue(value: boolean | null | undefined): void {
    this.value = value ?? undefined;
  }

  registerOnChange(callback: (open: boolean | undefined) => void): void {
    this.reportChange = callback;
  }

  registerOnTouched(): void {
    // A panel never counts as touched.
  }

  setDisabledState(isDisabled: boolean): void {
    this.disabled.set(isDisabled);
  }

  protected toggleByHeader(): void {
    if (this.toggleType() !== "none" && !this.disabled() && this.toggleable()) {
      this.open = !this.open;
      this.opened.emit(this.open);
    }
  }

  protected toggleByCheckbox(event: Event): void {
    this.open = (event.target as HTMLInputElement).checked;
  }
}
