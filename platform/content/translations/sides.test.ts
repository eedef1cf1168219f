/*
 * Runs a table of English names with a side through nameIn and compares each result with the exact
 * name expected in Spanish, French, Italian, Portuguese or Hebrew.
 */
import assert from "node:assert/strict";
import { test } from "node:test";
import { type Language, nameIn } from "./names.ts";

test("a paired structure's side agrees with its noun and stands before what it belongs to", () => {
  // Each row is language, English name, expected name. "Scalènes gauches" needs the plural ending,
  // "Clavicola destra" the feminine one, and "Tendón de Aquiles izquierdo" keeps the side last
  // because a capital follows "de". The French rectus row expects ", côté droit", where withSide
  // on "Droit de l'abdomen" would give "Droit droit de l'abdomen". The Hebrew row builds on the
  // plain name from nameIn, so it checks only what the side adds.
  const cases: [Language, string, string][] = [
    ["es", "Left femur", "Fémur izquierdo"],
    ["es", "Right clavicle", "Clavícula derecha"],
    ["es", "Right rectus abdominis", "Recto derecho del abdomen"],
    ["es", "Left Achilles tendon", "Tendón de Aquiles izquierdo"],
    ["fr", "Right clavicle", "Clavicule droite"],
    ["fr", "Left scalenes", "Scalènes gauches"],
    ["fr", "Right rectus abdominis", "Droit de l'abdomen, côté droit"],
    ["fr", "Left metacarpal of the thumb", "Métacarpien gauche : pouce"],
    ["it", "Right clavicle", "Clavicola destra"],
    ["it", "Left scalenes", "Scaleni sinistri"],
    ["pt", "Left rectus abdominis", "Reto esquerdo do abdómen"],
    ["he", "Left femur", `${nameIn("he", "Femur")}, צד שמאל`],
  ];
  // Strict equality makes accents, spaces and the French space before a colon count; the first
  // mismatch throws, so later rows don't run.
  for (const [language, english, name] of cases) assert.equal(nameIn(language, english), name);
});
