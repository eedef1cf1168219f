import type { Platform } from "../server.ts";
import { accountRoutes } from "./account.ts";
import { contentDatabaseRoutes } from "./content-database.ts";
import { joiningRoutes } from "./joining.ts";
import { mediaRoutes } from "./media.ts";
import { savedModelRoutes } from "./saved-models.ts";
import { signInRoutes } from "./sign-in.ts";
import { storyRoutes } from "./story.ts";

/** One file for each area of the application that asks. */
export const routes: ((platform: Platform) => void)[] = [
  signInRoutes,
  accountRoutes,
  joiningRoutes,
  storyRoutes,
  savedModelRoutes,
  contentDatabaseRoutes,
  mediaRoutes,
];
