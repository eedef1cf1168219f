/*
 * Checks how lights, environment settings and clipping planes turn into entries of a plain record
 * keyed by uniform name, and how an item's values land in a shared uniform buffer. The record is
 * made anew before each test, so entries left by one case can't satisfy another. The environment
 * and buffer cases create a real WebGL context, while the light and plane cases work on numbers
 * alone.
 */
import { mat4 } from "gl-matrix";
import { beforeEach, describe, expect, it } from "vitest";
import { AmbientLightNode, LegacyLightNode, PointLightNode, SpotLightNode } from "../../scene/lights";
import { CubeTexture } from "../../scene/textures";
import { setClippingPlaneUniforms, transformClippingPlane, type ClippingPlane } from "../clipping-planes";
import { RendererEnvironment } from "../environment";
import { ItemUniformBuffer } from "./item-uniform-buffer";
import { setLegacyLightUniforms, setLightUniforms } from "./light-uniforms";
import type { UniformRecord } from "./program-uniforms";
import { CubeTextureCache } from "../gpu/texture-caches";
import { createWebGLContext } from "../gpu/webgl-context";

let uniforms: UniformRecord;
beforeEach(() => (uniforms = {}));

describe("lights", () => {
  it("sum up when they are ambient and are numbered when not", () => {
    const spot = new SpotLightNode({ position: [1, 2, 3], color: [1, 0, 0] });
    const lights = [
      new AmbientLightNode({ intensity: 0.5 }),
      new PointLightNode(),
      spot,
      new AmbientLightNode({ intensity: 0.5 }),
    ];
    // The result counts the numbered lights, here the point light and the spot. Ambient lights
    // take no number: the point light is second in the list yet becomes lightSource0. The two
    // ambient ones add up to 0.5 + 0.5 = 1 per channel.
    expect(setLightUniforms(lights, uniforms)).toBe(2);
    expect([...(uniforms["ambientLightColor"] as number[])]).toEqual([1, 1, 1]);
    expect([uniforms["lightSource0.type"], uniforms["lightSource1.type"]]).toEqual([1, 2]);
    expect([...(uniforms["lightSource1.position"] as number[])]).toEqual([1, 2, 3]);
    expect(uniforms["lightSource1.outerConeCos"]).toBe(uniforms["lightSource1.innerConeCos"]);
  });

  it("are counted separately for legacy materials", () => {
    const lights = [
      new LegacyLightNode({ type: "ambient", color: [0.2, 0.2, 0.2] }),
      new LegacyLightNode({ type: "spot" }),
    ];
    // The spot is second in the list but gets index 0, because the ambient light before it takes
    // no number.
    expect(setLegacyLightUniforms(lights, uniforms)).toBe(1);
    expect([...(uniforms["legacyLightSource0.direction"] as number[])]).toEqual([0, 0, -1]);
  });
});

describe("environment", () => {
  const faces = Array.from({ length: 6 }, () => new Uint8Array(4));

  it('emits "change" only for what can affect a program', () => {
    const gl = createWebGLContext(document.createElement("canvas"));
    const environment = new RendererEnvironment(uniforms, new CubeTextureCache(gl));
    const changes: unknown[] = [];
    environment.on("change", (change) => changes.push(change));
    environment.lightMap.texture = new CubeTexture(faces);
    const first = uniforms["lightMap"];
    environment.lightMap.texture = new CubeTexture(faces);
    // Two assignments give one event: going from no light map to one is announced, swapping one
    // for another isn't. The uniform still takes the new texture, even though both cubes were made
    // from the same face data.
    expect([changes.length, uniforms["lightMap"] === first]).toEqual([1, false]);
    environment.lightMap.texture = null;
    environment.fog.density = 0.01;
    environment.fog.density = 0.2;
    environment.fog.color = [1, 0, 0];
    // Of the two density writes the first is announced and the step from 0.01 to 0.2 is not,
    // although the uniform ends at 0.2. The slice drops the event of the first light map.
    expect(changes.slice(1)).toEqual([
      { property: "lightMap" },
      { property: "fog", detail: "density" },
      { property: "fog", detail: "color" },
    ]);
    // A level count of 9 reads back as 8. The removed light map stays in the record as null, which
    // matters to Uniform.set: null unbinds the texture, while undefined would leave the old one
    // bound.
    environment.reflectionMap.mipLevels = 9;
    expect([environment.reflectionMap.mipLevels, uniforms["fog.density"], uniforms["lightMap"]]).toEqual([
      8,
      0.2,
      null,
    ]);
  });
});

describe("clipping planes", () => {
  const plane = (x: number, fade = 0) => ({ plane: [1, 0, 0, x], fade });

  it("lose their uniforms when their number shrinks", () => {
    const list: ClippingPlane[] = [];
    expect(setClippingPlaneUniforms(uniforms, list, [plane(1), plane(2), plane(3)])).toBe(true);
    const [kept] = list;
    // The result tells whether the number of planes changed: 0 to 3 and 3 to 1 give true, while
    // the last call replaces one plane by another and gives false. The surviving list entry is the
    // same object as before, and the keys of planes 1 and 2 are removed rather than left stale.
    expect(setClippingPlaneUniforms(uniforms, list, [plane(4, 2)])).toBe(true);
    expect([list.length, list[0] === kept, Object.keys(uniforms)]).toEqual([
      1,
      true,
      ["clippingPlane0.plane", "clippingPlane0.fade"],
    ]);
    expect(setClippingPlaneUniforms(uniforms, list, [plane(5)])).toBe(false);
  });

  it("keep their place and fade when their space is scaled", () => {
    const toWorld = mat4.fromScaling(mat4.create(), [0.01, 0.01, 0.01]);
    // Planes transform by the transposed inverse, here a scale of 100. The plane (1, 0, 0, -50)
    // becomes (100, 0, 0, -50), and dividing by the normal's length 100 gives (1, 0, 0, -0.5).
    // That fits the point x = 50, which moves to 0.5. The fade is a distance and shrinks from 10
    // to 0.1.
    const forPlanes = mat4.transpose(mat4.create(), mat4.invert(mat4.create(), toWorld)!);
    const target = { plane: [0, 0, 0, 0] as ClippingPlane["plane"], fade: 0 };
    transformClippingPlane(target, { plane: [1, 0, 0, -50], fade: 10 }, forPlanes);
    expect([target.plane[0], target.plane[3], target.fade]).toEqual(
      [1, -0.5, 0.1].map((value) => expect.closeTo(value, 5)),
    );
  });
});

it("zeroes an item's missing uniform without touching the next item's range", () => {
  const gl = createWebGLContext(document.createElement("canvas")) as WebGL2RenderingContext;
  const buffer = new ItemUniformBuffer(gl);
  // The alignment is in bytes and the size in floats, hence the division by 4. An alignment of 256
  // bytes gives 64 floats, so a range fills a whole aligned slot and needs no padding before the
  // next.
  const size = Math.max(4, (gl.getParameter(gl.UNIFORM_BUFFER_OFFSET_ALIGNMENT) as number) / 4);
  const [first, second] = [buffer.allocate(size), buffer.allocate(size)];
  const layout = (offset: number) => ({
    fields: [{ name: "value", offset, columns: 1, rows: 1 }],
    modelMatrix: -1,
    normalMatrix: -1,
    size,
  });
  buffer.write(second, layout(0), [{ value: 7 }]);
  // The field sits on the last float of the first range, and the empty record forces it to be
  // zeroed. Clearing even one float more would hit the 7, which is why the second range is written
  // beforehand.
  buffer.write(first, layout(size - 1), [{}]);
  buffer.upload();
  const stored = new Float32Array(1);
  // The offset is in bytes, so the float index is multiplied by 4. The read goes to whatever is
  // bound to UNIFORM_BUFFER and relies on the item buffer still being bound there.
  gl.getBufferSubData(gl.UNIFORM_BUFFER, second * 4, stored);
  expect(stored[0]).toBe(7);
});
