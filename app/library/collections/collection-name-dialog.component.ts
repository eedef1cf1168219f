/*
 * Asks for a collection's name in a dialog, for a new collection as well as for renaming one. The
 * dialog's data decides which: a given collection supplies the starting name, otherwise the first
 * free default name does. The names in the store are read once on opening and serve both that
 * default and the check for duplicates. A valid submission closes the dialog with the name and
 * Cancel closes it without one; saving is left to the code that opened it.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { FormControl, FormGroup, ReactiveFormsModule, type ValidatorFn, Validators } from "@angular/forms";
import type { OrganizationCollection } from "@app/core/records/team.records";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogId } from "@app/ui/dialog/dialog-id";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import type { DialogService } from "@app/ui/dialog/dialog.service";
import { CharacterCounterComponent } from "@app/ui/forms/character-counter.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { Store } from "@ngxs/store";

/**
 * Exported so that renaming in place in the side panel can keep to the same limit.
 */
export const MAX_NAME_LENGTH = 60;

/** "New Collection", or the first of "New Collection 1", "New Collection 2", … that is free. */
export function getNewName(taken: readonly string[]): string {
  const base = $localize`New Collection`;
  let name = base;
  // With "New Collection" and "New Collection 1" taken, the first step gives the taken "New
  // Collection 1" and the second gives "New Collection 2", which ends the loop. The comparison is
  // exact, so a name in other capitals doesn't count as taken.
  for (let n = 1; taken.includes(name); n++) name = `${base} ${n}`;
  return name;
}

/**
 * The list is fixed when the validator is made; names that are added later aren't checked.
 */
export function duplicateNameValidator(taken: readonly string[]): ValidatorFn {
  // Compares the trimmed text, because that is what submit sends: " Heart " collides with "Heart".
  return ({ value }) => (taken.includes(String(value).trim()) ? { duplicate: true } : null);
}

/** The name is sent trimmed, so blanks alone are no name. */
const requiredText: ValidatorFn = ({ value }) => (String(value).trim() ? null : { required: true });

/** Asks for the name of a new collection, or for another name of the given one. Closes with it. */
@Component({
  selector: "app-collection-name-dialog",
  imports: [
    ButtonComponent,
    CharacterCounterComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    FormFieldComponent,
    InputDirective,
    ReactiveFormsModule,
  ],
  template: `
    <form [formGroup]="form" (ngSubmit)="submit()">
      <h1 app-dialog-title>{{ title }}</h1>
      <div app-dialog-content>
        <app-form-field label="Name" i18n-label isCompact>
          <input
            #field
            appInput
            size="lg"
            formControlName="name"
            autocomplete="off"
            [maxlength]="maxLength"
            (focus)="field.select()"
          />
          <span form-field-help class="flex justify-between gap-4">
            <span class="text-red-600" role="alert">
              @if (name.dirty && name.hasError("duplicate")) {
                <ng-container i18n>A collection already exists with that name.</ng-container>
              } @else if (name.dirty && name.hasError("required")) {
                <ng-container i18n>Collection name is required.</ng-container>
              }
            </span>
            <app-character-counter [field]="field" />
          </span>
        </app-form-field>
      </div>
      <div app-dialog-actions>
        <button type="button" app-button buttonType="secondary" (click)="dialogRef.close()" i18n>Cancel</button>
        <button type="submit" app-button buttonType="primary" [disabled]="name.invalid">{{ confirmText }}</button>
      </div>
    </form>
  `,
})
export class CollectionNameDialogComponent {
  /**
   * Empty when a new collection is wanted. The title, the button's text and the starting name
   * depend on it, so it has to stay above them: field initializers run in order.
   */
  private readonly collection = inject<OrganizationCollection | null>(DIALOG_DATA, { optional: true });
  /**
   * A snapshot, so the list doesn't follow the store while the dialog is open. Before the
   * collections are loaded no name counts as taken. For a rename the collection's own name is
   * normally in it, which keeps the button disabled until the name differs.
   */
  private readonly taken = (inject(Store).selectSnapshot(OrganizationsState.getCollections) ?? []).map(
    ({ collection_name }) => collection_name,
  );

  protected readonly dialogRef = inject<DialogRef<string>>(DialogRef);
  protected readonly maxLength = MAX_NAME_LENGTH;
  protected readonly title = this.collection ? $localize`Edit collection` : $localize`New collection`;
  protected readonly confirmText = this.collection ? $localize`Save changes` : $localize`Create collection`;
  /**
   * The length limit counts the text as typed, blanks at the ends included, while the other two
   * validators look at the trimmed text.
   */
  protected readonly name = new FormControl(this.collection?.collection_name ?? getNewName(this.taken), {
    nonNullable: true,
    validators: [requiredText, Validators.maxLength(MAX_NAME_LENGTH), duplicateNameValidator(this.taken)],
  });
  protected readonly form = new FormGroup({ name: this.name });

  /**
   * Checks the validity itself and doesn't rely on the disabled button. The trimmed name is the
   * one that the duplicate check compared.
   */
  submit(): void {
    if (this.name.valid) this.dialogRef.close(this.name.value.trim());
  }
}

/**
 * Without a collection the dialog creates, with one it renames. Callers subscribe to closed on the
 * result and have to expect undefined, which Cancel gives.
 */
export function openCollectionNameDialog(dialogs: DialogService, collection?: OrganizationCollection) {
  return dialogs.openCustom<string, OrganizationCollection | undefined>(CollectionNameDialogComponent, {
    id: DialogId.CollectionNameDialog,
    width: "480px",
    data: collection,
  });
}
