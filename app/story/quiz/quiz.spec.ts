/*
 * Checks the quiz in two layers: first the plain functions that judge, score and copy questions,
 * then `QuizState` through a real NGXS store. The store tests dispatch actions and read the
 * results back through selectors, so grouping and navigation are tested together with the handlers
 * that use them. Most expectations there are strings of joined one-character ids, where the order
 * of the characters is the order of the questions.
 */
import { TestBed } from "@angular/core/testing";
import { Store, provideStore } from "@ngxs/store";
import { beforeEach, describe, expect, it } from "vitest";
import { copyQuestion, createLabelOption, createQuestion } from "./create-question";
import { type LabelAnatomyQuestion, type QuizQuestion, QuizQuestionType } from "./quiz-question";
import { isAnswerCorrect, isQuestionValid, scoreQuiz, settleNamesakes } from "./quiz-score";
import { Label } from "../labels/label";
import { QuizActions } from "./quiz.actions";
import { QuizState } from "./quiz.state";

/**
 * The id and chapter come after the spread so that they replace whatever `createQuestion` put
 * there.
 */
const ask = (id: string, chapterId: string, type = QuizQuestionType.Instructions) =>
  ({ ...createQuestion(type)!, id, chapterId }) as QuizQuestion;

describe("answers", () => {
  const anatomy = createQuestion(QuizQuestionType.SelectAnatomy)!;
  const select = (selectType: "all" | "any" | undefined) => ({
    ...anatomy,
    data: { ...anatomy.data, selectType, correctAnswer: ["a", "b"] },
  });
  const pins = createQuestion(QuizQuestionType.LabelAnatomy)!;
  const label = { ...pins, data: { ...pins.data, correctAnswer: ["1", "2"] } };

  // With "all" the order of the picks doesn't matter, but the set must be complete; a missing
  // `selectType` is just as strict, so "a" alone fails against "a" and "b". With "any" a part of
  // the correct picks is enough, but one wrong pick or no pick at all fails. Label answers are
  // compared place by place, so swapping them is wrong.
  it.each([
    [select("all"), ["b", "a"], true],
    [select(undefined), ["a"], false],
    [select("any"), ["a"], true],
    [select("any"), ["a", "c"], false],
    [select("any"), [], false],
    [label, ["1", "2"], true],
    [label, ["2", "1"], false],
    [undefined, [], false],
  ])("checks %o with %o", (question, answer, isCorrect) => {
    expect(isAnswerCorrect(question, answer)).toBe(isCorrect);
  });

  // The correct order is a, b, c, d, and a and b count as namesakes. In "b,c,a" the first pin got
  // b and takes its own a, c stays, and the third pin is left with b. In "c,a,b" the second pin
  // takes its own b, which leaves a for the third. An option without a title has no namesakes, and
  // a gap stays a gap.
  it.each([
    ["b,a,c", "a,b,c"],
    ["b,c,a", "a,c,b"],
    ["c,a,b", "c,b,a"],
    ["d,,c", "d,,c"],
  ])("gives pins of the same name their own options: %s becomes %s", (answer, settled) => {
    // The trailing space in "Artery " is deliberate: titles that differ only by it still count as
    // the same name.
    const names = { a: "Artery", b: "Artery ", c: "Vein", d: undefined };
    const options = Object.entries(names).map(([value, title]) => ({ value, label: { title } as Label }));
    const question = { ...pins, data: { options, correctAnswer: ["a", "b", "c", "d"] } } as LabelAnatomyQuestion;
    expect(settleNamesakes(question, answer.split(",")).join()).toBe(settled);
  });

  it("scores what can be answered", () => {
    const choices = ["1", "2", "3", "4"].map((id) => ask(id, "c", QuizQuestionType.MultipleChoice));
    const right = choices.slice(0, 3).map(({ id, data }) => ({
      questionId: id,
      answer: (data as { correctAnswer: string }).correctAnswer,
    }));
    // Three of the four choices are answered correctly, which gives 75. The text question counts
    // in `total` but not in `scorableTotal`, and `incorrectTotal` is the 5 questions less the 3
    // right ones.
    const questions = [ask("text", "c"), ...choices];
    expect(scoreQuiz(questions, right)).toMatchObject({ score: 75, total: 5, scorableTotal: 4, incorrectTotal: 2 });
    expect(scoreQuiz([ask("text", "c")], []).score).toBe(0);
    expect(isQuestionValid(choices[0])).toBe(false);
  });

  it("misses the correct choice once it is removed", () => {
    const [first, ...others] = ["1", "2", "3"].map((value) => ({ value, label: "Heart" }));
    const question = (options: object[]) =>
      ({
        ...ask("1", "c", QuizQuestionType.MultipleChoice),
        questionPrompt: [{ id: "b", type: "richText", markdown: "Which?" }],
        data: { options, correctAnswer: "1" },
      }) as QuizQuestion;
    // All options read "Heart", so only the value "1" can tell whether the correct choice is still
    // among them.
    expect(isQuestionValid(question([...others, first]))).toBe(true);
    expect(isQuestionValid(question(others))).toBe(false);
  });

  it("copies a question's labels into the new chapter and leaves the question alone", () => {
    const question = { ...pins, data: { options: [createLabelOption(new Label("Apex"))], correctAnswer: ["x"] } };
    const copy = copyQuestion(question, "copy", "new");
    expect(copy.data.options[0]).toMatchObject({ value: question.data.options[0].value, label: { chapterId: "new" } });
    expect(question.data.options[0].label.chapterId).toBeUndefined();
  });
});

describe("the quiz of the open model", () => {
  let store: Store;
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideStore([QuizState], { developmentMode: false })] });
    store = TestBed.inject(Store);
    store.dispatch(new QuizActions.SetQuestions([ask("1", "A"), ask("2", "B"), ask("3", "A")]));
  });
  const getIds = () =>
    store
      .selectSnapshot(QuizState.getAllQuestions)
      .map(({ id }) => id)
      .join("");

  it("keeps each chapter's questions together, whatever comes in", () => {
    expect(getIds()).toBe("132");
    store.dispatch(new QuizActions.SetChapterQuestions("A", [ask("4", "elsewhere")]));
    expect(getIds()).toBe("24");
    store.dispatch(new QuizActions.AddQuestion(ask("5", "B")));
    store.dispatch(new QuizActions.ReorderQuestions(["A", "B"]));
    // Adding 5 to chapter B had made the order 2, 5, 4; putting A first moves 4 to the front and
    // keeps 2 before 5.
    expect(getIds()).toBe("425");
    store.dispatch(new QuizActions.RemoveQuestions([]));
    expect(getIds()).toBe("425");
    store.dispatch(new QuizActions.RemoveQuestions());
    expect(getIds()).toBe("");
  });

  it("walks from the first question to the last and stays there", () => {
    const visited = ["next", "next", "next", "next", "previous"].map((step) => {
      store.dispatch(step === "next" ? new QuizActions.NextQuestion() : new QuizActions.PreviousQuestion());
      return store.selectSnapshot(QuizState.getActiveQuestionId);
    });
    // Grouping stores the questions as 1, 3, 2. The fourth "next" finds nothing after 2 and stays,
    // then "previous" goes back to 3.
    expect(visited.join("")).toBe("13223");
  });

  // There is one question in each case, so the last row shows that a restricted quiz of a single
  // question gets no review even with a summary asked for.
  it.each([
    [false, {}, "all", true],
    [true, {}, "all", false],
    [true, { showSummary: true }, "all", true],
    [true, { showSummary: true }, "restricted", false],
  ] as const)("ends with a review or not (locked %s, %o, %s)", (locked, settings, mode, hasReview) => {
    store.dispatch(new QuizActions.SetQuestions([ask("1", "A")]));
    store.dispatch([
      new QuizActions.SetQuizLocked(locked),
      new QuizActions.SetQuizSettings(settings),
      new QuizActions.SetQuizQuestionsMode(mode),
    ]);
    expect(store.selectSnapshot(QuizState.getQuizReviewEnabled)).toBe(hasReview);
  });

  it("counts no answer to a question that was taken out", () => {
    const store = TestBed.inject(Store);
    store.dispatch(new QuizActions.SetQuestions([ask("a", "one"), ask("b", "one")]));
    store.dispatch(new QuizActions.SubmitQuestionAnswer({ questionId: "b", answer: "-" }));
    store.dispatch(new QuizActions.SetQuestions([ask("a", "one")]));
    // The answer to b is still held, so subtracting one submission from one question would give 0
    // although a is unanswered.
    expect(store.selectSnapshot(QuizState.getQuestionsRemaining)).toBe(1);
  });
});
