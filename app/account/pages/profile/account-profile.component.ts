/*
 * Shows the stored profile as a summary and edits it in a form whose questionnaire part changes
 * with the answers. Profile and settings come from the store; an effect copies them into the form
 * as long as the user hasn't changed it. Each change in the questionnaire group runs one handler,
 * which mirrors the answers into signals, and computed questions and blocks follow from those.
 * Saving sends the form values, asks for the profile again on success and leaves edit mode only if
 * nothing was typed in the meantime.
 */
import { Component, computed, effect, inject, signal, untracked } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { type AbstractControl, NonNullableFormBuilder, Validators, ReactiveFormsModule } from "@angular/forms";
import { getServiceMessage } from "@app/core/http/service-message";
import { MessageService } from "@app/core/events/message.service";
import {
  GetUserProfile,
  UpdateUserProfile,
  UpdateUserProfileFailure,
  UpdateUserProfileSuccess,
} from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { injectRequest } from "@app/core/events/inject-request";
import type { UserProfile } from "@app/core/records/auth.records";
import { mergeObjects, splitObject } from "@app/core/util/records";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { Store, select } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import {
  type AccountAnswers,
  type AccountQuestion,
  type AccountSettingName,
  createAccountFieldQuestion,
  createAccountPurposeQuestion,
  createAccountRoleQuestion,
} from "../../onboarding/account-questions";
import { AccountPurpose, OTHER } from "../../onboarding/account-vocabulary";
import { AccountPanelComponent, type AccountPanelMode } from "../../ui/account-panel.component";
import { AccountSummaryCardComponent } from "../../ui/account-summary-card.component";
import { OutsideLinkDirective } from "../../ui/outside-link.directive";
import { countries, states } from "./places";
import { getAnswerLabel } from "../../onboarding/answer-labels";

interface QuestionBlock {
  label: string;
  placeholder: string;
  question: AccountQuestion;
  /** Shows the text box of the "Other" answer. */
  otherEnabled?: boolean;
}

/**
 * Used for resets made inside the questionnaire listener, so that they don't emit a value change
 * and start the same listener again halfway through.
 */
const silently = { emitEvent: false };
/**
 * Empty and missing parts are dropped before joining, so no stray separator appears: "Oslo", ""
 * and "Norway" with ", " give "Oslo, Norway".
 */
const formatValues = (parts: (string | undefined)[], separator: string) => parts.filter(Boolean).join(separator);

const formatProfile = (profile: UserProfile | null | undefined) => ({
  name: formatValues([profile?.first_name, profile?.last_name], " "),
  address: formatValues([profile?.city, profile?.state, profile?.country], ", "),
});

/**
 * The "Other" answer is shown as the user's own words. If that description is empty, the part
 * disappears from the text altogether.
 */
function formatDemographic(answers: { value: string; description: string }[]): string {
  return formatValues(
    answers.map(({ value, description }) => (value === OTHER ? description : getAnswerLabel(value))),
    ", ",
  );
}

/** The user's name, location and questionnaire answers, as a summary and as a form. */
@Component({
  selector: "app-account-profile",
  imports: [
    AccountPanelComponent,
    AccountSummaryCardComponent,
    AlertComponent,
    ButtonComponent,
    FormFieldComponent,
    InputDirective,
    OutsideLinkDirective,
    ReactiveFormsModule,
  ],
  templateUrl: "./account-profile.component.html",
})
export class AccountProfileComponent {
  private readonly store = inject(Store);
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly builder = inject(NonNullableFormBuilder);
  private readonly hasOrganization = select(OrganizationsState.hasOrganization);
  private readonly userSettings = select(AuthState.getUserAccountSettings);
  private readonly teamSettings = select(OrganizationsState.getOrganizationAccountSettings);

  protected readonly profile = select(AuthState.getUserProfile);
  protected readonly profileUpdating = select(AuthState.getProfileUpdating);
  protected readonly mode = signal<AccountPanelMode>("view");
  protected readonly addresses = outsideAddresses;
  protected readonly countries = countries;
  protected readonly states = states;
  protected readonly other = OTHER;
  protected readonly getAnswerLabel = getAnswerLabel;
  protected readonly form = this.builder.group({
    first_name: ["", Validators.required],
    last_name: ["", Validators.required],
    city: "",
    state: "",
    country: "",
    account_settings: this.builder.group({
      account_purpose: this.builder.group({ value: "", description: "" }),
      account_role: this.builder.group({ value: "", description: "" }),
      account_field: this.builder.group({ value: "", description: "" }),
    }),
  });
  /**
   * Shortcut to the three answer groups; these are the same control objects as in the form, not
   * copies.
   */
  protected readonly answers = this.form.controls.account_settings.controls;

  private readonly selectedPurpose = signal("");
  private readonly selectedField = signal("");
  private readonly selectedRole = signal("");
  private readonly otherFieldEnabled = computed(() => this.selectedField() === OTHER);
  private readonly otherRoleEnabled = computed(() => this.selectedRole() === OTHER);
  /** The last chosen field that has a role list of its own. */
  private readonly roleField = signal("");

  /** The team's answers win; the user's own description stays, since the team's entries carry none. */
  private readonly storedAnswers = computed(() => {
    // Each settings list is merged into one object keyed by setting name. If the team has the role
    // "Other" and the user has a different role with the description "Midwife", the result is the
    // value "Other" with "Midwife", which the summary then shows. Answers found in neither list
    // become empty strings, so the form gets a complete value.
    const [own, team] = [this.userSettings(), this.teamSettings()].map((list) => mergeObjects<AccountAnswers>(list));
    const answerTo = (name: AccountSettingName) => ({
      value: (team[name] ?? own[name])?.value ?? "",
      description: own[name]?.description ?? "",
    });
    return {
      account_purpose: answerTo("account_purpose"),
      account_role: answerTo("account_role"),
      account_field: answerTo("account_field"),
    };
  });

  protected readonly name = computed(() => formatProfile(this.profile()).name);
  protected readonly address = computed(() => formatProfile(this.profile()).address);
  protected readonly demographic = computed(() =>
    formatDemographic([this.storedAnswers().account_field, this.storedAnswers().account_role]),
  );

  private readonly accountPurposeQuestion = computed(() => createAccountPurposeQuestion(this.profile(), false));
  private readonly accountFieldQuestion = computed(() => createAccountFieldQuestion(this.selectedPurpose()));
  private readonly accountRoleQuestion = computed(() =>
    createAccountRoleQuestion(this.profile(), this.selectedPurpose(), this.roleField(), false),
  );

  protected readonly questionBlocks = computed((): QuestionBlock[] => {
    if (!this.profile()) return [];
    const role = {
      label: $localize`Role`,
      placeholder: $localize`Select Role`,
      question: this.accountRoleQuestion(),
      otherEnabled: this.otherRoleEnabled(),
    };
    // Members of an organization are asked for their role alone; purpose and field are left out.
    if (this.hasOrganization()) return [role];

    const first = {
      label: $localize`Purpose`,
      placeholder: $localize`Select Purpose`,
      question: this.accountPurposeQuestion(),
    };
    // A purpose without a field question leaves the purpose block alone, except for personal use,
    // which also asks for the role.
    const [purpose, question] = [this.selectedPurpose(), this.accountFieldQuestion()];
    if (!question) return purpose === AccountPurpose.PersonalUse ? [first, role] : [first];
    const field = {
      label: $localize`Field`,
      placeholder: $localize`Select Field`,
      question,
      otherEnabled: this.otherFieldEnabled(),
    };
    // The order matches the one in which handleAnswerChange unlocks the answers: education users
    // see the role before the field, and all others who have a field question see the field before
    // the role.
    return purpose === AccountPurpose.Education
      ? [first, role, { ...field, label: $localize`Education` }]
      : [first, field, role];
  });

  constructor() {
    // Both calls must stay in the constructor, because takeUntilDestroyed without an argument and
    // effect need an injection context. The effect runs only later, so the listener is already
    // subscribed when the form is first filled.
    this.initAccountSettingsListeners();
    this.initProfileListeners();
  }

  protected handleEditClick(): void {
    this.mode.set("edit");
  }

  protected handleCancelClick(): void {
    // Going back to the stored values also makes the form pristine, so that later profile updates
    // can reach it again.
    this.setFormValues();
    this.mode.set("view");
  }

  protected async saveProfile(): Promise<void> {
    if (this.form.invalid || this.profileUpdating()) return;
    this.messages.hide();
    // Kept as a snapshot, because the form stays editable in code while the request runs and is
    // compared with this afterwards.
    const entered = this.getUserProfileFromValues();
    const { succeeded, failure, error } = await this.request(
      new UpdateUserProfile(entered),
      UpdateUserProfileSuccess,
      UpdateUserProfileFailure,
    );
    if (succeeded) {
      this.store.dispatch(new GetUserProfile());
      // What was typed since isn't stored yet.
      if (!deepEqual(entered, this.getUserProfileFromValues())) return;
      // From here on the effect may overwrite the form with the reloaded profile. When the early
      // return above is taken, the form stays dirty and open, which protects the newer input from
      // that reload.
      this.form.markAsPristine();
      this.mode.set("view");
    } else if (failure) {
      void this.messages.show(getServiceMessage(error) || $localize`There was an error updating your user profile.`);
    }
  }

  private getUserProfileFromValues(): Partial<UserProfile> {
    // Unlike the raw value, this leaves out a disabled group.
    const { account_settings: settings = {}, ...fields } = this.form.value;
    return { ...fields, account_settings: splitObject(settings, true) };
  }

  private setFormValues(): void {
    const { first_name = "", last_name = "", city, state, country } = this.profile() ?? {};
    const account_settings = this.storedAnswers();
    // Must come before the reset. The reset makes the questionnaire listener run, and if the
    // purpose differed from this signal there, the listener would take it for a new choice and
    // empty the field and role that were just loaded.
    this.selectedPurpose.set(account_settings.account_purpose.value);
    // Forgets the role list of earlier input; the listener sets it again from the stored field if
    // that field has roles.
    this.roleField.set("");
    this.form.reset({
      first_name,
      last_name,
      city: city ?? "",
      state: state ?? "",
      country: country ?? "",
      account_settings,
    });
  }

  /** A new purpose empties the other answers. Business users answer the field first, education users the role. */
  private handleAnswerChange(): void {
    const { account_purpose, account_field, account_role } = this.answers;
    const purpose = account_purpose.getRawValue().value;
    // The signal still holds the previous purpose, which is how a real change is told from an edit
    // to another answer. The values below are read after the resets, so they are already empty
    // when the purpose is new.
    if (purpose !== this.selectedPurpose()) {
      this.selectedPurpose.set(purpose);
      this.roleField.set("");
      account_field.reset(undefined, silently);
      account_role.reset(undefined, silently);
    }
    const [field, role] = [account_field.getRawValue().value, account_role.getRawValue().value];
    this.selectedField.set(field);
    this.selectedRole.set(role);
    // Remembers the field only if it yields roles. After a change from a field with its own roles
    // to one without, the signal keeps the earlier field, and the role question is still built
    // from that one.
    if (createAccountRoleQuestion(null, purpose, field, false).responses.length) this.roleField.set(field);
    // Locks the second answer until the first is given. For a business user with no field, the
    // role is disabled and the field stays open; choosing a field enables the role. For education
    // users the next line does the reverse. A disabled group is also left out of what is saved.
    setEnabled(account_role, purpose !== AccountPurpose.Business || !!field);
    setEnabled(account_field, purpose !== AccountPurpose.Education || !!role);
  }

  private initAccountSettingsListeners(): void {
    this.form.controls.account_settings.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.handleAnswerChange());
  }

  private initProfileListeners(): void {
    // The two bare reads register the dependencies. The rest is untracked because filling the form
    // runs the questionnaire listener, which reads selectedPurpose; if that were tracked, the
    // user's own choice of a purpose would start this effect again.
    effect(() => {
      this.profile();
      this.storedAnswers();
      // A profile that arrives late must not replace what is being typed.
      untracked(() => this.form.dirty || this.setFormValues());
    });
  }
}

function setEnabled(control: AbstractControl, enabled: boolean): void {
  // Enabling or disabling a group emits a value change on its parent, which runs
  // handleAnswerChange again. This check ends that loop: once the role is disabled, the nested run
  // finds it in the wanted state and does nothing more to it.
  if (enabled === control.enabled) return;
  if (enabled) control.enable();
  else control.disable();
}
