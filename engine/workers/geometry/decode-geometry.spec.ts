/*
 * Checks that geometry and morph buffers, in the float and the quantized layout, decode to the
 * expected numbers, and that bad ones are refused with a telling error. Most buffers are built
 * from one tetrahedron of four vertices, so expected values can be worked out by hand. Geometry
 * goes straight to decodeGeometry; morphs go through handleGeometry, since a morph is decoded
 * against its geometry. The last block decodes many damaged copies of valid buffers.
 */
import { describe, expect, it } from "vitest";
import { decodeGeometry } from "./decode-geometry";
import { handleGeometry } from "./handle-geometry";
import {
  damage,
  makeFloatGeometry,
  makeFloatMorph,
  makeQuantizedGeometry,
  makeQuantizedMorph,
  TETRAHEDRON,
} from "./sample-buffers";

const TANGENTS = { computeTangents: true };

/** The tetrahedron with coordinates 0 and 1000. */
const quantized = {
  positions: TETRAHEDRON.positions.map((value) => 1000 * value),
  indices: TETRAHEDRON.indices,
  translation: [-1, 0, 2],
  scale: [0.001, 1, 0.5],
};

describe("decoding geometry", () => {
  it("reads the float layout in place and derives tangents", () => {
    const buffer = makeFloatGeometry(TETRAHEDRON);
    const { attributes, indices, boundary } = decodeGeometry(buffer, "demo/shape", TANGENTS);
    expect([...attributes.position.data]).toEqual(TETRAHEDRON.positions);
    // The same ArrayBuffer, not an equal one: the positions must be a view, without a copy.
    expect(attributes.position.data.buffer).toBe(buffer);
    // The float layout stores 32-bit indices; four vertices let them shrink to bytes.
    expect(indices).toEqual(new Uint8Array(TETRAHEDRON.indices));
    expect(boundary).toEqual({ min: [0, 0, 0], max: [1, 1, 1] });
    // Vertex 1 lies on three faces, whose tangents are (1, 0, 0) twice and (0, -1, 1).
    expect([...attributes.tangent!.data.subarray(3, 6)]).toEqual([2, -1, 1]);
  });

  it("keeps the quantized layout quantized, with matrices that undo it", () => {
    // The second set, all sevens, must not turn up in the result: the decoder has to step over it
    // and keep the first.
    const sets = [[0, 0, 65535, 0, 0, 65535, 65535, 65535], new Array<number>(8).fill(7)];
    // Two numbers for each vertex. The expanded check below covers the first three pairs: (127, 0)
    // becomes (1, 0, 0), (0, 0) becomes (0, 0, 1) and (-127, -127) becomes (0, 0, -1).
    const normals = [127, 0, 0, 0, -127, -127, 0, 127];
    const buffer = makeQuantizedGeometry({ ...quantized, texcoordSets: sets, normals });
    const { attributes, boundary } = decodeGeometry(buffer, "demo/shape");
    expect([...attributes.position.data]).toEqual(quantized.positions);
    expect([...attributes.texcoord!.data]).toEqual(sets[0]);
    expect([...attributes.normal!.data]).toEqual(normals);
    // The box is in decoded units although the positions stay quantized. The largest stored value
    // is 1000, so the maximum is 1000 * 0.001 - 1 = 0, 1000 * 1 + 0 = 1000 and 1000 * 0.5 + 2 =
    // 502.
    expect(boundary).toEqual({ min: [-1, 0, 2], max: [expect.closeTo(0, 5), 1000, 502] });

    // Decoding the same buffer again also shows that the first pass left its contents alone.
    const expanded = decodeGeometry(buffer, "demo/shape", {
      decompressPositions: true,
      decompressNormals: true,
      decompressUVs: true,
    }).attributes;
    // Vertex 1 is stored as (1000, 0, 0), which gives 1000 * 0.001 - 1 = 0, then 0 and 2.
    expect([...expanded.position.data.subarray(3, 6)]).toEqual([expect.closeTo(0, 5), 0, 2]);
    expect([...expanded.normal!.data.subarray(0, 9)]).toEqual(
      [1, 0, 0, 0, 0, 1, 0, 0, -1].map((value) => expect.closeTo(value, 5)),
    );
    expect([...expanded.texcoord!.data]).toEqual(TETRAHEDRON.texcoords);
  });

  // WebGL 2 takes the largest value of an index type as the end of a primitive: 255 for bytes,
  // 65535 for 16 bits. The width must therefore depend on the number of vertices, not on the
  // indices in use.
  it("never leaves an index that the GPU takes for an end mark", () => {
    const widths = ([indexWidth, count]: [1 | 2 | 4, number]): number => {
      const buffer = makeQuantizedGeometry({
        positions: new Array<number>(3 * count).fill(1),
        indices: [0, 1, 2],
        indexWidth,
      });
      return decodeGeometry(buffer, "demo/shape").indices!.BYTES_PER_ELEMENT;
    };
    // Stored bytes are widened to 16 bits even for 200 vertices. With 65535 vertices the highest
    // index is 65534, which 16 bits can hold; one vertex more makes 65535 a real index and calls
    // for 32 bits.
    expect(
      [
        [1, 200],
        [2, 65535],
        [2, 65536],
        [4, 3],
      ].map((row) => widths(row as [1, number])),
    ).toEqual([2, 2, 4, 4]);
    // The last vertex is used as an index, so each count tests its limit: 255 vertices reach index
    // 254 and fit bytes, 256 reach 255 and need 16 bits, 65536 need 32.
    const floats = [255, 256, 65536].map((count) => {
      const shape = { positions: new Array<number>(3 * count).fill(1), indices: [0, 1, count - 1], texcoords: [] };
      return decodeGeometry(makeFloatGeometry(shape), "demo/shape").indices!.BYTES_PER_ELEMENT;
    });
    expect(floats).toEqual([1, 2, 4]);
  });

  // Each row trips a different check. The buffer cut at 100 bytes still has its header, so the
  // position section is the one to fail. In the "wild" row, index 256 would become 0 if it were
  // narrowed to a byte before the check, and would then pass as valid.
  it.each([
    ["compressed", () => Uint32Array.of(19).buffer, /Draco geometry compression not supported/],
    [
      "cut short",
      () => makeFloatGeometry(TETRAHEDRON).slice(0, 100),
      /'demo\/shape'.*position section .* past the end/,
    ],
    ["empty", () => new ArrayBuffer(0), /'demo\/shape'/],
    ["flat", () => makeFloatGeometry({ positions: [0, 0, 0], indices: [], texcoords: [] }), /at least 3 positions/],
    ["uneven", () => makeFloatGeometry({ ...TETRAHEDRON, texcoords: [0, 0] }), /texcoords and positions don't match/],
    ["wild", () => makeFloatGeometry({ ...TETRAHEDRON, indices: [0, 1, 256] }), /index 256 names none of the 4/],
    ["infinite", () => makeFloatGeometry({ ...TETRAHEDRON, positions: new Array(12).fill(Infinity) }), /finite/],
  ])("refuses a buffer that is %s, naming asset and cause", (_, make, message) => {
    expect(() => decodeGeometry(make(), "demo/shape")).toThrow(message);
  });
});

describe("decoding morphs", () => {
  const grown = TETRAHEDRON.positions.map((value) => 2 * value);
  const geometry = makeFloatGeometry(TETRAHEDRON);
  // Without an argument the morph buffer is undefined, which stands for a geometry that has no
  // morph.
  const decode = (morph?: ArrayBuffer) =>
    handleGeometry({ geometryId: "demo/shape", morphId: "demo/beat", buffers: { geometry, morph }, options: TANGENTS });

  it("cuts both layouts into keys and bounds them all", () => {
    const float = decode(makeFloatMorph([0, 0.5], [TETRAHEDRON.positions, grown]));
    expect(float.morphKeys!.map(({ time, attributes }) => [time, [...attributes.position.data]])).toEqual([
      [0, TETRAHEDRON.positions],
      [0.5, grown],
    ]);
    // The second key's positions are twice the tetrahedron's, so the box must take in more than
    // the first key.
    expect(float.boundary.max).toEqual([2, 2, 2]);
    // Four vertices with three numbers each.
    expect(float.morphKeys![1].attributes.tangent!.data).toHaveLength(12);
    const packed = decode(
      makeQuantizedMorph([0, 1], [quantized.positions, quantized.positions], [1, 1, 1], [0.001, 0.001, 0.001]),
    );
    // A stored 0 decodes to 0 * 0.001 + 1 = 1. The geometry's own box begins at 0, so this also
    // shows that the morph's box takes its place.
    expect(packed.boundary.min).toEqual([1, 1, 1]);
    // In a column-major matrix, element 12 is the translation along x.
    expect(packed.morphKeys![1].attributes.position.decodeMat![12]).toBe(1);
  });

  it("gives the geometry alone without a morph buffer", () => {
    expect(decode().morphKeys).toBeUndefined();
  });

  // The second row has 9 numbers for each key, thus 3 vertices against 4. The third has 12 numbers
  // for 5 keys, which is 2.4 each.
  it.each([
    ["one key", makeFloatMorph([0], [grown]), "Morph error 'demo/beat': morph must have at least two keys."],
    [
      "other vertices",
      makeFloatMorph([0, 1], [grown.slice(0, 9), grown.slice(0, 9)]),
      /3 positions, but the geometry has 4/,
    ],
    ["uneven keys", makeFloatMorph([0, 1, 2, 3, 4], [grown]), /shared out evenly/],
  ])("refuses %s", (_, morph, message) => {
    expect(() => decode(morph)).toThrow(message);
  });
});

describe("damaged buffers", () => {
  const geometry = makeFloatGeometry(TETRAHEDRON);
  // Texture coordinates are included because tangents are computed only where there are some.
  const texcoordSets = [[0, 0, 65535, 0, 0, 65535, 65535, 65535]];
  // Each sample pairs a valid buffer with its decoder. For the morphs just the morph buffer is
  // damaged, while the geometry stays whole.
  const samples: Record<string, [ArrayBuffer, (copy: ArrayBuffer) => unknown]> = {
    "float geometry": [geometry, (copy) => decodeGeometry(copy, "demo/shape", TANGENTS)],
    "quantized geometry": [
      makeQuantizedGeometry({ ...quantized, texcoordSets, normals: [1, 2, 3, 4, 5, 6, 7, 8] }),
      (copy) => decodeGeometry(copy, "demo/shape", TANGENTS),
    ],
    "float morph": [
      makeFloatMorph([0, 1], [TETRAHEDRON.positions, TETRAHEDRON.positions]),
      (morph) =>
        handleGeometry({
          geometryId: "demo/shape",
          morphId: "demo/beat",
          buffers: { geometry, morph },
          options: TANGENTS,
        }),
    ],
    "quantized morph": [
      makeQuantizedMorph([0, 1], [quantized.positions, quantized.positions], [0, 0, 0], [1, 1, 1]),
      (morph) =>
        handleGeometry({
          geometryId: "demo/shape",
          morphId: "demo/beat",
          buffers: { geometry, morph },
          options: TANGENTS,
        }),
    ],
  };

  it.each(Object.entries(samples))(
    "of a %s end in a result or an error that names the asset",
    (_, [original, decode]) => {
      // The undamaged buffer must decode, or the refusals below would prove nothing.
      decode(original);
      let refused = 0;
      for (const copy of damage(original, 3000)) {
        try {
          decode(copy);
        } catch (error) {
          refused++;
          // An error thrown by the JavaScript engine itself wouldn't name the asset and so fails
          // here. Draco is let through because damage can turn the layout number into 19, whose
          // message has no id.
          expect((error as Error).message).toMatch(/'demo\/(shape|beat)'|Draco/);
        }
      }
      // Guards against damage so slight that the check in the catch block hardly runs.
      expect(refused).toBeGreaterThan(1000);
    },
  );
});
