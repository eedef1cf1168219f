import { immerable } from "immer";

/** A record with a class that recorded updates copy like a plain one instead of changing it in place. */
export class DraftableRecord {
  constructor() {
    (this as Record<PropertyKey, unknown>)[immerable] = true;
  }
}
