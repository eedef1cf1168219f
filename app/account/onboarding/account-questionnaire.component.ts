/*
 * Runs the questionnaire: it works out the list of questions, collects the responses in `answers`,
 * and after the last one stores them and leaves the page. `questions` is computed from the
 * answers, so the reply to the purpose question can replace everything after it while the wizard
 * keeps its position. Until the first reply, the merged settings of user and team stand in for the
 * answers. Storing and navigating start together, so the next page does not wait for the request.
 */
import { Component, computed, inject, signal } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { ActivatedRoute, Router } from "@angular/router";
import { MessageService } from "@app/core/events/message.service";
import { AuthRoutingService, QuestionnaireField } from "@app/auth/auth-routing.service";
import {
  SetMessageViewed,
  UpdateUserProfile,
  UpdateUserProfileFailure,
  UpdateUserProfileSuccess,
} from "@app/auth/auth.actions";
import { AuthService } from "@app/auth/auth.service";
import { AuthState } from "@app/auth/auth.state";
import { injectRequest } from "@app/core/events/inject-request";
import type { UserMessage } from "@app/core/records/auth.records";
import { splitObject } from "@app/core/util/records";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { OrganizationsState } from "@app/teams/organizations.state";
import { Store, select } from "@ngxs/store";
import { filter, firstValueFrom } from "rxjs";
import { injectIsBelow } from "../ui/inject-breakpoint";
import { AccountQuestionWizardComponent, type AnsweredQuestion } from "./account-question-wizard.component";
import {
  type AccountAnswers,
  type AccountQuestion,
  createAccountFieldQuestion,
  createAccountPurposeQuestion,
  createAccountRoleQuestion,
  mergeAccountSettings,
} from "./account-questions";
import { AccountPurpose } from "./account-vocabulary";

/** Asks for purpose, field and role, or for the part of them that the `question` parameter names, and stores the answers. */
@Component({
  selector: "app-account-questionnaire",
  imports: [AccountQuestionWizardComponent],
  template: `
    <app-account-question-wizard
      #wizard
      [questions]="questions()"
      [responsive]="responsive()"
      (handleQuestionResponse)="handleQuestionResponse($event, wizard)"
    />
  `,
})
export class AccountQuestionnaireComponent {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly authRouting = inject(AuthRoutingService);
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly params = toSignal(inject(ActivatedRoute).queryParamMap, { requireSync: true });
  private readonly message = toSignal(inject(AuthService).checkProfileIncomplete());
  private readonly profile = select(AuthState.getUserProfile);
  private readonly userSettings = select(AuthState.getUserAccountSettings);
  private readonly teamSettings = select(OrganizationsState.getOrganizationAccountSettings);
  /** Set by the first answer; from then on a reloaded profile no longer changes the answers. */
  private readonly answers = signal<AccountAnswers | undefined>(undefined);
  /**
   * Set once and never cleared, so answering the last question twice neither stores nor navigates
   * a second time.
   */
  private isCompleted = false;

  /**
   * An empty object stands in for a missing message or missing data, so its flags read as
   * undefined, which none of the checks takes for `true`.
   */
  private readonly messageData = computed(() => (this.message()?.messageData ?? {}) as UserMessage);
  private readonly isReturningUser = computed(() => this.messageData().is_new_user !== true);
  /**
   * Stored settings matter before the first reply as well: a user with a stored purpose and field
   * who is asked only for the role gets the roles that belong to them.
   */
  private readonly selectedAccountSetting = computed(
    () => this.answers() ?? mergeAccountSettings(this.userSettings(), this.teamSettings()),
  );

  protected readonly responsive = injectIsBelow(HorizontalBreakpoint.Medium);
  /**
   * The list is empty until both the profile and the message have arrived, and the wizard then
   * draws nothing.
   */
  protected readonly questions = computed(() =>
    this.profile() && this.message() ? this.getCustomQueryQuestions() : [],
  );

  protected handleQuestionResponse(
    { question, response }: AnsweredQuestion,
    wizard: AccountQuestionWizardComponent,
  ): void {
    // Field and role depend on the purpose, so a new purpose drops them. Choosing Education after
    // Business with Pharma leaves the purpose alone, and no business field is stored with it.
    const kept = question.account_setting === "account_purpose" ? {} : this.selectedAccountSetting();
    // This has to come before the comparison below, which reads the list as recomputed from the
    // new answer. After Education, for example, there are three questions instead of two, so the
    // role question at index 1 is no longer the last. The wizard's own input is renewed only with
    // the next render, but every list that starts with the purpose has at least two entries, so
    // the step from 0 to 1 fits the old list too.
    this.answers.set({ ...kept, [question.account_setting]: response });
    if (wizard.selectedIndex() === this.questions().length - 1) this.completeQuestionnaire();
    else wizard.nextQuestion();
  }

  /**
   * The `question` parameter takes precedence over the normal course. Asking for the field
   * includes the role, because the roles offered for a business depend on the field. With a
   * purpose that has no field, just the role question is left.
   */
  private getCustomQueryQuestions(): AccountQuestion[] {
    const purpose = this.selectedAccountSetting().account_purpose?.value;
    const wanted = this.params().get("question");
    if (wanted === QuestionnaireField.Role) return [this.askRole(purpose, this.params().get("welcome") === "true")];
    if (wanted === QuestionnaireField.Field) return [...this.askField(purpose), this.askRole(purpose)];

    // A stored purpose alone does not select one of the longer lists. Until something has been
    // answered, the list below is shown, which begins with the purpose question.
    if (this.answers() && purpose === AccountPurpose.Education) return this.getEducationQuestions();
    if (this.answers() && purpose === AccountPurpose.Business) return this.getBusinessQuestions();
    return this.getPersonalUseQuestions();
  }

  /**
   * Doubles as the starting list while the purpose is open. Its role question is replaced as soon
   * as Education or Business is chosen.
   */
  private getPersonalUseQuestions(): AccountQuestion[] {
    return [this.askPurpose(), this.askRole(AccountPurpose.PersonalUse)];
  }

  /**
   * The role may come first here because the roles for Education are the same for every field.
   */
  private getEducationQuestions(): AccountQuestion[] {
    return [this.askPurpose(), this.askRole(AccountPurpose.Education), ...this.askField(AccountPurpose.Education)];
  }

  /**
   * The field must come before the role, since it decides which roles are listed.
   */
  private getBusinessQuestions(): AccountQuestion[] {
    return [this.askPurpose(), ...this.askField(AccountPurpose.Business), this.askRole(AccountPurpose.Business)];
  }

  /**
   * Passes no intent, so all purposes are offered.
   */
  private askPurpose(): AccountQuestion {
    return createAccountPurposeQuestion(this.profile(), this.isReturningUser());
  }

  /** Empty for a purpose that has no field question. */
  private askField(purpose: string | undefined): AccountQuestion[] {
    const question = createAccountFieldQuestion(purpose);
    return question ? [question] : [];
  }

  /**
   * The field is read from the current answers, so a reply to the field question changes the roles
   * that follow. Business with `Pharma` lists the roles of that industry, while `Other` lists none
   * and leaves only the text box.
   */
  private askRole(purpose: string | undefined, welcome = false): AccountQuestion {
    const field = this.selectedAccountSetting().account_field?.value;
    return createAccountRoleQuestion(this.profile(), purpose, field, this.isReturningUser(), welcome);
  }

  private completeQuestionnaire(): void {
    if (this.isCompleted) return;
    this.isCompleted = true;
    // Started before the navigation and not awaited. The settings are copied before the first
    // pause inside, so leaving the page cannot change what is sent.
    void this.updateAccountSettings();
    // Every condition must hold: a new team user whose organization exists, has fewer than two
    // users and no profile yet, and who may invite others. An unknown `users_count` counts as 1,
    // that is, as a user who is still alone.
    const invitesNext =
      this.messageData().is_team_user === true &&
      !this.isReturningUser() &&
      this.store.selectSnapshot(OrganizationsState.hasOrganization) &&
      (this.store.selectSnapshot(OrganizationsState.getOrganization)?.users_count ?? 1) < 2 &&
      this.store.selectSnapshot(AuthState.canInviteUsers) &&
      !this.store.selectSnapshot(OrganizationsState.getOrganizationProfile);
    if (invitesNext) this.authRouting.navigateToTeamInvite(true);
    else void this.router.navigateByUrl("/");
  }

  /** Completes even after the component is destroyed. Questions without a stored answer return at the next sign-in. */
  private async updateAccountSettings(): Promise<void> {
    // A shallow copy, so that replacing the purpose below leaves the object held by the signal
    // unchanged.
    const settings = { ...this.selectedAccountSetting() };
    if (settings.account_purpose && this.store.selectSnapshot(AuthState.isDeveloperReferral)) {
      // Builds a new purpose object for the same reason, and overwrites a description that may
      // already be there.
      settings.account_purpose = { ...settings.account_purpose, description: "developer" };
    }
    // Read before the pause, so a message that arrives in the meantime is not marked as viewed in
    // place of this one.
    const messageSeenId = this.message()?.messageSeenId;
    // What a step before this one stores may still be on its way.
    await firstValueFrom(this.store.select(AuthState.getProfileUpdating).pipe(filter((isUpdating) => !isUpdating)));
    const update = new UpdateUserProfile({ account_settings: splitObject(settings, true) });
    // The message is marked as viewed only after a successful update. The user is usually on the
    // next page by then, so a failure is reported there.
    const { succeeded } = await this.request(update, UpdateUserProfileSuccess, UpdateUserProfileFailure);
    if (!succeeded) void this.messages.show($localize`There was an error updating your profile.`);
    else if (messageSeenId) this.store.dispatch(new SetMessageViewed(messageSeenId));
  }
}
