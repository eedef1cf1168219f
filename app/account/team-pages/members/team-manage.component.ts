/*
 * Runs the members page: clicks become role changes, removals, content transfers, repeated
 * invitations and join request decisions, and the outcomes are shown as messages. The selection
 * lives in the list component and is read when a command starts, while the data comes from
 * TeamRoster. The roster is provided here next to JoinRequestDecisions, so both work on the same
 * instance, which lives as long as the page. Role changes and removals share report(), which also
 * decides whether the lists are fetched again.
 */
import { Component, DestroyRef, computed, inject, viewChild } from "@angular/core";
import { MatDivider } from "@angular/material/divider";
import { MatMenuModule } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { MessageService } from "@app/core/events/message.service";
import { GetUserProfile } from "@app/auth/auth.actions";
import { environment } from "@app/core/environment/environment";
import { injectFollow } from "@app/core/events/follow";
import { injectRequest } from "@app/core/events/inject-request";
import { isOutdated } from "@app/core/http/server-errors";
import { getServiceMessage } from "@app/core/http/service-message";
import type { Organization, UserRole } from "@app/core/records/team.records";
import { saveDatedCsv } from "@app/core/util/csv";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import {
  GetOrganizationInvitedUsersFail,
  GetOrganizationJoinRequestsError,
  GetOrganizationUsersFail,
  SendOrganizationInvite,
  SendOrganizationInviteFail,
  SendOrganizationInviteSuccess,
} from "@app/teams/users.actions";
import type { UserDisplayModel } from "@app/teams/users.records";
import { UsersState } from "@app/teams/users.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { LoadFailedComponent } from "@app/ui/feedback/load-failed.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store, select } from "@ngxs/store";
import { firstValueFrom } from "rxjs";
import { AccountPanelComponent } from "../../ui/account-panel.component";
import { ActionableListComponent } from "../../ui/actionable-list.component";
import { injectIsBelow } from "../../ui/inject-breakpoint";
import { injectCopy } from "../../ui/inject-copy";
import { describeInviteError, describeInvites } from "../invite/invite-results";
import { UserNoticeType } from "../notices/user-notice.component";
import { UserNoticesComponent } from "../notices/user-notices.component";
import { describeRemoval, describeTransfer, printCount } from "../actions/describe-changes";
import { type MemberActionResult, OrganizationActionsService } from "../organization-actions.service";
import { OrganizationDialogsService } from "../organization-dialogs.service";
import { TeamManageDialogComponent } from "../settings/team-manage-dialog.component";
import { TeamUserComponent } from "../team-user.component";
import { JoinRequestDecisions } from "./join-request-decisions";
import { createMemberCsv } from "./member-csv";
import { TeamRoster } from "./team-roster";

/** The page of a team's members, invitations and join requests. Every command acts on the list's selection. */
@Component({
  selector: "app-team-manage",
  imports: [
    AccountPanelComponent,
    ActionableListComponent,
    ButtonComponent,
    IconComponent,
    LoadFailedComponent,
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
})
export class TeamManageComponent {
  private readonly store = inject(Store);
  private readonly dialogService = inject(DialogService);
  private readonly organizationDialogsService = inject(OrganizationDialogsService);
  private readonly organizationActionsService = inject(OrganizationActionsService);
  /**
   * Injecting it also starts the lookup of a request named in the URL, so that happens as the page
   * is created and not at the first click.
   */
  private readonly joinRequests = inject(JoinRequestDecisions);
  private readonly messages = inject(MessageService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly follow = injectFollow();
  private readonly request = injectRequest();
  private readonly copy = injectCopy();
  /**
   * Undefined until the view has rendered the list, hence the optional calls and the fallbacks
   * wherever it is read.
   */
  private readonly list = viewChild<ActionableListComponent<UserDisplayModel>>("list");
  private readonly isNarrow = injectIsBelow(HorizontalBreakpoint.Large);

  protected readonly roster = inject(TeamRoster);
  protected readonly usersLoading = select(UsersState.getUsersLoading);
  protected readonly noticeType = UserNoticeType.ContentOwnershipTransfer;
  /**
   * Follows the width of the window through isNarrow, while environment.native is a plain value
   * that triggers no new computation.
   */
  protected readonly showExportUsersToCSV = computed(() => !environment.native && !this.isNarrow());
  protected readonly userLimitMsg = computed(() => {
    const limit = this.roster.organization()?.user_limit;
    // Only a missing organization or limit leaves the text empty; a numeric limit, even 0, is
    // printed.
    if (limit === undefined) return "";
    return limit === "Unlimited"
      ? $localize`This team has unlimited members.`
      : $localize`Your team member limit is ${limit}:limit:.`;
  });

  constructor() {
    // Also for invitations that the invite dialog sends.
    this.follow(SendOrganizationInviteSuccess, () => this.roster.fetchSections());
    // One handler serves the failures of all three lists.
    this.follow(
      [GetOrganizationUsersFail, GetOrganizationInvitedUsersFail, GetOrganizationJoinRequestsError],
      ({ error }) => {
        // Other failures need nothing here: the roster watches the same actions and names the
        // lists that couldn't be loaded.
        if (!isOutdated(error)) return;
        // Whoever was removed from the team, or has another role by now, is shown what they may see.
        this.store.dispatch(new GetUserProfile());
        // The profile is loaded even when the error brings no text; only the message is left out
        // then.
        const reason = getServiceMessage(error);
        if (reason) void this.messages.show(reason);
      },
    );
  }

  /**
   * Evaluated anew at each access, so code that needs the same users before and after an answer
   * has to keep them in a variable.
   */
  private get selectedUsers(): UserDisplayModel[] {
    return this.list()?.selectedItems() ?? [];
  }

  /**
   * A selected or hovered entry gets the dark theme; before the list exists there is no state,
   * which gives light.
   */
  protected getUserTheme(user: UserDisplayModel): "light" | "dark" {
    const state = this.list()?.getItemState(user);
    return state?.selected || state?.hovered ? "dark" : "light";
  }

  /** Shows the settings as they are now: saving older ones would undo changes made elsewhere. */
  protected async handleManageTeamAccountClick(): Promise<void> {
    // Without the default value, firstValueFrom() would reject if the dispatch completed without
    // emitting.
    await firstValueFrom(this.store.dispatch(new GetUserProfile()), { defaultValue: undefined });
    // Read after the wait, so that it is the record that was just loaded.
    const organization = this.roster.organization();
    // During the wait the page may have been left, or the fresh profile may have taken away the
    // team or the permission, so all three are tested now.
    if (!this.destroyRef.destroyed && organization && this.roster.canManageTeam()) this.manageTeam(organization);
  }

  protected handleAddMemberClick(): void {
    this.organizationDialogsService.openAddUserDialog();
  }

  protected setSelectedUsersRole(role: UserRole): void {
    const { others, excluded } = this.splitSelection();
    // Printed before the call, since the selection may be different by the time the result
    // arrives. It leaves out the current user: four selected users including oneself are reported
    // as three.
    const users = printCount(this.getModifiedUserCount(), "user");
    this.organizationActionsService
      .setUserRole(this.roster.organization()!, others, excluded, role)
      .subscribe((result) => {
        // Looked up by the role id in the result and not taken from the role that was clicked, so
        // the message names what the result reports.
        const roleName = this.getRole(result.targetRoleId)?.role_display_name;
        this.report(
          result,
          result.success
            ? $localize`The role of ${users}:users: has been updated to ${roleName}:role:.`
            : $localize`The role of ${users}:users: was not updated.`,
        );
      });
  }

  /**
   * Hands over the current user's email separately, and the count in the message covers only the
   * others.
   */
  protected removeSelectedUsers(): void {
    const { others, excluded } = this.splitSelection();
    this.organizationActionsService
      .removeUser(this.roster.organization()!, others, excluded)
      .subscribe((result) =>
        this.report(result, describeRemoval(others.length, result.success, this.getOwnerName(result.targetUserId))),
      );
  }

  protected transferSelectedUsersContent(): void {
    // Kept in a variable so that the message counts the users selected at the click. Unlike role
    // changes and removals, this passes on the whole selection, the current user included.
    const users = this.selectedUsers;
    this.organizationActionsService.transferUserContent(this.roster.organization()!, users).subscribe((transfers) => {
      void this.messages.show(describeTransfer(users.length, this.getOwnerName(transfers?.[0].targetUserId)));
      // Without transfers the selection stays, so the same users can be tried again.
      if (transfers) this.list()?.deselectAllItems();
    });
  }

  protected async resendSelectedUsersInvites(): Promise<void> {
    // Needs an email and a role with an id on each selected entry, as the assertions check nothing
    // at run time.
    const invites = this.selectedUsers.map(({ email, role }) => ({ user_email: email, role_id: role!.role_id! }));
    const { success, failure } = await this.request(
      new SendOrganizationInvite(this.roster.organization()!.eid, invites),
      SendOrganizationInviteSuccess,
      SendOrganizationInviteFail,
    );
    // No fetch is needed here, because the constructor follows the success action and reloads the
    // lists.
    if (success) void this.messages.show(describeInvites(success.responses));
    else if (failure) void this.messages.show(describeInviteError(failure.error));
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
    // Covers the selected entries only. The text and the file name come from one call, so both
    // agree on whether invitations are included.
    const { text, name } = await createMemberCsv(this.selectedUsers);
    saveDatedCsv(text, name);
  }

  private manageTeam(organization: Organization): void {
    // The id allows one such dialog at a time. Two quick clicks can both be waiting for the
    // profile, and the second then finds the dialog already open.
    if (this.dialogService.getDialogById(DialogId.AddTeamModelDialog)) return;
    this.dialogService.openCustom(TeamManageDialogComponent, {
      id: DialogId.AddTeamModelDialog,
      disableClose: false,
      width: "640px",
      data: { organization },
    });
  }

  /** Users can't change their own role or remove themselves here. */
  private splitSelection(): { others: UserDisplayModel[]; excluded: string } {
    // When three users are selected and one is the current user, others has two entries and
    // excluded has that user's email. It is an empty string when the current user isn't selected.
    return {
      others: this.selectedUsers.filter((user) => !this.isCurrentUser(user)),
      excluded: this.selectedUsers.find((user) => this.isCurrentUser(user))?.email ?? "",
    };
  }

  /** Content that was handed over before a failed change belongs to its new owner all the same. */
  private report({ success, requested, reason, transfers }: MemberActionResult, text: string): void {
    // Added only after a failure: if two users' content was moved before the change failed, the
    // message tells of both the failure and the transfer.
    const transfer =
      !success && transfers?.length
        ? ` ${describeTransfer(transfers.length, this.getOwnerName(transfers[0].targetUserId))}`
        : "";
    // The result's own reason replaces the prepared text, but the transfer is mentioned in either
    // case.
    void this.messages.show((reason || text) + transfer);
    // Depends on requested and not on success, so a failed change can refresh the lists too.
    if (requested) this.roster.fetchSections();
  }

  private getModifiedUserCount(): number {
    return this.splitSelection().others.length;
  }

  private isCurrentUser({ id }: UserDisplayModel): boolean {
    return id === this.roster.currentUser()?.id;
  }

  private getRole(id: number | undefined): UserRole | undefined {
    return this.roster.roles.list().find(({ role_id }) => role_id === id);
  }

  /**
   * Has three outcomes: undefined without an id, an empty string for an id that isn't among the
   * loaded members, and otherwise the name or, if that is empty, the email. The texts for removals
   * and transfers receive this difference.
   */
  private getOwnerName(id: number | undefined): string | undefined {
    if (id === undefined) return undefined;
    const owner = this.roster.getDisplayUser(id);
    return owner?.name || (owner?.email ?? "");
  }
}
