/*
 * Checks where `placePins` puts a pin and when it records a fault, using four plain balls whose
 * visible sides can be worked out by hand. Each check goes through `pin`, which sets up a fresh
 * stage, places one pin and hands back its spot with the faults noted.
 */
import assert from "node:assert/strict";
import { it } from "node:test";
import { group, part } from "../anatomy/parts.ts";
import { ball } from "../shapes/field.ts";
import { surface } from "../shapes/surface.ts";
import { length, type Point, subtract } from "../shapes/vectors.ts";
import { seenFrom } from "./camera.ts";
import { type PinPlan, placePins, type Setting } from "./stage.ts";
import { Surfaces } from "./surfaces.ts";

/** A large ball in front, one that it hides, one that it half hides, and one outside the view. */
const BALLS: Record<string, [Point, number]> = {
  front: [[0, 0, 4], 3],
  hidden: [[0, 0, -4], 1],
  half: [[4, 0, -4], 2],
  outside: [[60, 0, 0], 2],
};
const parts = Object.entries(BALLS).map(([id, [at, size]]) =>
  part(id, id, id, "bone", () => surface(ball(at, size), 0.3)),
);
/**
 * Made once, as the meshes are the same for all checks.
 */
const meshes = new Map(parts.map(({ id, recipe }) => [id, recipe.make()]));

/**
 * A new `Surfaces` for each call keeps the faults of one pin out of the next; `change` overrides
 * the camera, the show list or the paint.
 */
function pin(plan: PinPlan, change: Partial<Setting> = {}) {
  const stage = { owner: "test", tree: group("root", "", "", parts), surfaces: new Surfaces(meshes) };
  const setting = { camera: seenFrom([0, 0, 0], 40, 0), show: { "test-root": true }, ...change };
  const [spot] = placePins(stage, setting, [plan], "Chapter");
  return { spot, faults: stage.surfaces.faults };
}

it("refuses a pin that can't be seen from its camera", () => {
  // The third landmark is the far side of the front ball: 4 - 3 = 1.
  const unseen: PinPlan[] = [{ part: "hidden" }, { part: "outside" }, { part: "front", near: [0, 0, 1] }];
  for (const plan of unseen) assert.match(pin(plan).faults.join(), new RegExp(`Chapter: ${plan.part} can't be seen`));
  // A part that isn't shown at all is a fault too.
  assert.equal(pin({ part: "front" }, { show: { "test-half": true } }).faults.length, 1);
});

it("sees through what is hidden or faded", () => {
  assert.deepEqual(pin({ part: "hidden" }, { show: { "test-root": true, "test-front": false } }).faults, []);
  assert.deepEqual(pin({ part: "hidden" }, { paint: { "test-front": { opacity: 0.2 } } }).faults, []);
});

it("puts a pin in the middle of what shows, away from rims, or at its landmark", () => {
  // The front ball's nearest point lies at z = 4 + 3 = 7.
  assert.ok(length(subtract(pin({ part: "front" }).spot.pos, [0, 0, 7])) < 0.3);
  const [x] = pin({ part: "half" }).spot.pos;
  // This ball spans x from 2 to 6 and its left part is covered, so the bounds keep the pin off
  // both the cover and the rim.
  assert.ok(x > 4 && x < 5.4, `the pin is at x = ${x}`);
  // The landmark lies about 2.97 from the centre, practically on the surface.
  assert.ok(length(subtract(pin({ part: "front", near: [0, 2.1, 6.1] }).spot.pos, [0, 2.1, 6.1])) < 0.3);
});
