/*
 * Holds the data behind the members page as signals. fetchSections() dispatches the load actions,
 * the store's selectors change, and the display models and the three sections are computed from
 * them, with the user's role deciding what is shown and selectable. Loading starts by itself on
 * creation and again when the team's id or a permission changes. Callers use fetchSections() after
 * they changed something, and reload() to load the roles as well.
 */
import { Injectable, computed, effect, inject, signal, untracked } from "@angular/core";
import { AuthState } from "@app/auth/auth.state";
import { hasPermission } from "@app/auth/permissions";
import { injectFollow } from "@app/core/events/follow";
import { injectLoadFailed } from "@app/core/events/load-failed";
import { type JoinRequest, TeamPermission } from "@app/core/records/team.records";
import { OrganizationsState } from "@app/teams/organizations.state";
import * as Users from "@app/teams/users.actions";
import type { UserDisplayModel } from "@app/teams/users.records";
import { UsersService } from "@app/teams/users.service";
import { UsersState } from "@app/teams/users.state";
import { Store, select } from "@ngxs/store";
import { injectUserRoles } from "../user-roles";
import type { ActionableListSection } from "../../ui/actionable-list.component";
import {
  inviteSortOptions,
  joinRequestSortOptions,
  memberSortOptions,
  sortByName,
  sortByStatus,
} from "./member-sort-options";

/** The members page's data: loads members, invitations and join requests, and offers what the user's role may see. */
@Injectable()
export class TeamRoster {
  private readonly store = inject(Store);
  private readonly usersService = inject(UsersService);
  private readonly profile = select(AuthState.getUserProfile);
  private readonly userRole = select(AuthState.getUserRole);
  private readonly defaultRole = select(OrganizationsState.getDefaultUserRole);
  private readonly users = select(UsersState.getUsers);
  private readonly invites = select(UsersState.getInvites);
  private readonly joinRequests = select(UsersState.getPendingOrganizationJoinRequests);
  /**
   * The three loaded flags are set by the first success and never cleared, so fetching again
   * doesn't turn a filled list back into an unloaded one.
   */
  private readonly usersLoaded = signal(false);
  private readonly invitesLoaded = signal(false);
  private readonly pendingJoinRequestsLoaded = signal(false);
  private readonly usersFailed = injectLoadFailed(Users.GetOrganizationUsersSuccess, Users.GetOrganizationUsersFail);
  private readonly invitesFailed = injectLoadFailed(
    Users.GetOrganizationInvitedUsersSuccess,
    Users.GetOrganizationInvitedUsersFail,
  );
  private readonly joinRequestsFailed = injectLoadFailed(
    Users.GetOrganizationJoinRequestsSuccess,
    Users.GetOrganizationJoinRequestsError,
  );

  readonly roles = injectUserRoles();
  readonly organization = select(OrganizationsState.getOrganization);
  readonly isAdmin = select(AuthState.isAdmin);
  readonly canViewUsers = this.can(TeamPermission.ViewUsers);
  readonly canManageTeam = this.can(TeamPermission.EditTeamAccount);
  readonly canInviteUsers = this.can(TeamPermission.InviteUsers);
  readonly canManageJoinRequests = this.can(TeamPermission.ManageJoinRequests);

  private readonly userDisplays = computed(() =>
    this.users().map((user) => this.usersService.createUserDisplayModel(user)),
  );
  /**
   * The invitation's id has to be passed on, because the section tracks these entries by inviteId
   * and not by the user's id.
   */
  private readonly inviteDisplays = computed(() =>
    this.invites().map(({ invitee_user, invite_status, invite_id }) =>
      this.usersService.createUserDisplayModel(invitee_user, invite_status, invite_id),
    ),
  );
  private readonly pendingJoinRequestDisplays = computed(() =>
    this.joinRequests().map((request) => this.joinRequestToUserDisplay(request)),
  );

  /**
   * Searched among the loaded members, so it stays undefined until both the profile and the member
   * list have arrived.
   */
  readonly currentUser = computed(() => this.getDisplayUser(this.profile()?.id));
  /**
   * Hidden sections stay in the array with shown set to false. The order of members, invitations
   * and join requests matters, since missing pairs these entries with their failures by index.
   */
  readonly sections = computed((): ActionableListSection<UserDisplayModel>[] => [
    {
      title: $localize`Members`,
      slug: "members",
      items: this.userDisplays(),
      itemsLoaded: this.usersLoaded(),
      trackProperty: "id",
      searchProperties: ["name", "email"],
      sort: { label: $localize`Sort Team Members`, options: memberSortOptions, initial: sortByName },
      selectable: this.isAdmin(),
      shown: true,
    },
    {
      title: $localize`Pending Invites`,
      slug: "pending-invites",
      items: this.inviteDisplays(),
      itemsLoaded: this.invitesLoaded(),
      trackProperty: "inviteId",
      searchProperties: ["name", "email"],
      sort: { label: $localize`Sort Pending Invites`, options: inviteSortOptions, initial: sortByStatus },
      selectable: this.canInviteUsers(),
      shown: this.canInviteUsers(),
    },
    {
      title: $localize`Join Requests`,
      slug: "join-requests",
      items: this.pendingJoinRequestDisplays(),
      itemsLoaded: this.pendingJoinRequestsLoaded(),
      trackProperty: "id",
      searchProperties: ["name", "email"],
      sort: { label: $localize`Sort Join Requests`, options: joinRequestSortOptions, initial: sortByName },
      selectable: this.isAdmin(),
      shown: this.canManageJoinRequests(),
    },
  ]);

  /** Titles of the lists that couldn't be loaded. Without a word they would look empty. */
  readonly missing = computed((): string[] => {
    // Has to keep the order of the sections. The filter passes the index in the full array, so a
    // hidden section shifts nothing: with invitations hidden, join requests are still matched at
    // index 2.
    const hasFailed = [this.usersFailed(), this.invitesFailed(), this.joinRequestsFailed()];
    const sections = this.sections().filter(({ shown }, index) => shown && hasFailed[index]);
    // Roles have no section of their own, so their title is added separately at the end.
    return [...sections.map(({ title }) => title), ...(this.roles.missing() ? [$localize`Roles`] : [])];
  });

  constructor() {
    // Has to run during construction, because injectFollow() and effect() need an injection
    // context.
    this.initSections();
  }

  /** Loads what the user's role may see. */
  fetchSections(): void {
    const organization = this.organization();
    // Before the team is known nothing is dispatched; the effect in initSections() calls again
    // once the id arrives.
    if (!organization) return;
    // Each list is tested on its own permission, so a role that may see only some of them causes
    // no requests for the rest.
    if (this.canViewUsers()) this.store.dispatch(new Users.GetOrganizationUsers(organization.id));
    if (this.canInviteUsers()) this.store.dispatch(new Users.GetOrganizationInvitedUsers(organization.id));
    if (this.canManageJoinRequests()) this.store.dispatch(new Users.GetOrganizationJoinRequests());
  }

  reload(): void {
    // The roles are loaded separately because fetchSections() doesn't cover them, although missing
    // can name them.
    this.roles.load();
    this.fetchSections();
  }

  /**
   * Looks through members only; the people behind invitations and join requests aren't found here.
   */
  getDisplayUser(id: number | undefined): UserDisplayModel | undefined {
    return this.userDisplays().find((user) => user.id === id);
  }

  /** A requester's entry has the team's default role. */
  joinRequestToUserDisplay({ request_user, join_request_key }: JoinRequest): UserDisplayModel {
    // The two fields come after the spread, so they override whatever the request's user has under
    // the same names.
    const user = { ...request_user, user_role: this.defaultRole(), developer_account: false };
    // The status and the invitation id stay undefined because this is no invitation. The key
    // identifies the request when it is approved or denied later.
    return this.usersService.createUserDisplayModel(user, undefined, undefined, join_request_key);
  }

  /**
   * Returns a signal and not a plain boolean, so whatever reads a permission is updated when the
   * user's role changes.
   */
  private can(permission: TeamPermission) {
    return computed(() => hasPermission(this.userRole(), permission));
  }

  private initSections(): void {
    const follow = injectFollow();
    // The handlers are registered before the effect makes its first dispatch, so no success goes
    // unnoticed.
    follow(Users.GetOrganizationUsersSuccess, () => this.usersLoaded.set(true));
    follow(Users.GetOrganizationInvitedUsersSuccess, () => this.invitesLoaded.set(true));
    follow(Users.GetOrganizationJoinRequestsSuccess, () => this.pendingJoinRequestsLoaded.set(true));
    // The profile brings a new record of the same team each time it is loaded.
    const id = computed(() => this.organization()?.id);
    effect(() => {
      // This read and the next three only register dependencies. The fetch itself is untracked, so
      // without them the effect would run once and never again.
      id();
      this.canViewUsers();
      this.canInviteUsers();
      this.canManageJoinRequests();
      // Keeps the signals that fetchSections() reads from becoming dependencies. Tracking the
      // organization record would fetch all lists again after each load of the profile.
      untracked(() => this.fetchSections());
    });
  }
}
