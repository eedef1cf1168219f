export class SetWidgetURL {
  static readonly type = "[Publish] Set Widget URL";
  /** Path of a team's own widget page; without one the platform's own is used. */
  constructor(readonly widgetURL?: string) {}
}
