/** How the anatomy panel shows the structures. */
export enum TreeDisplayMode {
  List = "list",
  Tree = "tree",
}

/** Which of the found structures the list keeps. */
export type TreeFilter = "all" | "leafOnly" | "groupOnly";

/** State `tree`. */
export interface TreeStateModel {
  displayMode: TreeDisplayMode;
  /** Set by the presets; the panels follow the engine's configuration instead. */
  showUnavailableNodes: boolean;
  /** Every row shows a field for its layer number. */
  showLayerOrderMode: boolean;
  showTreeNodeIds: boolean;
  showTreeActions: boolean;
  showLatinLabel: boolean;
  /** Whether the studio's tree begins with the wrappers around whole bodies. */
  showRootNodes: boolean;
  showPopupButton: boolean;
  treeFilter: TreeFilter;
}
