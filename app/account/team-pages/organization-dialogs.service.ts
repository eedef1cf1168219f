/*
 * Opens the invite and join dialogs with a common dialog service and hands each the data it shows.
 * The invite dialog takes its team from the store, while the two join dialogs get their data from
 * the caller and return their reference, through which the caller can follow the answer. Only the
 * user's own join dialog has a follow-up here, a move to the team page.
 */
import type { DialogRef } from "@angular/cdk/dialog";
import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { Store } from "@ngxs/store";
import { OrganizationsState } from "@app/teams/organizations.state";
import type { OrganizationSummary } from "@app/core/records/team.records";
import { TeamInviteDialogComponent } from "./invite/team-invite-dialog.component";
import type { UserDisplayModel } from "@app/teams/users.records";
import {
  TeamJoinDialogComponent,
  type TeamJoinDialogData,
  type TeamJoinDialogResult,
} from "./invite/team-join-dialog.component";
import { UserJoinDialogComponent, type UserJoinDialogData } from "./invite/user-join-dialog.component";

/** Opens the dialogs that bring people into a team. */
@Injectable({ providedIn: "root" })
export class OrganizationDialogsService {
  private readonly dialogService = inject(DialogService);
  private readonly router = inject(Router);
  private readonly store = inject(Store);

  openAddUserDialog(): void {
    // A snapshot is enough, because the dialog is given the team as it is at this moment.
    const organization = this.store.selectSnapshot(OrganizationsState.getOrganization);
    // Without a team there is nobody to invite to. The id lookup keeps a second call from stacking
    // another copy on an open dialog, so the same id has to be used when opening it.
    if (!organization || this.dialogService.getDialogById(DialogId.AddTeamModelDialog)) return;
    this.dialogService.openCustom(TeamInviteDialogComponent, {
      id: DialogId.AddTeamModelDialog,
      width: "480px",
      disableClose: false,
      data: { organization },
    });
  }

  openUserJoinDialog(
    userEmail: string,
    organizations: OrganizationSummary[],
  ): DialogRef<boolean, UserJoinDialogComponent> {
    const dialog = this.dialogService.openCustom<boolean, UserJoinDialogData, UserJoinDialogComponent>(
      UserJoinDialogComponent,
      { width: "480px", data: { userEmail, organizations } },
    );
    // Navigates when the dialog closes with `true`; `false` or no result leaves the user where
    // they are. `closed` completes with the dialog, so the subscription needs no cleanup.
    dialog.closed.subscribe((showTeams) => showTeams && void this.router.navigateByUrl("/account/team"));
    return dialog;
  }

  /** Asks whether to approve or deny join requests; the caller sends the result. */
  openTeamJoinDialog(
    users: UserDisplayModel[],
    accept: boolean,
  ): DialogRef<TeamJoinDialogResult, TeamJoinDialogComponent> {
    return this.dialogService.openCustom<TeamJoinDialogResult, TeamJoinDialogData, TeamJoinDialogComponent>(
      TeamJoinDialogComponent,
      { width: "480px", disableClose: false, data: { users, accept } },
    );
  }
}
