import type { OrganizationCollection } from "@app/core/records/team.records";
import type { Bookmark, BookmarkEntry } from "@app/story/open/bookmark";
import type { SaveFormValue } from "./save-dialog.records";

export type TeamChanges = Required<Pick<BookmarkEntry, "add_group_access" | "addCollections" | "removeCollections">> &
  Pick<BookmarkEntry, "remove_group_access">;

/** From a collection's id to the id of the model's membership in it. */
export type Memberships = ReadonlyMap<number, number | null>;

export const noTeamChanges = (): TeamChanges => ({
  add_group_access: [],
  remove_group_access: [],
  addCollections: [],
  removeCollections: new Map(),
});

/** What must change so that the model is in the library and the collections that the form names. */
export function getTeamChanges(
  { addTo, modelPermissions, selectedCollections }: SaveFormValue,
  start: Pick<SaveFormValue, "addTo" | "modelPermissions">,
  bookmark: Bookmark,
  organizationId: number,
  collections: readonly OrganizationCollection[],
  memberships: Memberships,
): TeamChanges {
  const changes = noTeamChanges();
  const isEditKept = addTo === "private" || modelPermissions === start.modelPermissions;
  if (addTo === start.addTo && isEditKept) {
    // Whatever somebody else has changed since the dialog opened stays.
  } else if (addTo === "team") {
    changes.add_group_access = [
      { group_id: organizationId, visible: true, member_edit: modelPermissions === "viewEdit" },
    ];
  } else {
    changes.remove_group_access = bookmark.group_access;
  }
  for (const collection of collections) {
    const membership = memberships.get(collection.collection_id) ?? null;
    const isWanted = addTo === "team" && selectedCollections.includes(collection.collection_id);
    if (isWanted && membership === null) changes.addCollections.push(collection);
    if (!isWanted && membership !== null) changes.removeCollections.set(collection, membership);
  }
  return changes;
}
