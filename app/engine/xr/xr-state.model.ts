import { StateToken } from "@ngxs/store";
import type { NativePlatform } from "@app/ui/native-platform";
import type { XrPlacementState, XrSessionMode, XrSupportedModes } from "./xr.records";

/** State `xr`. */
export interface XrStateModel {
  /** XR is offered in this view */
  enabled: boolean;
  /** a session is running */
  active: boolean;
  requesting: boolean;
  selectingLocation: boolean;
  /** the last request to enter failed */
  error: boolean;
  session?: XRSession | null;
  sessionMode?: XrSessionMode | null;
  supportedModes: XrSupportedModes;
  platform: NativePlatform;
  placementState: XrPlacementState;
}

/** Lets others read the state without importing its class. */
export const XR = new StateToken<XrStateModel>("xr");
