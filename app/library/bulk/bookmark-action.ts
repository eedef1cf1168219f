/*
 * Defines the actions for a single model and, for each, an icon, a label and a marker for the menu
 * entry. The three lookups are records over the whole enum, so adding an action fails to compile
 * until each of them has an entry for it. Icons and markers are constants, while labels come from
 * a function because one of them contains the application's name.
 */
import type { Application } from "@app/core/environment/application";

/** What can be done with a model of the library. */
export enum BookmarkAction {
  View = "view",
  Edit = "edit",
  Manage = "manage",
  Publish = "publish",
  Delete = "delete",
  CopyURL = "copyUrl",
  Share = "share",
  AddToMyLibrary = "addToMyLibrary",
  Duplicate = "duplicate",
  /**
   * The two save actions are kept apart because their labels differ: this one reads "Save As",
   * SaveFromView "Save this Model".
   */
  SaveFromEdit = "saveFromEdit",
  SaveFromView = "saveFromView",
}

/** Names of icons; an empty one means that the label stands alone. */
export const bookmarkActionsIcons: Record<BookmarkAction, string> = {
  [BookmarkAction.View]: "",
  [BookmarkAction.Edit]: "wand-magic-sparkles",
  [BookmarkAction.Manage]: "",
  [BookmarkAction.Publish]: "code",
  [BookmarkAction.Delete]: "",
  [BookmarkAction.CopyURL]: "link",
  [BookmarkAction.Share]: "share-alt",
  [BookmarkAction.AddToMyLibrary]: "plus",
  [BookmarkAction.Duplicate]: "",
  [BookmarkAction.SaveFromEdit]: "",
  [BookmarkAction.SaveFromView]: "",
};

/**
 * Builds a new record on each call, so callers that need the labels often may want to keep the
 * result.
 */
export function getBookmarkActionLabels(application: Application): Record<BookmarkAction, string> {
  // Capitalizes the first letter and lowers the rest: both "viewer" and "VIEWER" become "Viewer".
  // Capitals inside a name are lost.
  const kind = application.charAt(0).toUpperCase() + application.slice(1).toLowerCase();
  // Shared by AddToMyLibrary and SaveFromView, which therefore always read the same.
  const save = $localize`Save this Model`;
  // In the Edit label, ":application:" after the expression names the placeholder for translators
  // and does not appear in the text.
  return {
    [BookmarkAction.View]: $localize`View`,
    [BookmarkAction.Edit]: $localize`Customize in ${kind}:application:`,
    [BookmarkAction.Manage]: $localize`Manage`,
    [BookmarkAction.Publish]: $localize`Publish`,
    [BookmarkAction.Delete]: $localize`Delete`,
    [BookmarkAction.CopyURL]: $localize`Copy URL`,
    [BookmarkAction.Share]: $localize`Share`,
    [BookmarkAction.AddToMyLibrary]: save,
    [BookmarkAction.Duplicate]: $localize`Duplicate`,
    [BookmarkAction.SaveFromEdit]: $localize`Save As`,
    [BookmarkAction.SaveFromView]: save,
  };
}

/** Markers of the entries in a card's menu. */
export const bookmarkActionsDataIds: Record<BookmarkAction, string> = {
  [BookmarkAction.View]: "galleryCardActionPrimary",
  [BookmarkAction.Edit]: "galleryCardActionEditButton",
  [BookmarkAction.Manage]: "galleryCardActionManageButton",
  [BookmarkAction.Publish]: "galleryCardActionPublishButton",
  [BookmarkAction.Delete]: "galleryCardActionDeleteButton",
  [BookmarkAction.CopyURL]: "galleryCardActionCopyURLButton",
  [BookmarkAction.Share]: "galleryCardActionShareButton",
  [BookmarkAction.AddToMyLibrary]: "galleryCardActionAddButton",
  [BookmarkAction.Duplicate]: "galleryCardActionDuplicateButton",
  [BookmarkAction.SaveFromEdit]: "galleryCardActionSaveFromEditButton",
  [BookmarkAction.SaveFromView]: "galleryCardActionSaveFromViewButton",
};
