/*
 * Turns a story document into the state of the running application. A build derives the chapters
 * first, then hands the document to the engine and the store, and then dispatches node states,
 * chapters, thumbnails, labels, particles and quiz in a fixed order. An import goes the other way
 * first: it serializes the open story with its current edits, merges the other document into it
 * and runs the same build on the result. Imports wait for thumbnails, so they check afterwards
 * that the same story is still open.
 */
import { Injectable, inject } from "@angular/core";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { InitNodes, SetActiveChapter } from "@app/engine/nodes/engine-nodes.actions";
import { EngineParticlesActions } from "@app/engine/particles/engine-particles.actions";
import { EngineService } from "@app/engine/engine.service";
import { SceneService } from "@app/engine/scene/scene.service";
import { getQuestionsFromChapters } from "../quiz/quiz-order";
import { QuizState } from "../quiz/quiz.state";
import { QuizActions } from "../quiz/quiz.actions";
import type { ExportType } from "@app/core/environment/environment.types";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { createChapterIdMap } from "@app/core/util/ids";
import { isInTextField } from "@app/core/util/text-field";
import { ThumbnailUrls } from "@app/core/http/thumbnail-urls";
import { ViewActions } from "@app/core/view/view.actions";
import { type StateContext, Store } from "@ngxs/store";
import { type Observable, defaultIfEmpty, firstValueFrom, forkJoin, map } from "rxjs";
import type { Chapter } from "../chapters/chapter";
import type { ChapterThumbnail } from "@app/core/records/chapter-thumbnail";
import { SetLabels } from "../labels/labels.actions";
import { mergeImportedStory } from "../import/merge-stories";
import { TrimConfig } from "../modules/module.records";
import { buildInitialNodeStates } from "./node-states";
import { SerializeModuleService } from "../save/serialize-module.service";
import { renewSharedIds } from "../import/shared-ids";
import { copyRecord } from "@app/core/undo/state-patch";
import { STORY_THUMBNAILS } from "../state-tokens";
import { upgradeStory } from "./story-document";
import { BuildStorySuccess, LoadStoryChunk, XanduReadySDK } from "./story.actions";
import type { Story, StoryStateModel } from "./story.records";
import {
  type ChapterThumbnails,
  RegisterThumbnailURLsFromStory,
  SelectChapter,
  SetChapters,
} from "../chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "../chapters/story-chapters.selectors";
import { StoryService } from "./story.service";

type Context = StateContext<StoryStateModel>;

export interface BuildOptions {
  id: string;
  story: Story;
  type: ExportType;
  /**
   * Counts from 0, which is also the default. An index without a chapter selects the last one.
   */
  chapterIndex?: number;
  thumbnails?: ChapterThumbnails;
  /** Otherwise the engine keeps the story that it has, and only the states are built anew. */
  replaceActiveStory?: boolean;
}

/** Builds everything that the application holds of a story from its document. */
@Injectable({ providedIn: "root" })
export class StoryWorkflowService {
  private readonly store = inject(Store);
  private readonly engineService = inject(EngineService);
  private readonly sceneService = inject(SceneService);
  private readonly storyService = inject(StoryService);
  private readonly serializer = inject(SerializeModuleService);
  private readonly pendingEdits = inject(PendingEditsService);

  /** Without an engine nothing changes. The order of the steps is what listeners rely on. */
  buildStoryWorkflow(context: Context, options: BuildOptions): void {
    const { id, story, type, chapterIndex = 0, thumbnails = {}, replaceActiveStory = true } = options;
    if (!this.engineService.engine) return;
    // First of all, so that a document that can't be read leaves the open story alone.
    const roots = story.sceneGraph.map(({ objectId = "" }) => ({ objectId }));
    // Shared ids are renewed before anything is keyed by chapter id; two chapters with one id
    // would overwrite each other's node states.
    const chapters = this.recordOrigin(renewSharedIds(this.storyService.getStoryChapters(roots, story, type)), id);
    if (replaceActiveStory) this.replaceStory(context, id, story, type);
    this.engineService.engine.start();
    const queue = this.storyService.getStoryLoadChapters(story);
    // Both fields start with the same full queue, and this must be in the state before
    // LoadStoryChunk is dispatched below.
    context.patchState({
      loadChapters: queue,
      loadChaptersRemaining: queue,
      incoming: { id: undefined, type: undefined },
    });
    // With three chapters, index 5 finds nothing and falls back to index 2.
    const selected = chapters[chapterIndex] ?? chapters[chapters.length - 1];
    this.dispatchChapters(context, chapters, selected, thumbnails);
    this.dispatchParticles(context, story);
    // Takes the chapters built above rather than those of the document, so questions come from the
    // chapters that the store holds.
    this.dispatchQuiz(context, story, chapters);
    context.dispatch(new XanduReadySDK());
    context.dispatch(new ViewActions.SetChapterCallToActionSeen(false));
    context.dispatch(new BuildStorySuccess(story, id, type));
    context.dispatch(new LoadStoryChunk());
  }

  /** Adds the imported document's chapters to the open story, and selects the last of them unless somebody is typing. */
  async importStory(context: Context, imported: Story, importedId: string): Promise<void> {
    // Kept from before the wait, to be compared with the state after it.
    const { opening } = context.getState();
    if (!imported.chapters.length) return;
    // Before serializing: edits made while the thumbnails load must not be lost.
    const pictures = await this.copyPictures(imported, importedId);
    // Must come before the state is read and serialized, or edits still pending would be missing
    // from the merged document.
    this.pendingEdits.flush();
    // A first save may have given the story its id meanwhile.
    const { storyId = "", storyType, opening: current } = context.getState();
    // Compared by identity: if another story was opened during the wait, or the same one again,
    // the import is dropped without a change.
    const open = opening === current ? this.serializeOpenStory(context) : undefined;
    if (!open || !storyType) return;
    const merged = mergeImportedStory(open, storyId, upgradeStory(imported), importedId);
    // A copy, because the snapshot belongs to the store and must not be written to.
    const thumbnails = { ...this.store.selectSnapshot(STORY_THUMBNAILS).thumbnails };
    // Relies on the merge putting imported chapters after the open ones, in their order. With four
    // open and two imported chapters, merged positions 4 and 5 get pictures 0 and 1.
    merged.chapters.slice(open.chapters.length).forEach(({ id: chapterId }, index) => {
      const picture = pictures[index];
      if (picture) thumbnails[chapterId] = copyRecord(picture, { storyId, chapterId });
    });
    // Asked only now, since the user may have started or stopped typing while the pictures loaded.
    const isWriting = isInTextField(document.activeElement);
    // Read before the build, which resets the quiz state.
    const questionId = this.store.selectSnapshot(QuizState.getActiveQuestionId);
    const chapterIndex = isWriting
      ? this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterIndex)
      : merged.chapters.length - 1;
    this.buildStoryWorkflow(context, { id: storyId, story: merged, type: storyType, chapterIndex, thumbnails });
    // Puts back the question that was active, so that somebody writing in it isn't thrown out by
    // the reset.
    if (isWriting) context.dispatch(new QuizActions.SetActiveQuestion(questionId));
  }

  /** By state id, the end of the longest animation; a tween's counts before a morph's. */
  findAnimationEndTimes(): Observable<Record<string, number>> {
    // Later entries win in the spread: a morph end of 6 and a tween end of 4 under the same id
    // give 4, not the larger number.
    return this.storyService
      .findMorphEndTimes(this.sceneService.getObjects().values())
      .pipe(map((morphs) => ({ ...morphs, ...this.storyService.getTweenEndTimes() })));
  }

  private replaceStory({ patchState }: Context, id: string, story: Story, type: ExportType): void {
    // Writes to the document that the caller passed in, before the engine and the store receive
    // it.
    story.moduleId = id;
    this.engineService.setStory(story as Parameters<EngineService["setStory"]>[0]);
    // A copy of platform content that was just saved is the user's own model now.
    patchState({ storyId: id, storyType: type, story });
  }

  /**
   * Chapters with a history keep it, so imported ones still point to their source. Those with
   * none, or an empty list, all share one new entry.
   */
  private recordOrigin(chapters: Chapter[], id: string): Chapter[] {
    const createdFrom = [{ id, timestamp: Date.now() }];
    return chapters.map((chapter) => (chapter.createdFrom?.length ? chapter : { ...chapter, createdFrom }));
  }

  private dispatchChapters(
    { dispatch }: Context,
    chapters: Chapter[],
    selected: Chapter,
    thumbnails: ChapterThumbnails,
  ): void {
    // The graph comes from the scene service and not from the document, so replaceStory has to run
    // before this when the story changes.
    const graph = this.sceneService.getSceneGraph(this.sceneService.getRootObjects());
    const nodeStates = chapters.map(({ id, showObjects, availableObjects, pickThroughObjects, synchronization }) => [
      id,
      buildInitialNodeStates(graph, showObjects, availableObjects, pickThroughObjects, synchronization),
    ]);
    // Node states go first, so that the chapter made active next already has its own. Likewise
    // SelectChapter comes last, once the chapters, thumbnails and labels are stored.
    dispatch(new InitNodes(Object.fromEntries(nodeStates)));
    dispatch(new SetActiveChapter(selected.id));
    dispatch(new SetChapters(chapters));
    dispatch(new RegisterThumbnailURLsFromStory(thumbnails));
    dispatch(new SetLabels(chapters.flatMap(({ labels }) => labels)));
    dispatch(new SelectChapter(selected));
  }

  private dispatchParticles({ dispatch }: Context, { customData, chapters, tweenParticleLookup }: Story): void {
    // Every chapter gets an entry, an empty list if it has no particle systems.
    const assigned = chapters.map((chapter) => [chapter.id, chapter.customData?.particleSystems ?? []]);
    dispatch(
      new EngineParticlesActions.SetParticleState(
        customData?.particleSystems ?? [],
        Object.fromEntries(assigned),
        tweenParticleLookup ?? {},
      ),
    );
  }

  private dispatchQuiz({ dispatch }: Context, { quizSettings }: Story, chapters: Chapter[]): void {
    // Clears what the previous story left; without settings in the document nothing replaces them
    // after the reset.
    dispatch(new QuizActions.ResetQuizState());
    if (quizSettings) dispatch(new QuizActions.SetQuizSettings(quizSettings));
    dispatch(new QuizActions.SetQuestions(getQuestionsFromChapters(chapters)));
  }

  private serializeOpenStory({ getState }: Context): Story | undefined {
    const { story, version } = getState();
    // The store's chapters hold the current edits, so they are serialized in place of those in the
    // story record.
    const chapters = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    if (!story || !this.store.selectSnapshot(EngineNodesState.getAllNodeState)) return undefined;
    const idMap = createChapterIdMap(chapters, false);
    // The result must have the chapters in the store's order, since the content blocks are put
    // back by index below.
    const open = this.serializer.serialize(version, {}, new TrimConfig(), false, story, chapters, idMap, false).story;
    // A saved list of labels lacks the removed ones, which an undo can still bring back.
    return {
      ...open,
      chapters: open.chapters.map((saved, index) => ({ ...saved, contentBlocks: chapters[index].contentBlocks })),
    };
  }

  /** Copies the imported chapters' thumbnails; one that fails gives null and doesn't stop the import. */
  private copyPictures({ chapters }: Story, importedId: string): Promise<(ChapterThumbnail | null)[]> {
    const pictures = chapters.map(({ id, thumbnails }) => {
      // Prefers the address that the chapter itself names, and otherwise derives one from the
      // imported model's id and the chapter's.
      const url = thumbnails?.large ?? ThumbnailUrls.generateLegacyThumbnail(importedId, id).large;
      // A source that completes without a value would make forkJoin end without a result; null
      // keeps every picture at its chapter's position.
      return ThumbnailUrls.makeFreshThumbnail("", id, url).pipe(defaultIfEmpty(null));
    });
    // Needs at least one chapter: forkJoin of an empty list emits nothing and firstValueFrom would
    // reject. importStory returns early in that case.
    return firstValueFrom(forkJoin(pictures));
  }
}
