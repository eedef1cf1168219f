/*
 * Gathers what differs between the kinds of upload: the media type that limits and addresses
 * depend on, an icon and a translated instruction, looked up by one key.
 */
import { getMediaUploadType, type MediaUploadType } from "../media-upload";

export type UploadType = "image" | "animatedImage" | "ticker" | "audio" | "video";

const icons: Record<UploadType, string> = {
  image: "image",
  animatedImage: "gif",
  ticker: "heart-pulse",
  audio: "waveform-lines",
  video: "film",
};

/**
 * Built on each call, so `$localize` runs then and not when the module loads.
 */
const getInstructions = (): Record<UploadType, string> => ({
  image: $localize`Upload image`,
  animatedImage: $localize`Create a GIF`,
  ticker: $localize`Create an EKG`,
  audio: $localize`Upload audio`,
  video: $localize`Upload video`,
});

export function getUploadKind(type: UploadType) {
  return {
    media: getMediaUploadType(type) as MediaUploadType,
    icon: icons[type],
    instructions: getInstructions()[type],
  };
}
