import type { Routes } from "@angular/router";
import { ComingPageComponent } from "@app/shell/frame/coming-page.component";
import { MasterComponent } from "@app/shell/frame/master.component";
import { SiteHeaderType } from "@app/core/view/site-frame.records";

export const studioRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    data: { siteHeaderType: SiteHeaderType.Application },
    children: [{ path: "", pathMatch: "full", component: ComingPageComponent, data: { title: $localize`Studio` } }],
  },
  { path: "edit", component: ComingPageComponent },
];
