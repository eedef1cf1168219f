/*
 * Types the store context for handlers of the auth state, and describes how a profile request
 * marks itself busy and then ready again.
 */
import type { Busy } from "@app/core/http/report-outcome";
import type { StateContext } from "@ngxs/store";

import type { AuthStateModel } from "./auth.selectors";

export type Context = StateContext<AuthStateModel>;

/** Sets `profileStatus` while a request runs. */
export const profileIs = (profileStatus: AuthStateModel["profileStatus"]): Busy<AuthStateModel> => ({
  during: { profileStatus },
  after: { profileStatus: "ready" },
});
