/*
 * Connects the gallery with the URL, the bulk actions and the refreshing of results for one route,
 * whose settings choose the application and the content type. The constructor's order matters: it
 * empties the shared gallery state, reads the search from the URL, starts writing changes back,
 * and then creates the helpers that watch the state. The four providers belong to this component,
 * so each page gets its own and their subscriptions end with it. Events of the gallery go straight
 * from the template to the bulk actions or to the bookmark service.
 */
import { Component, type OnDestroy, computed, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import { AuthState } from "@app/auth/auth.state";
import { Application } from "@app/core/environment/application";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { SessionType } from "@app/core/records/auth.records";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { BookmarkActionService } from "@app/publish/bookmark-action.service";
import { GetEligibleJoinOrganizations } from "@app/teams/users.actions";
import { UsersState } from "@app/teams/users.state";
import { Store, select } from "@ngxs/store";
import { combineLatest, filter } from "rxjs";
import { GalleryContainerComponent } from "../gallery/gallery-container.component";
import { GalleryActions } from "../state/gallery.actions";
import { GalleryState } from "../state/gallery.state";
import { SearchAnnouncer } from "./search-announcer";
import { SearchBulkActions } from "./search-bulk-actions";
import { SearchRefresher } from "./search-refresher";
import type { SearchSettings } from "./search-route";
import { SearchRouteSync } from "./search-route-sync";

/** The page of the library, of the user's own models, and of the internal directories. */
@Component({
  selector: "app-search-page",
  imports: [GalleryContainerComponent],
  template: `
    <app-gallery-container
      [application]="settings.application"
      [contentType]="settings.contentType"
      [actionMode]="actionMode()"
      [showSourcePicker]="showSourcePicker"
      (bulkAction)="bulkActions.handleBulkAction($event)"
      (selectBookmark)="bookmarkActionsService.view($event)"
    />
  `,
  host: { class: "block h-full" },
  providers: [SearchAnnouncer, SearchBulkActions, SearchRefresher, SearchRouteSync],
})
export class SearchPageComponent implements OnDestroy {
  private readonly store = inject(Store);
  private readonly isSelecting = select(GalleryState.getBulkActionsActive);

  /**
   * The cast isn't checked at run time: a route that shows this page has to carry `settings` in
   * its data. The field stands before showSourcePicker, whose initializer reads it.
   */
  protected readonly settings = inject(ActivatedRoute).snapshot.data["settings"] as SearchSettings;
  protected readonly showSourcePicker = this.settings.application === Application.Vond;
  protected readonly bookmarkActionsService = inject(BookmarkActionService);
  /**
   * Filled in the constructor, because a field initializer would run before the reset and
   * subscribe to the state that is about to be thrown away.
   */
  protected readonly bulkActions: SearchBulkActions;
  protected readonly actionMode = computed(() =>
    this.isSelecting() ? GalleryActionMode.Check : GalleryActionMode.Explore,
  );

  constructor() {
    // The studio's dialogs use the same state, and leave their search in it.
    this.store.dispatch(new GalleryActions.Reset());
    // initSearch has to run for the URL to be written at all: keepRouteUpdated ignores the state
    // until a search has been read from the route.
    const sync = inject(SearchRouteSync);
    sync.initSearch(this.settings);
    sync.keepRouteUpdated();
    this.updateSidenavEnabled();
    this.bulkActions = inject(SearchBulkActions);
    // Nobody calls these two. A provider is created when it is first injected, so without these
    // lines neither would exist.
    inject(SearchAnnouncer);
    inject(SearchRefresher);
  }

  ngOnDestroy(): void {
    this.store.dispatch(new GalleryActions.Reset());
  }

  /** A user without a team has nothing to navigate, unless there is a team to join. */
  private updateSidenavEnabled(): void {
    if (this.settings.application !== Application.Studio || this.settings.contentType !== "bookmark") return;
    const { store } = this;
    const storage = inject(StorageService);
    // Both keys must hold "true". They are read once, so a change in storage while the page is
    // open has no effect here.
    const isDealtWith = [LocalStorageKey.UserJoinPromptSeen, LocalStorageKey.UserJoinNotificationInteracted].every(
      (key) => storage.getLocalItem(key) === "true",
    );
    // For a private user who hasn't dealt with the prompt, an empty list turns the sidenav off, a
    // list with one team leaves it, and a list that isn't loaded yet waits for the next value.
    combineLatest([store.select(AuthState.isPrivateUser), store.select(UsersState.getEligibleOrganizations)])
      .pipe(
        filter(([isPrivate, eligible]) => isPrivate && (isDealtWith || eligible?.length === 0)),
        takeUntilDestroyed(),
      )
      .subscribe(() =>
        store.dispatch(
          new GalleryActions.SetSidenav({ ...store.selectSnapshot(GalleryState.getSidenav), enabled: false }),
        ),
      );
    const isUser = store.selectSnapshot(AuthState.getUserSessionType) === SessionType.User;
    // Asks for the teams only if the answer can matter. An empty list is truthy, so a result that
    // is already there isn't fetched again.
    if (isUser && !isDealtWith && !store.selectSnapshot(UsersState.getEligibleOrganizations)) {
      store.dispatch(new GetEligibleJoinOrganizations());
    }
  }
}
