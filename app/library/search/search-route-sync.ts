import { DestroyRef, Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute, type Params, Router } from "@angular/router";
import { AuthState } from "@app/auth/auth.state";
import type { SearchConfig } from "@app/bookmarks/search/search.records";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { asapScheduler, auditTime, combineLatest, distinctUntilChanged, filter, map } from "rxjs";
import { GalleryActions } from "../state/gallery.actions";
import { GalleryState } from "../state/gallery.state";
import { isSameSearch } from "../state/same-search";
import {
  type SearchSettings,
  getSearchOptionsFromRoute,
  getStudioSearchConfigFromEmptyRoute,
  getStudioSearchConfigFromRoute,
  getVondSearchConfigFromRoute,
  toQueryParams,
} from "./search-route";

interface Search {
  config: SearchConfig;
  params: Params;
}

/** Keeps the gallery state and the URL in step, in both directions, while the search page lives. */
@Injectable()
export class SearchRouteSync {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly destroyRef = inject(DestroyRef);

  /** The search that the URL stands for. Only a state that differs from it is written, so Back keeps Forward alive. */
  private routed?: Search;

  initSearch(settings: SearchSettings): void {
    const profile = combineLatest([
      this.store.select(AuthState.getProfile),
      this.store.select(AuthState.getLoading),
    ]).pipe(
      // A profile that couldn't be loaded keeps nobody from the models.
      filter(([profile, isLoading]) => !!profile || !isLoading),
      map(([profile]) => profile),
      distinctUntilChanged(),
    );
    combineLatest([this.route.queryParams, profile])
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(([{ lang: _lang, ...params }, profile]) => {
        if (this.routed && deepEqual(params, this.routed.params)) return;
        const standard = getStudioSearchConfigFromEmptyRoute(
          settings.contentType,
          profile?.data.organizations?.[0]?.id,
        );
        const named = Object.keys(params).length
          ? (getVondSearchConfigFromRoute(params) ?? getStudioSearchConfigFromRoute(params))
          : standard;
        // An unknown type keeps the search; with none yet, the page would load for ever.
        const config = named ?? this.routed?.config ?? standard;
        const options = getSearchOptionsFromRoute(params, settings);
        const search = { config, params: toQueryParams(config, options.sortBy) };
        if (deepEqual(search.params, this.routed?.params)) return;
        this.routed = search;
        this.store.dispatch([new GalleryActions.SetSearchOptions(options), new GalleryActions.SetSearchConfig(config)]);
      });
  }

  keepRouteUpdated(): void {
    combineLatest([this.store.select(GalleryState.getSearchConfig), this.store.select(GalleryState.getSort)])
      // Configuration and options are often set one after the other: together they are one step of the history.
      .pipe(auditTime(0, asapScheduler), takeUntilDestroyed(this.destroyRef))
      .subscribe(([config, sortBy]) => {
        const previous = this.routed;
        if (!config || !previous) return;
        const params = toQueryParams(config, sortBy);
        if (deepEqual(params, previous.params)) return;
        this.routed = { config, params };
        const replaceUrl = isSameSearch({ ...config, query: "" }, { ...previous.config, query: "" });
        void this.router.navigate([], { relativeTo: this.route, queryParams: params, replaceUrl });
      });
  }
}
