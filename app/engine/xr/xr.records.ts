/** Whether AR can place the model on the surface that the device points at. */
export enum XrPlacementState {
  /** no session, or nothing to place */
  Inactive = "Inactive",
  /** no pose, or no surface in view */
  Missing = "Missing",
  /** a surface too steep to stand on */
  Invalid = "Invalid",
  Valid = "Valid",
}

export type XrSessionMode = "immersive-vr" | "immersive-ar";

export type XrSupportedModes = Record<XrSessionMode, boolean>;

export const defaultSupportedModes: XrSupportedModes = { "immersive-vr": false, "immersive-ar": false };
