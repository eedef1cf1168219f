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
import type { SaveModule } from "./modules.actions";
import { ModulesService } from "./modules.service";
import { checkRevision, renewRevision, retryRefused } from "../save/revisions";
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

  /** Serializes the open story, uploads its new thumbnails and emits the document to store. */
  prepare(
    { id, saveConfig, trimConfig = new TrimConfig(), opening }: SaveModule,
    onUploadFailure?: () => void,
  ): Observable<Story> {
    return defer(() => {
      const isOpen = () => opening === this.ngxs.selectSnapshot(STORY).opening;
      const { story: held, storyId, version } = this.ngxs.selectSnapshot(STORY);
      // The user may have opened another module while this code was loading.
      if (!held || !isOpen()) throw new Error(`The story to save as "${id}" is no longer open.`);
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
        tap((stored) => isOpen() && this.ngxs.dispatch(new RegisterThumbnailURLsFromStory(stored))),
        map(() => story),
      );
    });
  }

  /**
   * Fails with a `NewerRevisionError` when the save would replace what the author hasn't seen. `openId` is the module that
   * the story was when its save began.
   */
  store(id: string, story: Story, openId = ""): Observable<boolean> {
    return this.readRevision(id, story, openId).pipe(
      switchMap((revision) => this.modulesService.saveModule(story, id, revision)),
      retryRefused(),
      map((status) => status === ResultStatus.Success),
    );
  }

  /** The stored module's. Runs after the uploads, which may take long enough for somebody else to save. */
  private readRevision(id: string, story: Story, openId: string): Observable<string | undefined> {
    const isOther = this.storyService.checkStoryIdChange(openId, id);
    return this.modulesService.listContents("", "", id).pipe(
      switchMap(({ length }) => (length ? this.storyService.getContent(id) : of(undefined))),
      // When the stored module can't be read, the save itself tells why.
      catchError(() => of(undefined)),
      map((stored) => {
        if (stored && !isOther) checkRevision(stored, story);
        return stored?.revision;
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
