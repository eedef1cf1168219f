/** Where a chapter's narration comes from. */
export enum AudioPlaybackType {
  /** a recording */
  File = "file",
  /** text to speech */
  TTS = "tts",
  None = "none",
}
