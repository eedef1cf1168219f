import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  inject,
  input,
  output,
  signal,
} from "@angular/core";
import { NonNullableFormBuilder, Validators, ReactiveFormsModule } from "@angular/forms";
import { GetUserRoles, VerifyFail } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { injectFollow } from "@app/core/events/follow";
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
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { Store, select } from "@ngxs/store";
import { getServiceMessage } from "@app/core/http/service-message";

/** Invites people by e-mail address, all with one role, and shows the result for each address. */
@Component({
  selector: "app-team-invite",
  imports: [
    ButtonComponent,
    FormFieldComponent,
    InputDirective,
    MessageToggleComponent,
    ReactiveFormsModule,
    SpinnerComponent,
  ],
  templateUrl: "./team-invite.component.html",
  host: { class: "block" },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TeamInviteComponent {
  readonly organization = input.required<Organization>();
  readonly layout = input<"inline" | "block">("inline");
  readonly enableActions = input(true, { transform: booleanAttribute });
  readonly sendText = input($localize`Send Invites`);
  readonly cancelText = input($localize`Cancel`);
  /** Emits only when no address failed. */
  readonly inviteSent = output<InviteResult[]>();
  readonly inviteCancelled = output();

  private readonly store = inject(Store);
  private readonly roles = select(AuthState.getUserRoles);
  private readonly currentUserRole = this.store.selectSnapshot(AuthState.getUserRole);
  private readonly responses = signal<InviteResult[] | undefined>(undefined);

  protected readonly maxEmailCount = 50;
  protected readonly form = inject(NonNullableFormBuilder).group({
    emails: ["", Validators.required, emailListValidator(this.maxEmailCount)],
    roleId: ["", Validators.required],
  });
  protected readonly inviting = select(UsersState.getInviting);
  protected readonly errorMessage = signal("");
  protected readonly availableRoles = computed(() =>
    this.roles().filter((role) => getRoleRank(role) <= getRoleRank(this.currentUserRole)),
  );
  protected readonly sentResponses = computed(
    () => this.responses()?.filter(({ status }) => status === "success") ?? [],
  );
  protected readonly errorResponses = computed(
    () => this.responses()?.filter(({ status }) => status === "error") ?? [],
  );
  protected readonly sent = computed(() => !!this.responses() && !this.errorResponses().length);

  constructor() {
    this.store.dispatch(new GetUserRoles());
    const follow = injectFollow();
    follow(SendOrganizationInvite, () => this.reset());
    follow(SendOrganizationInviteSuccess, ({ responses }) => {
      this.reset();
      this.responses.set(responses);
      if (this.sent()) this.inviteSent.emit(responses);
    });
    follow([SendOrganizationInviteFail, VerifyFail], ({ error }) => {
      this.reset();
      this.errorMessage.set(
        getServiceMessage(error) || $localize`There was an error sending the invites, please try again.`,
      );
    });
  }

  get valid(): boolean {
    return this.form.valid;
  }

  handleInviteClick(): void {
    if (!this.valid || this.inviting()) return;
    const { emails, roleId } = this.form.getRawValue();
    const invites = TextUtils.parseEmails(emails).map((user_email) => ({
      user_email,
      role_id: Number.parseInt(roleId, 10),
    }));
    if (invites.length) this.store.dispatch(new SendOrganizationInvite(this.organization().eid, invites));
  }

  handleCancelClick(): void {
    this.inviteCancelled.emit();
  }

  backToFormClick(): void {
    this.reset();
  }

  formatEmails(emails: readonly string[]): string {
    return emails.join(", ");
  }

  /** One line for each reason, with the addresses that were refused for it. */
  formatResponses(failures: readonly InviteResult[]): string[] {
    return [...new Set(failures.map(({ reason }) => reason))].map((reason) => {
      const emails = failures.filter((failure) => failure.reason === reason).map(({ email }) => email);
      return `"${reason}": ${this.formatEmails(emails)}`;
    });
  }

  private reset(): void {
    this.responses.set(undefined);
    this.errorMessage.set("");
  }
}
