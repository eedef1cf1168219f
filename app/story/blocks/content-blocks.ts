/*
 * Creates, tests, filters, copies and converts content blocks. Loaded lists go through
 * normalizeContentBlocks, which completes and splits blocks and drops empty ones;
 * convertContentBlocks picks the form to write by the document's version. Both rest on small
 * tests: isContentBlockShown decides what readers see, and isContentBlockEmpty adds the words an
 * author has typed. The functions return new lists and leave their arguments alone, but unchanged
 * blocks in a result are the same objects as in the input.
 */
import { ColorUtils } from "@app/core/color/color-utils";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import { idWithPrefix } from "@app/core/util/ids";
import type { ContentBlock, ContentBlockOf, ImageItem } from "./content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { deepCopy } from "@app/core/util/deep-copy";
import type { LegendEntry } from "../open/story.records";

type Fields = Record<string, unknown>;
/**
 * Lists from documents may be missing or have gaps, so the functions that take this type filter
 * before they read a block.
 */
type MaybeBlocks = readonly (ContentBlock | null | undefined)[] | null | undefined;

/** Documents from before versions name rich text so. */
const LEGACY_RICH_TEXT = "markdown";

/** The order in which documents without a version hold their blocks; other kinds come after. */
const LEGACY_ORDER: string[] = [
  ContentBlockType.Ticker,
  ContentBlockType.RichText,
  ContentBlockType.Images,
  ContentBlockType.AnimatedImages,
  ContentBlockType.Videos,
  ContentBlockType.Legend,
  ContentBlockType.Positions,
];

/**
 * `$localize` runs while this object is built, so translations that are loaded at run time must be
 * in place before this module is.
 */
export const contentBlockDisplayNames: Readonly<Record<ContentBlockType, string>> = {
  [ContentBlockType.RichText]: $localize`Text`,
  [ContentBlockType.Images]: $localize`Image`,
  [ContentBlockType.AnimatedImages]: $localize`GIF`,
  [ContentBlockType.Ticker]: $localize`EKG`,
  [ContentBlockType.Videos]: $localize`Video`,
  [ContentBlockType.Positions]: $localize`Positions`,
  [ContentBlockType.CTA]: $localize`CTA`,
  [ContentBlockType.Legend]: $localize`Legend`,
  [ContentBlockType.Audio]: $localize`Audio`,
  [ContentBlockType.Labels]: $localize`Label List`,
};

/**
 * Builds new arrays on each call, so that two blocks never share a list.
 */
function createDefaults(type: ContentBlockType): Fields | undefined {
  switch (type) {
    case ContentBlockType.RichText:
      return { markdown: "" };
    case ContentBlockType.Images:
    case ContentBlockType.AnimatedImages:
      return { images: [] };
    case ContentBlockType.Ticker:
      return { images: [], loopImage: false, enable: true };
    case ContentBlockType.Videos:
      return { videos: [] };
    case ContentBlockType.Positions:
      return { positions: [] };
    case ContentBlockType.CTA:
      return { action: "link", label: "", url: "" };
    case ContentBlockType.Legend:
      return { items: [] };
    case ContentBlockType.Audio:
      return { audio: [] };
    case ContentBlockType.Labels:
      // Mode "all" needs no ids, so a new labels block counts as shown at once.
      return { labelIds: [], mode: "all" };
    default:
      return undefined;
  }
}

/**
 * These items hold no file, link or words, so a block made from one still counts as empty until
 * something is filled in. Kinds without a case, positions among them, start with their plain
 * defaults.
 */
function createFirstItem(type: ContentBlockType): Fields {
  switch (type) {
    case ContentBlockType.Images:
    case ContentBlockType.AnimatedImages:
    case ContentBlockType.Ticker:
      return { images: [{ urls: undefined, alt: "", caption: "" }] };
    case ContentBlockType.Videos:
      return { videos: [{ url: undefined, srcFilename: undefined, caption: "" }] };
    case ContentBlockType.Audio:
      return { audio: [{ url: "", srcFilename: "", caption: "", lang: "en" }] };
    case ContentBlockType.Legend:
      return { items: [{ label: "", color: "" }] };
    default:
      return {};
  }
}

/** A new block with its kind's defaults under the overrides; undefined for an unknown kind. */
export function createContentBlock<T extends ContentBlockType>(
  type: T,
  overrides: Partial<ContentBlockOf<T>> = {},
): ContentBlockOf<T> {
  const defaults = createDefaults(type);
  // Only a type from a document can be unknown.
  if (!defaults) return undefined as never;
  // The order of the spreads matters: overrides come last and win. One that is present but
  // undefined wins too, so `{ markdown: undefined }` replaces the default text.
  return { id: idWithPrefix("content-block"), type, ...defaults, ...overrides } as unknown as ContentBlockOf<T>;
}

/** Like `createContentBlock`; a kind that holds a list starts with one empty item. */
export function createContentBlockWithItem<T extends ContentBlockType>(
  type: T,
  overrides: Partial<ContentBlockOf<T>> = {},
): ContentBlockOf<T> {
  // An override replaces the whole list, so passing `images` drops the blank first item.
  return createContentBlock(type, { ...createFirstItem(type), ...overrides } as Partial<ContentBlockOf<T>>);
}

/**
 * Gives one block for each text, even an empty one; normalizing is what drops those.
 */
export function richTextBlocksFromMarkdown(...texts: string[]): ContentBlockOf<ContentBlockType.RichText>[] {
  return texts.map((markdown) => createContentBlock(ContentBlockType.RichText, { markdown }));
}

function hasPicture({ urls }: ImageItem): boolean {
  return !!(urls?.default || urls?.small || urls?.large);
}

/** Whether readers see anything of the block. An image needs its file for that, a button its link. */
export function isContentBlockShown(block: ContentBlock | null | undefined): boolean {
  // The lists are read with `?.` although their types require them, because a loaded document may
  // lack them.
  switch (block?.type) {
    case ContentBlockType.RichText:
      // Not trimmed: a text of three spaces counts as shown.
      return !!block.markdown;
    case ContentBlockType.Images:
    case ContentBlockType.AnimatedImages:
    case ContentBlockType.Ticker:
      return !!block.images?.some(hasPicture);
    case ContentBlockType.Videos:
      return !!block.videos?.some(({ url }) => !!url);
    case ContentBlockType.Positions:
      return !!block.positions?.length;
    case ContentBlockType.CTA:
      return !!block.url;
    case ContentBlockType.Legend:
      return !!block.items?.some(({ label, color, description }) => !!(label || color || description));
    case ContentBlockType.Audio:
      return !!block.audio?.some(({ url }) => !!url);
    case ContentBlockType.Labels:
      // The block alone cannot tell whether the chapter has labels, so mode "all" counts as shown
      // here; isLabelsBlockEmpty makes the fuller test.
      return block.mode === "all" || !!block.labelIds?.length;
    default:
      // Reached by kinds that have no case and by a missing block. Counting them as shown keeps a
      // block of an unknown kind from being removed as empty.
      return true;
  }
}

/**
 * False for a missing or empty list. A ticker with pictures counts even when its `enable` is
 * false.
 */
export function hasShownContent(blocks: readonly ContentBlock[] | null | undefined): boolean {
  return !!blocks?.some(isContentBlockShown);
}

/** The words of a block that shows nothing yet. */
function hasWords(block: ContentBlock | null | undefined): boolean {
  // Only kinds that need a file or link to be shown have a case. Rich text and legends already
  // count as shown by their words, so they never depend on this.
  switch (block?.type) {
    case ContentBlockType.Images:
    case ContentBlockType.AnimatedImages:
    case ContentBlockType.Ticker:
      return !!block.images?.some(({ alt, caption }) => !!(alt || caption));
    case ContentBlockType.Videos:
      return !!block.videos?.some(({ caption }) => !!caption);
    case ContentBlockType.CTA:
      return !!block.label;
    case ContentBlockType.Audio:
      return !!block.audio?.some(({ caption }) => !!caption);
    default:
      return false;
  }
}

/** Whether the block holds nothing that its author could miss: documents leave it out. */
export function isContentBlockEmpty(block: ContentBlock | null | undefined): boolean {
  // An image with a caption but no file is not shown, yet it has words, so the result is false and
  // the block is kept.
  return !isContentBlockShown(block) && !hasWords(block);
}

export function removeEmptyContentBlocks(blocks: readonly ContentBlock[]): ContentBlock[] {
  return blocks.filter((block) => !isContentBlockEmpty(block));
}

export function isContentBlockType<T extends ContentBlockType>(
  block: ContentBlock | null | undefined,
  type: T,
): block is ContentBlockOf<T> {
  return block?.type === type;
}

/** The blocks of the included kinds (all, when none is named) that are not of an excluded one. */
export function filterContentBlocks(
  blocks: readonly ContentBlock[] | null | undefined,
  includeTypes: readonly ContentBlockType[] = [],
  excludeTypes: readonly ContentBlockType[] = [],
): ContentBlock[] {
  // Exclusion wins over inclusion. Each entry must be a real block, since destructuring null would
  // throw; lists straight from a document have to be normalized first.
  return (blocks ?? []).filter(
    ({ type }) => (!includeTypes.length || includeTypes.includes(type)) && !excludeTypes.includes(type),
  );
}

export function getContentBlocksOfType<T extends ContentBlockType>(
  blocks: readonly ContentBlock[] | null | undefined,
  type: T,
): ContentBlockOf<T>[] {
  return filterContentBlocks(blocks, [type]) as ContentBlockOf<T>[];
}

export function getFirstContentBlockOfType<T extends ContentBlockType>(
  blocks: readonly ContentBlock[] | null | undefined,
  type: T,
): ContentBlockOf<T> | undefined {
  // The first in list order, or undefined when the list is missing or has none of that kind.
  return getContentBlocksOfType(blocks, type)[0];
}

export function hasContentBlocksText(blocks: readonly ContentBlock[] | null | undefined): boolean {
  return getContentBlocksText(blocks) !== "";
}

export function duplicateContentBlock<T extends ContentBlock>(block: T): T {
  // The new id comes after the spread so that it replaces the copied one; the block lists track by
  // id and need it to be unique. The deep copy keeps later edits of one block's items out of the
  // other.
  return { ...deepCopy(block), id: idWithPrefix("content-block") };
}

export function copyContentBlocks(blocks: readonly ContentBlock[] | null | undefined): ContentBlock[] {
  return (blocks ?? []).map((block) => duplicateContentBlock(block));
}

/** The list with a copy right after the block of that id. */
export function insertContentBlockCopy(blocks: readonly ContentBlock[], id: string): ContentBlock[] {
  // With blocks a, b, c and the id of b, the result is a, b, the copy, c. An id that is not found
  // gives a new list of the same blocks.
  return blocks.flatMap((block) => (block.id === id ? [block, duplicateContentBlock(block)] : [block]));
}

function isPresent<T>(value: T | null | undefined): value is T {
  return value !== null && value !== undefined;
}

/** One block for each item of the kinds that are shown one by one. */
function splitBlock(block: ContentBlock): ContentBlock[] {
  switch (block.type) {
    case ContentBlockType.Images:
    case ContentBlockType.AnimatedImages:
      // Comparing a missing length with 1 gives false, so a block without a list is returned as it
      // is, like one with a single image. This also makes a second pass leave split blocks alone.
      if (!(block.images?.length > 1)) return [block];
      // Each part gets a new id and none keeps the old one, so an id stored elsewhere no longer
      // finds the block after a split. The other fields are carried over to each part.
      return block.images.map((image) => ({ ...duplicateContentBlock(block), images: [deepCopy(image)] }));
    case ContentBlockType.Videos:
      if (!(block.videos?.length > 1)) return [block];
      return block.videos.map((video) => ({ ...duplicateContentBlock(block), videos: [deepCopy(video)] }));
    default:
      // The cast is needed because the old name is not a member of the enum. Renaming keeps the
      // id.
      return [(block.type as string) === LEGACY_RICH_TEXT ? asType(block, ContentBlockType.RichText) : block];
  }
}

function asType(block: ContentBlock, type: string): ContentBlock {
  return { ...block, type } as ContentBlock;
}

function completeBlock(block: ContentBlock): ContentBlock {
  // Copies only a block that lacks something; a complete one passes through as the same object.
  const complete = block.id ? block : { ...block, id: idWithPrefix("content-block") };
  // Tests for null and undefined rather than truth, so that a ticker switched off with false stays
  // off.
  return complete.type === ContentBlockType.Ticker && !isPresent(complete.enable)
    ? { ...complete, enable: true }
    : complete;
}

/** The form in which the application holds blocks; every list that is loaded goes through it. */
export function normalizeContentBlocks(blocks: MaybeBlocks): ContentBlock[] {
  // The order of steps matters. Gaps go first, because completeBlock reads the block's id. The
  // empty test comes last: it then sees single images, so a blank one is dropped while its filled
  // neighbour stays, and it sees old texts under their new name, where before they would count as
  // an unknown kind and be kept.
  return removeEmptyContentBlocks((blocks ?? []).filter(isPresent).map(completeBlock).flatMap(splitBlock));
}

function sortInLegacyOrder(blocks: readonly ContentBlock[]): ContentBlock[] {
  const rank = ({ type }: ContentBlock) => {
    const index = LEGACY_ORDER.indexOf((type as string) === LEGACY_RICH_TEXT ? ContentBlockType.RichText : type);
    // Kinds outside the order share rank 7, one past the last index 6, and so follow all the
    // others.
    return index < 0 ? LEGACY_ORDER.length : index;
  };
  // Sorting works in place, hence the copy. It is stable, so blocks of one kind keep their order
  // among themselves.
  return [...blocks].sort((a, b) => rank(a) - rank(b));
}

/**
 * The blocks as a document of that version holds them. Without a version a chapter's text travels in its
 * description, so that its rich text is left out unless `keepRichText` is set.
 */
export function convertContentBlocks(
  version: string | null | undefined,
  blocks: MaybeBlocks,
  keepRichText = false,
): ContentBlock[] {
  // With a version the list is split and cleared of empty blocks; the path below does neither.
  if (version) return normalizeContentBlocks(blocks);
  // A list may name rich text in the new or the old way, so both are tested.
  const isRichText = ({ type }: ContentBlock) =>
    type === ContentBlockType.RichText || (type as string) === LEGACY_RICH_TEXT;
  const kept = (blocks ?? []).filter(isPresent).filter((block) => keepRichText || !isRichText(block));
  // Rich text is written under its old name, which normalizing turns back when the document is
  // loaded.
  return sortInLegacyOrder(kept).map((block) => (isRichText(block) ? asType(block, LEGACY_RICH_TEXT) : block));
}

function toHexColor(colors: unknown): string {
  // A legend entry without a colour list gets the empty text as its colour.
  if (!Array.isArray(colors)) return "";
  // Missing channels count as 0, and entries after the third are ignored: [1, 0.5] is read as 1,
  // 0.5, 0 and gives #ff8000.
  const [r = 0, g = 0, b = 0] = colors as number[];
  return ColorUtils.rgbToHex([r, g, b], true);
}

/** The blocks of a chapter or label whose text and legend are fields of their own. */
export function buildContentBlocks(
  blocks: MaybeBlocks,
  markdownText?: string,
  legendLabels: readonly LegendEntry[] = [],
): ContentBlock[] {
  // Added even when there is no text; normalizing then drops it as empty.
  const list: (ContentBlock | null | undefined)[] = [
    createContentBlock(ContentBlockType.RichText, { markdown: markdownText }),
  ];
  if (legendLabels.length) {
    const items = legendLabels.map(({ label, colors }) => ({ label, color: toHexColor(colors) }));
    list.push(createContentBlock(ContentBlockType.Legend, { items }));
  }
  // The text and legend go before the given blocks, and the stable sort keeps them ahead of others
  // of their kind.
  return sortInLegacyOrder(normalizeContentBlocks([...list, ...(blocks ?? [])]));
}
