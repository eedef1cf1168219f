import { Component, booleanAttribute, input } from "@angular/core";
import { DialogCloseComponent } from "./dialog-close.component";
import { DialogTitleDirective } from "./dialog-parts.directive";

/** A dialog's title (the projected content) with its close button. */
@Component({
  selector: "app-dialog-header",
  imports: [DialogCloseComponent, DialogTitleDirective],
  template: `
    <h1 app-dialog-title class="min-w-0 flex-1 break-words"><ng-content /></h1>
    <ng-content select="[header-actions]" />
    <app-dialog-close class="-me-2 -mt-1" [result]="closeResult()" [disabled]="closeDisabled()" />
  `,
  host: { class: "flex items-start gap-4" },
})
export class DialogHeaderComponent {
  /** What the close button closes the dialog with. */
  readonly closeResult = input<unknown>();
  /** Set while a request runs whose outcome the dialog must show. */
  readonly closeDisabled = input(false, { transform: booleanAttribute });
}
