/*
 * Runs handleTexture on small generated DDS, PVR and KTX2 files and checks formats, level sizes
 * and error messages. The first byte of an image tells which one in the file it was, so mixed-up
 * levels or faces show. Damaged copies then check that reading ends in a result or a described
 * error, and a last test covers the rounding of half floats.
 */
import { describe, expect, it } from "vitest";
import { damage } from "../geometry/sample-buffers";
import type { DecodedTexture, TextureContainerType } from "./container";
import { toHalfFloat } from "./half-floats";
import { handleTexture } from "./handle-texture";
import { makeDDS, makeKTX2, makePVR } from "./sample-files";

const read = (type: TextureContainerType, blob: ArrayBuffer): Promise<DecodedTexture> => handleTexture({ type, blob });

/**
 * Reduces each level to its width, height, byte length and first byte.
 */
const summary = ({ levels }: DecodedTexture): number[][] =>
  levels.map(({ width, height, src }) => [width, height, src.byteLength, src[0]]);

/**
 * The chain is 16 × 8, 8 × 4 and 4 × 2.
 */
const mips = { width: 16, height: 8, levels: 3 };

describe("texture files", () => {
  it("of the DDS kind hold one level unless they count them", async () => {
    // DXT1 takes 8 bytes for each block of 4 × 4 texels: 8 blocks, 2 blocks, and one for the 4 × 2
    // level.
    const sizes = [64, 16, 8];
    const all = await read("dds", makeDDS("DXT1", mips, sizes));
    expect([all.format, summary(all)]).toEqual([
      "bc1-rgba-unorm",
      [
        [16, 8, 64, 1],
        [8, 4, 16, 2],
        [4, 2, 8, 3],
      ],
    ]);
    expect((await read("dds", makeDDS("DXT1", mips, sizes, false))).levels).toHaveLength(1);
  });

  it("of the PVR kind hold the faces of each level together", async () => {
    const cube = { width: 16, height: 16, levels: 2, faces: 6 };
    const file = makePVR({ low: 7, colourSpace: 1 }, cube, [
      ...new Array(6).fill(128),
      ...new Array(6).fill(32),
    ] as number[]);
    const { format, transferFunction, faces, levels } = await read("pvr", file);
    expect([format, transferFunction, faces!.length]).toEqual(["bc1-rgba-unorm-srgb", "srgb", 6]);
    // The very same array, not an equal copy.
    expect(levels).toBe(faces![0]);
    // The sixth face owns images 6 and 12, because all six faces of a level precede the next
    // level. Stored face by face, they would be 11 and 12.
    expect(faces![5].map(({ src }) => [src.length, src[0]])).toEqual([
      [128, 6],
      [32, 12],
    ]);
  });

  // The sizes count bytes, the last column elements of the typed array, so four bytes become one
  // float. In the first row, 0x61626772 spells "rgba" from its lowest byte up.
  it.each([
    ["rgba with 8 bits, sRGB", { low: 0x61626772, high: 0x08080808, colourSpace: 1 }, 4, "rgba8unorm-srgb", 4],
    ["one float", { low: 0x72, high: 32, channelType: 12 }, 4, "r32float", 1],
    ["shared exponents", { low: 19 }, 4, "rgb9e5ufloat", 1],
    ["wide-range blocks", { low: 31, channelType: 12 }, 16, "astc-6x6-hdr", 16],
  ])("of the PVR kind name their format: %s", async (_, format, size, name, elements) => {
    const decoded = await read("pvr", makePVR(format, { width: 1, height: 1, levels: 1 }, [size]));
    expect([decoded.format, decoded.levels[0].src.length]).toEqual([name, elements]);
  });

  it("expand colours with a shared divisor to half floats", async () => {
    // The fourth byte divides the others: 255 / 51 is 5. In the second texel it is 0, so 10
    // becomes infinite.
    const texels = Uint8Array.of(255, 128, 0, 51, 10, 0, 0, 0);
    const file = makePVR({ low: 54, maxRange: 255 }, { width: 2, height: 1, levels: 1 }, texels);
    const { format, levels } = await read("pvr", file);
    expect(format).toBe("rgba16float");
    const expected = [255 / 51, 128 / 51, 0, 1, Infinity].map(toHalfFloat);
    // Stops after the fifth value, as the next two come from 0 / 0.
    expect([...levels[0].src.subarray(0, 5)]).toEqual(expected);
  });

  it.each([0, 2])("of the KTX kind hold levels anywhere, packed or not (scheme %d)", async (scheme) => {
    // Blocks of 8 × 8 texels take 16 bytes each, so the levels need two blocks and one.
    const file = makeKTX2(171, { width: 16, height: 8, levels: 2 }, [32, 16], scheme);
    const decoded = await read("ktx2", file);
    expect(summary(decoded)).toEqual([
      [16, 8, 32, 1],
      [8, 4, 16, 2],
    ]);
    expect(decoded).toMatchObject({
      format: "astc-8x8-unorm",
      transferFunction: "srgb",
      colorPrimaries: "srgb",
      preMultiplied: true,
      metadata: { colorModel: 162, k: "v" },
    });
  });

  it.each([1, 6])("of the KTX kind hold a cube map's level in %d packed frames", async (frames) => {
    // The level's 96 bytes are six faces of one 16-byte block, all filled with 1. The number of
    // frames mustn't change the result.
    const { faces } = await read("ktx2", makeKTX2(171, { width: 8, height: 8, levels: 1, faces: 6 }, [96], 2, frames));
    expect(faces?.map(([{ src }]) => [...(src as Uint8Array)])).toEqual(Array(6).fill(Array(16).fill(1)));
  });

  // A string has to occur somewhere in the error's message, a pattern has to match it. In the last
  // row, 16 × 8 texels need two blocks of 16 bytes, but the file holds 8.
  it.each<[string, TextureContainerType, ArrayBuffer, string | RegExp]>([
    ["an unknown kind", "jpg" as never, new ArrayBuffer(8), "Unknown texture type: jpg"],
    ["another DDS code", "dds", makeDDS("ATI2", mips, []), 'Unrecognized DDS format code: 0x32495441 ("ATI2")'],
    ["no DDS file", "dds", new ArrayBuffer(200), "Invalid DDS File: Magic number invalid."],
    [
      "an order of channels that isn't known",
      "pvr",
      makePVR({ low: 0x61726762, high: 0x08080808 }, mips, []),
      /^Unrecognized PVR format: .*"bgra"\), Unsigned Byte Normalized, sRGB: false/,
    ],
    ["an old KTX format", "ktx2", makeKTX2(135, mips, [1, 1, 1]), "Unrecognized KTX2 format code: 135"],
    ["another packing", "ktx2", makeKTX2(171, mips, [1, 1, 1], 1), "Supercompression scheme not supported. (1)"],
    ["too few bytes", "ktx2", makeKTX2(171, { ...mips, levels: 1 }, [8]), /level 0 needs 32 bytes but has 8/],
  ])("refuse %s", async (_, type, file, message) => {
    // The failure must come as a rejected promise; an error thrown directly by read would end the
    // test before the check.
    await expect(read(type, file)).rejects.toThrow(message);
  });

  // In the PVR row each entry is a texel of four bytes: 128 + 32 + 8 = 168 for a face, 1008 for
  // six.
  it.each<[TextureContainerType, ArrayBuffer]>([
    ["dds", makeDDS("DXT1", mips, [64, 16, 8])],
    ["pvr", makePVR({ low: 54, maxRange: 2 }, { ...mips, faces: 6 }, new Array<number>(6 * 21 * 8).fill(4))],
    ["ktx2", makeKTX2(171, mips, [32, 16, 16], 2)],
  ])("of the %s kind end in a result or an error however damaged they are", async (type, original) => {
    // The intact file has to be readable, or refusals of its copies would prove nothing.
    await read(type, original);
    let refused = 0;
    for (const copy of damage(original, 2000)) {
      // Some faults do no harm, so a copy that still reads is fine too.
      await read(type, copy).catch((error: Error) => {
        refused++;
        expect(error.message).not.toBe("");
      });
    }
    // Only 500 of the 2000 copies are cut short, so more than 200 others must be refused as well.
    // The damage is the same in every run, which keeps the count steady.
    expect(refused).toBeGreaterThan(700);
  });
});

it("half floats round to nearest and end in infinity", () => {
  // 65504 is the largest finite half and 2 ** -24 the smallest above zero; half of that falls to
  // 0. 1.0004883 lies midway between two halves once stored as a single, and goes up. NaN ends as
  // infinity.
  const values = [1, -2, 65504, 65536, NaN, 2 ** -24, 2 ** -25, -0.1, 1.0004883, 0.00006];
  expect(values.map(toHalfFloat)).toEqual([0x3c00, 0xc000, 0x7bff, 0x7c00, 0x7c00, 1, 0, 0xae66, 0x3c01, 0x03ef]);
});
