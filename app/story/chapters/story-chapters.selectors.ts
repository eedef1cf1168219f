/*
 * Derives what the rest of the application reads about chapters from one state slice and the
 * selected id. The chain starts at the stored list; joined with the inherited selected id it gives
 * the selected chapter and its index, and the narrower selectors build on those two. Results are
 * memoized, so a selector runs again only when an input changes by reference. Without a selection
 * the chapter is null and the index is -1, and the selectors further down are written around those
 * two values.
 */
import { SelectedChapterSelectors } from "@app/engine/selected-chapter";
import { type BackgroundGradient, defaultBackground } from "@app/core/color/background-gradient";
import { TextUtils } from "@app/core/util/text-utils";
import { Selector, createSelector } from "@ngxs/store";
import type { Chapter, ChapterReadyState, ClippingPlanes, LayerGroup, StoryChaptersStateModel } from "./chapter";
import type { ContentBlock } from "../blocks/content-block";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import { STORY_CHAPTERS } from "../state-tokens";
import type { LegendEntry, TimelineEntry, VisibilityLayer } from "../open/story.records";
import type { MediaEntry } from "@app/media/media.records";

type Selected = Chapter | null;

/** Shared, so that a selector without a value always returns the same list. */
const NONE: never[] = [];
/**
 * One shared object, so the ready-state selectors see the same input for as long as no chapter is
 * selected.
 */
const NOT_READY: ChapterReadyState = { model: false, animation: false, audio: false };

/**
 * The index counts from zero, the label from one: index 1 of 5 chapters reads "2 of 5".
 */
export interface ChapterPagination {
  count: number;
  index: number;
  label: string;
}

/**
 * Count covers the whole list, loaded or not, so comparing it with the length of either list tells
 * whether all chapters got that far.
 */
export interface ChaptersLoaded {
  count: number;
  modelChapters: Chapter[];
  animationChapters: Chapter[];
}

/** What others read of the open story's chapters; `StoryChaptersState` offers it. */
export class StoryChaptersSelectors extends SelectedChapterSelectors {
  /**
   * Hands out the stored array itself. Changes must therefore put a new array in the state, or the
   * selectors built on this one keep their old results.
   */
  @Selector([STORY_CHAPTERS])
  static getStoryChapters({ chapters }: StoryChaptersStateModel): Chapter[] {
    return chapters;
  }

  /**
   * Accepts a missing list as an empty one. A new chapters array gives a new id array, even when
   * the ids are the same.
   */
  @Selector([StoryChaptersSelectors.getStoryChapters])
  static getStoryChapterIds(chapters: Chapter[]): string[] {
    return (chapters ?? []).map(({ id }) => id);
  }

  /**
   * Ids in the order of first selection, without duplicates, as SelectChapter appends them.
   */
  @Selector([STORY_CHAPTERS])
  static getChaptersViewed({ chaptersViewed }: StoryChaptersStateModel): string[] {
    return chaptersViewed;
  }

  @Selector([StoryChaptersSelectors.getStoryChapters])
  static getFirstChapter(chapters: Chapter[]): Chapter | undefined {
    return chapters[0];
  }

  /**
   * Each call makes a new selector with a memo of its own, so keep the returned selector rather
   * than calling this again for the same id. An unknown id gives undefined.
   */
  static getChapter(chapterId: string) {
    return createSelector([StoryChaptersSelectors.getStoryChapters], (chapters: Chapter[]) =>
      chapters.find(({ id }) => id === chapterId),
    );
  }

  /**
   * Null covers two cases: nothing is selected, or the selected id has no chapter in the list.
   */
  @Selector([StoryChaptersSelectors.getStoryChapters, StoryChaptersSelectors.getSelectedChapterId])
  static getSelectedChapter(chapters: Chapter[], selectedId: string | null): Selected {
    return chapters.find(({ id }) => id === selectedId) ?? null;
  }

  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterTitle(chapter: Selected): string {
    return TextUtils.normalize(chapter?.displayName);
  }

  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterContentBlocks(chapter: Selected): ContentBlock[] {
    return chapter?.contentBlocks ?? NONE;
  }

  @Selector([StoryChaptersSelectors.getSelectedChapterContentBlocks])
  static getSelectedChapterDescription(blocks: ContentBlock[]): string {
    return getContentBlocksText(blocks);
  }

  /**
   * Gives -1 when the selected id isn't in the list; the neighbour and pagination selectors count
   * on that number.
   */
  @Selector([StoryChaptersSelectors.getStoryChapters, StoryChaptersSelectors.getSelectedChapterId])
  static getSelectedChapterIndex(chapters: Chapter[], selectedId: string | null): number {
    return chapters.findIndex(({ id }) => id === selectedId);
  }

  /**
   * Stops at the end instead of wrapping: with 3 chapters, index 2 gives min(3, 2) = 2, the last
   * chapter again. Index -1 leads to the first chapter.
   */
  @Selector([StoryChaptersSelectors.getStoryChapters, StoryChaptersSelectors.getSelectedChapterIndex])
  static getNextChapter(chapters: Chapter[], index: number): Chapter | undefined {
    return chapters[Math.min(index + 1, chapters.length - 1)];
  }

  /**
   * Stops at the start: index 0 gives max(-1, 0) = 0. Index -1 leads to the first chapter too.
   */
  @Selector([StoryChaptersSelectors.getStoryChapters, StoryChaptersSelectors.getSelectedChapterIndex])
  static getPreviousChapter(chapters: Chapter[], index: number): Chapter | undefined {
    return chapters[Math.max(index - 1, 0)];
  }

  @Selector([StoryChaptersSelectors.getStoryChapters])
  static getChapterCount(chapters: Chapter[]): number {
    return chapters.length;
  }

  @Selector([StoryChaptersSelectors.getChapterCount, StoryChaptersSelectors.getSelectedChapterIndex])
  static getChapterPagination(count: number, index: number): ChapterPagination {
    return { count, index, label: `${index + 1} ${$localize`of`} ${count}` };
  }

  /**
   * Counts the selected chapter as completed: the second of 4 chapters gives (1 + 1) / 4 * 100 =
   * 50.
   */
  @Selector([StoryChaptersSelectors.getChapterCount, StoryChaptersSelectors.getSelectedChapterIndex])
  static getChapterCompletionPercent(count: number, index: number): number {
    return ((index + 1) / count) * 100;
  }

  /**
   * Reads the flag that SelectChapter stores on selection; it isn't worked out again here.
   */
  @Selector([STORY_CHAPTERS])
  static getIsChapterAnimated({ isChapterAnimated }: StoryChaptersStateModel): boolean {
    return isChapterAnimated;
  }

  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterReadyState(chapter: Selected): ChapterReadyState {
    return chapter?.readyState ?? NOT_READY;
  }

  /**
   * A chapter without a ready state still adds to the count but to neither list, so it holds back
   * the checks for all chapters.
   */
  @Selector([StoryChaptersSelectors.getStoryChapters])
  static getChaptersLoaded(chapters: Chapter[]): ChaptersLoaded {
    return {
      count: chapters.length,
      modelChapters: chapters.filter(({ readyState }) => readyState?.model),
      animationChapters: chapters.filter(({ readyState }) => readyState?.animation),
    };
  }

  /**
   * The count check matters: in an empty story 0 === 0 would otherwise report that all models are
   * ready.
   */
  @Selector([StoryChaptersSelectors.getChaptersLoaded])
  static getAllChaptersModelsReady({ count, modelChapters }: ChaptersLoaded): boolean {
    return count > 0 && modelChapters.length === count;
  }

  @Selector([StoryChaptersSelectors.getSelectedChapterReadyState])
  static getSelectedChapterModelReady({ model }: ChapterReadyState): boolean {
    return model;
  }

  @Selector([StoryChaptersSelectors.getChaptersLoaded])
  static getAllChaptersAnimationsReady({ count, animationChapters }: ChaptersLoaded): boolean {
    return count > 0 && animationChapters.length === count;
  }

  @Selector([StoryChaptersSelectors.getSelectedChapterReadyState])
  static getSelectedChapterAnimationReady({ animation }: ChapterReadyState): boolean {
    return animation;
  }

  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterBackground(chapter: Selected): BackgroundGradient {
    return chapter?.background ?? defaultBackground;
  }

  /**
   * Keeps undefined for a chapter without a background, so positions match those in the chapter
   * list; no default is filled in.
   */
  @Selector([StoryChaptersSelectors.getStoryChapters])
  static getAllChaptersBackground(chapters: Chapter[]): (BackgroundGradient | undefined)[] {
    return chapters.map(({ background }) => background);
  }

  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterAllAudio(chapter: Selected): MediaEntry[] {
    return Object.values(chapter?.media ?? {}).filter(({ streamType }) => streamType === "audio");
  }

  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterLegend(chapter: Selected): LegendEntry[] {
    return chapter?.legend ?? NONE;
  }

  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterClippingPlanes(chapter: Selected): ClippingPlanes | undefined {
    return chapter?.clippingPlanes;
  }

  /**
   * One entry for each chapter, empty where it has no layers, so an index here is also a chapter
   * index.
   */
  @Selector([StoryChaptersSelectors.getStoryChapters])
  static getAllChaptersCurrentLayers(chapters: Chapter[]): VisibilityLayer[][] {
    return chapters.map(({ sliderLayers }) => sliderLayers?.currentLayers?.layers ?? NONE);
  }

  /**
   * The layers as the chapter stores them, before objects are replaced by their leaves.
   */
  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterSrcLayers(chapter: Selected): VisibilityLayer[] {
    return chapter?.sliderLayers?.src?.layers ?? NONE;
  }

  /**
   * The groups as they were built. Moving a group changes the current groups only, so these keep
   * the starting positions.
   */
  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterSourceLayerGroups(chapter: Selected): LayerGroup[] {
    return chapter?.sliderLayers?.sourceLayerGroups ?? NONE;
  }

  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterLayerGroups(chapter: Selected): LayerGroup[] {
    return chapter?.sliderLayers?.currentLayerGroups ?? NONE;
  }

  /**
   * The layers after unpacking, reduced to the objects that were shown when the slider data was
   * built.
   */
  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterCurrentLayers(chapter: Selected): VisibilityLayer[] {
    return chapter?.sliderLayers?.currentLayers?.layers ?? NONE;
  }

  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterCurrentLayersIndex(chapter: Selected): number | undefined {
    return chapter?.sliderLayers?.currentLayers?.index;
  }

  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterCurrentLayersPosition(chapter: Selected): number | undefined {
    return chapter?.sliderLayers?.currentLayers?.position;
  }

  @Selector([StoryChaptersSelectors.getSelectedChapter])
  static getSelectedChapterTimelineMap(chapter: Selected): TimelineEntry[] {
    return chapter?.timelineMap ?? NONE;
  }

  /**
   * Adds one because the index starts at zero: of 3 chapters, index 2 is the last.
   */
  @Selector([StoryChaptersSelectors.getChapterCount, StoryChaptersSelectors.getSelectedChapterIndex])
  static isLastChapter(count: number, index: number): boolean {
    return index + 1 === count;
  }
}
