/*
 * Takes a decision on join requests from the dialog to the store and reports the outcome as a
 * message. Requests arrive in two ways: the page hands over its selected users, or the URL's query
 * names one request, which is looked up on creation and goes through the same dialog if it is
 * still pending. Once an action has succeeded or failed, the roster is fetched again so that the
 * lists match the server.
 */
import { DestroyRef, Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import { MessageService } from "@app/core/events/message.service";
import { injectRequest } from "@app/core/events/inject-request";
import { isOutdated } from "@app/core/http/server-errors";
import { getServiceMessage } from "@app/core/http/service-message";
import { InviteStatus, type JoinRequest } from "@app/core/records/team.records";
import * as Users from "@app/teams/users.actions";
import type { JoinRequestAcceptance, UserDisplayModel } from "@app/teams/users.records";
import { UsersService } from "@app/teams/users.service";
import type { TeamJoinDialogResult } from "../invite/team-join-dialog.component";
import { OrganizationDialogsService } from "../organization-dialogs.service";
import { TeamRoster } from "./team-roster";

/**
 * The count is tested before the name, so a name matters only for a single request. A single
 * request with an empty name gets its own sentence, as the last one would otherwise begin with a
 * bare 's.
 */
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

/**
 * Builds the noun phrase first and puts it into the sentence: a count of 3 gives "the requests"
 * whatever the name, a count of 1 gives the named form, or "the request" when the name is empty.
 */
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
  private readonly request = injectRequest();
  private readonly usersService = inject(UsersService);
  private readonly roster = inject(TeamRoster);
  private readonly organizationDialogsService = inject(OrganizationDialogsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly messages = inject(MessageService);

  constructor() {
    const params = inject(ActivatedRoute).snapshot.queryParamMap;
    // Taken from the snapshot, so a later change of the query alone starts nothing.
    const [key, action] = [params.get("join_request_key"), params.get("action")];
    // Both values must be present and not empty. An action other than "accept" leads to the deny
    // dialog, where the user still has to confirm.
    if (key && action) this.openLinkedRequest(key, action === "accept");
  }

  /**
   * Nothing is sent until the dialog closes with a payload; cancelling yields undefined and ends
   * here.
   */
  manageJoinRequests(users: UserDisplayModel[], accept: boolean): void {
    this.organizationDialogsService
      .openTeamJoinDialog(users, accept)
      .closed.subscribe((payload) => payload && void this.decide(users, accept, payload));
  }

  /**
   * The shape of the payload depends on accept, so the casts hold only if the dialog was opened
   * with the same flag, as manageJoinRequests() does.
   */
  private async decide(users: UserDisplayModel[], accept: boolean, payload: TeamJoinDialogResult): Promise<void> {
    const { succeeded, failure, error } = await (accept
      ? this.request(
          new Users.AcceptJoinRequests(payload as JoinRequestAcceptance[]),
          Users.AcceptJoinRequestsSuccess,
          Users.AcceptJoinRequestsError,
        )
      : this.request(
          new Users.DenyJoinRequests(payload as string[]),
          Users.DenyJoinRequestsSuccess,
          Users.DenyJoinRequestsError,
        ));
    // With neither outcome there is nothing to report, and the lists stay as they are.
    if (!succeeded && !failure) return;
    const describe = succeeded ? describeSuccess : describeError;
    const name = users.length === 1 ? users[0].name : "";
    // A message from the service takes precedence over the local text, which is only the fallback.
    void this.messages.show(getServiceMessage(error) || describe(accept, users.length, name));
    // After a failure too: the batches before the failed one are done.
    this.roster.fetchSections();
  }

  /** A mailed link names the request and the decision. */
  private openLinkedRequest(key: string, accept: boolean): void {
    // The subscription ends with this service, so a late answer opens no dialog for a page that
    // was left. The DestroyRef is passed explicitly because a retry runs outside an injection
    // context.
    this.usersService
      .getOrganizationJoinRequests({ join_request_key: key })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        // A count of 0 means that nothing was found under the key; otherwise the first request is
        // the one that was asked for.
        next: ({ join_request_count: count, join_requests: requests }) => {
          if (count) this.handleLinkedRequest(requests[0], accept);
          else void this.messages.show($localize`This request cannot be found and may have been canceled by the user.`);
        },
        error: (error: unknown) => {
          // Repeats the lookup with the same key and decision. It is withheld when isOutdated()
          // recognizes the error, and the message then has no action.
          const retry = { label: $localize`Try again`, run: () => this.openLinkedRequest(key, accept) };
          void this.messages.show(
            getServiceMessage(error) || $localize`This request couldn't be loaded.`,
            isOutdated(error) ? undefined : retry,
          );
        },
      });
  }

  /**
   * Only a pending request can still be decided, so it alone opens the dialog. The others end in a
   * message that says what became of the request, which is why the display model with the name is
   * built first.
   */
  private handleLinkedRequest(request: JoinRequest, accept: boolean): void {
    const user = this.roster.joinRequestToUserDisplay(request);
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
}
