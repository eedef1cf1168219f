/*
 * Declares the messages that the NGXS store passes around for joining, leaving and managing teams.
 * NGXS finds handlers by the static type string, compared as a whole, so each string must stay
 * unique even where one begins with another. Apart from two actions without payload or outcome,
 * the classes come in threes: a request with its parameters, a success and a failure. Dispatching
 * one does nothing by itself; a handler does the work and reports back with one of the other two.
 */
import type {
  JoinRequest,
  Organization,
  OrganizationInvite,
  OrganizationSummary,
  OrganizationUser,
} from "@app/core/records/team.records";
import type {
  InviteEntry,
  InviteResult,
  JoinRequestAcceptance,
  UserRoleUpdate,
  UserTransferRequest,
} from "./users.records";

/**
 * Takes the whole team, not just its id, and both outcomes hand it on, so a handler can name the
 * team without looking it up.
 */
export class JoinOrganization {
  static readonly type = "[Users] Join Organization";
  constructor(readonly organization: Organization) {}
}

export class JoinOrganizationSuccess {
  static readonly type = "[Users] Join Organization Success";
  constructor(readonly organization: Organization) {}
}

/**
 * Keeps the team next to the error, unlike the failures of joining by code and of leaving.
 */
export class JoinOrganizationFail {
  static readonly type = "[Users] Join Organization Fail";
  constructor(
    readonly organization: Organization,
    readonly error: unknown,
  ) {}
}

/**
 * Only the code is known at this point, which is why the failure cannot name a team.
 */
export class JoinOrganizationWithCode {
  static readonly type = "[Users] Join Organization With Code";
  constructor(readonly code: string) {}
}

/**
 * Brings just a name, where JoinOrganizationSuccess has a full record. A handler that needs the id
 * has to get it elsewhere.
 */
export class JoinOrganizationWithCodeSuccess {
  static readonly type = "[Users] Join Organization With Code Success";
  constructor(readonly organizationName: string) {}
}

export class JoinOrganizationWithCodeFail {
  static readonly type = "[Users] Join Organization With Code Fail";
  constructor(readonly error: unknown) {}
}

export class LeaveOrganization {
  static readonly type = "[Users] Leave Organization";
  constructor(readonly organization: Organization) {}
}

export class LeaveOrganizationSuccess {
  static readonly type = "[Users] Leave Organization Success";
  constructor(readonly organization: Organization) {}
}

/**
 * The error is typed unknown, as in the other failures that carry one, so it must be narrowed or
 * given to a helper before its message can be read.
 */
export class LeaveOrganizationFail {
  static readonly type = "[Users] Leave Organization Fail";
  constructor(readonly error: unknown) {}
}

/**
 * Identifies the team by its text id, as in "o3", while the member actions below take the numeric
 * one, as in 3.
 */
export class SendOrganizationInvite {
  static readonly type = "[Users] Send Organization Invite";
  constructor(
    readonly groupEID: string,
    readonly invites: InviteEntry[],
  ) {}
}

/**
 * Holds the results but not the invites that were sent, nor the team.
 */
export class SendOrganizationInviteSuccess {
  static readonly type = "[Users] Send Organization Invite Success";
  constructor(readonly responses: InviteResult[]) {}
}

export class SendOrganizationInviteFail {
  static readonly type = "[Users] Send Organization Invite Fail";
  constructor(readonly error: unknown) {}
}

export class GetOrganizationUsers {
  static readonly type = "[Users] Get Organization Users";
  constructor(readonly groupId: number) {}
}

/**
 * Does not say which team the users belong to. A handler that must tell teams apart cannot do so
 * from this action alone.
 */
export class GetOrganizationUsersSuccess {
  static readonly type = "[Users] Get Organization Users Success";
  constructor(readonly users: OrganizationUser[]) {}
}

export class GetOrganizationUsersFail {
  static readonly type = "[Users] Get Organization Users Fail";
  constructor(readonly error: unknown) {}
}

export class GetOrganizationInvitedUsers {
  static readonly type = "[Users] Get Organization Invited Users";
  constructor(readonly groupId: number) {}
}

/**
 * Invites have a record type of their own, so this list cannot simply be merged with that of the
 * members.
 */
export class GetOrganizationInvitedUsersSuccess {
  static readonly type = "[Users] Get Organization Invited Users Success";
  constructor(readonly invites: OrganizationInvite[]) {}
}

export class GetOrganizationInvitedUsersFail {
  static readonly type = "[Users] Get Organization Invited Users Fail";
  constructor(readonly error: unknown) {}
}

export class UsersReset {
  static readonly type = "[Users] Reset";
}

/**
 * One action covers many members. The service method for role changes splits such a list into
 * slices, 50 of 120 in the first, and sends them one after the other.
 */
export class UpdateUserRoles {
  static readonly type = "[Users] Update User Roles";
  constructor(
    readonly groupId: number,
    readonly users: UserRoleUpdate[],
  ) {}
}

/**
 * Repeats the request's payload, so a handler can apply the new roles to the members it holds
 * without reading the list again.
 */
export class UpdateUserRolesSuccess {
  static readonly type = "[Users] Update User Roles Success";
  constructor(
    readonly groupId: number,
    readonly users: UserRoleUpdate[],
  ) {}
}

/**
 * Carries neither the error nor the members. Since a later slice can fail after earlier ones went
 * through, a failed role change does not mean that all roles are as before.
 */
export class UpdateUserRolesFail {
  static readonly type = "[Users] Update User Roles Fail";
}

/**
 * Takes the same entries as a content transfer, since removing a member also has to say what
 * happens with the content.
 */
export class RemoveOrganizationUser {
  static readonly type = "[Users] Remove Organization User";
  constructor(
    readonly groupId: number,
    readonly users: UserTransferRequest[],
  ) {}
}

/**
 * Names the removed members again, which lets a handler drop them from its list.
 */
export class RemoveOrganizationUserSuccess {
  static readonly type = "[Users] Remove Organization User Success";
  constructor(
    readonly groupId: number,
    readonly users: UserTransferRequest[],
  ) {}
}

export class RemoveOrganizationUserFail {
  static readonly type = "[Users] Remove Organization User Fail";
}

/**
 * Has the same shape as RemoveOrganizationUser, so the compiler accepts one in place of the other.
 * Only the type string decides whether members are removed or just their content is moved.
 */
export class TransferOrganizationContent {
  static readonly type = "[Users] Transfer Organization Content";
  constructor(
    readonly groupId: number,
    readonly users: UserTransferRequest[],
  ) {}
}

export class TransferOrganizationContentSuccess {
  static readonly type = "[Users] Transfer Organization Content Success";
  constructor(
    readonly groupId: number,
    readonly users: UserTransferRequest[],
  ) {}
}

export class TransferOrganizationContentFail {
  static readonly type = "[Users] Transfer Organization Content Fail";
  constructor(readonly error: unknown) {}
}

/**
 * The parameters may be left out, as in a plain first reading. Their keys are not checked by the
 * compiler, so a misspelt one goes unnoticed here.
 */
export class GetEligibleJoinOrganizations {
  static readonly type = "[Users] Get Eligible Join Organizations";
  constructor(readonly params?: Record<string, unknown>) {}
}

export class GetEligibleJoinOrganizationsSuccess {
  static readonly type = "[Users] Get Eligible Join Organizations Success";
  constructor(readonly eligibleOrganizations: OrganizationSummary[]) {}
}

/**
 * From here on the failures end in Error instead of Fail, which matters when searching for them by
 * name.
 */
export class GetEligibleJoinOrganizationsError {
  static readonly type = "[Users] Get Eligible Join Organizations Error";
  constructor(readonly error: unknown) {}
}

export class ClearEligibleJoinOrganizations {
  static readonly type = "[Users] Clear Eligible Join Organizations";
}

export class GetJoinRequests {
  static readonly type = "[Users] Get Join Requests";
  constructor(readonly params?: Record<string, unknown>) {}
}

/**
 * A pending request in this list also empties the teams on offer, so the result affects more than
 * the requests themselves.
 */
export class GetJoinRequestsSuccess {
  static readonly type = "[Users] Get Join Requests Success";
  constructor(readonly joinRequests: JoinRequest[]) {}
}

export class GetJoinRequestsError {
  static readonly type = "[Users] Get Join Requests Error";
  constructor(readonly error: unknown) {}
}

/**
 * The id alone is enough; the description is optional.
 */
export class PostJoinRequest {
  static readonly type = "[Users] Post Join Request";
  constructor(
    readonly organizationId: number,
    readonly description?: string,
  ) {}
}

/**
 * The service returns only a key. The full record arrives with the next reading of the join
 * requests.
 */
export class PostJoinRequestSuccess {
  static readonly type = "[Users] Post Join Request Success";
  constructor(readonly joinRequestKey: string) {}
}

export class PostJoinRequestError {
  static readonly type = "[Users] Post Join Request Error";
  constructor(readonly error: unknown) {}
}

/**
 * Needs the key of the request, not the id of the team it was sent to.
 */
export class DeleteJoinRequest {
  static readonly type = "[Users] Delete Join Request";
  constructor(readonly joinRequestKey: string) {}
}

/**
 * Does not repeat the key, so a handler cannot learn from it which request is gone.
 */
export class DeleteJoinRequestSuccess {
  static readonly type = "[Users] Delete Join Request Success";
}

export class DeleteJoinRequestError {
  static readonly type = "[Users] Delete Join Request Error";
  constructor(readonly error: unknown) {}
}

export class GetOrganizationJoinRequests {
  static readonly type = "[Users] Get Organization Join Requests";
  constructor(readonly params?: Record<string, unknown>) {}
}

/**
 * Uses the same record type as the user's own requests but another property name, so the compiler
 * notices when the two successes are mixed up.
 */
export class GetOrganizationJoinRequestsSuccess {
  static readonly type = "[Users] Get Organization Join Requests Success";
  constructor(readonly organizationJoinRequests: JoinRequest[]) {}
}

export class GetOrganizationJoinRequestsError {
  static readonly type = "[Users] Get Organization Join Requests Error";
  constructor(readonly error: unknown) {}
}

/**
 * Accepting takes a record for each request, whereas denying needs bare keys.
 */
export class AcceptJoinRequests {
  static readonly type = "[Users] Accept Join Requests";
  constructor(readonly joinRequests: JoinRequestAcceptance[]) {}
}

export class AcceptJoinRequestsSuccess {
  static readonly type = "[Users] Accept Join Requests Success";
  constructor(readonly count: number) {}
}

/**
 * The count comes first. An error typed any would be accepted in its place, so swapped arguments
 * may compile.
 */
export class AcceptJoinRequestsError {
  static readonly type = "[Users] Accept Join Requests Error";
  constructor(
    readonly count: number,
    readonly error: unknown,
  ) {}
}

export class DenyJoinRequests {
  static readonly type = "[Users] Deny Join Requests";
  constructor(readonly joinRequestKeys: string[]) {}
}

export class DenyJoinRequestsSuccess {
  static readonly type = "[Users] Deny Join Requests Success";
  constructor(readonly count: number) {}
}

/**
 * Mirrors the failure of accepting, with a count beside the error, so both can be reported in the
 * same way.
 */
export class DenyJoinRequestsError {
  static readonly type = "[Users] Deny Join Requests Error";
  constructor(
    readonly count: number,
    readonly error: unknown,
  ) {}
}
