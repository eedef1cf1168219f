import type { Routes } from "@angular/router";
import { AuthGuard } from "@app/auth/auth.guard";
import { UserSessionGuard } from "@app/auth/user-session.guard";
import { ComingPageComponent } from "@app/shell/frame/coming-page.component";
import { MasterComponent } from "@app/shell/frame/master.component";
import { SettingsPageComponent } from "./pages/settings-page.component";

export const accountRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    canActivate: [AuthGuard, UserSessionGuard],
    children: [
      { path: "settings", component: SettingsPageComponent, data: { title: $localize`Settings` } },
      { path: "**", component: ComingPageComponent },
    ],
  },
];
