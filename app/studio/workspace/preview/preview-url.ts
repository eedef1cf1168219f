import type { WidgetQuery } from "@app/publish/embed/widget-query";
import type { Theme } from "@app/ui/forms/control-size";

export interface PreviewData {
  theme: Theme;
  quizLocked: boolean;
  /** Index of the one question to show, from 0. */
  questionNumber?: number;
  lang: string;
  productAccountId?: string;
}

/** The viewer's parameters. The id "preview" makes it read the story from the browser's database. */
export function getPreviewQuery({ lang, quizLocked, questionNumber, productAccountId }: PreviewData): WidgetQuery {
  const query: WidgetQuery = new Map([
    ["id", "preview"],
    ["ui-loader", "circle"],
    ["lang", lang],
  ]);
  if (quizLocked) query.set("ui-quiz-locked", true);
  if (quizLocked && questionNumber !== undefined) {
    query.set("ui-quiz-start", questionNumber + 1).set("ui-quiz-end", questionNumber + 1);
  }
  if (productAccountId) query.set("paid", productAccountId);
  return query;
}

/** The `/view` page has no parameters for the loader and the account. */
export function getLocalPreviewUrl(query: WidgetQuery): string {
  const known = [...query].filter(([key]) => key !== "ui-loader" && key !== "paid");
  return `/view?${new URLSearchParams(known.map(([key, value]) => [key, String(value)]))}`;
}
