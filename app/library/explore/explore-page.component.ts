/*
 * Builds the home screen's data from two independent request streams, one for the user's own rows
 * and one for the platform's showcases. Each stream shows placeholders, loads, and then fills its
 * signals; undefined rows mean that loading failed, and the retry subjects start it again. The
 * private stream also reloads when bookmarks change or another user or team appears. Tiles,
 * language and layout are derived from signals beside this.
 */
import { BreakpointObserver } from "@angular/cdk/layout";
import { Component, computed, inject, signal } from "@angular/core";
import { takeUntilDestroyed, toSignal } from "@angular/core/rxjs-interop";
import { AuthState } from "@app/auth/auth.state";
import { hasPermission } from "@app/auth/permissions";
import { createMockBookmarks } from "@app/bookmarks/bookmark-placeholders";
import {
  BookmarkBulkDeleteProcessing,
  BookmarkDeleteSuccess,
  BookmarkSaved,
  CopyBookmarkSuccess,
} from "@app/bookmarks/bookmarks.actions";
import { BookmarksService } from "@app/bookmarks/bookmarks.service";
import { getCategoryGroup } from "@app/bookmarks/search/category-tree";
import { ExploreService, type Showcase } from "@app/bookmarks/search/explore.service";
import type { GroupUserProfile, UserProfile } from "@app/core/records/auth.records";
import type { Profile } from "@app/core/records/profile";
import { TeamPermission } from "@app/core/records/team.records";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { OrganizationsState } from "@app/teams/organizations.state";
import { LoadFailedComponent } from "@app/ui/feedback/load-failed.component";
import { Actions, Store, ofActionDispatched, select } from "@ngxs/store";
import {
  type Observable,
  Subject,
  catchError,
  combineLatest,
  defaultIfEmpty,
  distinctUntilChanged,
  filter,
  map,
  merge,
  of,
  startWith,
  switchMap,
  tap,
} from "rxjs";
import { BentoTileComponent } from "./bento-tile.component";
import { exploreBentos, withLanguage, withoutStudio } from "./explore-bentos";
import { ExploreHeroComponent } from "./explore-hero.component";
import { FeatureRowComponent } from "./feature-row.component";
import { FeaturedCardComponent } from "./featured-card.component";
import { FlagTovrelDirective } from "./flag-tovrel.directive";
import { GalleryCategoriesTagsComponent } from "./gallery-categories-tags.component";
import { TovrelShowcaseComponent } from "./tovrel-showcase.component";

type SignedIn = Profile<UserProfile | GroupUserProfile>;

/**
 * Ignores case and accents, so "WHAT'S NEW" matches too. It compares with the English title, so it
 * must see the title before that is replaced by the localized one.
 */
const isWhatsNew = ({ title }: Showcase) => "What's New".localeCompare(title, "en", { sensitivity: "base" }) === 0;

/** The e-mail address of a user, or the source of a group session. */
const getIdentity = ({ data }: SignedIn) => ("email" in data ? data.email : data.session_source_id);

/**
 * Compares identity only: a profile that changed in other fields still counts as the same user, so
 * it doesn't cause a reload.
 */
export const checkSameProfile = (previous: SignedIn, current: SignedIn): boolean =>
  getIdentity(previous) === getIdentity(current);

/** A request that fails, or ends without an answer, gives nothing. */
const orNothing = <T>(request: Observable<T>): Observable<T | undefined> =>
  request.pipe(
    catchError(() => of(undefined)),
    defaultIfEmpty(undefined),
  );

/** The home screen: search, the user's recent models, expert collections, promotions and the platform's showcases. */
@Component({
  selector: "app-categories",
  imports: [
    BentoTileComponent,
    ExploreHeroComponent,
    FeatureRowComponent,
    FeaturedCardComponent,
    FlagTovrelDirective,
    GalleryCategoriesTagsComponent,
    LoadFailedComponent,
    TovrelShowcaseComponent,
  ],
  templateUrl: "./explore-page.component.html",
  host: { class: "block" },
})
export class ExplorePageComponent {
  private readonly store = inject(Store);
  private readonly explore = inject(ExploreService);
  private readonly bookmarks = inject(BookmarksService);
  private readonly profile = select(AuthState.getProfile);
  private readonly organization = select(OrganizationsState.getOrganization);
  private readonly role = select(AuthState.getUserRole);
  private readonly language = select(AuthState.getUserLanguage);
  private readonly horizontalBreakpointSignal = select(BreakpointState.getHorizontalBreakpoint);

  /**
   * A breakpoint that isn't known yet counts as 0.
   */
  protected readonly isNarrow = computed(() => (this.horizontalBreakpointSignal() ?? 0) <= HorizontalBreakpoint.Medium);
  /** Nothing, as for the explore rows, when they couldn't be read. */
  protected readonly privateShowcases = signal<Showcase[] | undefined>(this.createMockShowcases(2));
  protected readonly whatsNewShowcase = signal(this.createMockShowcases(1));
  protected readonly exploreShowcase = signal<Showcase[] | undefined>(this.createMockShowcases(4));
  protected readonly privateRetries = new Subject<void>();
  protected readonly exploreRetries = new Subject<void>();
  protected readonly siteFeaturedCategories = getCategoryGroup("expert collections", this.language());
  /**
   * With requireSync the signal has a value from the start and its type excludes undefined;
   * toSignal would throw if the observer didn't emit on subscription.
   */
  protected readonly expertCollectionsLayout = toSignal(
    inject(BreakpointObserver)
      .observe("(min-width: 1280px)")
      .pipe(map(({ matches }) => (matches ? "stacked" : "collapsed"))),
    { requireSync: true },
  );
  protected readonly primaryBento = computed(() => withLanguage(exploreBentos[0], this.language()));
  /**
   * The first entry is left out because it is the primary tile. Without the edit permission the
   * studio tile itself stays, but its link to the studio goes.
   */
  protected readonly secondaryBentos = computed(() => {
    const bentos = exploreBentos.slice(1);
    return hasPermission(this.role(), TeamPermission.EditBookmarks) ? bentos : bentos.map(withoutStudio);
  });

  constructor() {
    // Must be called during construction, because inject and takeUntilDestroyed need the injection
    // context.
    this.initFeatureRows();
  }

  private initFeatureRows(): void {
    const changes = inject(Actions).pipe(
      ofActionDispatched(BookmarkSaved, BookmarkDeleteSuccess, BookmarkBulkDeleteProcessing, CopyBookmarkSuccess),
    );
    // A newer trigger cancels the request still under way, so a late answer for a former user or
    // team can't overwrite the current rows. Failures are caught inside each request; caught out
    // here, the first one would end the stream and later retries would do nothing. Rows already
    // shown stay during a reload, and only failed ones return to a placeholder.
    merge(changes, this.observeUser(), this.privateRetries)
      .pipe(
        tap(() => this.privateShowcases.update((rows) => rows ?? this.createMockShowcases(1))),
        switchMap(() => orNothing(this.bookmarks.getShowcase(this.profile(), this.organization(), this.language()))),
        takeUntilDestroyed(),
      )
      .subscribe((showcases) => {
        // Rows still marked as loading are waiting for their first answer. If that fails, they
        // must give way to undefined, or they would load forever. If a reload after a saved
        // bookmark fails, real rows are on show, and these are kept.
        const isWaiting = !!this.privateShowcases()?.some(({ loading }) => loading);
        if (showcases || isWaiting) this.privateShowcases.set(showcases);
      });
    // Starts with a value so that the first load needs no retry. The four placeholders come back
    // only after a failure, when the rows are undefined.
    this.exploreRetries
      .pipe(
        startWith(undefined),
        tap(() => this.exploreShowcase.update((rows) => rows ?? this.createMockShowcases(4))),
        switchMap(() => orNothing(this.explore.getShowcase(this.language()))),
        takeUntilDestroyed(),
      )
      .subscribe((showcases) => {
        // A failure gives an empty list here, while the explore rows become undefined, so only the
        // latter signal the failure. The copies leave the received showcases unchanged.
        this.whatsNewShowcase.set(
          showcases?.filter(isWhatsNew).map((showcase) => ({ ...showcase, title: $localize`What's New` })) ?? [],
        );
        this.exploreShowcase.set(showcases?.filter((showcase) => !isWhatsNew(showcase)));
      });
  }

  /** Emits, and shows placeholders, whenever another user or team is known. */
  private observeUser() {
    // A team member's profile can arrive before the team does. Such a profile is held back until
    // the team is known, which avoids loading the rows twice; a user with an e-mail address and no
    // teams passes at once. Placeholders are set after the duplicate check, so they replace rows
    // only when the user or team really differs: two for a user with a team, otherwise one.
    return combineLatest([
      this.store.select(AuthState.getProfile).pipe(filter(Boolean)),
      this.store.select(OrganizationsState.getOrganization),
    ]).pipe(
      filter(([{ data }, organization]) => !!organization || ("email" in data && !data.organizations?.length)),
      distinctUntilChanged((a, b) => checkSameProfile(a[0], b[0]) && a[1]?.id === b[1]?.id),
      tap(([{ data }, organization]) =>
        this.privateShowcases.set(this.createMockShowcases("email" in data && organization ? 2 : 1)),
      ),
    );
  }

  private createMockShowcases(count: number): Showcase[] {
    return this.explore.createMockShowcases(count, createMockBookmarks());
  }
}
