import type { QuizQuestion } from "./quiz-question";

/** Every chapter's questions in chapter order, each knowing its chapter. */
export function getQuestionsFromChapters(
  chapters: readonly { id: string; quizQuestions?: QuizQuestion[] }[],
): QuizQuestion[] {
  return chapters.flatMap(({ id, quizQuestions = [] }) =>
    quizQuestions.map((question) => ({ ...question, chapterId: question.chapterId || id })),
  );
}

export function getChapterQuestions(questions: readonly QuizQuestion[], chapterId: string): QuizQuestion[] {
  return questions.filter((question) => question.chapterId === chapterId);
}

/** The questions in the order of the chapters; those of other chapters are left out. */
export function orderQuestionsByChapters(
  questions: readonly QuizQuestion[],
  chapterIds: readonly string[],
): QuizQuestion[] {
  return chapterIds.flatMap((chapterId) => getChapterQuestions(questions, chapterId));
}

/** Brings the questions of each chapter together; chapters keep the order in which they first occur. */
export function groupQuestionsByChapter(questions: readonly QuizQuestion[]): QuizQuestion[] {
  return orderQuestionsByChapters(questions, [...new Set(questions.map(({ chapterId }) => chapterId))]);
}
