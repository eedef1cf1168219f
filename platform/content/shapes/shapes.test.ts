/*
 * Checks that meshes built from distance fields, swept curves and cuts are closed, face outward
 * and enclose the volume they should. A table names the shapes, and a loop makes one test of each
 * entry, with two measures: one balances edges by vertex index, the other adds up signed volumes.
 * The edges are checked first, because the signed sum is independent of the origin only for a
 * closed surface. Two further tests compare a cut, hollow ball with a volume worked out by
 * formula, and measure how close a muscle comes to the outline it lies under.
 */
import assert from "node:assert/strict";
import { describe, it } from "node:test";
import { cut } from "./clip.ts";
import { ball, carve, egg, melt, rods, rough, stack } from "./field.ts";
import type { Mesh } from "./mesh.ts";
import { reflected } from "./mesh.ts";
import { surface } from "./surface.ts";
import { muscle, tube } from "./sweep.ts";

/** Six times the enclosed volume is positive only when the triangles look outward. */
function volume({ positions: p, indices }: Mesh): number {
  let sum = 0;
  for (let i = 0; i < indices.length; i += 3) {
    const [a, b, c] = [indices[i] * 3, indices[i + 1] * 3, indices[i + 2] * 3];
    // Each triangle adds a · (b × c), six times the signed volume of the tetrahedron it forms with
    // the origin.
    sum +=
      p[a] * (p[b + 1] * p[c + 2] - p[b + 2] * p[c + 1]) +
      p[a + 1] * (p[b + 2] * p[c] - p[b] * p[c + 2]) +
      p[a + 2] * (p[b] * p[c + 1] - p[b + 1] * p[c]);
  }
  return sum / 6;
}

/** Edges that don't belong to exactly two triangles running opposite ways. */
function openEdges({ indices }: Mesh): number {
  const edges = new Map<string, number>();
  for (let i = 0; i < indices.length; i++) {
    const [a, b] = [indices[i], indices[i % 3 === 2 ? i - 2 : i + 1]];
    const key = a < b ? `${a}-${b}` : `${b}-${a}`;
    // An edge run 3 to 7 by one triangle and 7 to 3 by its neighbour sums to 0. Vertices are
    // matched by index, so two at the same place under different numbers would leave their edges
    // open.
    edges.set(key, (edges.get(key) ?? 0) + (a < b ? 1 : -1));
  }
  return [...edges.values()].filter((balance) => balance !== 0).length;
}

const body = ball([0, 0, 0], 30);
/**
 * Meshes are made by functions so that an error while building one fails only its own test. The
 * optional last entry is the expected volume; the egg's 9 is 2 · 3 · 1.5.
 */
const shapes: readonly (readonly [string, () => Mesh, number?])[] = [
  ["an egg", () => surface(egg([3, -2, 1], [2, 3, 1.5], [20, 30, 0]), 0.25), (4 / 3) * Math.PI * 9],
  [
    "a ball with a dent, far from its box's middle",
    () =>
      surface(
        carve(
          melt(
            0.4,
            ball([5, 5, 5], 2),
            rods([
              [5, 5, 5, 0.5],
              [5, 9, 5, 0.5],
            ]),
          ),
          0.1,
          ball([7, 5, 5], 1),
        ),
        0.2,
      ),
  ],
  ["a ball with bumps", () => surface(rough(ball([12.5, -3, -1], 3.8), 0.3, 0.7), 0.22)],
  [
    "a body that narrows quickly",
    () =>
      surface(
        stack([
          [0, 0, 0, 9, 9],
          [3, 0, 0, 1, 1],
        ]),
        0.4,
      ),
  ],
  [
    "a tube",
    () =>
      tube(
        [
          [0, 0, 0, 1],
          [0, 10, 0, 1],
        ],
        { sides: 24 },
      ),
  ],
  [
    "a cut tube",
    () =>
      tube(
        [
          [0, 0, 0, 1],
          [3, 10, 0, 0.5],
        ],
        { cut: [true, true] },
      ),
  ],
  [
    "a flat muscle",
    () =>
      muscle(
        body,
        [
          [
            [0, 10, 20],
            [0, 0, 24],
            [0, -10, 20],
          ],
          [
            [8, 10, 18],
            [8, 0, 22],
            [8, -10, 18],
          ],
        ],
        { thick: 2, depth: 0.5 },
      ),
  ],
];

describe("made surfaces", () => {
  for (const [name, make, expected] of shapes)
    it(`${name} is closed and faces outward, on both sides of the body`, () => {
      const mesh = make();
      assert.equal(openEdges(mesh), 0);
      assert.ok(volume(mesh) > 0);
      // Mirroring alone would flip the sign of the volume, so this also fails if the triangles
      // aren't turned back.
      assert.ok(Math.abs(volume(reflected(mesh)) - volume(mesh)) < 1e-3);
      if (expected) assert.ok(Math.abs(volume(mesh) / expected - 1) < 0.02, `${volume(mesh)} instead of ${expected}`);
    });

  it("closes what is cut open, round its hollows and across an earlier cut, without a gap", () => {
    const hollow = carve(ball([5, 3, 2], 3), 0, ball([4, 3, 2], 1), ball([6.4, 3, 2], 0.8));
    const half = cut(surface(hollow, 0.15), (_x, _y, z) => z - 2.2);
    // Half of each ball plus a slab 0.2 high, since the cut at 2.2 lies 0.2 above all three
    // centres: 18 + 1.8 - 1.008 - 0.328 = 18.464, times π about 58.
    const expected = Math.PI * (18 + 9 * 0.2 - (2 / 3) * (1 + 0.8 ** 3) - 0.2 * (1 + 0.8 ** 2));
    // An open surface wouldn't have this volume so far from the origin.
    assert.ok(Math.abs(volume(half) / expected - 1) < 0.02, `${volume(half)} instead of ${expected}`);
    // All centres have y = 3, so this second cut should give equal halves.
    const [one, other] = [-1, 1].map((side) => volume(cut(half, (_x, y) => side * (y - 3))));
    assert.ok(Math.abs(one + other - volume(half)) < 1e-3);
    assert.ok(Math.abs(one / other - 1) < 0.02, `${one} on one side, ${other} on the other`);
  });

  it("fills the body's outline with a muscle under the skin", () => {
    const { positions } = muscle(
      body,
      [
        [
          [0, 12, 22],
          [0, 0, 25],
          [0, -12, 22],
        ],
      ],
      { thick: 4, wide: 3, depth: 0.5 },
    );
    // The body is centred on the origin, so the longest vector is the outermost vertex. Fibres
    // about 25 out with half the thickness, 2, would reach only about 27; filling up to 0.5 below
    // the outline gives about 29.5.
    const reach = Math.max(
      ...Array.from({ length: positions.length / 3 }, (_, i) => Math.hypot(...positions.subarray(i * 3, i * 3 + 3))),
    );
    assert.ok(reach > 27 && reach < 29.7, `the muscle reaches ${reach} of 30`);
  });
});
