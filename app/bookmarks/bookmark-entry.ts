/*
 * Builds the request body that saves a model. Yes-or-no values travel as texts, so access
 * settings, group grants and flags all pass through one conversion that keeps "not stated" apart
 * from "no". An owner's request carries these parts; for anybody else the body is limited to the
 * document, its name and description, and the product.
 */
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import type {
  BookmarkEntry,
  FlagText,
  GroupGrant,
  NormalizedBookmarkEntry,
  NormalizedGrant,
} from "@app/story/open/bookmark";

/** What a saved story is, said in the flags of a save request. */
export enum TourKind {
  UserGeneratedTour = "user_generated_tour",
  Animated = "animated",
  Quiz = "quiz",
  ModeQuiz = "mode_quiz",
  ModeContent = "mode_content",
}

/**
 * Compares strictly: true gives "1", false gives "0", and undefined, null or the number 1 give "".
 */
export function getNormalizedBool(value: unknown): FlagText {
  if (value === true) return "1";
  return value === false ? "0" : "";
}

export function getNormalizeGroupAccess(grant: GroupGrant): NormalizedGrant {
  return {
    group_id: grant.group_id,
    group_name: grant.group_name,
    member_edit: getNormalizedBool(grant.member_edit),
    visibility: getNormalizedBool(grant.visible),
    remove: getNormalizedBool(grant.remove),
  };
}

/**
 * A removal knows just its group's id, so it ends as remove "1" with member_edit and visibility
 * "". Removals follow the additions.
 */
export function getGroupAccess(
  add: readonly GroupGrant[] = [],
  remove: readonly { group_id: string | number }[] = [],
): NormalizedGrant[] {
  const removals = remove.map(({ group_id }) => ({ group_id, remove: true }));
  return [...add, ...removals].map(getNormalizeGroupAccess);
}

function getFlags({ index, viewMode }: BookmarkEntry): NormalizedBookmarkEntry["flags"] {
  // Without a document nothing can be said about its kind, so there are no flags at all instead of
  // a row of "0".
  if (!index) return undefined;
  return {
    [TourKind.UserGeneratedTour]: index.chapters ? getNormalizedBool(index.chapters.length > 1) : undefined,
    [TourKind.Animated]: getNormalizedBool(!!index.tags?.some((tag) => /^animated$/i.test(tag))),
    [TourKind.ModeQuiz]: getNormalizedBool(viewMode === BookmarkViewMode.Quiz),
    [TourKind.ModeContent]: getNormalizedBool(viewMode === BookmarkViewMode.Content),
    [TourKind.Quiz]: getNormalizedBool(!!index.quizSettings?.enabled),
  };
}

/** The body of the request that saves the entry. */
export function getNormalizedBookmarkEntry(
  entry: BookmarkEntry,
  product: { productType: string; productKey: string },
): NormalizedBookmarkEntry {
  // For an entry that isn't the owner's, the spread of a falsy value adds no keys.
  return {
    eid: entry.id,
    name: entry.title,
    description: entry.description,
    index: entry.index,
    ...(entry.isOwner && {
      group_access: getGroupAccess(entry.add_group_access, entry.remove_group_access),
      public_access: getNormalizedBool(entry.public_access),
      flags: getFlags(entry),
      is_content_copy: getNormalizedBool(entry.is_content_copy),
    }),
    app_producttype: product.productType,
    app_productkey: product.productKey,
  };
}
