/*
 * Keeps the search field and the query in the gallery state in step, in both directions. Typing
 * reaches the state after a pause, as a copy of the current configuration with the new query; a
 * configuration set elsewhere writes its query back into the field. Both directions compare before
 * they write, which ends the loop between them. The header starts no search of its own, and it
 * passes sort and bulk choices on to its host as outputs.
 */
import { Component, computed, inject, output } from "@angular/core";
import { takeUntilDestroyed, toSignal } from "@angular/core/rxjs-interop";
import { NonNullableFormBuilder, ReactiveFormsModule } from "@angular/forms";
import { Router } from "@angular/router";
import { LocalesComponent } from "@app/auth/locales.component";
import type { SortOption } from "@app/bookmarks/search/search.records";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { Store, select } from "@ngxs/store";
import { debounceTime, distinctUntilChanged } from "rxjs";
import type { BulkActionEvent } from "../bulk/bulk-action";
import { GalleryBulkActionsComponent } from "../bulk/gallery-bulk-actions.component";
import { ResultCountComponent } from "../categories/result-count.component";
import { SortComponent } from "../search/sort.component";
import { GalleryActions } from "../state/gallery.actions";
import { GalleryState } from "../state/gallery.state";
import { isSameSearch } from "../state/same-search";
import { selectSearchTitle } from "../state/search-title";
import { GallerySearchFieldComponent } from "./gallery-search-field.component";
import { GalleryViewModeComponent } from "./gallery-view-mode.component";

/**
 * Milliseconds of quiet before typed text becomes the query: keys at 0, 200 and 400 ms set it
 * once, at 1000 ms.
 */
const TYPING_PAUSE = 600;

/** The row over the results: search bar, language, sort order, and the view or bulk menu. */
@Component({
  selector: "app-gallery-header",
  imports: [
    GalleryBulkActionsComponent,
    GallerySearchFieldComponent,
    GalleryViewModeComponent,
    LocalesComponent,
    ReactiveFormsModule,
    ResultCountComponent,
    SortComponent,
  ],
  template: `
    <form class="h-11 min-w-0" role="search" [class]="isWide() ? 'max-w-100 flex-1' : 'basis-full'" [formGroup]="form">
      @if (title()) {
        <app-gallery-search-field
          formControlName="query"
          [mode]="isWide() ? 'desktop' : 'mobile'"
          [placeholder]="placeholder()"
          [hasFilters]="hasFilters()"
          [aiSearch]="isExplore"
          (clearClicked)="handleClearQuery()"
          (filtersClicked)="handleToggleFilters()"
        />
      }
    </form>
    @if (!isWide()) {
      <app-result-count class="text-ink-muted" />
    }
    <div class="ms-auto flex items-center max-[960px]:-me-4">
      @if (isExplore) {
        <app-locales buttonSize="lg" buttonTheme="light" buttonType="ghost" localeFormat="lang" />
      }
      <app-sort
        buttonSize="lg"
        sortLabel="Sort Models"
        i18n-sortLabel
        [sort]="sort().label ? sort() : null"
        [sortOptions]="sortOptions()"
        (sortChange)="handleSortClick($event)"
      />
      @if (isWide()) {
        @if (bulkActionsActive() && bulkActionsAvailable()) {
          <app-gallery-bulk-actions class="ms-2" (bulkAction)="bulkAction.emit($event)" />
        } @else {
          <app-gallery-view-mode />
        }
      }
    </div>
  `,
  host: { class: "flex items-center gap-y-1 min-[960px]:gap-x-2", "[class.flex-wrap]": "!isWide()" },
})
export class GalleryHeaderComponent {
  readonly bulkAction = output<BulkActionEvent>();
  readonly sortChange = output<SortOption>();

  private readonly store = inject(Store);
  private readonly breakpoint = select(BreakpointState.getHorizontalBreakpoint);

  protected readonly form = inject(NonNullableFormBuilder).group({ query: "" });
  /**
   * Read once, when the header is created; a later navigation that keeps this instance does not
   * change it.
   */
  protected readonly isExplore = inject(Router).url.startsWith("/results/modules");
  /**
   * An unknown breakpoint counts as 0.
   */
  protected readonly isWide = computed(() => (this.breakpoint() ?? 0) >= HorizontalBreakpoint.Large);
  protected readonly title = toSignal(selectSearchTitle(this.store));
  /**
   * The ":title:" part names the placeholder for translators and is not shown.
   */
  protected readonly placeholder = computed(() => $localize`Search ${this.title()}:title:`);
  protected readonly sort = select(GalleryState.getSort);
  protected readonly sortOptions = select(GalleryState.getSortOptions);
  protected readonly hasFilters = select(GalleryState.getHasFilters);
  protected readonly bulkActionsActive = select(GalleryState.getBulkActionsActive);
  protected readonly bulkActionsAvailable = select(GalleryState.getBulkActionsAvailable);

  /**
   * Both observers must be started here, because their takeUntilDestroyed() takes no argument and
   * so needs the injection context.
   */
  constructor() {
    this.observeSearchInput();
    this.observeSearchQuery();
  }

  /**
   * Setting the form alone would clear the query only after the typing pause, so the state is
   * updated directly as well. The delayed change then finds the query already empty and dispatches
   * nothing.
   */
  handleClearQuery(): void {
    this.form.setValue({ query: "" });
    this.setQuery("");
  }

  /**
   * Reads the flag from the state at the time of the click and sends its opposite.
   */
  handleToggleFilters(): void {
    const show = !this.store.selectSnapshot(GalleryState.getShowFilters);
    // The second argument is true up to and including the Small breakpoint, and also while the
    // breakpoint is unknown.
    this.store.dispatch(new GalleryActions.ShowFilters(show, (this.breakpoint() ?? 0) <= HorizontalBreakpoint.Small));
  }

  handleSortClick(option: SortOption): void {
    this.sortChange.emit(option);
  }

  /**
   * The default covers the type of valueChanges, in which each control is optional because
   * disabled ones are left out.
   */
  private observeSearchInput(): void {
    this.form.valueChanges
      .pipe(debounceTime(TYPING_PAUSE), takeUntilDestroyed())
      .subscribe(({ query = "" }) => this.setQuery(query));
  }

  /** Only a different search writes into the field: the echo of the user's own would undo what was typed since. */
  private observeSearchQuery(): void {
    const { query } = this.form.controls;
    // The state's present configuration arrives on subscribing, so the field starts with its
    // query. Writing to the field also fires valueChanges, but setQuery() later finds both sides
    // equal and stops there.
    this.store
      .select(GalleryState.getSearchConfig)
      .pipe(distinctUntilChanged(isSameSearch), takeUntilDestroyed())
      .subscribe((config) => config && config.query !== query.value && query.setValue(config.query));
  }

  /**
   * Without a configuration there is nothing to search in, so the text stays in the field alone.
   * An unchanged query is dropped too, and the rest of the configuration is copied as it is.
   */
  private setQuery(query: string): void {
    const config = this.store.selectSnapshot(GalleryState.getSearchConfig);
    if (config && config.query !== query) this.store.dispatch(new GalleryActions.SetSearchConfig({ ...config, query }));
  }
}
