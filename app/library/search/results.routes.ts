import type { Routes } from "@angular/router";
import { ComingPageComponent } from "@app/shell/frame/coming-page.component";
import { MasterComponent } from "@app/shell/frame/master.component";
import { SiteHeaderType } from "@app/core/view/site-frame.records";
import { provideStates } from "@ngxs/store";
import { GalleryState } from "../state/gallery.state";

export const resultsRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    providers: [provideStates([GalleryState])],
    data: { siteHeaderType: SiteHeaderType.Search, fixedHeight: true, overflowFix: true },
    children: [
      { path: "modules", component: ComingPageComponent, data: { title: $localize`Explore` } },
      { path: "bookmarks", component: ComingPageComponent, data: { title: $localize`My Library` } },
    ],
  },
];
