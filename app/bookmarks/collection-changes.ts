/*
 * Turns per-model collection changes into per-collection lists, so that one request can carry them
 * all. Each map holds one entry per collection, which grows as the updates are read.
 */
import type { CollectionAddition, CollectionRemoval } from "@app/teams/organizations.service";
import type { BookmarkCollectionUpdate } from "@app/story/open/bookmark";

export interface CollectionChanges {
  additions: CollectionAddition[];
  removals: CollectionRemoval[];
}

/** The changes of many models, gathered by collection in the order in which the collections first appear. */
export function gatherCollectionChanges(updates: readonly BookmarkCollectionUpdate[]): CollectionChanges {
  // Keys are compared without conversion, so the ids 1 and "1" would form two entries.
  const additions = new Map<string | number, CollectionAddition>();
  const removals = new Map<string | number, CollectionRemoval>();
  for (const { bookmark, addCollections, removeCollections } of updates) {
    const content = { content_type: bookmark.type, content_id: bookmark.id };
    for (const { collection_id } of addCollections) {
      // If models a and b both join collection 7, the second pass finds a's list and stores a and
      // b under 7.
      const { content_list } = additions.get(collection_id) ?? { content_list: [] };
      additions.set(collection_id, { collection_id, content_list: [...content_list, content] });
    }
    // Removals name the entry's id within the collection, not the model's.
    for (const [{ collection_id }, entryId] of removeCollections) {
      const { collection_content_id_list: ids } = removals.get(collection_id) ?? { collection_content_id_list: [] };
      removals.set(collection_id, { collection_id, collection_content_id_list: [...ids, entryId] });
    }
  }
  return { additions: [...additions.values()], removals: [...removals.values()] };
}
