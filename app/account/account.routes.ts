/*
 * Maps the account area's URLs to components in two guarded branches: the onboarding workflow and
 * the signed-in pages inside the application frame. The order of the exported array matters,
 * because the router takes the first entry that fits, and the last one has an empty path that
 * accepts whatever is left. Steps and pages are plain child lists, so an entry added to one of
 * them comes under the guards of its parent.
 */
import { inject } from "@angular/core";
import type { Route, Routes } from "@angular/router";
import { AuthGuard } from "@app/auth/auth.guard";
import { UserSessionGuard } from "@app/auth/user-session.guard";
import { MasterComponent } from "@app/shell/frame/master.component";
import { AccountCreationComponent } from "./onboarding/account-creation.component";
import { AccountQuestionnaireComponent } from "./onboarding/account-questionnaire.component";
import { AccountWorkflowMasterComponent } from "./onboarding/account-workflow-master.component";
import { TeamCreatePageComponent } from "./onboarding/team-create-page.component";
import { TeamDeveloperComponent } from "./onboarding/team-developer.component";
import { TeamInvitePageComponent } from "./onboarding/team-invite-page.component";
import { TeamJoinPageComponent } from "./onboarding/team-join-page.component";
import { InternalDevGuard } from "./pages/internal/internal-dev.guard";
import { ProfilePageComponent } from "./pages/profile/profile-page.component";
import { SettingsPageComponent } from "./pages/settings-page.component";
import { VrPageComponent } from "./pages/vr/vr-page.component";
import { TeamPageComponent } from "./team-pages/team-page.component";
import { AccountMasterComponent } from "./ui/account-master.component";

/**
 * The redirect needs `pathMatch: "full"`: an empty path is a prefix of every URL, so without it
 * the entries below would never be reached.
 */
const pages: Routes = [
  { path: "", pathMatch: "full", redirectTo: "profile" },
  { path: "profile", component: ProfilePageComponent, data: { title: $localize`Account` } },
  { path: "team", component: TeamPageComponent, data: { title: $localize`Team` } },
  { path: "vr", component: VrPageComponent, data: { title: $localize`VR` } },
  { path: "settings", component: SettingsPageComponent, data: { title: $localize`Settings` } },
  {
    path: "internal",
    canMatch: [() => inject(InternalDevGuard).canLoad()],
    canActivate: [AuthGuard],
    // The router loads these routes before it runs `canActivate`, so only `canMatch` can keep the
    // code from being fetched.
    loadChildren: () => import("./pages/internal/internal.routes").then((file) => file.InternalDevModule),
  },
];

/**
 * Paths are relative to `workflow`. The first entry has no children to take up the rest of a
 * longer URL, so for `team/create` the router moves on to the entries below it.
 */
const workflowSteps: Routes = [
  { path: "", component: AccountCreationComponent },
  { path: "team/create", component: TeamCreatePageComponent, data: { title: $localize`Create Your Team` } },
  { path: "team/invite", component: TeamInvitePageComponent, data: { title: $localize`Invite Members` } },
  { path: "team/developer", component: TeamDeveloperComponent, data: { title: $localize`App Configuration` } },
  { path: "team/join", component: TeamJoinPageComponent, data: { title: $localize`Join Your Team` } },
  { path: "questionnaire", component: AccountQuestionnaireComponent, data: { title: $localize`Questionnaire` } },
];

/** Asked on the way to every page, since the session may have ended meanwhile, for instance in another tab. */
const forSignedInUsers = {
  canActivate: [AuthGuard, UserSessionGuard],
  runGuardsAndResolvers: "always",
} satisfies Route;

/**
 * The redirect is relative, so query parameters such as `question` are kept on the way to the
 * questionnaire.
 */
export const AccountModule: Routes = [
  { path: "questionnaire", redirectTo: "workflow/questionnaire" },
  {
    path: "workflow",
    component: AccountWorkflowMasterComponent,
    ...forSignedInUsers,
    data: { title: $localize`Welcome` },
    children: workflowSteps,
  },
  {
    path: "",
    component: MasterComponent,
    ...forSignedInUsers,
    data: { fixedHeight: false },
    children: [{ path: "", component: AccountMasterComponent, children: pages }],
  },
];
