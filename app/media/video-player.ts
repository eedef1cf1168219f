import { isServiceUrl } from "@app/core/util/service-url";
import type { VideoSource } from "./media.records";

/** What the application uses of a video player. */
export interface VideoPlayer {
  id(): string;
  on(event: string, handler: () => void): void;
  play(): Promise<void> | undefined;
  pause(): void;
  dispose(): void;
}

export interface VideoPlayerOptions {
  preload?: "auto" | "metadata" | "none";
  sources: readonly VideoSource[];
  fluid?: boolean;
  controls?: boolean;
  responsive?: boolean;
  /** Layout names with the greatest player width in pixels that they are for. */
  breakpoints?: Record<string, number>;
  controlBar?: Record<string, unknown>;
}

interface PlayerRequest {
  uri: string;
}

/** Missing in the player library's types. */
interface StreamPlayers {
  Vhs: { xhr: { onRequest(hook: (request: PlayerRequest) => PlayerRequest): void } };
}

/** Without its comma, a data URL can't be loaded. The player would stumble over an empty answer. */
const UNLOADABLE = "data:";

/** Playlists come from whoever shared the model, and the player requests their entries with the user's session. */
function refuseServiceUrl(request: PlayerRequest): PlayerRequest {
  return isServiceUrl(request.uri) ? { ...request, uri: UNLOADABLE } : request;
}

export async function createVideoPlayer(element: HTMLElement, options: VideoPlayerOptions): Promise<VideoPlayer> {
  const { default: videojs } = await import("video.js");
  (videojs as unknown as StreamPlayers).Vhs.xhr.onRequest(refuseServiceUrl);
  const video = document.createElement("video");
  video.className = "video-js";
  video.playsInline = true;
  element.append(video);
  // The player adds a text track without a source, and Safari would wait for it before it plays a stream.
  return videojs(video, { ...options, html5: { nativeTextTracks: false } }) as unknown as VideoPlayer;
}
