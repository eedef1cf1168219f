import type { SaveConfig, SaveModuleRecord, TrimConfig } from "./module.records";
import type { Opening, Story } from "../open/story.records";

/** Saves the open story as platform content under the given path. */
export class SaveModule {
  static readonly type = "[Modules] Save Module";
  /** Of the story that is saved, once the save has begun. */
  opening?: Opening;
  constructor(
    public id: string,
    public saveConfig: SaveConfig,
    public trimConfig?: TrimConfig,
  ) {}
}

export class SaveModuleSuccess {
  static readonly type = "[Modules] Save Module Success";
  constructor(
    public id: string,
    public story: Story,
    public statesDuplicated = false,
    /** A new chapter thumbnail could not be uploaded, so `story` still names the old one. */
    public lacksPictures = false,
  ) {}
}

export class SaveModuleFailure {
  static readonly type = "[Modules] Save Module Failure";
  constructor(
    public id: string,
    public error?: unknown,
  ) {}
}

export class DuplicateModuleSuccess {
  static readonly type = "[Modules] Duplicate Module Success";
  constructor(public id: string) {}
}

export class DuplicateModuleFailure {
  static readonly type = "[Modules] Duplicate Module Failure";
  constructor(public id: string) {}
}

export class SetSaveModule {
  static readonly type = "[Modules] Set Save Module";
  constructor(public module: Partial<SaveModuleRecord>) {}
}

export class GetPrimaryCategories {
  static readonly type = "[Modules] Get Primary Categories";
}

export class GetSecondaryCategories {
  static readonly type = "[Modules] Get Secondary Categories";
  constructor(public primaryCategory: string) {}
}

export class ModulesReset {
  static readonly type = "[Modules] Reset";
}
