/*
 * Opens stories in the viewer, moves between their chapters and turns the page's requests into
 * store actions. Paging and the chapter list both lead to selectChapter, which has leaveForChapter
 * play the transition, if there is one, and dispatch the selection afterwards. Until then the
 * store still names the old chapter, and destinationId holds the one to come. A running transition
 * can be overtaken by another choice, by a quiz or by another story, so destinationId and the
 * store are looked at again once it ends. Audio that finishes loading late is checked in the same
 * way.
 */
import { Location } from "@angular/common";
import { Injectable, computed, inject, signal } from "@angular/core";
import { type CameraLocation, CameraAction, type CameraPosition } from "@app/engine/camera/camera.records";
import { CameraService } from "@app/engine/camera/camera.service";
import { mayTakeFocus } from "@app/core/util/may-take-focus";
import { SetCamera, SetChapterCameraPosition } from "@app/engine/camera/engine-camera.actions";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { SetActiveChapter, UpdateNodesChecked } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { PlayAnimation, PlayChapterFromStart, SetGraph, SetPlaythroughEnabled } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { PositionsService } from "@app/stage/positions.service";
import { SceneService } from "@app/engine/scene/scene.service";
import { QuizState } from "@app/story/quiz/quiz.state";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { ExportType } from "@app/core/environment/environment.types";
import type { LogoConfig } from "@app/core/environment/logo-config";
import { type ModelIdParams, getModelIdFromParams, getModelKind, normalizeModelId } from "@app/core/util/model-id";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { ModelOpener } from "@app/bookmarks/model-opener.service";
import type { Chapter } from "@app/story/chapters/chapter";
import { RemoveContextLabel } from "@app/story/labels/labels.actions";
import type { NodeInfoSource } from "@app/core/records/node-info-source";
import { SelectChapter } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { LoadCurrentStory, LoadFail, ReorderLoadChunks } from "@app/story/open/story.actions";
import { StoryState } from "@app/story/open/story.state";
import { UndoService } from "@app/story/undo/undo.service";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { MediaService } from "@app/media/media.service";
import { Store } from "@ngxs/store";
import { SetHeaderLogos, SetViewLogos } from "@app/core/environment/app-config.actions";
import { MediaState } from "./media.state";
import { TransitionService } from "../transition.service";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewState } from "./view.state";

/**
 * What normalizeQueryParams makes of the URL's parameters; the fields match the arguments of
 * initStory.
 */
export interface StoryAddress {
  id: string;
  type: ExportType;
  /**
   * Undefined when the URL names no language.
   */
  lang: string | undefined;
}

/** Sent once a session when somebody finds out how to change chapters. */
const DISCOVERED_CHAPTER_NAV = "Discovered Chapter Nav";

/** Time for the new chapter's title to be drawn, in milliseconds. */
const TITLE_FOCUS_DELAY = 200;

/** Opens stories and moves between their chapters. */
@Injectable({ providedIn: "root" })
export class ViewStoryController {
  private readonly store = inject(Store);
  private readonly undoService = inject(UndoService);
  private readonly location = inject(Location);
  private readonly transitionService = inject(TransitionService);
  private readonly mediaService = inject(MediaService);
  private readonly sceneService = inject(SceneService);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly cameraService = inject(CameraService);
  private readonly positionsService = inject(PositionsService);
  private readonly opener = inject(ModelOpener);

  /** The chapter to which a transition plays. */
  private readonly destinationId = signal<string | undefined>(undefined);
  private readonly chapterIds = this.store.selectSignal(StoryChaptersSelectors.getStoryChapterIds);
  private readonly selectedIndex = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterIndex);

  /** Of the chapter that is coming, while a transition plays. */
  readonly chapterIndex = computed(() => {
    const destinationId = this.destinationId();
    // A destination that the current list doesn't contain gives -1, from which nextChapter would
    // go to index 0.
    return destinationId === undefined ? this.selectedIndex() : this.chapterIds().indexOf(destinationId);
  });

  /**
   * An empty id goes straight to LoadFail and never reaches the opener. The running transition is
   * cancelled first, since it would otherwise end in the middle of the new story.
   */
  initStory(id: string, type: ExportType, lang?: string): void {
    this.cancelStory();
    if (id) this.opener.open(new LoadCurrentStory(id, type, lang, id === "preview"));
    else this.store.dispatch(new LoadFail(id, type));
  }

  /**
   * Stops a pending chapter change without touching its promise: when the transition ends,
   * leaveForChapter finds another destination than its own and returns without selecting anything.
   */
  cancelStory(): void {
    // Its fade would cover the next story.
    if (this.isChangingChapter()) this.transitionService.endFade();
    // Has to follow the check above, because isChangingChapter reads this very signal and the fade
    // would then never be ended.
    this.destinationId.set(undefined);
  }

  normalizeQueryParams(params: ModelIdParams & { lang?: string }): StoryAddress {
    // Each kind other than "module" is treated as a bookmark.
    const type = getModelKind(params) === "module" ? ExportType.Module : ExportType.Bookmark;
    // A parameter that is repeated in the URL can arrive as an array in spite of its declared
    // type. Wrapping and flattening takes the first: "de" and ["de", "fr"] both give "de", and a
    // missing one gives undefined.
    return { id: getModelIdFromParams(params), type, lang: [params.lang].flat()[0] };
  }

  /** Writes the normalized id into the URL without navigating. */
  sanitizeRouteId(id: string): string {
    const clean = normalizeModelId(id);
    // The query is replaced as a whole, so other parameters disappear from the address. Slashes
    // are restored after encoding: a clean id of "a/b c" becomes ?id=a/b%20c.
    this.location.replaceState("view", `?id=${encodeURIComponent(clean).replaceAll("%2F", "/")}`);
    return clean;
  }

  /**
   * The source is both the event's name and its property here, whereas the two paging methods
   * share one event name.
   */
  firstChapter(source: string): void {
    this.trackNavigation(source, source);
    this.selectChapterAt(0);
  }

  /**
   * Counts from chapterIndex, which during a transition is already the coming chapter. Two quick
   * calls at index 2 therefore lead to index 4 instead of asking for 3 twice. After the last
   * chapter nothing happens.
   */
  nextChapter(source: string): void {
    this.trackNavigation(DISCOVERED_CHAPTER_NAV, source);
    this.selectChapterAt(this.chapterIndex() + 1);
  }

  /**
   * At index 0 this asks for index -1, which selectChapterAt ignores.
   */
  previousChapter(source: string): void {
    this.trackNavigation(DISCOVERED_CHAPTER_NAV, source);
    this.selectChapterAt(this.chapterIndex() - 1);
  }

  /** Whether a transition plays that leads to another chapter. */
  isChangingChapter(): boolean {
    return this.destinationId() !== undefined;
  }

  /** Plays what lies between the two chapters, then shows the new one. A quiz decides itself which chapter shows. */
  async selectChapter(chapter: Chapter): Promise<void> {
    // In quiz mode neither the transition nor the selection runs; only the focus below is still
    // moved.
    if (!this.store.selectSnapshot(QuizState.getQuizModeActive)) await this.leaveForChapter(chapter);
    // The delay starts when the change is over, not when it was asked for. Whether focus may be
    // taken is decided as the timer fires, since the user may have gone elsewhere by then.
    setTimeout(() => {
      if (mayTakeFocus()) document.querySelector<HTMLElement>("#chapter-title button")?.focus();
    }, TITLE_FOCUS_DELAY);
  }

  /** Narration that is still loading doesn't play once its chapter was left. */
  async playChapterAudio(force = false): Promise<void> {
    const lang = this.store.selectSnapshot(ViewState.getViewLanguage);
    const chapter = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter);
    // Comes before the check for a chapter, so that audio also stops when nothing is selected.
    this.mediaService.stopAllAudio();
    if (!chapter) return;
    // A failed load becomes null and ends quietly in the return below.
    const player = await this.mediaService.getChapterAudioPlayer(chapter, lang, force).catch(() => null);
    // Read after the wait, because autoplay may have been switched off and the chapter changed
    // while the narration loaded. Forcing overrides the autoplay setting but not the check of the
    // chapter.
    const isWanted = force || this.store.selectSnapshot(MediaState.getAutoplayAudio);
    const isCurrent = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId) === chapter.id;
    if (!player || !isWanted || !isCurrent) return;
    void this.mediaService.playAudio(chapter.id, this.store.selectSnapshot(MediaState.getAudioMuted));
  }

  playChapterFromStart(): void {
    this.store.dispatch(new PlayChapterFromStart());
  }

  /** Moves the camera to where the user left this chapter, else to its starting position. */
  applyChapterCamera({ id, camera }: Chapter): void {
    if (!this.store.selectSnapshot(EngineCameraState.getChapterCameraEnabled)) return;
    const left = this.store.selectSnapshot(EngineCameraState.getChapterCameraPositions).get(id);
    // The remembered position replaces the chapter's own as a whole, so location and rotation
    // center come from the same source. With neither there is no location, and the camera stays
    // put.
    const { location, rotationCenter }: Partial<CameraPosition> = left ?? camera ?? {};
    if (!location) return;
    // The chapter's own camera decides whether to fly, even when the target is the remembered
    // position.
    const isFlight = camera?.action === CameraAction.FlyTo;
    this.store.dispatch(new SetCamera(location, isFlight, undefined, rotationCenter));
  }

  applyChapterScenegraph({ id, availableObjects }: Chapter): void {
    const viewGraphMetadata = this.store.selectSnapshot(EngineSelectors.getViewGraphMetadata);
    const graph = this.sceneService.createViewGraph({ availableObjects, viewGraphMetadata });
    // The graph is set ahead of the active chapter, so that the new id isn't announced while the
    // earlier graph is still in place.
    this.store.dispatch(new SetGraph(graph));
    this.store.dispatch(new SetActiveChapter(id));
  }

  /**
   * Goes to the chapter's own camera and, unlike applyChapterCamera, doesn't consult the position
   * where the user left it.
   */
  resetCamera(): void {
    const location = this.getChapterLocation();
    if (location) this.store.dispatch(new SetCamera(location));
  }

  resetChapter(): void {
    this.resetCamera();
    // Not awaited, so the two dispatches below don't wait until everything is undone.
    void this.undoService.undoAll();
    this.store.dispatch(new UpdateNodesChecked(false));
    this.store.dispatch(new RemoveContextLabel());
  }

  /**
   * Without an argument the present setting is inverted; the default is worked out anew at each
   * call.
   */
  toggleAutoplay(autoplay = !this.store.selectSnapshot(ViewState.getAutoplay)): void {
    this.store.dispatch(new ViewActions.SetAutoplay(autoplay));
  }

  toggleAnimation(): void {
    this.store.dispatch(new PlayAnimation(!this.store.selectSnapshot(EngineSelectors.getAnimationPlaying)));
  }

  togglePlaythrough(enabled: boolean, forceAudio?: boolean): void {
    this.store.dispatch(new SetPlaythroughEnabled(enabled));
    // Leaving forceAudio out keeps the present setting, while false switches it off.
    if (forceAudio !== undefined) this.store.dispatch(new ViewActions.SetForceAudio(forceAudio));
  }

  /**
   * The default stands in for undefined only; an empty string would be passed on as it is.
   */
  setViewLanguage(lang = "en"): void {
    this.store.dispatch(new ViewActions.SetViewLanguage(lang));
  }

  setAnatomyDescriptionFallback(fallback: NodeInfoSource): void {
    this.store.dispatch(new ViewActions.SetNodeInfoConfig(fallback));
  }

  setViewLogos(logoConfig: LogoConfig): void {
    this.store.dispatch(new SetViewLogos(logoConfig));
  }

  setHeaderLogos(logoConfig: LogoConfig): void {
    this.store.dispatch(new SetHeaderLogos(logoConfig));
  }

  openInNewTab(): void {
    // With noopener the new page gets no window.opener reference to this one.
    window.open(window.location.href, "_blank", "noopener");
  }

  private getChapterLocation(): CameraLocation | undefined {
    return this.store.selectSnapshot(StoryChaptersSelectors.getChapterCamera);
  }

  private selectChapterAt(index: number): void {
    const chapter = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters)[index];
    // An index outside the list yields undefined, so callers needn't check their bounds.
    if (chapter) void this.selectChapter(chapter);
  }

  /** A chapter chosen while a transition plays takes the place of the one that was to follow. */
  private async leaveForChapter(chapter: Chapter): Promise<void> {
    // Choosing the coming chapter again must not restart its transition.
    if (this.destinationId() === chapter.id) return;
    // Read before destinationId is set below; afterwards it would be true for this very change.
    const isUnderWay = this.isChangingChapter();
    // While a transition plays this is still the chapter from which it started, as the selection
    // follows only at the end.
    const leftId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    const chapters = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    const wantsStillness = this.store.selectSnapshot(ReducedMotionState.getPrefersReducedMotion);
    // Reduced motion takes the same path as two chapters without a transition: null leads straight
    // to the selection.
    const transition = wantsStillness
      ? null
      : this.transitionService.searchChapterTransitions(leftId ?? "", chapter.id, chapters);
    this.trackNavigation(DISCOVERED_CHAPTER_NAV, "Chapter List");
    // Only the first departure remembers the camera. Once a transition is under way, the camera's
    // position is no longer one that the user chose.
    if (isUnderWay) this.transitionService.endFade();
    else if (leftId) this.rememberCamera(leftId);
    // This also dismisses an earlier call that still waits. If B is on its way and C is chosen,
    // B's call later finds C here and gives up. Without a transition nothing has to be marked,
    // since the selection follows without a wait.
    this.destinationId.set(transition ? chapter.id : undefined);
    // The engine still shows the chapter, so nothing else would take the camera back from the transition.
    if (isUnderWay && chapter.id === leftId) this.applyChapterCamera(chapter);
    if (transition) {
      const opening = this.store.selectSnapshot(StoryState.getOpening);
      await this.transitionService.doTransition(transition);
      // Whoever changed the destination owns it now, so it must not be cleared here.
      if (this.destinationId() !== chapter.id) return;
      // Cleared before the checks below, or a return from them would leave the change marked as
      // under way.
      this.destinationId.set(undefined);
      // Meanwhile a quiz may have started, an embedding page may have chosen a chapter, or another story with the same
      // chapter ids may have opened.
      const isSameStory = opening === this.store.selectSnapshot(StoryState.getOpening);
      const isStillLeft = leftId === this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
      if (!isSameStory || !isStillLeft || this.store.selectSnapshot(QuizState.getQuizModeActive)) return;
    }
    // Applies without a transition too: a chapter that isn't in the open story's list is dropped
    // silently.
    const isOpen = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapterIds).includes(chapter.id);
    if (!isOpen) return;
    // Back from a chapter that never showed: the engine has nothing to change, so the camera would stay where it is.
    const isReturn = chapter.id !== leftId && this.isShown(chapter.id);
    // Loading is reordered ahead of the selection. Whether this is a return was settled before,
    // since the selection may change what the engine shows.
    this.store.dispatch([new ReorderLoadChunks(chapter.id), new SelectChapter(chapter)]);
    if (isReturn) this.applyChapterCamera(chapter);
  }

  /**
   * Asks the engine, not the story: a selected chapter may not have reached the scene yet.
   */
  private isShown(chapterId: string): boolean {
    return this.store.selectSnapshot(EngineSelectors.getChapter) === chapterId;
  }

  /**
   * A chapter that was skipped before the camera arrived keeps the position that it had. So does one that is left from a
   * label's close-up, which would end with the label.
   */
  private rememberCamera(chapterId: string): void {
    const isZoomed = this.store.selectSnapshot(EngineCameraState.getZoomed);
    const isRevealing = !!this.store.selectSnapshot(EngineNodesState.getRevealedIds);
    // Each of these conditions keeps the entry that is already there. If there is none,
    // applyChapterCamera later falls back to the chapter's own camera.
    if (!this.isShown(chapterId) || this.cameraService.isFlying || isZoomed || isRevealing) return;
    this.store.dispatch(new SetChapterCameraPosition(chapterId, this.positionsService.getCamera()));
  }

  private trackNavigation(event: string, source: string): void {
    const breakpoint = this.store.selectSnapshot(BreakpointState.getHorizontalBreakpointLabel);
    this.analytics.trackOncePerSession(event, { source, breakpoint });
  }
}
