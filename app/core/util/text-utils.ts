import type { MarkdownService } from "../text/markdown.service";

const EMAIL = /^[A-Za-z0-9`.!#$%&'*+/=?^_{|}~-]+@[A-Za-z0-9-]+(?:\.[A-Za-z0-9-]+)*$/;
/** The first half of a character that takes two UTF-16 units. */
const HIGH_SURROGATE = /[\uD800-\uDBFF]$/;
const CHARACTER_REFERENCE = /&(?:#(\d+)|[a-z][a-z0-9]*);/gi;

/** Reads markup in a document without a window: nothing in it loads or runs. */
function parseInert(html: string): Document {
  return new DOMParser().parseFromString(html, "text/html");
}

function decodeReference(reference: string, code: string | undefined): string {
  if (code === undefined) {
    return parseInert(reference).documentElement.textContent ?? reference;
  }
  const point = Number(code);
  return point <= 0x10ffff ? String.fromCodePoint(point) : reference;
}

function toText(value: unknown): string {
  return value === null || value === undefined ? "" : String(value);
}

function getPlainTextFromHTML(_renderer: unknown, html: string, spaceParagraphs = false): string {
  // Most names of labels need no parser.
  if (!/[<&]/.test(html)) return toText(html).trim();
  const { body } = parseInert(html);
  if (spaceParagraphs) {
    body.querySelectorAll("p").forEach((paragraph) => paragraph.append(" "));
  }
  return body.textContent?.trim() ?? "";
}

export const TextUtils = {
  /** The value as text, with character references such as "&#233;" or "&amp;" turned back into characters. */
  normalize(value: unknown): string {
    return toText(value).replace(CHARACTER_REFERENCE, decodeReference);
  },

  /** "studioLight" becomes "Studio Light". */
  prettyPrint(value: unknown): string {
    const spaced = toText(value).trim().replace(/[A-Z]/g, " $&");
    return (spaced.charAt(0).toUpperCase() + spaced.slice(1)).trim();
  },

  /** The addresses of a list separated by commas or line breaks. */
  parseEmails(text: string): string[] {
    return text
      .split(/[,\r\n]/)
      .map((piece) => piece.trim())
      .filter((piece) => piece !== "");
  },

  validateEmail(text: string): boolean {
    return EMAIL.test(text);
  },

  toTitleCase(text: string): string {
    return text.replace(/\w\S*/g, (word) => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase());
  },

  /**
   * The text that the markup shows. With `spaceParagraphs`, paragraphs don't run together.
   * The first argument is not used: the text is read without touching the page.
   */
  getPlainTextFromHTML,

  async getPlainTextFromMarkdown(
    renderer: unknown,
    markdownService: Pick<MarkdownService, "parse">,
    markdown: string,
    spaceParagraphs = false,
  ): Promise<string> {
    return getPlainTextFromHTML(renderer, await markdownService.parse(markdown), spaceParagraphs);
  },

  /** Pieces of at most `limit` characters, cut at spaces where there is one. */
  splitTextByCharacterCount(text: string, limit: number): string[] {
    const pieces: string[] = [];
    let rest = text;
    while (rest.length > limit) {
      const space = rest.lastIndexOf(" ", limit - 1);
      const hardEnd = limit > 1 && HIGH_SURROGATE.test(rest.slice(0, limit)) ? limit - 1 : limit;
      const end = space > 0 ? space : hardEnd;
      pieces.push(rest.slice(0, end));
      rest = rest.slice(space > 0 ? end + 1 : end);
    }
    return [...pieces, rest];
  },
};
