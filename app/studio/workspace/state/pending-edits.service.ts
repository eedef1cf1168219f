import { DestroyRef, Injectable, inject } from "@angular/core";

export interface PendingEditor {
  /** Writes to the store at once whatever still waits for a debounce. */
  flush?: () => void;
  /** True while rebuilding the story would interrupt the author: an open block, a running upload. */
  isOpen?: () => boolean;
}

/** Knows the editors that may hold work which the store doesn't have yet. */
@Injectable({ providedIn: "root" })
export class PendingEditsService {
  private readonly editors = new Set<PendingEditor>();

  /** Call it in an injection context, or pass the editor's `DestroyRef`. */
  register(editor: PendingEditor, destroyRef = inject(DestroyRef)): void {
    this.editors.add(editor);
    destroyRef.onDestroy(() => this.editors.delete(editor));
  }

  /** Newest first: a field is created after the editor that it hands its value to. */
  flush(): void {
    for (const editor of [...this.editors].reverse()) editor.flush?.();
  }

  hasOpenEditor(): boolean {
    return [...this.editors].some((editor) => editor.isOpen?.());
  }
}
