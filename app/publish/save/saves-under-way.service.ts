import { Injectable, signal } from "@angular/core";
import { idWithPrefix } from "@app/core/util/ids";

/** The saves that dialogs have begun, by the model from which each is made. Closed early, a dialog goes on saving. */
@Injectable({ providedIn: "root" })
export class SavesUnderWay {
  private readonly sources = signal<ReadonlySet<string>>(new Set());
  private readonly attempts = new Map<string, string>();

  has(sourceId: string): boolean {
    return this.sources().has(sourceId);
  }

  /**
   * By this the service recognises a repeated save, also one from another dialog: the first may have been stored although
   * its answer was lost.
   */
  getAttempt(sourceId: string): string {
    const attempt = this.attempts.get(sourceId) ?? idWithPrefix();
    this.attempts.set(sourceId, attempt);
    return attempt;
  }

  async track<Save extends Promise<{ succeeded: boolean }>>(sourceId: string, save: Save): Promise<Awaited<Save>> {
    this.sources.update((ids) => new Set([...ids, sourceId]));
    const outcome = await save;
    this.sources.update((ids) => new Set([...ids].filter((id) => id !== sourceId)));
    if (outcome.succeeded) this.attempts.delete(sourceId);
    return outcome;
  }
}
