import { inject, Injectable } from "@angular/core";
import { mat4, vec4 } from "gl-matrix";
import type { ClippingPlanesDefinition } from "@engine";
import { type ClippingPlane, engineLibrary } from "../engine-library";
import { EngineService } from "../engine.service";

@Injectable({ providedIn: "root" })
export class ClippingPlanesService {
  private readonly engineService = inject(EngineService);

  createEngineClippingPlanes(settings: ClippingPlanesDefinition): ClippingPlane[] {
    return engineLibrary().makeClippingPlanes(settings);
  }

  /** The planes in world space, for comparison with the meshes' world bounds. Settings are in model units. */
  createWorldClippingPlanes(settings: ClippingPlanesDefinition): Pick<ClippingPlane, "plane">[] {
    const content = this.engineService.engine?.story?.activeChapter?.contentNode;
    content?.updateWorldMatrix();
    const matrix = content && mat4.invert(mat4.create(), content.worldMatrix);
    if (!matrix) return [];
    mat4.transpose(matrix, matrix);
    return this.createEngineClippingPlanes(settings).map(({ plane }) => ({
      plane: vec4.transformMat4(vec4.create(), plane, matrix),
    }));
  }

  /** Replaces the active chapter's planes in place: the engine watches the list. */
  setClippingPlanes(settings: ClippingPlanesDefinition): void {
    const planes = this.engineService.engine?.story?.activeChapter?.clippingPlanes;
    planes?.splice(0, planes.length, ...this.createEngineClippingPlanes(settings));
  }
}
