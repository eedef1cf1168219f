import { idWithPrefix } from "@app/core/util/ids";
import type { Story } from "../open/story.records";

/** Every revision that this page has sent: a save whose answer was lost may have been stored. */
const sent = new Set<string | undefined>();

/** Another tab or author has saved the module since it was opened. */
export class NewerRevisionError extends Error {
  constructor(readonly revision?: string) {
    super("The module was saved elsewhere after it was opened.");
    this.name = "NewerRevisionError";
  }
}

/** Marks the document, which is about to be stored, as a new version. */
export function renewRevision(story: Story): void {
  story.revision = idWithPrefix();
  sent.add(story.revision);
}

/** Whether nobody else has saved the stored story since it was opened here. */
export function isOwnRevision({ revision }: Story, open: Story | undefined): boolean {
  return revision === open?.revision || sent.has(revision);
}
