/*
 * Applies a list of effects to the renderer and stores it in the active chapter; without an engine
 * both steps are skipped.
 */
import { inject, Injectable } from "@angular/core";
import type { PostProcessingEffect } from "../engine.actions";
import { EngineService } from "../engine.service";

@Injectable({ providedIn: "root" })
export class PostProcessingService {
  private readonly engineService = inject(EngineService);

  /** Kept with the active chapter, so that the effects return with it. */
  setPostProcessingFeatures(effects: readonly PostProcessingEffect[]): void {
    const { renderer, story } = this.engineService.engine ?? {};
    const list = story?.activeChapter?.postProcess;
    const copies = [...effects];
    // Refills the chapter's own array, so whoever holds it sees the new effects.
    list?.splice(0, list.length, ...copies);
    renderer?.setPostProcessingPipeline(copies);
  }
}
