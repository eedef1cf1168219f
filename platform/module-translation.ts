import type { StoryDocument } from "./saved-models.ts";

type Fields = Record<string, unknown>;

export interface Translation {
  objects?: Record<string, string>;
  [more: string]: unknown;
}

/** The made story's texts with their translations, which stand in lists of the same order. */
function pairTexts(made: Fields, translation: object, pairs = new Map<unknown, string>()): Map<unknown, string> {
  for (const [name, held] of Object.entries(translation)) {
    // Chapters have a display name where their translations have a title.
    const text = made[name] ?? (name === "title" && made["displayName"]);
    if (!text) continue;
    if (typeof held === "string") pairs.set(text, held);
    else pairTexts(text as Fields, held as object, pairs);
  }
  return pairs;
}

/**
 * The translation of a module that was saved here. The application matches lists by position, and a save moves chapters
 * and labels: each text is looked up in the module as it was made, and one that was changed stays as it was written.
 */
export function translateSaved(saved: StoryDocument, made: StoryDocument, translation: Translation): object {
  const { objects, ...texts } = translation;
  const pairs = pairTexts(made, texts);
  const chapters = (saved.chapters as Fields[] | undefined)?.map(
    ({ displayName, description, contentBlocks, hotspots, quizQuestions }) => ({
      title: displayName,
      description,
      contentBlocks,
      hotspots,
      quizQuestions,
    }),
  );
  const story = JSON.stringify({ displayName: saved.displayName, chapters });
  return { objects, ...(JSON.parse(story, (_name, held: unknown) => pairs.get(held) ?? held) as object) };
}

interface Named {
  objectId?: string;
  displayName?: string;
  objects?: Named[];
}

/** Fields of a story that hold its texts. */
const TEXTS = new Set(["displayName", "altText", "title", "description", "markdown", "label", "caption", "alt"]);

/** The story of a module in another language. A text that was changed since the module was made stays as written. */
export function translateStory(
  saved: StoryDocument,
  made: StoryDocument,
  { objects = {}, ...texts }: Translation,
): StoryDocument {
  const names = new Map<unknown, string>();
  const pairNames = (list: Named[] = []) => {
    for (const { objectId, displayName, objects: inner } of list) {
      names.set(displayName, objects[objectId ?? ""] ?? "");
      pairNames(inner);
    }
  };
  pairNames(made["sceneGraph"] as Named[] | undefined);
  const translate = (part: object, pairs: Map<unknown, string>) =>
    JSON.parse(JSON.stringify(part), (name, held) => (TEXTS.has(name) && pairs.get(held)) || held) as object;
  const { displayName, sceneGraph, chapters } = saved;
  return {
    ...saved,
    ...translate({ displayName, chapters }, pairTexts(made, texts)),
    ...translate({ sceneGraph }, names),
  };
}
