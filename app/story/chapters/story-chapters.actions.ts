/*
 * Defines the NGXS actions through which chapters are selected, edited, photographed and given
 * their timeline, lights and thumbnails. The store matches an action to its handlers by the static
 * `type` string, so these strings must stay unique; note that two prefixes are in use, "[Story
 * Chapter]" and "[Story Chapters]". The constructor arguments are the payload and hold whatever
 * references the sender passed in. Payloads mostly name their chapter by id, while a few rely on
 * the selected chapter or carry the whole object. Optional arguments are positional, so setting a
 * later one means giving those before it.
 */
import type { CameraAction, CameraLocation, Point } from "@app/engine/camera/camera.records";
import { type BackgroundGradient, defaultBackground } from "@app/core/color/background-gradient";
import type { ImageDimensions } from "@app/core/util/image-dimensions";
import { ImageMimeType } from "@app/core/environment/shared-enums";
import type { Chapter, ClippingPlanes } from "./chapter";
import type { ChapterThumbnail } from "@app/core/records/chapter-thumbnail";
import type { ContentBlock } from "../blocks/content-block";
import type { StatePatch } from "@app/core/undo/state-patch";
import type { ChapterUI, LegendEntry, Story, TimelineEntry } from "../open/story.records";
import type { MediaEntry } from "@app/media/media.records";

/** By chapter id. */
export type ChapterThumbnails = Record<string, ChapterThumbnail>;

/** Replays a recorded change, forwards or backwards. */
export class ApplyPatch {
  /**
   * The action doesn't say in which direction it goes: the sender decides by passing either the
   * forward or the inverse patches.
   */
  static readonly type = "[Story Chapter] Apply Patch";
  constructor(public patches: readonly StatePatch[]) {}
}

/**
 * Carries no target, so the chapter it leads to depends on the state when the action is handled,
 * not on what the sender saw.
 */
export class NextChapter {
  static readonly type = "[Story Chapter] Next Chapter";
}

export class PreviousChapter {
  static readonly type = "[Story Chapter] Previous Chapter";
}

/**
 * Takes the whole chapter, although the state keeps just a string or null for the selection. Both
 * null and a missing argument are allowed.
 */
export class SelectChapter {
  static readonly type = "[Story Chapter] Select Chapter";
  constructor(public chapter?: Chapter | null) {}
}

export class SelectChapterByChapterId {
  static readonly type = "[Story Chapter] Select Chapter by chapter id";
  constructor(public chapterId: string) {}
}

/**
 * The order of the array matters: the state keeps its chapters in play order, which must agree
 * with the engine's.
 */
export class SetChapters {
  static readonly type = "[Story Chapter] Set Chapters";
  constructor(public chapters: Chapter[]) {}
}

/**
 * Says how the camera gets to the chapter, not where it goes; the location travels in
 * `RecordCamera`.
 */
export class SetChapterCameraAction {
  static readonly type = "[Story Chapter] Set Chapter Camera Action";
  constructor(
    public chapterId: string,
    public cameraAction: CameraAction,
  ) {}
}

export class SetChapterCameraTitle {
  static readonly type = "[Story Chapter] Set Chapter Camera Title";
  constructor(
    public chapterId: string,
    public title: string,
  ) {}
}

/**
 * Takes a complete `ChapterUI`, not a partial one, so the sender has to include the settings that
 * should stay.
 */
export class SetChapterUI {
  static readonly type = "[Story Chapter] Set Chapter UI";
  constructor(
    public chapterId: string,
    public ui: ChapterUI,
  ) {}
}

export class SetChapterInfo {
  static readonly type = "[Story Chapter] Set Chapter Info";
  constructor(
    public chapterId: string,
    public displayName: string,
  ) {}
}

export class SetChapterAltText {
  static readonly type = "[Story Chapter] Set Chapter Alt Text";
  constructor(
    public chapterId: string,
    public altText: string,
  ) {}
}

/**
 * Takes the full list of entries; `AddToChapterLegend` is the one for a single entry.
 */
export class SetChapterLegend {
  static readonly type = "[Story Chapter] Set Chapter Legend";
  constructor(
    public chapterId: string,
    public legend: LegendEntry[],
  ) {}
}

export class AddToChapterLegend {
  static readonly type = "[Story Chapter] Add To Chapter Legend";
  constructor(
    public chapterId: string,
    public legend: LegendEntry,
  ) {}
}

/**
 * Positions, not ids, so they fit only the order they were read from. If another move or removal
 * is handled first, the same numbers may point at different chapters.
 */
export class ReorderChapters {
  static readonly type = "[Story Chapter] Reorder Chapters";
  constructor(
    public previousIndex: number,
    public currentIndex: number,
  ) {}
}

/**
 * Partial, so that model, animation and audio can be reported separately as each gets ready. A
 * chapter from `getChapter` starts with model and animation false.
 */
export class SetReadystate {
  static readonly type = "[Story Chapter] Set Readystate";
  constructor(
    public chapterId: string,
    public readyState: Partial<Chapter["readyState"]>,
  ) {}
}

/**
 * Belongs after the chapter's objects are in the scene: `buildVisibilityLayers` gets no leaves for
 * ids it can't find, so layers built too early would lack them.
 */
export class BuildChapterVisibilityLayers {
  static readonly type = "[Story Chapter] Build Chapter Visibility Layers";
  constructor(public chapterId: string) {}
}

export class SetChapterPostProcessing {
  static readonly type = "[Story Chapter] Set Chapter PostProcessing";
  constructor(
    public chapterId: string,
    public effects: unknown,
    public properties?: Record<string, unknown>,
  ) {}
}

export class SetChapterTransitions {
  static readonly type = "[Story Chapter] Set Chapter Transitions";
  constructor(
    public chapterId: string,
    public transition: unknown,
    public key: string,
  ) {}
}

/**
 * Names and values are loosely typed, so the compiler won't notice a misspelt property or a value
 * of the wrong shape. One action can cover several chapters.
 */
export class SetChapterProperties {
  static readonly type = "[Story Chapter] Set Chapter Properties";
  constructor(
    public chapterIds: string[],
    public properties: Record<string, unknown>,
  ) {}
}

/**
 * Removing a key isn't the same as setting it to undefined. `hasLightLibraryId`, for one, tests
 * with `in`, so a `lightLibraryId` that is present but undefined still makes the chapter's light
 * physical.
 */
export class RemoveChapterProperties {
  static readonly type = "[Story Chapter] Remove Chapter Properties";
  constructor(
    public chapterIds: string[],
    public properties: string[],
  ) {}
}

export class SetChapterTransparencyMode {
  static readonly type = "[Story Chapter] Set Chapter Transparency Mode";
  constructor(
    public chapterId: string,
    public transparencyMode: string,
  ) {}
}

/**
 * `clips` needs all six sides. `enabled` is given separately here, but reading a saved chapter
 * works it out again: true with every progress at 0 comes back as false.
 */
export class SetChapterClippingPlanes {
  static readonly type = "[Story Chapter] Set Chapter Clipping Planes";
  constructor(
    public chapterId: string,
    public clips: ClippingPlanes["clips"],
    public enabled: boolean,
    public record = false,
  ) {}
}

export class SetChapterBackground {
  static readonly type = "[Story Chapter] Set Chapter Background";
  constructor(
    public chapterId: string,
    public background?: BackgroundGradient,
  ) {}
}

export class SetAllChaptersBackground {
  static readonly type = "[Story Chapter] Set All Chapters Background";
  constructor(public background: BackgroundGradient) {}
}

export class ResetSelectedChapterBackground {
  static readonly type = "[Story Chapter] Reset Selected Chapter Background";
}

/** With `applyToCustom` the background editor also takes the colours over into its own fields. */
export class SetSelectedChapterBackground {
  static readonly type = "[Story Chapter] Set Selected Chapter Background";
  constructor(
    public background: BackgroundGradient,
    public applyToCustom = false,
  ) {}
}

/** The copy gets `chapterId`; the map leads from each old label id to the copied label's. */
export class DuplicateAnExistingChapter {
  /**
   * The new ids are part of the payload, so whoever handles the action works with the same ones
   * instead of making their own.
   */
  static readonly type = "[Story Chapter] Duplicate An Existing Chapter";
  constructor(
    public story: Story,
    public chapter: Chapter,
    public chapterId: string,
    public labelIdMap: Record<string, string>,
  ) {}
}

export class RemoveChapter {
  static readonly type = "[Story Chapter] Remove Chapter";
  constructor(public chapter: Chapter) {}
}

export class StoryChapterReset {
  static readonly type = "[Story Chapter] Reset";
}

/**
 * Leave out `rotationCenter` when the camera has none; `ChapterCamera` treats it as optional too.
 */
export class RecordCamera {
  static readonly type = "[Story Chapters] Record Camera";
  constructor(
    public chapterId: string,
    public camera: CameraLocation,
    public rotationCenter?: Point,
  ) {}
}

export class SetTheCurrentVisibilityLayersIndexAndPosition {
  static readonly type = "[Story Chapters] Set the current visibility layers index and position";
  constructor(
    public chapterId: string,
    public index: number,
    public position: number,
    public record = false,
  ) {}
}

/**
 * Groups are addressed by name, and a group may come without a position.
 */
export class SetTheCurrentGroupLayersPosition {
  static readonly type = "[Story Chapters] Set the current group layers position";
  constructor(
    public chapterId: string,
    public targetGroups: { name: string; position?: number }[],
    public record = false,
  ) {}
}

export class SetTheMediaObject {
  static readonly type = "[Story Chapters] Set the media object";
  constructor(
    public chapterId: string,
    public media: Record<string, MediaEntry>,
  ) {}
}

/**
 * `tickerFirst` is on unless switched off, and doing so means passing `record` explicitly as well.
 */
export class SetTheContentBlocks {
  static readonly type = "[Story Chapters] Set the content blocks";
  constructor(
    public chapterId: string,
    public contentBlocks: ContentBlock[],
    public record = false,
    public tickerFirst = true,
  ) {}
}

/**
 * Like the update and the removal below, it names no chapter; only
 * `SetChapterTimelineWithDataFromTheEngine` can.
 */
export class AddToTimelineMapArray {
  static readonly type = "[Story Chapters] Add to timelineMap array";
  constructor(public timelineMaps: TimelineEntry[]) {}
}

export class UpdateTimelineMapArray {
  static readonly type = "[Story Chapters] Update timelineMap array";
  constructor(public updates: TimelineEntry[]) {}
}

export class RemoveFromTimelineMapArray {
  static readonly type = "[Story Chapters] Remove from timelineMap array";
  constructor(public timelineMapIds: string[]) {}
}

export class SetTheLights {
  static readonly type = "[Story Chapters] Set the lights";
  constructor(
    public chapterId: string,
    public lightLibId: string,
  ) {}
}

export class SetChapterTimelineWithDataFromTheEngine {
  static readonly type = "[Story Chapters] set chapter timeline with data from the engine";
  constructor(
    public timelineMaps: TimelineEntry[],
    /** The selected chapter when absent. */
    public chapterId?: string,
  ) {}
}

/**
 * Keyed by the ids of the open chapters, not those of the document. `saveNewPictures` emits a map
 * of this type with its ids already translated back.
 */
export class RegisterThumbnailURLsFromStory {
  static readonly type = "[Story Chapters] Register thumbnail URLs from story";
  constructor(public thumbnails: ChapterThumbnails) {}
}

/**
 * Pass a new `ChapterThumbnail` rather than changing the one in the state. `saveNewPictures`
 * compares the `snapshot` from before and after the upload; on one shared, altered object both
 * sides would be equal, and the new picture would give way to the URLs of the old one.
 */
export class SetChapterThumbnail {
  static readonly type = "[Story Chapters] Set chapter thumbnail";
  constructor(
    public chapterId: string,
    public thumbnail: ChapterThumbnail,
  ) {}
}

export class TakePicture {
  static readonly type = "[Story Chapters] Take picture";
  constructor(
    public chapterId: string,
    public background: BackgroundGradient = defaultBackground,
    public imageType = ImageMimeType.JPEG,
    public imageQuality = 0.92,
    public dimensions?: ImageDimensions,
    public crop = "original",
    public includeLabels?: boolean,
    public includeCopyright?: boolean,
    public layers: HTMLElement[] = [],
  ) {}
}

/**
 * Repeats the chapter's id because the picture arrives later, when another chapter may be
 * selected.
 */
export class TakePictureSuccess {
  static readonly type = "[Story Chapters] Take picture success";
  constructor(
    public chapterId: string,
    public blob: Blob,
    public dimensions: ImageDimensions,
  ) {}
}
