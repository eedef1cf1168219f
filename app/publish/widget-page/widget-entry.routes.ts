import type { Routes } from "@angular/router";

/** The platform serves the widget pages. A local build replaces this file with the one that stands in for them. */
export const widgetEntryRoutes: Routes = [];
