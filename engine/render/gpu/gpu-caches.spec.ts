/*
 * Checks buffer sharing, state tracking and the layout of item uniforms against real WebGL 2
 * contexts. What counts is what the context itself reports, such as whether a buffer still exists
 * or where a uniform lies, next to the values that the classes return. Buffers are freed with a
 * delay, so the tests that wait for it run on fake timers and put the real ones back at the end.
 */
import { describe, expect, it, vi } from "vitest";
import { type KestrovaneGeometry, type MorphKey } from "../../scene/geometry";
import { square } from "../../testing/render-stage";
import { GeometryBufferCache } from "./geometry-buffer-cache";
import { GLStateTracker } from "./gl-state-tracker";
import { gatherItemUniforms } from "../uniforms/item-layout";
import { createWebGLContext } from "./webgl-context";

const open = () => createWebGLContext(document.createElement("canvas")) as WebGL2RenderingContext;

function morphing(keys: number): KestrovaneGeometry {
  const geometry = square();
  const { position, normal } = geometry.attributes;
  // The keys reuse the square's own attributes, since these tests care about which buffers are
  // shared and not about the shape. Each key still gets its own `attributes` object, so removing a
  // normal from one leaves the geometry's normal alone.
  geometry.morphKeys = Array.from(
    { length: keys },
    (_, time) => ({ time, attributes: { position, normal } }) as unknown as MorphKey,
  );
  return geometry;
}

describe("GeometryBufferCache", () => {
  it("shares buffers among the owners of a geometry and frees them a while after the last one", () => {
    vi.useFakeTimers();
    const gl = open();
    const cache = new GeometryBufferCache(gl);
    const events: string[] = [];
    for (const event of ["create", "release"]) cache.on(event, () => events.push(event));
    const geometry = square();
    const [a, b] = [{}, {}];
    const set = cache.get(a, geometry)!;
    expect(cache.get(b, geometry)).toBe(set);
    cache.release(a, geometry);
    vi.advanceTimersByTime(6000);
    // The second owner still holds the set, so the buffer has to survive even after the delay has
    // passed.
    expect(gl.isBuffer(set.indices)).toBe(true);
    cache.release(b, geometry);
    vi.advanceTimersByTime(6000);
    // One event of each kind for two owners shows that the set was built and freed once.
    expect([gl.isBuffer(set.indices), events]).toEqual([false, ["create", "release"]]);
    vi.useRealTimers();
  });

  it("gives a morph without normals those of its geometry", () => {
    const cache = new GeometryBufferCache(open());
    const geometry = morphing(2);
    for (const { attributes } of geometry.morphKeys) delete attributes.normal;
    expect(Object.keys(cache.get({}, geometry, 0)!.attribs)).toEqual(expect.arrayContaining(["normal", "morphNormal"]));
    cache.destroy();
  });

  it("lets neighbouring morph pairs share their common key", () => {
    vi.useFakeTimers();
    const gl = open();
    const cache = new GeometryBufferCache(gl);
    const geometry = morphing(3);
    const first = cache.get({}, geometry, 0)!;
    const owner = {};
    const second = cache.get(owner, geometry, 1)!;
    // Pair 0 blends key 0 with key 1, and pair 1 starts at key 1, so both names must lead to the
    // same buffer.
    expect(first.attribs["morphPosition"].buffer).toBe(second.attribs["position"].buffer);
    cache.release(owner, geometry, 1);
    vi.advanceTimersByTime(6000);
    // These are keys 0, 1 and 2 in order. After pair 1 is released, pair 0 still needs the first
    // two.
    const alive = [first.attribs["position"], first.attribs["morphPosition"], second.attribs["morphPosition"]];
    expect(alive.map(({ buffer }) => gl.isBuffer(buffer))).toEqual([true, true, false]);
    vi.useRealTimers();
  });
});

describe("GLStateTracker", () => {
  it("skips calls that would change nothing", () => {
    const gl = open();
    const tracker = new GLStateTracker(gl);
    // The spies come after the tracker is built, so its first reading of the state is not counted.
    const calls = ["blendFuncSeparate", "enable", "disable", "depthMask"].map((name) => vi.spyOn(gl, name as "enable"));
    for (let i = 0; i < 2; i++) {
      tracker.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
      tracker.enable(gl.BLEND);
      tracker.depthMask(true);
      tracker.disable(gl.SCISSOR_TEST);
    }
    // Blending is set and enabled in the first round only. Depth writes are on and the scissor
    // test is off in a new context, so those two calls never reach it.
    expect(calls.map(({ mock }) => mock.calls.length)).toEqual([1, 1, 0, 0]);
    // This goes past the tracker, which still remembers blending as on. Without the reset, the
    // next `enable` would be dropped.
    gl.disable(gl.BLEND);
    tracker.reset();
    tracker.enable(gl.BLEND);
    expect(gl.isEnabled(gl.BLEND)).toBe(true);
  });

  it("switches hardware clip distances one by one", () => {
    const gl = open();
    const tracker = new GLStateTracker(gl);
    // Until the extension is requested, the context doesn't accept clip distances as capabilities.
    gl.getExtension("WEBGL_clip_cull_distance");
    const isOn = () => [0, 1, 2].map((i) => gl.isEnabled(0x3000 + i));
    tracker.enableClipDistances(2);
    expect(isOn()).toEqual([true, true, false]);
    tracker.enableClipDistances(0);
    expect(isOn()).toEqual([false, false, false]);
  });
});

it("places item uniforms where the GPU expects them", () => {
  const gl = open();
  const uniforms =
    "uniform float a;\nuniform vec3 b;\nuniform mat3 c;\nuniform vec2 d;\nuniform vec3 e;\nuniform mat4 f;\nuniform float g;";
  const { vert, frag, layout } = gatherItemUniforms({
    vert: `#version 300 es\nuniform mat4 viewMatrix;\n${uniforms}\nvoid main() { gl_Position = f * viewMatrix * vec4(c * b, a + g + d.x + e.x); }`,
    frag: "#version 300 es\nprecision mediump float;\nuniform vec3 b;\nout vec4 color;\nvoid main() { color = vec4(b, 1.0); }",
  });
  const program = gl.createProgram();
  [vert, frag].forEach((source, i) => {
    const shader = gl.createShader(i ? gl.FRAGMENT_SHADER : gl.VERTEX_SHADER)!;
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    gl.attachShader(program, shader);
  });
  gl.linkProgram(program);
  expect(gl.getProgramInfoLog(program)).toBe("");
  const names = layout!.fields.map(({ name }) => name);
  const indices = gl.getUniformIndices(program, names)!;
  // The layout counts in floats and GL in bytes, hence the factor: a field at offset 4 has to lie
  // at byte 16.
  expect(gl.getActiveUniforms(program, indices, gl.UNIFORM_OFFSET)).toEqual(
    layout!.fields.map(({ offset }) => 4 * offset),
  );
  // Uniforms inside a block have no location, so finding one shows that `viewMatrix` stayed
  // outside it.
  expect(gl.getUniformLocation(program, "viewMatrix")).not.toBeNull();
  expect(layout!.size * 4).toBeGreaterThanOrEqual(
    gl.getActiveUniformBlockParameter(program, 0, gl.UNIFORM_BLOCK_DATA_SIZE),
  );
});
