/*
 * Collects the consent and the choice that are needed before users are removed from a team,
 * without removing anybody itself. The texts and the form's start values are derived once from the
 * users in the dialog data. If at least one of them is an active developer, a warning and a
 * confirmation box appear, and the form stays invalid until the box is ticked. Submitting closes
 * with the chosen content option, while Cancel closes with no value.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { NonNullableFormBuilder, Validators, ReactiveFormsModule } from "@angular/forms";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import type { Organization } from "@app/core/records/team.records";
import type { UserDisplayModel } from "@app/teams/users.records";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { ConfirmBoxComponent } from "../../ui/confirm-box.component";
import { OutsideLinkDirective } from "../../ui/outside-link.directive";
import { AffectedUsersComponent } from "./affected-users.component";

/** What happens to a removed member's team content. */
export enum UserContentOption {
  /**
   * The enum values are also the option values of the select, so the form control holds one of
   * these strings as it is.
   */
  Transfer = "transfer",
  Remove = "remove",
}

/** Asks before members are removed; closes with the choice for their content. */
@Component({
  selector: "app-team-remove-users-dialog",
  imports: [
    AffectedUsersComponent,
    ButtonComponent,
    ConfirmBoxComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    FormFieldComponent,
    InputDirective,
    MessageToggleComponent,
    OutsideLinkDirective,
    ReactiveFormsModule,
  ],
  template: `
    <h1 app-dialog-title>{{ title }}</h1>
    <form [formGroup]="form" (ngSubmit)="handleRemoveClick()">
      <div app-dialog-content>
        <p class="mb-3 break-words">
          {{ question }}
          <ng-container i18n
            >They will no longer have access to
            <strong class="font-semibold">{{ data.organization.name }}</strong></ng-container
          >
        </p>
        <app-affected-users class="mb-4" [users]="data.users" [excluded]="data.excluded" />
        <app-form-field label="What would you like to do with their 3D models?" i18n-label isCompact>
          <select appInput class="truncate" formControlName="contentOptions">
            <option [value]="options.Transfer" i18n>Transfer ownership to a different team member</option>
            <option [value]="options.Remove" i18n>Make private and remove from team</option>
          </select>
          @if (form.controls.contentOptions.value === options.Remove) {
            <span form-field-help i18n>Some services delete the models of removed members.</span>
          }
        </app-form-field>
        @if (hasActiveDevelopers) {
          <app-message-toggle class="mt-4" type="danger" theme="dark" icon="info-circle" i18n>
            You are trying to
            <a class="font-semibold" [appOutsideLink]="helpUrl">remove {{ developerNoun }} with active developer apps</a
            >. If you remove them, the apps will <strong class="font-semibold">stop working.</strong>
          </app-message-toggle>
          <app-confirm-box [control]="form.controls.confirm">{{ confirmation }}</app-confirm-box>
        }
      </div>
      <div app-dialog-actions>
        <button type="button" app-button buttonType="ghost" (click)="dialogRef.close()" i18n>Cancel</button>
        <button type="submit" app-button buttonType="primary" [disabled]="!data.users.length || form.invalid" i18n>
          Remove
        </button>
      </div>
    </form>
  `,
})
export class TeamRemoveUsersDialogComponent {
  protected readonly dialogRef = inject<DialogRef<UserContentOption>>(DialogRef);
  protected readonly data = inject<{ organization: Organization; users: UserDisplayModel[]; excluded: string }>(
    DIALOG_DATA,
  );
  /**
   * A template can reach only members of its class, so the enum is exposed here for the options
   * and the help text.
   */
  protected readonly options = UserContentOption;
  protected readonly helpUrl = outsideAddresses.removeDeveloperHelp;
  /**
   * Has to be set before the form, whose start value for `confirm` depends on it. The check relies
   * on the `activeDeveloper` flag that each user brings along in the dialog data.
   */
  private readonly activeDevelopers = this.data.users.filter(({ activeDeveloper }) => activeDeveloper).length;
  protected readonly hasActiveDevelopers = this.activeDevelopers > 0;
  /**
   * Without active developers the confirmation box is not rendered, so `confirm` starts as true;
   * starting with false would leave the form invalid with no way to change it. With one or more,
   * it starts as false and the user has to tick the box. The content choice starts as a transfer,
   * so it is valid from the beginning.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    contentOptions: [UserContentOption.Transfer, Validators.required],
    confirm: [!this.hasActiveDevelopers, Validators.requiredTrue],
  });

  /**
   * Counts all listed users, whereas `activeDevelopers` counts only some of them. For 3 users with
   * 2 active developers, the title says "Remove 3 Users" and the warning speaks of "users" because
   * of the 2. An empty list takes the plural texts, and the template then disables the button.
   */
  private readonly count = this.data.users.length;
  protected readonly title = this.count === 1 ? $localize`Remove User` : $localize`Remove ${this.count}:count: Users`;
  protected readonly question =
    this.count === 1
      ? $localize`Are you sure you want to remove the following user?`
      : $localize`Are you sure you want to remove the following users?`;
  protected readonly developerNoun = this.activeDevelopers === 1 ? $localize`a user` : $localize`users`;
  protected readonly confirmation =
    this.activeDevelopers === 1
      ? $localize`I confirm that I want to remove the user.`
      : $localize`I confirm that I want to remove the users.`;

  /**
   * Both options are non-empty strings, so a truthy result means that the removal was confirmed,
   * and undefined means that it was not.
   */
  protected handleRemoveClick(): void {
    this.dialogRef.close(this.form.controls.contentOptions.value);
  }
}
