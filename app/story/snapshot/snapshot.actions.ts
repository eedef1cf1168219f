/*
 * Defines the request for a picture, whose settings may be partial, and the answer that carries
 * its blob.
 */
import type { SnapshotConfig } from "./snapshot.records";

/** Each picture comes back as `TakeSnapshotSuccess`. */
export class TakeSnapshot {
  static readonly type = "[Engine] Take Snapshot";
  constructor(readonly snapshotConfig: Partial<SnapshotConfig>) {}
}

export class TakeSnapshotSuccess {
  static readonly type = "[Engine] Take Snapshot Success";
  constructor(readonly blob: Blob) {}
}
