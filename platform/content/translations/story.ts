/** The translation document of a story, matched with it by position. */
import type { SceneObject } from "../stories/document.ts";
import { nameIn } from "./names.ts";
import type { Language } from "./names.ts";
import { textIn } from "./texts.ts";

/**
 * Only markdown is named here, but texts walks whatever other keys a block holds at run time, such
 * as captions or lists of images.
 */
interface Block {
  markdown?: string;
}

/**
 * Shared by chapters, hotspots and answer options that are more than a string. A missing title or
 * description comes out of titled as a string, and missing contentBlocks as an empty list.
 */
interface Titled {
  title?: string;
  description?: string;
  contentBlocks?: Block[];
}

/**
 * The type is not carried into the translation; a question is found again by its place in the
 * chapter's list.
 */
interface Question {
  type: string;
  questionPrompt: Block[];
  explanation: Block[];
  /**
   * Options are absent for questions that have none, and the translation then holds an empty list.
   * A label is either plain text or a titled block, and its translation keeps the same shape.
   */
  data: { options?: { label: string | Titled }[] };
}

/**
 * Holds just the parts of a story that translation reads, so a fuller story object fits as well.
 */
export interface TranslatableStory {
  displayName: string;
  sceneGraph: SceneObject[];
  /**
   * A chapter's heading is its displayName; a title that comes in through Titled is overridden by
   * it before translating.
   */
  chapters: (Titled & { displayName: string; hotspots: Titled[]; quizQuestions: Question[] })[];
}

/** Texts in the blocks below a chapter's title, and the lists that hold such. */
const TEXTS = new Set(["markdown", "title", "label", "description", "caption", "alt"]);
/**
 * A list under another name is dropped with all it holds, so a new kind of block with nested texts
 * needs its list's name here and its text fields' names in TEXTS.
 */
const LISTS = new Set(["images", "positions", "items", "audio"]);

/** What has no translation keeps its English text. */
export const say = (language: Language, text: string): string =>
  textIn(language, text) ?? nameIn(language, text) ?? text;

/**
 * Builds a new object and leaves the story as it was. Chapters, hotspots, questions and options
 * are mapped one to one, so the item at index 2 belongs to index 2 of the story; scene objects are
 * found by objectId instead. Reordering or filtering a list here would put texts on the wrong
 * items.
 */
export function translation(story: TranslatableStory, language: Language): object {
  /** The same value with its texts alone, translated; lists keep their length because places in them count. */
  const texts = (value: object): object => {
    // An item that is no object, null included, becomes {} instead of being left out: ["a", {
    // title: "Brain" }] gives two items, the first empty, so the second keeps index 1.
    if (Array.isArray(value)) return value.map((item: object) => (item && typeof item === "object" ? texts(item) : {}));
    const found: Record<string, unknown> = {};
    // Keys in neither set are left out, and so is a plain object nested under a key, since only
    // lists are followed down.
    for (const [name, held] of Object.entries(value)) {
      // An empty text is skipped, so its key is absent from the result; a text without a
      // translation stays, in English, through say. { markdown: "Brain", width: 3 } in Spanish
      // becomes { markdown: "Cerebro" }.
      if (typeof held === "string" && held && TEXTS.has(name)) found[name] = say(language, held);
      else if (Array.isArray(held) && LISTS.has(name)) found[name] = texts(held);
    }
    return found;
  };
  // The default turns missing blocks into an empty list. The cast holds because texts returns an
  // array whenever it is given one.
  const blocks = (list: Block[] = []): Block[] => texts(list) as Block[];
  // Takes its argument apart by name, so further fields of a chapter or hotspot don't reach the
  // result, and hotspots.map can pass it directly because the index is ignored.
  const titled = ({ title = "", description = "", contentBlocks }: Titled): Titled => ({
    title: say(language, title),
    description: say(language, description),
    contentBlocks: blocks(contentBlocks),
  });
  // Flat, whatever the depth of the scene graph: each objectId leads straight to its translated
  // name. Two objects with the same id would share one entry, and the one visited last would set
  // it.
  const objects: Record<string, string> = {};
  // Enters an object before its children, then calls itself for each child; an object without
  // children ends the descent through the optional call.
  const collect = (object: SceneObject): void => {
    objects[object.objectId] = say(language, object.displayName);
    object.objects?.forEach(collect);
  };
  story.sceneGraph.forEach(collect);
  // Within each chapter the spread of titled comes first and supplies title, description and
  // contentBlocks; the lists after it are added beside them. The title passed in is displayName,
  // so the result has it under title and has no displayName of its own for the chapter.
  return {
    displayName: say(language, story.displayName),
    objects,
    chapters: story.chapters.map((chapter) => ({
      ...titled({ ...chapter, title: chapter.displayName }),
      annotations: [],
      hotspots: chapter.hotspots.map(titled),
      quizQuestions: chapter.quizQuestions.map((question) => ({
        questionPrompt: blocks(question.questionPrompt),
        explanation: blocks(question.explanation),
        data: {
          options:
            question.data.options?.map(({ label }) => ({
              label: typeof label === "string" ? say(language, label) : titled(label),
            })) ?? [],
        },
      })),
    })),
  };
}
