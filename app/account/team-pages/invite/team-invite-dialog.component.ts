/*
 * Offers two ways to bring people into a team, an e-mail form and a code or link to share, each in
 * its own tab. The form does the sending and answers with events: a cancel closes the dialog at
 * once, a full success closes it after a delay. If an address is refused, no success event comes
 * and the dialog stays open with the results.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, DestroyRef, inject } from "@angular/core";
import type { Organization } from "@app/core/records/team.records";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { DialogHeaderComponent } from "@app/ui/dialog/dialog-header.component";
import { TeamGroupCodeComponent } from "./team-group-code.component";
import { TeamInviteComponent } from "./team-invite.component";

/** How long the success notice stays. */
const CLOSE_DELAY = 5000;

/** Invites people by e-mail, or shares the team's code and link. */
@Component({
  selector: "app-team-invite-dialog",
  imports: [DialogHeaderComponent, TabComponent, TabsComponent, TeamGroupCodeComponent, TeamInviteComponent],
  template: `
    <app-dialog-header i18n>Invite Members</app-dialog-header>
    <app-tabs type="underline">
      <app-tab class="pt-2" label="Invite By Email" i18n-label>
        <app-team-invite
          sendText="Send invites"
          i18n-sendText
          [organization]="organization"
          (inviteSent)="closeSoon()"
          (inviteCancelled)="dialogRef.close()"
        />
      </app-tab>
      <app-tab class="pt-2" label="Share Code or Link" i18n-label><app-team-group-code /></app-tab>
    </app-tabs>
  `,
})
export class TeamInviteDialogComponent {
  protected readonly dialogRef = inject<DialogRef>(DialogRef);
  protected readonly organization = inject<{ organization: Organization }>(DIALOG_DATA).organization;
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Clearing the timer on destroy matters when the user closes the dialog within the 5 seconds, as
   * the callback would otherwise close it a second time.
   */
  protected closeSoon(): void {
    const timer = setTimeout(() => this.dialogRef.close(), CLOSE_DELAY);
    this.destroyRef.onDestroy(() => clearTimeout(timer));
  }
}
