import { type ModelIdParams, getModelIdFromParams } from "@app/core/util/model-id";
import type { QuizQuestion } from "@app/story/quiz/quiz-question";

/** What the studio wants to see of a quiz that isn't saved yet. */
export interface PreviewQuiz {
  locked: boolean;
  /** Places of the first and the last question, counted from 1; all questions without them. */
  start?: number;
  end?: number;
}

type Params = ModelIdParams & Record<string, string | undefined>;

function readPlace(text: string | undefined): number | undefined {
  const place = Number(text);
  return Number.isInteger(place) && place > 0 ? place : undefined;
}

/** Only previews can ask for this: whoever opens a saved model gets its whole quiz. */
export function readPreviewQuiz(params: Params): PreviewQuiz | null {
  if (getModelIdFromParams(params) !== "preview") return null;
  return {
    locked: params["ui-quiz-locked"] === "true",
    start: readPlace(params["ui-quiz-start"]),
    end: readPlace(params["ui-quiz-end"]),
  };
}

export const pickQuestions = (questions: readonly QuizQuestion[], { start = 1, end }: PreviewQuiz): QuizQuestion[] =>
  questions.slice(start - 1, end);
