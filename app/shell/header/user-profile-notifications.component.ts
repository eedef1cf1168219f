/*
 * Shows an invite button as long as the store says that the user may invite others, and opens the
 * dialog for adding a user on a click. The permission is a signal, so the button comes and goes
 * with it.
 */
import { Component, inject } from "@angular/core";
import { AuthState } from "@app/auth/auth.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { injectLazy } from "@app/core/util/lazy-service";

/** Lets people who may do so invite others to their team. */
@Component({
  selector: "app-user-profile-notifications",
  imports: [ButtonComponent, IconComponent],
  template: `
    @if (canInviteUsers()) {
      <button
        type="button"
        app-button
        buttonType="secondary"
        buttonTheme="dark"
        data-test="navAddUserButton"
        (click)="inviteMembers()"
      >
        <app-icon class="text-gray-200" icon="plus" size="sm" />
        <span class="whitespace-nowrap text-gray-200" i18n>Invite Members</span>
      </button>
    }
  `,
})
export class UserProfileNotificationsComponent {
  protected readonly canInviteUsers = inject(Store).selectSignal(AuthState.canInviteUsers);
  /**
   * The dialog code is fetched through this getter at the first click, so people who never invite
   * anybody don't download it.
   */
  private readonly getOrganizationDialogs = injectLazy(() =>
    import("@app/account/team-pages/organization-dialogs.service").then((file) => file.OrganizationDialogsService),
  );

  protected async inviteMembers(): Promise<void> {
    (await this.getOrganizationDialogs()).openAddUserDialog();
  }
}
