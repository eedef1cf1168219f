/*
 * Backs the user menu and watches over the session while it is on the page. Store signals tell
 * whether a profile is there, is loading or is missing although somebody seems to be signed in; in
 * the last case the constructor asks for the session again and an effect shows a message. Signing
 * out, whether from here or announced by an action, ends in a navigation to the sign-in page.
 * Dialogs are loaded only when somebody opens them.
 */
import { Component, computed, effect, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { MatDivider } from "@angular/material/divider";
import { MatMenuModule } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { Router, RouterLink } from "@angular/router";
import { OrganizationsState } from "@app/teams/organizations.state";
import { CheckSession, LogoutSuccess } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { MessageService } from "@app/core/events/message.service";
import { injectFollow } from "@app/core/events/follow";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { injectLazy } from "@app/core/util/lazy-service";
import { injectDialogs } from "@app/ui/dialog/inject-dialogs";
import { reactToLegacyMessages } from "../integrations/legacy-reactions";
import { UserPrompts } from "../dialogs/user-prompts";

/** The user menu. While it exists, it also runs the one-time prompts and handles legacy window messages. */
@Component({
  selector: "app-user-profile-pin",
  imports: [ButtonComponent, IconComponent, MatDivider, MatMenuModule, MatTooltip, RouterLink],
  templateUrl: "./user-profile-pin.component.html",
  providers: [UserPrompts],
})
export class UserProfilePinComponent {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly getDialogs = injectDialogs();
  private readonly getOrganizationDialogs = injectLazy(() =>
    import("@app/account/team-pages/organization-dialogs.service").then((file) => file.OrganizationDialogsService),
  );
  private readonly breakpoint = this.store.selectSignal(BreakpointState.getHorizontalBreakpoint);
  private readonly canInviteUsers = this.store.selectSignal(AuthState.canInviteUsers);

  /**
   * These three signals decide isUnknown. Without a profile, a doubtful session gives true even if
   * signed_in is false, but while a load is running the answer is false, so no message appears too
   * early.
   */
  private readonly loggedIn = this.store.selectSignal(AuthState.getLoggedInState);
  private readonly loading = this.store.selectSignal(AuthState.getLoading);
  private readonly anyProfile = this.store.selectSignal(AuthState.getProfile);

  protected readonly profile = this.store.selectSignal(AuthState.getUserProfile);
  protected readonly unknownMessage = $localize`Your account couldn't be loaded. Check your connection, then try again.`;
  /** Somebody is signed in, or may be, and the service didn't say who. */
  protected readonly isUnknown = computed(
    () => !this.anyProfile() && !this.loading() && (this.loggedIn().signed_in || !!this.loggedIn().isDoubtful),
  );
  protected readonly organization = this.store.selectSignal(OrganizationsState.getOrganization);
  /**
   * Offers the invitation inside the menu only up to the Medium breakpoint. An unknown breakpoint
   * counts as Large, which hides the entry.
   */
  protected readonly showInvite = computed(
    () => this.canInviteUsers() && (this.breakpoint() ?? HorizontalBreakpoint.Large) <= HorizontalBreakpoint.Medium,
  );

  constructor() {
    // Has to be called during construction, because it injects its services and ends with this
    // component.
    reactToLegacyMessages();
    inject(UserPrompts).run().pipe(takeUntilDestroyed()).subscribe();
    const follow = injectFollow();
    // Covers sign-outs that didn't start in this menu.
    follow(LogoutSuccess, () => this.logout());
    // Whoever leaves the sign-in page early has a session, but the page wasn't there to load the profile.
    if (this.isUnknown()) this.load();
    const messages = inject(MessageService);
    // An effect first runs after the constructor, so it sees the state that load() has left. A
    // retry that sets loading and ends without a profile turns isUnknown off and on again, which
    // shows the message once more.
    effect(() => {
      if (this.isUnknown()) void messages.show(this.unknownMessage);
    });
  }

  protected load(): void {
    this.store.dispatch(new CheckSession());
  }

  protected async inviteMembers(): Promise<void> {
    (await this.getOrganizationDialogs()).openAddUserDialog();
  }

  protected async openAbout(): Promise<void> {
    // Both parts load side by side, and other dialogs are closed only when both have arrived. If a
    // load fails, whatever was open stays open.
    const [dialogs, { AboutDialogComponent }] = await Promise.all([
      this.getDialogs(),
      import("../dialogs/about-dialog.component"),
    ]);
    dialogs.closeAll();
    dialogs.openCustom(AboutDialogComponent, { id: DialogId.AboutDialog, width: "640px" });
  }

  /** The sign-in page ends the session. */
  protected logout(): void {
    void this.router.navigateByUrl("/login");
  }
}
