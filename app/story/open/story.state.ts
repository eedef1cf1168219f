/*
 * Keeps the open story document and the progress of its chapter loading in one NGXS state, and
 * turns actions into fetching, building and editing. A load request fetches the document and ends
 * in either a success or a failure action; success stores the document and dispatches the build,
 * which runs in a workflow service imported on demand. Chapters then pass through the queue, and
 * each finished one is taken off the remaining list. Work that finishes late is held back by two
 * subjects, a count of clearings and the symbol of the current opening, so a result can't land in
 * a story that replaced its own.
 */
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import type { ChapterNodeStates } from "@app/engine/nodes/node-state";
import { LoadStoryChunkSuccess } from "@app/engine/loading/engine-progress.actions";
import { HttpErrorResponse } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { ExportType } from "@app/core/environment/environment.types";
import { injectLazy } from "@app/core/util/lazy-service";
import { isMissingCode } from "@app/core/util/missing-code";
import { DatabaseKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { ThumbnailUrls } from "@app/core/http/thumbnail-urls";
import { Action, Selector, State, type StateContext, Store, createSelector } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import {
  EMPTY,
  type Observable,
  Subject,
  catchError,
  forkJoin,
  from,
  map,
  merge,
  of,
  switchMap,
  takeUntil,
} from "rxjs";
import { ChapterQueue } from "../chapters/chapter-queue";
import { keepLights } from "../chapters/light-libraries";
import { MessageService } from "@app/core/events/message.service";
import { isOutdated, toLogged } from "@app/core/http/server-errors";
import { getServiceMessage } from "@app/core/http/service-message";
import { STORY } from "../state-tokens";
import { serializeSourceInfo } from "./source-info";
import { checkStory } from "./story-document";
import * as actions from "./story.actions";
import {
  type Opening,
  STORY_FORMAT_VERSION,
  type SourceInfo,
  type Story,
  type StoryStateModel,
  type VariantSchema,
  type VariantSchemas,
} from "./story.records";
import { BuildChapterVisibilityLayers, SetChapters, SetReadystate } from "../chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "../chapters/story-chapters.selectors";
import type { BuildOptions } from "./story-workflow.service";

export { getContentTypeFromId, stripJsonExtension } from "./story-document";

type Context = StateContext<StoryStateModel>;

/**
 * Shared fallbacks for selectors: a fresh `[]` or `{}` on each run would be a new reference, and
 * subscribers would see a change where there is none.
 */
const NONE: never[] = [];
const NO_SCHEMAS = {};

/**
 * A function, so that each reset gets its own arrays and `incoming` object. Fields that aren't
 * listed, such as `story`, `storyId` and `opening`, are undefined after a reset.
 */
const createDefaults = (): StoryStateModel => ({
  loading: false,
  incoming: { id: undefined, type: undefined },
  loadingChapter: null,
  loadChapters: [],
  loadChaptersRemaining: [],
  thumbnailLookup: [],
  version: STORY_FORMAT_VERSION,
});

/**
 * Merges top-level fields into a new story object, so that selectors notice the change. While no
 * story is held the change is dropped, which lets the edit actions arrive at any time.
 */
function patchStory({ getState, patchState }: Context, change: Partial<Story>): void {
  const { story } = getState();
  if (story) patchState({ story: { ...story, ...change } });
}

/** The choices without the objects that aren't offered. */
function limitSchema({ themes = [], ...schema }: VariantSchema, nodes: ChapterNodeStates) {
  // An id without a node counts as not available. With only `a` available, a theme with variants
  // `a` and `b` keeps `a`, and a theme with just `b` is left with an empty record.
  const limited = themes.map(({ objectVariants = {}, ...theme }) => ({
    ...theme,
    objectVariants: Object.fromEntries(Object.entries(objectVariants).filter(([id]) => nodes[id]?.available)),
  }));
  // Themes that lost all their variants go too, so an empty `themes` list tells the caller that
  // this schema has nothing to offer.
  return { ...schema, themes: limited.filter(({ objectVariants }) => Object.keys(objectVariants).length) };
}

/** Holds the open story document, fetches and builds it, and loads its chapters one after another. */
@State<StoryStateModel>({ name: STORY, defaults: createDefaults() })
@Injectable()
export class StoryState {
  private readonly store = inject(Store);
  private readonly storage = inject(StorageService);
  private readonly messages = inject(MessageService);
  // Imported on first use, to keep this root state small.
  private readonly storyService = injectLazy(async () => (await import("./story.service")).StoryService);
  private readonly workflow = injectLazy(async () => (await import("./story-workflow.service")).StoryWorkflowService);
  /**
   * The chapter ids are passed as a function, so the queue reads the list as it is when it asks
   * and not as it was when this state was constructed.
   */
  private readonly queue = new ChapterQueue(this.storyService, this.messages, () =>
    this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapterIds),
  );

  /** Emits when another story is requested or the open one is closed; cancels earlier requests. */
  private readonly left = new Subject<void>();
  /** Emits when a story is built; cancels a document request that is still in flight. */
  private readonly built = new Subject<void>();
  /**
   * Goes up with each Clear. `build` compares it before and after its wait; a count still differs
   * if another story has been opened since the clearing, where a flag might have been set back.
   */
  private clearings = 0;
  /** Whether a failed load is retried, once: the phone app may start before its connection is up. */
  private reload = environment.native;

  @Selector()
  static getStoryVersion({ version }: StoryStateModel): string {
    return version;
  }

  @Selector()
  static getStory({ story }: StoryStateModel): Story | undefined {
    return story;
  }

  @Selector()
  static getStoryId({ storyId }: StoryStateModel): string | undefined {
    return storyId;
  }

  @Selector()
  static getOpening({ opening }: StoryStateModel): Opening | undefined {
    return opening;
  }

  /** Whether the author has written references into the open story. */
  @Selector()
  static hasWrittenSources({ opening, sourcesWrittenIn }: StoryStateModel): boolean {
    // Before a story is opened both values are undefined and therefore equal, so the first test is
    // needed to answer false then.
    return !!opening && opening === sourcesWrittenIn;
  }

  @Selector()
  static getStoryType({ storyType }: StoryStateModel): ExportType | undefined {
    return storyType;
  }

  @Selector()
  static getLoadingChapter({ loadingChapter }: StoryStateModel): StoryStateModel["loadingChapter"] {
    return loadingChapter;
  }

  @Selector()
  static getLoadChapters({ loadChapters }: StoryStateModel): StoryStateModel["loadChapters"] {
    return loadChapters;
  }

  @Selector()
  static getLoadChaptersRemaining(state: StoryStateModel): StoryStateModel["loadChaptersRemaining"] {
    return state.loadChaptersRemaining;
  }

  /**
   * Built on the two other selectors, so the returned object stays the same until the id or the
   * type changes.
   */
  @Selector([StoryState.getStoryId, StoryState.getStoryType])
  static getStoryInfo(id?: string, type?: ExportType): StoryStateModel["incoming"] {
    return { id, type };
  }

  @Selector()
  static getIncomingStoryInfo({ incoming }: StoryStateModel): StoryStateModel["incoming"] {
    return incoming;
  }

  @Selector()
  static getStoryTags({ story }: StoryStateModel): string[] {
    return story?.tags ?? NONE;
  }

  @Selector()
  static getStoryLanguage({ storyLang }: StoryStateModel): string {
    return storyLang ?? "en";
  }

  @Selector()
  static getAnimationManifests({ manifestsMaxTimes }: StoryStateModel): Record<string, number> | undefined {
    return manifestsMaxTimes;
  }

  @Selector()
  static getStorySourceInfo({ story }: StoryStateModel): SourceInfo | undefined {
    return story?.sourceInfo;
  }

  @Selector()
  static getVariantSchemas({ story }: StoryStateModel): VariantSchemas {
    return story?.variantSchemas ?? NO_SCHEMAS;
  }

  /** For the objects that the shown chapter offers. Imported chapters bring their own under a longer name. */
  static getVariantSchema(name: string) {
    // For the name `heart` the keys `heart` and `heart-2` match, but `hearts` doesn't. The first
    // match that still has a theme after limiting wins, in key order; without one the result is
    // undefined. Each call creates a new selector with its own memo.
    return createSelector(
      [StoryState.getVariantSchemas, EngineNodesState.getNodes],
      (schemas: VariantSchemas, nodes: ChapterNodeStates) =>
        Object.keys(schemas)
          .filter((key) => key === name || key.startsWith(`${name}-`))
          .map((key) => limitSchema(schemas[key], nodes))
          .find(({ themes }) => themes.length),
    );
  }

  @Action(actions.SetStoryVersion)
  setStoryVersion({ patchState }: Context, { version }: actions.SetStoryVersion): void {
    patchState({ version });
  }

  @Action(actions.ResetStoryVersion)
  resetStoryVersion({ patchState }: Context): void {
    patchState({ version: STORY_FORMAT_VERSION });
  }

  @Action(actions.SetStoryText)
  setStoryText(context: Context, { displayName }: actions.SetStoryText): void {
    patchStory(context, { displayName });
  }

  @Action(actions.SetStoryTags)
  setStoryTags(context: Context, { tags }: actions.SetStoryTags): void {
    patchStory(context, { tags });
  }

  @Action(actions.SetStoryPlaythrough)
  setStoryPlaythrough(context: Context, { playthroughSettings }: actions.SetStoryPlaythrough): void {
    patchStory(context, { playthroughSettings });
  }

  @Action(actions.SetStorySourceInfo)
  setStorySourceInfo(context: Context, { sourceInfo }: actions.SetStorySourceInfo): void {
    // Both sides are compared in serialized form, so sending the same sources again doesn't mark
    // them as written.
    const { opening, story } = context.getState();
    // The settings dialog sends all of its fields with each change.
    const isWritten = !deepEqual(serializeSourceInfo(sourceInfo), serializeSourceInfo(story?.sourceInfo));
    // Stores the symbol of this opening instead of a flag: the next opening has another symbol, so
    // the mark lapses without being cleared.
    if (isWritten) context.patchState({ sourcesWrittenIn: opening });
    patchStory(context, { sourceInfo });
  }

  @Action(actions.SetStoryLightLibs)
  setStoryLightLibs(context: Context, { lightLibs }: actions.SetStoryLightLibs): void {
    // `story` is read before anything changes, so `keepLights` gets the document with its former
    // light libraries. Only then is `lights` replaced, with the other asset libraries kept.
    const { story } = context.getState();
    if (!story) return;
    const chapters = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    context.dispatch(new SetChapters(chapters.map((chapter) => keepLights(chapter, story))));
    patchStory(context, { assetLibraries: { ...story.assetLibraries, lights: lightLibs } });
  }

  @Action(actions.LoadManifests)
  loadManifests({ patchState }: Context): Observable<void> {
    // Emptied first, so that the former times aren't taken for the new ones while these are being
    // worked out.
    patchState({ manifestsMaxTimes: undefined });
    // Loading or clearing a story emits `left`, which drops the pending result; otherwise the
    // times of one story would be stored beside the next.
    return from(this.workflow()).pipe(
      switchMap((workflow) => workflow.findAnimationEndTimes()),
      takeUntil(this.left),
      map((manifestsMaxTimes) => void patchState({ manifestsMaxTimes })),
    );
  }

  @Action(actions.ReplaceTheStory)
  setStory({ patchState }: Context, { story }: actions.ReplaceTheStory): void {
    // Swaps the document alone: id, type, language and `opening` stay as they are.
    patchState({ story });
  }

  @Action(actions.SetTheStoryID)
  SetStoryId({ patchState }: Context, { id, type }: actions.SetTheStoryID): void {
    // Without a type in the action the spread adds nothing, and the former `storyType` stays.
    patchState({ storyId: id, ...(type && { storyType: type }) });
  }

  @Action(actions.SetIncomingStoryId)
  setIncomingStory({ getState, patchState }: Context, { id, type, reset }: actions.SetIncomingStoryId): void {
    // Requesting the story that is already open changes nothing unless `reset` is set, so its
    // `opening` survives. `Symbol(id)` is unique on each call: the same id opened twice gives two
    // different openings.
    if (reset || id !== getState().storyId) patchState({ incoming: { id, type }, opening: Symbol(id) });
  }

  @Action(actions.LoadCurrentStory)
  loadStory({ dispatch }: Context, action: actions.LoadCurrentStory): Observable<unknown> {
    const { id, type, lang, preview } = action;
    // Must come before the new request is set up, since that request listens to `left` as well and
    // would otherwise cancel itself. It also ends a pending import or manifest search.
    this.left.next();
    // `forkJoin` waits for the document, the language and the workflow code, and one failure fails
    // the load. Success and failure both become an action, dispatched in the last step.
    // `takeUntil` stands before that step on purpose: the build started by this dispatch emits
    // `built`, and a retry emits `left`, and neither may cut off the dispatch that caused it.
    return from(this.storyService()).pipe(
      switchMap((service) =>
        forkJoin([
          preview ? from(this.readPreview(id)) : service.getStory(id, type, lang),
          service.getStoryLang(id, type, lang),
          // Fetched meanwhile: it is needed as soon as the document is there.
          from(this.workflow()),
        ]),
      ),
      map(([story, storyLang]) => new actions.StoryLoadSuccess(story, id, type, storyLang)),
      catchError((error: unknown) => {
        console.error(`The story "${id}" could not be opened:`, toLogged(error));
        // The flag is read and then lowered for good, so the first failure on the phone app
        // dispatches the same action again, and a second one ends in LoadFail. It isn't raised
        // again for another story.
        const retries = this.reload;
        this.reload = false;
        // A cut-off document comes with status 200.
        const unreachable =
          isMissingCode(error) || (error instanceof HttpErrorResponse && Math.floor(error.status / 100) !== 4);
        // Status 404 gives 4 and counts as an answer from the server; status 0, which Angular
        // reports when no response came, and 503 give 0 and 5 and count as unreachable.
        return of(retries ? action : new actions.LoadFail(id, type, unreachable));
      }),
      takeUntil(merge(this.left, this.built)),
      switchMap((outcome) => dispatch(outcome)),
    );
  }

  @Action(actions.StoryLoadSuccess)
  loadStorySuccess({ getState, patchState, dispatch }: Context, action: actions.StoryLoadSuccess): Observable<unknown> {
    const { story, id, type, lang } = action;
    // Remembers what is open before it is overwritten, for going back if the build fails.
    const { story: heldStory, storyId, storyType, storyLang } = getState();
    patchState({ story, storyId: id, storyType: type, storyLang: lang });
    return dispatch(new actions.BuildStoryInEngineFromStoryModel(id, story, type)).pipe(
      catchError((error: unknown) => {
        // The old values return only while the state still holds this very document object. If it
        // was edited, replaced or cleared meanwhile, the object differs, and going back would
        // overwrite newer state.
        console.error(`The story "${id}" could not be built:`, error);
        // What was open is still open.
        if (getState().story === story) patchState({ story: heldStory, storyId, storyType, storyLang });
        return dispatch(new actions.LoadFail(id, type));
      }),
    );
  }

  @Action(actions.BuildStoryInEngineFromStoryModel)
  buildStory(context: Context, action: actions.BuildStoryInEngineFromStoryModel): Promise<void> {
    const { id, story, type, chapterIdx: chapterIndex, replaceActiveStory } = action;
    const thumbnails = ThumbnailUrls.getChapterThumbnails(id, story.chapters);
    return this.build(context, { id, story, type, chapterIndex, thumbnails, replaceActiveStory });
  }

  @Action(actions.LoadStoryChunk)
  loadChapter(context: Context): Promise<void> {
    return this.queue.loadNext(context);
  }

  @Action(actions.ReorderLoadChunks)
  reorderLoadChapters({ getState, patchState }: Context, { chapterId }: actions.ReorderLoadChunks): void {
    // Moves the wanted chapter to the front and keeps the order of the rest: A, B, C with C wanted
    // becomes C, A, B. An id that isn't waiting leaves the order as it was.
    const remaining = getState().loadChaptersRemaining;
    const isWanted = (request: { chapterId: string }) => request.chapterId === chapterId;
    patchState({
      loadChaptersRemaining: [...remaining.filter(isWanted), ...remaining.filter((request) => !isWanted(request))],
    });
  }

  @Action(LoadStoryChunkSuccess)
  loadChapterSuccess({ getState, patchState, dispatch }: Context, { chapter }: LoadStoryChunkSuccess): void {
    // The chapter leaves the remaining list and `loadingChapter` is freed before the two
    // dispatches, so their handlers already see it as finished. `loadChapters` keeps the full
    // list.
    const { chapterId, readyState } = chapter;
    patchState({
      loadChaptersRemaining: getState().loadChaptersRemaining.filter((request) => request.chapterId !== chapterId),
      loadingChapter: null,
    });
    dispatch(new SetReadystate(chapterId, readyState));
    dispatch(new BuildChapterVisibilityLayers(chapterId));
  }

  @Action(actions.SynchronizeChapters)
  synchronizeChapters(context: Context): void {
    // Writes the chapters held by the chapters' own state back into the document. The spread gives
    // the document its own array, though the chapter objects in it are shared.
    const chapters = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    patchStory(context, { chapters: [...chapters] as unknown as Story["chapters"] });
  }

  @Action(actions.Import)
  importStory({ dispatch }: Context, { id, type, lang }: actions.Import): Observable<unknown> {
    // `catchError` stands before the dispatch, so it reports failed fetches only; failures while
    // adding the story are reported by `importStorySuccess`. EMPTY then ends the action without
    // dispatching anything.
    return from(this.storyService()).pipe(
      switchMap((service) => service.getStory(id, type, lang)),
      map((story) => new actions.ImportSuccess(story, id, type)),
      catchError((error: unknown) => {
        this.reportImportFailure(id, error);
        return EMPTY;
      }),
      switchMap((success) => dispatch(success)),
      takeUntil(this.left),
    );
  }

  @Action(actions.ImportSuccess)
  async importStorySuccess(context: Context, { story, id }: actions.ImportSuccess): Promise<void> {
    // The workflow code may take a while to arrive. If another story was opened or this one closed
    // by then, the symbols differ and the import is dropped, or it would be added to the wrong
    // story.
    const { opening } = context.getState();
    const workflow = await this.workflow();
    if (opening !== context.getState().opening) return;
    try {
      await workflow.importStory(context, story, id);
    } catch (error) {
      this.reportImportFailure(id, error);
    }
  }

  @Action(actions.Clear)
  resetStory({ setState }: Context): void {
    // `left` cancels running requests, and the higher count stops a build that still waits for its
    // code. `setState` replaces the whole state instead of merging, so the optional fields
    // disappear as well.
    this.left.next();
    this.clearings++;
    this.queue.reset();
    setState(createDefaults());
  }

  @Action(actions.MergeBridgeModuleSuccess)
  mergeBridgeModuleSuccess(context: Context, { story }: actions.MergeBridgeModuleSuccess): Promise<void> {
    const { storyId: id = "" } = context.getState();
    // A negative index, as for no selection, becomes 0, so the first chapter is used; 2 stays 2.
    const chapterIndex = Math.max(this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterIndex), 0);
    const thumbnails = ThumbnailUrls.getChapterThumbnails(id, story.chapters);
    return this.build(context, { id, story, type: ExportType.Module, chapterIndex, thumbnails });
  }

  private async build(context: Context, options: BuildOptions): Promise<void> {
    // Takes a copy of the count before the wait. `built` is emitted before it too, so a document
    // still in flight can't arrive meanwhile and replace the one being built.
    const { clearings } = this;
    this.built.next();
    const workflow = await this.workflow();
    // If the count was 3 at the start and a Clear made it 4, nothing is built into the emptied
    // state.
    if (clearings === this.clearings) workflow.buildStoryWorkflow(context, options);
  }

  private reportImportFailure(id: string, error: unknown): void {
    console.error(`The story "${id}" could not be imported:`, toLogged(error));
    // Just an error that `isOutdated` accepts shows the message of the service; the others get the
    // general text, as does an outdated one without a message.
    const reason = isOutdated(error) ? getServiceMessage(error) : "";
    void this.messages.show(reason || $localize`The model could not be imported. Please try again.`);
  }

  private async readPreview(id: string): Promise<Story> {
    // Reads the preview from local storage instead of the story service. A rejection here takes
    // the same path in `loadStory` as a failed fetch.
    return checkStory(await this.storage.getDatabaseItem(DatabaseKey.PreviewStory), id);
  }
}
