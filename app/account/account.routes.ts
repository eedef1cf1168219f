import type { Routes } from "@angular/router";
import { ComingPageComponent } from "@app/shell/coming-page.component";
import { MasterComponent } from "@app/shell/master.component";

export const accountRoutes: Routes = [
  { path: "", component: MasterComponent, children: [{ path: "**", component: ComingPageComponent }] },
];
