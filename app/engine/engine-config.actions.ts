/** Lists also the objects that don't belong to the chapter. */
export class SetShowUnavailableNodes {
  static readonly type = "[Engine Config] Set Show Unavailable Nodes";
  constructor(readonly showUnavailableNodes: boolean) {}
}
