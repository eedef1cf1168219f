import { DestroyRef, Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import { MessageService } from "@app/core/events/message.service";
import { injectFollow } from "@app/core/events/follow";
import { getServiceMessage } from "@app/core/http/service-message";
import { InviteStatus, type JoinRequest } from "@app/core/records/team.records";
import * as Users from "@app/teams/users.actions";
import type { JoinRequestAcceptance, UserDisplayModel } from "@app/teams/users.records";
import { UsersService } from "@app/teams/users.service";
import { Store } from "@ngxs/store";
import { EMPTY, catchError } from "rxjs";
import { OrganizationDialogsService } from "../organization-dialogs.service";
import { TeamRoster } from "./team-roster";

function describeSuccess(accept: boolean, count: number, name: string): string {
  if (count > 1) {
    return accept
      ? $localize`The requests to join your team have been accepted.`
      : $localize`The requests to join your team have been denied.`;
  }
  if (!name) {
    return accept
      ? $localize`The request to join your team has been accepted.`
      : $localize`The request to join your team has been denied.`;
  }
  return accept
    ? $localize`${name}:name:'s request to join your team has been accepted.`
    : $localize`${name}:name:'s request to join your team has been denied.`;
}

function describeError(accept: boolean, count: number, name: string): string {
  const single = name ? $localize`${name}:name:'s request` : $localize`the request`;
  const requests = count > 1 ? $localize`the requests` : single;
  return accept
    ? $localize`There was an error accepting ${requests}:requests:, please try again.`
    : $localize`There was an error denying ${requests}:requests:, please try again.`;
}

/** Approves and denies join requests for the members page, including the one that the URL names. */
@Injectable()
export class JoinRequestDecisions {
  private readonly store = inject(Store);
  private readonly roster = inject(TeamRoster);
  private readonly organizationDialogsService = inject(OrganizationDialogsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly messages = inject(MessageService);
  /** Set while a single request is being decided. */
  private pendingRequesterName = "";

  constructor() {
    this.initJoinRequestListeners();
    this.initJoinRequestParamHandling();
  }

  manageJoinRequests(users: UserDisplayModel[], accept: boolean): void {
    this.organizationDialogsService.openTeamJoinDialog(users, accept).closed.subscribe((payload) => {
      if (!payload) return;
      this.pendingRequesterName = users.length === 1 ? users[0].name : "";
      this.store.dispatch(
        accept
          ? new Users.AcceptJoinRequests(payload as JoinRequestAcceptance[])
          : new Users.DenyJoinRequests(payload as string[]),
      );
    });
  }

  /** Reloads after a failure too: the batches before the failed one are done. */
  private report(describe: typeof describeSuccess, accept: boolean, count: number, error?: unknown): void {
    void this.messages.show(getServiceMessage(error) || describe(accept, count, this.pendingRequesterName));
    this.roster.fetchSections();
    this.pendingRequesterName = "";
  }

  private initJoinRequestParamHandling(): void {
    const params = inject(ActivatedRoute).snapshot.queryParamMap;
    const [key, action] = [params.get("join_request_key"), params.get("action")];
    if (!key || !action) return;
    inject(UsersService)
      .getOrganizationJoinRequests({ join_request_key: key })
      .pipe(
        catchError(() => EMPTY),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(({ join_request_count: count, join_requests: requests }) => {
        if (count) this.handleLinkedRequest(requests[0], action === "accept");
        else void this.messages.show($localize`This request cannot be found and may have been canceled by the user.`);
      });
  }

  private handleLinkedRequest(request: JoinRequest, accept: boolean): void {
    const user = this.roster.JoinRequestToUserDisplay(request);
    switch (request.request_status) {
      case InviteStatus.Pending:
        return this.manageJoinRequests([user], accept);
      case InviteStatus.Accepted:
        return void this.messages.show(
          $localize`${user.name}:name:'s request to join your team has already been accepted.`,
        );
      case InviteStatus.Denied:
        return void this.messages.show(
          $localize`${user.name}:name:'s request to join your team has already been denied.`,
        );
      case InviteStatus.Expired:
        return void this.messages.show($localize`${user.name}:name:'s request to join your team has expired.`);
    }
  }

  private initJoinRequestListeners(): void {
    const follow = injectFollow();
    follow(Users.AcceptJoinRequestsSuccess, ({ count }) => this.report(describeSuccess, true, count));
    follow(Users.DenyJoinRequestsSuccess, ({ count }) => this.report(describeSuccess, false, count));
    follow(Users.AcceptJoinRequestsError, ({ count, error }) => this.report(describeError, true, count, error));
    follow(Users.DenyJoinRequestsError, ({ count, error }) => this.report(describeError, false, count, error));
  }
}
