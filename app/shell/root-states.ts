import { OrganizationsState } from "@app/account/teams/organizations.state";
import { OrganizationsXrDevicesState } from "@app/account/teams/organizations-xr-devices.state";
import { UsersState } from "@app/account/teams/users.state";
import { AuthState } from "@app/auth/auth.state";
import { engineStates } from "@app/engine/engine-states";
import { PublishState } from "@app/publish/publish.state";
import { ShareState } from "@app/publish/share.state";
import { storyStates } from "@app/story/story-states";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { LayoutState } from "@app/viewer/page/layout.state";
import { AppConfigState } from "./app-config.state";
import { BreakpointState } from "./breakpoint.state";

/** States that exist from the first screen on; every other state comes with the area that uses it. */
export const rootStates = [
  AuthState,
  UsersState,
  OrganizationsState,
  OrganizationsXrDevicesState,
  AppConfigState,
  BreakpointState,
  LayoutState,
  PublishState,
  ReducedMotionState,
  ShareState,
  ...engineStates,
  ...storyStates,
];
