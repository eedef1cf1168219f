import { existsSync, readFileSync, readdirSync, statSync } from "node:fs";
import { join } from "node:path";
import type { Database } from "./database.ts";
import { fileBelow } from "./files.ts";
import type { StoryDocument } from "./saved-models.ts";

/** What the library says of a model besides what stands in its story. */
interface Entry {
  description: string;
  tags: string[];
}

const body = ["live", "web platform", "system", "regional", "male", "Anatomy and Physiology", "Gross Anatomy"];
const ENTRIES: Record<string, Entry | undefined> = {
  "production/maleAdult/human-body": {
    description: "The whole body from the skin to the bones, one organ system after the other.",
    tags: [...body, "Primary Care", "Anatomy for Medical Students", "Tour", "featured"],
  },
  "production/maleAdult/heart": {
    description: "The beating heart: its chambers, valves and vessels, with a quiz at the end.",
    tags: [
      ...body,
      "Thorax",
      "Cardiology",
      "Anatomy for Medical Students",
      "Animated",
      "Tour",
      "Quiz",
      "featured",
      "new",
    ],
  },
  "production/maleAdult/skeleton-tour": {
    description: "Every bone of the skeleton, and how its joints move.",
    tags: [
      ...body,
      ...["Upper Limb", "Lower Limb", "Back", "Orthopedics and Rheumatology", "Physical Therapy"],
      ...[
        "Anatomy for Physical Therapy Students",
        "Bony Landmarks, Origins, and Insertions",
        "Animated",
        "Tour",
        "new",
      ],
    ],
  },
};
const UNKNOWN: Entry = { description: "", tags: ["live", "web platform", "system"] };

export interface LibraryRecord {
  id: string;
  type: "module";
  module_name: string;
  title: string;
  description: string;
  tags: string[];
  [more: string]: unknown;
}

/** The platform's own models, as searches and collections list them. */
export class Library {
  private readonly folder: string;
  private readonly translations: string;
  private readonly db: Database;

  constructor(db: Database, content: string) {
    this.db = db;
    this.folder = join(content, "modules");
    this.translations = join(content, "tr");
  }

  list(language = "en"): LibraryRecord[] {
    const made = existsSync(this.folder)
      ? readdirSync(this.folder, { recursive: true, encoding: "utf8" }).filter((name) => name.endsWith(".json"))
      : [];
    const ids = new Set(made.map((name) => name.replaceAll("\\", "/").slice(0, -".json".length)));
    for (const { id } of this.db.table<{ id: string }>("module").all()) ids.add(id);
    return [...ids].sort().flatMap((id) => this.find(id, language) ?? []);
  }

  /** Takes a model's path or the id that the search gives. */
  find(id: string, language = "en"): LibraryRecord | undefined {
    const path = id.startsWith("Condition.content.")
      ? id
          .slice("Condition.content.".length)
          .replace(/\.json$/, "")
          .replaceAll(".", "/")
      : id.replace(/\.json$/, "");
    const saved = this.db.table<{ index: StoryDocument }>("module").get(path);
    const file = fileBelow(this.folder, `${path}.json`);
    const isMade = !!file && existsSync(file);
    const story = saved?.index ?? (isMade ? readJson<StoryDocument>(file) : undefined);
    if (!story) return undefined;
    const date = isMade ? statSync(file).mtime.toISOString() : new Date(0).toISOString();
    const { description, tags } = ENTRIES[path] ?? UNKNOWN;
    return {
      id: `Condition.content.${path.replaceAll("/", ".")}.json`,
      type: "module",
      module_name: path.split("/").at(-1) ?? path,
      title: this.translatedTitle(path, language) ?? story.displayName ?? path,
      description,
      tags: [...new Set([...tags, ...(story.tags ?? [])])],
      thumbnail_url: `/thumbs/modules/${path}/small/index.jpg`,
      author: "",
      author_first_name: "",
      create_date_time: date,
      update_date_time: date,
      is_owner: false,
      favorite: false,
      unavailable: false,
      group_access: [],
    };
  }

  private translatedTitle(path: string, language: string): string | undefined {
    const file = language === "en" ? undefined : fileBelow(this.translations, `${language}/${path}.json`);
    return file && existsSync(file) ? readJson<StoryDocument>(file).displayName : undefined;
  }
}

const readJson = <T>(file: string) => JSON.parse(readFileSync(file, "utf8")) as T;

/** The records that hold every word, those first whose title does. */
export function searchRecords<T extends { title: string; description?: string; tags: string[] }>(
  records: readonly T[],
  text: string,
): T[] {
  const words = text
    .toLowerCase()
    .split(/[\s+]+/)
    .filter(Boolean);
  const rank = ({ title, description = "", tags }: T) => {
    const name = title.toLowerCase();
    const all = [name, description, ...tags].join(" ").toLowerCase();
    if (words.every((word) => name.includes(word))) return 0;
    return words.every((word) => all.includes(word)) ? 1 : 2;
  };
  return records
    .map((record) => ({ record, place: rank(record) }))
    .filter(({ place }) => place < 2)
    .sort((a, b) => a.place - b.place)
    .map(({ record }) => record);
}
