/*
 * Stands two upright muscles side by side, next to a ball of bone and under a flat skin, and
 * checks on the vertices made by `packed` how they share the room.
 */
import assert from "node:assert/strict";
import { it } from "node:test";
import { ball } from "../../shapes/field.ts";
import { packed } from "./packed-muscles.ts";
import type { Drawn } from "./packed-muscles.ts";

it("lets muscles meet halfway, lie on the bone and stay under the skin", () => {
  const upright = (id: string, x: number): Drawn => [
    id,
    id,
    id,
    [[0.05, 0.05], ...[-5, -2, 0, 2, 5].map((y) => [x, y, 0, 1, 0.8])],
  ];
  // The ball reaches x = -1.2, while the inner muscle, left alone, would reach -1.75.
  const bone = ball([-2.2, 0, 0], 1);
  const skin = ball([0, 0, 0], 20);
  const parts = packed(
    [upright("outer", 0.75), upright("inner", -0.75)],
    () => bone,
    () => ({ ...skin, at: (_x, _y, z) => z - 0.5 }),
  );
  const reach = (id: string, axis: number): number[] => {
    const { positions } = parts.find(({ kind }) => kind === id)!.recipe.make();
    const places = positions.filter((_, i) => i % 3 === axis);
    for (let i = 0; i < positions.length; i += 3) {
      const [x, y, z] = positions.subarray(i, i + 3);
      assert.ok(bone.at(x, y, z) > -0.05, `${id} sticks in the bone`);
    }
    return [Math.min(...places), Math.max(...places)];
  };
  // Left alone, the outer muscle would span -0.25 to 1.75. An edge near 0 shows that it was held
  // back, and one beyond 2 that its flesh moved to the free side.
  const [[from, to], [, inner]] = [reach("outer", 0), reach("inner", 0)];
  assert.ok(from > -0.05 && inner < 0.05, `they overlap between ${from} and ${inner}`);
  assert.ok(from < 0.15 && inner > -0.15, `they leave a gap between ${inner} and ${from}`);
  assert.ok(to > 2, "the free side swells");
  assert.ok(reach("outer", 2)[1] < 0.55, "the skin holds it");
});
