/*
 * Checks which part a pick reports when the front one is faint. The real renderer service runs on
 * a stub engine whose ray returns the first listed part that passes the filter, so list order
 * stands for depth, front to back.
 */
import { TestBed } from "@angular/core/testing";
import { expect, it } from "vitest";
import { EngineRendererService } from "./engine-renderer.service";
import { EngineService } from "./engine.service";

/** A part that is painted, or whose material is see-through. */
const part = (objectId: string, paint?: object, opacity = 1) => ({
  object: { material: { opacity } },
  anatomy: { objectId, pickable: true, renderables: [], modifiers: new Map([["opacity", paint]]) },
});

// Each row holds a title, the parts, the expected id and the wanted ids. Opacity counts as faint
// below 0.5: 0.2 is looked through, 0.9 is not. With skin and lung both at 0.2 nothing is clear,
// so lung is found just because it is wanted.
it.each([
  ["painted", [part("skin", { value: 0.2 }), part("brain")], "brain"],
  ["faded to glass", [part("skin", { fresnel: { center: 0, edge: 1 } }), part("brain")], "brain"],
  ["of a see-through material", [part("skin", undefined, 0.1), part("brain")], "brain"],
  ["opaque", [part("skin", { value: 0.9 }), part("brain")], "skin"],
  ["faint with nothing behind it", [part("skin", { value: 0.2 })], "skin"],
  ["faint, but wanted", [part("skin", { value: 0.2 }), part("brain")], "skin", ["skin"]],
  ["faint, and as wanted as what shows", [part("skin", { value: 0.2 }), part("brain")], "brain", ["skin", "brain"]],
  ["faint before a wanted faint one", [part("skin", { value: 0.2 }), part("lung", { value: 0.2 })], "lung", ["lung"]],
  ["faint, not a wanted hidden one", [part("skin", { value: 0.2 }), part("brain"), part("lung")], "brain", ["lung"]],
])("picks what shows behind a part only if that is faint: %s", (_, parts, picked, wanted: string[] = []) => {
  const engine = {
    rayCastCamera: (_x: number, _y: number, { filter }: { filter: (mesh: object) => boolean }) =>
      parts.find(({ object }) => filter(object)),
    story: {
      anatomySceneGraph: {
        findAnatomyObject: (mesh: object) => parts.find(({ object }) => object === mesh)?.anatomy,
      },
    },
  };
  TestBed.configureTestingModule({
    providers: [{ provide: EngineService, useValue: { engine, fireEvent: () => undefined } }],
  });
  const renderer = TestBed.inject(EngineRendererService);
  expect(renderer.pick(0, 0, { full: false, seesThrough: true, wanted }).objectId).toBe(picked);
  // Without seesThrough the front part wins at any opacity. The stub's hits have no intersection,
  // so this full pick never asks for the engine library, which isn't loaded here.
  expect(renderer.pick(0, 0).objectId).toBe("skin");
});
