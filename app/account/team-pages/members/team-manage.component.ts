import { ChangeDetectionStrategy, Component, computed, inject, viewChild } from "@angular/core";
import { MatDivider } from "@angular/material/divider";
import { MatMenuModule } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { MessageService } from "@app/core/events/message.service";
import { GetUserProfile, GetUserRoles } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { environment } from "@app/core/environment/environment";
import { injectFollow } from "@app/core/events/follow";
import { isOutdated } from "@app/core/http/server-errors";
import { getServiceMessage } from "@app/core/http/service-message";
import type { Organization, UserRole } from "@app/core/records/team.records";
import { saveDatedCsv } from "@app/core/util/csv";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import {
  GetOrganizationJoinRequestsError,
  GetOrganizationUsersFail,
  SendOrganizationInvite,
  SendOrganizationInviteFail,
  SendOrganizationInviteSuccess,
} from "@app/teams/users.actions";
import type { InviteResult, UserDisplayModel } from "@app/teams/users.records";
import { UsersState } from "@app/teams/users.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store, select } from "@ngxs/store";
import { AccountPanelComponent } from "../../ui/account-panel.component";
import { ActionableListComponent } from "../../ui/actionable-list.component";
import { injectIsBelow } from "../../ui/inject-breakpoint";
import { injectCopy } from "../../ui/inject-copy";
import { UserNoticeType } from "../notices/user-notice.component";
import { UserNoticesComponent } from "../notices/user-notices.component";
import { OrganizationActionsService } from "../organization-actions.service";
import { OrganizationDialogsService } from "../organization-dialogs.service";
import { TeamManageDialogComponent } from "../settings/team-manage-dialog.component";
import { TeamUserComponent } from "../team-user.component";
import { JoinRequestDecisions } from "./join-request-decisions";
import { createMemberCsv } from "./member-csv";
import { TeamRoster } from "./team-roster";

function printCount(count: number, noun: "user" | "invite"): string {
  if (noun === "user") return count === 1 ? $localize`1 user` : $localize`${count}:count: users`;
  return count === 1 ? $localize`1 invite` : $localize`${count}:count: invites`;
}

function describeRemoval(count: number, success: boolean, target: string | undefined): string {
  if (!success) {
    return count === 1
      ? $localize`1 user has not been removed.`
      : $localize`${count}:count: users have not been removed.`;
  }
  const removed = count === 1 ? $localize`1 user has been removed` : $localize`${count}:count: users have been removed`;
  return target === undefined
    ? $localize`${removed}:removed: from the team.`
    : $localize`${removed}:removed: from the team and their content transferred to ${target}:target:.`;
}

function describeTransfer(count: number, target: string | undefined): string {
  if (target === undefined) return $localize`The content of ${printCount(count, "user")}:users: was not transferred`;
  return count === 1
    ? $localize`The content of 1 user has been transferred to ${target}:target:.`
    : $localize`The content of ${count}:count: users has been transferred to ${target}:target:.`;
}

/** The page of a team's members, invitations and join requests. Every command acts on the list's selection. */
@Component({
  selector: "app-team-manage",
  imports: [
    AccountPanelComponent,
    ActionableListComponent,
    ButtonComponent,
    IconComponent,
    MatDivider,
    MatMenuModule,
    MatTooltip,
    MultipartMenuItemComponent,
    SpinnerComponent,
    TeamUserComponent,
    UserNoticesComponent,
  ],
  templateUrl: "./team-manage.component.html",
  providers: [TeamRoster, JoinRequestDecisions],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TeamManageComponent {
  private readonly store = inject(Store);
  private readonly dialogService = inject(DialogService);
  private readonly organizationDialogsService = inject(OrganizationDialogsService);
  private readonly organizationActionsService = inject(OrganizationActionsService);
  private readonly joinRequests = inject(JoinRequestDecisions);
  private readonly messages = inject(MessageService);
  private readonly follow = injectFollow();
  private readonly copy = injectCopy();
  private readonly list = viewChild<ActionableListComponent<UserDisplayModel>>("list");
  private readonly isNarrow = injectIsBelow(HorizontalBreakpoint.Large);

  protected readonly roster = inject(TeamRoster);
  protected readonly roles = select(AuthState.getUserRoles);
  protected readonly usersLoading = select(UsersState.getUsersLoading);
  protected readonly noticeType = UserNoticeType.ContentOwnershipTransfer;
  protected readonly showExportUsersToCSV = computed(() => !environment.native && !this.isNarrow());
  protected readonly userLimitMsg = computed(() => {
    const limit = this.roster.organization()?.user_limit;
    if (limit === undefined) return "";
    return limit === "Unlimited"
      ? $localize`This team has unlimited members.`
      : $localize`Your team member limit is ${limit}:limit:.`;
  });

  constructor() {
    this.store.dispatch(new GetUserRoles());
    this.initInviteListener();
    this.follow([GetOrganizationUsersFail, GetOrganizationJoinRequestsError], ({ error }) => {
      // Whoever was removed from the team, or has another role by now, is shown what they may see.
      const mayPass = !isOutdated(error);
      if (!mayPass) this.store.dispatch(new GetUserProfile());
      const reason = getServiceMessage(error);
      if (reason || mayPass)
        void this.messages.show(
          reason || $localize`The service gave no usable answer. Check your connection, then try again.`,
        );
    });
  }

  private get selectedUsers(): UserDisplayModel[] {
    return this.list()?.selectedItems() ?? [];
  }

  protected getUserTheme(user: UserDisplayModel): "light" | "dark" {
    const state = this.list()?.getItemState(user);
    return state?.selected || state?.hovered ? "dark" : "light";
  }

  /** Shows the settings as they are now: saving older ones would undo changes made elsewhere. */
  protected handleManageTeamAccountClick(): void {
    this.follow(this.store.dispatch(new GetUserProfile()), () => {
      const organization = this.roster.organization();
      if (organization && this.roster.canManageTeam()) this.manageTeam(organization);
    });
  }

  protected handleAddMemberClick(): void {
    this.organizationDialogsService.openAddUserDialog();
  }

  protected setSelectedUsersRole(role: UserRole): void {
    const { others, excluded } = this.splitSelection();
    const users = printCount(this.getModifiedUserCount(), "user");
    this.organizationActionsService
      .setUserRole(this.roster.organization()!, others, excluded, role)
      .subscribe(({ success, requested, reason, targetRoleId }) => {
        void this.messages.show(
          success
            ? $localize`The role of ${users}:users: has been updated to ${this.getRole(targetRoleId)?.role_display_name}:role:.`
            : reason || $localize`The role of ${users}:users: was not updated.`,
        );
        if (requested) this.roster.fetchSections();
      });
  }

  protected removeSelectedUsers(): void {
    const { others, excluded } = this.splitSelection();
    this.organizationActionsService
      .removeUser(this.roster.organization()!, others, excluded)
      .subscribe(({ success, requested, reason, targetUserId }) => {
        void this.messages.show(reason || describeRemoval(others.length, success, this.getOwnerName(targetUserId)));
        if (requested) this.roster.fetchSections();
      });
  }

  protected transferSelectedUsersContent(): void {
    const users = this.selectedUsers;
    this.organizationActionsService.transferUserContent(this.roster.organization()!, users).subscribe((transfers) => {
      void this.messages.show(describeTransfer(users.length, this.getOwnerName(transfers?.[0].targetUserId)));
      if (transfers) this.list()?.deselectAllItems();
    });
  }

  protected resendSelectedUsersInvites(): void {
    const invites = this.selectedUsers.map(({ email, role }) => ({ user_email: email, role_id: role!.role_id! }));
    this.store.dispatch(new SendOrganizationInvite(this.roster.organization()!.eid, invites));
  }

  protected acceptSelectedUsersJoinRequest(): void {
    this.joinRequests.manageJoinRequests(this.selectedUsers, true);
  }

  protected denySelectedUsersJoinRequest(): void {
    this.joinRequests.manageJoinRequests(this.selectedUsers, false);
  }

  protected copyEmailClick(email: string): void {
    this.copy(email, "text", $localize`Email copied successfully.`, $localize`Email not copied.`);
  }

  protected async exportUsersToCSV(): Promise<void> {
    const { text, name } = await createMemberCsv(this.selectedUsers);
    saveDatedCsv(text, name);
  }

  /** Also reacts to invitations that the invite dialog sends. */
  private initInviteListener(): void {
    this.follow(SendOrganizationInviteSuccess, ({ responses }) => this.handleInvitesSent(responses));
    this.follow(
      SendOrganizationInviteFail,
      ({ error }) =>
        void this.messages.show(
          getServiceMessage(error) || $localize`There was an error sending the invites, please try again.`,
        ),
    );
  }

  private manageTeam(organization: Organization): void {
    if (this.dialogService.getDialogById(DialogId.AddTeamModelDialog)) return;
    this.dialogService.openCustom(TeamManageDialogComponent, {
      id: DialogId.AddTeamModelDialog,
      disableClose: false,
      width: "640px",
      data: { organization },
    });
  }

  private handleInvitesSent(results: InviteResult[]): void {
    const sent = results.filter(({ status }) => status === "success").length;
    const hasErrors = results.some(({ status }) => status === "error");
    if (!hasErrors) void this.messages.show($localize`${printCount(sent, "invite")}:invites: have been sent`);
    if (!hasErrors || sent) this.roster.fetchSections();
  }

  /** Users can't change their own role or remove themselves here. */
  private splitSelection(): { others: UserDisplayModel[]; excluded: string } {
    return {
      others: this.selectedUsers.filter((user) => !this.isCurrentUser(user)),
      excluded: this.selectedUsers.find((user) => this.isCurrentUser(user))?.email ?? "",
    };
  }

  private getModifiedUserCount(): number {
    return this.splitSelection().others.length;
  }

  private isCurrentUser({ id }: UserDisplayModel): boolean {
    return id === this.roster.currentUser()?.id;
  }

  private getRole(id: number | undefined): UserRole | undefined {
    return this.roles().find(({ role_id }) => role_id === id);
  }

  private getOwnerName(id: number | undefined): string | undefined {
    if (id === undefined) return undefined;
    const owner = this.roster.getDisplayUser(id);
    return owner?.name || (owner?.email ?? "");
  }
}
