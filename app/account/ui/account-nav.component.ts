/*
 * Lists the links between the account pages and highlights the one whose route is active. The
 * entries are computed with a `shown` flag and filtered by it, and the template appends each path
 * to `/account`. The router's active state drives both the highlight and `aria-current`.
 */
import { Component, computed } from "@angular/core";
import { RouterLink, RouterLinkActive } from "@angular/router";
import { Deploy } from "@app/core/environment/deploy";
import { environment } from "@app/core/environment/environment";
import { OrganizationsState } from "@app/teams/organizations.state";
import {
  NavigationListContainerComponent,
  NavigationListItemComponent,
} from "@app/ui/containers/navigation-list.component";
import { IconComponent } from "@app/ui/icon.component";
import { select } from "@ngxs/store";

/** The links between the account pages. */
@Component({
  selector: "app-account-nav",
  imports: [IconComponent, NavigationListContainerComponent, NavigationListItemComponent, RouterLink, RouterLinkActive],
  template: `
    <nav aria-label="Account" i18n-aria-label>
      <app-navigation-list-container>
        @for (link of links(); track link.path) {
          <a
            #active="routerLinkActive"
            app-navigation-list-item
            routerLinkActive
            ariaCurrentWhenActive="page"
            [routerLink]="['/account', link.path]"
            [selected]="active.isActive"
          >
            <app-icon class="-me-1 w-5 shrink-0 text-center" [icon]="link.icon" />
            {{ link.label }}
          </a>
        }
      </app-navigation-list-container>
    </nav>
  `,
})
export class AccountNavComponent {
  /**
   * A signal, so the VR link comes and goes with the organization while the page is open.
   */
  private readonly hasOrganization = select(OrganizationsState.hasOrganization);
  /**
   * Evaluated once per component, as the deployment doesn't come from a signal.
   */
  private readonly enableInternalRoute = environment.deploy !== Deploy.Production;

  /**
   * In production without an organization, the links are Account, Team and Settings. The template
   * tracks them by `path`, so paths must be unique; existing links then keep their elements when
   * the list is computed again.
   */
  protected readonly links = computed(() =>
    [
      { label: $localize`Account`, icon: "user-circle", path: "profile", shown: true },
      { label: $localize`Team`, icon: "user-friends", path: "team", shown: true },
      { label: $localize`VR`, icon: "vr-cardboard", path: "vr", shown: this.hasOrganization() },
      { label: $localize`Settings`, icon: "cog", path: "settings", shown: true },
      { label: $localize`Internal`, icon: "screwdriver-wrench", path: "internal", shown: this.enableInternalRoute },
    ].filter(({ shown }) => shown),
  );
}
