/*
 * Maps the addresses of signing in to their pages. The forms are children of one master page and
 * share its guard, while the group page stands beside them with a guard of its own.
 */
import type { Routes } from "@angular/router";
import { GroupLoginGuard } from "./group-login.guard";
import { LoginReturnGuard } from "./login-return.guard";
import { LoginGroupComponent } from "./login/login-group.component";
import { LoginMasterComponent } from "./login/login-master.component";
import { LoginPageComponent } from "./login/login-page.component";
import { ResetPageComponent } from "./login/reset-page.component";
import { SignUpPageComponent } from "./login/sign-up-page.component";
import { VerifyEmailPageComponent } from "./login/verify-email-page.component";
import { VerifyPageComponent } from "./login/verify-page.component";

/**
 * By the router's defaults, moving between the children doesn't run the master page's guard again.
 * The address "group" matches no child, so the router goes on to the last entry.
 */
export const loginRoutes: Routes = [
  {
    path: "",
    component: LoginMasterComponent,
    canActivate: [LoginReturnGuard],
    children: [
      { path: "", pathMatch: "full", component: LoginPageComponent },
      { path: "reset", component: ResetPageComponent },
      { path: "create", component: SignUpPageComponent },
      { path: "verify", component: VerifyPageComponent },
      { path: "verify-email", component: VerifyEmailPageComponent, data: { returnToEnabled: true } },
    ],
  },
  { path: "group", component: LoginGroupComponent, canActivate: [GroupLoginGuard] },
];
