/*
 * Checks that finished meshes fit together at the knee, the elbow and the top of the neck, in
 * centimetres. For the two hinges, gapTo takes the mesh of the moving structure, turns its
 * vertices about the joint's axis and keeps the smallest value of the fixed bone's distance field,
 * where a negative value means inside the bone. The neck test measures the same way without
 * turning, on selected vertices only.
 */
import assert from "node:assert/strict";
import { it } from "node:test";
import type { Distance } from "../shapes/field.ts";
import { ELBOW, humerus } from "./bones/arm-bones.ts";
import { recipes } from "./body.ts";
import { atlas } from "./bones/vertebrae.ts";
import { condyles, femur, KNEE } from "./bones/leg-bones.ts";

/** How far a structure that turns about a joint's axis is from a field of the bone that stays, at the nearest. */
function gapTo(at: Distance, id: string, degrees: number, [, height, depth] = KNEE): number {
  const { positions } = recipes().get(id)!.make();
  const [c, s] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)];
  // Starting from Infinity makes a mesh without vertices fail the upper bounds below instead of
  // passing unnoticed.
  let gap = Infinity;
  for (let i = 0; i < positions.length; i += 3) {
    const [y, z] = [positions[i + 1] - height, positions[i + 2] - depth];
    // A positive angle swings what hangs below the axis backwards: at 75 degrees a point 10 below
    // it lands about 2.6 below and 9.7 behind. The elbow bends forwards, so its angles are
    // negative.
    gap = Math.min(gap, at(positions[i], height + y * c - z * s, depth + y * s + z * c));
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

it("turns ulna and radius on the humerus without a gap or a clash", () => {
  const bone = humerus();
  for (const id of ["ulna", "radius"])
    for (const degrees of [0, -50, -115]) {
      const gap = gapTo(bone.at, id, degrees, ELBOW);
      assert.ok(gap > -0.15 && gap < 0.15, `${id} is ${gap} cm away at ${degrees} degrees`);
    }
});

it("keeps the dens of the axis as close behind the front arch of the atlas as sound ligaments hold it", () => {
  const { positions } = recipes().get("vertebra-c2")!.make();
  const { at } = atlas();
  // This stays Infinity, and the test fails, if no vertex lies within 0.5 of the midline above
  // height 164.5.
  let gap = Infinity;
  for (let i = 0; i < positions.length; i += 3) {
    const [x, y, z] = positions.subarray(i, i + 3);
    if (Math.abs(x) < 0.5 && y > 164.5) gap = Math.min(gap, at(x, y, z));
  }
  assert.ok(gap > 0.05 && gap < 0.3, `${gap} cm are between them`);
});
