import { DraftableRecord } from "./draftable-record";

export interface ThumbnailUrls {
  small?: string;
  large?: string;
  default?: string;
}

/** The pictures of one chapter. */
export class ChapterThumbnail extends DraftableRecord {
  /** The addresses follow from the story's id, since the chapter names none. Unset on records made from a snapshot. */
  declare legacy?: boolean;
  declare storyId?: string;
  declare chapterId?: string;
  declare urls?: ThumbnailUrls;
  /** Object URL of a picture that is not uploaded yet. */
  declare snapshot?: string;
}
