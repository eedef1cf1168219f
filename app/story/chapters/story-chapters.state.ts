/*
 * Keeps the chapter list, the selection and the viewed ids, and turns actions into changes of
 * them. Most handlers change one chapter through shared patch helpers; those that take a record
 * flag pass it on to changeFields. Handlers that need the engine first wait for a lazily loaded
 * service and then read the state, since it may have changed meanwhile. The engine is told
 * positions, not ids, when chapters move or go, so its list and this one must stay in the same
 * order. Next, previous, removal and reordering all change the selection through SelectChapter.
 */
import { Injectable, inject } from "@angular/core";
import { SetActiveChapter, UpdateNodesChecked, UpdateNodesSelected } from "@app/engine/nodes/engine-nodes.actions";
import { PlayAnimation, PlayChapterAnimation, SetVisibilityOf3DScene } from "@app/engine/engine.actions";
import { EngineParticlesActions } from "@app/engine/particles/engine-particles.actions";
import { hasLegacyLights } from "./light-libraries";
import { QuizActions } from "../quiz/quiz.actions";
import { moveArrayItem } from "@app/core/util/arrays";
import { clamp } from "@app/core/util/clamp";
import { defaultBackground } from "@app/core/color/background-gradient";
import { injectLazy } from "@app/core/util/lazy-service";
import { Action, State, type StateContext, Store } from "@ngxs/store";
import type { Chapter, StoryChaptersStateModel } from "./chapter";
import { changeFields, findChapter, patchChapter, patchChapters, patchTimeline } from "./chapter-changes";
import { isChapterAnimated } from "./chapter-animation";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { RemoveAllChapterLabels } from "../labels/labels.actions";
import { applyListPatches } from "@app/core/undo/state-patch";
import { watchOpening } from "../open/opening";
import { STORY_CHAPTERS } from "../state-tokens";
import * as actions from "./story-chapters.actions";
import { StoryChaptersSelectors } from "./story-chapters.selectors";

type Context = StateContext<StoryChaptersStateModel>;

/**
 * A function, so that each reset gets new arrays instead of sharing those of the first state.
 */
const createDefaults = (): StoryChaptersStateModel => ({
  chapters: [],
  chaptersViewed: [],
  selectedChapter: null,
  isChapterAnimated: false,
  patches: [],
  inversePatches: [],
});

/** The chapters of the open story as the application edits and plays them. */
@State<StoryChaptersStateModel>({ name: STORY_CHAPTERS, defaults: createDefaults() })
@Injectable()
export class StoryChaptersState extends StoryChaptersSelectors {
  private readonly store = inject(Store);
  // Lazy, to keep the engine's services out of the initial bundle.
  private readonly animation = injectLazy(async () => (await import("./animation.service")).AnimationService);
  /**
   * Handlers wait for this even after the first load, so other actions can run in between. Read
   * chapters and positions after the wait, not before it.
   */
  private readonly chapterList = injectLazy(async () => (await import("./chapter-list.service")).ChapterListService);

  // The timeline of the chapter that the engine shows

  @Action(PlayChapterAnimation)
  async playChapterAnimation(): Promise<void> {
    (await this.animation()).replay();
  }

  @Action(PlayAnimation)
  async playAnimation(_context: Context, { play }: PlayAnimation): Promise<void> {
    const animation = await this.animation();
    if (play) animation.unpause();
    else animation.pause();
  }

  /**
   * Replaces the list only; the selection and the viewed ids stay as they are.
   */
  @Action(actions.SetChapters)
  setChapters({ patchState }: Context, { chapters }: actions.SetChapters): void {
    patchState({ chapters });
  }

  /**
   * Spreads the old camera first, so its location, rotation centre and title survive a change of
   * the action.
   */
  @Action(actions.SetChapterCameraAction)
  SetChapterCameraAction(context: Context, { chapterId, cameraAction }: actions.SetChapterCameraAction): void {
    patchChapters(context, [chapterId], ({ camera }) => ({ camera: { ...camera, action: cameraAction } }));
  }

  @Action(actions.SetChapterCameraTitle)
  setChapterCameraTitle(context: Context, { chapterId, title }: actions.SetChapterCameraTitle): void {
    patchChapters(context, [chapterId], ({ camera }) => ({ camera: { ...camera, title } }));
  }

  /**
   * Replaces the ui record as a whole: settings that the new one leaves out are gone.
   */
  @Action(actions.SetChapterUI)
  setChapterUI(context: Context, { chapterId, ui }: actions.SetChapterUI): void {
    patchChapter(context, chapterId, { ui });
  }

  @Action(actions.SetChapterInfo)
  setChapterInfo(context: Context, { chapterId, displayName }: actions.SetChapterInfo): void {
    patchChapter(context, chapterId, { displayName });
  }

  @Action(actions.SetChapterAltText)
  setChapterAltText(context: Context, { chapterId, altText }: actions.SetChapterAltText): void {
    patchChapter(context, chapterId, { altText });
  }

  @Action(actions.SetChapterLegend)
  setChapterLegend(context: Context, { chapterId, legend }: actions.SetChapterLegend): void {
    patchChapter(context, chapterId, { legend });
  }

  /**
   * A chapter without a legend starts from an empty list. The entry goes into a new array, so
   * selectors notice the change.
   */
  @Action(actions.AddToChapterLegend)
  addToChapterLegend(context: Context, action: actions.AddToChapterLegend): void {
    patchChapters(context, [action.chapterId], ({ legend = [] }) => ({ legend: [...legend, action.legend] }));
  }

  /**
   * Moves a chapter in the engine and in the state, then follows the engine's active chapter and
   * passes the new order to the quiz. With chapters a, b, c, previousIndex 0 and currentIndex 5,
   * the target is clamped to 2 and the result is b, c, a.
   */
  @Action(actions.ReorderChapters)
  async ReorderChapters(context: Context, { previousIndex, currentIndex }: actions.ReorderChapters): Promise<void> {
    const last = context.getState().chapters.length - 1;
    const to = clamp(currentIndex, 0, last);
    // Taken before the wait, while previousIndex still refers to the list that the caller saw.
    // Later only the id of this chapter is used.
    const moved = context.getState().chapters[clamp(previousIndex, 0, last)] as Chapter | undefined;
    const service = await this.chapterList();
    // Other changes may have come in between: the chapter's own place counts.
    const { chapters } = context.getState();
    const from = chapters.findIndex(({ id }) => id === moved?.id);
    // A chapter that was removed during the wait gives -1. Nothing is sent to the engine then, nor
    // when the chapter is already in its place.
    if (from < 0 || from === to) return;
    // Started but not yet awaited: waiting here would let other actions run between the engine's
    // change and the one below.
    const movedInEngine = service.moveInEngine(from, to);
    // In the same turn as the engine's list: the next move, removal or copy names positions in both.
    context.patchState({ chapters: moveArrayItem(chapters, from, to) });
    const activeId = await movedInEngine;
    if (activeId) {
      // Looked up again by id, because the list may have changed while the engine worked.
      // SelectChapter ignores a chapter that is no longer found.
      context.dispatch(new actions.SelectChapter(findChapter(context, activeId)));
      context.dispatch(new SetActiveChapter(activeId));
    }
    // Reads the ids from the state again, so the quiz gets the order as it is after the wait and
    // the selection.
    context.dispatch(new QuizActions.ReorderQuestions(context.getState().chapters.map(({ id }) => id)));
  }

  /**
   * Merges the given flags into the stored ones: reporting only the model as ready keeps what is
   * known about animation and audio.
   */
  @Action(actions.SetReadystate)
  async SetChapterReadyState(context: Context, { chapterId, readyState }: actions.SetReadystate): Promise<void> {
    patchChapters(context, [chapterId], (chapter) => ({ readyState: { ...chapter.readyState, ...readyState } }));
    // Some stored documents have cuts without the box that they refer to.
    if (readyState.model && findChapter(context, chapterId)?.clippingPlanes.enabled) {
      await this.completeClippingPlanes(context, chapterId);
    }
  }

  @Action(actions.BuildChapterVisibilityLayers)
  async BuildChapterVisibilityLayers(
    context: Context,
    { chapterId }: actions.BuildChapterVisibilityLayers,
  ): Promise<void> {
    // Loaded before the patch, whose callback needs the service at once and can't wait.
    const service = await this.chapterList();
    patchChapters(context, [chapterId], (chapter) => ({ sliderLayers: service.buildVisibilityLayers(chapter) }));
  }

  /**
   * The effects replace the former ones completely, while the properties are merged by name.
   */
  @Action(actions.SetChapterPostProcessing)
  SetChapterPostProcessing(context: Context, action: actions.SetChapterPostProcessing): void {
    patchChapters(context, [action.chapterId], ({ customData, properties }) => ({
      customData: { ...customData, postprocess: action.effects },
      properties: { ...properties, ...action.properties },
    }));
  }

  /**
   * Sets the transition under one key and keeps those under the other keys.
   */
  @Action(actions.SetChapterTransitions)
  SetChapterTransitions(context: Context, { chapterId, transition, key }: actions.SetChapterTransitions): void {
    patchChapters(context, [chapterId], ({ transitions }) => ({ transitions: { ...transitions, [key]: transition } }));
  }

  @Action(actions.SetChapterProperties)
  setChapterProperties(context: Context, action: actions.SetChapterProperties): void {
    patchChapters(context, action.chapterIds, ({ properties }) => ({
      properties: { ...properties, ...action.properties },
    }));
  }

  /**
   * Removes properties by name: {a: 1, b: 2} without "a" becomes {b: 2}. Names that a chapter
   * doesn't have are ignored.
   */
  @Action(actions.RemoveChapterProperties)
  removeChapterProperties(context: Context, action: actions.RemoveChapterProperties): void {
    patchChapters(context, action.chapterIds, ({ properties }) => {
      // An empty change, so that a chapter without properties isn't given an empty record.
      if (!properties) return {};
      const kept = Object.entries(properties).filter(([name]) => !action.properties.includes(name));
      return { properties: Object.fromEntries(kept) };
    });
  }

  @Action(actions.SetChapterTransparencyMode)
  SetChapterTransparencyMode(context: Context, action: actions.SetChapterTransparencyMode): void {
    patchChapter(context, action.chapterId, { transparencyMode: action.transparencyMode });
  }

  /**
   * Empties both recorded lists in the same update as the chapters, so the patches just applied
   * don't linger as pending ones.
   */
  @Action(actions.ApplyPatch)
  applyChapterPatch({ getState, patchState }: Context, { patches }: actions.ApplyPatch): void {
    patchState({ chapters: applyListPatches(getState().chapters, patches), patches: [], inversePatches: [] });
  }

  /**
   * Sets clips and enabled by path, which leaves a boundary in place. The boundary is filled in
   * afterwards if it is absent, and the action completes only when that is done.
   */
  @Action(actions.SetChapterClippingPlanes)
  setChapterClippingPlane(context: Context, action: actions.SetChapterClippingPlanes): Promise<void> {
    const { chapterId, clips, enabled, record } = action;
    changeFields(
      context,
      chapterId,
      [
        [["clippingPlanes", "clips"], clips],
        [["clippingPlanes", "enabled"], enabled],
      ],
      record,
    );
    return this.completeClippingPlanes(context, chapterId);
  }

  /**
   * A missing background leaves the present one, so this action can't be used to clear it.
   */
  @Action(actions.SetChapterBackground)
  setChapterBackground(context: Context, { chapterId, background }: actions.SetChapterBackground): void {
    if (background) patchChapter(context, chapterId, { background });
  }

  /**
   * The chapters all get the same background object, so treat it as immutable.
   */
  @Action(actions.SetAllChaptersBackground)
  setAllChaptersBackground({ getState, patchState }: Context, { background }: actions.SetAllChaptersBackground): void {
    patchState({ chapters: getState().chapters.map((chapter) => ({ ...chapter, background })) });
  }

  /**
   * Goes through SetChapterBackground and returns that dispatch, so this action completes together
   * with it.
   */
  @Action(actions.ResetSelectedChapterBackground)
  resetSelectedChapterBackground({ getState, dispatch }: Context) {
    return dispatch(new actions.SetChapterBackground(getState().selectedChapter ?? "", defaultBackground));
  }

  @Action(actions.SetSelectedChapterBackground)
  setSelectedChapterBackground({ getState, dispatch }: Context, action: actions.SetSelectedChapterBackground) {
    return dispatch(new actions.SetChapterBackground(getState().selectedChapter ?? "", action.background));
  }

  /**
   * The full way to select a chapter: clears the checked and selected nodes, shows the 3D scene,
   * then stores the selection with what depends on it.
   */
  @Action(actions.SelectChapter)
  selectChapter({ getState, patchState, dispatch }: Context, { chapter }: actions.SelectChapter): void {
    // Callers pass on the result of a lookup, which may be empty; the present selection then
    // stays.
    if (!chapter) return;
    dispatch([new UpdateNodesChecked(false), new UpdateNodesSelected()]);
    dispatch(new SetVisibilityOf3DScene(true));
    // Read after the dispatches above, whose handlers may have changed the state.
    const { chaptersViewed } = getState();
    patchState({
      chaptersViewed: chaptersViewed.includes(chapter.id) ? chaptersViewed : [...chaptersViewed, chapter.id],
      selectedChapter: chapter.id,
      isChapterAnimated: isChapterAnimated(chapter),
    });
  }

  /**
   * Changes only the selected id and shows the scene. Unlike SelectChapter it leaves the node
   * marks, the viewed ids and the animation flag alone, and it doesn't check that the id is in the
   * list.
   */
  @Action(actions.SelectChapterByChapterId)
  selectChapterById({ patchState, dispatch }: Context, { chapterId }: actions.SelectChapterByChapterId): void {
    dispatch(new SetVisibilityOf3DScene(true));
    patchState({ selectedChapter: chapterId });
  }

  /**
   * Puts a copy behind its source, first in the state and then in the engine. If the engine
   * doesn't take it, what was set up for the copy is removed again.
   */
  @Action(actions.DuplicateAnExistingChapter)
  async duplicateChapter(context: Context, action: actions.DuplicateAnExistingChapter): Promise<void> {
    // Created before the first wait, so that the check below covers the time the service takes to
    // load.
    const isOpen = watchOpening(this.store);
    const service = await this.chapterList();
    if (!isOpen()) return;
    const copy = service.copyChapter(action.chapter, action.chapterId, action.labelIdMap);
    service.copyThumbnail(action.chapter, copy.id);
    const { chapters } = context.getState();
    // A source at index 1 gives 2, the place right after it. A source that isn't found gives -1 +
    // 1 = 0, which is falsy, so the copy goes to the end.
    const index = chapters.findIndex(({ id }) => id === action.chapter.id) + 1 || chapters.length;
    context.patchState({ chapters: chapters.toSpliced(index, 0, copy) });
    if (await service.addToEngine(action.story.version, copy, index)) return;
    // The engine has no such chapter: keeping it here would leave the two lists out of step.
    context.patchState({ chapters: context.getState().chapters.filter(({ id }) => id !== copy.id) });
    // Labels, questions and particles are cleared under the copy's own id, which leaves those of
    // the source alone.
    context.dispatch([
      new RemoveAllChapterLabels(copy),
      new QuizActions.SetChapterQuestions(copy.id, []),
      new EngineParticlesActions.DeleteChapterLookup(copy.id),
    ]);
    service.removeThumbnail(copy.id);
  }

  /**
   * Stays on the last chapter at the end and starts at the first when nothing is selected (-1 + 1
   * = 0). In an empty list there is no chapter to pass on, and SelectChapter does nothing.
   */
  @Action(actions.NextChapter)
  nextChapter({ getState, dispatch }: Context) {
    const { chapters, selectedChapter } = getState();
    const index = chapters.findIndex(({ id }) => id === selectedChapter);
    return dispatch(new actions.SelectChapter(chapters[clamp(index + 1, 0, chapters.length - 1)]));
  }

  /**
   * The same search in the other direction: from index 0 the clamp keeps the first chapter, which
   * is then selected again.
   */
  @Action(actions.PreviousChapter)
  previousChapter({ getState, dispatch }: Context) {
    const { chapters, selectedChapter } = getState();
    const index = chapters.findIndex(({ id }) => id === selectedChapter);
    return dispatch(new actions.SelectChapter(chapters[clamp(index - 1, 0, chapters.length - 1)]));
  }

  /**
   * Takes a chapter out of the engine and the state, moves the selection if it was on that
   * chapter, and then clears its labels and questions.
   */
  @Action(actions.RemoveChapter)
  async removeChapter(context: Context, { chapter }: actions.RemoveChapter): Promise<void> {
    const service = await this.chapterList();
    const { chapters, selectedChapter } = context.getState();
    const index = chapters.findIndex(({ id }) => id === chapter.id);
    // A story keeps its last chapter.
    if (index < 0 || chapters.length === 1) return;
    // The engine gets the position, so this must use the index found in the list from which the
    // chapter is cut next.
    service.removeFromEngine(index);
    const remaining = chapters.toSpliced(index, 1);
    context.patchState({ chapters: remaining });
    if (selectedChapter === chapter.id) {
      // Selects the chapter that moved up into the gap, or the new last one. Of a, b, c, removing
      // b selects c; removing c gives min(2, 1) = 1 and selects b.
      context.dispatch(new actions.SelectChapter(remaining[Math.min(index, remaining.length - 1)]));
    }
    context.dispatch(new RemoveAllChapterLabels(chapter, false));
    // A quiz can't go to a chapter that isn't there.
    context.dispatch(new QuizActions.SetChapterQuestions(chapter.id, []));
  }

  /**
   * Replaces the whole state rather than patching it, so no field of the former story remains.
   */
  @Action(actions.StoryChapterReset)
  resetStoryChaptersState({ setState }: Context): void {
    setState(createDefaults());
  }

  @Action(actions.RecordCamera)
  RecordCamera(context: Context, { chapterId, camera: location, rotationCenter }: actions.RecordCamera): void {
    // A position without a centre turns about its look point, not about the centre of the former position.
    patchChapters(context, [chapterId], ({ camera }) => ({ camera: { ...camera, location, rotationCenter } }));
  }

  /**
   * Index and position are written together as one field, with the layers carried over, so they
   * make up a single change.
   */
  @Action(actions.SetTheCurrentVisibilityLayersIndexAndPosition)
  setChapterCurrentLayersIndexPosition(
    context: Context,
    { chapterId, index, position, record }: actions.SetTheCurrentVisibilityLayersIndexAndPosition,
  ): void {
    const moved = { ...findChapter(context, chapterId)?.sliderLayers.currentLayers, index, position };
    changeFields(context, chapterId, [[["sliderLayers", "currentLayers"], moved]], record);
  }

  /**
   * Matches groups by name. With groups A and B and a target that puts A at 2, A becomes a new
   * record and B stays the same object. Targets without a matching group are ignored.
   */
  @Action(actions.SetTheCurrentGroupLayersPosition)
  setChapterCurrentGroupLayersPosition(
    context: Context,
    { chapterId, targetGroups, record }: actions.SetTheCurrentGroupLayersPosition,
  ): void {
    const groups = findChapter(context, chapterId)?.sliderLayers.currentLayerGroups ?? [];
    // The other groups keep their records: only a group with a new one is applied to the model.
    const moved = groups.map((group) => {
      const target = targetGroups.find(({ name }) => name === group.name);
      return target ? { ...group, position: target.position } : group;
    });
    changeFields(context, chapterId, [[["sliderLayers", "currentLayerGroups"], moved]], record);
  }

  @Action(actions.SetTheMediaObject)
  setChapterMedia(context: Context, { chapterId, media }: actions.SetTheMediaObject): void {
    patchChapter(context, chapterId, { media });
  }

  /**
   * Replaces the blocks, if asked with the tickers in front. Both parts keep their own order:
   * text, ticker, image becomes ticker, text, image.
   */
  @Action(actions.SetTheContentBlocks)
  setChapterContentBlocks(context: Context, action: actions.SetTheContentBlocks): void {
    const { chapterId, contentBlocks, record, tickerFirst } = action;
    const isTicker = ({ type }: { type: ContentBlockType }) => type === ContentBlockType.Ticker;
    const blocks = tickerFirst
      ? [...contentBlocks.filter(isTicker), ...contentBlocks.filter((block) => !isTicker(block))]
      : contentBlocks;
    if (record) {
      // What was written in an open block before is a step of its own.
      const written = findChapter(context, chapterId)?.contentBlocks;
      // Writes the stored blocks back as they are, with recording on. It has to come before the
      // new blocks are written, which would replace them.
      changeFields(context, chapterId, [[["contentBlocks"], written]], true);
    }
    changeFields(context, chapterId, [[["contentBlocks"], blocks]], record);
  }

  /**
   * Adds at the end. Place matters here, because it decides between clips that overlap.
   */
  @Action(actions.AddToTimelineMapArray)
  addChapterTimelineMap(context: Context, { timelineMaps }: actions.AddToTimelineMapArray): void {
    patchTimeline(context, (clips) => [...clips, ...timelineMaps]);
  }

  /**
   * With clips a and b, an update of a gives the new a, then b. An update whose id is unknown is
   * added at the end, and of two updates with one id the later counts.
   */
  @Action(actions.UpdateTimelineMapArray)
  updateChapterTimelineMap(context: Context, { updates }: actions.UpdateTimelineMapArray): void {
    // A map keeps a clip's place, which decides which of two that overlap wins.
    patchTimeline(context, (clips) => [...new Map([...clips, ...updates].map((clip) => [clip.id, clip])).values()]);
  }

  @Action(actions.RemoveFromTimelineMapArray)
  removeFromChapterTimelineMap(context: Context, { timelineMapIds }: actions.RemoveFromTimelineMapArray): void {
    patchTimeline(context, (clips) => clips.filter(({ id }) => !timelineMapIds.includes(id)));
  }

  /**
   * Replaces the chapter's whole timeline. The selected chapter is used only when the action names
   * none.
   */
  @Action(actions.SetChapterTimelineWithDataFromTheEngine)
  setChapterTimelineMap(context: Context, action: actions.SetChapterTimelineWithDataFromTheEngine): void {
    // The user may have selected another chapter while the engine loaded this one.
    const { timelineMaps: timelineMap, chapterId = context.getState().selectedChapter } = action;
    patchChapters(context, [chapterId], () => ({ timelineMap }));
  }

  /**
   * A chapter keeps its lights in one of two forms, and the change is written in the form that it
   * already uses. A chapter with neither stays as it is.
   */
  @Action(actions.SetTheLights)
  SetChapterLights(context: Context, { chapterId, lightLibId }: actions.SetTheLights): void {
    const chapter = findChapter(context, chapterId);
    if (!chapter) return;
    if (chapter.lightLibraryId !== undefined) return patchChapter(context, chapterId, { lightLibraryId: lightLibId });
    if (!hasLegacyLights(chapter)) return;
    // The given library becomes the only one in the list; the other light settings are kept.
    patchChapters(context, [chapterId], ({ lights }) => ({ lights: { ...lights, libraries: [lightLibId] } }));
  }

  /** Gives the planes the scene's boundary, unless they have one: later changes of the scene don't move them. */
  private async completeClippingPlanes(context: Context, chapterId: string): Promise<void> {
    if (findChapter(context, chapterId)?.clippingPlanes.boundary) return;
    const boundary = (await this.chapterList()).getSceneBoundary();
    // Without a boundary from the scene the planes stay incomplete, and a later call can try
    // again.
    if (!boundary) return;
    // Spreads the planes as they are after the wait, so clips changed in the meantime aren't
    // overwritten.
    patchChapters(context, [chapterId], ({ clippingPlanes }) => ({ clippingPlanes: { ...clippingPlanes, boundary } }));
  }
}
