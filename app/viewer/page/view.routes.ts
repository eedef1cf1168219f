import type { Routes } from "@angular/router";
import { ComingPageComponent } from "@app/shell/coming-page.component";
import { MasterComponent } from "@app/shell/master.component";

export const viewRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    data: { fixedHeight: true },
    children: [{ path: "**", component: ComingPageComponent }],
  },
];
