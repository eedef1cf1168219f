/** Which controls a video offers. */
export enum VideoViewMode {
  Basic = "basic",
  Full = "full",
}

const basicControls = [
  "progressControl",
  "playToggle",
  "volumePanel",
  "currentTimeDisplay",
  "timeDivider",
  "durationDisplay",
];

/** The player's names of the controls, from left to right; without a mode it shows its own choice. */
export const videoControls: Record<VideoViewMode, readonly string[]> = {
  [VideoViewMode.Basic]: basicControls,
  [VideoViewMode.Full]: [...basicControls, "customControlSpacer", "pictureInPictureToggle", "fullscreenToggle"],
};
