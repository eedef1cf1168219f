/*
 * Takes a model from the open story, or from a stored one, to a saved record. An open story is
 * serialized, gets its new pictures uploaded and is then sent as a new model or merged into the
 * stored one; a copy is read, given fresh chapter ids and pictures, and sent as new. The work is
 * asynchronous, so a save compares the story's opening again before it touches shared state. Lost
 * pictures do not stop the work but are reported beside the result.
 */
import { Injectable, inject } from "@angular/core";
import { updateChapterIds } from "@app/engine/particles/tween-particle-lookup";
import { ExploreService } from "./search/explore.service";
import { ExportType } from "@app/core/environment/environment.types";
import { createChapterIdMap } from "@app/core/util/ids";
import { ImagesService } from "@app/core/http/images.service";
import { DatabaseKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { Store } from "@ngxs/store";
import {
  type Observable,
  defer,
  delay,
  finalize,
  forkJoin,
  from,
  map,
  switchMap,
  tap,
  throwError,
  throwIfEmpty,
} from "rxjs";
import type { Bookmark, BookmarkEntry, SavedModel } from "@app/story/open/bookmark";
import type { CopyBookmark, SaveBookmark } from "./bookmarks.actions";
import { BookmarksService } from "./bookmarks.service";
import { saveNewPictures, setStoredPictures, uploadPictures } from "@app/story/chapters/chapter-pictures";
import { deepCopy } from "@app/core/util/deep-copy";
import { TrimConfig } from "@app/story/modules/module.records";
import { checkRevision, renewRevision } from "@app/story/save/revisions";
import { SerializeModuleService } from "@app/story/save/serialize-module.service";
import { serializeSourceInfo } from "@app/story/open/source-info";
import { STORY, STORY_THUMBNAILS } from "@app/story/state-tokens";
import { addContentRecord } from "@app/story/open/story-document";
import type { Story } from "@app/story/open/story.records";
import { RegisterThumbnailURLsFromStory } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryService } from "@app/story/open/story.service";
import { StoryState } from "@app/story/open/story.state";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";

/** A copy of a module drops its source information. */
function prepareSourceInfo(story: Story, type?: ExportType): void {
  // A module, or a story whose source information serializes to nothing, ends without the key, not
  // with an undefined value.
  const sourceInfo = type === ExportType.Module ? undefined : serializeSourceInfo(story.sourceInfo);
  if (sourceInfo) story.sourceInfo = sourceInfo;
  else delete story.sourceInfo;
}

/** The update of the stored model. A name that it got elsewhere stays, unless the user has given it another. */
function toUpdate(entry: BookmarkEntry, index: Story, stored: Bookmark) {
  // Say the entry began with the title "A" and the stored model is now called "B". An untouched
  // "A" gives "B"; if the user typed "C", "C" wins. The document's displayName gets the same
  // title, so the two cannot differ.
  const title = entry.title === entry.storedTitle ? stored.title : entry.title;
  return { ...entry, title, index: { ...index, displayName: title } };
}

/** Saves the open story as a person's own model, and copies models. */
@Injectable({ providedIn: "root" })
export class BookmarkSaverService {
  private readonly store = inject(Store);
  private readonly storage = inject(StorageService);
  private readonly bookmarksService = inject(BookmarksService);
  private readonly storyService = inject(StoryService);
  private readonly imagesService = inject(ImagesService);
  private readonly exploreService = inject(ExploreService);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly serializer = inject(SerializeModuleService);

  /** The chapter ids of the model as which the open story was saved last; the open chapters keep theirs. */
  private savedIds: { modelId?: string; chapterIds: Record<string, string> } = { chapterIds: {} };

  /** The model's record, from wherever models of its kind are listed. */
  getBookmarkSource(id: string, type: ExportType, preview = false, lang = "en"): Observable<Bookmark | undefined> {
    // A preview is read from the browser's own database under one fixed key, so the id, type and
    // language play no part.
    if (preview) return from(this.storage.getDatabaseItem<Bookmark>(DatabaseKey.PreviewBookmark));
    return type === ExportType.Bookmark
      ? this.bookmarksService.getBookmarkModel(id)
      : this.exploreService.getConditionModel(id, lang);
  }

  /** Emits the saved model or errors; never completes empty. */
  save(request: SaveBookmark): Observable<SavedModel> {
    const { bookmarkEntry } = request;
    this.analytics.track("Bookmark Save - Start");
    // Without serializing, the stored document is the base and the open story is never read. The
    // stored view mode is put last, so it overrides the one in the entry.
    return request.serializeScene
      ? this.saveOpenStory(request)
      : this.bookmarksService.changeStored(bookmarkEntry.id ?? "", (story, stored) => ({
          ...toUpdate(bookmarkEntry, story, stored),
          viewMode: stored.viewMode,
        }));
  }

  /**
   * Reads the record and the document side by side. forkJoin would complete silently if the
   * record's call ended empty, hence the error there. A record that arrives as undefined is
   * accepted, and the copy then has no view mode.
   */
  copy({ id, title, type, lang, groupAccess, attempt, publicAccess }: CopyBookmark): Observable<SavedModel> {
    let lacksPictures = false;
    return forkJoin([
      this.getBookmarkSource(id, type).pipe(throwIfEmpty(() => new Error(`The model "${id}" could not be read.`))),
      this.storyService.getStory(id, type, lang),
    ]).pipe(
      switchMap(([source, story]) =>
        this.copyDocument(id, story, title, type, () => (lacksPictures = true)).pipe(
          map((copy) => ({ copy, viewMode: source?.viewMode })),
        ),
      ),
      switchMap(({ copy, viewMode }) => {
        // The entry has no id, as it describes a new model. Marking it as the owner's lets
        // getNormalizedBookmarkEntry include the access settings and flags.
        const entry: BookmarkEntry = { title, isOwner: true, index: copy, viewMode, is_content_copy: true, attempt };
        const access = { public_access: publicAccess, ...(groupAccess && { add_group_access: [groupAccess] }) };
        return this.send({ ...entry, ...access }, copy);
      }),
      map((saved) => ({ ...saved, lacksPictures })),
    );
  }

  private saveOpenStory({ bookmarkEntry, includeCameraPositions, opening }: SaveBookmark): Observable<SavedModel> {
    const { storyId = "" } = this.store.selectSnapshot(STORY);
    // Asked again after the uploads and after the save, because the user can open another story
    // while they run.
    const isOpen = () => opening === this.store.selectSnapshot(STORY).opening;
    // The user may have opened another model while this code was loading.
    if (!isOpen() || (bookmarkEntry.id && this.storyService.checkStoryIdChange(bookmarkEntry.id, storyId))) {
      return throwError(() => new Error(`The model "${bookmarkEntry.id}" isn't open, so nothing may replace it.`));
    }
    const chapters = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    const isNew = !bookmarkEntry.id;
    const chapterIdMap = createChapterIdMap(chapters, isNew);
    // The first save gives the stored chapters new ids, while the open ones keep theirs. Later
    // saves must write the same ids again: if open chapter "a" was stored as "x", it goes out as
    // "x" each time. A chapter added since then isn't in the saved map and keeps its own id.
    if (!isNew && bookmarkEntry.id === this.savedIds.modelId) {
      // Once the model has been opened again, its chapters have the stored ids.
      for (const { id } of chapters) chapterIdMap[id] = this.savedIds.chapterIds[id] ?? id;
    }
    let lacksPictures = false;
    // Serializing waits for the subscription, and anything it throws becomes an error of the
    // returned stream.
    return defer(() => {
      const story = this.serializeOpenStory(chapterIdMap, includeCameraPositions);
      if (isNew) this.recordOrigin(story);
      story.displayName = bookmarkEntry.title;
      renewRevision(story);
      // Handed over as a function, so the thumbnails are read when they are asked for, not now.
      const getThumbnails = () => this.store.selectSnapshot(STORY_THUMBNAILS).thumbnails;
      // The stored thumbnails are registered only while the same story is open; otherwise they
      // would end up in another story's state. The serialized story goes on to the next step
      // either way.
      return saveNewPictures(
        this.imagesService,
        story,
        bookmarkEntry.id,
        getThumbnails,
        chapterIdMap,
        () => (lacksPictures = true),
      ).pipe(
        tap((stored) => isOpen() && this.store.dispatch(new RegisterThumbnailURLsFromStory(stored))),
        map(() => story),
      );
    }).pipe(
      // Serializing and encoding a long story each fill a task; input is handled between them.
      delay(0),
      switchMap((story) => {
        if (!bookmarkEntry.id) return this.send({ ...bookmarkEntry, index: story }, story);
        // After the uploads, which may take long enough for somebody else to save.
        return this.bookmarksService.changeStored(bookmarkEntry.id, (held, stored) => {
          // The result isn't used, so this check can stop the update only by throwing. It has to
          // come before the entry is merged.
          checkRevision(held, story);
          return toUpdate(bookmarkEntry, story, stored);
        });
      }),
      tap(({ bookmark }) => {
        // Kept for a new model only, since an update reuses this map. If another story is open by
        // now, its chapters have nothing to do with these ids.
        if (isNew && isOpen()) this.savedIds = { modelId: bookmark.id, chapterIds: chapterIdMap };
      }),
      map((saved) => ({ ...saved, lacksPictures })),
    );
  }

  /**
   * Pairs the returned record with the document that was sent. An answer that completes without a
   * value becomes an error, which keeps the promise made by save.
   */
  private send(entry: BookmarkEntry, story: Story): Observable<SavedModel> {
    return this.bookmarksService.saveBookmark(entry).pipe(
      throwIfEmpty(() => new Error("The service did not say whether the model was saved.")),
      map((bookmark) => ({ bookmark, story })),
    );
  }

  /**
   * Reads the story and its chapters from the store when called, so changes made up to that moment
   * are included. The id map must cover these chapters.
   */
  private serializeOpenStory(chapterIdMap: Record<string, string>, includeCameraPositions: boolean): Story {
    const { story, version } = this.store.selectSnapshot(STORY);
    if (!story) throw new Error("No story is open that could be saved.");
    const chapters = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    const trim = new TrimConfig();
    return this.serializer.serialize(version, {}, trim, false, story, chapters, chapterIdMap, includeCameraPositions)
      .story;
  }

  /**
   * Notes the model from which the new one was made, then settles its source information. For a
   * module with written sources just the references and the audit remain; any other module loses
   * everything, and other kinds keep what serializes.
   */
  private recordOrigin(story: Story): void {
    const { storyId, storyType } = this.store.selectSnapshot(STORY);
    if (storyId) addContentRecord(storyId, story);
    const isWritten = this.store.selectSnapshot(StoryState.hasWrittenSources);
    if (storyType === ExportType.Module && story.sourceInfo && isWritten) {
      // The user's own references stay. A module's badges don't hold for a changed copy.
      const { references, audit } = story.sourceInfo;
      story.sourceInfo = { references, audit };
    } else prepareSourceInfo(story, storyType);
  }

  /** The document under new chapter ids and with pictures of its own. */
  private copyDocument(
    sourceId: string,
    source: Story,
    title: string,
    type: ExportType,
    onPictureLost: () => void,
  ): Observable<Story> {
    // The source must keep its old chapter ids, because the pictures are generated from it further
    // down. All changes go into the copy.
    const copy = deepCopy(source);
    const ids = createChapterIdMap(source.chapters, true);
    addContentRecord(sourceId, copy);
    for (const chapter of copy.chapters) chapter.id = ids[chapter.id];
    if (title) copy.displayName = title;
    prepareSourceInfo(copy, type);
    // The lookup refers to chapters by id, so it has to follow the same map as the chapters
    // themselves.
    if (copy.tweenParticleLookup) copy.tweenParticleLookup = updateChapterIds(copy.tweenParticleLookup, ids);
    // A picture made for old chapter "a" is stored under ids["a"]. Its object URL is released
    // whether the upload succeeds, fails or is cancelled, as the browser would otherwise hold the
    // image in memory. With five pictures and four stored, the loss is reported and the copy
    // continues.
    return this.imagesService.generateFreshChapterImages(source.chapters, sourceId).pipe(
      switchMap((pictures) =>
        uploadPictures(
          pictures.map(({ chapterId = "", snapshot = "" }) =>
            this.imagesService
              .saveNewChapterImage(ids[chapterId], snapshot)
              .pipe(finalize(() => URL.revokeObjectURL(snapshot))),
          ),
        ).pipe(tap((stored) => stored.length < pictures.length && onPictureLost())),
      ),
      map((pictures) => {
        // Writes into the copy, so the copy may be emitted only afterwards.
        setStoredPictures(copy, pictures);
        return copy;
      }),
    );
  }
}
