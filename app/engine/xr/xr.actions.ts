/*
 * Declares the NGXS actions that ask for changes to XR or report them. Payloads are readonly
 * constructor fields, and NGXS tells the actions apart by their static type strings, which must
 * stay distinct.
 */
import type { XrSessionMode, XrSupportedModes } from "./xr.records";
import type { XrStateModel } from "./xr-state.model";

export namespace XRActions {
  export class SetEnabled {
    static readonly type = "[XR] Set XR Enabled";
    constructor(readonly enabled: boolean) {}
  }

  // XrService sends this after a mode's support or session has changed, with the full table of
  // supported modes. When the engine goes away during a session, session and mode are null.
  export class SetSession {
    static readonly type = "[XR] Set XR Session";
    constructor(
      readonly active: boolean,
      readonly session?: XRSession | null,
      readonly sessionMode?: XrSessionMode | null,
      readonly supportedModes?: Partial<XrSupportedModes>,
    ) {}
  }

  export class SetXRState {
    static readonly type = "[XR] Set XR State";
    constructor(readonly value: XrStateModel) {}
  }

  export class EnterXR {
    static readonly type = "[XR] Enter XR";
    /**
     * The default matches the one of XrService.enterXR; the button names its mode explicitly.
     */
    constructor(readonly sessionMode: XrSessionMode = "immersive-vr") {}
  }

  export class ExitXR {
    static readonly type = "[XR] Exit XR";
    constructor(readonly closeTab = false) {}
  }

  export class SetARSelectingLocation {
    static readonly type = "[XR] Set XR Selecting Location";
    constructor(readonly selectingLocation: boolean) {}
  }

  export class SetARSelectingLocationVisible {
    static readonly type = "[XR] Set XR Selecting Location Visible";
    constructor(readonly visible: boolean) {}
  }

  export class SetARLocation {
    static readonly type = "[XR] Set AR Location";
  }

  export class SetARLocationSuccess {
    static readonly type = "[XR] Set AR Location Success";
  }

  export class SetARLocationFail {
    static readonly type = "[XR] Set AR Location Fail";
  }
}
