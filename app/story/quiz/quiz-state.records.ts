import type { QuestionSceneConfig, QuestionSubmission, QuizQuestion, QuizSettings } from "./quiz-question";

/** The step that the quiz panel shows. */
export enum QuizLifecycle {
  Question = 0,
  Explanation = 1,
  Review = 2,
}

/** Whether explanations follow the answers (learning) or not. */
export enum QuizLaunchMode {
  Learning = 0,
  Assessment = 1,
}

/** How clicks in the scene answer a question. */
export type QuizPickMode = "none" | "single" | "multi";

/** The whole quiz, or the numbered range to which an embedding page narrowed it. */
export type QuizQuestionsMode = "all" | "restricted";

/** What the `quiz` state holds. */
export interface QuizStateModel {
  quizModeActive: boolean;
  /** The viewer is held in the quiz: no way out, no other way in. */
  quizModeLocked: boolean;
  quizQuestionsMode: QuizQuestionsMode;
  enableQuizRetake: boolean;
  launchMode: QuizLaunchMode;
  /** Grouped by chapter. */
  questions: QuizQuestion[];
  activeQuestionId?: string;
  /** The answer being composed, or the one just submitted. */
  activeSubmission?: QuestionSubmission;
  /** At most one for each question. */
  questionSubmissions: QuestionSubmission[];
  quizSettings: QuizSettings;
  pickMode: QuizPickMode;
  lifecycle: QuizLifecycle;
  /** Only there when a whole state was given with it. */
  sceneConfig?: QuestionSceneConfig;
}
