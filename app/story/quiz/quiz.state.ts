/*
 * Holds the quiz as one NGXS state slice: selectors read it, and action handlers replace parts of
 * it with new objects. Handlers that add, set, remove or patch questions pass the list through
 * `groupQuestionsByChapter`, so a chapter's questions stand together and the list order is the
 * order in which the quiz is walked. The active question is held only as an id and looked up in
 * the list when needed, so it can point at nothing. Submissions are kept apart from the questions
 * and may outlive them, which the totals have to allow for.
 */
import { Injectable } from "@angular/core";
import { applyListPatches, recordListChange } from "@app/core/undo/state-patch";
import { UndoActions } from "@app/core/undo/undo.actions";
import { Action, Selector, State, type StateContext, createSelector } from "@ngxs/store";
import {
  type QuestionOption,
  type QuestionSceneConfig,
  type QuestionSubmission,
  type QuizQuestion,
  type QuizSettings,
  QuizQuestionType,
} from "./quiz-question";
import { getChapterQuestions, groupQuestionsByChapter, orderQuestionsByChapters } from "./quiz-order";
import { isAnswerCorrect, isQuestionType, toAnswerList } from "./quiz-score";
import { QuizLaunchMode, QuizLifecycle, type QuizPickMode, type QuizStateModel } from "./quiz-state.records";
import { QuizActions } from "./quiz.actions";

type Context = StateContext<QuizStateModel>;

/**
 * A function rather than a constant, so that each reset gets its own arrays and settings object
 * instead of sharing them with an earlier state.
 */
const createDefaults = (): QuizStateModel => ({
  quizModeActive: false,
  quizModeLocked: false,
  quizQuestionsMode: "all",
  enableQuizRetake: true,
  launchMode: QuizLaunchMode.Learning,
  questions: [],
  activeQuestionId: undefined,
  activeSubmission: undefined,
  questionSubmissions: [],
  quizSettings: { enabled: true, showSummary: true, showExplanation: true, showSubmit: true, showProgress: true },
  pickMode: "single",
  lifecycle: QuizLifecycle.Question,
});

/** The quiz of the open model: its questions, who answers which one, and the answers so far. */
@State<QuizStateModel>({ name: "quiz", defaults: createDefaults() })
@Injectable()
export class QuizState {
  @Selector()
  static getLifecycle({ lifecycle }: QuizStateModel): QuizLifecycle {
    return lifecycle;
  }

  @Selector()
  static getQuizSettings({ quizSettings }: QuizStateModel): QuizSettings {
    return quizSettings;
  }

  @Selector()
  static getQuizLaunchMode({ launchMode }: QuizStateModel): QuizLaunchMode {
    return launchMode;
  }

  @Selector()
  static getQuizModeActive({ quizModeActive }: QuizStateModel): boolean {
    return quizModeActive;
  }

  @Selector()
  static getQuizModeLocked({ quizModeLocked }: QuizStateModel): boolean {
    return quizModeLocked;
  }

  @Selector()
  static getEnableQuizRetake({ enableQuizRetake }: QuizStateModel): boolean {
    return enableQuizRetake;
  }

  /** Whether the quiz ends with a review. */
  @Selector()
  static getQuizReviewEnabled(state: QuizStateModel): boolean {
    // An unlocked quiz has a review whatever the settings say; `showSummary` counts only while the
    // viewer is locked in.
    if (!state.quizModeLocked) return true;
    // The mode matters as well as the count: a whole quiz that happens to have one question still
    // gets its review, while a range narrowed to one question doesn't.
    const isSingleQuestion = state.quizQuestionsMode === "restricted" && state.questions.length === 1;
    return !!state.quizSettings.showSummary && !isSingleQuestion;
  }

  @Selector()
  static globalSceneConfig({ sceneConfig }: QuizStateModel): QuestionSceneConfig | undefined {
    return sceneConfig;
  }

  @Selector()
  static hasQuiz({ questions }: QuizStateModel): boolean {
    return questions.length > 0;
  }

  @Selector()
  static getQuizEnabled({ quizSettings }: QuizStateModel): boolean {
    // Only an explicit `false` disables the quiz; settings that leave `enabled` out count as
    // enabled.
    return quizSettings.enabled !== false;
  }

  @Selector()
  static getAllQuestions({ questions }: QuizStateModel): QuizQuestion[] {
    return questions;
  }

  @Selector()
  static getAllSubmissions({ questionSubmissions }: QuizStateModel): QuestionSubmission[] {
    return questionSubmissions;
  }

  /**
   * The stored answer to the active question, found by id. `getActiveSubmission` instead gives the
   * answer held for the panel, which need not have been stored yet.
   */
  @Selector()
  static getActiveSubmitted(state: QuizStateModel): QuestionSubmission | undefined {
    return state.questionSubmissions.find(({ questionId }) => questionId === state.activeQuestionId);
  }

  @Selector()
  static getActiveSubmission({ activeSubmission }: QuizStateModel): QuestionSubmission | undefined {
    return activeSubmission;
  }

  @Selector()
  static getActiveQuestionId({ activeQuestionId }: QuizStateModel): string | undefined {
    return activeQuestionId;
  }

  /**
   * Built on two narrower selectors, so a change to submissions or settings doesn't make it search
   * again. An id that matches no question gives `undefined`.
   */
  @Selector([QuizState.getAllQuestions, QuizState.getActiveQuestionId])
  static getActiveQuestion(questions: QuizQuestion[], activeId?: string): QuizQuestion | undefined {
    return questions.find(({ id }) => id === activeId);
  }

  /**
   * Only label questions have pins to show, so other types, and no active question, give an empty
   * list.
   */
  @Selector([QuizState.getActiveQuestion])
  static getActiveQuestionLabels(question?: QuizQuestion): QuestionOption[] {
    return isQuestionType(question, QuizQuestionType.LabelAnatomy) ? question.data.options : [];
  }

  /**
   * Is -1 when no question is active or the active id is no longer in the list.
   */
  @Selector()
  static getActiveQuestionIndex({ questions, activeQuestionId }: QuizStateModel): number {
    return questions.findIndex(({ id }) => id === activeQuestionId);
  }

  @Selector()
  static getQuestionTotal({ questions }: QuizStateModel): number {
    return questions.length;
  }

  /**
   * Goes through the submissions, not the questions, so unanswered questions add nothing. A
   * submission may belong to a question that was taken out; the lookup then passes `undefined` to
   * `isAnswerCorrect`, which accepts a missing question.
   */
  @Selector()
  static getCorrectAnswerTotal({ questions, questionSubmissions }: QuizStateModel): number {
    return questionSubmissions.filter(({ questionId, answer }) =>
      isAnswerCorrect(
        questions.find(({ id }) => id === questionId),
        toAnswerList(answer),
      ),
    ).length;
  }

  @Selector()
  static getQuestionsRemaining({ questions, questionSubmissions }: QuizStateModel): number {
    // The questions may have been replaced since some were answered.
    const answered = new Set(questionSubmissions.map(({ questionId }) => questionId));
    // Counts questions without an answer instead of subtracting totals. With a and b in the quiz,
    // b answered and then removed, a is still open and the result is 1, where 1 - 1 would give 0.
    return questions.filter(({ id }) => !answered.has(id)).length;
  }

  @Selector([QuizState.getQuestionsRemaining])
  static hasQuestionRemaining(remaining: number): boolean {
    return remaining > 0;
  }

  /**
   * Compares a zero-based index with a count: with 3 questions, index 2 is the last.
   */
  @Selector([QuizState.getQuestionTotal, QuizState.getActiveQuestionIndex])
  static isLastQuestion(total: number, activeIndex: number): boolean {
    return activeIndex === total - 1;
  }

  @Selector()
  static getPickMode({ pickMode }: QuizStateModel): QuizPickMode {
    return pickMode;
  }

  /**
   * Makes a new selector on each call, and the memoized result belongs to that selector. Callers
   * that read often should keep the returned one rather than ask again.
   */
  static getQuizQuestionsByChapter(chapterId: string) {
    return createSelector([QuizState.getAllQuestions], (questions: QuizQuestion[]) =>
      getChapterQuestions(questions, chapterId),
    );
  }

  /** The question's place in the quiz when the chapters stand in this order. */
  static getQuestionIndex(chapterIds: readonly string[], questionId: string) {
    // The order is applied only for the lookup; the state is not patched. An id that isn't in the
    // quiz gives -1.
    return createSelector([QuizState.getAllQuestions], (questions: QuizQuestion[]) =>
      orderQuestionsByChapters(questions, chapterIds).findIndex(({ id }) => id === questionId),
    );
  }

  @Action(QuizActions.SetQuizState)
  setQuizState({ setState }: Context, { quizState }: QuizActions.SetQuizState): void {
    // Starts from the defaults, not from the current state, so fields left out are reset. A field
    // given as `undefined` still overwrites its default. Questions are stored as they come,
    // without grouping, so the caller must pass them grouped by chapter.
    setState({ ...createDefaults(), ...quizState });
  }

  @Action(QuizActions.ResetQuizState)
  resetQuizState({ setState }: Context): void {
    setState(createDefaults());
  }

  @Action(QuizActions.SetQuizSettings)
  setQuizSettings({ patchState }: Context, { quizSettings }: QuizActions.SetQuizSettings): void {
    patchState({ quizSettings });
  }

  @Action(QuizActions.SetQuizActive)
  setQuizActive({ patchState }: Context, { active }: QuizActions.SetQuizActive): void {
    // The id is cleared only on leaving. Going in doesn't touch it, so a question chosen
    // beforehand stays chosen.
    patchState({ quizModeActive: active, ...(!active && { activeQuestionId: undefined }) });
  }

  @Action(QuizActions.SetQuizLocked)
  setQuizLocked({ patchState }: Context, { locked }: QuizActions.SetQuizLocked): void {
    patchState({ quizModeLocked: locked });
  }

  @Action(QuizActions.SetEnableQuizRetake)
  setEnableQuizRetake({ patchState }: Context, { enable }: QuizActions.SetEnableQuizRetake): void {
    patchState({ enableQuizRetake: enable });
  }

  @Action(QuizActions.SetQuizQuestionsMode)
  setQuizQuestionsMode({ patchState }: Context, { mode }: QuizActions.SetQuizQuestionsMode): void {
    patchState({ quizQuestionsMode: mode });
  }

  @Action(QuizActions.ReorderQuestions)
  reorderQuestions({ getState, patchState }: Context, { chapterIds }: QuizActions.ReorderQuestions): void {
    patchState({ questions: orderQuestionsByChapters(getState().questions, chapterIds) });
  }

  @Action(QuizActions.AddQuestion)
  addQuestion({ getState, patchState }: Context, { question }: QuizActions.AddQuestion): void {
    // The question is appended and then grouped: 5 of chapter B added to 2 (B) and 4 (A) ends up
    // as 2, 5, 4.
    patchState({ questions: groupQuestionsByChapter([...getState().questions, question]) });
  }

  @Action(QuizActions.SetQuestions)
  setQuestions({ patchState }: Context, { questions }: QuizActions.SetQuestions): void {
    patchState({ questions: groupQuestionsByChapter(questions) });
  }

  @Action(QuizActions.SetChapterQuestions)
  setChapterQuestions({ getState, patchState }: Context, action: QuizActions.SetChapterQuestions): void {
    const { chapterId } = action;
    // Everything the chapter held goes, including questions that the new list doesn't repeat; an
    // empty list therefore empties the chapter.
    const others = getState().questions.filter((question) => question.chapterId !== chapterId);
    // The chapter id is written onto copies, so the caller's objects keep theirs.
    const own = action.questions.map((question) => ({ ...question, chapterId }));
    // The new questions go in after the others. With 1 and 3 in A and 2 in B, setting A to 4 gives
    // 2, 4, so a chapter that stood first can move behind the rest until `reorderQuestions` runs.
    patchState({ questions: groupQuestionsByChapter([...others, ...own]) });
  }

  @Action(QuizActions.RemoveQuestions)
  removeQuestions(context: Context, { questionIds, record }: QuizActions.RemoveQuestions): void {
    const { questions } = context.getState();
    // Tests for an array, not for length: `[]` keeps all questions, and only a missing list drops
    // them all.
    const kept = Array.isArray(questionIds) ? questions.filter(({ id }) => !questionIds.includes(id)) : [];
    context.patchState({ questions: groupQuestionsByChapter(kept) });
    if (!record) return;
    // Uses the list read before the patch above; reading the state again here would give the
    // shortened list and no difference to record.
    const change = recordListChange("questions", questions, kept);
    // Names `PatchQuestions` as the action for replaying the change, which brings undo and redo
    // back to `patchQuestions`.
    context.dispatch(new UndoActions.SavePatches([{ patchAction: QuizActions.PatchQuestions, ...change }]));
  }

  @Action(QuizActions.PatchQuestions)
  patchQuestions({ getState, patchState }: Context, { patches }: QuizActions.PatchQuestions): void {
    const questions = groupQuestionsByChapter(applyListPatches(getState().questions, patches));
    // The patches may remove the active question, for instance when an addition is undone. With no
    // active question this is false too, and clearing the id then changes nothing.
    const isActiveLeft = questions.some(({ id }) => id === getState().activeQuestionId);
    // The editor of a question that was taken away would keep the 3D view in its mode.
    patchState({ questions, ...(!isActiveLeft && { activeQuestionId: undefined }) });
  }

  @Action(QuizActions.SetQuestion)
  setQuestion({ getState, patchState }: Context, { question }: QuizActions.SetQuestion): void {
    // Replaces by id and keeps the place in the list; an unknown id changes nothing. The list
    // isn't regrouped here, so the replacement has to keep its `chapterId` for the grouping to
    // hold.
    patchState({ questions: getState().questions.map((held) => (held.id === question.id ? question : held)) });
  }

  @Action(QuizActions.SubmitQuestionAnswer)
  submitQuestionAnswer({ getState, patchState }: Context, { submission }: QuizActions.SubmitQuestionAnswer): void {
    const submissions = getState().questionSubmissions;
    const isSame = ({ questionId }: QuestionSubmission) => questionId === submission.questionId;
    // Keeps at most one submission for each question: a repeated answer takes the place of the
    // earlier one, and a first answer goes to the end. `activeSubmission` is not touched and has
    // its own action.
    patchState({
      questionSubmissions: submissions.some(isSame)
        ? submissions.map((held) => (isSame(held) ? submission : held))
        : [...submissions, submission],
    });
  }

  @Action(QuizActions.NextQuestion)
  nextQuestion(context: Context): void {
    this.moveActiveQuestion(context, 1);
  }

  @Action(QuizActions.PreviousQuestion)
  previousQuestion(context: Context): void {
    this.moveActiveQuestion(context, -1);
  }

  @Action(QuizActions.ClearSubmissions)
  clearSubmissions({ patchState }: Context): void {
    // Only the stored answers go. The active question, the answer being composed and the lifecycle
    // step need their own actions when a quiz starts over.
    patchState({ questionSubmissions: [] });
  }

  @Action(QuizActions.SetActiveQuestion)
  setActiveQuestion({ patchState }: Context, { questionId }: QuizActions.SetActiveQuestion): void {
    // The id isn't checked against the list. With an unknown one `getActiveQuestion` gives
    // `undefined`, and "next" starts from the first question.
    patchState({ activeQuestionId: questionId });
  }

  @Action(QuizActions.SetQuizPickMode)
  setQuizPickMode({ patchState }: Context, { pickMode }: QuizActions.SetQuizPickMode): void {
    patchState({ pickMode });
  }

  @Action(QuizActions.SetActiveSubmission)
  setActiveSubmission({ patchState }: Context, { submission }: QuizActions.SetActiveSubmission): void {
    patchState({ activeSubmission: submission });
  }

  @Action(QuizActions.SetQuizLifecycle)
  setQuizLifecycle({ patchState }: Context, { lifecycle }: QuizActions.SetQuizLifecycle): void {
    patchState({ lifecycle });
  }

  /** Stays where it is at either end. Without an active question, "next" is the first one. */
  private moveActiveQuestion({ getState, patchState }: Context, step: 1 | -1): void {
    const { questions, activeQuestionId } = getState();
    // Without an active question this is -1, so a step of 1 lands on index 0, while a step of -1
    // lands on -2 and finds nothing.
    const index = questions.findIndex(({ id }) => id === activeQuestionId);
    // Reading outside an array gives `undefined` instead of throwing, which is what stops the walk
    // at both ends; the cast makes the type admit it.
    const next = questions[index + step] as QuizQuestion | undefined;
    if (next) patchState({ activeQuestionId: next.id });
  }
}
