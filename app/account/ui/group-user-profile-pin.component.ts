/*
 * Shows sign-up and sign-in actions while the session belongs to an organization, and nothing
 * otherwise. Two store signals drive it: the profile decides whether anything appears, the
 * breakpoint whether the actions stand side by side or in a menu behind one icon. Both layouts
 * call the same two methods, which turn the current profile into a URL and navigate there.
 */
import { Component, computed, inject } from "@angular/core";
import { MatMenuModule } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { Router } from "@angular/router";
import { SessionType } from "@app/core/records/auth.records";
import { AuthState } from "@app/auth/auth.state";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { getLoginUrl, getSignUpUrl } from "@app/core/environment/support-links";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";

/** Offers a user who signed in through a group an account of their own. */
@Component({
  selector: "app-group-user-profile-pin",
  imports: [ButtonComponent, IconComponent, MatMenuModule, MatTooltip],
  template: `
    @if (isGroup()) {
      @if (isNarrow()) {
        <button
          type="button"
          app-button
          buttonType="secondary"
          buttonTheme="dark"
          square
          matTooltip="Account Options"
          i18n-matTooltip
          aria-label="Account Options"
          i18n-aria-label
          [matMenuTriggerFor]="menu"
        >
          <app-icon icon="user" />
        </button>
        <mat-menu #menu="matMenu" class="mt-2" xPosition="before">
          <button mat-menu-item type="button" (click)="createAccount()" i18n>Create Account</button>
          <button mat-menu-item type="button" (click)="signIn()" i18n>Sign In</button>
        </mat-menu>
      } @else {
        <div class="flex gap-2">
          <button type="button" app-button buttonType="primary" buttonTheme="dark" (click)="createAccount()" i18n>
            Create Account
          </button>
          <button type="button" app-button buttonType="secondary" buttonTheme="dark" (click)="signIn()" i18n>
            Sign In
          </button>
        </div>
      }
    }
  `,
})
export class GroupUserProfilePinComponent {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly breakpoint = this.store.selectSignal(BreakpointState.getHorizontalBreakpoint);
  private readonly profile = this.store.selectSignal(AuthState.getProfile);

  /**
   * False while there is no profile, so the buttons don't flash up before the session is known.
   */
  protected readonly isGroup = computed(() => this.profile()?.type === SessionType.Organization);
  /**
   * Medium itself still counts as narrow, unlike in `injectIsBelow`, which excludes its limit. A
   * width not yet measured counts as the smallest, so the menu comes first. The comparison relies
   * on breakpoint values that grow with the width.
   */
  protected readonly isNarrow = computed(
    () => (this.breakpoint() ?? HorizontalBreakpoint.XSmall) <= HorizontalBreakpoint.Medium,
  );

  protected createAccount(): void {
    // The profile is read at the click, so the URL fits the session of that moment. `void` marks
    // the navigation's promise as deliberately not awaited.
    void this.router.navigateByUrl(getSignUpUrl(this.profile()));
  }

  protected signIn(): void {
    void this.router.navigateByUrl(getLoginUrl(this.profile()));
  }
}
