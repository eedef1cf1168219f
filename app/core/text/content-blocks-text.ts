import { ContentBlockType } from "../records/content-block-type";

interface TextBlock {
  readonly type: ContentBlockType;
  readonly markdown?: string;
}

/** The Markdown of the rich-text blocks, by default with a blank line between them. */
export function getContentBlocksText(blocks: readonly TextBlock[] | null | undefined, separator = "\n\n"): string {
  return (blocks ?? [])
    .filter(({ type }) => type === ContentBlockType.RichText)
    .map(({ markdown }) => markdown ?? "")
    .join(separator);
}
