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
