/*
 * Tests the format table, plain textures and cube textures through their public properties and
 * events. It needs a DOM that can draw canvases, decode data URLs and run mutation observers,
 * because sizes are followed on real elements. Listeners are attached before the change that they
 * wait for.
 */
import { describe, expect, it, vi } from "vitest";
import { imageByteSize, pixelFormats } from "./pixel-formats";
import { CubeTexture, Texture } from "./textures";

describe("pixel formats", () => {
  it("are complete and know their sizes", () => {
    const names = Object.keys(pixelFormats);
    expect([names.length, names[0], names.at(-1)]).toEqual([113, "r8unorm", "pvrtc-rgba2unorm"]);
    // Block formats round up to whole blocks: one bc1 pixel takes 8 bytes, and astc-8x8 at 10 × 10
    // takes 2 × 2 blocks of 16, so 64.
    const sizes: [string, number, number][] = [
      ["bc1-rgba-unorm", 1, 8],
      ["astc-8x8-unorm", 10, 64],
      ["pvrtc-rgb2unorm", 1, 32],
      ["pvrtc-rgb4unorm", 1, 32],
      ["rgba16float", 2, 32],
    ];
    for (const [format, side, size] of sizes) expect(imageByteSize(format, side, side)).toBe(size);
  });
});

describe("Texture", () => {
  it("infers a square from an array, and refuses what doesn't fit", () => {
    expect(new Texture(new Uint8Array(64))).toMatchObject({ width: 4, height: 4, format: "rgba8unorm" });
    expect(() => new Texture(new Uint8Array(48))).toThrow("requires width and height options or square image");
    expect(() => new Texture(new Uint8Array(48), { width: 4, height: 4 })).toThrow("do not match array size");
    expect(() => new Texture({} as ImageData)).toThrow("Texture: unknown texture source format");
  });

  it("follows a canvas and an image that loads", async () => {
    const canvas = document.createElement("canvas");
    const texture = new Texture(canvas);
    const resized = new Promise<unknown>((resolve) => texture.on("resize", resolve));
    // The observer reports after the current script, hence the promise.
    canvas.width = 7;
    expect([await resized, texture.width]).toEqual([{ texture }, 7]);

    const image = new Image();
    const pending = new Texture(image);
    expect([pending.valid, pending.width, pending.sizeDynamic]).toEqual([false, 0, true]);
    const loaded = new Promise((resolve) => pending.on("update", resolve));
    // The canvas is 7 wide by now, so the loaded image must be too.
    image.src = canvas.toDataURL();
    await loaded;
    expect([pending.valid, pending.width, pending.sizeDynamic]).toEqual([true, 7, false]);
  });

  it("tells of changed parameters once", () => {
    const texture = new Texture(new Uint8Array(4), { minMag: "nearest", wrap: "clamp-to-edge" });
    const change = vi.fn();
    texture.on("change", change);
    // minMag has already set this value, so no event is due; the wrapU change below causes the
    // single call.
    texture.min = "nearest";
    texture.wrapU = "repeat";
    expect(change).toHaveBeenCalledExactlyOnceWith({ texture, property: "wrapU" });
  });
});

describe("CubeTexture", () => {
  const face = (side: number): ImageData => new ImageData(side, side);

  it("is valid with six equal squares", () => {
    expect(new CubeTexture(new Array<ImageData>(6).fill(face(4))).valid).toBe(true);
    // Each face is square, but 2 differs from 4: that makes the texture invalid without throwing.
    expect(new CubeTexture([face(2), ...new Array<ImageData>(5).fill(face(4))]).valid).toBe(false);
    expect(() => new CubeTexture([face(4)])).toThrow("exactly 6");
    expect(() => new CubeTexture(new Array<ImageData>(6).fill(new ImageData(4, 2)))).toThrow("must be square");
  });
});
