/*
 * Decides whether questions are complete and whether answers are right, and sums up a whole quiz.
 * Answers arrive as one value, a list or nothing and are brought into list form, so that the
 * question types can share the same comparisons. Scoring matches submissions to questions by id
 * and judges each question on its own. The functions hold no state and leave their arguments
 * unchanged.
 */
import { type QuestionSubmission, type QuizQuestion, type QuizQuestionOf, QuizQuestionType } from "./quiz-question";

export interface QuizScore {
  /** Whole number from 0 to 100. */
  score: number;
  /**
   * Includes the text blocks.
   */
  total: number;
  /** Questions that can be answered, so without the text blocks. */
  scorableTotal: number;
  correctTotal: number;
  /** `total` less `correctTotal`: text blocks count here. */
  incorrectTotal: number;
  /**
   * Has an entry for each question; the value is undefined where nothing was submitted.
   */
  questionAnswers: Map<string, QuestionSubmission["answer"]>;
  correctQuestionAnswers: Map<string, string[]>;
}

export function isQuestionType<T extends QuizQuestionType>(
  question: QuizQuestion | null | undefined,
  type: T,
): question is QuizQuestionOf<T> {
  return question?.type === type;
}

/** Whether the question is complete enough to be asked. */
export function isQuestionValid(question: QuizQuestion): boolean {
  // The first block alone decides: it must carry non-empty markdown, whatever the later blocks
  // hold.
  const [firstBlock] = question.questionPrompt ?? [];
  if (!firstBlock || !("markdown" in firstBlock) || !firstBlock.markdown) return false;
  switch (question.type) {
    case QuizQuestionType.MultipleChoice: {
      const { options, correctAnswer } = question.data;
      // The correct choice may have been removed.
      const hasAnswer = options.some(({ value }) => value === correctAnswer);
      return options.length >= 2 && hasAnswer && options.every(({ label }) => !!label);
    }
    case QuizQuestionType.LabelAnatomy:
      return question.data.options.length >= 2 && question.data.options.every(({ label }) => !!label.title);
    case QuizQuestionType.SelectAnatomy:
      return question.data.correctAnswer.length > 0;
    default:
      // Text blocks need nothing beyond their prompt. A type unknown to the enum, as a loaded
      // document may contain, is not valid.
      return question.type === QuizQuestionType.Instructions;
  }
}

/**
 * Asks only whether an answer is set, as a non-empty string or list. It doesn't check that the
 * answer matches an option, as `isQuestionValid` does for multiple choice.
 */
export function hasCorrectAnswer(question: QuizQuestion): boolean {
  switch (question.type) {
    case QuizQuestionType.MultipleChoice:
    case QuizQuestionType.SelectAnatomy:
    case QuizQuestionType.LabelAnatomy:
      return !!question.data.correctAnswer?.length;
    default:
      return true;
  }
}

/** An answer as a list: the form in which answers are checked and shown. */
export function toAnswerList(answer: QuestionSubmission["answer"]): string[] {
  if (answer === undefined || answer === null) return [];
  return Array.isArray(answer) ? answer : [answer];
}

export function getCorrectAnswerList(question: QuizQuestion): string[] {
  return question.type === QuizQuestionType.Instructions ? [] : toAnswerList(question.data.correctAnswer);
}

function equalInOrder(a: readonly string[], b: readonly string[]): boolean {
  return a.length === b.length && a.every((value, index) => value === b[index]);
}

export function isAnswerCorrect(question: QuizQuestion | null | undefined, answer: readonly string[]): boolean {
  if (!question) return false;
  const correct = getCorrectAnswerList(question);
  // Sorts copies, so order doesn't count and neither list is rearranged: b, a equals a, b.
  // Duplicates do count: a, a doesn't equal a.
  const hasSameValues = () => equalInOrder([...answer].sort(), [...correct].sort());
  switch (question.type) {
    case QuizQuestionType.LabelAnatomy:
      // The position stands for the pin, so x, y and y, x are different answers here.
      return equalInOrder(answer, correct);
    case QuizQuestionType.MultipleChoice:
      return hasSameValues();
    case QuizQuestionType.SelectAnatomy:
      switch (question.data.selectType ?? "all") {
        case "all":
          return hasSameValues();
        case "any":
          // With a, b, c correct, a and c pass while a and d fail. The length test is needed
          // because `every` is true for an empty list.
          return answer.length > 0 && answer.every((id) => correct.includes(id));
        default:
          return false;
      }
    default:
      return false;
  }
}

/** A pin that was given another option with the right name gets its own option; the two change places. */
export function settleNamesakes(
  { data }: QuizQuestionOf<QuizQuestionType.LabelAnatomy>,
  answer: readonly string[],
): string[] {
  // Works on a copy. Say options A and C are both named "Rib", the correct order is A, B, C and
  // the answer is C, B, A: at the first pin C gives way to A, the last pin gets C in return, and
  // the result is A, B, C.
  const settled = [...answer];
  // A translation may lack a name.
  const getName = (id: string) => data.options.find(({ value }) => value === id)?.label.title?.trim();
  data.correctAnswer.forEach((own, pin) => {
    const chosen = settled[pin];
    const name = getName(own);
    // A pin without an answer has no name to compare and stays as it is, as does one with a
    // wrongly named option.
    if (chosen === own || !name || getName(chosen) !== name) return;
    // If the pin's own option is in use on another pin, that pin takes over the chosen one, so no
    // option appears twice. If it is unused, -1 skips the exchange.
    const holder = settled.indexOf(own);
    if (holder >= 0) settled[holder] = chosen;
    settled[pin] = own;
  });
  return settled;
}

export function scoreQuiz(questions: readonly QuizQuestion[], submissions: readonly QuestionSubmission[]): QuizScore {
  // The first submission for a question counts; later ones with the same id are ignored.
  const findAnswer = (id: string) => submissions.find(({ questionId }) => questionId === id)?.answer;
  const questionAnswers = new Map(questions.map(({ id }) => [id, findAnswer(id)]));
  const scorable = questions.filter(({ type }) => type !== QuizQuestionType.Instructions);
  const correctTotal = scorable.filter((question) =>
    isAnswerCorrect(question, toAnswerList(questionAnswers.get(question.id))),
  ).length;
  // Five questions with one text block and three right answers score 300 / 4 = 75, with
  // `incorrectTotal` 5 - 3 = 2. A quiz of text blocks alone scores 0, which avoids dividing by
  // zero.
  return {
    score: scorable.length ? Math.round((100 * correctTotal) / scorable.length) : 0,
    total: questions.length,
    scorableTotal: scorable.length,
    correctTotal,
    incorrectTotal: questions.length - correctTotal,
    questionAnswers,
    correctQuestionAnswers: new Map(questions.map((question) => [question.id, getCorrectAnswerList(question)])),
  };
}
