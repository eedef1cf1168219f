/*
 * Builds a small content folder on disk and checks Library against it: what it lists, and which
 * titles a search returns in which order. Catalog texts come from the real samples, while the
 * module files are stubs with a title and at most one structure. The tests share one library over
 * an in-memory database and only read from it, so they don't depend on their order.
 */
import assert from "node:assert/strict";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { after, test } from "node:test";
import { catalog } from "./content/library/samples.ts";
import * as tags from "./content/library/tags.ts";
import { LANGUAGES } from "./content/translations/names.ts";
import { Database } from "./database.ts";
import { Library } from "./library.ts";

const entries = catalog();
const content = mkdtempSync(join(tmpdir(), "library-"));
writeFileSync(join(content, "catalog.json"), JSON.stringify(entries));
/**
 * Keyed by the last part of a model's id. Other models get undefined here, which JSON.stringify
 * drops, so no structure of theirs can answer a search.
 */
const structures: Record<string, string> = { heart: "Moderator band", sciatica: "Capsule of the knee joint" };
for (const { id, texts } of entries) {
  const file = join(content, "modules", `${id}.json`);
  const sceneGraph = [{ objects: [{ displayName: structures[id.split("/").at(-1)!] }] }];
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, JSON.stringify({ displayName: texts["en"].title, sceneGraph, chapters: [] }));
}
// The path below "tr/es" has to equal the model's id, because that is how the library looks up
// translated names.
mkdirSync(join(content, "tr/es/production/maleAdult"), { recursive: true });
writeFileSync(join(content, "tr/es/production/maleAdult/heart.json"), '{"objects":{"band":"Trabécula septomarginal"}}');
// Adding a model was cut short.
writeFileSync(join(content, "modules/empty.json"), "");
const library = new Library(new Database(":memory:"), content);
after(() => rmSync(content, { recursive: true }));

const titles = (text: string, language?: string) => library.search(text, language).map(({ title }) => title);

test("the models have their own titles and descriptions, in every language", () => {
  assert.ok(entries.length >= 60);
  // A set as large as the catalog proves two things: no text occurs twice, and the empty module
  // file adds no record.
  for (const language of ["en", ...LANGUAGES])
    for (const field of ["title", "description"] as const)
      assert.equal(new Set(library.list(language).map((record) => record[field])).size, entries.length, language);
  // Lists the models whose description is still the English one, so a failure names them.
  for (const language of LANGUAGES)
    assert.deepEqual(
      entries.filter(({ texts }) => texts[language].description === texts["en"].description),
      [],
    );
});

test("every category and filter has some models, and not all", () => {
  const known = Object.values(tags).filter((tag) => typeof tag === "string");
  // Kinds are asked for in both spellings, since a record carries "Quiz" as well as "quiz".
  for (const tag of [...known, "regional", "male", "female", "Tour", "Animated", "quiz"]) {
    const { length } = library.list().filter((record) => record.tags.includes(tag));
    assert.ok(length > 0 && length < entries.length, `${length} models have the tag "${tag}"`);
  }
});

test("a search finds titles first, then descriptions, everyday words and structures", () => {
  assert.equal(titles("heart")[0], "Heart");
  assert.deepEqual(titles("breastbone"), ["Thoracic Cage"]);
  assert.deepEqual(titles("moderator bands"), ["Heart"]);
  assert.equal(titles("corazon", "es")[0], "Corazón");
  // "trabeculas" loses its "s" and is in none of the regular texts, so this reaches the fallback
  // to translated structure names.
  assert.deepEqual(titles("trabeculas", "es"), ["Corazón"]);
  // Both spellings become the same pattern, "c[ao]?ecum".
  assert.deepEqual(titles("cecum"), titles("caecum"));
  assert.equal(titles("coeur", "fr")[0], "Cœur");
  assert.equal(titles("כבד", "he")[0], "הכבד וכיס המרה");
  assert.deepEqual(titles("חידון", "he").sort(), titles("בוחן", "he").sort());
  // A stem must begin a word, so the inside of "heart" doesn't count.
  assert.deepEqual(titles("eart"), []);
  // Little words tell nothing, and where no model holds all others, those with most of them come.
  for (const [phrase, title, language] of [
    ["how the heart beats", "Heart"],
    ["where is the pancreas?", "Pancreas"],
    ["broken wrist", "Wrist Joint: Flexion and Extension"],
    ["knee pain", "Knee Joint: Flexion"],
    ["cómo funciona el corazón", "Corazón", "es"],
    ["comment fonctionne le cœur", "Cœur", "fr"],
    ["the", "Organs of the Trunk"],
  ])
    assert.equal(titles(phrase, language)[0], title, phrase);
  // The single letter "c" is dropped. If it counted, one of two words would be enough, and any
  // word beginning with "c" would match.
  for (const phrase of ["how to play the guitar", "vitamin c"]) assert.deepEqual(titles(phrase), [], phrase);
  const offered =
    "Heart Disease,Eye Health,Cancer Treatment,Pregnancy,Back Pain,Allergies,Heart Blood Flow,Nursing Procedures,Muscles,Physical Therapy";
  assert.deepEqual(
    offered.split(",").filter((words) => !titles(words).length),
    [],
  );
});
