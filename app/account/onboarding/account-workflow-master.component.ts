/*
 * Draws the frame around the onboarding steps and shows the active one in its router outlet, with
 * the login art beside it on wide screens. The `returnTo` query parameter passes through
 * `toInsideAddress` and decides whether a Back button appears. The frame requests the profile when
 * it is created, then watches the profile and the loading flag in the store to decide whether the
 * notice about a missing profile stands above the step.
 */
import { Component, computed, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { ActivatedRoute, Router, RouterOutlet } from "@angular/router";
import { GetUserProfile } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { LoginArtComponent } from "@app/auth/login/login-art.component";
import { toInsideAddress } from "@app/auth/return-address";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store, select } from "@ngxs/store";
import { ProfileMissingComponent } from "../ui/profile-missing.component";

/** The frame of the steps that set up a new account. */
@Component({
  selector: "app-account-workflow-master",
  imports: [ButtonComponent, IconComponent, LoginArtComponent, ProfileMissingComponent, RouterOutlet],
  template: `
    <app-login-art class="sticky top-0 hidden h-svh w-1/2 min-[960px]:block" />
    <main class="relative flex min-w-0 flex-1 flex-col items-center px-4">
      @if (returnTo(); as url) {
        <button
          type="button"
          class="absolute start-2 top-2"
          app-button
          buttonType="ghost"
          buttonSize="lg"
          (click)="goBack(url)"
        >
          <app-icon class="rtl:-scale-x-100" icon="arrow-left" />
          <ng-container i18n>Back</ng-container>
        </button>
      }
      <div class="w-[424px] max-w-full pt-16 pb-10 min-[600px]:my-auto min-[600px]:pb-16">
        @if (isProfileMissing()) {
          <app-profile-missing />
        }
        <router-outlet />
      </div>
    </main>
  `,
  host: { class: "theme-light flex min-h-svh bg-surface text-sm text-ink" },
})
export class AccountWorkflowMasterComponent {
  private readonly router = inject(Router);
  /**
   * `queryParamMap` emits as soon as it is subscribed to, which `requireSync` relies on; the
   * signal therefore has a value from the start and its type leaves out undefined.
   */
  private readonly params = toSignal(inject(ActivatedRoute).queryParamMap, { requireSync: true });

  /** Empty unless the parameter names a page of this application. */
  protected readonly returnTo = computed(() => {
    const given = this.params().get("returnTo");
    const url = toInsideAddress(this.router, given);
    // A result of "/" counts only if the parameter itself was "/". If the parameter is absent and
    // the result is "/", this gives an empty text and no Back button.
    return url === "/" && given !== "/" ? "" : url;
  });

  private readonly profile = select(AuthState.getUserProfile);
  /**
   * While this is true the notice is held back, so it doesn't flash up before the profile arrives.
   */
  private readonly loading = select(AuthState.getLoading);
  /** Most steps stay empty without the profile. */
  protected readonly isProfileMissing = computed(() => !this.profile() && !this.loading());

  constructor() {
    inject(Store).dispatch(new GetUserProfile());
  }

  protected goBack(url: string): void {
    void this.router.navigateByUrl(url);
  }
}
