/*
 * Lays out the account pages, with the navigation beside the router outlet when the window is wide
 * enough, and watches the profile for a required verification. The first profile that needs one
 * opens a dialog. Confirming it leads to the verification page, any other outcome to the root URL.
 * The watch starts in the constructor and ends with the component.
 */
import { Component, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Router, RouterOutlet } from "@angular/router";
import { AuthRoutingService } from "@app/auth/auth-routing.service";
import { AuthState } from "@app/auth/auth.state";
import type { UserProfile } from "@app/core/records/auth.records";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { Store } from "@ngxs/store";
import { type Observable, filter, switchMap, take } from "rxjs";
import { AccountNavComponent } from "./account-nav.component";
import { injectIsBelow } from "./inject-breakpoint";

/**
 * Only an explicit `true` counts. A profile that is still null or has no verification record
 * doesn't pass, so the check goes on waiting.
 */
const isVerificationRequired = (profile: UserProfile | null | undefined) =>
  profile?.account_verification?.verification_required === true;

/** The frame of the account pages. Sends users whose e-mail address is not verified to the verification. */
@Component({
  selector: "app-account-master",
  imports: [AccountNavComponent, RouterOutlet],
  template: `
    <div class="mx-auto flex min-h-[calc(100svh-56px)]" [class]="fullWidth() ? 'px-4' : 'max-w-[900px]'">
      @if (!fullWidth()) {
        <div class="w-40 shrink-0 border-e border-line">
          <app-account-nav class="sticky top-[calc(56px+var(--notices,0px))] block pt-5" />
        </div>
      }
      <div class="min-w-0 flex-1" [class]="fullWidth() ? 'py-6' : 'py-8 ps-10'">
        <h1 class="sr-only" i18n>Account</h1>
        <router-outlet />
      </div>
    </div>
  `,
  host: { class: "theme-light block bg-surface text-sm text-ink" },
})
export class AccountMasterComponent {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly dialogService = inject(DialogService);
  private readonly authRouting = inject(AuthRoutingService);
  /**
   * When true, the navigation column is left out and the pages take the whole width.
   */
  protected readonly fullWidth = injectIsBelow(HorizontalBreakpoint.Large);

  constructor() {
    // Has to run in the constructor, because `takeUntilDestroyed()` without an argument needs an
    // injection context.
    this.initProfileCheck();
  }

  private initProfileCheck(): void {
    // `filter` stands before `take(1)` so that an early null profile doesn't use up the single
    // pass: null, then a profile to verify, opens one dialog, and later profiles open none.
    // `takeUntilDestroyed` comes last so that it also ends the wait for the dialog.
    this.store
      .select(AuthState.getUserProfile)
      .pipe(
        filter(isVerificationRequired),
        take(1),
        switchMap(() => this.openVerifyConfirmDialog()),
        takeUntilDestroyed(),
      )
      .subscribe((confirmed) => {
        // Read again, because the profile may have changed or gone while the dialog was open;
        // without one there is no address to verify.
        const profile = this.store.selectSnapshot(AuthState.getUserProfile);
        if (!confirmed || !profile) return void this.router.navigateByUrl("/");
        this.authRouting.navigateToVerifyAccount(profile.email, profile.account_verification?.verification_jwt ?? "");
      });
  }

  private openVerifyConfirmDialog(): Observable<boolean | undefined> {
    return this.dialogService.openConfirmDialog({
      maxWidth: "480px",
      data: {
        titleText: $localize`Verify your email`,
        bodyText: $localize`Before you can make changes to your account, we need to verify your email address. Please log out and log back in to complete the verification process.`,
        confirmText: $localize`Log Out`,
        confirmColor: "warn",
      },
    }).closed;
  }
}
