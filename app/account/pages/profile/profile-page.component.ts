/*
 * Puts the account sections together and loads the profile when the page is created. The store
 * decides what is visible: the sections once a profile exists, otherwise a spinner while loading
 * or a notice that the profile is missing. An effect that runs after rendering scrolls to the
 * section named in the query and repeats this when the parameter, the presence of the profile or
 * the number of apps changes.
 */
import { Component, afterRenderEffect, computed, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import { GetUserProfile } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { AccountTier } from "@app/core/environment/environment";
import { RoleName } from "@app/core/records/team.records";
import { OrganizationsState } from "@app/teams/organizations.state";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { Store, select } from "@ngxs/store";
import { TeamMembershipSectionComponent } from "../../team-pages/team-membership-section.component";
import { ProfileMissingComponent } from "../../ui/profile-missing.component";
import { AccountAppsComponent } from "./account-apps.component";
import { AccountDeleteComponent } from "./account-delete.component";
import { AccountPasswordComponent } from "./account-password.component";
import { AccountProfileComponent } from "./account-profile.component";

/** The user's account sections; the `section` parameter scrolls to one. */
@Component({
  selector: "app-profile-page",
  imports: [
    AccountAppsComponent,
    AccountDeleteComponent,
    AccountPasswordComponent,
    AccountProfileComponent,
    ProfileMissingComponent,
    SpinnerComponent,
    TeamMembershipSectionComponent,
  ],
  template: `
    @if (hasProfile()) {
      <app-account-profile id="account-profile" />
      <app-account-password id="account-password" />
      @if (isTeamMember()) {
        <app-account-team-membership />
      }
      @if (showApps()) {
        <app-account-apps id="account-developer" />
      }
      @if (!organization()) {
        <app-account-delete id="account-delete" />
      }
    } @else if (loading()) {
      <app-spinner class="w-full py-10" size="lg" color="blue" />
    } @else {
      <app-profile-missing />
    }
  `,
  host: { class: "flex flex-col gap-8 *:scroll-mt-14 *:border-line *:not-first:border-t *:not-first:pt-8" },
})
export class ProfilePageComponent {
  private readonly profile = select(AuthState.getUserProfile);
  private readonly apps = select(AuthState.getUserApps);
  /**
   * Reduced to a number so that a new list of the same length doesn't trigger another scroll.
   */
  private readonly appCount = computed(() => this.apps().length);
  private readonly userType = select(AuthState.getUserType);
  private readonly userRole = select(AuthState.getUserRole);

  protected readonly organization = select(OrganizationsState.getOrganization);
  /**
   * The template tests this before loading, so a reload that keeps the current profile in the
   * store doesn't swap the sections, and any input in them, for the spinner.
   */
  protected readonly hasProfile = computed(() => !!this.profile());
  protected readonly loading = select(AuthState.getLoading);
  protected readonly isTeamMember = computed(() => this.userType() === AccountTier.Team);
  protected readonly showApps = computed(() => {
    // Without a role the name is undefined, which matches neither case, and the apps stay hidden.
    const name = this.userRole()?.role_name;
    return name === RoleName.Creator || name === RoleName.Admin;
  });

  constructor() {
    inject(Store).dispatch(new GetUserProfile());
    this.initRoutingListeners();
  }

  private initRoutingListeners(): void {
    // The route's parameter map emits on subscription, so requireSync holds and the signal has no
    // undefined start value.
    const params = toSignal(inject(ActivatedRoute).queryParamMap, { requireSync: true });
    // The page reaches its full height only once the profile and the apps have arrived.
    afterRenderEffect((onCleanup) => {
      const section = params().get("section");
      // Read only to register the dependency, since the apps change the page's height.
      this.appCount();
      if (!this.hasProfile()) return;
      // After the router, which scrolls to the top when a navigation ends.
      const timer = setTimeout(() => this.scrollToSection(section), 100);
      // Runs before the next pass and on destruction, so when profile and apps arrive in quick
      // succession only the last scroll takes place.
      onCleanup(() => clearTimeout(timer));
    });
  }

  private scrollToSection(section: string | null): void {
    // The section "delete" leads to the element "account-delete". A missing or unknown name finds
    // no element, and the optional call then does nothing.
    document.getElementById(`account-${section}`)?.scrollIntoView();
  }
}
