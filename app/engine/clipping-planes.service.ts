/*
 * Builds clipping planes from a definition and swaps them into the chapter that is active at the
 * time of the call.
 */
import { inject, Injectable } from "@angular/core";
import type { ClippingPlanesDefinition } from "@engine";
import { type ClippingPlane, engineLibrary } from "./engine-library";
import { EngineService } from "./engine.service";

@Injectable({ providedIn: "root" })
export class ClippingPlanesService {
  private readonly engineService = inject(EngineService);

  createEngineClippingPlanes(settings: ClippingPlanesDefinition): ClippingPlane[] {
    return engineLibrary().makeClippingPlanes(settings);
  }

  /** Replaces the active chapter's planes in place: the engine watches the list. */
  setClippingPlanes(settings: ClippingPlanesDefinition): void {
    // Undefined without an engine, story or active chapter; the optional call then skips building
    // the planes too.
    const planes = this.engineService.engine?.story?.activeChapter?.clippingPlanes;
    planes?.splice(0, planes.length, ...this.createEngineClippingPlanes(settings));
  }
}
