import { immerable } from "immer";

/** Base class of records that immer may draft: it copies them on change, as it does plain objects. */
export class DraftableRecord {
  constructor() {
    (this as Record<PropertyKey, unknown>)[immerable] = true;
  }
}
