import { DraftableRecord } from "./draftable-record";

export interface ThumbnailUrls {
  small?: string;
  large?: string;
  default?: string;
}

/** The pictures of one chapter. */
export class ChapterThumbnail extends DraftableRecord {
  /** Whether the URLs are derived from the story's id because the chapter stores none. Unset for snapshots. */
  declare legacy?: boolean;
  declare storyId?: string;
  declare chapterId?: string;
  declare urls?: ThumbnailUrls;
  /** Object URL of a picture that is not uploaded yet. */
  declare snapshot?: string;
}
