/*
 * Creates quiz questions, answer options and quiz labels, and copies questions into other
 * chapters. A new question gets the data shape that belongs to its type, with prompt and
 * explanation as one rich text block each. Copying fills in lists that older data may lack, clones
 * the data and ties its labels to the new chapter. Answers refer to options by `value`, so that id
 * is made once and kept in copies.
 */
import { idWithPrefix } from "@app/core/util/ids";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { copyContentBlocks, createContentBlock, normalizeContentBlocks } from "../blocks/content-blocks";
import { deepCopy } from "@app/core/util/deep-copy";
import { Label, PinType } from "../labels/label";
import {
  type LabelAnatomyData,
  type QuestionOption,
  type QuizQuestion,
  type QuizQuestionOf,
  QuizQuestionType,
} from "./quiz-question";

export function createQuestionOption(label = ""): QuestionOption<string> {
  return { value: idWithPrefix("question-option"), label };
}

export function createLabelOption(label: Label): QuestionOption<Label> {
  return { value: idWithPrefix("question-option"), label };
}

function createQuestionData(type: QuizQuestionType): QuizQuestion["data"] | undefined {
  switch (type) {
    case QuizQuestionType.MultipleChoice: {
      // The first option counts as correct from the start, so `correctAnswer` points to an
      // existing option before the author chooses one.
      const options = [createQuestionOption(), createQuestionOption()];
      return { options, correctAnswer: options[0].value };
    }
    case QuizQuestionType.SelectAnatomy:
      return { showAnswerList: true, selectType: "all", correctAnswer: [] };
    case QuizQuestionType.LabelAnatomy:
      return { options: [], correctAnswer: [] };
    case QuizQuestionType.Instructions:
      // An empty object and not undefined, because `createQuestion` takes missing data as the sign
      // of an unknown type.
      return {};
    default:
      return undefined;
  }
}

/** A new, still empty question; nothing for an unknown type. */
export function createQuestion<T extends QuizQuestionType>(type: T): QuizQuestionOf<T> | undefined {
  const data = createQuestionData(type);
  if (!data) return undefined;
  return {
    id: idWithPrefix("question"),
    chapterId: "",
    type,
    questionPrompt: [createContentBlock(ContentBlockType.RichText)],
    data,
    explanation: [createContentBlock(ContentBlockType.RichText)],
    nextLabel: "",
    showChapterLabels: false,
    sceneConfig: {},
  } as unknown as QuizQuestionOf<T>;
}

/** What the label needs of a pick in the scene. */
export interface QuizLabelHit {
  objectId: string;
  /**
   * Weights of the triangle's corners that place the point within triangle `triIndex`.
   */
  barycentric: ArrayLike<number>;
  /** Model units. */
  worldPos: ArrayLike<number>;
  triIndex: number;
  renderableIndex?: number;
}

/** The quiz label for a point picked on an object, named after the object. */
export function createQuizLabel(chapterId: string, node: { label?: unknown }, hit: QuizLabelHit, dir: number[]): Label {
  // `Array.from` turns array-likes such as typed arrays into plain arrays of the label's own, so
  // reusing the hit later doesn't move the label. `dir` is kept as passed. An object without a
  // label gives an empty title.
  return Object.assign(new Label(String(node.label ?? "").trim()), {
    id: idWithPrefix("quiz-label"),
    chapterId,
    offset: [32, 0],
    objectId: hit.objectId,
    barycentric: Array.from(hit.barycentric),
    pos: Array.from(hit.worldPos),
    primitiveIndex: hit.triIndex,
    renderableIndex: hit.renderableIndex ?? 0,
    dir,
    occludable: true,
    shown: true,
    pinType: PinType.Sequential,
  });
}

/** The lists that screens go through, for documents that lack them. */
const createEmptyLists = (): Record<QuizQuestionType, object> => ({
  [QuizQuestionType.MultipleChoice]: { options: [] },
  [QuizQuestionType.SelectAnatomy]: { correctAnswer: [] },
  [QuizQuestionType.LabelAnatomy]: { options: [], correctAnswer: [] },
  [QuizQuestionType.Instructions]: {},
});

function copyData(question: QuizQuestion, chapterId: string): QuizQuestion["data"] {
  // The empty lists come first, so the question's own values win and only missing keys are filled.
  // The deep copy matters below, where labels are changed: without it the original question's
  // labels would move to the new chapter.
  const data = { ...createEmptyLists()[question.type], ...deepCopy(question.data) };
  if (question.type === QuizQuestionType.LabelAnatomy) {
    const answers = data as LabelAnatomyData;
    // Options without a label are dropped first, as the next loop writes to each label.
    answers.options = answers.options.filter(({ label }) => !!label);
    for (const { label } of answers.options) label.chapterId = chapterId;
  }
  return data as QuizQuestion["data"];
}

/** The question as another chapter's own. Option values stay, so the correct answer stays valid. */
export function copyQuestion<T extends QuizQuestion>(
  question: T,
  id: string,
  chapterId: string,
  renewBlockIds = false,
): T {
  // Block ids are renewed on request only; otherwise the same blocks are normalized, with a
  // missing list read as an empty one.
  const copyBlocks = (blocks: T["questionPrompt"]) =>
    normalizeContentBlocks(renewBlockIds ? copyContentBlocks(blocks) : (blocks ?? []));
  return {
    ...question,
    id,
    chapterId,
    data: copyData(question, chapterId),
    questionPrompt: copyBlocks(question.questionPrompt),
    explanation: copyBlocks(question.explanation),
  };
}
