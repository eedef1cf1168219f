/*
 * Two small pieces for the tour's text, a check mark and a key, both drawn from their inputs
 * alone.
 */
import { Component, booleanAttribute, input } from "@angular/core";
import { IconComponent } from "@app/ui/icon.component";
import { LogicalDirDirective } from "@app/ui/logical-dir.directive";

/** The check mark of a finished step. */
@Component({
  selector: "app-view-tour-success",
  imports: [IconComponent],
  template: `<app-icon icon="check" /><span class="sr-only" i18n>Done.</span>`,
  host: {
    class: "items-center justify-center rounded-full bg-green-600 text-white",
    "[class]": "inline() ? 'me-2 inline-flex size-5 align-middle text-2xs' : 'my-2 flex size-14 text-2xl'",
  },
})
export class ViewTourSuccessComponent {
  /**
   * The bare attribute counts as true and gives the small mark that flows with the text; without
   * it the mark is a large one on a line of its own.
   */
  readonly inline = input(false, { transform: booleanAttribute });
}

/** A key of the keyboard in the text. */
@Component({
  selector: "app-view-tour-tip-button",
  imports: [IconComponent, LogicalDirDirective],
  template: `
    @if (icon(); as name) {
      <app-icon appLogicalDir [icon]="name" />
      <span class="sr-only">{{ label() }}</span>
    } @else {
      {{ label() }}
    }
  `,
  host: {
    class:
      "mx-0.5 inline-flex h-6 min-w-6 items-center justify-center rounded border border-white/40 bg-white/10 px-1.5 align-middle text-xs font-semibold",
  },
})
export class ViewTourTipButtonComponent {
  /**
   * Without an icon this is the visible text of the key; with one it is left to screen readers.
   */
  readonly label = input.required<string>();
  readonly icon = input<string>();
}
