import { inject, Injectable } from "@angular/core";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import type { KestrovaneRenderer, ProgramRecipe } from "@engine";
import { engineLibrary } from "@app/engine/engine-library";

/** Keeps the text far below what local storage holds. */
const MOST_PROGRAMS = 16;

interface StoredPrograms {
  /** The engine's revision. Another one may write its shaders, and these records, differently. */
  commit: string;
  programs: ProgramRecipe[];
}

/**
 * Remembers the shader programs of the first picture, so that the next page compiles them while its model loads. Most
 * models share theirs, and compiling takes longer than drawing.
 */
@Injectable({ providedIn: "root" })
export class ProgramMemory {
  private readonly storage = inject(StorageService);

  rehearse(renderer: KestrovaneRenderer): void {
    const stored = this.storage.getLocalJSON<StoredPrograms>(LocalStorageKey.ShaderPrograms);
    if (stored?.commit === engineLibrary().COMMIT) renderer.rehearse(stored.programs);
  }

  /** Leaves the memory as it is when nothing is in view. */
  remember(renderer: KestrovaneRenderer): void {
    const programs = renderer.describePrograms().slice(0, MOST_PROGRAMS);
    const stored: StoredPrograms = { commit: engineLibrary().COMMIT, programs };
    if (programs.length > 0) this.storage.setLocalItem(LocalStorageKey.ShaderPrograms, stored);
  }
}
