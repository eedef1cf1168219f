import type { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import type { Story } from "./story.records";

/** The most characters that a model's title may have. */
export const MAX_TITLE_LENGTH = 60;

/** An organization that sees a model. */
export interface GroupAccess {
  group_id: string | number;
  group_name?: string;
  visible?: boolean;
  member_edit?: boolean;
}

/** The library's record of a saved model, or of platform content, as the web service lists it. */
export class Bookmark {
  id = "";
  /** "bookmark" or "module". */
  type = "bookmark";
  declare module_name?: string;
  title = "";
  declare description?: string;
  declare author?: string;
  declare author_first_name?: string;
  declare author_last_name?: string;
  declare last_editor?: string;
  declare last_editor_first_name?: string;
  declare last_editor_last_name?: string;
  declare create_date_time?: string;
  declare update_date_time?: string;
  /** URL of the small thumbnail; the large one has "/large/" in place of "/small/". */
  declare thumbnail_url?: string;
  tags: string[] = [];
  declare cost?: number;
  declare is_owner?: boolean;
  favorite = false;
  unavailable = false;
  /** All entries for the owner; others get that of their own team alone. */
  declare group_access?: GroupAccess[];
  /** For platform content: "user" or "group", whoever owns it. */
  declare module_accessor_level?: string;
  declare module_accessor_id?: string;
  declare embed_url?: string;
  declare embed_url_path?: string;
  /** The title in the library, once the open story's own was edited. */
  declare storedTitle?: string;

  // What follows from id and tags (`normalizeContentItem`).
  declare tour?: boolean;
  declare animated?: boolean;
  declare quiz?: boolean;
  declare lowDefinition?: boolean;
  declare viewMode?: BookmarkViewMode | string;
}

export interface GroupGrant {
  group_id: string | number;
  group_name?: string;
  member_edit?: boolean;
  visible?: boolean;
  remove?: boolean;
}

/** An organization's collection, as far as saving needs it. */
export interface CollectionRecord {
  collection_id: string | number;
  group_id: string | number;
  collection_name?: string;
}

/** From each collection to the id of the model's entry in it. */
export type RemovedCollections = Map<CollectionRecord, string | number>;

/** What a screen hands over to have a model saved. */
export interface BookmarkEntry {
  /** Absent for a new model. */
  id?: string;
  title: string;
  /** The title that the user knows: as long as `title` is the same, the model keeps a name that it got meanwhile. */
  storedTitle?: string;
  /** Shared by all tries to save one new model: the first may have been stored although its answer was lost. */
  attempt?: string;
  /** The `update_date_time` of the stored model that this one replaces. */
  replacedVersion?: string;
  description?: string;
  /** Only owners set access, flags and the copy mark. */
  isOwner?: boolean;
  index?: Story;
  viewMode?: BookmarkViewMode | string;
  is_content_copy?: boolean;
  public_access?: boolean;
  add_group_access?: GroupGrant[];
  remove_group_access?: { group_id: string | number }[];
  addCollections?: CollectionRecord[];
  removeCollections?: RemovedCollections;
}

/** A model as it was saved: its record and its document. */
export interface SavedModel {
  bookmark: Bookmark;
  story: Story;
  lacksPictures?: boolean;
}

/** A flag as the web service takes it; empty for "not said". */
export type FlagText = "1" | "0" | "";

export interface NormalizedGrant {
  group_id: string | number;
  group_name?: string;
  member_edit: FlagText;
  visibility: FlagText;
  remove: FlagText;
}

/** The body of a save request. */
export interface NormalizedBookmarkEntry {
  eid?: string;
  name: string;
  description?: string;
  index?: Story;
  group_access?: NormalizedGrant[];
  public_access?: FlagText;
  flags?: Record<string, FlagText | undefined>;
  is_content_copy?: FlagText;
  app_producttype: string;
  app_productkey: string;
}

export interface CopySourceItem {
  content_type: string;
  content_id: string;
  lang_code: string;
  group_access?: {
    add_to_group: 0 | 1;
    visibility: 0 | 1;
    member_edit: 0 | 1;
    add_to_collections: (string | number)[];
  };
}

export type BookmarkJobType = "bookmark_copy" | "bookmark_delete";

/** A job of the web service that copies or deletes many models. */
export interface BookmarkJob {
  job_id: string;
  job_type: BookmarkJobType;
  /** Finished when "aborted", "complete" or "error". */
  job_status: string;
  /** From 0 to 1. */
  job_status_pct: number;
  job_tasks_count?: number;
  job_tasks?: {
    job_task_status: string;
    job_task_details?: { source_content_name?: string; bookmark_name?: string };
  }[];
}

export interface BookmarkCollectionUpdate {
  bookmark: Bookmark;
  addCollections: CollectionRecord[];
  removeCollections: RemovedCollections;
}

/** A strip of models on the home page. */
export interface Showcase {
  title: string;
  description: string;
  /** URL of a library page. */
  url: string;
  bookmarks: Bookmark[];
}
