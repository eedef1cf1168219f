/*
 * Tests texture uploads against real WebGL contexts: sampling parameters, array, canvas and cube
 * map uploads, error messages and the list of compressed formats. Uploads are checked by reading a
 * texel back through a framebuffer, and `getError` catches calls that WebGL rejected silently.
 * Each test opens its own context, so no GL state leaks between them.
 */
import { describe, expect, it } from "vitest";
import { CubeTexture, Texture } from "../../scene/textures";
import { supportedTextureFormats } from "./capabilities";
import { TextureBinding, textureParameters } from "./texture-binding";
import { createWebGLContext, type GLContext } from "./webgl-context";

const open = (contextName = "webgl2") => createWebGLContext(document.createElement("canvas"), { contextName });
/**
 * A blank canvas serves as the picture; its size is what matters here.
 */
const image = (width: number, height: number) => Object.assign(document.createElement("canvas"), { width, height });

/** What a shader would read from a level: draws the texture's first texel into a framebuffer. */
function texel(gl: GLContext, texture: WebGLTexture | null, target: number = gl.TEXTURE_2D): number[] {
  // Stays all zeros if the framebuffer is incomplete, since `readPixels` then writes nothing; the
  // comparison with 10, 20 or 99 fails in that case.
  const value = new Uint8Array(4);
  gl.bindFramebuffer(gl.FRAMEBUFFER, gl.createFramebuffer());
  gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, target, texture, 0);
  gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, value);
  return [...value];
}

// WebGL 1 can neither mipmap nor repeat textures whose sides aren't powers of two: 300 × 200 falls
// back to linear and clamped although repeat was asked for, 256 × 256 doesn't. WebGL 2 has no such
// limit. The constants of `old` serve both contexts, as their values are the same.
it("samples odd sizes without mipmaps and repeats on WebGL 1", () => {
  const old = open("webgl");
  const odd = new Texture(image(300, 200), { wrap: "repeat" });
  const even = new Texture(image(256, 256));
  expect(textureParameters(old, odd)).toMatchObject({ min: old.LINEAR, wrapU: old.CLAMP_TO_EDGE });
  expect(textureParameters(old, even)).toMatchObject({ min: old.LINEAR_MIPMAP_NEAREST, wrapU: old.REPEAT });
  expect(textureParameters(open(), odd)).toMatchObject({ min: old.LINEAR_MIPMAP_NEAREST, wrapV: old.REPEAT });
});

describe.each(["webgl", "webgl2"])("TextureBinding on %s", (contextName) => {
  it("uploads arrays, pictures and levels, and follows changes", () => {
    const gl = open(contextName);
    // No size is given: 16 bytes make four RGBA texels.
    const data = new Uint8Array(16).fill(10);
    const texture = new Texture(data);
    const binding = new TextureBinding(gl, texture);
    binding.update();
    expect(texel(gl, binding.webglTexture)).toEqual([10, 10, 10, 10]);
    // Changing the array isn't enough: the binding uploads again only after `texture.update()` has
    // announced the change.
    data.fill(20);
    binding.update();
    expect(texel(gl, binding.webglTexture)).toEqual([10, 10, 10, 10]);
    texture.update();
    binding.update();
    expect(texel(gl, binding.webglTexture)).toEqual([20, 20, 20, 20]);
    binding.destroy();
    expect(binding.webglTexture).toBeNull();

    // A full mipmap chain: 2 × 2 texels in 16 bytes, then 1 × 1 in 4 bytes. All six faces share
    // it.
    const levels = [2, 1].map((size, level) => ({
      level,
      src: new Uint8Array(4 * size ** 2).fill(99),
      width: size,
      height: size,
    }));
    const cube = new TextureBinding(gl, new CubeTexture(Array.from({ length: 6 }, () => levels)));
    cube.update();
    // Negative Z is the last of the six face targets, so this shows that the upload got to the
    // end.
    expect(texel(gl, cube.webglTexture, gl.TEXTURE_CUBE_MAP_NEGATIVE_Z)).toEqual([99, 99, 99, 99]);
    expect(gl.getError()).toBe(0);
  });

  it("waits for a picture that is still loading", () => {
    const gl = open(contextName);
    // A canvas of 0 × 0 stands in for a picture without dimensions yet.
    const canvas = image(0, 0);
    const binding = new TextureBinding(gl, new Texture(canvas));
    binding.update();
    expect(gl.getError()).toBe(0);
  });
});

it("says why a texture can't be uploaded", () => {
  const gl = open();
  // Returns a function because `toThrow` has to make the call itself. The constructor already
  // throws, without any `update`.
  const bind = (source: Uint8Array, format: string, size: number) => () =>
    new TextureBinding(gl, new Texture(source, { format, width: size, height: size }));
  expect(bind(new Uint8Array(64), "bgra8unorm", 4)).toThrow("Unsupported texture format: bgra8unorm");
  // The byte count fits, 2 × 2 texels of 16 bytes, so only the kind of array is wrong.
  expect(bind(new Uint8Array(64), "rgba32float", 2)).toThrow("Invalid typed array for texture data type 0x1406");
  // Holds only on devices without PVRTC support.
  expect(bind(new Uint8Array(32), "pvrtc-rgb4unorm", 8)).toThrow(
    "Texture format pvrtc-rgb4unorm not available, missing WEBGL_compressed_texture_pvrtc extension.",
  );
});

it("lists the compressed formats of the extensions that there are", () => {
  const names = supportedTextureFormats(open(), ["WEBGL_compressed_texture_s3tc", "WEBGL_compressed_texture_etc"]);
  expect(names.filter((name) => /^(bc|etc|eac|astc|pvrtc)/.test(name))).toHaveLength(13);
  const old = open("webgl");
  expect(supportedTextureFormats(old, []).includes("etc2-rgb8unorm")).toBe(false);
  // ETC2 decoders also read ETC1 data, so the older extension is listed under the ETC2 name.
  expect(supportedTextureFormats(old, ["WEBGL_compressed_texture_etc1"])).toContain("etc2-rgb8unorm");
});
