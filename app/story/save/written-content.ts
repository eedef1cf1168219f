/*
 * Builds two plain texts from a model: its chapters with their legends and labels, and the key to
 * its quiz. Each exported function maps over its records in the order given and joins the sections
 * that the private writers return as strings. A legend, label list or explanation without content
 * comes back as an empty string, so its heading vanishes with it. Nothing here keeps state or
 * changes its input.
 */
import { type QuizQuestion, QuizQuestionType } from "../quiz/quiz-question";
import { ColorUtils } from "@app/core/color/color-utils";
import type { LegendBlock, LegendItem } from "../blocks/content-block";
import type { Chapter } from "../chapters/chapter";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import type { Label } from "../labels/label";
import type { LegendEntry, Story } from "../open/story.records";

/** Always English, like the rest of the quiz key. */
const questionTitles: Record<QuizQuestionType, string> = {
  [QuizQuestionType.MultipleChoice]: "Multiple Choice",
  [QuizQuestionType.SelectAnatomy]: "Select Anatomy in 3D",
  [QuizQuestionType.LabelAnatomy]: "Label Anatomy",
  [QuizQuestionType.Instructions]: "Text Block",
};

const toHex = (colors: LegendEntry["colors"]): string => ColorUtils.rgbToHex(colors, true);
/**
 * Spells out the layout's trailing spaces, which would be invisible in a template and easily
 * stripped by an editor.
 */
const blanks = (count: number): string => " ".repeat(count);

/** The chapter's legend blocks. Only a chapter without any is described by its `legend`, from which blocks are built. */
function getLegendItems({ contentBlocks, legend }: Chapter): LegendItem[] {
  const blocks = (contentBlocks ?? []).filter(({ type }) => type === ContentBlockType.Legend) as LegendBlock[];
  if (!blocks.length) return (legend ?? []).map(({ label, colors }) => ({ label, color: toHex(colors) }));
  // An item needs a label or a color to stay. Blocks whose items are all blank therefore give an
  // empty list, not the fallback to `legend`.
  return blocks.flatMap(({ items }) => items ?? []).filter(({ label, color }) => label || color);
}

function writeLegend(items: readonly LegendItem[]): string {
  if (!items.length) return "";
  // An empty color adds no brackets: "Skin" with "#aa0000" becomes "* Skin (#aa0000)", without a
  // color just "* Skin".
  const entries = items.map(({ label, color }) => `\n* ${label}${color && ` (${color})`}\n`);
  return `\n## Legend\n${entries.join("")}`;
}

function writeLabels(labels: readonly Label[]): string {
  if (!labels.length) return "";
  const entries = labels.map(({ title, contentBlocks }) => {
    const text = getContentBlocksText(contentBlocks);
    return `\n* ${title}\n${text && `\n${blanks(2)}> ${text}\n`}`;
  });
  return `\n## Labels\n${entries.join("")}`;
}

function writeChapter(chapter: Chapter, index: number, labels: readonly Label[]): string {
  // An empty name gets the placeholder too, which `??` would let through.
  const title = chapter.displayName || "-No Title-";
  const text = getContentBlocksText(chapter.contentBlocks) || "-No Description-";
  // The labels of all chapters come in, so each chapter picks its own by id. A label whose chapter
  // isn't in the list is written nowhere.
  const own = labels.filter(({ chapterId }) => chapterId === chapter.id);
  const heading = `\n---\n\n# Chapter ${index + 1}: ${title}\n\n${text}\n${blanks(6)}`;
  return heading + writeLegend(getLegendItems(chapter)) + writeLabels(own);
}

/** All words of a model, chapter by chapter, in a layout close to Markdown. */
export function exportWrittenContent(
  { displayName }: Pick<Story, "displayName">,
  chapters: readonly Chapter[],
  labels: readonly Label[],
): string {
  const opening = `\n${displayName ?? ""}\n${blanks(4)}`;
  return opening + chapters.map((chapter, index) => writeChapter(chapter, index, labels)).join("");
}

function writeAnswers(question: QuizQuestion): string {
  switch (question.type) {
    case QuizQuestionType.MultipleChoice: {
      const { options, correctAnswer } = question.data;
      // Compares the option's value, not its visible label, with the one correct answer.
      const mark = (value: string) => (value === correctAnswer ? "- CORRECT" : "");
      return options
        .map(({ value, label }, index) => `\n## ANSWER ${index + 1} ${mark(value)}\n${label}\n${blanks(12)}`)
        .join("");
    }
    case QuizQuestionType.SelectAnatomy:
      // Here the correct answer is a list, written as the raw object ids under a single heading.
      return `\n## ANSWERS\n${blanks(10)}${question.data.correctAnswer.map((id) => `\n${id}\n${blanks(12)}`).join("")}`;
    case QuizQuestionType.LabelAnatomy:
      // Each option is an answer in its own right, so they are numbered but none is marked.
      return question.data.options
        .map(({ label }, index) => `\n## ANSWER ${index + 1}\n${label.title}\n${blanks(12)}`)
        .join("");
    default:
      return "";
  }
}

/**
 * Text blocks count in the numbering as well: one between two questions makes the second of them
 * question 3.
 */
function writeQuestion(question: QuizQuestion, index: number): string {
  const prompt = getContentBlocksText(question.questionPrompt);
  const explanation = getContentBlocksText(question.explanation);
  return [
    `\n# QUESTION ${index + 1} (${questionTitles[question.type]})\n\n## PROMPT\n${prompt}\n${blanks(6)}`,
    writeAnswers(question),
    explanation && `\n${blanks(2)}\n## EXPLANATION\n${explanation}\n${blanks(8)}`,
    `\n\n\n${blanks(6)}`,
  ].join("");
}

/** The answers to a model's quiz. */
export function exportQuizKey(questions: readonly QuizQuestion[]): string {
  // `map` hands over the index as the second argument, so that parameter of `writeQuestion` has to
  // stay the position.
  return questions.map(writeQuestion).join("");
}
