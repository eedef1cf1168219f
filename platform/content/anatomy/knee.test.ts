/*
 * Checks the knee at 0, 40 and 75 degrees by moving the lower structures against a fixed femur.
 * The tibia and menisci must stay close to the condyles alone, while the cruciate ligaments are
 * measured against the whole femur and have to reach into it, but not deeply. Both tests share
 * gapTo, which works on vertices and so does not see a clash between them.
 */
import assert from "node:assert/strict";
import { it } from "node:test";
import type { Distance } from "../shapes/field.ts";
import { recipes } from "./body.ts";
import { condyles, femur, KNEE } from "./leg-bones.ts";

/** How far a structure that moves with the tibia is from a field of the femur, at the nearest. */
function gapTo(at: Distance, id: string, degrees: number): number {
  const { positions } = recipes().get(id)!.make();
  const [c, s] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)];
  let gap = Infinity;
  for (let i = 0; i < positions.length; i += 3) {
    // Positions are made relative to the knee's axis before turning and shifted back afterwards; x
    // stays as it is, because the axis runs from side to side.
    const [y, z] = [positions[i + 1] - KNEE[1], positions[i + 2] - KNEE[2]];
    gap = Math.min(gap, at(positions[i], KNEE[1] + y * c - z * s, KNEE[2] + y * s + z * c));
  }
  return gap;
}

it("keeps the femur on the tibia and its menisci while the knee bends", () => {
  const femoral = condyles();
  for (const [id, most] of [
    ["tibia", 0.6],
    ["medial-meniscus", 0.15],
    ["lateral-meniscus", 0.15],
  ] as const)
    for (const degrees of [0, 40, 75]) {
      const gap = gapTo(femoral.at, id, degrees);
      assert.ok(gap > -0.1 && gap < most, `${id} is ${gap} cm away at ${degrees} degrees`);
    }
});

it("swings the cruciate ligaments in the notch, with no more than their ends in the bone", () => {
  const bone = femur();
  for (const id of ["anterior-cruciate-ligament", "posterior-cruciate-ligament"])
    for (const degrees of [0, 40, 75]) {
      const gap = gapTo(bone.at, id, degrees);
      assert.ok(gap < 0 && gap > -0.9, `${id} lies ${-gap} cm in the femur at ${degrees} degrees`);
    }
});
