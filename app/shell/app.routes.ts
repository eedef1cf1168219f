/*
 * Loads the service-unavailable screen for its own path and the start page for every other, so the
 * wildcard must stay last.
 */
import type { Routes } from "@angular/router";

export const routes: Routes = [
  {
    path: "service-unavailable",
    loadComponent: () => import("./service-unavailable.component").then((file) => file.ServiceUnavailableComponent),
  },
  { path: "**", loadComponent: () => import("./start-page.component").then((file) => file.StartPageComponent) },
];
