import { Component, input, output } from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { isSecondClick } from "@app/ui/popup/double-click-guard";

/** "Edit" opens an editor in place, "Done" closes it. One button for both, so that it keeps the keyboard's focus. */
@Component({
  selector: "app-edit-toggle",
  imports: [ButtonComponent, IconComponent],
  template: `
    <button
      type="button"
      app-button
      buttonSize="sm"
      [buttonType]="isOpen() ? 'tertiary' : 'secondary'"
      (click)="toggle($event)"
    >
      @if (isOpen()) {
        <ng-container i18n>Done</ng-container>
      } @else {
        <app-icon icon="pen" /><ng-container i18n>Edit</ng-container>
      }
    </button>
  `,
  host: { class: "flex" },
})
export class EditToggleComponent {
  readonly isOpen = input.required<boolean>();
  /** Emits true to open the editor, false to close it. */
  readonly toggled = output<boolean>();

  /** The second click of a double click would close the editor that the first one has opened. */
  protected toggle(event: MouseEvent): void {
    if (!isSecondClick(event)) this.toggled.emit(!this.isOpen());
  }
}
