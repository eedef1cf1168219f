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

/** Names of the player's controls, from left to right. Without a mode the player shows its default controls. */
export const videoControls: Record<VideoViewMode, readonly string[]> = {
  [VideoViewMode.Basic]: basicControls,
  [VideoViewMode.Full]: [...basicControls, "customControlSpacer", "pictureInPictureToggle", "fullscreenToggle"],
};
