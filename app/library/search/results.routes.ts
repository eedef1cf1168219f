/*
 * Defines the result pages, which share one page component and differ by path. The resolver turns
 * the matched path into the page's settings.
 */
import type { ResolveFn, Route, Routes } from "@angular/router";
import { environment } from "@app/core/environment/environment";
import { SiteHeaderType } from "@app/core/view/site-frame.records";
import { MasterComponent } from "@app/shell/frame/master.component";
import { ModulesState } from "@app/story/modules/modules.state";
import { provideStates } from "@ngxs/store";
import type { GalleryContentType } from "../state/gallery.records";
import { SearchPageComponent } from "./search-page.component";
import type { SearchSettings } from "./search-route";

/**
 * Keyed by route path, so a new page below needs an entry here or its content type is undefined.
 */
const contentTypes: Record<string, GalleryContentType> = {
  modules: "module",
  bookmarks: "bookmark",
  internal: "internal",
};

/**
 * For the path "modules" the content type is "module". The assertions rely on use in routes that
 * have a path.
 */
export const SearchSettingsResolver: ResolveFn<SearchSettings> = ({ routeConfig }) => ({
  application: environment.application,
  contentType: contentTypes[routeConfig!.path!],
});

const page: Route = { component: SearchPageComponent, resolve: { settings: SearchSettingsResolver } };

/**
 * The redirect needs the full match, since an empty path is a prefix of every address.
 */
export const resultsRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    providers: [provideStates([ModulesState])],
    data: { siteHeaderType: SiteHeaderType.Search, fixedHeight: true, overflowFix: true },
    children: [
      { path: "", pathMatch: "full", redirectTo: "modules" },
      { ...page, path: "modules", data: { title: $localize`Explore` } },
      { ...page, path: "bookmarks", data: { title: $localize`My Library` } },
      { ...page, path: "internal" },
    ],
  },
];
