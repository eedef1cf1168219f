/*
 * Reads the packed geometry buffers back byte by byte, at offsets worked out here, so a changed
 * layout in the writers fails these tests. The first test rebuilds positions and normals from the
 * quantized form, the second checks alignment in the plain form, and the third passes the output
 * of four writers through `underOwnPath`. One small mesh serves them all as input and as the
 * expected result.
 */
import assert from "node:assert/strict";
import { describe, it } from "node:test";
import { egg } from "../shapes/field.ts";
import { surface } from "../shapes/surface.ts";
import { floatGeometry, floatMorph, quantizedGeometry, quantizedMorph, underOwnPath } from "./buffers.ts";

const mesh = surface(egg([10, 100, -5], [2, 3, 1.5]), 0.4);

describe("geometry buffers", () => {
  it("gives quantized places and normals back within their step", () => {
    const path = "body/geometry/egg";
    const file = quantizedGeometry(path, mesh);
    const [, idLength, textLength, idStart, indexStart, positionBytes, normalBytes] = Array.from(
      { length: 8 },
      (_, i) => file.readUInt32LE(i * 4),
    );
    assert.equal(file.toString("utf8", idStart, idStart + idLength).trim(), path);
    const start = idStart + idLength + textLength;
    assert.equal(start % 4, 0);
    assert.equal(indexStart % file.readUInt8(34), 0);
    const places = start + file.readUInt16LE(32) + 16;
    const normals = places + positionBytes + file.readUInt32LE(36);
    for (let i = 0; i < mesh.positions.length; i++) {
      const k = i % 3;
      // Each axis has its own lowest value and step, three floats of each: place = stored number ×
      // step + lowest.
      const value =
        file.readUInt16LE(places + i * 2) * file.readFloatLE(start + 12 + k * 4) + file.readFloatLE(start + k * 4);
      assert.ok(Math.abs(value - mesh.positions[i]) < 1e-3);
    }
    for (let i = 0; i < normalBytes / 2; i++) {
      let x = file.readInt8(normals + i * 2) / 127;
      let y = file.readInt8(normals + i * 2 + 1) / 127;
      const z = 1 - Math.abs(x) - Math.abs(y);
      // Normals are stored as two numbers on an unfolded octahedron, and a negative z marks the
      // folded half. For example, (0.8, 0.6) gives z = -0.4 and unfolds to (0.4, 0.2). Both sides
      // use the old x and y.
      if (z < 0) [x, y] = [(1 - Math.abs(y)) * (x >= 0 ? 1 : -1), (1 - Math.abs(x)) * (y >= 0 ? 1 : -1)];
      const size = Math.hypot(x, y, z);
      const same = (x * mesh.normals[i * 3] + y * mesh.normals[i * 3 + 1] + z * mesh.normals[i * 3 + 2]) / size;
      assert.ok(same > 0.999, `normal ${i} is off by ${Math.acos(same)}`);
    }
  });

  it("starts plain sections on whole words, whatever the path's length", () => {
    // Lengths of 12, 13 and 14 leave different remainders by 4, so each needs its own padding.
    for (const path of ["a/geometry/b", "a/geometry/bc", "a/geometry/bcd"]) {
      const file = floatGeometry(path, mesh);
      const start = 44 + file.readUInt32LE(4) + file.readUInt32LE(8);
      assert.equal(start % 4, 0);
      assert.equal(file.readFloatLE(start), mesh.positions[0]);
    }
  });

  it("gives each shape a path of its own, which its buffer carries", () => {
    const other = surface(egg([10, 100, -5], [2, 3, 1.6]), 0.4);
    const beat = ({ positions, normals }: typeof mesh) => ({ times: [0], positions: [positions], normals: [normals] });
    const makers = [
      floatGeometry,
      quantizedGeometry,
      (path: string, shape: typeof mesh) => floatMorph(path, beat(shape)),
      (path: string, shape: typeof mesh) => quantizedMorph(path, beat(shape)),
    ];
    for (const make of makers) {
      const [own, again, others] = [mesh, mesh, other].map((shape) => underOwnPath("a/b", make("a/b", shape)));
      assert.deepEqual(own, again);
      assert.notEqual(own[0], others[0]);
      // The path is part of the bytes, so the buffer must match one made under the final path.
      assert.deepEqual(own[1], make(own[0], mesh));
    }
  });
});
