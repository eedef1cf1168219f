import assert from "node:assert/strict";
import { it } from "node:test";
import { recipes } from "./body.ts";
import { condyles, KNEE } from "./leg-bones.ts";

it("keeps the femur on the tibia and its menisci while the knee bends", () => {
  const femur = condyles();
  for (const [id, most] of [
    ["tibia", 0.6],
    ["medial-meniscus", 0.15],
    ["lateral-meniscus", 0.15],
  ] as const) {
    const { positions } = recipes().get(id)!.make();
    for (const degrees of [0, 40, 75]) {
      const [c, s] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)];
      let gap = Infinity;
      for (let i = 0; i < positions.length; i += 3) {
        const [y, z] = [positions[i + 1] - KNEE[1], positions[i + 2] - KNEE[2]];
        gap = Math.min(gap, femur.at(positions[i], KNEE[1] + y * c - z * s, KNEE[2] + y * s + z * c));
      }
      assert.ok(gap > -0.1 && gap < most, `${id} is ${gap} cm away at ${degrees} degrees`);
    }
  }
});
