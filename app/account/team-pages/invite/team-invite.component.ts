/*
 * Turns a text of e-mail addresses and one role into a batch of invites, sends it and keeps the
 * result for each address. The responses go into one signal, from which the sent list, the refused
 * list and the overall success are computed. A new send or a return to the form clears the last
 * outcome first, so two outcomes never mix. If the component is destroyed before the answer
 * arrives, the outcome goes to a message and no event is emitted.
 */
import { Component, DestroyRef, booleanAttribute, computed, inject, input, output, signal } from "@angular/core";
import { NonNullableFormBuilder, Validators, ReactiveFormsModule } from "@angular/forms";
import { AuthState } from "@app/auth/auth.state";
import { injectRequest } from "@app/core/events/inject-request";
import { MessageService } from "@app/core/events/message.service";
import type { Organization } from "@app/core/records/team.records";
import { TextUtils } from "@app/core/util/text-utils";
import { emailListValidator } from "@app/publish/share/email-list.validator";
import { getRoleRank } from "@app/teams/roles";
import {
  SendOrganizationInvite,
  SendOrganizationInviteFail,
  SendOrganizationInviteSuccess,
} from "@app/teams/users.actions";
import type { InviteResult } from "@app/teams/users.records";
import { UsersState } from "@app/teams/users.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { LoadFailedComponent } from "@app/ui/feedback/load-failed.component";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { Store, select } from "@ngxs/store";
import { injectUserRoles } from "../user-roles";
import {
  describeInviteError,
  describeInvites,
  formatEmails,
  formatResponses,
  refusedInvites,
  sentInvites,
} from "./invite-results";

/** Invites people by e-mail address, all with one role, and shows the result for each address. */
@Component({
  selector: "app-team-invite",
  imports: [
    ButtonComponent,
    FormFieldComponent,
    InputDirective,
    LoadFailedComponent,
    MessageToggleComponent,
    ReactiveFormsModule,
    SpinnerComponent,
  ],
  templateUrl: "./team-invite.component.html",
  host: { class: "block" },
})
export class TeamInviteComponent {
  readonly organization = input.required<Organization>();
  readonly layout = input<"inline" | "block">("inline");
  /**
   * The transform lets a bare attribute count as true and the string "false" as false.
   */
  readonly enableActions = input(true, { transform: booleanAttribute });
  readonly sendText = input($localize`Send Invites`);
  readonly cancelText = input($localize`Cancel`);
  /** Emits only when no address failed. */
  readonly inviteSent = output<InviteResult[]>();
  readonly inviteCancelled = output();

  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly messages = inject(MessageService);
  private readonly request = injectRequest();
  /**
   * A snapshot, so a change of the user's role while the form is open does not alter the roles on
   * offer.
   */
  private readonly currentUserRole = this.store.selectSnapshot(AuthState.getUserRole);
  /**
   * Undefined means that there is no result to show, which `sent` tells apart from a list without
   * refusals.
   */
  private readonly responses = signal<InviteResult[] | undefined>(undefined);

  protected readonly roles = injectUserRoles();
  protected readonly maxEmailCount = 50;
  protected readonly formatEmails = formatEmails;
  protected readonly formatResponses = formatResponses;
  protected readonly form = inject(NonNullableFormBuilder).group({
    emails: ["", Validators.required, emailListValidator(this.maxEmailCount)],
    roleId: ["", Validators.required],
  });
  protected readonly inviting = select(UsersState.getInviting);
  protected readonly errorMessage = signal("");
  /**
   * Nobody can hand out a role above their own: a user of rank 2 is offered roles of rank 2 and
   * below, but none of rank 3.
   */
  protected readonly availableRoles = computed(() =>
    this.roles.list().filter((role) => getRoleRank(role) <= getRoleRank(this.currentUserRole)),
  );
  protected readonly sentResponses = computed(() => sentInvites(this.responses()));
  protected readonly errorResponses = computed(() => refusedInvites(this.responses()));
  protected readonly sent = computed(() => !!this.responses() && !this.errorResponses().length);

  get valid(): boolean {
    return this.form.valid;
  }

  async handleInviteClick(): Promise<void> {
    // The flag comes from the store rather than from this component, so it also covers an invite
    // request that was started elsewhere.
    if (!this.valid || this.inviting()) return;
    const { emails, roleId } = this.form.getRawValue();
    // Every address gets the same role. Two addresses and the role "3" give two invites, both with
    // the `role_id` 3 as a number.
    const invites = TextUtils.parseEmails(emails).map((user_email) => ({
      user_email,
      role_id: Number.parseInt(roleId, 10),
    }));
    if (!invites.length) return;
    // Comes after the checks, so a click that sends nothing leaves the last results on display.
    this.reset();
    const { success, failure } = await this.request(
      new SendOrganizationInvite(this.organization().eid, invites),
      SendOrganizationInviteSuccess,
      SendOrganizationInviteFail,
    );
    // Success means that the service answered the batch; single addresses may still be refused in
    // its responses. With neither outcome, the form simply stays as it was after the reset.
    if (success) this.showResults(success.responses);
    else if (failure) this.showError(failure.error);
  }

  handleCancelClick(): void {
    this.inviteCancelled.emit();
  }

  /**
   * Only the outcome is cleared; the addresses and the role stay in the form, ready to be
   * corrected.
   */
  backToFormClick(): void {
    this.reset();
  }

  /** Whoever has left the form reads the outcome in a message. */
  private showResults(responses: InviteResult[]): void {
    // Returns before the emit below, since Angular throws when an output of a destroyed component
    // emits.
    if (this.destroyRef.destroyed) return void this.messages.show(describeInvites(responses));
    this.responses.set(responses);
    // `sent` is computed from the responses, so they have to be stored first; read before that, it
    // would still be false after the reset.
    if (this.sent()) this.inviteSent.emit(responses);
  }

  private showError(error: unknown): void {
    const text = describeInviteError(error);
    if (this.destroyRef.destroyed) void this.messages.show(text);
    else this.errorMessage.set(text);
  }

  private reset(): void {
    this.responses.set(undefined);
    this.errorMessage.set("");
  }
}
