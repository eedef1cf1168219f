import type { Routes } from "@angular/router";
import { ComingPageComponent } from "@app/shell/coming-page.component";
import { MasterComponent } from "@app/shell/master.component";
import { SettingsPageComponent } from "./settings-page.component";

export const accountRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    children: [
      { path: "settings", component: SettingsPageComponent, data: { title: $localize`Settings` } },
      { path: "**", component: ComingPageComponent },
    ],
  },
];
