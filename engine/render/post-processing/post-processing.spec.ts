/*
 * Checks the effects by what they do to real pixels: a stage draws a square, and the tests read
 * alpha values back around its edge. A sharp edge jumps between two values, while a blurred or
 * smoothed one passes through others. The shared cases run in both WebGL versions; those for FXAA
 * use WebGL 1, where the pipeline applies it.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { GREEN, RED, RenderStage } from "../../testing/render-stage";
import { compileProgram } from "../gpu/compile-program";
import { passSources } from "../pass-source";
import { buildFxaaShader, FXAA_QUALITY_PRESETS } from "./fxaa";

let stage: RenderStage;
afterEach(() => {
  // The stage is missing if the first test fails before making one.
  stage?.destroy();
  vi.restoreAllMocks();
});

/** Alpha across the square's right edge: a sharp edge has nothing between 0 and 255. */
function edge(): number[] {
  stage.renderer.render();
  // Nine readings 1/32 apart, from 0.125 to 0.375, with the middle one at 0.25.
  return Array.from({ length: 9 }, (_, i) => stage.read(0.25 + (i - 4) / 32)[3]);
}
/**
 * One value in between is allowed, since a reading may fall right on the edge.
 */
const isSharp = (alphas: number[]) => alphas.filter((alpha) => alpha > 8 && alpha < 247).length <= 1;

describe.each(["webgl", "webgl2"])("effects on %s", (contextName) => {
  it.each([
    { effect: "blur", blur: 0.08 },
    { effect: "dof", focusStart: 0, focusEnd: 2, blur: 4 },
    { effect: "radialBlur", radius: 0.1, blur: 0.2 },
  ])("blur the picture and go away again: %o", (entry) => {
    stage = new RenderStage({ contextName });
    stage.add(RED);
    expect(isSharp(edge())).toBe(true);
    // With FXAA behind it, a blur makes three passes in WebGL 1 and so needs both intermediate
    // targets; WebGL 2 leaves FXAA out and runs two.
    stage.renderer.setPostProcessingPipeline([entry, { effect: "fxaa" }]);
    expect(isSharp(edge())).toBe(false);
    stage.renderer.setPostProcessingPipeline([]);
    expect([isSharp(edge()), stage.gl.getError()]).toEqual([true, 0]);
  });

  it("skip unknown entries and apply the others", () => {
    stage = new RenderStage({ contextName });
    stage.add(RED);
    const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
    // "toString" is a name that every object inherits, so it must be reported as unknown too.
    stage.renderer.setPostProcessingPipeline([{ effect: "sao" }, { effect: "toString" }, { effect: "blur" }]);
    expect(warn.mock.calls).toEqual([["Unknown postprocess effect: sao"], ["Unknown postprocess effect: toString"]]);
    expect(isSharp(edge())).toBe(false);
  });

  it("leave the picture as it is for a damaged list or a negative blur", () => {
    stage = new RenderStage({ contextName });
    stage.add(RED);
    vi.spyOn(console, "warn").mockImplementation(() => undefined);
    // In turn: not an array, an entry that is filtered out, and a radius clamped to 0.
    for (const list of [{}, [null], [{ effect: "blur", blur: -1 }]]) {
      stage.renderer.setPostProcessingPipeline(list as never);
      expect(stage.pixel(), JSON.stringify(list)).toEqual([255, 0, 0, 255]);
    }
  });

  it("keep what is in focus sharp", () => {
    stage = new RenderStage({ contextName });
    stage.add(RED);
    // At a blur of 100, a distance just 0.05 outside the range would already give radius 5.
    stage.renderer.setPostProcessingPipeline([{ effect: "dof", focusStart: 3, focusEnd: 5, blur: 100 }]);
    expect(isSharp(edge())).toBe(true);
  });
});

it("smooths the steps of a slanting edge by FXAA", () => {
  stage = new RenderStage({ contextName: "webgl" });
  stage.add(GREEN, { rotation: [0, 0, 0.2], scale: [2, 2, 1] });
  stage.renderer.setPostProcessingPipeline([{ effect: "fxaa" }]);
  stage.renderer.render();
  // Sixteen readings at one height, which the tilted edge crosses slowly; smoothing shows as many
  // different alphas.
  const alongEdge = Array.from({ length: 16 }, (_, i) => stage.read((i - 8) / 32, 0.51)[3]);
  expect(new Set(alongEdge).size).toBeGreaterThan(4);
});

it("builds every FXAA preset and no other", () => {
  stage = new RenderStage({ contextName: "webgl" });
  for (const preset of Object.keys(FXAA_QUALITY_PRESETS)) {
    expect(compileProgram(stage.gl, passSources(stage.gl, buildFxaaShader(Number(preset)))), preset).not.toBeNull();
  }
  // 16 lies in a gap between the rows of the table.
  expect(() => buildFxaaShader(16)).toThrow("Undefined FXAA quality preset 16");
});
