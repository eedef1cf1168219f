/*
 * Shows the team form for a new or an existing team and turns a submit into store actions. On
 * start it picks school or company labels, fills in an existing team and keeps that state in
 * `opened`, against which a later submit is compared. A new team goes through `createTeam`, which
 * refreshes the profile before it tells the parent. Edits go through `sendUpdate`, which also
 * serves the default role, sent on its own whenever that control changes. The submitting, loading,
 * creating and updating flags meet in `busy`, which blocks another submit.
 */
import { NgTemplateOutlet } from "@angular/common";
import { Component, DestroyRef, type OnInit, computed, inject, input, output, signal, viewChild } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ReactiveFormsModule } from "@angular/forms";
import { MessageService } from "@app/core/events/message.service";
import { GetUserProfile, UpdateUserProfile } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { injectRequest } from "@app/core/events/inject-request";
import { type Organization, RoleName } from "@app/core/records/team.records";
import type { OrganizationRequest } from "@app/teams/organization-request";
import * as Teams from "@app/teams/organizations.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ClearEligibleJoinOrganizations } from "@app/teams/users.actions";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { DialogTitleDirective } from "@app/ui/dialog/dialog-parts.directive";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { ImageUtils } from "@app/ui/images/image-utils";
import { Store, select } from "@ngxs/store";
import { concatMap, firstValueFrom } from "rxjs";
import { getServiceMessage } from "@app/core/http/service-message";
import { TeamGroupCodeComponent } from "../invite/team-group-code.component";
import {
  TeamFormSection,
  type TeamFormValue,
  createAccountLogo,
  createTeamAccountSettings,
  createTeamChanges,
  createTeamForm,
  getTeamFields,
  getTeamSetting,
  readTeam,
} from "./team-form";
import { TeamJoinDomainsComponent } from "./team-join-domains.component";
import { TeamNewCodeComponent } from "./team-new-code.component";
import { TeamProfileFieldsComponent } from "./team-profile-fields.component";

/**
 * The service's own words come first, then the text for an oversized upload, then the fallback.
 * Without a message, status 500 gives the fallback and status 413 the logo text; a 413 that has a
 * message shows that message.
 */
function describeError(error: unknown, fallback: string): string {
  const message = getServiceMessage(error);
  if (message || (error as { status?: number } | undefined)?.status !== 413) return message || fallback;
  return $localize`The file size of your logo is too large. Please upload a new logo and try again.`;
}

/** Creates a team or, when given one, edits its profile, access and app settings. */
@Component({
  selector: "app-team-create",
  imports: [
    AlertComponent,
    ButtonComponent,
    DialogTitleDirective,
    InputDirective,
    NgTemplateOutlet,
    ReactiveFormsModule,
    SpinnerComponent,
    TabComponent,
    TabsComponent,
    TeamGroupCodeComponent,
    TeamJoinDomainsComponent,
    TeamNewCodeComponent,
    TeamProfileFieldsComponent,
  ],
  templateUrl: "./team-create.component.html",
  host: { class: "block" },
})
export class TeamCreateComponent implements OnInit {
  readonly organization = input<Organization>();
  /** An `AccountPurpose`; anything but education makes a company's team. */
  readonly purpose = input<string>();
  readonly organizationCreated = output();
  readonly organizationUpdated = output();

  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly profileFields = viewChild.required(TeamProfileFieldsComponent);
  private readonly userRoles = select(AuthState.getUserRoles);
  private readonly profileLoading = select(AuthState.getLoading);
  protected readonly creating = select(OrganizationsState.getCreating);
  protected readonly updating = select(OrganizationsState.getUpdating);
  /** Also covers reading the logo file, before the request starts. */
  private readonly submitting = signal(false);

  protected readonly form = createTeamForm();
  /** What the form showed of an existing team. */
  private opened?: TeamFormValue;
  /** The default role that the service has accepted. */
  private storedRoleId: number | null = null;
  protected readonly showSubmitButton = signal(true);
  protected readonly busy = computed(
    () => this.submitting() || this.profileLoading() || this.creating() || this.updating(),
  );
  /**
   * Administrator is not offered as the role that new members get by default.
   */
  protected readonly defaultRoles = computed(() =>
    this.userRoles().filter(({ role_name }) => role_name !== RoleName.Admin),
  );
  protected readonly fields = signal(getTeamFields(undefined));

  ngOnInit(): void {
    const team = this.organization();
    // The purpose stored with an existing team wins over the `purpose` input, which counts only
    // while creating.
    this.setTeamFields(team ? getTeamSetting(team, "account_purpose")?.value : this.purpose());
    // Values go in before the subscription below starts. Patched afterwards, the default role
    // would look like a choice by the user and be sent back to the service.
    if (team) this.setExistingOrganizationFormValues(team);
    else if (this.store.selectSnapshot(AuthState.isDeveloperReferral))
      this.form.patchValue({ purposeDescription: "developer" });
    // One after the other, so that each outcome belongs to its own request.
    this.form.controls.defaultRoleId.valueChanges
      .pipe(
        concatMap((id) => this.updateDefaultRoleId(id)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe();
    this.store.dispatch(new GetUserProfile());
  }

  /**
   * Looks at four controls. A missing industry description is an error of the whole group, so it
   * isn't counted here but still stops `onSubmit`.
   */
  protected isProfileInvalid(): boolean {
    const { account_name, size, website, industry } = this.form.controls;
    return [account_name, size, website, industry].some(({ invalid }) => invalid);
  }

  protected handleActiveTabChange(index: TeamFormSection): void {
    this.showSubmitButton.set(index !== TeamFormSection.TeamAccess);
  }

  protected async onSubmit(): Promise<void> {
    // `submitting` is set before the first `await`, so a second click finds `busy` true and
    // returns here.
    if (!this.form.valid || this.busy()) return;
    this.submitting.set(true);
    try {
      const value = this.form.getRawValue();
      const { purpose } = this.fields();
      const team = this.organization();
      // `opened` exists only after an existing team was loaded into the form; it is the basis for
      // finding the changes.
      if (team && this.opened) {
        const changes = createTeamChanges(value, this.opened, purpose);
        // While the form holds a logo, a newly chosen file is read; without one the result is
        // `undefined` and the stored logo is left alone. Once the logo is cleared, the removal
        // record from `changes` is used, if there is one.
        const account_logo = value.account_logo_url ? await this.readNewLogo() : changes.account_logo;
        // `account_logo` comes after the spread so that it replaces the value in `changes`.
        await this.updateTeam({ group_id: team.id, ...changes, account_logo });
      } else {
        const account_settings = createTeamAccountSettings(value, purpose);
        const account_logo = await this.readNewLogo();
        await this.createTeam({ account_name: value.account_name, account_settings, account_logo });
      }
    } finally {
      // Runs after a failed file read too, which would otherwise leave the form busy for good.
      this.submitting.set(false);
    }
  }

  private setTeamFields(purpose: unknown): void {
    this.fields.set(getTeamFields(purpose));
  }

  private setExistingOrganizationFormValues(team: Organization): void {
    const defaultRoleId = this.store.selectSnapshot(OrganizationsState.getDefaultUserRole).role_id ?? null;
    // The role is not part of `readTeam`; it comes from the store and is added here.
    this.form.patchValue({ ...readTeam(team), defaultRoleId });
    // Taken after patching, so that defaults filled in by `readTeam` belong to the opened state
    // and don't count as edits.
    this.opened = this.form.getRawValue();
    this.storedRoleId = defaultRoleId;
  }

  /**
   * Gives `undefined` when no file was chosen, which means no change to the logo.
   */
  private async readNewLogo(): Promise<OrganizationRequest["account_logo"]> {
    const file = this.profileFields().getLogoFile();
    return file && createAccountLogo(file.type, await firstValueFrom(ImageUtils.blobToBase64(file)));
  }

  private async createTeam(request: OrganizationRequest): Promise<void> {
    // Sent without waiting, so the user's profile update goes out whether or not the team is
    // created.
    this.store.dispatch(new UpdateUserProfile({ account_settings: request.account_settings }));
    const { succeeded, error } = await this.request(
      new Teams.CreateOrganization(request),
      Teams.CreateOrganizationSuccess,
      Teams.CreateOrganizationFail,
    );
    if (!succeeded)
      return void this.messages.show(describeError(error, $localize`There was an error creating your team.`));
    // What comes next depends on the team, which the profile brings.
    const refresh = this.store.dispatch([new GetUserProfile(), new ClearEligibleJoinOrganizations()]);
    // `firstValueFrom` rejects when a stream completes without a value; the default turns that
    // case into a normal end.
    await firstValueFrom(refresh, { defaultValue: undefined });
    // The component may be gone after the waits, and emitting from a destroyed component's output
    // throws. The message is shown either way.
    if (!this.destroyRef.destroyed) this.organizationCreated.emit();
    void this.messages.show($localize`Your team has been successfully created.`);
  }

  private async updateTeam(request: OrganizationRequest): Promise<void> {
    if ((await this.sendUpdate(request)) && !this.destroyRef.destroyed) this.organizationUpdated.emit();
  }

  /**
   * Saves one choice of default role and undoes it on failure. With 5 stored and 7 refused, the
   * control returns to 5, silently, since an event would send 5 as a new update. If 9 was picked
   * while 7 was under way, the control keeps 9 and the queue sends it next.
   */
  private async updateDefaultRoleId(id: number | null): Promise<void> {
    const account_settings = [{ default_user_role_id: id }];
    const { defaultRoleId } = this.form.controls;
    if (await this.sendUpdate({ group_id: this.organization()!.id, account_settings })) this.storedRoleId = id;
    // Another one that was chosen meanwhile is sent next.
    else if (defaultRoleId.value === id) defaultRoleId.setValue(this.storedRoleId, { emitEvent: false });
  }

  /**
   * Reports the outcome to the user and returns it as a boolean, so callers need no error handling
   * of their own for a refused update.
   */
  private async sendUpdate(request: OrganizationRequest): Promise<boolean> {
    const { succeeded, error } = await this.request(
      new Teams.UpdateOrganization(request),
      Teams.UpdateOrganizationSuccess,
      Teams.UpdateOrganizationFail,
    );
    // Reloads the profile in the background; the message doesn't wait for it.
    if (succeeded) this.store.dispatch(new GetUserProfile());
    void this.messages.show(
      succeeded
        ? $localize`Your team has been successfully updated.`
        : describeError(error, $localize`There was an error updating your team.`),
    );
    return succeeded;
  }
}
