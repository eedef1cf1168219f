/*
 * Picks one of four views from the user's role and two permissions on the stored team. An Admin
 * with closure allowed gets the close button directly. Other members first see a question; after a
 * click on it they get either the leave button or a hint to contact support. Leaving and closing
 * both go through the same confirmation service, and its result folds the section back to the
 * question.
 */
import { Component, computed, inject, signal } from "@angular/core";
import { AuthState } from "@app/auth/auth.state";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { select } from "@ngxs/store";
import { ZendeskService } from "../support/zendesk.service";
import { AccountPanelComponent } from "../ui/account-panel.component";
import { OrganizationActionsService } from "./organization-actions.service";

/** Lets a member leave the team and an Admin close it. Hidden for an Admin whose team can't be closed. */
@Component({
  selector: "app-account-team-membership",
  imports: [AccountPanelComponent, ButtonComponent, MessageToggleComponent],
  template: `
    <app-account-panel label="Team Membership" i18n-label>
      @if (canCloseTeam()) {
        <button type="button" app-button buttonType="secondary" (click)="handleLeaveClick()" i18n>Close Team</button>
      } @else if (!needToLeaveClicked()) {
        <button type="button" class="cursor-pointer rounded-sm underline" (click)="handleNeedToLeaveClick()" i18n>
          Need to leave the team?
        </button>
      } @else if (canLeaveTeam()) {
        <p class="mb-4 break-words" i18n>
          By <strong class="font-semibold">leaving the {{ organization()?.name }} team</strong>, you'll lose access to
          everything in this team, including team collections. The content you have shared with the team will be
          transferred to an administrator.
        </p>
        <button type="button" app-button buttonType="secondary" (click)="handleLeaveClick()" i18n>Leave Team</button>
      } @else {
        <app-message-toggle class="mb-4" type="notification" theme="dark" icon="info-circle" i18n>
          You will need to
          <button type="button" class="cursor-pointer underline" (click)="handleContactClick()">contact us</button> if
          you need to leave the team{{ contactReason() }}.
        </app-message-toggle>
        <button type="button" app-button buttonType="secondary" (click)="handleContactClick()" i18n>Contact Us</button>
      }
    </app-account-panel>
  `,
  host: { "[class]": "showLeaveTeam() || canCloseTeam() ? 'block' : 'hidden'" },
})
export class TeamMembershipSectionComponent {
  private readonly organizationActionsService = inject(OrganizationActionsService);
  private readonly zendeskService = inject(ZendeskService);
  private readonly isAdmin = select(AuthState.isAdmin);
  private readonly hasActiveDeveloperAccount = select(AuthState.hasActiveDeveloperAccount);

  protected readonly organization = select(OrganizationsState.getOrganization);
  /**
   * Holds back the leave button for one extra click. It has no effect on the close button, which
   * the template tests first.
   */
  protected readonly needToLeaveClicked = signal(false);
  /**
   * Used for the host's class alone. An Admin without closure permission makes both host
   * conditions false, so the panel is still rendered but hidden by CSS.
   */
  protected readonly showLeaveTeam = computed(() => !this.isAdmin());
  /**
   * False while no team is loaded, so a member who clicks the question then gets the contact hint
   * instead of a leave button.
   */
  protected readonly canLeaveTeam = computed(() => !!this.organization()?.user_can_leave_group);
  /**
   * Needs both the role and the team's permission. A member who is no Admin gets false even where
   * closure is allowed, and so goes on to the leaving steps.
   */
  protected readonly canCloseTeam = computed(() => this.isAdmin() && !!this.organization()?.account_closure_allowed);
  /**
   * Completes the sentence "if you need to leave the team" in the template. The leading space
   * belongs to the reason, so without a developer account the full stop follows "team" directly.
   */
  protected readonly contactReason = computed(() =>
    this.hasActiveDeveloperAccount()
      ? " " + $localize`because you have an active developer account associated with this team`
      : "",
  );

  protected handleNeedToLeaveClick(): void {
    this.needToLeaveClicked.set(true);
  }

  protected handleLeaveClick(): void {
    // The non-null assertion relies on the template: the buttons that call this need
    // `canCloseTeam` or `canLeaveTeam`, and both are false without a team. The mode is worked out
    // at the click, from the same signal that chose the button.
    this.organizationActionsService
      .confirmLeaveTeam(this.organization()!, this.canCloseTeam() ? "close" : "leave")
      .subscribe(() => this.needToLeaveClicked.set(false));
  }

  protected handleContactClick(): void {
    this.zendeskService.showWidget("contact");
  }
}
