/*
 * Runs the multi-step changes to a team's members as single streams that a caller subscribes to
 * once. Each flow opens a confirmation dialog, then a transfer dialog if content has to move, and
 * sends its request last. A dialog closed without an answer passes `undefined` down the chain,
 * which ends it in the shared `cancelled` result. Request errors become results too, so callers
 * read `success` and `requested` rather than handle an error from the service.
 */
import { Injectable, inject } from "@angular/core";
import { getServiceMessage } from "@app/core/http/service-message";
import { type Organization, RoleName, TeamPermission, type UserRole } from "@app/core/records/team.records";
import type { UserDisplayModel, UserTransferRequest } from "@app/teams/users.records";
import { UsersService } from "@app/teams/users.service";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { type Observable, catchError, map, of, switchMap } from "rxjs";
import { TeamConfirmRoleDialogComponent } from "./actions/team-confirm-role-dialog.component";
import { type LeaveTeamMode, TeamLeaveDialogComponent } from "./actions/team-leave-dialog.component";
import { TeamRemoveUsersDialogComponent, UserContentOption } from "./actions/team-remove-users-dialog.component";
import { TeamTransferDialogComponent } from "./actions/team-transfer-dialog.component";

export interface MemberActionResult {
  success: boolean;
  /** A request went out. Even after a failure, its earlier batches have changed the team. */
  requested: boolean;
  /** Why the service refused, in its own words; empty when it gave no reason. */
  reason?: string;
  /** What was handed over before the change, and stays so when that fails. */
  transfers?: UserTransferRequest[];
}

/**
 * Can be shared by the flows, since `of` emits its value anew to each subscriber.
 */
const cancelled = of<MemberActionResult>({ success: false, requested: false });

/**
 * Turns the outcome of a request into one result shape. The error is caught here, so the steps
 * that callers add with `map` run after a failure as well.
 */
const toResult = (request: Observable<unknown>): Observable<MemberActionResult> =>
  request.pipe(
    map(() => ({ success: true, requested: true })),
    catchError((error: unknown) => of({ success: false, requested: true, reason: getServiceMessage(error) })),
  );

/**
 * Chains the dialogs and requests of removing members, changing roles and moving content. `excluded` is the signed-in
 * user's e-mail address when the caller took them out of `users`, else empty.
 */
@Injectable({ providedIn: "root" })
export class OrganizationActionsService {
  private readonly dialogService = inject(DialogService);
  private readonly usersService = inject(UsersService);

  removeUser(
    organization: Organization,
    users: UserDisplayModel[],
    excluded: string,
  ): Observable<MemberActionResult & { targetUserId?: number }> {
    // Each later step depends on the answer before it, hence the nested order: nothing is removed
    // until the option is chosen and, for a transfer, the transfer dialog has delivered its
    // requests.
    return this.confirmRemoveUser(organization, users, excluded).pipe(
      switchMap((option): Observable<UserTransferRequest[] | undefined> => {
        if (option === UserContentOption.Transfer)
          return this.transferUserContent(organization, users, TeamPermission.RemoveUser);
        // A missing option stays `undefined` and cancels the flow. Otherwise each user gets a
        // request without a target: users 4 and 7 become `[{ sourceUserId: 4 }, { sourceUserId: 7
        // }]`.
        return of(option && users.map(({ id }) => ({ sourceUserId: id })));
      }),
      switchMap((requests) => {
        if (!requests) return cancelled;
        const removal = toResult(this.usersService.removeUsers(organization.id, requests));
        // The first request stands for the whole list, so `users` must hold at least one member.
        const { targetUserId } = requests[0];
        // Without a target nothing was handed over, so the result reports no transfers even though
        // requests were sent.
        const transfers = targetUserId === undefined ? undefined : requests;
        return removal.pipe(map((result) => ({ ...result, targetUserId, transfers })));
      }),
    );
  }

  /** Viewers can't own team content, so members who become one hand theirs over first. */
  setUserRole(
    organization: Organization,
    users: UserDisplayModel[],
    excluded: string,
    role: UserRole,
  ): Observable<MemberActionResult & { targetRoleId?: number }> {
    // The role must have an id; the assertion doesn't check it.
    const updates = users.map(({ id }) => ({ userId: id, roleId: role.role_id! }));
    // Members who are viewers already are skipped. If an editor and a viewer are both set to
    // viewer, only the editor's content has to move; for another role the list is empty.
    const movers =
      role.role_name === RoleName.Viewer ? users.filter((user) => user.role?.role_name !== RoleName.Viewer) : [];
    // Confirmed without movers gives an empty array, which is truthy and lets the change go ahead.
    // A dialog that was dismissed gives `undefined`, which stops it below.
    return this.confirmRoleChange(users, excluded, role).pipe(
      switchMap((confirmed) =>
        confirmed && movers.length
          ? this.transferUserContent(organization, movers, TeamPermission.AssignRole)
          : of(confirmed && []),
      ),
      switchMap((transfers) => {
        if (!transfers) return cancelled;
        const change = toResult(this.usersService.updateUserRoles(organization.id, updates));
        return change.pipe(map((result) => ({ ...result, transfers })));
      }),
      map((result) => ({ ...result, targetRoleId: role.role_id })),
    );
  }

  /** Emits the transfers that were carried out, or undefined. */
  transferUserContent(
    organization: Organization,
    sourceUsers: UserDisplayModel[],
    action?: TeamPermission,
  ): Observable<UserTransferRequest[] | undefined> {
    // `disableClose` keeps Escape and a click outside from closing this dialog, unlike the two
    // confirmations below. `action` names the change that the transfer prepares and is left out
    // when content is moved for its own sake.
    return this.dialogService.openCustom<UserTransferRequest[]>(TeamTransferDialogComponent, {
      id: DialogId.TransferUserContentDialog,
      disableClose: true,
      maxWidth: "420px",
      data: { organization, sourceUsers, action },
    }).closed;
  }

  confirmRemoveUser(
    organization: Organization,
    users: UserDisplayModel[],
    excluded: string,
  ): Observable<UserContentOption | undefined> {
    return this.dialogService.openCustom<UserContentOption>(TeamRemoveUsersDialogComponent, {
      id: DialogId.RemoveUserDialog,
      disableClose: false,
      maxWidth: "420px",
      data: { organization, users, excluded },
    }).closed;
  }

  /**
   * The answer is `true` or nothing, so a caller can test it directly.
   */
  confirmRoleChange(users: UserDisplayModel[], excluded: string, role: UserRole): Observable<true | undefined> {
    return this.dialogService.openCustom<true>(TeamConfirmRoleDialogComponent, {
      id: DialogId.ConfirmRoleDialog,
      disableClose: false,
      maxWidth: "420px",
      data: { users, excluded, role },
    }).closed;
  }

  confirmLeaveTeam(organization: Organization, mode: LeaveTeamMode): Observable<true | undefined> {
    return this.dialogService.openCustom<true>(TeamLeaveDialogComponent, {
      width: "480px",
      data: { mode, organization },
    }).closed;
  }
}
