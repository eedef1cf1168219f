import { Injectable } from "@angular/core";
import type { Marked } from "marked";

// Letters, digits, blanks and the punctuation that means nothing in Markdown: most labels and titles.
const PLAIN_LINE = /^(?=\S)(?!\d+[.)]\s)[\p{L}\p{M}\p{N} ,.;:?'’%/()–—-]*[\p{L}\p{M}\p{N}?).%’]$/u;

/** Turns Markdown from models, teams and messages into HTML that is safe to show. */
@Injectable({ providedIn: "root" })
export class MarkdownService {
  private plain?: Promise<Marked>;
  private withFormulas?: Promise<Marked>;

  /** Renders Markdown as sanitized HTML. `mailLinks` keeps "mailto:" links, for our own service's texts only. */
  async parse(markdown: string | null | undefined, mailLinks = false): Promise<string> {
    if (!markdown) {
      return "";
    }
    // A plain line needs no parser: lists of labels show at once and the parser may never load.
    if (PLAIN_LINE.test(markdown) && !markdown.startsWith("-")) {
      return `<p>${markdown}</p>\n`;
    }
    const { createMarked, mayHoldFormula, sanitizeHtml, sanitizeHtmlWithMail } = await import("./markdown-renderer");
    const marked = mayHoldFormula(markdown)
      ? await (this.withFormulas ??= import("katex").then((katex) => createMarked(katex.default)))
      : await (this.plain ??= Promise.resolve(createMarked()));
    const sanitize = mailLinks ? sanitizeHtmlWithMail : sanitizeHtml;
    return sanitize(marked.parse(markdown, { async: false }));
  }
}
