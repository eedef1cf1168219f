/*
 * Checks `describe` against the real sample figures and translations: that nothing lacks a text,
 * that each language has its own, and that similar names aren't mixed up.
 */
import assert from "node:assert/strict";
import { test } from "node:test";
import { bodyParts } from "./content/anatomy/body.ts";
import { EVERYTHING, FIGURES, nodesOf } from "./content/library/figures.ts";
import { LANGUAGES, nameIn } from "./content/translations/names.ts";
import { describe } from "./descriptions.ts";

test("every structure of the samples has a description and a Latin name, the same in any language", () => {
  for (const { name } of bodyParts()) {
    // No language is passed here or below, so a translated name has to lead back to the same
    // structure and the same English text.
    const english = describe(name);
    assert.ok(english?.description && english.latin_term, name);
    for (const language of LANGUAGES) assert.deepEqual(describe(nameIn(language, name) ?? ""), english, language);
  }
});

test("descriptions come in the language that is asked for", () => {
  const described = [EVERYTHING, FIGURES.female].flatMap(nodesOf).filter(({ name }) => describe(name)?.description);
  for (const language of LANGUAGES) {
    // Gathers the names whose text equals the English one, so that a failure lists them all at
    // once. This can only pass while LANGUAGES leaves English out.
    const english = described.filter(
      ({ name }) => describe(name, language)?.description === describe(name)?.description,
    );
    assert.deepEqual(
      english.map(({ name }) => name),
      [],
      language,
    );
  }
});

test("a structure gets its own Latin name and description, not those of a name that its own holds", () => {
  // An empty Latin term marks a name that is only part of a sample's name, such as "Rib".
  for (const [name, latin, words] of [
    ["Right lobe of the liver", "lobus hepatis dexter", /bile/],
    ["Ventrículo izquierdo", "ventriculus sinister", /chamber/],
    ["Left vertebral artery", "arteria vertebralis sinistra", /brainstem/],
    ["Left hypothenar muscles", "musculi hypothenaris sinistri", /little finger/],
    ["Left eyebrow", "supercilium sinistrum", /keratin/],
    ["Left biceps femoris", "musculus biceps femoris sinister", /knee/],
    ["Vertebral column", "columna vertebralis", /discs/],
    ["Ligamenta flava", "ligamenta flava", /elastic/i],
    ["Rib", "", /chest/],
    ["Kidneys", "", /urine/],
    ["Femur.L", "", /hip/],
  ] as const) {
    assert.equal(describe(name)?.latin_term, latin);
    assert.match(describe(name)?.description ?? "", words);
  }
  // "Optic disc" and "Renal pelvis" hold words that patterns match, yet belong to no sample.
  for (const name of ["Gearbox", "Optic disc", "Lateral ventricle", "Renal pelvis", "Trunk"])
    assert.equal(describe(name), undefined);
});
