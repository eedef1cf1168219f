/*
 * Shows an invitation to one team and joins it on request. The button sends a join action through
 * the store and waits for its outcome, while a store signal keeps the button disabled. Success
 * closes the dialog; a failure leaves it open with a message, so that the person can try again or
 * decline.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { injectRequest } from "@app/core/events/inject-request";
import { MessageService } from "@app/core/events/message.service";
import { getServiceMessage } from "@app/core/http/service-message";
import type { Organization } from "@app/core/records/team.records";
import { JoinOrganization, JoinOrganizationFail, JoinOrganizationSuccess } from "@app/teams/users.actions";
import { UsersState } from "@app/teams/users.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogCloseComponent } from "@app/ui/dialog/dialog-close.component";
import { Store } from "@ngxs/store";

export interface DomainJoinDialogData {
  organization: Organization;
}

/** Lets somebody into the team that has invited them. */
@Component({
  selector: "app-domain-join-dialog",
  imports: [DialogCloseComponent, ButtonComponent],
  template: `
    <app-dialog-close class="absolute end-4 top-4" [result]="false" />
    <div class="flex flex-1 flex-col items-center justify-center gap-4 px-4 py-8 text-center">
      @if (organization.group_logos?.xandu_app?.default?.logo_url; as logo) {
        <img class="max-h-16 max-w-48" [src]="logo" [alt]="organization.name" />
      }
      <h1 id="domain-join-title" class="text-2xl font-semibold text-balance" i18n>
        Join the {{ organization.name }} Team!
      </h1>
      <p class="max-w-md text-gray-700" i18n>
        Unlock access to all of our premium models, unlimited model storage, and a shared workspace for collaborating
        with your team!
      </p>
      <div class="mt-2 flex flex-col items-center gap-3">
        <button
          type="button"
          app-button
          buttonType="primary"
          buttonSize="lg"
          cdkFocusInitial
          [disabled]="joining()"
          (click)="join()"
          i18n
        >
          Join Group
        </button>
        <button type="button" class="underline" app-button buttonType="ghost" (click)="dialogRef.close(false)" i18n>
          Maybe later
        </button>
      </div>
    </div>
  `,
  host: { class: "relative flex flex-1 flex-col" },
})
export class DomainJoinDialogComponent {
  /**
   * Closes with true only after a successful join; the close icon and "Maybe later" give false.
   */
  protected readonly dialogRef = inject<DialogRef<boolean>>(DialogRef);
  protected readonly organization = inject<DomainJoinDialogData>(DIALOG_DATA).organization;
  private readonly messages = inject(MessageService);
  /**
   * Made in a field initializer because injection works only while the component is being
   * constructed, not later inside join().
   */
  private readonly request = injectRequest();
  /**
   * Comes from the shared store rather than from this dialog, so a join started elsewhere disables
   * the button too.
   */
  protected readonly joining = inject(Store).selectSignal(UsersState.getJoining);

  protected async join(): Promise<void> {
    // The disabled attribute follows only at the next render, while this reads the signal at once
    // and so stops a quick second click.
    if (this.joining()) return;
    const { name } = this.organization;
    const { succeeded, failure, error } = await this.request(
      new JoinOrganization(this.organization),
      JoinOrganizationSuccess,
      JoinOrganizationFail,
    );
    // With neither flag set, nothing is said and the dialog stays as it is.
    if (succeeded) {
      void this.messages.show($localize`Successfully joined "${name}:name:".`);
      this.dialogRef.close(true);
    } else if (failure) {
      // The service's own words come first; the general sentence stands in when there are none.
      // The name between colons labels the placeholder for translators.
      void this.messages.show(getServiceMessage(error) || $localize`There was an error joining "${name}:name:".`);
    }
  }
}
