/*
 * Reads the engine's current view and stores it in chapters as a camera, a thumbnail or an
 * additional position. State is read through store snapshots and changed by dispatched actions, so
 * edits build new arrays and objects instead of writing into a snapshot. Captures meant for
 * storing first compare the selected chapter with the one in the engine state. Three clipboards
 * live in fields of this root service: copying fills them with deep copies, and a paste that finds
 * one filled writes it to the target chapters and then empties it.
 */
import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { type Observable, firstValueFrom, map, switchMap } from "rxjs";
import { imageDimensions } from "@app/core/util/image-dimensions";
import { ImagesService } from "@app/core/http/images.service";
import { ImageMimeType } from "@app/core/environment/shared-enums";
import type { Chapter, ChapterCamera } from "@app/story/chapters/chapter";
import type { ChapterThumbnail, ThumbnailUrls } from "@app/core/records/chapter-thumbnail";
import type { ContentBlock, ContentBlockOf, PositionItem } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { createContentBlock } from "@app/story/blocks/content-blocks";
import { deepCopy } from "@app/core/util/deep-copy";
import * as chapterActions from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { StoryThumbnailsState } from "@app/story/chapters/story-thumbnails.state";
import { watchOpening } from "@app/story/open/opening";
import { defaultCameraTitle } from "@app/engine/camera/camera-title";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { CameraAction, type CameraPosition } from "@app/engine/camera/camera.records";
import { CameraService, compareXYZ } from "@app/engine/camera/camera.service";
import { SetCamera } from "@app/engine/camera/engine-camera.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { getSnapshotBackground } from "@app/story/snapshot/snapshot.records";
import { SnapshotService } from "@app/story/snapshot/snapshot.service";

export interface StartingPosition {
  camera?: ChapterCamera;
  thumbnail?: ChapterThumbnail;
}

/** One more viewpoint of a chapter. */
export type AdditionalPosition = PositionItem;

const IMAGE_QUALITY = 0.92;

/** The viewpoints of chapters: taking, converting and copying them. */
@Injectable({ providedIn: "root" })
export class PositionsService {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private readonly snapshotService = inject(SnapshotService);
  private readonly imagesService = inject(ImagesService);
  private readonly pendingEdits = inject(PendingEditsService);

  /**
   * Camera and thumbnail are both required here, so a paste can write the two without checking
   * them again.
   */
  private startingPosition?: Required<StartingPosition>;
  private additionalPosition?: AdditionalPosition;
  private additionalPositions: AdditionalPosition[] = [];

  /** The rotation centre is left out where it is the look point. */
  getCamera(): CameraPosition {
    const location = this.cameraService.getViewedCamera();
    const rotationCenter = this.cameraService.getCameraRotationCenter();
    return compareXYZ(location.look, rotationCenter) ? { location } : { location, rotationCenter };
  }

  /** As `getCamera`, for storing it in the selected chapter: throws while that one isn't shown yet. */
  captureCamera(): CameraPosition {
    // Has to come before the view is read, or the former chapter's camera would be stored under
    // the new selection.
    this.checkChapterShown();
    return this.getCamera();
  }

  getChapterStartingPosition(chapterId: string): StartingPosition {
    const thumbnails = this.store.selectSnapshot(StoryThumbnailsState.getRegisteredThumbnails);
    return { camera: this.getChapter(chapterId)?.camera, thumbnail: thumbnails[chapterId] };
  }

  startingPositionToAdditionalPosition(chapterId: string): AdditionalPosition | undefined {
    const { camera, thumbnail } = this.getChapterStartingPosition(chapterId);
    // A chapter without a camera gives no position, but a missing thumbnail is accepted and passed
    // on as undefined.
    if (!camera) return undefined;
    const { location, rotationCenter, title } = camera;
    return {
      camera: { location, rotationCenter, action: CameraAction.FlyTo },
      thumbnail,
      title: title ?? defaultCameraTitle,
    };
  }

  captureStartingPositionCamera(chapterId: string): void {
    const { location, rotationCenter } = this.captureCamera();
    this.store.dispatch(new chapterActions.RecordCamera(chapterId, location, rotationCenter));
  }

  async captureStartingPositionThumbnail(chapterId: string): Promise<chapterActions.TakePictureSuccess> {
    // Set up before the wait and asked after it: the picture is dispatched if isOpen still answers
    // true by then. The caller gets the action in both cases.
    const isOpen = watchOpening(this.store);
    const picture = await firstValueFrom(this.takeThumbnail(chapterId));
    const taken = new chapterActions.TakePictureSuccess(chapterId, picture, imageDimensions.medium);
    if (isOpen()) this.store.dispatch(taken);
    return taken;
  }

  captureAdditionalPositionThumbnail(chapterId: string): Promise<ThumbnailUrls> {
    // This method isn't async, so a failed check in takeThumbnail throws at the call itself and
    // not through the promise. Once the blob is saved, the small and large addresses are handed on
    // and the rest of the answer is dropped.
    return firstValueFrom(
      this.takeThumbnail(chapterId).pipe(
        switchMap((blob) => this.imagesService.saveImageBlob(blob)),
        map(({ uris: { small, large } }) => ({ small, large })),
        this.pendingEdits.trackUpload(),
      ),
    );
  }

  /**
   * For a thumbnail that is ready only after its editor was closed. A position edited since then keeps its own; one that
   * was copied with its chapter still waits for this one.
   */
  replaceThumbnail(chapterId: string, { title, camera }: AdditionalPosition, thumbnail: ChapterThumbnail): void {
    for (const { id, contentBlocks } of this.store.selectSnapshot(StoryChaptersState.getStoryChapters)) {
      // Positions are compared by title and camera. In the given chapter that match is enough; in
      // another chapter the item must also lack thumbnail urls, so a copy that already has its
      // picture keeps it.
      const isWanted = (item: AdditionalPosition) =>
        item.title === title && deepEqual(item.camera, camera) && (id === chapterId || !item.thumbnail?.urls);
      for (const [index, block] of contentBlocks.entries()) {
        // A block of another type gets row -1 and is skipped. The type is tested again on the next
        // line so that TypeScript narrows the block before its positions are read.
        const row = block.type === ContentBlockType.Positions ? block.positions.findIndex(isWanted) : -1;
        if (block.type !== ContentBlockType.Positions || row < 0) continue;
        const positions = block.positions.with(row, { ...block.positions[row], thumbnail });
        const replaced = contentBlocks.with(index, { ...block, positions });
        this.store.dispatch(new chapterActions.SetTheContentBlocks(id, replaced, true, false));
        // One position per chapter is replaced. The loop still walks the blocks read before the
        // dispatch, so a second replacement built from them would undo the first.
        break;
      }
    }
  }

  copyStartingPosition(chapterId: string): boolean {
    const { camera, thumbnail } = this.getChapterStartingPosition(chapterId);
    // Both parts are needed. When one is missing, the clipboard keeps what was copied before.
    if (!camera || !thumbnail) return false;
    this.startingPosition = deepCopy({ camera, thumbnail });
    return true;
  }

  /** Takes the copied position out of the clipboard; answers the number of chapters that it went to. */
  pasteStartingPosition(allChapters = false): number {
    // Held in a local variable because the field is emptied at the end. An empty clipboard answers
    // 0 and dispatches nothing.
    const position = this.startingPosition;
    if (!position) return 0;
    const { location, rotationCenter, title } = position.camera;
    const targets = this.getTargets(allChapters);
    for (const { id } of targets) {
      // A copied position without a title writes an empty one, so the target's former title
      // doesn't stay behind with the new camera.
      this.store.dispatch([
        new chapterActions.RecordCamera(id, location, rotationCenter),
        new chapterActions.SetChapterCameraTitle(id, title ?? ""),
        new chapterActions.SetChapterThumbnail(id, position.thumbnail),
      ]);
    }
    // Sends the engine camera to the pasted location too, since the actions above address the
    // chapters' records.
    this.store.dispatch(new SetCamera(location, true, undefined, rotationCenter));
    this.clearStartingPosition();
    return targets.length;
  }

  clearStartingPosition(): void {
    this.startingPosition = undefined;
  }

  copyAdditionalPosition(position: AdditionalPosition): void {
    this.additionalPosition = deepCopy(position);
  }

  getAdditionalPosition(): AdditionalPosition | undefined {
    return this.additionalPosition;
  }

  clearAdditionalPosition(): void {
    this.additionalPosition = undefined;
  }

  copyAdditionalPositions(positions: readonly AdditionalPosition[]): void {
    // The spread turns the readonly list into an ordinary array, and the deep copy detaches its
    // items from the caller's.
    this.additionalPositions = deepCopy([...positions]);
  }

  clearAdditionalPositions(): void {
    this.additionalPositions = [];
  }

  clearAllClipboards(): void {
    this.clearStartingPosition();
    this.clearAdditionalPosition();
    this.clearAdditionalPositions();
  }

  pasteAdditionalPositions(allChapters = false): number {
    const positions = this.additionalPositions;
    // With nothing copied, the chapters stay untouched and the answer is 0.
    if (positions.length === 0) return 0;
    const targets = this.getTargets(allChapters);
    for (const { id, contentBlocks } of targets) {
      // Each chapter edits its own positions from now on.
      const blocks = appendPositions(contentBlocks, deepCopy(positions));
      this.store.dispatch(new chapterActions.SetTheContentBlocks(id, blocks, false));
    }
    // Emptied after the loop, so a second paste answers 0 until something is copied again.
    this.clearAdditionalPositions();
    return targets.length;
  }

  getThumbnailSettings(chapterId: string) {
    // Built anew on each call. The JPEG type is also given to getSnapshotBackground, so the two
    // uses have to change together.
    return {
      background: getSnapshotBackground(ImageMimeType.JPEG, this.getChapter(chapterId)?.background),
      imageType: ImageMimeType.JPEG,
      imageQuality: IMAGE_QUALITY,
      dimensions: imageDimensions.medium,
      crop: "square",
      includeLabels: false,
      includeCopyright: false,
      layers: [] as HTMLElement[],
    };
  }

  /** Drawn before any other chapter can be selected: nothing is fetched first. */
  private takeThumbnail(chapterId: string): Observable<Blob> {
    // Runs when the method is called, not when the observable is subscribed to, so a wrong moment
    // fails before any snapshot is requested.
    this.checkChapterShown();
    const { dimensions, includeCopyright: copyrightEnabled, ...settings } = this.getThumbnailSettings(chapterId);
    return this.snapshotService.takeSnapshot({ ...settings, ...dimensions, copyrightEnabled });
  }

  /** While the selected chapter loads, the view is that of the former one, or of a part of the model. */
  private checkChapterShown(): void {
    const selected = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    // The story state changes on selection, the engine state when SetEngineChapter is handled.
    // Until the two ids agree, nothing may be captured for storing.
    if (selected !== this.store.selectSnapshot(EngineSelectors.getChapter)) {
      throw new Error("The selected chapter isn't shown yet.");
    }
  }

  private getChapter(chapterId: string): Chapter | undefined {
    return this.store.selectSnapshot(StoryChaptersState.getChapter(chapterId));
  }

  private getTargets(allChapters: boolean): Chapter[] {
    if (allChapters) return this.store.selectSnapshot(StoryChaptersState.getStoryChapters);
    // Without a selected chapter the filter leaves an empty list, so a paste changes no chapter
    // and answers 0.
    return [this.store.selectSnapshot(StoryChaptersState.getSelectedChapter)].filter((chapter) => chapter !== null);
  }
}

/** Adds to the first block of positions, or to a new one at the end. */
function appendPositions(blocks: readonly ContentBlock[], positions: PositionItem[]): ContentBlock[] {
  const index = blocks.findIndex(({ type }) => type === ContentBlockType.Positions);
  // The new block comes from createContentBlock, with its positions replaced by the given ones.
  if (index < 0) return [...blocks, { ...createContentBlock(ContentBlockType.Positions), positions }];
  const block = blocks[index] as ContentBlockOf<ContentBlockType.Positions>;
  // Existing positions come first: a block with 2 positions that receives 3 ends up with 5, and
  // the new ones are at indexes 2 to 4. Later blocks of positions are left alone.
  return blocks.with(index, { ...block, positions: [...block.positions, ...positions] });
}
