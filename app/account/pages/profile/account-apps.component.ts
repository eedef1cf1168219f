/*
 * Lists the developer apps from the store in a chosen order and lets the user set or unset the
 * default one. A click on a card or its badge arrives in `handleSelectAppSelected`, which
 * dispatches the change; the new selection then comes back through the store and marks the card.
 * What the panel shows depends first on the developer account, then on whether there are apps,
 * whether loading has finished and whether it failed. Links to the developer site go through
 * `navigateToDeveloperPortal`.
 */
import { Component, computed, inject, signal } from "@angular/core";
import { MessageService } from "@app/core/events/message.service";
import { GetUserApps, GetUserAppsError, SetSelectedUserApp, SetUserApps } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import type { SortOption } from "@app/bookmarks/search/search.records";
import { sortResults } from "@app/bookmarks/search/sort-options";
import { Deploy } from "@app/core/environment/deploy";
import { environment } from "@app/core/environment/environment";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { AppPlatformType, type DeveloperApp } from "@app/core/records/auth.records";
import { injectLoadFailed } from "@app/core/events/load-failed";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { SortComponent } from "@app/library/search/sort.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { LoadFailedComponent } from "@app/ui/feedback/load-failed.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store, dispatch, select } from "@ngxs/store";
import { AccountPanelComponent } from "../../ui/account-panel.component";
import { injectIsBelow } from "../../ui/inject-breakpoint";
import { OutsideLinkDirective } from "../../ui/outside-link.directive";
import { AccountAppComponent } from "./account-app.component";

/**
 * The first entry is the initial order, so moving the entries changes what users see on opening.
 * `$localize` runs when this module is evaluated, so the translations have to be in place before
 * that.
 */
const appSortOptions: SortOption[] = [
  { label: $localize`Last Updated`, fields: ["timestamp"], ascending: false },
  { label: $localize`Name (A-Z)`, fields: ["app_name"], ascending: true },
  { label: $localize`Name (Z-A)`, fields: ["app_name"], ascending: false },
];

const sortApps = (apps: DeveloperApp[], { fields, ascending }: SortOption) => sortResults(apps, fields, ascending);

/**
 * Local and QA builds lead to the development version of the developer site, all other builds to
 * the regular one.
 */
const isDevelopment = environment.deploy === Deploy.Local || environment.deploy === Deploy.QA;

/** Lists the user's developer apps and picks the one whose key published models carry. */
@Component({
  selector: "app-account-apps",
  imports: [
    AccountAppComponent,
    AccountPanelComponent,
    AlertComponent,
    ButtonComponent,
    IconComponent,
    LoadFailedComponent,
    OutsideLinkDirective,
    SortComponent,
  ],
  template: `
    <app-account-panel label="Developer Apps" i18n-label>
      @if (profile()?.developer_account && developerSite) {
        <button panel-view-actions type="button" app-button buttonType="secondary" (click)="handleManageAppsClick()">
          <app-icon icon="external-link-alt" />
          <ng-container i18n>Manage</ng-container>
        </button>
      }
      @if (!profile()?.developer_account) {
        <p i18n>
          You must sign in on the developer site to activate access. Click
          <a
            [appOutsideLink]="developerSite"
            tabindex="0"
            (keydown.enter)="handleDeveloperActivateClick($event)"
            (click)="handleDeveloperActivateClick($event)"
            >here</a
          >
          to activate.
        </p>
      } @else if (userApps().length) {
        <p i18n>Select a default application:</p>
        <div class="my-2 flex items-center justify-between">
          <span class="text-xs font-semibold">{{ appCount() }}</span>
          <app-sort
            buttonSize="sm"
            sortLabel="Sort Apps"
            i18n-sortLabel
            [sortOptions]="sortOptions"
            [sort]="sort()"
            (sortChange)="handleSort($event)"
          />
        </div>
        @for (app of userApps(); track app.id) {
          <app-account-app
            class="mb-3"
            [app]="app"
            [compact]="compact()"
            [selected]="app.id === selectedApp()?.id"
            (appSelected)="handleSelectAppSelected($event, false)"
            (appToggleSelected)="handleSelectAppSelected($event, true)"
          />
        }
        <app-alert type="info">
          <ng-container i18n
            >All models will be published with the developer key associated with your default application.</ng-container
          >
          @if (helpUrl) {
            &ngsp;<ng-container i18n
              >Learn more about how to register an application <a [appOutsideLink]="helpUrl">here</a>.</ng-container
            >
          }
        </app-alert>
      } @else if (appsLoaded()) {
        <p>
          <ng-container i18n>You don't have any apps.</ng-container>
          @if (helpUrl) {
            &ngsp;<a [appOutsideLink]="helpUrl" i18n>What's an app?</a>
          }
        </p>
      } @else if (loadFailed()) {
        <app-load-failed (retry)="load()" />
      }
    </app-account-panel>
  `,
})
export class AccountAppsComponent {
  private readonly store = inject(Store);
  private readonly messages = inject(MessageService);
  /**
   * The apps as the store holds them; the template uses the sorted `userApps` instead.
   */
  private readonly apps = select(AuthState.getUserApps);

  protected readonly developerSite = isDevelopment
    ? outsideAddresses.developerSiteDevelopment
    : outsideAddresses.developerSite;
  protected readonly helpUrl = outsideAddresses.registerAppHelp;
  protected readonly sortOptions = appSortOptions;
  protected readonly profile = select(AuthState.getUserProfile);
  protected readonly loadFailed = injectLoadFailed(SetUserApps, GetUserAppsError);
  /**
   * A function that dispatches a `GetUserApps` on each call; the template runs it when the user
   * retries after a failure.
   */
  protected readonly load = dispatch(GetUserApps);
  /**
   * Tells an empty result from one that hasn't come yet. Without it the text about having no apps
   * would also show during loading and after a failure.
   */
  protected readonly appsLoaded = select(AuthState.getUserAppsLoaded);
  protected readonly selectedApp = select(AuthState.getSelectedUserApp);
  /**
   * Switches the cards to their tighter layout on narrow screens.
   */
  protected readonly compact = injectIsBelow(HorizontalBreakpoint.Medium);
  protected readonly sort = signal(appSortOptions[0]);
  /**
   * Sorted again whenever the apps or the chosen order change, so an app that is added or renamed
   * takes its place by itself.
   */
  protected readonly userApps = computed(() => sortApps(this.apps(), this.sort()));
  /**
   * The singular has its own message because translations can't derive it from the plural.
   * `:count:` names the placeholder that translators see. One app gives "1 app", three give "3
   * apps".
   */
  protected readonly appCount = computed(() =>
    this.apps().length === 1 ? $localize`1 app` : $localize`${this.apps().length}:count: apps`,
  );

  protected handleSelectAppSelected(app: DeveloperApp, isBadgeClick: boolean): void {
    // The platform check comes first, so an app without a web platform leads to the message
    // whichever part of the card was clicked. A missing platform list counts as having none.
    if (!app.app_platform?.some(({ type }) => type === AppPlatformType.Web)) {
      void this.messages.show($localize`Cannot assign default app. Please select a Web Widget to continue.`);
    } else if (app.id !== this.selectedApp()?.id) {
      // With app 7 as the default, a click on the card of app 9 dispatches 9. A click on the card
      // of app 7 does nothing, so selecting the default again can't unset it by accident.
      this.store.dispatch(new SetSelectedUserApp(app.id));
    } else if (isBadgeClick) {
      // Reached only from the badge of the current default. The action carries no id, in contrast
      // to the one above that names the new default.
      this.store.dispatch(new SetSelectedUserApp());
    }
  }

  protected handleDeveloperActivateClick(event: Event): void {
    // Keeps the link from opening by itself beside the window opened below. On Enter it also
    // suppresses the click the browser would derive from the key, which would otherwise run this
    // handler a second time.
    event.preventDefault();
    // The address can be absent from the configuration, in which case nothing opens. The Manage
    // button needs no such check, as it is only shown when there is an address.
    if (this.developerSite) this.navigateToDeveloperPortal();
  }

  protected handleSort(option: SortOption): void {
    // `userApps` depends on this signal, so setting it is enough to reorder the list.
    this.sort.set(option);
  }

  protected handleManageAppsClick(): void {
    this.navigateToDeveloperPortal();
  }

  private navigateToDeveloperPortal(): void {
    const credentials = this.profile()?.developer_portal_signin_credentials;
    // With sign-in credentials in the profile, the address leads to the apps page of the developer
    // site and carries them along. Without them the path is empty and the site opens at its start
    // address.
    const path = credentials ? `/account/apps?credentials=${credentials}` : "";
    // "noreferrer" also implies "noopener": the new tab gets neither the referring address nor a
    // handle to this window, and `window.open` returns null, so the result can't tell whether a
    // tab was opened.
    window.open(this.developerSite + path, "_blank", "noreferrer");
  }
}
