import { type CdkDialogContainer, DialogRef } from "@angular/cdk/dialog";
import { CdkScrollable } from "@angular/cdk/scrolling";
import { Directive, ElementRef, inject } from "@angular/core";

let titles = 0;

/** The heading of a dialog, by which screen readers name it. */
@Directive({ selector: "[app-dialog-title]", host: { class: "mb-2 text-lg leading-snug font-medium text-gray-950" } })
export class DialogTitleDirective {
  constructor() {
    const title = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    title.id ||= `dialog-title-${titles++}`;
    const container = inject(DialogRef, { optional: true })?.containerInstance as CdkDialogContainer | undefined;
    container?._addAriaLabelledBy?.(title.id);
  }
}

/** The body between heading and buttons; dialogs add classes of their own, for instance to let it scroll. */
@Directive({
  selector: "[app-dialog-content]",
  hostDirectives: [CdkScrollable],
  host: { class: "block min-h-0 text-gray-800" },
})
export class DialogContentDirective {}

/** The row of buttons at a dialog's end. */
@Directive({ selector: "[app-dialog-actions]", host: { class: "mt-5 flex flex-wrap items-center justify-end gap-2" } })
export class DialogActionsDirective {}
