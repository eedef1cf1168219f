import { HttpErrorResponse } from "@angular/common/http";
import { idWithPrefix } from "@app/core/util/ids";
import { type MonoTypeOperatorFunction, of, retry, throwError } from "rxjs";
import type { Story } from "../open/story.records";

/** How often something stored is read and replaced again while others save it. */
const REPLACE_ATTEMPTS = 5;

/**
 * Every revision that this page has replaced or sent. A save whose answer was lost may have been stored, and a service
 * may still give the former version right after a save.
 */
const known = new Set<string | undefined>();

/** What was known when each document's save began: it must not replace what this page has saved since. */
const replaceable = new WeakMap<Story, ReadonlySet<string | undefined>>();

/** Another tab or author has saved the model since it was opened. */
export class NewerRevisionError extends Error {
  constructor(readonly revision?: string) {
    super("The model was saved elsewhere after it was opened.");
    this.name = "NewerRevisionError";
  }
}

/** Call it when changes are given up. A running save may still store some, unseen by who has opened the model again. */
export const forgetRevisions = (): void => known.clear();

/** Marks the document, which is about to be stored, as a new version of the one that it holds. */
export function renewRevision(story: Story): void {
  known.add(story.revision);
  story.revision = idWithPrefix();
  known.add(story.revision);
  replaceable.set(story, new Set(known));
}

/**
 * Throws a `NewerRevisionError` if the stored story is another author's, whose work the renewed one would replace unseen,
 * or was saved by this page later than that one.
 */
export function checkRevision({ revision }: Story, renewed: Story): void {
  if (!replaceable.get(renewed)?.has(revision)) throw new NewerRevisionError(revision);
}

/** Whether the service refused to replace a version that it no longer has. */
export const isVersionRefused = (error: unknown): boolean => error instanceof HttpErrorResponse && error.status === 412;

/** For a stream that reads what is stored and replaces it: does both again when somebody else was faster. */
export const retryRefused = <T>(): MonoTypeOperatorFunction<T> =>
  retry({
    count: REPLACE_ATTEMPTS,
    delay: (error) => (isVersionRefused(error) ? of(true) : throwError(() => error)),
  });
