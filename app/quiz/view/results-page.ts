/*
 * Turns a finished quiz into one HTML string, laid out for printed pages. writeResultsPage writes
 * the frame and the totals, and calls writeQuestion for each question that can be answered, which
 * joins the prompt, the verdict, the given answer and the explanation. The helpers return raw
 * text, which is escaped only where it enters the markup. Object names and plain text come from
 * functions in the page, so this code needs neither the store nor a Markdown parser.
 */
import type { ContentBlock } from "@app/story/blocks/content-block";
import { type QuizQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { type QuizScore, getCorrectAnswerList, isAnswerCorrect, toAnswerList } from "@app/story/quiz/quiz-score";

export interface ResultsPage {
  /** Who took the quiz. */
  headerLines: readonly [string, string];
  title: string;
  questions: readonly QuizQuestion[];
  score: QuizScore;
  getObjectName(id: string): string;
  getPlainText(blocks: readonly ContentBlock[]): string;
}

/**
 * The header is taken out of the text flow and repeated in the top margin of the pages, so the
 * name in running() and in element() must be the same.
 */
const styles = `
body { margin: 0; font-family: Arial, sans-serif; font-size: 12px; }
ol { list-style-position: inside; padding-left: 0; }
header { position: running(header); width: 100%; }
header div { display: flex; justify-content: space-between; }
@page {
  size: letter portrait;
  margin: 1in;
  @top-center { content: element(header); width: 100%; }
  @bottom-center { content: "Page " counter(page) " of " counter(pages); font-size: 10px; }
}`;

/**
 * Needs an entry for each character in the pattern of escapeHtml; one without an entry would be
 * written as "undefined".
 */
const entities: Record<string, string> = { "&": "&amp;", "<": "&lt;", ">": "&gt;", '"': "&quot;", "'": "&#39;" };

function escapeHtml(text: string): string {
  // A single pass, so the ampersand of an inserted entity isn't escaped again. For the same reason
  // a text must go through here only once.
  return text.replace(/[&<>"']/g, (character) => entities[character]);
}

function describeAnswer(question: QuizQuestion, answer: string[], isCorrect: boolean, page: ResultsPage): string {
  switch (question.type) {
    case QuizQuestionType.MultipleChoice: {
      const { options, correctAnswer } = question.data;
      // An id without an option gives an empty text, as does an empty answer list, where answer[0]
      // is undefined.
      const getText = (id: string) => options.find(({ value }) => value === id)?.label ?? "";
      // The name between colons after a placeholder is for translators and isn't printed: a label
      // "Femur" gives "You selected: Femur."
      const selected = $localize`You selected: ${getText(answer[0])}:answer:.`;
      return isCorrect
        ? selected
        : `${selected} ${$localize`The correct answer is: ${getText(correctAnswer)}:answer:.`}`;
    }
    case QuizQuestionType.LabelAnatomy: {
      const { options, correctAnswer } = question.data;
      // The position in correctAnswer is the pin: the ids b and a, labelled Femur and Tibia, give
      // "1. Femur, 2. Tibia".
      const pins = correctAnswer
        .map((id, i) => `${i + 1}. ${options.find(({ value }) => value === id)?.label.title ?? ""}`)
        .join(", ");
      return isCorrect
        ? $localize`You labeled the anatomy correctly: ${pins}:pins:.`
        : $localize`You labeled the anatomy incorrectly. The correct answer is: ${pins}:pins:.`;
    }
    case QuizQuestionType.SelectAnatomy:
      // getObjectName is passed on without its object, so it must not use "this".
      return isCorrect ? "" : $localize`You selected: ${answer.map(page.getObjectName).join(", ")}:answer:.`;
    default:
      return "";
  }
}

function writePrompt(question: QuizQuestion, page: ResultsPage): string {
  const prompt = page.getPlainText(question.questionPrompt);
  if (question.type !== QuizQuestionType.SelectAnatomy || !question.data.showAnswerList) return prompt;
  // The names of the structures to find are part of the task here, so they follow the prompt.
  return `${prompt} ${getCorrectAnswerList(question).map(page.getObjectName).join(", ")}.`;
}

function writeQuestion(question: QuizQuestion, page: ResultsPage): string {
  const answer = toAnswerList(page.score.questionAnswers.get(question.id));
  const isCorrect = isAnswerCorrect(question, answer);
  const verdict = isCorrect ? $localize`Correct!` : $localize`Incorrect!`;
  // The image names are relative, so both pictures must be found where the page is rendered.
  return `<li style="font-weight: 900">${escapeHtml(writePrompt(question, page))}
<div style="font-weight: normal; margin-left: 0.2in"><img src="${isCorrect ? "correct" : "incorrect"}.svg" alt="">
<b>${escapeHtml(verdict)}</b> ${escapeHtml(describeAnswer(question, answer, isCorrect, page))}</div>
<p style="font-weight: normal; font-style: italic">${escapeHtml(page.getPlainText(question.explanation))}</p></li>`;
}

/** The results of a quiz as a page for print. */
export function writeResultsPage(page: ResultsPage): string {
  const { headerLines, title, questions, score } = page;
  // Instructions are left out before the list is written, so they take no number: after one
  // instruction, the first real question is 1.
  const items = questions
    .filter(({ type }) => type !== QuizQuestionType.Instructions)
    .map((question) => writeQuestion(question, page));
  // With 3 correct answers among 4 that count, this reads "3 out of 4".
  const total = $localize`${score.correctTotal}:correct: out of ${score.scorableTotal}:total:`;
  return `<!doctype html>
<html>
<head><meta charset="utf-8"><style>${styles}</style></head>
<body>
<header>
<div><span style="font-weight: 900">${escapeHtml(headerLines[0])}</span><span><b>${escapeHtml($localize`Score:`)} </b>${escapeHtml(total)}</span></div>
<div><span>${escapeHtml(headerLines[1])}</span><span><b>${escapeHtml($localize`Percentage:`)} </b>${score.score}%</span></div>
</header>
<div style="font-weight: 900">${escapeHtml(title)}</div>
<div style="font-size: 10px">${escapeHtml($localize`QUIZ RESULTS`)}</div>
<br>
<ol>${items.join("<br><br>")}</ol>
</body>
</html>`;
}
