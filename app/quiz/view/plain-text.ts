import type { ContentBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { TextUtils } from "@app/core/util/text-utils";
import { getContentBlocksOfType } from "@app/story/blocks/content-blocks";
import { Marked } from "marked";

// A separate renderer, since only here lists are written in one line.
const marked = new Marked({
  renderer: {
    list({ items }) {
      return items
        .map((item) => ` ${this.parser.parse(item.tokens)},`)
        .join("")
        .replace(/,$/, "");
    },
  },
});

function renderPlainText(markdown: string): string {
  const html = marked.parse(markdown, { async: false });
  return TextUtils.getPlainTextFromHTML(undefined, html);
}

/** The text of the rich-text blocks without any markup. */
export function getPlainText(blocks: readonly ContentBlock[]): string {
  return getContentBlocksOfType(blocks, ContentBlockType.RichText)
    .map(({ markdown }) => renderPlainText(markdown ?? ""))
    .join("\n");
}
