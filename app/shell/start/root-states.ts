import { OrganizationsState } from "@app/teams/organizations.state";
import { OrganizationsXrDevicesState } from "@app/teams/organizations-xr-devices.state";
import { UsersState } from "@app/teams/users.state";
import { AuthState } from "@app/auth/auth.state";
import { engineStates } from "@app/engine/engine-states";
import { PublishState } from "@app/publish/embed/publish.state";
import { ShareState } from "@app/publish/share/share.state";
import { storyStates } from "@app/story/story-states";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { LayoutState } from "@app/viewer/page/state/layout.state";
import { AppConfigState } from "@app/core/environment/app-config.state";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { GalleryState } from "@app/library/state/gallery.state";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";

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
  BookmarksState,
  GalleryState,
];
