// A quiz as the embed API describes it.
import type { ContentBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { type QuestionSubmission, type QuizQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { isAnswerCorrect, toAnswerList } from "@app/story/quiz/quiz-score";
import { QuizState } from "@app/story/quiz/quiz.state";
import type { Store } from "@ngxs/store";
import type { ApiContent, ApiCurrentQuestion, ApiQuizInfo, ApiQuizQuestion, ApiQuizSubmission } from "./api.records";

export function getImageUrls(block: ContentBlock | undefined): string[] {
  // An image without a default URL drops out, so the list can be shorter than the block's: of
  // three images with one lacking it, two URLs remain. No block, or one of another type, gives an
  // empty list.
  return block?.type === ContentBlockType.Images ? block.images.flatMap(({ urls }) => urls?.default || []) : [];
}

function toApiContent(blocks: readonly ContentBlock[] | undefined): ApiContent {
  return (blocks ?? []).map((block) => {
    // `content` is text for rich text and a list of URLs for images. Other blocks keep their place
    // with an empty content, so the order of the blocks holds.
    if (block.type === ContentBlockType.RichText) return { type: block.type, content: block.markdown };
    return { type: block.type, content: block.type === ContentBlockType.Images ? getImageUrls(block) : "" };
  });
}

function getAnswers(question: QuizQuestion): ApiQuizQuestion["answers"] {
  // Multiple choice and labelling give all their options; an anatomy selection gives its correct
  // ids, which also serve as text. Other types give an empty list.
  switch (question.type) {
    case QuizQuestionType.MultipleChoice:
      return question.data.options.map(({ value, label }) => ({ answerId: value, displayText: label }));
    case QuizQuestionType.SelectAnatomy:
      return question.data.correctAnswer.map((id) => ({ answerId: id, displayText: id }));
    case QuizQuestionType.LabelAnatomy:
      return question.data.options.map(({ value, label }) => ({ answerId: value, displayText: label.title }));
    default:
      return [];
  }
}

function toApiQuestion(question: QuizQuestion): ApiQuizQuestion {
  return {
    questionId: question.id,
    questionType: question.type,
    questionPrompt: toApiContent(question.questionPrompt),
    answerExplanation: toApiContent(question.explanation),
    answers: getAnswers(question),
    answerId: question.type === QuizQuestionType.MultipleChoice ? question.data.correctAnswer : "",
  };
}

export function getCorrectAnswerIds(question: QuizQuestion | undefined): string[] {
  if (!question) return [];
  if (question.type === QuizQuestionType.Instructions) return ["-"];
  // Must come before getAnswers, which would return the wrong options too. For the types left,
  // what getAnswers lists is taken as correct.
  if (question.type === QuizQuestionType.MultipleChoice) return [question.data.correctAnswer];
  return getAnswers(question).map(({ answerId }) => answerId);
}

export function findQuestion(store: Store, questionId: unknown): QuizQuestion | undefined {
  // Compared strictly, so the number 5 doesn't find the id "5".
  return store.selectSnapshot(QuizState.getAllQuestions).find(({ id }) => id === questionId);
}

export function toApiSubmission(store: Store, { questionId, answer }: QuestionSubmission): ApiQuizSubmission {
  // A submission whose question isn't in the store still gets a record, with no correct ids and
  // its answer as stored. Correctness is worked out on each call, not read from the submission.
  const question = findQuestion(store, questionId);
  return {
    questionId,
    answerIds: question?.type === QuizQuestionType.Instructions ? undefined : answer,
    correctAnswerIds: getCorrectAnswerIds(question),
    correct: isAnswerCorrect(question, toAnswerList(answer)),
  };
}

export function getQuizInfo(store: Store): ApiQuizInfo {
  return {
    enabled: store.selectSnapshot(QuizState.getQuizEnabled),
    active: store.selectSnapshot(QuizState.getQuizModeActive),
    questions: store.selectSnapshot(QuizState.getAllQuestions).map(toApiQuestion),
    questionId: store.selectSnapshot(QuizState.getActiveQuestionId),
    submissions: store.selectSnapshot(QuizState.getAllSubmissions).map((entry) => toApiSubmission(store, entry)),
  };
}

export function getCurrentQuestion(store: Store): ApiCurrentQuestion {
  // No active question becomes null, while a missing submission is passed on as the store gives
  // it.
  const question = store.selectSnapshot(QuizState.getActiveQuestion);
  const submission = store.selectSnapshot(QuizState.getActiveSubmitted);
  return {
    question: question ? toApiQuestion(question) : null,
    submission: submission && toApiSubmission(store, submission),
  };
}
