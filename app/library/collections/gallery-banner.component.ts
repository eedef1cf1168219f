/*
 * Presents the team above its collections and works out what the current user may do there. The
 * role and the right to invite come from the auth state, the team and its logo from the
 * organizations state, and the computed flags combine them for the template. The dialogs for
 * inviting sit behind a dynamic import, apart from the gallery's own code.
 */
import { Component, computed, input } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { RouterLink } from "@angular/router";
import { AuthState } from "@app/auth/auth.state";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { RoleName } from "@app/core/records/team.records";
import { injectLazy } from "@app/core/util/lazy-service";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { select } from "@ngxs/store";

/** The team's logo or name over its collections, with the ways to its settings and to inviting members. */
@Component({
  selector: "app-gallery-banner",
  imports: [ButtonComponent, IconComponent, MatMenu, MatMenuItem, MatMenuTrigger, MatTooltip, RouterLink],
  templateUrl: "./gallery-banner.component.html",
  host: { class: "block empty:hidden" },
})
export class GalleryBannerComponent {
  readonly actionMode = input(GalleryActionMode.Explore);

  private readonly role = select(AuthState.getUserRole);
  private readonly organizationDialogs = injectLazy(
    async () => (await import("@app/account/team-pages/organization-dialogs.service")).OrganizationDialogsService,
  );

  protected readonly organization = select(OrganizationsState.getOrganization);
  protected readonly logo = select(OrganizationsState.getOrganizationLogo);
  protected readonly canInviteUsers = select(AuthState.canInviteUsers);
  protected readonly isExploring = computed(() => this.actionMode() === GalleryActionMode.Explore);
  protected readonly isAdmin = computed(() => this.role()?.role_name === RoleName.Admin);
  /**
   * An administrator has options in any case, a creator only with the right to invite, and other
   * roles have none. While the role is unknown both tests fail.
   */
  protected readonly hasOptions = computed(
    () => this.isAdmin() || (this.role()?.role_name === RoleName.Creator && this.canInviteUsers()),
  );
  /**
   * A count of 0 gives "0 members", 1 gives "1 member" and 12 gives "12 members". The strict test
   * for undefined keeps a count of 0 apart from a team that isn't there yet.
   */
  protected readonly memberCount = computed(() => {
    const count = this.organization()?.users_count;
    if (count === undefined) return "";
    return count === 1 ? $localize`1 member` : $localize`${count}:count: members`;
  });

  /**
   * The dialog opens only after the service has been loaded; if that fails, the returned promise
   * rejects.
   */
  async handleInviteTeammatesClick(): Promise<void> {
    (await this.organizationDialogs()).openAddUserDialog();
  }
}
