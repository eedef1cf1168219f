/*
 * Checks that clipping planes set up in model units can be compared with mesh bounds in world
 * space. The planes come from one service and go to the other's culling test.
 */
import { TestBed } from "@angular/core/testing";
import { mat4 } from "gl-matrix";
import { expect, it } from "vitest";
import { ClippingPlanesService } from "./clipping-planes.service";
import { loadEngineLibrary } from "../engine-library";
import { EngineService } from "../engine.service";
import { SceneService } from "./scene.service";

it("tells what a plane cuts away in the units of the scene", async () => {
  // Has to finish first, since both services take classes and functions from the library.
  await loadEngineLibrary();
  const contentNode = { worldMatrix: mat4.fromScaling(mat4.create(), [0.01, 0.01, 0.01]), updateWorldMatrix: () => {} };
  const engine = { story: { activeChapter: { contentNode } } };
  TestBed.configureTestingModule({ providers: [{ provide: EngineService, useValue: { engine } }] });
  const planes = TestBed.inject(ClippingPlanesService).createWorldClippingPlanes({
    enabled: true,
    clips: { left: { enabled: true, progress: 0.5 } },
    boundary: { xmin: 0, xmax: 100, ymin: 0, ymax: 100, zmin: 0, zmax: 100 },
  });
  const isObjectCulled = (renderables: object[]) =>
    TestBed.inject(SceneService).isObjectCulledByClip({ renderables } as never, planes);
  const isCulled = (min: number, max: number) =>
    isObjectCulled([{ meshNode: { worldBounds: { min: [min, 0, 0], max: [max, 1, 1] } } }]);
  // The scale of 0.01 turns the boundary 0 to 100 into 0 to 1, so half progress cuts at x = 0.5:
  // the first box lies wholly on the cut side, the second straddles the plane and the third is
  // kept.
  expect([isCulled(0.1, 0.4), isCulled(0.4, 0.6), isCulled(0.6, 0.9)]).toEqual([true, false, false]);
  // An object that was never shown has no mesh yet, and must not be lost.
  expect(isObjectCulled([{}])).toBe(false);
});
