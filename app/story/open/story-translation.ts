/*
 * Writes translated texts into a story document, in place. translateStory walks from the
 * document's own texts to the scene objects and then the chapters, where it hands annotations,
 * hotspots and quiz questions to the smaller functions. Objects are found by id, everything else
 * by its position in the list. Whether a missing text keeps or clears the original differs from
 * function to function, so check that before sharing code between them.
 */
import { type QuestionOption, type QuizQuestion, QuizQuestionType } from "../quiz/quiz-question";
import type { ContentBlock } from "../blocks/content-block";
import type { SceneObjectRecord, Story } from "./story.records";

type Fields = Record<string, unknown>;

/** The texts of a chapter, annotation, hotspot or label. */
export interface TranslationEntry {
  title?: string;
  description?: string;
  contentBlocks?: Fields[];
}

export interface QuestionTranslation {
  nextLabel?: string;
  questionPrompt?: { markdown?: string }[];
  explanation?: { markdown?: string }[];
  /**
   * A plain text for most question types; for LabelAnatomy an entry with a title and description
   * of its own.
   */
  data?: { options?: { label?: string | TranslationEntry }[] };
}

export interface ChapterTranslation extends TranslationEntry {
  annotations?: TranslationEntry[];
  hotspots?: TranslationEntry[];
  quizQuestions?: QuestionTranslation[];
}

/** A document's texts in another language; lists are matched by position. */
export interface StoryTranslation {
  displayName?: string;
  description?: string;
  /** Object id to display name. */
  objects?: Record<string, string>;
  chapters?: ChapterTranslation[];
}

/** Calls back for every item that has a partner at its position. */
function forEachPair<A, B>(
  items: readonly A[] | null | undefined,
  partners: readonly B[] | null | undefined,
  apply: (item: A, partner: B) => void,
) {
  // Lists of different lengths are fine: with three items and two partners the third item keeps
  // its text, and surplus partners are ignored.
  items?.forEach((item, index) => {
    const partner = partners?.[index];
    if (partner !== undefined && partner !== null) apply(item, partner);
  });
}

export function translateObject(object: SceneObjectRecord, names: Readonly<Record<string, string>>): void {
  // An object without an id looks up the empty string. A missing or empty name leaves the display
  // name as it was.
  const name = names[object.objectId ?? ""];
  if (name) object.displayName = name;
  for (const child of object.objects ?? []) translateObject(child, names);
}

/** Merges the entry into the block, at any depth; what the entry lacks stays. */
export function translateContentBlock(block: ContentBlock, entry: Fields): void {
  merge(block as unknown as Fields, entry);
}

/**
 * Lists are merged by index like records: ["a", "b"] with ["x"] becomes ["x", "b"]. A value
 * replaces what is held unless both are objects, so null overwrites too.
 */
function merge(target: Fields, source: Fields): void {
  for (const [name, value] of Object.entries(source)) {
    // Reading this name from the target gives its prototype, and merging into that would change
    // every object that shares it.
    if (name === "__proto__") continue;
    const held = target[name];
    const isNested = typeof value === "object" && value !== null && typeof held === "object" && held !== null;
    if (isNested) merge(held as Fields, value as Fields);
    else target[name] = value;
  }
}

/** An entry that lacks a text clears it. */
export function translateMetaInfo(target: object, entry: TranslationEntry): void {
  const record = target as Fields;
  // The entry calls it title, whichever of the two names the target uses. Fields that the target
  // lacks are not added.
  if ("displayName" in record) record["displayName"] = entry.title;
  if ("title" in record) record["title"] = entry.title;
  if ("description" in record) record["description"] = entry.description;
  const { contentBlocks } = record;
  // Unlike the texts above, blocks stay as they are when the entry has none.
  if (Array.isArray(contentBlocks) && Array.isArray(entry.contentBlocks)) {
    forEachPair(contentBlocks as ContentBlock[], entry.contentBlocks, translateContentBlock);
  }
}

export function translateQuizQuestion(question: QuizQuestion, entry: QuestionTranslation): void {
  if (entry.nextLabel) question.nextLabel = entry.nextLabel;
  for (const field of ["questionPrompt", "explanation"] as const) {
    forEachPair(question[field], entry[field], (block, { markdown }) => {
      // An empty string is taken over here; only an absent markdown keeps the original.
      if (markdown !== undefined) (block as { markdown?: string }).markdown = markdown;
    });
  }
  const { options } = (question.data ?? {}) as { options?: QuestionOption[] };
  forEachPair(options, entry.data?.options, (option, { label }) => {
    // LabelAnatomy options hold a whole label record, which is translated inside; replacing it
    // would lose its other fields.
    if (question.type !== QuizQuestionType.LabelAnatomy) option.label = label as string;
    else if (option.label && label) translateMetaInfo(option.label as object, label as TranslationEntry);
  });
}

/** Puts the translated texts into the document, which is changed and returned. */
export function translateStory(story: Story, translation: StoryTranslation): Story {
  if (translation.displayName) story.displayName = translation.displayName;
  if (translation.description) story.description = translation.description;
  const names = translation.objects ?? {};
  // The roots themselves keep their names; only the objects below them are translated.
  for (const root of story.sceneGraph ?? []) for (const object of root.objects ?? []) translateObject(object, names);
  forEachPair(story.chapters, translation.chapters, (chapter, entry) => {
    // Translations hold no alternative texts, but most chapters repeat their title there.
    if (chapter.altText && chapter.altText === chapter.displayName) chapter.altText = entry.title;
    // Has to follow the comparison above, which needs the untranslated name. With both texts
    // "Heart" and the title "Herz", both become "Herz".
    translateMetaInfo(chapter, entry);
    forEachPair(chapter.annotations, entry.annotations, translateMetaInfo);
    forEachPair(chapter.hotspots, entry.hotspots, translateMetaInfo);
    forEachPair(chapter.quizQuestions, entry.quizQuestions, translateQuizQuestion);
  });
  return story;
}
