import type { Routes } from "@angular/router";

/** The pages that published links lead to. */
export const widgetEntryRoutes: Routes = ["viewer", "tiny-viewer", "tovrel-viewer", "widgets/:name"].map((path) => ({
  path,
  loadChildren: () => import("./widget-page.routes").then((file) => file.widgetPageRoutes),
}));
