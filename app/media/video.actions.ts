export class SetCurrentVideo {
  static readonly type = "[Story Video] Set current video";
  /** The id of the player that plays, or nothing. */
  constructor(public currentVideo?: string) {}
}
