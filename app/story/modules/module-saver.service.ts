import { Injectable, inject } from "@angular/core";
import { ResultStatus } from "./result-status";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { createChapterIdMap } from "@app/core/util/ids";
import { ImagesService } from "@app/core/http/images.service";
import { Store } from "@ngxs/store";
import { EMPTY, type Observable, catchError, defer, forkJoin, map, of, switchMap, tap } from "rxjs";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { saveNewPictures } from "../chapters/chapter-pictures";
import { type SaveConfig, TrimConfig } from "./module.records";
import { ModulesService } from "./modules.service";
import { isOwnRevision, renewRevision } from "../save/revisions";
import { SerializeModuleService } from "../save/serialize-module.service";
import { STORY, STORY_THUMBNAILS } from "../state-tokens";
import { addContentRecord } from "../open/story-document";
import type { Story } from "../open/story.records";
import { RegisterThumbnailURLsFromStory } from "../chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "../chapters/story-chapters.selectors";
import { StoryService } from "../open/story.service";

const VIEW_MODES: string[] = [BookmarkViewMode.Content, BookmarkViewMode.Quiz];

/** Saves the open story in the content database. */
@Injectable({ providedIn: "root" })
export class ModuleSaverService {
  private readonly ngxs = inject(Store);
  private readonly serializer = inject(SerializeModuleService);
  private readonly storyService = inject(StoryService);
  private readonly imagesService = inject(ImagesService);
  private readonly modulesService = inject(ModulesService);

  /** The stored module with which `hasNewerVersion` last compared the open one, if it did. */
  private compared?: { id: string; revision?: string };

  /** Serializes the open story, uploads its new thumbnails and emits the document to store. */
  prepare(
    id: string,
    saveConfig: SaveConfig,
    trimConfig = new TrimConfig(),
    onUploadFailure?: () => void,
  ): Observable<Story> {
    return defer(() => {
      const { story: held, storyId, version } = this.ngxs.selectSnapshot(STORY);
      if (!held) throw new Error("No story is open that could be saved.");
      const chapters = this.ngxs.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
      const chapterIdMap = createChapterIdMap(chapters, !saveConfig.replace);
      const { duplicate = false } = saveConfig;
      const namespaceMap = duplicate ? (saveConfig.namespaceMap ?? {}) : {};
      const { story } = this.serializer.serialize(
        version,
        namespaceMap,
        trimConfig,
        duplicate,
        held,
        chapters,
        chapterIdMap,
      );
      if (storyId && this.storyService.checkStoryIdChange(storyId, id)) addContentRecord(storyId, story);
      story.tags = this.getTags(story);
      renewRevision(story);
      const getThumbnails = () => this.ngxs.selectSnapshot(STORY_THUMBNAILS).thumbnails;
      return saveNewPictures(
        this.imagesService,
        story,
        story.moduleId,
        getThumbnails,
        chapterIdMap,
        onUploadFailure,
      ).pipe(
        switchMap((stored) => this.ngxs.dispatch(new RegisterThumbnailURLsFromStory(stored))),
        map(() => story),
      );
    });
  }

  /** Whether a save under this id would replace what another tab or author has saved since the module was opened. */
  hasNewerVersion(id: string): Observable<boolean> {
    this.compared = undefined;
    const { story: open, storyId = "" } = this.ngxs.selectSnapshot(STORY);
    if (this.storyService.checkStoryIdChange(storyId, id)) return of(false);
    return this.storyService.getContent(id).pipe(
      map((stored) => {
        this.compared = { id, revision: stored.revision };
        return !isOwnRevision(stored, open);
      }),
      // When the stored module can't be read, the save itself tells why.
      catchError(() => of(false)),
    );
  }

  store(id: string, story: Story): Observable<boolean> {
    return this.checkUnchanged(id).pipe(
      switchMap(() => this.modulesService.saveModule(story, id)),
      map((status) => status === ResultStatus.Success),
    );
  }

  /** Pictures may take long enough to upload for somebody else to save. The next try asks whether to replace that. */
  private checkUnchanged(id: string): Observable<unknown> {
    const { compared } = this;
    if (compared?.id !== id) return of(undefined);
    return this.storyService.getContent(id).pipe(
      catchError(() => of(undefined)),
      tap((stored) => {
        if (stored && stored.revision !== compared.revision) throw new Error("It was saved elsewhere meanwhile.");
      }),
    );
  }

  /** Ends without a value when no state is to be copied. */
  copyStates({ duplicate, namespaceMap = {} }: SaveConfig): Observable<unknown> {
    const states = Object.entries(namespaceMap);
    if (!duplicate || !states.length) return EMPTY;
    return forkJoin(states.map(([oldId, newId]) => this.modulesService.copyState(oldId, newId)));
  }

  /** The view mode is kept among the tags. */
  private getTags({ tags = [] }: Story): string[] {
    const viewMode = this.ngxs.selectSnapshot(BookmarksSelectors.getSelectedBookmarkViewMode);
    return [...tags.filter((tag) => !VIEW_MODES.includes(tag)), ...(viewMode ? [viewMode] : [])];
  }
}
