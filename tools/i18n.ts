// Collects the texts marked for translation and writes one file for each language: npm run i18n [-- --check]
// i18n/<area>.json holds the translations by English text, so that moving a text between screens loses nothing.
// A word with a second meaning gets an id of its own ($localize`:@@id:Word`) and is listed as "@@id".
import { spawnSync } from "node:child_process";
import { mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

const LANGUAGES = { es: "es-ES", fr: "fr-FR", it: "it-IT", pt: "pt-BR", he: "he-IL" } as const;
type Language = keyof typeof LANGUAGES;
type Translations = Record<string, Partial<Record<Language, string>>>;

const checkOnly = process.argv.includes("--check");
const out = "assets/shared/locales";
mkdirSync(out, { recursive: true });
const messages = extract();
const known = readTranslations();
const texts = new Set(Object.values(messages).flatMap((text) => [text, text.trim()]));
const missing: string[] = [];
let stale = false;

write("en-US", messages);
for (const [language, file] of Object.entries(LANGUAGES) as [Language, string][]) {
  const translated: Record<string, string> = {};
  for (const [id, text] of Object.entries(messages)) {
    const translation = known[`@@${id}`]?.[language] ?? translate(text, language);
    if (translation && samePlaceholders(text, translation)) translated[id] = translation;
    else missing.push(`${language}  ${JSON.stringify(text)}${translation ? "  (placeholders differ)" : ""}`);
  }
  write(file, translated);
}
const unused = Object.keys(known).filter((text) => !texts.has(text) && !(text.replace(/^@@/, "") in messages));
console.log(
  `${new Set(Object.values(messages)).size} texts, ${missing.length} translations missing, ${unused.length} translated texts that no screen shows`,
);
if (missing.length) console.log(missing.slice(0, 200).join("\n"));
if (process.argv.includes("--unused")) console.log(unused.map((text) => JSON.stringify(text)).join("\n"));
if (checkOnly && stale) console.log("The language files are out of date: npm run i18n writes them.");
process.exit(checkOnly && (missing.length || stale) ? 1 : 0);

/** A text's own translation, or that of the same text without the blanks that a template's line breaks leave. */
function translate(text: string, language: Language): string | undefined {
  const words = text.trim();
  const translation = known[text]?.[language] ?? known[words]?.[language];
  return translation && text.replace(words, () => translation.trim());
}

/** Message ids with their English texts, as the application's build gives them. */
function extract(): Record<string, string> {
  const folder = mkdtempSync(join(tmpdir(), "i18n-"));
  const args = ["node_modules/@angular/cli/bin/ng.js", "extract-i18n", "--format", "json", "--output-path", folder];
  const { status, stderr, stdout } = spawnSync(process.execPath, args, { encoding: "utf8" });
  if (status !== 0) throw new Error(`The texts could not be collected:\n${stdout}${stderr}`);
  const { translations } = JSON.parse(readFileSync(join(folder, "messages.json"), "utf8")) as {
    translations: Record<string, string>;
  };
  rmSync(folder, { recursive: true });
  return translations;
}

function readTranslations(): Translations {
  const files = readdirSync("i18n").filter((name) => name.endsWith(".json"));
  return Object.assign(
    {},
    ...files.map((name) => JSON.parse(readFileSync(join("i18n", name), "utf8"))),
  ) as Translations;
}

function samePlaceholders(text: string, translation: string): boolean {
  const names = (value: string) => [...new Set(value.match(/\{\$[^}]+\}/g) ?? [])].sort().join();
  return names(text) === names(translation);
}

function write(name: string, translations: Record<string, string>) {
  const file = join(out, `${name}.json`);
  const sorted = Object.fromEntries(Object.entries(translations).sort(([a], [b]) => a.localeCompare(b)));
  const text = `${JSON.stringify({ locale: name, translations: sorted }, null, 1)}\n`;
  let before = "";
  try {
    before = readFileSync(file, "utf8");
  } catch {
    // the first time
  }
  if (before === text) return;
  stale = true;
  if (!checkOnly) writeFileSync(file, text);
}
