import type { Routes } from "@angular/router";
import { ComingPageComponent } from "@app/shell/coming-page.component";
import { MasterComponent } from "@app/shell/master.component";
import { SiteHeaderType } from "@app/shell/site-frame.records";

export const studioRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    data: { siteHeaderType: SiteHeaderType.Application },
    children: [{ path: "", pathMatch: "full", component: ComingPageComponent, data: { title: $localize`Studio` } }],
  },
  { path: "edit", component: ComingPageComponent },
];
