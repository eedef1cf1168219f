import type { Platform } from "../server.ts";
import { accountRoutes } from "./account.ts";
import { collectionRoutes } from "./collections.ts";
import { contentDatabaseRoutes } from "./content-database.ts";
import { documentRoutes } from "./documents.ts";
import { downloadRoutes } from "./downloads.ts";
import { messageRoutes } from "./messages.ts";
import { mediaRoutes } from "./media.ts";
import { memberRoutes } from "./members.ts";
import { newPasswordRoutes } from "./new-password.ts";
import { savedModelRoutes } from "./saved-models.ts";
import { searchRoutes } from "./search.ts";
import { sharingRoutes } from "./sharing.ts";
import { signInRoutes } from "./sign-in.ts";
import { storyRoutes } from "./story.ts";
import { teamRoutes } from "./teams.ts";
import { xrDeviceRoutes } from "./xr-devices.ts";

/** One file for each area of the application that asks. */
export const routes: ((platform: Platform) => void)[] = [
  signInRoutes,
  newPasswordRoutes,
  accountRoutes,
  messageRoutes,
  storyRoutes,
  savedModelRoutes,
  contentDatabaseRoutes,
  mediaRoutes,
  searchRoutes,
  teamRoutes,
  memberRoutes,
  collectionRoutes,
  xrDeviceRoutes,
  sharingRoutes,
  downloadRoutes,
  documentRoutes,
];
