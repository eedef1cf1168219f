/** Which objects a save leaves out of the scene graph. */
export class TrimConfig {
  graph = { unavailable: false, hidden: false, clipped: false };
}

export interface SaveConfig {
  /** Old state id to new state id, for a copy with states of its own. */
  namespaceMap?: Record<string, string>;
  duplicate?: boolean;
  /** Keeps the chapter ids, since the saved module takes the open one's place. */
  replace?: boolean;
}

/** What the save dialog starts from: a module's id taken apart. */
export interface SaveModuleRecord {
  id: string;
  name: string;
  primaryCategory: string;
  secondaryCategory: string;
}

export interface ScenePath {
  /** The module's URL on the content host. */
  fullPath: string;
  relativePath: string;
  sceneName: string;
}
