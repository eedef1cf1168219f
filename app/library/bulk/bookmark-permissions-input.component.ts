/*
 * A form control that offers three levels of access as radio buttons. A choice is assigned to the
 * value inherited from the base class, and the template reads that same value back. While the
 * value is null or undefined, Private appears selected, but nothing is written until the user
 * picks an option, so the form may still hold no value. The provider needs forwardRef because the
 * decorator refers to the class before it is defined.
 */
import { Component, forwardRef } from "@angular/core";
import { NG_VALUE_ACCESSOR } from "@angular/forms";
import { MatRadioButton, MatRadioGroup } from "@angular/material/radio";
import { BookmarkAccess } from "@app/core/records/bookmark-access";
import { AbstractInputControlComponent } from "@app/ui/forms/abstract-input-control.component";

/** The choice of who may see and edit a saved model. */
@Component({
  selector: "app-bookmark-permissions-input",
  imports: [MatRadioButton, MatRadioGroup],
  template: `
    <mat-radio-group
      class="flex flex-col"
      aria-label="Permission"
      i18n-aria-label
      [value]="value ?? access.Private"
      [disabled]="disabled"
      (change)="value = $event.value"
    >
      <mat-radio-button [value]="access.Private" i18n>Private</mat-radio-button>
      <mat-radio-button [value]="access.TeamView" i18n>Team (View Only) & Private</mat-radio-button>
      <mat-radio-button [value]="access.TeamEdit" i18n>Team (View & Edit) & Private</mat-radio-button>
    </mat-radio-group>
  `,
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => BookmarkPermissionsInputComponent), multi: true },
  ],
})
export class BookmarkPermissionsInputComponent extends AbstractInputControlComponent<BookmarkAccess> {
  /**
   * Templates reach only members of the component, so the enum is exposed as one.
   */
  protected readonly access = BookmarkAccess;

  /** The template reads the value itself. */
  protected setFormValues(): void {}
}
