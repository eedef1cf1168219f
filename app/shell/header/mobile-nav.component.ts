/*
 * Drives the side navigation of narrow windows, whose open state lives in the store while the
 * highlighted section is a local signal. Router events and changes of the window's width run
 * through one subscription, which closes the panel and works out the section again from the
 * address. Escape, going back and the destruction of the component close it, too, all through the
 * same method.
 */
import { CdkTrapFocus } from "@angular/cdk/a11y";
import { BreakpointObserver } from "@angular/cdk/layout";
import { Component, DestroyRef, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Router, RouterLink } from "@angular/router";
import { closeOnBack } from "@app/core/view/cover-history";
import { SupportLinkDirective } from "@app/ui/support-link.directive";
import { LayoutActions } from "@app/viewer/page/state/layout.actions";
import { LayoutState } from "@app/viewer/page/state/layout.state";
import { Store } from "@ngxs/store";
import { merge } from "rxjs";
import { injectLazy } from "@app/core/util/lazy-service";
import {
  NavigationListContainerComponent,
  NavigationListItemComponent,
} from "@app/ui/containers/navigation-list.component";
import { NavigationPanelComponent } from "@app/ui/containers/navigation-panel.component";

type Section = "" | "explore" | "library";

/** The navigation of narrow windows, which slides in from the side. */
@Component({
  selector: "app-mobile-nav",
  imports: [
    CdkTrapFocus,
    NavigationListContainerComponent,
    NavigationListItemComponent,
    NavigationPanelComponent,
    RouterLink,
    SupportLinkDirective,
  ],
  templateUrl: "./mobile-nav.component.html",
  styleUrl: "./mobile-nav.component.css",
  host: { "(document:keydown.escape)": "close()" },
})
export class MobileNavComponent {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly getHelpDesk = injectLazy(() =>
    import("@app/account/support/zendesk.service").then((file) => file.ZendeskService),
  );

  protected readonly sidenav = this.store.selectSignal(LayoutState.getSidenav);
  protected readonly section = signal<Section>("");

  constructor() {
    // The observer also emits on subscription, so the section is set at the start, and a panel
    // that the store still holds open is closed.
    const narrow$ = inject(BreakpointObserver).observe("(max-width: 959px)");
    merge(this.router.events, narrow$)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.close();
        this.section.set(getSection(this.router.url));
      });
    // The open state is in the store and outlives this component, so without this the panel would
    // be open again when the component is next created.
    inject(DestroyRef).onDestroy(() => this.close());
    closeOnBack(
      () => this.close(),
      () => this.sidenav().open,
    );
  }

  protected close(): void {
    // Router events come several to a navigation. The check keeps them from dispatching an action
    // each while the panel is already closed.
    if (this.sidenav().open) this.store.dispatch(new LayoutActions.ToggleSidenav(false));
  }

  protected async openHelp(): Promise<void> {
    this.close();
    (await this.getHelpDesk()).showWidget();
  }

  /** The sign-in page ends the session. Ending it here, too, would sign out whoever has signed in meanwhile. */
  protected signOut(): void {
    void this.router.navigateByUrl("/login");
  }
}

/**
 * Goes by the start of the address, so "/results/modules?page=2" gives "explore", while any
 * address outside the two lists gives the empty section.
 */
function getSection(url: string): Section {
  if (url.startsWith("/results/bookmarks")) return "library";
  return url.startsWith("/results/modules") ? "explore" : "";
}
