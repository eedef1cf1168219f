import { InjectionToken } from "@angular/core";

/** Creates the actions that empty the other areas' states at sign-out. The shell provides it, since it knows them all. */
export const SIGN_OUT_RESETS = new InjectionToken<() => object[]>("SIGN_OUT_RESETS", { factory: () => () => [] });
