/** Title of a chapter camera that the saved chapter doesn't name. */
export const defaultCameraTitle = $localize`Starting Position`;
