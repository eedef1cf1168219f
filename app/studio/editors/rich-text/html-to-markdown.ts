import TurndownService from "turndown";
import { formulaPattern } from "@app/core/text/formula-pattern";

const FORMULAS = new RegExp(formulaPattern.source, "g");
const WORD_CHARACTER = /[\p{L}\p{N}]/u;

const converter = new TurndownService({ headingStyle: "atx" });
const escapeMarkdown = converter.escape.bind(converter);

function escapeText(text: string): string {
  return (
    escapeMarkdown(text)
      // Two escaped brackets would be read back as a formula; the opening one is enough to prevent a link.
      .replaceAll("\\]", "]")
      .replace(/<|&(?=#?\w+;)/g, "\\$&")
      .replace(/^(\d+)\) /, "$1\\) ")
  );
}

/** Formulas aren't escaped: an additional backslash would change their meaning. */
converter.escape = (text) => {
  let escaped = "";
  let end = 0;
  for (const { 0: formula, index } of text.matchAll(FORMULAS)) {
    escaped += escapeText(text.slice(end, index)) + formula;
    end = index + formula.length;
  }
  return escaped + escapeText(text.slice(end));
};

/** Whether a letter or digit stands directly before, and directly after, the element's text. */
function findAdjacentWords({ previousSibling, nextSibling, textContent }: HTMLElement) {
  return {
    before: /^\S/.test(textContent) && WORD_CHARACTER.test(previousSibling?.textContent?.at(-1) ?? ""),
    after: /\S$/.test(textContent) && WORD_CHARACTER.test(nextSibling?.textContent?.at(0) ?? ""),
  };
}

// Markdown's delimiters don't always work inside a word, so HTML elements are written there.
converter.addRule("italic", {
  filter: ["em", "i"],
  replacement(content, element) {
    if (!content.trim()) return "";
    const { before, after } = findAdjacentWords(element);
    return before || after ? `<em>${content}</em>` : `_${content}_`;
  },
});

converter.addRule("bold", {
  filter: ["strong", "b"],
  replacement(content, element) {
    if (!content.trim()) return "";
    const { before, after } = findAdjacentWords(element);
    const isStuck = (before && !WORD_CHARACTER.test(content[0])) || (after && !WORD_CHARACTER.test(content.at(-1)!));
    return isStuck ? `<strong>${content}</strong>` : `**${content}**`;
  },
});

converter.addRule("script", {
  filter: ["sub", "sup"],
  replacement: (content, { localName }) => `<${localName}>${content}</${localName}>`,
});

converter.addRule("link", {
  filter: (element) => element.localName === "a" && !!element.getAttribute("href"),
  replacement(content, element) {
    const address = element.getAttribute("href")!.replace(/[()]/g, "\\$&");
    const title = element.title ? ` "${element.title.replaceAll('"', '\\"')}"` : "";
    return `[${content.replaceAll("]", "&#93;")}](${address}${title})`;
  },
});

converter.addRule("table", {
  filter: ({ dataset }) => !!dataset["table"],
  // A blank line would end the HTML.
  replacement: (_content, { dataset }) => `\n\n${dataset["table"]!.replace(/\n\s*\n/g, "\n")}\n\n`,
});

const LONE_MARKER = "data";

converter.addRule("lone marker", {
  filter: LONE_MARKER,
  replacement: (content) => content.replace(/[+#.)]/, "\\$&"),
});

/**
 * Wraps every text that is all of its line and would open a list or heading. The converter only escapes such markers
 * when text follows them.
 */
function wrapLoneMarkers(body: HTMLElement): void {
  const isLineEnd = (node: Node | null) => !node || /^(?:BR|P|UL|OL)$/.test(node.nodeName);
  for (const { childNodes } of body.querySelectorAll("p, li, h2, h3")) {
    for (const node of childNodes) {
      if (node.nodeType !== Node.TEXT_NODE || !/^\s*(?:\+|#{1,6}|\d+[.)])\s*$/.test(node.textContent!)) continue;
      if (!isLineEnd(node.previousSibling) || !isLineEnd(node.nextSibling)) continue;
      const wrapper = document.createElement(LONE_MARKER);
      node.replaceWith(wrapper);
      wrapper.append(node);
    }
  }
}

/** Converts the editor's HTML to the Markdown that stories store. */
export function htmlToMarkdown(html: string): string {
  const { body } = new DOMParser().parseFromString(html, "text/html");
  // The editor wraps every list item in a paragraph, which Markdown would write as a list with blank lines.
  for (const paragraph of body.querySelectorAll("li > p:only-of-type")) paragraph.replaceWith(...paragraph.childNodes);
  wrapLoneMarkers(body);
  return converter.turndown(body);
}
