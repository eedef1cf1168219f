import type { Store } from "@ngxs/store";
import { STORY } from "../state-tokens";

/**
 * Notes which model is open. The returned function tells whether that still is so: what was made or stored for one that
 * was left must not reach the next one, nor the same one opened again.
 */
export function watchOpening(store: Store): () => boolean {
  const getOpening = () => store.selectSnapshot(STORY).opening;
  const opening = getOpening();
  return () => getOpening() === opening;
}
