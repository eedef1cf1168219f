import { Directive } from "@angular/core";

/** The heading of a dialog. */
@Directive({ selector: "[app-dialog-title]", host: { class: "mb-2 text-lg leading-snug font-medium text-gray-950" } })
export class DialogTitleDirective {}

/** The body between heading and buttons; dialogs add classes of their own, for instance to let it scroll. */
@Directive({ selector: "[app-dialog-content]", host: { class: "block min-h-0 text-gray-800" } })
export class DialogContentDirective {}

/** The row of buttons at a dialog's end. */
@Directive({ selector: "[app-dialog-actions]", host: { class: "mt-5 flex flex-wrap items-center justify-end gap-2" } })
export class DialogActionsDirective {}
