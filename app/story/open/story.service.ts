/*
 * Fetches a story document over HTTP, checks and normalizes it, and puts translated text over it
 * when another language is asked for. It also repeats changes of the chapter list in the engine's
 * story and reads from there how long animations last. The store and the engine hold the same
 * chapters in two lists that are matched by position, so adding, removing and moving must happen
 * in both in the same order. Fetching returns cold observables, whereas work in the engine returns
 * promises. Methods that need the engine's story throw without one; those that can do without it
 * find nothing or do nothing.
 */
import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { AnimationService } from "../chapters/animation.service";
import { EngineService } from "@app/engine/engine.service";
import { environment } from "@app/core/environment/environment";
import { ExportType } from "@app/core/environment/environment.types";
import { normalizeModelId } from "@app/core/util/model-id";
import type { KestrovaneStory } from "@engine";
import { Store } from "@ngxs/store";
import { type Observable, catchError, defer, forkJoin, map, of } from "rxjs";
import type { Bookmark } from "./bookmark";
import type { Chapter } from "../chapters/chapter";
import { ChapterService } from "../chapters/chapter.service";
import { getAnimationName } from "../chapters/chapter-animation";
import { encodePath } from "@app/core/util/request-path";
import { addContentRecord, checkStory, getContentTypeFromId, normalizeStory } from "./story-document";
import {
  type StoryTranslation,
  translateContentBlock,
  translateMetaInfo,
  translateObject,
  translateQuizQuestion,
  translateStory,
} from "./story-translation";
import type { ChapterDefinition, Story } from "./story.records";
import type { LoadChapterRequest } from "@app/engine/loading/engine-progress.actions";
import { StoryChaptersSelectors } from "../chapters/story-chapters.selectors";
import { exportQuizKey, exportWrittenContent } from "../save/written-content";

const DEFAULT_LANGUAGE = "en";

/**
 * `getLargestKeyFromManifest` takes the last key as the end, so the keys of a manifest have to
 * ascend; `getTweenEndTimes` compares all keys and needs no order.
 */
interface KeyedAnimation {
  keys?: number[];
}

export interface MorphManifest {
  morphs: Record<string, KeyedAnimation>;
}

/** What is read of scene objects to find their animations. */
interface MorphingObject {
  renderables?: Iterable<{ morphId?: string }>;
}

/** Fetches story documents and their translations, and hands chapters to the engine. */
@Injectable({ providedIn: "root" })
export class StoryService {
  private readonly http = inject(HttpClient);
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly engineService = inject(EngineService);
  private readonly animationService = inject(AnimationService);
  private readonly chapterService = inject(ChapterService);

  readonly getStoryType = getContentTypeFromId;
  readonly translateStory = translateStory;
  readonly translateObject = translateObject;
  readonly translateMetaInfo = translateMetaInfo;
  readonly translateQuizQuestion = translateQuizQuestion;
  readonly translateContentBlock = translateContentBlock;
  readonly normalizeStory = normalizeStory;
  readonly addContentRecord = addContentRecord;
  readonly exportWrittenContent = exportWrittenContent;
  readonly exportQuizKey = exportQuizKey;

  /** The document in the language, or in English when anything about the translation fails. */
  getStory(id: string, type: ExportType, lang = DEFAULT_LANGUAGE): Observable<Story> {
    // Each subscription requests anew, which the fallback below relies on. With `defer`, an
    // exception while the URL is built becomes an error of the observable instead of being thrown
    // at the caller.
    const document = defer(() => (type === ExportType.Bookmark ? this.getBookmark(id) : this.getContent(id)));
    if (lang === DEFAULT_LANGUAGE) return document;
    // A failed translation becomes `undefined`, because `forkJoin` fails as a whole when one of
    // its sources does and the document would be lost too.
    const translation = this.getStoryTranslation(id, type, lang).pipe(catchError(() => of(undefined)));
    // A failure of the document itself also ends in the fallback, so it is requested a second time
    // before an error reaches the caller.
    return forkJoin([document, translation]).pipe(
      map(([story, texts]) => (texts ? translateStory(story, texts) : story)),
      // Fetched again: a translation that can't be applied may have changed part of the document in place.
      catchError(() => document),
    );
  }

  getContentRoot(): string {
    // Without a base directory an offline page uses relative URLs: it may be opened from a file.
    return environment.offline ? (window.localBaseDirectory ?? "") : "/";
  }

  getContent(id: string): Observable<Story> {
    // Online the path starts at the site's root, as in `/content/modules/…`; offline without a
    // base directory it stays relative, as in `content/modules/…`.
    const url = `${this.getContentRoot()}content/modules/${encodePath(normalizeModelId(id))}.json`;
    return this.http.get<Story>(url).pipe(map((story) => normalizeStory(checkStory(story, id))));
  }

  /**
   * A reply without a `bookmark`, even a null one, hands `undefined` to `checkStory`, which has to
   * judge it before anything is normalized.
   */
  getBookmark(id: string): Observable<Story> {
    return this.http
      .get<{ bookmark: Story }>("/search/bookmarks/data", { params: { be: id } })
      .pipe(map((reply) => normalizeStory(checkStory(reply?.bookmark, id))));
  }

  getStoryTranslation(id: string, type: ExportType, lang: string): Observable<StoryTranslation> {
    return defer(() => this.http.get<StoryTranslation>(getTranslationPath(id, type, lang)));
  }

  /** The language in which the document will be shown: English where there is no translation. */
  getStoryLang(id: string, type: ExportType, lang: string): Observable<string> {
    // HEAD asks whether the translation exists without fetching it. A failure of any kind, a lost
    // connection included, counts as no translation.
    if (lang === DEFAULT_LANGUAGE) return of(lang);
    return defer(() => this.http.head(getTranslationPath(id, type, lang), { responseType: "text" })).pipe(
      map(() => lang),
      catchError(() => of(DEFAULT_LANGUAGE)),
    );
  }

  getStoryChapters(rootObjects: readonly { objectId: string }[], story: Story, type: ExportType): Chapter[] {
    return story.chapters.map((chapter, index) =>
      this.chapterService.getChapter(story.version, rootObjects, story, type, chapter, index),
    );
  }

  getLoadChapter(_story: Story, { id }: ChapterDefinition): LoadChapterRequest {
    return { activate: false, chapterId: id, readyState: { model: true, animation: true } };
  }

  getStoryLoadChapters(story: Story): LoadChapterRequest[] {
    return story.chapters.map((chapter) => this.getLoadChapter(story, chapter));
  }

  /**
   * Finds the engine's chapter by the position of its id in the store, so both lists must be in
   * the same order. An id that the store doesn't know gives -1, finds no chapter and ends in the
   * error.
   */
  async loadChapter({ chapterId }: LoadChapterRequest): Promise<string | undefined> {
    const index = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapterIds).indexOf(chapterId);
    const chapter = this.engineStory?.chapters[index];
    if (!chapter) throw new Error(`The engine has no chapter "${chapterId}" to load.`);
    // A function and not a value: the user may select another chapter during the load, so the
    // selection is read once before and once after it.
    const isSelected = () => this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId) === chapterId;
    // A chapter that is selected goes straight to `setChapter`; one that becomes selected while it
    // loads is passed there afterwards.
    if (!isSelected()) await chapter.load();
    return isSelected() ? this.animationService.setChapter(chapterId) : chapter.id;
  }

  async addChapterToEngine(version: string | undefined, chapter: Chapter, index: number): Promise<void> {
    const story = this.getEngineStory();
    const definition = this.chapterService.processChapterForEngine(version, chapter);
    // The load uses the position that the engine returns, not the one that was asked for. A failed
    // load rejects the promise although the chapter is already in the list.
    const position = story.createChapter(definition as Parameters<typeof story.createChapter>[0], index);
    await story.chapters[position].load();
  }

  /**
   * Does nothing when the engine holds no story.
   */
  removeChapterFromEngine(index: number): void {
    this.engineStory?.chapters.splice(index, 1);
  }

  /** Yields the moved chapter's id when it is the one that the engine shows. */
  async moveChapterInEngine(previousIndex: number, currentIndex: number): Promise<string | undefined> {
    const { chapters, activeChapter } = this.getEngineStory();
    const moved = chapters[previousIndex];
    if (!moved) throw new Error(`The engine has no chapter at position ${previousIndex}.`);
    // Insert before removing: the engine deactivates a chapter that leaves its list.
    const isLater = currentIndex > previousIndex;
    // With a, b, c and a move from 0 to 2, the copy goes in at 3 (a, b, c, a) and position 0 is
    // removed: b, c, a. From 2 to 0 it goes in at 0 (c, a, b, c) and position 3 is removed: c, a,
    // b.
    chapters.splice(isLater ? currentIndex + 1 : currentIndex, 0, moved);
    chapters.splice(isLater ? previousIndex : previousIndex + 1, 1);
    if (moved !== activeChapter) return undefined;
    await this.animationService.setChapter(moved.id, true);
    return moved.id;
  }

  /**
   * Keeps the owner beside its manifest, so that `findMorphEndTimes` can key the results once all
   * have arrived.
   */
  getMorphManifest(owner: string): Observable<[owner: string, manifest: MorphManifest]> {
    const url = `/content/states/${encodePath(owner)}/animations/morphs/manifest`;
    return this.http.get<MorphManifest>(url).pipe(map((manifest) => [owner, manifest]));
  }

  /**
   * Morphs that end at 2.5 and 4 give 4; without morphs or keys the result is 0.
   */
  getLargestKeyFromManifest({ morphs }: MorphManifest): number {
    return Math.max(0, ...Object.values(morphs).map(({ keys }) => keys?.at(-1) ?? 0));
  }

  findMorphEndTimes(objects: Iterable<MorphingObject>): Observable<Record<string, number>> {
    // Many objects can share an animation; the set makes one request for each name.
    const owners = new Set<string>();
    for (const { renderables } of objects) {
      for (const { morphId } of renderables ?? []) if (morphId) owners.add(getAnimationName(morphId));
    }
    // `forkJoin` completes without a value when it gets no sources, so the empty result has to be
    // given here. Otherwise, one manifest that fails makes the whole lookup fail.
    if (!owners.size) return of({});
    return forkJoin([...owners].map((owner) => this.getMorphManifest(owner))).pipe(
      map((manifests) =>
        Object.fromEntries(manifests.map(([owner, manifest]) => [owner, this.getLargestKeyFromManifest(manifest)])),
      ),
    );
  }

  /**
   * Several libraries and chapters may belong to one animation name, of which the latest end time
   * is kept. Names whose keys don't go beyond 0 are left out.
   */
  getTweenEndTimes(): Record<string, number> {
    const endTimes: Record<string, number> = {};
    for (const { tweens } of (this.engineStory?.chapters ?? []) as Iterable<{ tweens?: TweenLibraries }>) {
      for (const [libraryId, library] of Object.entries(tweens ?? {})) {
        const owner = getAnimationName(libraryId);
        const keys = Object.values(library.tweens ?? {}).flatMap((tween) => tween.keys ?? []);
        // Spreading the keys into `Math.max` would make each one an argument, and long animations
        // could exceed the engine's limit for those.
        const endTime = keys.reduce((latest, key) => Math.max(latest, key), 0);
        if (endTime > (endTimes[owner] ?? 0)) endTimes[owner] = endTime;
      }
    }
    return endTimes;
  }

  checkStoryIdChange(a: string, b: string): boolean {
    return normalizeModelId(a) !== normalizeModelId(b);
  }

  /** Opens a model that was just saved: in place of the one that the viewer shows, if the user hasn't left it. */
  loadNewBookmark({ id }: Bookmark): void {
    // Merging keeps the other query parameters, and replacing the URL keeps the Back button from
    // returning to the id before the save. From other pages it is an ordinary navigation.
    const inPlace = { queryParamsHandling: "merge", replaceUrl: true } as const;
    // The word boundary accepts `/view?id=1` but not `/viewer`.
    const isInViewer = /^\/view\b/.test(this.router.url);
    void this.router.navigate(["/view"], { queryParams: { id }, ...(isInViewer && inPlace) });
  }

  /** False once the engine has gone or has dropped its story. */
  hasEngineStory(): boolean {
    return !!this.engineStory;
  }

  /**
   * Read anew at each use, since the engine and its story can go away between two calls.
   */
  private get engineStory(): KestrovaneStory | null | undefined {
    return this.engineService.engine?.story;
  }

  private getEngineStory(): KestrovaneStory {
    if (!this.engineStory) throw new Error("The engine holds no story: open one before changing its chapters.");
    return this.engineStory;
  }
}

type TweenLibraries = Record<string, { tweens?: Record<string, KeyedAnimation> }>;

function getTranslationPath(id: string, type: ExportType, lang: string): string {
  const language = encodePath(lang);
  return type === ExportType.Bookmark
    ? `/search/bookmarks/tr/${language}/${encodePath(id)}`
    : `/tr/${language}/${encodePath(id)}.json`;
}
