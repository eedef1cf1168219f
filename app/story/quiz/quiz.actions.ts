/*
 * Defines the changes that can be asked of the `quiz` state, each as a class whose constructor
 * arguments are its payload. Dispatching an instance through the NGXS store runs the `QuizState`
 * handler decorated with that class; nothing here touches the state itself. NGXS matches an action
 * to its handler by the static `type` string, so two actions must not share one. Payloads travel
 * as given: grouping by chapter, replacing earlier answers and stopping at the ends of the quiz
 * are left to the handlers.
 */
import type { StatePatch } from "@app/core/undo/state-patch";
import type { QuestionSubmission, QuizQuestion, QuizSettings } from "./quiz-question";
import type { QuizLifecycle, QuizPickMode, QuizQuestionsMode, QuizStateModel } from "./quiz-state.records";

export namespace QuizActions {
  /** Takes the defaults, overlaid with the given fields. */
  export class SetQuizState {
    static readonly type = "[Quiz] Set Quiz State";
    constructor(public quizState: Partial<QuizStateModel>) {}
  }

  export class ResetQuizState {
    static readonly type = "[Quiz] Reset Quiz State";
  }

  export class SetQuizSettings {
    static readonly type = "[Quiz] Set Quiz Settings";
    constructor(public quizSettings: QuizSettings) {}
  }

  // Switching off also clears the active question; the submitted answers stay.
  export class SetQuizActive {
    static readonly type = "[Quiz] Set Quiz Active";
    constructor(public active: boolean) {}
  }

  export class SetQuizLocked {
    static readonly type = "[Quiz] Set Quiz Locked";
    constructor(public locked: boolean) {}
  }

  export class SetEnableQuizRetake {
    static readonly type = "[Quiz] Set Enable Quiz Retake";
    constructor(public enable: boolean) {}
  }

  export class SetQuizQuestionsMode {
    static readonly type = "[Quiz] Set Quiz Questions Mode";
    constructor(public mode: QuizQuestionsMode) {}
  }

  export class ReorderQuestions {
    static readonly type = "[Quiz] Reoder Quiz Questions";
    constructor(public chapterIds: string[]) {}
  }

  export class AddQuestion {
    static readonly type = "[Quiz] Add Quiz Question";
    constructor(public question: QuizQuestion) {}
  }

  export class SetQuestions {
    static readonly type = "[Quiz] Set Quiz Questions";
    constructor(public questions: QuizQuestion[]) {}
  }

  // Replaces one chapter's questions and leaves those of the others. The handler writes
  // `chapterId` over whatever each question carries, so questions from another chapter can be
  // passed unchanged.
  export class SetChapterQuestions {
    static readonly type = "[Quiz] Set Chapter Quiz Questions";
    constructor(
      public chapterId: string,
      public questions: QuizQuestion[],
    ) {}
  }

  /** Without a list all questions go. */
  export class RemoveQuestions {
    static readonly type = "[Quiz] Remove Quiz Questions";
    /**
     * An empty array removes nothing, while `undefined` removes everything, so a caller with an
     * empty selection must still pass the array. Only with `record` set is the removal also handed
     * to the undo history.
     */
    constructor(
      public questionIds?: string[],
      public record = false,
    ) {}
  }

  /** Replays a recorded change, forwards or backwards. */
  export class PatchQuestions {
    static readonly type = "[Quiz] Patch Quiz Questions";
    constructor(public patches: readonly StatePatch[]) {}
  }

  export class SetQuestion {
    static readonly type = "[Quiz] Set Quiz Question";
    constructor(public question: QuizQuestion) {}
  }

  // A second submission for the same `questionId` replaces the first.
  export class SubmitQuestionAnswer {
    static readonly type = "[Quiz] Submit Question Answer";
    constructor(public submission: QuestionSubmission) {}
  }

  export class NextQuestion {
    static readonly type = "[Quiz] Advance Question";
  }

  export class PreviousQuestion {
    static readonly type = "[Quiz] Previous Question";
  }

  export class ClearSubmissions {
    static readonly type = "[Quiz] Clear Submissions";
  }

  // Without an id no question is active.
  export class SetActiveQuestion {
    static readonly type = "[Quiz] Set Active Question";
    constructor(public questionId?: string) {}
  }

  export class SetQuizPickMode {
    static readonly type = "[Quiz] Set Pick Mode";
    constructor(public pickMode: QuizPickMode) {}
  }

  export class SetActiveSubmission {
    static readonly type = "[Quiz] Set Active QuestionAnswer";
    constructor(public submission?: QuestionSubmission) {}
  }

  export class SetQuizLifecycle {
    static readonly type = "[Quiz] Set Quiz Lifecycle";
    constructor(public lifecycle: QuizLifecycle) {}
  }
}
