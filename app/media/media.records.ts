import type { getContentBlocksText } from "@app/core/text/content-blocks-text";
import type { AudioPlayerEvent } from "./audio-player";

/** An event of the audio player that is registered under the id. */
export interface AudioEvent {
  /** "playing" comes on every frame while the sound plays. */
  event: AudioPlayerEvent | "playing";
  id: string;
  data?: {
    muted?: boolean;
    /** seconds */
    time?: number;
  };
}

export const VIDEO_EVENTS = ["play", "pause", "seeking", "ended", "error"] as const;

export interface VideoEvent {
  event: (typeof VIDEO_EVENTS)[number];
  id: string;
}

/** An entry of a chapter's `media` map, as a document holds it. */
export interface MediaEntry {
  streamType?: string;
  lang?: string;
  [field: string]: unknown;
}

/** An entry for a new recording. */
export interface MediaClip {
  clipId: string;
  /** "audio" for narration. */
  streamType: string;
  fullUrl: string;
  /** Start and end on the chapter's time line, in seconds. */
  time1: number;
  time2: number;
  lang: string;
}

/** One encoding of a video. */
export interface VideoSource {
  src: string;
  type: string;
}

export interface VideoUrls {
  urls: {
    /** Target of the PUT request that uploads the file. */
    upload_url: string;
    download_url: string;
  };
}

/** What narration reads of a chapter. */
export interface NarratedChapter {
  id: string;
  ui?: { config?: { audio?: string } };
  media?: Record<string, MediaEntry>;
  contentBlocks?: Parameters<typeof getContentBlocksText>[0];
}
