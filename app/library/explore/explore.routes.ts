/*
 * Maps the empty path to the master shell with the application header, and places the explore page
 * inside it as the Home screen.
 */
import type { Routes } from "@angular/router";
import { ExplorePageComponent } from "./explore-page.component";
import { MasterComponent } from "@app/shell/frame/master.component";
import { SiteHeaderType } from "@app/core/view/site-frame.records";

export const exploreRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    data: { siteHeaderType: SiteHeaderType.Application },
    children: [{ path: "", component: ExplorePageComponent, data: { title: $localize`Home` } }],
  },
];
