/*
 * Maps the empty path to the master shell with the application header, and places the coming page
 * inside it as Home.
 */
import type { Routes } from "@angular/router";
import { ComingPageComponent } from "@app/shell/coming-page.component";
import { MasterComponent } from "@app/shell/master.component";
import { SiteHeaderType } from "@app/shell/site-frame.records";

export const exploreRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    data: { siteHeaderType: SiteHeaderType.Application },
    children: [{ path: "", component: ComingPageComponent, data: { title: $localize`Home` } }],
  },
];
