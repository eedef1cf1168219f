import { type Signal, signal } from "@angular/core";
import { type ActionClass, injectFollow } from "./follow";

/**
 * Whether a list that several screens may load couldn't be read the last time. An empty one means something else.
 */
export function injectLoadFailed(success: ActionClass, failure: ActionClass): Signal<boolean> {
  const hasFailed = signal(false);
  const follow = injectFollow();
  follow(success, () => hasFailed.set(false));
  follow(failure, () => hasFailed.set(true));
  return hasFailed.asReadonly();
}
