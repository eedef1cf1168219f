import { importProvidersFrom } from "@angular/core";
import type { Routes } from "@angular/router";
import { MasterComponent } from "@app/shell/frame/master.component";
import { TreeFeatureModule } from "../panels/tree/tree-feature.module";
import { provideStates } from "@ngxs/store";
import { MediaState } from "./state/media.state";
import { SiteHeaderTypeResolver, ViewAccessGuard } from "./view-access.guard";
import { ViewInternalPageComponent } from "./view-internal-page.component";
import { ViewPageComponent } from "./view-page.component";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewState } from "./state/view.state";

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
        children: [
          {
            path: "",
            component: ViewPageComponent,
            canDeactivate: [(page: ViewPageComponent) => page.canDeactivate()],
          },
        ],
      },
      { path: "error", loadComponent: () => import("./error-page.component").then((file) => file.ErrorPageComponent) },
    ],
  },
];
