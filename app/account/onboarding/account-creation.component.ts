/*
 * Shows the purpose question and, once it is answered, stores the answer, reloads the profile and
 * navigates on. The question depends on the profile, on a message about the incomplete profile and
 * on the URL's query parameters, and it follows each of them as a signal. `saving` links the two
 * halves: it disables the button from the start of the first request until the end of the second.
 */
import { Component, DestroyRef, computed, inject, signal } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import { MessageService } from "@app/core/events/message.service";
import { AuthRoutingService } from "@app/auth/auth-routing.service";
import * as Auth from "@app/auth/auth.actions";
import { AuthService } from "@app/auth/auth.service";
import { AuthState } from "@app/auth/auth.state";
import { injectRequest } from "@app/core/events/inject-request";
import type { UserMessage } from "@app/core/records/auth.records";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { select } from "@ngxs/store";
import { injectIsBelow } from "../ui/inject-breakpoint";
import { getServiceMessage } from "@app/core/http/service-message";
import { AccountQuestionComponent } from "./account-question.component";
import { type AccountQuestionResponse, createAccountPurposeQuestion } from "./account-questions";
import { AccountIntent, AccountPurpose } from "./account-vocabulary";

/** The first step: stores what the platform is used for, then leads to team creation or to the role question. */
@Component({
  selector: "app-account-creation",
  imports: [AccountQuestionComponent],
  template: `
    <div role="status">
      @if (question(); as question) {
        <app-account-question
          shown
          isLast
          [other]="false"
          [question]="question"
          [selectedResponse]="selectedResponse()"
          [advanceEnabled]="!saving()"
          [responsive]="responsive()"
          (advanceSelected)="savePurpose($event)"
        />
      }
    </div>
  `,
})
export class AccountCreationComponent {
  private readonly authRouting = inject(AuthRoutingService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  /**
   * The router's parameter map emits its current value on subscription, which `requireSync` relies
   * on, so this signal is never undefined.
   */
  private readonly params = toSignal(inject(ActivatedRoute).queryParamMap, { requireSync: true });
  /**
   * Undefined until the service emits. Until then `question` is undefined too and the page stays
   * blank.
   */
  private readonly message = toSignal(inject(AuthService).checkProfileIncomplete());
  private readonly profile = select(AuthState.getUserProfile);
  private readonly isDeveloperReferral = select(AuthState.isDeveloperReferral);

  protected readonly saving = signal(false);
  protected readonly responsive = injectIsBelow(HorizontalBreakpoint.Medium);
  protected readonly question = computed(() => {
    const [profile, message] = [this.profile(), this.message()];
    if (!profile || !message) return undefined;
    // Only an explicit `true` marks a new user. A message without data therefore counts as one for
    // a returning user.
    const isReturning = (message.messageData as UserMessage | undefined)?.is_new_user !== true;
    // An existing organization or a developer referral overrides the `intent` parameter, so
    // personal use is not offered even if the URL asks for it.
    const needsTeam = !!profile.organizations?.length || this.isDeveloperReferral();
    return createAccountPurposeQuestion(
      profile,
      isReturning,
      needsTeam ? AccountIntent.Team : this.params().get("intent"),
    );
  });
  /**
   * A `purpose` parameter that is unknown, or whose answer the intent has filtered out, finds
   * nothing, and the user starts without a selection.
   */
  protected readonly selectedResponse = computed(() =>
    this.question()?.responses.find(({ value }) => value === this.params().get("purpose")),
  );

  /**
   * The two requests run strictly one after the other, since the reload has to bring back what the
   * update stored.
   */
  protected async savePurpose(response: AccountQuestionResponse): Promise<void> {
    this.saving.set(true);
    this.messages.hide();
    const update = new Auth.UpdateUserProfile({ account_settings: [{ account_purpose: response }] });
    const saved = await this.request(update, Auth.UpdateUserProfileSuccess, Auth.UpdateUserProfileFailure);
    // This is `false` if the update did not succeed, and the result of the reload otherwise.
    const loaded =
      saved.succeeded &&
      (await this.request(new Auth.GetUserProfile(), Auth.GetUserProfileSuccess, Auth.GetUserProfileFailure));
    // The user may have left during the requests. Without this check a late answer would show a
    // message on another page or navigate away from it.
    if (this.destroyRef.destroyed) return;
    this.saving.set(false);
    // A failed update is reported as such, and a failed reload only after a successful update. In
    // both cases the user stays here with the button enabled again and can retry.
    const failure = saved.failure ?? (loaded && loaded.failure);
    if (failure)
      void this.messages.show(getServiceMessage(failure.error) || $localize`There was an error updating your profile.`);
    // Also when a newer request for the profile has replaced this one.
    else if (saved.succeeded) this.goToNextStep(response.value);
  }

  /**
   * Any value other than the two team purposes is treated as personal use, which skips team
   * creation.
   */
  private goToNextStep(purpose: string): void {
    if (purpose === AccountPurpose.Education || purpose === AccountPurpose.Business)
      this.authRouting.navigateToTeamCreation(purpose);
    else this.authRouting.navigateToQuestionnaire(true, true, AccountPurpose.PersonalUse);
  }
}
