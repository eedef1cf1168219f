// Loaded on first use: keep this file out of what the first screen imports.
import DOMPurify from "dompurify";
import type katexLibrary from "katex";
import { Marked, type TokenizerAndRendererExtension, type Tokens } from "marked";
import { toSafeUrl, toSafeUrlOrMail } from "../util/links";
import { allowedAttributes, allowedClass, allowedTags } from "./markdown-allow-list";
import { formulaPattern } from "./formula-pattern";
import { TextUtils } from "../util/text-utils";

interface FormulaToken extends Tokens.Generic {
  formula: string;
  isBlock: boolean;
}

type Katex = typeof katexLibrary;

const FORMULA = new RegExp(`^${formulaPattern.source}`);
const FORMULA_START = /\$|\\[[(]/;

export function mayHoldFormula(markdown: string): boolean {
  return FORMULA_START.test(markdown);
}

/** MathML is drawn by the browser itself and read aloud as mathematics, without fonts of our own. */
function formulaExtension(katex: Katex | "source"): TokenizerAndRendererExtension {
  return {
    name: "formula",
    level: "inline",
    start: (source) => source.search(FORMULA_START),
    tokenizer(source): FormulaToken | undefined {
      const match = FORMULA.exec(source);
      if (!match) {
        return undefined;
      }
      const [raw, display, bracketed, ...inline] = match;
      const formula = display ?? bracketed ?? inline.find((text) => text !== undefined) ?? "";
      return { type: "formula", raw, formula, isBlock: (display ?? bracketed) !== undefined };
    },
    renderer(token) {
      const { raw, formula, isBlock } = token as FormulaToken;
      if (katex === "source") {
        return raw.replaceAll("&", "&amp;").replaceAll("<", "&lt;");
      }
      return katex.renderToString(formula, { displayMode: isBlock, output: "mathml", throwOnError: false });
    },
  };
}

/** A text that is nothing but the marker of a list, quote or heading would show nothing. Older documents hold such texts. */
function escapeLoneMarker(markdown: string): string {
  return markdown.replace(/^\s*(\d*)([-+*>.)]|#{1,6})\s*$/, "$1\\$2");
}

/** With "source" formulas stay the text that was written. */
export function createMarked(katex?: Katex | "source"): Marked {
  const marked = new Marked({
    gfm: false,
    async: false,
    hooks: { preprocess: escapeLoneMarker },
    renderer: {
      link({ href, tokens }) {
        const anchor = document.createElement("a");
        // `sanitizeHtml` later removes "mailto:" links where they aren't allowed.
        anchor.setAttribute("href", toSafeUrlOrMail(TextUtils.normalize(href)));
        // Serialised by the browser, so that no address can end the attribute.
        const [open] = anchor.outerHTML.split("</a>");
        return `${open}${this.parser.parseInline(tokens)}</a>`;
      },
      image: () => "",
    },
  });
  return katex ? marked.use({ extensions: [formulaExtension(katex)] }) : marked;
}

/** How many places the cells of one text's tables may span together: a layout visits each, so that more freeze the tab. */
const MOST_SPANNED = 10_000;

function createSanitizer(toUrl: (url: string | null) => string): (html: string) => string {
  let spanned = 0;
  // An instance of its own: hooks are shared by everybody who uses the same one.
  const purifier = DOMPurify(window);
  purifier.addHook("afterSanitizeAttributes", (element) => {
    // A formula can be made any size and moved anywhere: a link in or around one could cover the page unseen.
    if (element.closest("math") || element.querySelector("math")) {
      element.removeAttribute("href");
    } else if (element.localName === "a") {
      element.setAttribute("href", toUrl(element.getAttribute("href")));
      element.setAttribute("target", "_blank");
      element.setAttribute("rel", "noreferrer nofollow");
      element.removeAttribute("title");
    }
    if (element instanceof HTMLTableCellElement && (element.colSpan !== 1 || element.rowSpan !== 1)) {
      // A `rowSpan` of 0 stands for all rows that follow.
      spanned += element.colSpan * (element.rowSpan || MOST_SPANNED);
      if (spanned > MOST_SPANNED) for (const name of ["colspan", "rowspan"]) element.removeAttribute(name);
    }
    if (element.hasAttribute("class")) {
      const kept = element.classList.contains(allowedClass);
      element.removeAttribute("class");
      if (kept) {
        element.classList.add(allowedClass);
      }
    }
  });
  return (html) => {
    spanned = 0;
    return purifier.sanitize(html, {
      ALLOWED_TAGS: allowedTags,
      ALLOWED_ATTR: allowedAttributes,
      ALLOW_ARIA_ATTR: false,
      ALLOW_DATA_ATTR: false,
    });
  };
}

export const sanitizeHtml = createSanitizer(toSafeUrl);
export const sanitizeHtmlWithMail = createSanitizer(toSafeUrlOrMail);

/** As `MarkdownService.parse`, for an editor: formulas stay the text that was written, so that they can be changed. */
export function renderForEditing(markdown: string): string {
  return sanitizeHtml(createMarked("source").parse(markdown, { async: false }));
}
