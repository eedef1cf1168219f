/*
 * Turns questions and changes about a team's people into HTTP requests and reshapes the replies
 * for the caller. Reads put their parameters into the query string and unwrap or pass on the
 * reply, and member records go through `withRole` on the way. Changes to a list go through
 * `batchRequest`, which cuts the list into slices, posts them in order and answers with a single
 * `true`. Nothing is sent before the caller subscribes, and a second subscription sends the
 * request again.
 */
import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { ProductService } from "@app/auth/product.service";
import { injectUntilSignedOut } from "@app/auth/until-signed-out";
import { getServiceMessage } from "@app/core/http/service-message";
import { toQueryString } from "@app/core/util/query-string";
import { EMPTY, type Observable, catchError, concatMap, from, last, map, throwError } from "rxjs";
import { normalizeRole } from "./roles";
import type {
  InviteStatus,
  JoinRequest,
  OrganizationInvite,
  OrganizationSummary,
  OrganizationUser,
} from "@app/core/records/team.records";
import type {
  InviteEntry,
  InviteResult,
  JoinRequestAcceptance,
  UserDisplayModel,
  UserRoleUpdate,
  UserTransferRequest,
} from "./users.records";

type Params = Record<string, unknown>;

/** Entries that one request may carry. */
const BATCH_SIZE = 50;

/**
 * Reading and answering share this address: a GET lists the requests, a POST accepts or denies
 * them depending on the key in its body.
 */
const teamRequestsUrl = "/ws/organization/join/requests";
const ownRequestsUrl = "/ws/user/join/requests";

/** HTTP client for a team's members, invitations and join requests. Stateless; errors reach the caller. */
@Injectable({ providedIn: "root" })
export class UsersService {
  private readonly http = inject(HttpClient);
  private readonly product = inject(ProductService);
  private readonly untilSignedOut = injectUntilSignedOut();

  /**
   * A getter, so that the product values are read anew for each request and not frozen when the
   * service is created.
   */
  private get base() {
    return { version: 1, app_productkey: this.product.productKey, app_producttype: this.product.productType };
  }

  getOrganizationJoinRequests(
    params?: Params,
  ): Observable<{ join_request_count: number; join_requests: JoinRequest[] }> {
    return this.http.get<{ join_request_count: number; join_requests: JoinRequest[] }>(
      this.withBase(teamRequestsUrl, params),
    );
  }

  /**
   * 120 acceptances go out as posts of 50, 50 and 20, and the caller sees one `true` after the
   * third.
   */
  acceptOrganizationJoinRequests(acceptances: JoinRequestAcceptance[]): Observable<true> {
    return this.batchRequest(acceptances, (batch) =>
      this.http.post(teamRequestsUrl, { ...this.base, join_requests_accept: batch }),
    );
  }

  denyOrganizationJoinRequests(keys: string[]): Observable<true> {
    return this.batchRequest(keys, (batch) =>
      this.http.post(teamRequestsUrl, { ...this.base, join_requests_deny: batch }),
    );
  }

  getEligibleJoinOrganizations(
    params?: Params,
  ): Observable<{ eligible_orgs: OrganizationSummary[]; eligible_orgs_count: number }> {
    return this.http.get<{ eligible_orgs: OrganizationSummary[]; eligible_orgs_count: number }>(
      this.withBase(`${ownRequestsUrl}/eligibility`, params),
    );
  }

  getJoinRequests(params?: Params): Observable<{ join_requests: JoinRequest[] }> {
    return this.http.get<{ join_requests: JoinRequest[] }>(this.withBase(ownRequestsUrl, params));
  }

  /**
   * Without a description, `request_desc` is undefined and JSON leaves the key out of the body.
   */
  postJoinRequest(organizationId: number, description?: string): Observable<{ join_request_key: string }> {
    const body = { ...this.base, organization_id: organizationId, request_desc: description };
    return this.http.post<{ join_request_key: string }>(ownRequestsUrl, body);
  }

  deleteJoinRequest(joinRequestKey: string): Observable<unknown> {
    // The key travels in the body, which `HttpClient.delete` takes only through its options.
    return this.http.delete(ownRequestsUrl, { body: { ...this.base, join_request_key: joinRequestKey } });
  }

  /**
   * Unlike the join request reads, this one and `getOrganizationInvites` do not add `base`, so the
   * caller must pass each parameter that the server needs.
   */
  getOrganizationUsers(params: Params): Observable<OrganizationUser[]> {
    return this.http
      .get<{ users: OrganizationUser[] }>(`/ws/organization/users${toQueryString(params)}`)
      .pipe(map((reply) => reply.users.map(withRole)));
  }

  getOrganizationInvites(params: Params): Observable<OrganizationInvite[]> {
    // Both people of an invite get a normalized role. `withRole` reads `user_role` directly, so
    // each invite must carry both records.
    return this.http.get<{ invites: OrganizationInvite[] }>(`/ws/organization/invite${toQueryString(params)}`).pipe(
      map((reply) =>
        reply.invites.map((invite) => ({
          ...invite,
          inviter_user: withRole(invite.inviter_user),
          invitee_user: withRole(invite.invitee_user),
        })),
      ),
    );
  }

  /**
   * The list goes out as one request, not in slices. A reply that succeeds as a whole can still
   * hold entries with status "error", so callers must look at each result.
   */
  sendOrganizationInvites(groupEid: string, invites: InviteEntry[], verification: unknown): Observable<InviteResult[]> {
    return this.http
      .post<{ results_summary: { messages: InviteResult[] } }>("/ws/organization/invite", {
        version: 2,
        group_eid: groupEid,
        invite_emails: invites,
        site_verify_response: verification,
      })
      .pipe(map((reply) => reply.results_summary.messages));
  }

  addUserToOrganization(groupEid: string): Observable<unknown> {
    return this.http.post("/ws/organization/user/add", { group_eid: groupEid });
  }

  /**
   * Same address as `addUserToOrganization`; the body names the team by code instead of by eid,
   * and the reply tells which team it was.
   */
  addUserWithGroupCode(code: string): Observable<string> {
    return this.http
      .post<{ organization_name: string }>("/ws/organization/user/add", { group_code: code })
      .pipe(map((reply) => reply.organization_name));
  }

  /**
   * Entries are renamed for the server: `{ userId: 7, roleId: 2 }` is sent as `{ user_id: 7,
   * role_id: 2 }`.
   */
  updateUserRoles(groupId: number, updates: UserRoleUpdate[]): Observable<true> {
    return this.batchRequest(updates, (batch) =>
      this.http.post("/ws/organization/users", {
        group_id: groupId,
        update_users: batch.map(({ userId, roleId }) => ({ user_id: userId, role_id: roleId })),
      }),
    );
  }

  /** The signed-in user leaves the team. */
  removeUser(groupId: number): Observable<unknown> {
    return this.http.post("/ws/organization/user/leave", { ...this.base, group_id: groupId });
  }

  /**
   * Posts to the same address as `updateUserRoles`; the key `remove_users` in place of
   * `update_users` makes it a removal.
   */
  removeUsers(groupId: number, transfers: UserTransferRequest[]): Observable<true> {
    return this.batchRequest(transfers, (batch) =>
      this.http.post("/ws/organization/users", {
        group_id: groupId,
        remove_users: batch.map((transfer) => this.createTransferRequest(transfer)),
      }),
    );
  }

  transferUserContent(groupId: number, transfers: UserTransferRequest[]): Observable<true> {
    return this.batchRequest(transfers, (batch) =>
      this.http.post("/ws/organization/bookmark/transfer", {
        group_id: groupId,
        transfer_bookmarks: batch.map((transfer) => this.createTransferRequest(transfer)),
      }),
    );
  }

  /**
   * Tests the type, not truthiness, so an id of 0 still counts as a recipient. Source 7 with
   * target 9 gives `user_id: 7` and `transfer_user_id: 9`; source 7 alone gives just `user_id: 7`,
   * without `group_bookmarks`.
   */
  createTransferRequest({ sourceUserId, targetUserId }: UserTransferRequest): Params {
    if (typeof targetUserId !== "number") return { user_id: sourceUserId };
    return { user_id: sourceUserId, group_bookmarks: { transfer_ownership: 1, transfer_user_id: targetUserId } };
  }

  createUserDisplayModel(
    user: OrganizationUser,
    invitationStatus?: InviteStatus,
    inviteId?: number,
    joinRequestKey?: string,
  ): UserDisplayModel {
    return {
      name: this.formatUserName(user),
      initials: this.formatBadgeLabel(user),
      email: user.user_email,
      id: user.user_id,
      role: user.user_role,
      activeDeveloper: this.hasActiveDeveloperAccount(user),
      invitationStatus,
      inviteId,
      joinRequestKey,
    };
  }

  /** Whether the record has all three developer flags. */
  isUserModel(user: object): boolean {
    // `in` asks whether the key exists, not what it holds: a flag that is present but false passes
    // here and is rejected in `hasActiveDeveloperAccount`.
    return "developer_account" in user && "developer_account_active" in user && "developer_has_apps" in user;
  }

  hasActiveDeveloperAccount(user: OrganizationUser): boolean {
    return (
      this.isUserModel(user) && !!user.developer_account && !!user.developer_account_active && !!user.developer_has_apps
    );
  }

  formatUserName(user: OrganizationUser): string {
    return nameParts(user).join(" ");
  }

  /**
   * Takes whole code points, so a character stored as two UTF-16 units is not cut in half. "Ann
   * Lee" gives "AL", and no name at all gives "". The `!` holds because `nameParts` drops empty
   * strings.
   */
  formatBadgeLabel(user: OrganizationUser): string {
    return nameParts(user)
      .map((part) => String.fromCodePoint(part.codePointAt(0)!))
      .join("");
  }

  /** Sends slices one after the other; the first failure ends it, an empty list sends and yields nothing. */
  batchRequest<T>(items: readonly T[], send: (batch: T[]) => Observable<unknown>): Observable<true> {
    // Without this exit an empty list would reach `last` with its default value and be reported as
    // `true`.
    if (!items.length) return EMPTY;
    // For 120 items: ceil(120 / 50) = 3 slices, starting at 0, 50 and 100. `slice` stops at the
    // end of the list, so the third holds 20.
    const starts = Array.from({ length: Math.ceil(items.length / BATCH_SIZE) }, (_, index) => index * BATCH_SIZE);
    // `concatMap` starts a slice after the one before has completed. An error at start 0 passes
    // unchanged, as no earlier slice went through; at start 50 it is wrapped, because the first 50
    // items are already done. The second `undefined` is a default for `last`, so requests that
    // complete without a value do not end in an `EmptyError`.
    const batches = from(starts).pipe(
      concatMap((start) =>
        send(items.slice(start, start + BATCH_SIZE)).pipe(
          catchError((error: unknown) => throwError(() => (start ? describePartialFailure(error) : error))),
        ),
      ),
      last(undefined, undefined),
      map((): true => true),
    );
    return this.untilSignedOut(batches);
  }

  /**
   * `params` is spread last, so a caller's value replaces the one from `base` under the same name.
   * No separator is added here; `toQueryString` has to bring it.
   */
  private withBase(url: string, params?: Params): string {
    return url + toQueryString({ ...this.base, ...params });
  }
}

/** Otherwise the message would deny what the earlier requests have done. */
const describePartialFailure = (cause: unknown): Error =>
  new Error(`${$localize`Only a part of the changes was made.`} ${getServiceMessage(cause)}`.trim(), { cause });

// Runs for every member. The build turns an object spread into property descriptors, far slower than `Object.assign`.
const withRole = (user: OrganizationUser): OrganizationUser =>
  Object.assign({}, user, { user_role: normalizeRole(user.user_role) });

/**
 * Drops missing and empty names, so a person with one name gets no stray space. Inside this
 * function `last` is the surname and hides the rxjs operator.
 */
const nameParts = ({ user_first_name: first, user_last_name: last }: OrganizationUser): string[] =>
  [first, last].filter((part): part is string => !!part);
