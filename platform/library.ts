import { existsSync, readFileSync, readdirSync, statSync } from "node:fs";
import { join } from "node:path";
import type { CatalogEntry } from "./content/library/samples.ts";
import type { Database } from "./database.ts";
import { fileBelow } from "./files.ts";
import type { StoredModule } from "./routes/content-database.ts";
import { type StoryDocument, readHeading } from "./saved-models.ts";

const LISTED = ["live", "web platform"];
/** The filters know these kinds with a capital, the cards' flags without. */
const KINDS = ["Animated", "Tour", "Quiz"];
const DAY = 86_400_000;

/** Words of a phrase that tell nothing of what it is about, without accents. */
const LITTLE_WORDS: Partial<Record<string, string>> = {
  en: "a about an and are at be by can do does for from how i in is it its me my need of on or our s show tell the to we what when where which why with you your",
  es: "a al como con cual cuales de del donde el en es esta estan la las lo los me mi mis muestra para por que se son su sus un una y",
  fr: "a au aux avec comment d dans de des du en est et l la le les ma mes moi mon montre ou par pour pourquoi qu que quel quelle qui quoi ressemble s se sert sont sur un une",
  it: "a agli ai al alla alle che come con cosa d da dal dalla de degli dei del dell della delle dello di dove e gli i il in l la le lo mi mostra nel nella per perche serve si sono su un una",
  pt: "a ao aos as com como da das de do dos e em me meu minha mostra na nas no nos o onde os para por porque qual que se um uma",
  he: "איך איפה את היכן הוא היא זה למה מה מהו מהי מדוע עם על של שלי",
};

export interface LibraryRecord {
  id: string;
  type: "module";
  module_name: string;
  title: string;
  description: string;
  tags: string[];
  [more: string]: unknown;
}

/** What the library needs of a story, which is far smaller than the story. */
interface Summary {
  title: string;
  tags: string[];
  /** The first chapter's image, where the story names it: a module that was saved here has no other. */
  thumbnail: string;
  /** Titles of its chapters and labels. */
  headings: string;
  /** Names of all its structures. */
  structures: string;
}

/** The platform's own models, as searches and collections list them. */
export class Library {
  private readonly content: string;
  private readonly folder: string;
  private readonly db: Database;
  private readonly files = new Map<string, { changed: number; value: unknown }>();

  constructor(db: Database, content: string) {
    this.db = db;
    this.content = content;
    this.folder = join(content, "modules");
  }

  /** In the catalog's order; what it doesn't know follows by path. */
  list(language = "en"): LibraryRecord[] {
    return this.paths().flatMap((path) => this.entry(path, language)?.record ?? []);
  }

  /**
   * The models that hold every word that says something, or else those that hold the most, and half at least: by title
   * first, then by description and tags, then by what is in them. Where all are far-fetched, titles with one of the words
   * come before them.
   */
  search(text: string, language = "en"): LibraryRecord[] {
    const words = plain(text).split(" ").filter(Boolean);
    const little = LITTLE_WORDS[language]?.split(" ") ?? [];
    const telling = words.filter((word) => word.length > 1 && !little.includes(word));
    // "Muscles" finds "muscle", and "allergies" "allergy"; "esophagus" finds "oesophagus" and the other way round.
    const stems = (telling.length ? telling : words)
      .map((word) => (word.length > 4 ? word.replace(/(?:ies|s)$/, "") : word))
      .map((word) => word.replace(/[ao]?e(?=\p{L}{3})/gu, "[ao]?e"));
    const models = this.paths()
      .flatMap((path) => this.entry(path, language) ?? [])
      .map(({ record, texts }) => {
        const searched = texts.map((text) => ` ${plain(text)}`);
        const held = searched.map((text) => stems.filter((stem) => holds(text, stem)));
        const levels = stems.map((stem) => held.findIndex((some) => some.includes(stem))).filter((level) => level >= 0);
        // Only its structures, which are many, complete what its other texts lack.
        const isFarFetched = levels.includes(3) && held[3].length < levels.length;
        return { record, levels, isFarFetched };
      });
    const most = Math.max(Math.ceil(stems.length / 2), ...models.map(({ levels }) => levels.length));
    let found = models.filter(({ levels }) => levels.length === most);
    // "Knee pain" asks for the knee rather than for a pain elsewhere in a model that has a knee.
    if (found.length && found.every(({ isFarFetched }) => isFarFetched))
      found = models.filter((model) => model.levels.includes(0) || found.includes(model));
    if (found.length)
      return found.sort((a, b) => Math.max(...a.levels) - Math.max(...b.levels)).map(({ record }) => record);
    // Searched together with the other texts, the structures' names in the reader's language would blur many phrases.
    return this.paths()
      .filter((path) => stems.every((stem) => holds(this.translatedNames(path, language), stem)))
      .flatMap((path) => this.find(path, language) ?? []);
  }

  /** Takes a model's path or the id that the search gives. */
  find(id: string, language = "en"): LibraryRecord | undefined {
    const name = id.replace(/\.json$/, "");
    const prefix = "Condition.content.";
    return this.entry(name.startsWith(prefix) ? name.slice(prefix.length).replaceAll(".", "/") : name, language)
      ?.record;
  }

  private paths(): string[] {
    const made = existsSync(this.folder)
      ? readdirSync(this.folder, { recursive: true, encoding: "utf8" }).filter((name) => name.endsWith(".json"))
      : [];
    const paths = made.map((name) => name.replaceAll("\\", "/").slice(0, -".json".length));
    for (const { id } of this.db.table<{ id: string }>("module").all()) paths.push(id);
    return [...new Set([...this.catalog().map(({ id }) => id), ...paths.sort()])];
  }

  private translatedNames(path: string, language: string): string {
    const file = fileBelow(join(this.content, "tr"), `${language}/${path}.json`);
    return this.read(file, ({ objects }: { objects: object }) => ` ${plain(Object.values(objects).join(" "))}`) ?? "";
  }

  /** A model's record, and the texts that find it from the most telling to the least. */
  private entry(path: string, language: string): { record: LibraryRecord; texts: string[] } | undefined {
    const saved = this.db.table<StoredModule>("module").get(path);
    const file = fileBelow(this.folder, `${path}.json`);
    const story = saved ? summarize(saved.index) : this.read(file, summarize);
    if (!story) return undefined;
    const place = this.catalog().findIndex(({ id }) => id === path);
    const listed: CatalogEntry | undefined = this.catalog()[place];
    const english = listed?.texts["en"];
    const own = listed && Object.hasOwn(listed.texts, language) ? listed.texts[language] : english;
    const title = (own && story.title === english?.title ? own.title : story.title) || path;
    const description = own?.description ?? "";
    const tags = withKinds([...LISTED, ...(saved ? [] : (listed?.tags ?? ["system"])), ...story.tags]);
    // The samples are made within a second; dates apart give "Most Recent" something to sort by.
    const age = tags.includes("new") ? 0 : (place + 1) * DAY;
    const date = saved?.saved ?? new Date(file && existsSync(file) ? statSync(file).mtimeMs - age : 0).toISOString();
    const record: LibraryRecord = {
      id: `Condition.content.${path.replaceAll("/", ".")}.json`,
      type: "module",
      module_name: path.split("/").at(-1) ?? path,
      title,
      description,
      tags,
      thumbnail_url: (saved && story.thumbnail) || `/thumbs/modules/${path}/small/index.jpg`,
      author: "",
      author_first_name: "",
      create_date_time: date,
      update_date_time: date,
      is_owner: false,
      favorite: false,
      unavailable: false,
      group_access: [],
    };
    const about = [description, english?.description, listed?.words, ...tags].join(" ");
    return { record, texts: [`${title} ${story.title}`, about, story.headings, story.structures] };
  }

  private catalog(): CatalogEntry[] {
    return this.read(join(this.content, "catalog.json"), (entries: CatalogEntry[]) => entries) ?? [];
  }

  /** What `digest` makes of a JSON file, kept until the file changes. */
  private read<Held, T>(file: string | undefined, digest: (held: Held) => T): T | undefined {
    const changed = file ? statSync(file, { throwIfNoEntry: false })?.mtimeMs : undefined;
    if (!file || changed === undefined) return undefined;
    try {
      if (this.files.get(file)?.changed !== changed)
        this.files.set(file, { changed, value: digest(JSON.parse(readFileSync(file, "utf8")) as Held) });
    } catch {
      // One broken file mustn't cost the whole library.
      return undefined;
    }
    return this.files.get(file)?.value as T;
  }
}

/** Lower case, without ligatures, accents and punctuation. */
export const plain = (text: string): string =>
  text
    .toLowerCase()
    .replaceAll("œ", "oe")
    .replaceAll("æ", "ae")
    .normalize("NFD")
    .replace(/\p{M}/gu, "")
    .replace(/[^\p{L}\p{N}]+/gu, " ");

/** Whether the stem begins a word. Hebrew attaches "and", "the", "in" and the like to it, one letter each. */
const holds = (text: string, stem: string): boolean => new RegExp(` [הובכלמש]{0,2}${stem}`).test(text);

function withKinds(tags: string[]): string[] {
  const kinds = KINDS.filter((kind) => tags.includes(kind) || tags.includes(kind.toLowerCase()));
  return [...new Set([...tags, ...kinds, ...kinds.map((kind) => kind.toLowerCase())])];
}

/** Every text under one of these member names, however deep, each once. */
function textsOf(value: unknown, members: string[], found = new Set<string>()): Set<string> {
  for (const [name, held] of Object.entries(value && typeof value === "object" ? value : {})) {
    if (typeof held !== "string") textsOf(held, members, found);
    else if (members.includes(name)) found.add(held);
  }
  return found;
}

const summarize = (story: StoryDocument): Summary => ({
  ...readHeading(story),
  headings: [...textsOf(story.chapters, ["displayName", "title"])].join(" "),
  structures: [...textsOf(story["sceneGraph"], ["displayName"])].join(" "),
});
