/*
 * Maps the first part of an address to the area that shows it. Short redirects come first, then
 * the areas, each fetched by a dynamic import, and the catch-all stands last because it matches
 * everything. Guards run as canMatch, so a refused area's code isn't loaded.
 */
import { inject } from "@angular/core";
import type { CanMatchFn, Routes } from "@angular/router";
import { AuthGuard } from "@app/auth/auth.guard";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { ServiceUnavailableComponent } from "../frame/service-unavailable.component";
import { widgetEntryRoutes } from "@app/publish/widget-page/widget-entry.routes";
import { addressOf, outsideFrame } from "./framed-viewer";

/**
 * Read once when the module loads, so the redirects below are fixed from then on. The empty
 * address leads to "/explore" in the studio and to "/results/modules" elsewhere.
 */
const isStudio = environment.application === Application.Studio;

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
    canMatch: [outsideFrame],
    // When a canMatch guard answers false, the router goes on to the later entries and may end at
    // "**".
    loadChildren: () => import("@app/account/account.routes").then((file) => file.AccountModule),
  },
  {
    path: "login",
    canMatch: [outsideFrame],
    // Has no signedIn, as visitors must get here before they have a session.
    loadChildren: () => import("@app/auth/login.routes").then((file) => file.loginRoutes),
  },
  {
    path: "results",
    canMatch: [outsideFrame, signedIn],
    loadChildren: () => import("@app/library/search/results.routes").then((file) => file.resultsRoutes),
  },
  {
    path: "explore",
    canMatch: [outsideFrame, signedIn],
    // The redirect of "explore/search" has to stay above this entry, whose path matches the same
    // addresses by prefix.
    loadChildren: () => import("@app/library/explore/explore.routes").then((file) => file.exploreRoutes),
  },
  {
    path: "studio",
    canMatch: [outsideFrame, signedIn],
    loadChildren: () => import("@app/studio/workspace/studio.routes").then((file) => file.studioRoutes),
  },
  { path: "view", loadChildren: () => import("@app/viewer/page/view.routes").then((file) => file.viewRoutes) },
  ...widgetEntryRoutes,
  {
    path: "edit",
    // The widget entries are spread in before this one, so one of them with the same path would
    // win.
    loadChildren: () => import("@app/studio/editors/legacy/edit.module").then((file) => file.EditModule),
  },
  {
    path: "service-unavailable",
    // Not lazy: it has to show when no chunk can be fetched.
    component: ServiceUnavailableComponent,
  },
  { path: "**", loadComponent: () => import("../frame/not-found.component").then((file) => file.NotFoundComponent) },
];
