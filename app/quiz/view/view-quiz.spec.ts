/*
 * Checks four helpers of the quiz view without rendering a component. Strings, questions built by
 * createQuestion and blocks made from markdown go in; the returned choices, pick mode, file name,
 * plain text or page markup are compared. The last case joins several helpers: questions are
 * scored, and the score and getPlainText are handed to the page writer.
 */
import { describe, expect, it } from "vitest";
import { richTextBlocksFromMarkdown } from "@app/story/blocks/content-blocks";
import { createQuestion } from "@app/story/quiz/create-question";
import { type QuizQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { scoreQuiz } from "@app/story/quiz/quiz-score";
import { keepLatestChoice } from "./pin-choices";
import { getPlainText } from "./plain-text";
import { getResultsFileName } from "./quiz-pdf.service";
import { writeResultsPage } from "./results-page";
import { getPickMode } from "./scene-answers";

describe("the answers at pins", () => {
  // Each word is one full answer and each letter the name at one pin, with a hyphen for an empty
  // pin. In "AB- ABA" the third pin takes A, so the first pin loses it and "-BA" remains.
  it.each([
    ["AB- ABA", "-BA"],
    ["ABC CBC", "CB-"],
    ["AB- A--", "A--"],
    ["AB- AB-", "AB-"],
    // Arrow keys pass names that are taken.
    ["AB- ABA -BB A-C", "ABC"],
    ["AB- ABA -AA", "-A-"],
  ])("use a name once: %s makes %s", (answers, kept) => {
    // The hyphen becomes an empty string, so "AB-" is read as the names A, B and empty.
    const [first, ...later] = answers.split(" ").map((answer) => [...answer].map((name) => name.replace("-", "")));
    // The object returned by one step is passed to the next and carries more than the current
    // names: the case ending in "A-C" expects "ABC", though that last answer leaves the middle pin
    // empty.
    const choices = later.reduce((earlier, answer) => keepLatestChoice(answer, earlier), keepLatestChoice(first));
    expect(choices.answer.map((name) => name || "-").join("")).toBe(kept);
  });
});

describe("picking in the scene", () => {
  const question = createQuestion(QuizQuestionType.SelectAnatomy)!;
  it.each([
    ["all", ["a", "b"], "multi"],
    ["any", ["a", "b"], "single"],
    ["all", ["a"], "single"],
  ] as const)("of %s of %o is %s", (selectType, correctAnswer, mode) => {
    // Several picks need both "all" and more than one correct answer; "all" with one answer stays
    // "single".
    expect(
      getPickMode({ ...question, data: { ...question.data, selectType, correctAnswer: [...correctAnswer] } }),
    ).toBe(mode);
    expect(getPickMode(createQuestion(QuizQuestionType.MultipleChoice))).toBe("none");
  });
});

describe("the results document", () => {
  // In the first title the ampersand and colon vanish while both spaces around the ampersand
  // become underscores, hence the double one. A title with no usable letters falls back to the
  // fixed name.
  it.each([
    ["Heart & Lungs: Quiz 1", "heart__lungs_quiz_1"],
    ["", "quiz_results"],
    ["心臓 テスト", "quiz_results"],
  ])("of %j is saved as %s", (title, name) => expect(getResultsFileName(title)).toBe(name));

  it("reads as plain text, with lists in a line", () => {
    // Blocks are parted by a newline, and list items are joined by commas.
    expect(getPlainText(richTextBlocksFromMarkdown("# Heart\n\nIt **beats**.", "Parts:\n\n- wall\n- valve"))).toMatch(
      /^Heart\s+It beats\.\nParts:\s+wall, valve$/,
    );
  });

  it("lists what can be answered, and writes every text as text", () => {
    const ask = (type: QuizQuestionType, id: string, prompt: string) =>
      ({ ...createQuestion(type)!, id, questionPrompt: richTextBlocksFromMarkdown(prompt) }) as QuizQuestion;
    const choice = ask(QuizQuestionType.MultipleChoice, "choice", "Which?");
    const options = [
      { value: "1", label: "<b>Left</b>" },
      { value: "2", label: "Right" },
    ];
    // The instructions come first to show that they are neither listed nor counted: the score
    // below is out of 1, not 2.
    const questions = [
      ask(QuizQuestionType.Instructions, "text", "Welcome"),
      { ...choice, data: { options, correctAnswer: "2" } } as QuizQuestion,
    ];
    const page = writeResultsPage({
      headerLines: ["Ada <script>", ""],
      title: "HEART",
      questions,
      score: scoreQuiz(questions, [{ questionId: "choice", answer: ["1"] }]),
      getObjectName: (id) => id,
      getPlainText,
    });
    expect(page).not.toMatch(/Welcome|<script>|<b>Left/);
    expect(page).toContain("You selected: &lt;b&gt;Left&lt;/b&gt;. The correct answer is: Right.");
    expect(page).toContain("0 out of 1");
  });
});
