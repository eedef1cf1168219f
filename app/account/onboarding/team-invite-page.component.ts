/*
 * Wraps the invitation form for the user's organization and decides where the user goes
 * afterwards. Sending invites, skipping the step and having no organization all end in
 * `handleInviteComplete`. The form appears only once the store has an organization.
 */
import { Component, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Router } from "@angular/router";
import { AuthRoutingService } from "@app/auth/auth-routing.service";
import { AuthState } from "@app/auth/auth.state";
import { OrganizationsState } from "@app/teams/organizations.state";
import { Store, select } from "@ngxs/store";
import { filter, take } from "rxjs";
import { TeamInviteComponent } from "../team-pages/invite/team-invite.component";

/** The step that invites a new team's first members. */
@Component({
  selector: "app-team-invite-page",
  imports: [TeamInviteComponent],
  template: `
    <h1 class="text-2xl leading-tight font-semibold" i18n>Invite members to join your team</h1>
    <p class="mt-2 mb-6 text-ink-muted" i18n>If you'd like, you can always send invites later.</p>
    @if (organization(); as team) {
      <app-team-invite
        layout="block"
        sendText="Send invites"
        i18n-sendText
        cancelText="Skip this step"
        i18n-cancelText
        [organization]="team"
        (inviteSent)="handleInviteComplete()"
        (inviteCancelled)="handleInviteComplete()"
      />
    }
  `,
})
export class TeamInvitePageComponent {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly authRouting = inject(AuthRoutingService);
  protected readonly organization = select(OrganizationsState.getOrganization);

  constructor() {
    // Waits for the first profile in the store and checks it once, so later profile updates can't
    // move the user away while inviting. With one organization the length is 1 and the page stays;
    // with an empty or absent list the right side of `||` runs and the step is skipped.
    this.store
      .select(AuthState.getUserProfile)
      .pipe(filter(Boolean), take(1), takeUntilDestroyed())
      .subscribe(({ organizations }) => organizations?.length || this.handleInviteComplete());
  }

  protected handleInviteComplete(): void {
    // The referral flag is read at the moment of leaving, so it reflects what the store holds by
    // then.
    if (this.store.selectSnapshot(AuthState.isDeveloperReferral)) this.authRouting.navigateToDeveloperWelcome();
    else void this.router.navigateByUrl("/explore");
  }
}
