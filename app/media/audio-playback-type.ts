/** Where a chapter's narration comes from. */
export enum AudioPlaybackType {
  /** a recording */
  File = "file",
  /** the text read aloud */
  TTS = "tts",
  None = "none",
}
