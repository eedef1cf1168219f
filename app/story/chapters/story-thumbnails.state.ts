/*
 * Keeps the chapters' thumbnails and takes the pictures for them. A requested picture goes through
 * the lazily loaded snapshot service and comes back as a success action, whose handler turns the
 * image into an object URL and stores it under the chapter's id. A plain snapshot takes the first
 * part of that path only: its image is handed to the requester and not stored here.
 */
import { answer } from "@app/core/events/outcome";
import { Injectable, inject } from "@angular/core";
import { defaultSnapshotConfig, getSnapshotBackground } from "../snapshot/snapshot.records";
import { imageDimensions } from "@app/core/util/image-dimensions";
import { injectLazy } from "@app/core/util/lazy-service";
import { Action, Selector, State, type StateContext, Store } from "@ngxs/store";
import { type Observable, filter, from, mergeMap, switchMap } from "rxjs";
import { ChapterThumbnail } from "@app/core/records/chapter-thumbnail";
import { TakeSnapshot, TakeSnapshotSuccess } from "../snapshot/snapshot.actions";
import { copyRecord } from "@app/core/undo/state-patch";
import { watchOpening } from "../open/opening";
import { STORY_THUMBNAILS, type StoryThumbnailsStateModel } from "../state-tokens";
import {
  type ChapterThumbnails,
  RegisterThumbnailURLsFromStory,
  SetChapterThumbnail,
  TakePicture,
  TakePictureSuccess,
} from "./story-chapters.actions";

type Context = StateContext<StoryThumbnailsStateModel>;

/**
 * One thumbnail for each chapter: stored images by URL, new ones as object URLs until the story is saved. Object URLs
 * are never revoked here: a copied starting position may still hold one.
 */
@State<StoryThumbnailsStateModel>({ name: STORY_THUMBNAILS, defaults: { thumbnails: {} } })
@Injectable()
export class StoryThumbnailsState {
  private readonly store = inject(Store);
  private readonly snapshots = injectLazy(async () => (await import("../snapshot/snapshot.service")).SnapshotService);

  @Selector()
  static getRegisteredThumbnails({ thumbnails }: StoryThumbnailsStateModel): ChapterThumbnails {
    return thumbnails;
  }

  /**
   * Replaces the whole map, so thumbnails of chapters that aren't in the new one are dropped. The
   * copy keeps the state apart from the action's own object.
   */
  @Action(RegisterThumbnailURLsFromStory)
  registerChapterThumbnails(context: Context, { thumbnails }: RegisterThumbnailURLsFromStory): void {
    context.patchState({ thumbnails: { ...thumbnails } });
  }

  /**
   * Sets one chapter's entry in a new map; the other entries stay the same objects.
   */
  @Action(SetChapterThumbnail)
  setChapterThumbnail(context: Context, { chapterId, thumbnail }: SetChapterThumbnail): void {
    context.patchState({ thumbnails: { ...context.getState().thumbnails, [chapterId]: thumbnail } });
  }

  /**
   * Sends the image back in an answer to this very request, so that several requests can be told
   * apart.
   */
  @Action(TakeSnapshot)
  takeSnapshot({ dispatch }: Context, action: TakeSnapshot): Observable<unknown> {
    return from(this.snapshots()).pipe(
      switchMap((snapshots) => snapshots.takeSnapshot(action.snapshotConfig)),
      mergeMap((blob) => dispatch(answer(action, new TakeSnapshotSuccess(blob)))),
    );
  }

  /**
   * Fills in what the request leaves open, takes the picture and reports it with the dimensions
   * that were used.
   */
  @Action(TakePicture)
  takeChapterPicture({ dispatch }: Context, action: TakePicture): Observable<unknown> {
    const { chapterId, background, imageType, imageQuality, crop, layers } = action;
    const dimensions = action.dimensions ?? imageDimensions.large;
    // Created before the service and the picture are waited for. The filter below asks it once the
    // image is there and drops an image that comes too late for its story.
    const isOpen = watchOpening(this.store);
    return from(this.snapshots()).pipe(
      switchMap((snapshots) =>
        snapshots.takeSnapshot({
          ...defaultSnapshotConfig,
          ...dimensions,
          background: getSnapshotBackground(imageType, background),
          layers,
          includeLabels: action.includeLabels ?? defaultSnapshotConfig.includeLabels,
          imageType,
          crop,
          copyrightEnabled: !!action.includeCopyright,
          // The logo suits the background that was asked for.
          copyrightImagePath: snapshots.getLogoFromBackground(background).logo_url,
          imageQuality,
        }),
      ),
      filter(isOpen),
      switchMap((blob) => dispatch(new TakePictureSuccess(chapterId, blob, dimensions))),
    );
  }

  /**
   * Builds on the chapter's present thumbnail, or on an empty one for its first picture, and puts
   * the new record into a new map so that selectors see the change.
   */
  @Action(TakePictureSuccess)
  takeChapterPictureSuccess(context: Context, { chapterId, blob }: TakePictureSuccess): void {
    const { thumbnails } = context.getState();
    const snapshot = URL.createObjectURL(blob);
    const thumbnail = copyRecord(thumbnails[chapterId] ?? new ChapterThumbnail(), { snapshot });
    context.patchState({ thumbnails: { ...thumbnails, [chapterId]: thumbnail } });
  }
}
