/*
 * Offers the teams found for a new user and chooses the next step from what happens to them. The
 * embedded join component loads the teams and sends the requests, and reports back through its
 * events; this page keeps two signals from those events, which set the heading, the button and the
 * destination. An empty list of teams skips the page without a click, while a failed load leaves
 * the user here with a Continue button.
 */
import { Component, inject, signal } from "@angular/core";
import { AuthRoutingService } from "@app/auth/auth-routing.service";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { type DisplayOrganization, TeamJoinComponent } from "@app/teams/join/team-join.component";
import { UsersState } from "@app/teams/users.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { select } from "@ngxs/store";

/** The step that offers a new user the teams of their e-mail domain. */
@Component({
  selector: "app-team-join-page",
  imports: [ButtonComponent, TeamJoinComponent],
  template: `
    @if (!requesting() && (isPending() || hasTeams())) {
      <h1 class="mb-2 text-2xl leading-tight font-semibold">
        @if (isPending()) {
          <ng-container i18n>Request sent</ng-container>
        } @else {
          <ng-container i18n>We found your team</ng-container>
        }
      </h1>
    }
    <app-team-join
      theme="light"
      requestOrganizationsText="It looks like some of your teammates are already using the Kestrovane Xandu. Submit a request to start collaborating."
      i18n-requestOrganizationsText
      joinRequestText="Your request has been sent to the team's administrators. While you wait for approval, continue to the next step to start exploring the Kestrovane Xandu on your own."
      i18n-joinRequestText
      (pendingJoinRequestSuccess)="handlePendingRequest(!!$event)"
      (requestOrganizationsSuccess)="handleTeams($event)"
      (loadFailed)="hasTeams.set(false)"
    />
    @if (!requesting()) {
      <button
        type="button"
        class="mt-6 w-full"
        app-button
        buttonSize="xl"
        [buttonType]="hasTeams() ? 'tertiary' : 'primary'"
        (click)="goToNextStep()"
      >
        @if (hasTeams()) {
          <ng-container i18n>No thanks</ng-container>
        } @else {
          <ng-container i18n>Continue</ng-container>
        }
      </button>
    }
  `,
})
export class TeamJoinPageComponent {
  private readonly authRouting = inject(AuthRoutingService);
  protected readonly requesting = select(UsersState.getRequesting);
  /**
   * Set once a join request is waiting for approval; it changes the heading and where
   * `goToNextStep` leads.
   */
  protected readonly isPending = signal(false);
  /** Whether there are teams to choose from. */
  protected readonly hasTeams = signal(false);

  constructor() {
    // Recorded on opening the page, not on answering it, so leaving without a choice also counts
    // as having seen the prompt.
    inject(StorageService).setLocalItem(LocalStorageKey.UserJoinPromptSeen, true);
  }

  protected handlePendingRequest(isPending: boolean): void {
    this.isPending.set(isPending);
    // With a request sent there is nothing left to decline, so the button turns from "No thanks"
    // into the primary "Continue". A false value leaves `hasTeams` alone, since the teams may
    // still be on offer.
    if (isPending) this.hasTeams.set(false);
  }

  protected handleTeams(teams: DisplayOrganization[]): void {
    this.hasTeams.set(teams.length > 0);
    // An empty list leaves nothing to ask, so the user moves on at once. With two teams,
    // `hasTeams` becomes true and the page waits for a choice.
    if (!teams.length) this.authRouting.navigateToWorkflow();
  }

  protected goToNextStep(): void {
    // A user with a pending request goes to the questionnaire, by the same call that follows the
    // creation of a team; the others go on to the workflow.
    if (this.isPending()) this.authRouting.navigateToQuestionnaire(true, false);
    else this.authRouting.navigateToWorkflow();
  }
}
