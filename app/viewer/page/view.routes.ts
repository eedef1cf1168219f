import { importProvidersFrom } from "@angular/core";
import type { Routes } from "@angular/router";
import { MasterComponent } from "@app/shell/master.component";
import { TreeFeatureModule } from "@app/viewer/panels/tree-feature.module";
import { provideStates } from "@ngxs/store";
import { MediaState } from "./media.state";
import { SiteHeaderTypeResolver, ViewAccessGuard } from "./view-access.guard";
import { ViewInternalPageComponent } from "./view-internal-page.component";
import { ViewPageComponent } from "./view-page.component";
import { ViewUIState } from "./view-ui.state";
import { ViewState } from "./view.state";

export const viewRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    canActivate: [ViewAccessGuard],
    data: { fixedHeight: true },
    resolve: { siteHeaderType: SiteHeaderTypeResolver },
    providers: [provideStates([ViewState, ViewUIState, MediaState]), importProvidersFrom(TreeFeatureModule)],
    children: [
      {
        path: "",
        component: ViewInternalPageComponent,
        children: [{ path: "", component: ViewPageComponent }],
      },
      { path: "error", loadComponent: () => import("./error-page.component").then((file) => file.ErrorPageComponent) },
    ],
  },
];
