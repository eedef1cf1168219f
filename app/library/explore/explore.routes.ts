import type { Routes } from "@angular/router";
import { ComingPageComponent } from "@app/shell/frame/coming-page.component";
import { MasterComponent } from "@app/shell/frame/master.component";
import { SiteHeaderType } from "@app/core/view/site-frame.records";

export const exploreRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    data: { siteHeaderType: SiteHeaderType.Application },
    children: [{ path: "", component: ComingPageComponent, data: { title: $localize`Home` } }],
  },
];
