/*
 * Keeps the team's people and join requests in an NGXS store and runs the actions that load or
 * change them. A handler passes the service's stream to `reportOutcome` together with builders for
 * the success and failure actions and, in many cases, the name of a loading flag. Loaded lists are
 * not stored by the handler that requests them: the success action carries them to a second
 * handler, which patches the state. Changes to members and answers to join requests leave the
 * stored lists as they are until these are loaded again. The user's own join requests are the
 * exception, being reloaded after each successful post or delete.
 */
import { Injectable, inject } from "@angular/core";
import { VerifyFail } from "@app/auth/auth.actions";
import { AuthService } from "@app/auth/auth.service";
import { ProductService } from "@app/auth/product.service";
import { RecaptchaError } from "@app/core/http/server-errors";
import { injectUntilSignedOut } from "@app/auth/until-signed-out";
import { newestOnly } from "@app/core/http/newest-only";
import { reportOutcome } from "@app/core/http/report-outcome";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import { switchMap, throwError } from "rxjs";
import { OrganizationsReset } from "./organizations.actions";
import {
  InviteStatus,
  type JoinRequest,
  type OrganizationInvite,
  type OrganizationSummary,
  type OrganizationUser,
} from "@app/core/records/team.records";
import * as Users from "./users.actions";
import { UsersService } from "./users.service";

/**
 * The flags are handed to `reportOutcome` by name, as strings such as "joining", so a renamed
 * field must be renamed there too. No handler here patches a flag itself; `reset` puts them back
 * to false.
 */
export interface UsersStateModel {
  joining: boolean;
  leaving: boolean;
  inviting: boolean;
  loadingUsers: boolean;
  loadingInvites: boolean;
  loadingOrganizationJoinRequests: boolean;
  loadingJoinRequests: boolean;
  loadingEligibleOrganizations: boolean;
  postingJoinRequest: boolean;
  deletingJoinRequest: boolean;
  users: OrganizationUser[];
  invites: OrganizationInvite[];
  /** Join requests that the signed-in user sent. */
  joinRequests: JoinRequest[];
  /** Join requests that the team received. */
  organizationJoinRequests: JoinRequest[];
  /** Unset until loaded once. */
  eligibleOrganizations?: OrganizationSummary[];
}

/**
 * Serves as the initial state and as the target of `reset`. `eligibleOrganizations` starts as
 * undefined and not as an empty list, which keeps "not asked yet" apart from "none found".
 */
const defaults: UsersStateModel = {
  joining: false,
  leaving: false,
  inviting: false,
  loadingUsers: false,
  loadingInvites: false,
  loadingOrganizationJoinRequests: false,
  loadingJoinRequests: false,
  loadingEligibleOrganizations: false,
  postingJoinRequest: false,
  deletingJoinRequest: false,
  users: [],
  invites: [],
  joinRequests: [],
  organizationJoinRequests: [],
  eligibleOrganizations: undefined,
};

type Context = StateContext<UsersStateModel>;

const isPending = (request: JoinRequest) => request.request_status === InviteStatus.Pending;

/** The team's members, invitations and join requests, and the teams that the user may ask to join. */
@State<UsersStateModel>({ name: "users", defaults })
@Injectable()
export class UsersState {
  private readonly users = inject(UsersService);
  private readonly auth = inject(AuthService);
  private readonly product = inject(ProductService);
  private readonly analytics = inject(VendorAnalyticsService);
  /**
   * Put around single requests here. The calls that go through `batchRequest` are not wrapped
   * again, because the service does it for them.
   */
  private readonly untilSignedOut = injectUntilSignedOut();
  /**
   * One guard for each list, so that loading invites does not compete with loading users. They are
   * created once with the state, since a guard made anew for each action could not know about the
   * request before it.
   */
  private readonly newest = {
    users: newestOnly(),
    invites: newestOnly(),
    eligibleOrganizations: newestOnly(),
    joinRequests: newestOnly(),
    organizationJoinRequests: newestOnly(),
  };

  @Selector()
  static getUsers(state: UsersStateModel) {
    return state.users;
  }

  @Selector()
  static getInvites(state: UsersStateModel) {
    return state.invites;
  }

  @Selector()
  static getUsersLoading(state: UsersStateModel) {
    return state.loadingUsers;
  }

  @Selector()
  static getJoining(state: UsersStateModel) {
    return state.joining;
  }

  @Selector()
  static getLeaving(state: UsersStateModel) {
    return state.leaving;
  }

  @Selector()
  static getInviting(state: UsersStateModel) {
    return state.inviting;
  }

  @Selector()
  static getLoadingJoinRequests(state: UsersStateModel) {
    return state.loadingJoinRequests;
  }

  @Selector()
  static getLoadingOrganizationJoinRequests(state: UsersStateModel) {
    return state.loadingOrganizationJoinRequests;
  }

  @Selector()
  static getLoadingEligibleOrganizations(state: UsersStateModel) {
    return state.loadingEligibleOrganizations;
  }

  @Selector()
  static getPostingJoinRequest(state: UsersStateModel) {
    return state.postingJoinRequest;
  }

  @Selector()
  static getDeletingJoinRequest(state: UsersStateModel) {
    return state.deletingJoinRequest;
  }

  /** Whether a request about the user's own join requests or eligible teams is running. */
  @Selector()
  static getRequesting(state: UsersStateModel): boolean {
    // `loadingOrganizationJoinRequests` is left out, as it concerns requests that the team
    // received and not the user's own.
    return (
      state.loadingJoinRequests ||
      state.loadingEligibleOrganizations ||
      state.postingJoinRequest ||
      state.deletingJoinRequest
    );
  }

  @Selector()
  static getEligibleOrganizations(state: UsersStateModel) {
    return state.eligibleOrganizations;
  }

  /**
   * False both before the first load and for an empty result; to tell these apart, use
   * `getEligibleOrganizations`, which gives undefined or [].
   */
  @Selector()
  static hasEligibleOrganizations(state: UsersStateModel): boolean {
    return !!state.eligibleOrganizations?.length;
  }

  @Selector()
  static getJoinRequests(state: UsersStateModel) {
    return state.joinRequests;
  }

  /**
   * Gives the first pending request, or undefined if there is none. It depends on the list
   * selector and not on the whole state, so a changed loading flag does not run the search again.
   */
  @Selector([UsersState.getJoinRequests])
  static getPendingJoinRequest(requests: JoinRequest[]) {
    return requests.find(isPending);
  }

  @Selector()
  static getOrganizationJoinRequests(state: UsersStateModel) {
    return state.organizationJoinRequests;
  }

  /**
   * `filter` builds a new array on each run. Because the input is the list selector, that happens
   * when the list changes and not on each patch, so subscribers keep the same array in between.
   */
  @Selector([UsersState.getOrganizationJoinRequests])
  static getPendingOrganizationJoinRequests(requests: JoinRequest[]) {
    return requests.filter(isPending);
  }

  /**
   * The request needs just the `eid`, but both outcome actions carry the whole organization, so
   * their listeners know which team was meant.
   */
  @Action(Users.JoinOrganization)
  joinOrganization(context: Context, action: Users.JoinOrganization) {
    const { organization } = action;
    return reportOutcome(
      context,
      action,
      this.untilSignedOut(this.users.addUserToOrganization(organization.eid)),
      () => new Users.JoinOrganizationSuccess(organization),
      (error) => new Users.JoinOrganizationFail(organization, error),
      "joining",
    );
  }

  /**
   * Shares the "joining" flag with `joinOrganization`, so `getJoining` covers both ways into a
   * team. The organization is not known beforehand here; the success action gets its name from the
   * reply.
   */
  @Action(Users.JoinOrganizationWithCode)
  joinOrganizationWithCode(context: Context, action: Users.JoinOrganizationWithCode) {
    const { code } = action;
    return reportOutcome(
      context,
      action,
      this.untilSignedOut(this.users.addUserWithGroupCode(code)),
      (name) => new Users.JoinOrganizationWithCodeSuccess(name),
      (error) => new Users.JoinOrganizationWithCodeFail(error),
      "joining",
    );
  }

  /**
   * Tied to joining by code; `JoinOrganizationSuccess` has no handler in this class and is not
   * tracked here.
   */
  @Action(Users.JoinOrganizationWithCodeSuccess)
  joinOrganizationWithCodeSuccess() {
    this.analytics.track("Account Upgrade - Free Individual to Team");
  }

  /**
   * Leaving sends the numeric `id`, whereas joining sends the `eid`; the two are not
   * interchangeable.
   */
  @Action(Users.LeaveOrganization)
  leaveOrganization(context: Context, action: Users.LeaveOrganization) {
    const { organization } = action;
    return reportOutcome(
      context,
      action,
      this.users.removeUser(organization.id),
      () => new Users.LeaveOrganizationSuccess(organization),
      (error) => new Users.LeaveOrganizationFail(error),
      "leaving",
    );
  }

  /**
   * The invitations are sent after a positive verdict, whose `verification` goes along with them.
   * A negative verdict is turned into a `RecaptchaError`, so it takes the same failure path as a
   * failed request and nothing is posted.
   */
  @Action(Users.SendOrganizationInvite)
  sendOrganizationInvite(context: Context, action: Users.SendOrganizationInvite) {
    const { groupEID, invites } = action;
    // No e-mail address is passed, so that no allow-listed domain skips the reCAPTCHA check.
    const sending = this.auth
      .verifyIsHuman("invites", "", true)
      .pipe(
        switchMap((verdict) =>
          verdict.isHuman
            ? this.users.sendOrganizationInvites(groupEID, invites, verdict.verification)
            : throwError(() => new RecaptchaError()),
        ),
      );
    // Check and request form one stream, so "inviting" covers both. A `RecaptchaError` gives two
    // actions, `VerifyFail` and then `SendOrganizationInviteFail`; another error gives just the
    // second. The success action carries one result per address, and some of these may be errors.
    return reportOutcome(
      context,
      action,
      this.untilSignedOut(sending),
      (responses) => new Users.SendOrganizationInviteSuccess(responses),
      (error) => [
        ...(error instanceof RecaptchaError ? [new VerifyFail(error)] : []),
        new Users.SendOrganizationInviteFail(error),
      ],
      "inviting",
    );
  }

  /**
   * The request is wrapped by the sign-out guard first and by the list's own guard outside it. The
   * reply reaches the state through `getOrganizationUsersSuccess`.
   */
  @Action(Users.GetOrganizationUsers)
  getOrganizationUsers(context: Context, action: Users.GetOrganizationUsers) {
    const { groupId } = action;
    return reportOutcome(
      context,
      action,
      this.newest.users(this.untilSignedOut(this.users.getOrganizationUsers({ group_id: groupId }))),
      (users) => new Users.GetOrganizationUsersSuccess(users),
      (error) => new Users.GetOrganizationUsersFail(error),
      "loadingUsers",
    );
  }

  /**
   * Replaces the whole list, without merging. A failed load has no handler here that touches
   * `users`, so the previous list stays.
   */
  @Action(Users.GetOrganizationUsersSuccess)
  getOrganizationUsersSuccess({ patchState }: Context, { users }: Users.GetOrganizationUsersSuccess) {
    patchState({ users });
  }

  @Action(Users.GetOrganizationInvitedUsers)
  getOrganizationInvitedUsers(context: Context, action: Users.GetOrganizationInvitedUsers) {
    const { groupId } = action;
    // Written out in full because `getOrganizationInvites` sends exactly what it is given and adds
    // no product values of its own.
    const params = {
      group_id: groupId,
      version: 1,
      app_productkey: this.product.productKey,
      app_producttype: this.product.productType,
    };
    return reportOutcome(
      context,
      action,
      this.newest.invites(this.untilSignedOut(this.users.getOrganizationInvites(params))),
      (invites) => new Users.GetOrganizationInvitedUsersSuccess(invites),
      (error) => new Users.GetOrganizationInvitedUsersFail(error),
      "loadingInvites",
    );
  }

  @Action(Users.GetOrganizationInvitedUsersSuccess)
  getOrganizationInvitedUsersSuccess({ patchState }: Context, { invites }: Users.GetOrganizationInvitedUsersSuccess) {
    patchState({ invites });
  }

  /**
   * `setState` replaces the whole model, so lists and flags of the previous team go together.
   */
  @Action([Users.UsersReset, OrganizationsReset])
  reset({ setState }: Context) {
    setState(defaults);
  }

  /**
   * No flag name is passed, so the state shows no progress for this. The roles in `users` keep
   * their old values until the list is loaded again. The failure action carries no error.
   */
  @Action(Users.UpdateUserRoles)
  updateUserRoles(context: Context, action: Users.UpdateUserRoles) {
    const { groupId, users } = action;
    return reportOutcome(
      context,
      action,
      this.users.updateUserRoles(groupId, users),
      () => new Users.UpdateUserRolesSuccess(groupId, users),
      () => new Users.UpdateUserRolesFail(),
    );
  }

  /**
   * Members are removed in slices of up to 50, so after a failure those of earlier slices may
   * already be gone; reload the list to see who is left.
   */
  @Action(Users.RemoveOrganizationUser)
  removeOrganizationUser(context: Context, action: Users.RemoveOrganizationUser) {
    const { groupId, users } = action;
    return reportOutcome(
      context,
      action,
      this.users.removeUsers(groupId, users),
      () => new Users.RemoveOrganizationUserSuccess(groupId, users),
      () => new Users.RemoveOrganizationUserFail(),
    );
  }

  /**
   * Moves content without ending a membership. The error is passed on here, so the text for a
   * partly finished transfer reaches the failure action.
   */
  @Action(Users.TransferOrganizationContent)
  transferOrganizationContent(context: Context, action: Users.TransferOrganizationContent) {
    const { groupId, users } = action;
    return reportOutcome(
      context,
      action,
      this.users.transferUserContent(groupId, users),
      () => new Users.TransferOrganizationContentSuccess(groupId, users),
      (error) => new Users.TransferOrganizationContentFail(error),
    );
  }

  /**
   * Sets an empty list and not undefined: the question counts as answered, with no team to offer.
   */
  @Action(Users.ClearEligibleJoinOrganizations)
  clearEligibleJoinOrganizations({ patchState }: Context) {
    patchState({ eligibleOrganizations: [] });
  }

  /**
   * Stores just `eligible_orgs`; the count in the reply is dropped.
   */
  @Action(Users.GetEligibleJoinOrganizations)
  getEligibleJoinOrganizations(context: Context, action: Users.GetEligibleJoinOrganizations) {
    const { params } = action;
    return reportOutcome(
      context,
      action,
      this.newest.eligibleOrganizations(this.untilSignedOut(this.users.getEligibleJoinOrganizations(params))),
      (reply) => new Users.GetEligibleJoinOrganizationsSuccess(reply.eligible_orgs),
      (error) => new Users.GetEligibleJoinOrganizationsError(error),
      "loadingEligibleOrganizations",
    );
  }

  @Action(Users.GetEligibleJoinOrganizationsSuccess)
  getEligibleJoinOrganizationsSuccess(
    { patchState }: Context,
    { eligibleOrganizations }: Users.GetEligibleJoinOrganizationsSuccess,
  ) {
    patchState({ eligibleOrganizations });
  }

  @Action(Users.GetJoinRequests)
  getJoinRequests(context: Context, action: Users.GetJoinRequests) {
    const { params } = action;
    return reportOutcome(
      context,
      action,
      this.newest.joinRequests(this.untilSignedOut(this.users.getJoinRequests(params))),
      (reply) => new Users.GetJoinRequestsSuccess(reply.join_requests),
      (error) => new Users.GetJoinRequestsError(error),
      "loadingJoinRequests",
    );
  }

  /** Somebody who waits for an answer is offered no other team. */
  @Action(Users.GetJoinRequestsSuccess)
  getJoinRequestsSuccess({ patchState, dispatch }: Context, { joinRequests }: Users.GetJoinRequestsSuccess) {
    // The list is stored before the clearing action goes out, so its listeners already see the
    // pending request. Returning the dispatch makes NGXS wait for it before this action counts as
    // done. One pending request among several answered ones is enough.
    patchState({ joinRequests });
    return joinRequests.some(isPending) ? dispatch(new Users.ClearEligibleJoinOrganizations()) : undefined;
  }

  /**
   * The reply holds just a key, not a full request, so the list is loaded again instead of being
   * extended. That load ends in `getJoinRequestsSuccess`, which clears the eligible teams if the
   * new request is pending.
   */
  @Action(Users.PostJoinRequest)
  postJoinRequest(context: Context, action: Users.PostJoinRequest) {
    const { organizationId, description } = action;
    return reportOutcome(
      context,
      action,
      this.users.postJoinRequest(organizationId, description),
      (reply) => [new Users.PostJoinRequestSuccess(reply.join_request_key), new Users.GetJoinRequests()],
      (error) => new Users.PostJoinRequestError(error),
      "postingJoinRequest",
    );
  }

  /**
   * Reloads the list, as after a post, instead of removing the entry by its key. Eligible teams
   * that were cleared before are not fetched here; that takes a new
   * `GetEligibleJoinOrganizations`.
   */
  @Action(Users.DeleteJoinRequest)
  deleteJoinRequest(context: Context, action: Users.DeleteJoinRequest) {
    const { joinRequestKey } = action;
    return reportOutcome(
      context,
      action,
      this.users.deleteJoinRequest(joinRequestKey),
      () => [new Users.DeleteJoinRequestSuccess(), new Users.GetJoinRequests()],
      (error) => new Users.DeleteJoinRequestError(error),
      "deletingJoinRequest",
    );
  }

  /**
   * The reply's `join_request_count` is not kept. The stored list may hold answered requests too;
   * `getPendingOrganizationJoinRequests` sorts them out.
   */
  @Action(Users.GetOrganizationJoinRequests)
  getOrganizationJoinRequests(context: Context, action: Users.GetOrganizationJoinRequests) {
    const { params } = action;
    return reportOutcome(
      context,
      action,
      this.newest.organizationJoinRequests(this.untilSignedOut(this.users.getOrganizationJoinRequests(params))),
      (reply) => new Users.GetOrganizationJoinRequestsSuccess(reply.join_requests),
      (error) => new Users.GetOrganizationJoinRequestsError(error),
      "loadingOrganizationJoinRequests",
    );
  }

  @Action(Users.GetOrganizationJoinRequestsSuccess)
  getOrganizationJoinRequestsSuccess(
    { patchState }: Context,
    { organizationJoinRequests }: Users.GetOrganizationJoinRequestsSuccess,
  ) {
    patchState({ organizationJoinRequests });
  }

  /**
   * Both outcomes report how many requests were asked for, not how many went through. With 120
   * requests and a failure in the second slice, the error action says 120 although 50 were sent
   * successfully.
   */
  @Action(Users.AcceptJoinRequests)
  acceptJoinRequests(context: Context, action: Users.AcceptJoinRequests) {
    const { joinRequests } = action;
    return reportOutcome(
      context,
      action,
      this.users.acceptOrganizationJoinRequests(joinRequests),
      () => new Users.AcceptJoinRequestsSuccess(joinRequests.length),
      (error) => new Users.AcceptJoinRequestsError(joinRequests.length, error),
    );
  }

  /**
   * Needs just the keys, while accepting also needs a role for each person. The count has the same
   * meaning as in `acceptJoinRequests`.
   */
  @Action(Users.DenyJoinRequests)
  denyJoinRequests(context: Context, action: Users.DenyJoinRequests) {
    const { joinRequestKeys } = action;
    return reportOutcome(
      context,
      action,
      this.users.denyOrganizationJoinRequests(joinRequestKeys),
      () => new Users.DenyJoinRequestsSuccess(joinRequestKeys.length),
      (error) => new Users.DenyJoinRequestsError(joinRequestKeys.length, error),
    );
  }
}
