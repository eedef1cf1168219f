/*
 * The strip is transparent until it is hovered, focused by keyboard or marked as expanded, and it
 * passes its label on to a tooltip. It has no click handling of its own, so the insertion is up to
 * the listener on the button.
 */
import { Component, effect, inject, input } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { IconComponent } from "@app/ui/icon.component";

/** A button between two rows that inserts a row there. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector
  selector: "button[app-insert-strip]",
  imports: [IconComponent],
  hostDirectives: [MatTooltip],
  template: `
    <span class="h-px flex-1 bg-blue-600"></span>
    <span class="flex size-4 items-center justify-center rounded-full bg-blue-600 text-2xs text-white">
      <app-icon icon="plus" />
    </span>
    <span class="h-px flex-1 bg-blue-600"></span>
  `,
  host: {
    type: "button",
    "[attr.aria-label]": "ariaLabel()",
    class:
      "flex h-6 w-full items-center rounded opacity-0 -outline-offset-2 transition-opacity hover:opacity-100 " +
      "focus-visible:opacity-100 aria-expanded:opacity-100",
  },
})
export class InsertStripComponent {
  /** Also the tooltip. */
  readonly ariaLabel = input.required<string>({ alias: "aria-label" });

  constructor() {
    const tooltip = inject(MatTooltip);
    tooltip.showDelay = 300;
    // The tooltip's message is not bound in a template, so the effect copies each new label. The
    // effect also delays the first read: a required input throws if read in the constructor.
    effect(() => (tooltip.message = this.ariaLabel()));
  }
}
