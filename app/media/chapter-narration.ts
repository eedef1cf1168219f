/*
 * Decides how a chapter is narrated: by its recording in the given language, by speech made from
 * its text, or not at all. The choice starts from the chapter's setting and is then checked
 * against what the chapter and the browser offer.
 */
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import type { MediaEntry, NarratedChapter } from "./media.records";
import { AudioPlaybackType } from "./audio-playback-type";
import { canReadAloud } from "./text-to-speech";

export function getAudioClips(media: Record<string, MediaEntry> | null | undefined): MediaEntry[] {
  return Object.values(media ?? {}).filter(({ streamType }) => streamType === "audio");
}

export function getChapterAudioInLanguage(
  { media }: Pick<NarratedChapter, "media">,
  lang: string,
): MediaEntry | undefined {
  return getAudioClips(media).find((clip) => clip.lang === lang);
}

/** No voice speaks Hebrew: it would name the letters. */
function isHebrew(text: string): boolean {
  // Spaces and punctuation count in the length: of 30 characters, 10 Hebrew letters still pass and
  // 11 don't.
  return (text.match(/\p{Script=Hebrew}/gu)?.length ?? 0) > text.length / 3;
}

/** The narration that a chapter's settings choose; `None` without the recording or text that it needs. */
export function getChapterAudioPlaybackType(
  chapter: Omit<NarratedChapter, "id">,
  lang: string,
  forceTTS: boolean,
): AudioPlaybackType {
  const hasClip = !!getChapterAudioInLanguage(chapter, lang);
  // `forceTTS` overrides the setting, even `None`, but only where this language has no recording.
  const requested =
    forceTTS && !hasClip ? AudioPlaybackType.TTS : (chapter.ui?.config?.audio ?? AudioPlaybackType.File);
  if (requested === AudioPlaybackType.File && hasClip) return AudioPlaybackType.File;
  // A missing recording alone doesn't lead to speech: a request for `File` without a clip ends as
  // `None`.
  const text = getContentBlocksText(chapter.contentBlocks).trim();
  return requested === AudioPlaybackType.TTS && text && !isHebrew(text) && canReadAloud()
    ? AudioPlaybackType.TTS
    : AudioPlaybackType.None;
}
