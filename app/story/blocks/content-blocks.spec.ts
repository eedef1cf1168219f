/*
 * Checks the block helpers on small hand-made lists: which blocks count as empty, how older lists
 * are brought into the current form, how the form without a version is written, and how texts are
 * joined. Blocks from the factories carry generated ids, so the assertions on them compare types
 * or parts of objects.
 */
import { describe, expect, it } from "vitest";
import type { ContentBlock } from "./content-block";
import { ContentBlockType as Type } from "@app/core/records/content-block-type";
import {
  buildContentBlocks,
  convertContentBlocks,
  createContentBlock,
  createContentBlockWithItem,
  isContentBlockEmpty,
  normalizeContentBlocks,
  richTextBlocksFromMarkdown,
} from "./content-blocks";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";

/**
 * One size is enough for a picture to count as shown.
 */
const image = (large: string) => ({ urls: { large }, alt: "", caption: "" });
const typesOf = (blocks: ContentBlock[]) => blocks.map(({ type }) => type as string);

describe("content blocks", () => {
  // The expected result stands first in each row. A caption or label keeps a block from being
  // empty even when nothing is shown yet, and a text of spaces counts because it is not trimmed.
  // Undefined is not empty either, as it falls to the default case.
  it.each([
    [false, createContentBlock(Type.RichText, { markdown: "   " })],
    [true, createContentBlockWithItem(Type.Images)],
    [false, createContentBlock(Type.Images, { images: [{ alt: "", caption: "Not uploaded yet" }] })],
    [true, createContentBlockWithItem(Type.Videos)],
    [false, createContentBlock(Type.Videos, { videos: [{ caption: "Not uploaded yet" }] })],
    [true, createContentBlock(Type.CTA)],
    [false, createContentBlock(Type.CTA, { label: "Book a visit" })],
    [false, createContentBlock(Type.Images, { images: [image("/a.png")] })],
    [true, createContentBlockWithItem(Type.Legend)],
    [false, createContentBlock(Type.Legend, { items: [{ label: "", color: "red" }] })],
    [false, createContentBlock(Type.Labels)],
    [true, createContentBlock(Type.Labels, { mode: "selected" })],
    [false, undefined],
  ])("tells an empty block (%s): %o", (isEmpty, block) => {
    expect(isContentBlockEmpty(block)).toBe(isEmpty);
  });

  it("reads lists of every age into one form", () => {
    const images = [image("/a.png"), image("/b.png")];
    // Holds an old type name, a gap, two images in one block, a ticker without `enable` and an
    // empty text. The cast is needed because ContentBlock allows neither null nor the old name.
    const list = [
      { id: "old", type: "markdown", markdown: "Text" },
      null,
      { id: "pictures", type: Type.Images, images },
      { id: "strip", type: Type.Ticker, images },
      { id: "empty", type: "markdown", markdown: "" },
    ] as unknown as ContentBlock[];
    const [text, first, second, strip, ...others] = normalizeContentBlocks(list);
    expect(text).toEqual({ id: "old", type: Type.RichText, markdown: "Text" });
    expect([first, second]).toMatchObject([{ images: [images[0]] }, { images: [images[1]] }]);
    // Three distinct ids mean that both halves got a new one and neither kept "pictures".
    expect(new Set(["pictures", first.id, second.id]).size).toBe(3);
    // The ticker keeps both images and its id, since tickers are not split.
    expect(strip).toEqual({ id: "strip", type: Type.Ticker, images, enable: true });
    expect(others).toEqual([]);
  });

  it("writes the form without a version, where text comes from elsewhere", () => {
    const [text] = richTextBlocksFromMarkdown("A");
    const cta = createContentBlock(Type.CTA, { url: "/x" });
    const legend = createContentBlockWithItem(Type.Legend);
    const list = [cta, text, createContentBlock(Type.Ticker), legend];
    // The call-to-action has no place in the old order and goes last. The blank ticker and legend
    // stay, because this path does not remove empty blocks.
    expect(typesOf(convertContentBlocks(undefined, list))).toEqual(["ticker", "legend", "cta"]);
    expect(typesOf(convertContentBlocks(undefined, list, true))).toEqual(["ticker", "markdown", "legend", "cta"]);
    // Channels run from 0 to 1: 1 becomes ff, 0.5 becomes 80 and 0 becomes 00.
    const built = buildContentBlocks(undefined, "Text", [{ label: "Muscle", colors: [1, 0.5, 0] }]);
    expect(built).toMatchObject([{ markdown: "Text" }, { items: [{ label: "Muscle", color: "#ff8000" }] }]);
  });

  it("joins the texts with a blank line", () => {
    // The image block in the middle has no text and must not add a second gap.
    const list = [
      ...richTextBlocksFromMarkdown("A"),
      createContentBlock(Type.Images),
      ...richTextBlocksFromMarkdown("B"),
    ];
    expect(getContentBlocksText(list)).toBe("A\n\nB");
  });
});
