/*
 * Checks how the shapes of the body fit together: some against the skin, some against each other,
 * and which organs each figure holds. Shapes are looked up by id in recipes(), and their vertices
 * are read from flat arrays with three numbers to a vertex.
 */
import assert from "node:assert/strict";
import { it } from "node:test";
import { FIGURES } from "../library/figures.ts";
import { build, recipes } from "./body.ts";
import { type Group, partsOf } from "./parts.ts";
import { skinForm } from "./skin.ts";

it("keeps what lies right under the skin inside it, without bending it", () => {
  const skin = skinForm();
  for (const id of ["trapezius", "deltoid", "latissimus-dorsi", "semitendinosus", "clavicle", "ulnar-artery"]) {
    const recipe = recipes().get(id)!;
    // The same recipe as drawn and as built. They are compared index by index, so build must keep
    // the number and the order of the vertices.
    const [drawn, built] = [recipe.make().positions, build(recipe).positions];
    for (let i = 0; i < built.length; i += 3) {
      const [x, y, z] = built.subarray(i, i + 3);
      assert.ok(skin.at(x, y, z) < 0, `${id} shows through the skin at ${[x, y, z].join(", ")}`);
      assert.ok(Math.hypot(x - drawn[i], y - drawn[i + 1], z - drawn[i + 2]) < 1, `the skin leaves no room for ${id}`);
    }
  }
});

it("gives each sex its own organs alone", () => {
  const idsOf = (figure: Group): string[] => partsOf(figure).map(({ recipe }) => recipe.id);
  const [male, female] = [idsOf(FIGURES.male), idsOf(FIGURES.female)];
  for (const id of ["penis", "testis", "prostate", "seminal-vesicle", "ductus-deferens", "epididymis"])
    assert.deepEqual([male.includes(id), female.includes(id)], [true, false], id);
  for (const id of ["uterus", "ovary", "vagina"])
    assert.deepEqual([male.includes(id), female.includes(id)], [false, true], id);
});

it("lays the rectum close behind what a finger feels through its front wall", () => {
  for (const [rectum, organ] of [
    ["rectum", "prostate"],
    ["female-rectum", "vagina"],
  ]) {
    const [behind, before] = [rectum, organ].map((id) => recipes().get(id)!.make().positions);
    // An empty mesh leaves the gap at Infinity, so the check below fails instead of passing
    // unnoticed.
    let gap = Infinity;
    // Vertices are measured, not faces, so the gap found is never smaller than the true one. The
    // work grows with the product of both vertex counts.
    for (let i = 0; i < behind.length; i += 3)
      for (let k = 0; k < before.length; k += 3)
        gap = Math.min(gap, Math.hypot(...[0, 1, 2].map((axis) => behind[i + axis] - before[k + axis])));
    assert.ok(gap < 0.7, `${gap} cm lie between ${rectum} and ${organ}`);
  }
});
