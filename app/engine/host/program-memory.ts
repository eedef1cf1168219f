import { inject, Injectable } from "@angular/core";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import type { KestrovaneRenderer, ProgramRecipe } from "@engine";

/** Keeps each text far below what local storage holds. */
const MOST_PROGRAMS = 16;

/**
 * Remembers the shader programs of the first picture, so that the next page compiles them while its model loads. Most
 * models share theirs, and compiling takes longer than drawing.
 */
@Injectable({ providedIn: "root" })
export class ProgramMemory {
  private readonly storage = inject(StorageService);

  rehearse(renderer: KestrovaneRenderer): void {
    renderer.rehearse(this.storage.getLocalJSON<ProgramRecipe[]>(LocalStorageKey.ShaderPrograms) ?? []);
  }

  /** Leaves the memory as it is when nothing is in view. */
  remember(renderer: KestrovaneRenderer): void {
    const programs = renderer.describePrograms().slice(0, MOST_PROGRAMS);
    if (programs.length > 0) this.storage.setLocalItem(LocalStorageKey.ShaderPrograms, programs);
  }
}
