/** Progress runs from 0 to 1. */
export class SetProgress {
  static readonly type = "[Engine Progress] Set Progress";
  constructor(
    readonly storyLoadProgress: number,
    readonly chapterId: string,
    readonly chapterProgress: number,
  ) {}
}

export class ResetProgress {
  static readonly type = "[Engine Progress] Reset Progress";
}

/** Asks for one chapter's assets to be loaded into the engine. */
export interface LoadChapterRequest {
  activate: boolean;
  chapterId: string;
  readyState: { model: boolean; animation: boolean };
}

/** A chapter has loaded, completely or not. */
export class LoadStoryChunkSuccess {
  static readonly type = "[Story] Load Story Chunk Success";
  constructor(public chapter: LoadChapterRequest) {}
}
