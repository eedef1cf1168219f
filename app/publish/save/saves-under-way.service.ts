import { Injectable, signal } from "@angular/core";

/** The saves that dialogs have begun, by the model from which each is made. Closed early, a dialog goes on saving. */
@Injectable({ providedIn: "root" })
export class SavesUnderWay {
  private readonly sources = signal<ReadonlySet<string>>(new Set());

  has(sourceId: string): boolean {
    return this.sources().has(sourceId);
  }

  async track<Save extends Promise<unknown>>(sourceId: string, save: Save): Promise<Awaited<Save>> {
    this.sources.update((ids) => new Set([...ids, sourceId]));
    try {
      return await save;
    } finally {
      this.sources.update((ids) => new Set([...ids].filter((id) => id !== sourceId)));
    }
  }
}
