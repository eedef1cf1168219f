import { inject } from "@angular/core";
import { type CanMatchFn, type PartialMatchRouteSnapshot, Router, type Routes, type UrlSegment } from "@angular/router";
import { AuthGuard } from "@app/auth/auth.guard";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { ServiceUnavailableComponent } from "../frame/service-unavailable.component";
import { widgetEntryRoutes } from "@app/publish/widget-page/widget-entry.routes";
import { NEVER } from "rxjs";

const isStudio = environment.application === Application.Studio;

/** The area whose page the browser loaded; read before the router changes the address. */
const loadedArea = location.pathname.split("/")[1];

function addressOf(segments: UrlSegment[], { queryParams, fragment }: PartialMatchRouteSnapshot): string {
  const router = inject(Router);
  const path = ["/", ...segments.map((segment) => segment.path)];
  return router.serializeUrl(router.createUrlTree(path, { queryParams, fragment: fragment ?? undefined }));
}

/**
 * In a frame each area is a page load of its own: any site may frame the viewer, but not the pages of an account, and
 * browsers check that only when they load a page.
 */
const loadedInFrame: CanMatchFn = ({ path }, segments, snapshot) => {
  if (window.parent === window || path === loadedArea) return true;
  location.assign(addressOf(segments, snapshot));
  return NEVER;
};

/** Runs the auth guard before the area's chunk is fetched. */
const signedIn: CanMatchFn = (_route, segments, snapshot) =>
  inject(AuthGuard).canActivate(snapshot, { url: addressOf(segments, snapshot) });

/** Every screen is reached through this table; the first entry that matches wins. An area's code loads on first use. */
export const routes: Routes = [
  { path: "", pathMatch: "full", redirectTo: isStudio ? "/explore" : "/results/modules" },
  { path: "dashboard", pathMatch: "full", redirectTo: isStudio ? "/results/bookmarks" : "/results/modules" },
  { path: "explore/search", redirectTo: "results/modules" },
  {
    path: "account",
    canMatch: [loadedInFrame],
    loadChildren: () => import("@app/account/account.routes").then((file) => file.AccountModule),
  },
  {
    path: "login",
    canMatch: [loadedInFrame],
    loadChildren: () => import("@app/auth/login.routes").then((file) => file.loginRoutes),
  },
  {
    path: "results",
    canMatch: [loadedInFrame, signedIn],
    loadChildren: () => import("@app/library/search/results.routes").then((file) => file.resultsRoutes),
  },
  {
    path: "explore",
    canMatch: [loadedInFrame, signedIn],
    loadChildren: () => import("@app/library/explore/explore.routes").then((file) => file.exploreRoutes),
  },
  {
    path: "studio",
    canMatch: [loadedInFrame, signedIn],
    loadChildren: () => import("@app/studio/workspace/studio.routes").then((file) => file.studioRoutes),
  },
  { path: "view", loadChildren: () => import("@app/viewer/page/view.routes").then((file) => file.viewRoutes) },
  ...widgetEntryRoutes,
  {
    path: "edit",
    loadChildren: () => import("@app/studio/editors/legacy/edit.module").then((file) => file.EditModule),
  },
  {
    path: "service-unavailable",
    // Not lazy: it has to show when no chunk can be fetched.
    component: ServiceUnavailableComponent,
  },
  { path: "**", loadComponent: () => import("../frame/not-found.component").then((file) => file.NotFoundComponent) },
];
