/*
 * Draws the main links as tabs, hidden once the window is 960px wide. `routerLinkActive` names no
 * class here: it serves `ariaCurrentWhenActive`, which sets `aria-current` on the active link, and
 * the white text depends on that attribute.
 */
import { Component } from "@angular/core";
import { RouterLink, RouterLinkActive } from "@angular/router";
import { IconComponent } from "@app/ui/icon.component";

/** The tab bar of phones and tablets. */
@Component({
  selector: "app-site-footer",
  imports: [IconComponent, RouterLink, RouterLinkActive],
  template: `
    <nav class="flex h-14 bg-gray-900 min-[960px]:hidden" aria-label="Main" i18n-aria-label>
      @for (link of links; track link.url) {
        <a
          class="flex flex-1 flex-col items-center justify-center gap-1 text-2xs font-medium text-gray-300 -outline-offset-4 outline-white aria-[current]:text-white"
          routerLinkActive
          ariaCurrentWhenActive="page"
          [routerLink]="link.url"
        >
          <app-icon class="text-xl leading-none" [icon]="link.icon" />
          {{ link.label }}
        </a>
      }
    </nav>
  `,
})
export class SiteFooterComponent {
  /**
   * The URLs are also the `track` keys, so they must differ. A link counts as active below its own
   * path too: `/explore/x` would mark Home.
   */
  protected readonly links = [
    { url: "/explore", icon: "home-lg-alt", label: $localize`Home` },
    { url: "/results/modules", icon: "search", label: $localize`Explore` },
    { url: "/results/bookmarks", icon: "list-ul", label: $localize`My Library` },
  ];
}
