/*
 * Runs shader compilation, the GPU report and the BRDF lookup texture against real browser
 * contexts. Every context comes from a new canvas, so no GL state passes from one test to the
 * next. Failing programs are checked through a spy on the console, the texture by reading single
 * pixels back.
 */
import { expect, it, vi } from "vitest";
import { compileProgram } from "./compile-program";
import { probeGPUCapabilities } from "./gpu-capabilities";
import { computeBRDFLookUpTexture } from "../brdf-texture";
import { GLStateTracker } from "./gl-state-tracker";
import { createWebGLContext } from "./webgl-context";

const open = () => createWebGLContext(document.createElement("canvas")) as WebGL2RenderingContext;
const VERTEX = "void main() { gl_Position = vec4(0.0); }";

it("shows each shader error under its line, once", () => {
  const error = vi.spyOn(console, "error").mockImplementation(() => undefined);
  const fragment = "precision highp float;\nvoid main() {\n  gl_FragColor = nothing;\n}";
  expect(compileProgram(open(), [VERTEX, fragment])).toBeNull();
  expect(error).toHaveBeenCalledTimes(1);
  // The three spaces in the pattern are the one after the line number and the two that indent the
  // source line.
  expect(error.mock.calls[0][0]).toMatch(
    /^Error compiling: FRAGMENT_SHADER:[^]*3: {3}gl_FragColor = nothing;\n\n\^\^\^ ERROR: 0:3/,
  );
  error.mockClear();
  // Both stages compile, but the fragment stage reads a varying that the vertex stage never
  // declares, so only linking fails and one report is expected. The 25 characters compared are
  // exactly its heading.
  const unmatched = "precision highp float;\nvarying float x;\nvoid main() { gl_FragColor = vec4(x); }";
  expect(compileProgram(open(), [VERTEX, unmatched])).toBeNull();
  expect(error.mock.calls.map(([text]) => String(text).slice(0, 25))).toEqual(["Error in program linking:"]);
  error.mockRestore();
});

it("reports the GPU under the names that the service knows", async () => {
  const { webgl } = await probeGPUCapabilities(open());
  expect(webgl).toMatchObject({ version: 2, perfCaveat: true, extensions: { supported: expect.any(Array) } });
  expect(webgl!.params["MAX_VIEWPORT_DIMS"]).toHaveLength(2);
  // One of S3TC, of BPTC, of ETC and of ASTC.
  expect(webgl!.params["COMPRESSED_TEXTURE_FORMATS"]).toEqual(expect.arrayContaining([0x83f3, 0x8e8c, 0x9278, 0x93b0]));
  expect(webgl!.shaderPrecision.fragment["HIGH_FLOAT"].precision).toBeGreaterThanOrEqual(23);
  // Typed arrays would come back from JSON as plain objects, so equality shows that the report
  // holds only values that survive sending.
  expect(JSON.parse(JSON.stringify(webgl))).toEqual(webgl);
  const old = createWebGLContext(document.createElement("canvas"), { contextName: "webgl" });
  expect((await probeGPUCapabilities(old)).webgl!.version).toBe(2);
});

it("reflects everything from a smooth surface seen from the front", () => {
  const gl = open();
  const size = 16;
  const texture = computeBRDFLookUpTexture(gl, size, new GLStateTracker(gl));
  gl.bindFramebuffer(gl.FRAMEBUFFER, gl.createFramebuffer());
  gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
  const value = new Float32Array(4);
  const at = (x: number, y: number) => {
    gl.readPixels(x, y, 1, 1, gl.RGBA, gl.FLOAT, value);
    return [value[0], value[1]];
  };
  expect(at(size - 1, 0)).toEqual([expect.closeTo(1, 1), expect.closeTo(0, 1)]);
  // At the other end of the same row the second channel outweighs the first.
  const [scale, bias] = at(0, 0);
  expect(bias).toBeGreaterThan(scale);
});
