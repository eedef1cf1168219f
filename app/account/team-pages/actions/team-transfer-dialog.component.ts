/*
 * Lets the user choose a new owner for the team content of some members and carries out the
 * transfer itself. The store's members, filtered by role and without the source users, fill the
 * select, and the dialog data may preselect one of them. Submitting sends one transfer for each
 * source user in a single request, while `transferring` blocks another submit. Success closes with
 * the list of transfers, or shows a message if the dialog is already gone; a failure is shown in a
 * message and leaves an open dialog in place.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, DestroyRef, computed, inject, signal } from "@angular/core";
import { NonNullableFormBuilder, Validators, ReactiveFormsModule } from "@angular/forms";
import { MessageService } from "@app/core/events/message.service";
import { injectRequest } from "@app/core/events/inject-request";
import { isOutdated } from "@app/core/http/server-errors";
import { getServiceMessage } from "@app/core/http/service-message";
import { type Organization, type OrganizationUser, RoleName, TeamPermission } from "@app/core/records/team.records";
import * as Users from "@app/teams/users.actions";
import type { UserDisplayModel, UserTransferRequest } from "@app/teams/users.records";
import { UsersService } from "@app/teams/users.service";
import { UsersState } from "@app/teams/users.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { Store } from "@ngxs/store";
import { AffectedUsersComponent } from "./affected-users.component";
import { describeTransfer } from "./describe-changes";

interface TeamTransferDialogData {
  organization: Organization;
  /**
   * These users give up their content and are therefore kept out of the list of possible owners.
   */
  sourceUsers: UserDisplayModel[];
  /** What the transfer prepares for, if anything. */
  action?: TeamPermission;
  /**
   * Preselects the new owner. When it is left out, the empty option is selected and the form stays
   * invalid until the user picks somebody.
   */
  targetUserId?: number;
}

/**
 * The element type includes undefined so that `includes` accepts the role name of a member without
 * a role, who then matches neither entry.
 */
const ownerRoles: (RoleName | undefined)[] = [RoleName.Creator, RoleName.Admin];
/**
 * The fixed locale keeps the order of the owners the same whatever language the browser uses.
 */
const collator = new Intl.Collator("en-US");
/**
 * Trimming and upper case make " ann" and "Ann" the same key, "ANN". A missing first name gives an
 * empty key, which sorts ahead of all the names.
 */
const sortKeyOf = (user: OrganizationUser) => (user.user_first_name ?? "").trim().toUpperCase();

/** Moves members' team content to a new owner, and closes with the transfers once they are done. */
@Component({
  selector: "app-team-transfer-dialog",
  imports: [
    AffectedUsersComponent,
    ButtonComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    FormFieldComponent,
    InputDirective,
    ReactiveFormsModule,
    SpinnerComponent,
  ],
  template: `
    <h1 app-dialog-title i18n>Transfer Content</h1>
    <form [formGroup]="form" (ngSubmit)="handleTransferClick()">
      @if (data.sourceUsers.length) {
        <div app-dialog-content>
          <p class="mb-4">{{ message }}</p>
          <app-form-field label="From User" i18n-label [labelElement]="false">
            <app-affected-users [users]="data.sourceUsers" />
          </app-form-field>
          <app-form-field label="To User (Creator OR Admin)" i18n-label isCompact>
            <select appInput class="truncate" formControlName="targetUserId">
              <option value="" i18n>-- Select User --</option>
              @for (owner of owners(); track owner.id) {
                <option [value]="owner.id">{{ owner.name }}({{ owner.email }})</option>
              }
            </select>
          </app-form-field>
        </div>
      }
      <div app-dialog-actions>
        <button
          type="button"
          app-button
          buttonType="ghost"
          [disabled]="transferring()"
          (click)="dialogRef.close()"
          i18n
        >
          Cancel
        </button>
        <button type="submit" app-button buttonType="primary" [disabled]="form.invalid || transferring()">
          @if (transferring()) {
            <app-spinner size="sm" color="white" />
          }
          <ng-container i18n>Transfer Content</ng-container>
        </button>
      </div>
    </form>
  `,
})
export class TeamTransferDialogComponent {
  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly usersService = inject(UsersService);
  protected readonly dialogRef = inject<DialogRef<UserTransferRequest[]>>(DialogRef);
  protected readonly data = inject<TeamTransferDialogData>(DIALOG_DATA);
  protected readonly transferring = signal(false);
  /**
   * Read as a signal, so `owners` is computed again when the store's members change, for instance
   * after the reload that follows an outdated error.
   */
  private readonly members = this.store.selectSignal(UsersState.getUsers);
  protected readonly owners = computed(() => this.listOwners());
  /**
   * The values of select options are strings, so the id is held as one: 7 becomes "7", and a
   * missing id becomes "", which `required` rejects.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    targetUserId: [String(this.data.targetUserId ?? ""), Validators.required],
  });
  /**
   * The action changes only this wording; the transfer runs the same way with or without it.
   */
  protected readonly message =
    this.data.action === TeamPermission.RemoveUser
      ? $localize`Transfer the original save location and management permissions of the user(s)' content to a new owner before removing the user(s).`
      : $localize`Transfer the original save location and management permissions of the user(s)' content to a new owner`;

  protected async handleTransferClick(): Promise<void> {
    if (this.transferring()) return;
    // Set before the first await, so a second submit already finds the flag raised by the time it
    // runs.
    this.transferring.set(true);
    const { organization, sourceUsers } = this.data;
    const targetUserId = Number.parseInt(this.form.controls.targetUserId.value, 10);
    // With the sources 3 and 5 and the owner 7, this gives two entries, 3 to 7 and 5 to 7. The
    // same array is sent to the service and returned as the dialog's result.
    const transfers = sourceUsers.map(({ id }) => ({ sourceUserId: id, targetUserId }));
    const { succeeded, failure, error } = await this.request(
      new Users.TransferOrganizationContent(organization.id, transfers),
      Users.TransferOrganizationContentSuccess,
      Users.TransferOrganizationContentFail,
    );
    // Lowered before the outcome is looked at, so the form can be used again on each path that
    // leaves the dialog open.
    this.transferring.set(false);
    // The await can outlast the dialog. Once that is destroyed there is nothing left to close and
    // nobody to take the result, so the outcome goes to a message.
    if (succeeded) return this.destroyRef.destroyed ? this.report(targetUserId) : this.dialogRef.close(transfers);
    // Without a failure there is no error to describe, so a request that ended with neither
    // outcome stays silent.
    if (!failure) return;
    void this.messages.show(
      getServiceMessage(error) || $localize`There was an error transferring user content, please try again.`,
    );
    // After other errors the chosen owner stays selected, and the user can submit again at once.
    if (!isOutdated(error)) return;
    // The chosen owner may have left the team.
    this.form.reset();
    // Once the store holds the new members, `owners` drops whoever has left or no longer has a
    // fitting role.
    this.store.dispatch(new Users.GetOrganizationUsers(organization.id));
  }

  /** Whoever left the page meanwhile has read that nothing was transferred. */
  private report(ownerId: number): void {
    const owner = this.owners().find(({ id }) => id === ownerId);
    // An empty name falls back to the e-mail address.
    void this.messages.show(describeTransfer(this.data.sourceUsers.length, owner?.name || owner?.email));
  }

  /** Lists the members who may become the new owner. */
  private listOwners(): UserDisplayModel[] {
    // A source user is left out even when their role would qualify, as content cannot move from a
    // user to the same user.
    const sourceIds = new Set(this.data.sourceUsers.map(({ id }) => id));
    // `filter` returns a new array, so the in-place `sort` does not reorder the array held by the
    // store. Sorting comes before the mapping because the sort key reads the raw first name.
    return this.members()
      .filter((user) => ownerRoles.includes(user.user_role?.role_name) && !sourceIds.has(user.user_id))
      .sort((a, b) => collator.compare(sortKeyOf(a), sortKeyOf(b)))
      .map((user) => this.usersService.createUserDisplayModel(user));
  }
}
