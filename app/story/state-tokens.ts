import { StateToken } from "@ngxs/store";
import { OPEN_CHAPTERS } from "@app/engine/selected-chapter";
import type { StoryChaptersStateModel } from "./chapters/chapter";
import type { ChapterThumbnail } from "@app/core/records/chapter-thumbnail";
import type { LabelsStateModel } from "./labels/label";
import type { StoryStateModel } from "./open/story.records";

export interface StoryThumbnailsStateModel {
  /** By chapter id. */
  thumbnails: Record<string, ChapterThumbnail>;
}

// Through the tokens services read a state without importing its class, which in turn leans on services.
export const STORY = new StateToken<StoryStateModel>("story");
export const STORY_CHAPTERS = OPEN_CHAPTERS as StateToken<StoryChaptersStateModel>;
export const STORY_THUMBNAILS = new StateToken<StoryThumbnailsStateModel>("storyThumbnails");
export const LABELS = new StateToken<LabelsStateModel>("labels");
