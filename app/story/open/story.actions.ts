import type { ExportType } from "@app/core/environment/environment.types";
import type { PlaythroughSettings, SourceInfo, Story } from "./story.records";

export class LoadCurrentStory {
  static readonly type = "[Story] Load Current Story";
  constructor(
    public id: string,
    public type: ExportType,
    public lang = "en",
    /** Opens the studio's preview copy instead of the saved document. */
    public preview = false,
  ) {}
}

export class SetStoryVersion {
  static readonly type = "[Story] Set Story Version";
  constructor(public version: string) {}
}

export class ResetStoryVersion {
  static readonly type = "[Story] Reset Story Version";
}

export class ReplaceTheStory {
  static readonly type = "[Story] Replace the Story";
  constructor(public story: Story) {}
}

export class SetTheStoryID {
  static readonly type = "[Story] Set the Story ID";
  /** Without `type` the story stays of the kind that it is. */
  constructor(
    public id: string,
    public type?: ExportType,
  ) {}
}

export class SetStoryText {
  static readonly type = "[Story] Set Story Text";
  constructor(public displayName: string) {}
}

export class SetStoryTags {
  static readonly type = "[Story] Set Story Tags";
  constructor(public tags: string[]) {}
}

export class SetStoryPlaythrough {
  static readonly type = "[Story] Set Story Playthrough";
  constructor(public playthroughSettings: PlaythroughSettings) {}
}

export class SetStorySourceInfo {
  static readonly type = "[Story] Set Story Source Info";
  constructor(public sourceInfo: SourceInfo) {}
}

export class SetStoryLightLibs {
  static readonly type = "[Story] Set Story Light Libs";
  constructor(public lightLibs: string[]) {}
}

/** Asks anew for the end times of the story's animations. */
export class LoadManifests {
  static readonly type = "[Story] Load Manifests";
}

export class SetIncomingStoryId {
  static readonly type = "[Story] Set Incoming Story Id";
  constructor(
    public id: string,
    public type: ExportType,
    public reset = false,
  ) {}
}

export class LoadStoryChunk {
  static readonly type = "[Story] Load Story Chunk";
}

/** Makes a chapter the next one to load. */
export class ReorderLoadChunks {
  static readonly type = "[Story] Reorder Load Chunks";
  constructor(public chapterId: string) {}
}

export class BuildStoryInEngineFromStoryModel {
  static readonly type = "[Story] Build Story In Engine From Story Model";
  constructor(
    public id: string,
    public story: Story,
    public type: ExportType,
    public chapterIdx?: number,
    public replaceActiveStory = true,
  ) {}
}

export class BuildStorySuccess {
  static readonly type = "[Story] Build Story Success";
  constructor(
    public story: Story,
    public id: string,
    public type: ExportType,
  ) {}
}

export class StoryLoadSuccess {
  static readonly type = "[Story] Load Success";
  constructor(
    public story: Story,
    public id: string,
    public type: ExportType,
    public lang: string,
  ) {}
}

export class LoadFail {
  static readonly type = "[Story] Load Fail";
  constructor(
    public id: string,
    public type: ExportType,
    /** The service didn't answer, so the model may well exist. */
    public unreachable = false,
  ) {}
}

/** Fetches another document and adds its chapters to the open one. */
export class Import {
  static readonly type = "[Story] Import";
  constructor(
    public id: string,
    public type: ExportType,
    public lang = "en",
  ) {}
}

export class ImportSuccess {
  static readonly type = "[Story] Import Success";
  constructor(
    public story: Story,
    public id: string,
    public type: ExportType,
  ) {}
}

export class Clear {
  static readonly type = "[Story] Clear";
}

/** Copies the edited chapters into the held document. */
export class SynchronizeChapters {
  static readonly type = "[Story] Synchronize Chapters";
}

/** Chapters, labels and quiz stand: embedding pages may begin. */
export class XanduReadySDK {
  static readonly type = "[Story] Xandu Ready (SDK)";
}

export class MergeBridgeModuleSuccess {
  static readonly type = "[Story] Merge Bridge Module Success";
  constructor(public story: Story) {}
}
