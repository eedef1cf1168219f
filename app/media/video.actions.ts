export class SetCurrentVideo {
  static readonly type = "[Story Video] Set current video";
  /** Id of the player that is playing, if any. */
  constructor(public currentVideo?: string) {}
}
