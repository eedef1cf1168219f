/*
 * Runs the viewer's screen from arrival to departure. Construction resets the scene and parts of
 * the store, the first render starts the story and the observers, and destruction cancels the
 * story and clears shared state. The query parameters say which model to show: a changed id or
 * language swaps the story in place, without building the page anew. Work such as layout, loading
 * and playthrough lies in behaviours provided per page and started from here, while settings and
 * open windows go through the store.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { Component, DestroyRef, type ElementRef, afterNextRender, inject, signal, viewChild } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { ActivatedRoute, type Params } from "@angular/router";
import { SetShowUnavailableNodes } from "@app/engine/engine-config.actions";
import { ResetProgress } from "@app/engine/loading/engine-progress.actions";
import { SetAutoplay, SetDisplayOf3DScene, SetPlaythroughEnabled, ToggleProgressBar } from "@app/engine/engine.actions";
import { EngineService } from "@app/engine/engine.service";
import { FirstPictureService } from "@app/engine/loading/first-picture.service";
import { EngineHostComponent } from "@app/stage/host/engine-host.component";
import { LegacyVisibilityLayersService } from "@app/stage/layers/legacy-visibility-layers.service";
import { VisibilityLayersService } from "@app/stage/layers/visibility-layers.service";
import { XRActions } from "@app/engine/xr/xr.actions";
import { XrState } from "@app/engine/xr/xr.state";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizService } from "@app/quiz/quiz.service";
import { QuizState } from "@app/story/quiz/quiz.state";
import type { ModelIdParams } from "@app/core/util/model-id";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { RemoveContextLabel, SetDraggable } from "@app/story/labels/labels.actions";
import { BuildStorySuccess } from "@app/story/open/story.actions";
import { CleanupService } from "@app/stage/cleanup.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { FlagApplicationDirective } from "@app/ui/flag-application.directive";
import { IconComponent } from "@app/ui/icon.component";
import { NativePlatform } from "@app/ui/native-platform";
import { MissingPartDirective } from "@app/ui/missing-part.directive";
import { PillboxButtonComponent } from "@app/ui/buttons/pillbox-button.component";
import { PillboxComponent, PillboxDividerComponent } from "@app/ui/buttons/pillbox.component";
import { EnginePlayComponent } from "../panels/playback/engine-play.component";
import { MediaService } from "@app/media/media.service";
import { TreeReset } from "../panels/tree/tree.actions";
import { TreeDisplayMode } from "../panels/tree/tree.records";
import { ViewColumnComponent } from "../panels/info/view-column.component";
import { ViewColumnContainerComponent } from "../panels/info/view-column-container.component";
import { ViewColumnToggleComponent } from "../panels/info/view-column-toggle.component";
import { ViewContentWarningComponent } from "./view-content-warning.component";
import { ViewDrawerComponent } from "../panels/info/view-drawer.component";
import { ViewDrawerToggleComponent } from "../panels/info/view-drawer-toggle.component";
import { ViewTourComponent } from "../panels/tour/view-tour.component";
import { ViewWhiteboardComponent } from "../panels/whiteboard/view-whiteboard.component";
import { ViewXrButtonComponent } from "@app/engine/xr/view-xr-button.component";
import { ViewZonesComponent } from "./view-zones.component";
import { XrLoaderSummaryComponent } from "../panels/xr/xr-loader-summary.component";
import { XrOverlayComponent } from "../panels/xr/xr-overlay.component";
import { Actions, Store, ofActionCompleted } from "@ngxs/store";
import { combineLatest, distinctUntilChanged, filter, map, skip, skipWhile, take } from "rxjs";
import { ChapterReactions } from "./behaviours/chapter-reactions";
import { DeviceWatcher } from "./behaviours/device-watcher";
import { injectFollow } from "@app/core/events/follow";
import { InterfaceWatcher } from "./behaviours/interface-watcher";
import { LabelsCollapse } from "./behaviours/labels-collapse";
import { LoadWatcher } from "./behaviours/load-watcher";
import { PageGeometry } from "./behaviours/page-geometry";
import { PlaythroughDirector } from "./behaviours/playthrough-director";
import { QuizExit } from "./behaviours/quiz-exit";
import { ToolsFadeout } from "./behaviours/tools-fadeout";
import { TroubleWatcher } from "./behaviours/trouble-watcher";
import { UsageEvents } from "./behaviours/usage-events";
import { ViewerKeys } from "./behaviours/viewer-keys";
import { AudioMuteComponent } from "../panels/playback/audio-mute.component";
import { EngineCameraBarComponent } from "./controls/engine-camera-bar.component";
import { Fullscreen } from "./controls/fullscreen";
import { Iphone12WarningComponent } from "./iphone12-warning.component";
import { ButtonLoaderComponent, HandLoaderComponent, PlayLoaderComponent } from "./loader/loader-faces.component";
import { MediaBarComponent } from "../panels/playback/media-bar.component";
import { PreventFadeoutDirective } from "./controls/prevent-fadeout.directive";
import { SummaryLoaderComponent } from "./loader/summary-loader.component";
import { ViewFullscreenComponent } from "./controls/view-fullscreen.component";
import { ViewLoaderComponent } from "./loader/view-loader.component";
import { ViewLogoComponent } from "./controls/view-logo.component";
import { ViewOndemandComponent } from "./loader/view-ondemand.component";
import { ViewPageDisplay } from "./view-page-display";
import { ViewPrintComponent } from "./controls/view-print.component";
import { ViewToolbarComponent } from "./controls/view-toolbar.component";
import { ViewUndoComponent } from "./controls/view-undo.component";
import { ViewVisibilityLayersComponent } from "./layers/view-visibility-layers.component";
import { MediaActions } from "@app/media/media.actions";
import { ViewProgressComponent } from "./loader/view-progress.component";
import { ViewSearchComponent } from "../panels/tree/view-search.component";
import { ViewTitleOnlyComponent } from "./controls/view-title-only.component";
import { closeOnBack } from "@app/core/view/cover-history";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { LoaderTemplate } from "@app/core/view/view-ui.records";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewActions } from "@app/core/view/view.actions";
import { InteractType, ViewWindow, XRMode } from "@app/core/view/view.records";
import type { StoryAddress } from "./state/view-story.controller";
import { ViewService } from "./state/view.service";
import { ViewState } from "./state/view.state";

/** The viewer's screen: the 3D view with everything around it. */
@Component({
  selector: "app-view-page",
  imports: [
    AudioMuteComponent,
    ButtonComponent,
    ButtonLoaderComponent,
    EngineCameraBarComponent,
    EngineHostComponent,
    EnginePlayComponent,
    FlagApplicationDirective,
    HandLoaderComponent,
    IconComponent,
    Iphone12WarningComponent,
    MatTooltip,
    MediaBarComponent,
    MissingPartDirective,
    PillboxButtonComponent,
    PillboxComponent,
    PillboxDividerComponent,
    PlayLoaderComponent,
    PreventFadeoutDirective,
    SummaryLoaderComponent,
    ViewColumnComponent,
    ViewColumnContainerComponent,
    ViewColumnToggleComponent,
    ViewContentWarningComponent,
    ViewDrawerComponent,
    ViewDrawerToggleComponent,
    ViewFullscreenComponent,
    ViewLoaderComponent,
    ViewLogoComponent,
    ViewOndemandComponent,
    ViewPrintComponent,
    ViewProgressComponent,
    ViewSearchComponent,
    ViewTitleOnlyComponent,
    ViewTourComponent,
    ViewWhiteboardComponent,
    ViewXrButtonComponent,
    XrLoaderSummaryComponent,
    XrOverlayComponent,
    ViewToolbarComponent,
    ViewUndoComponent,
    ViewVisibilityLayersComponent,
    ViewZonesComponent,
  ],
  providers: [
    ChapterReactions,
    DeviceWatcher,
    InterfaceWatcher,
    LabelsCollapse,
    LoadWatcher,
    PageGeometry,
    PlaythroughDirector,
    QuizExit,
    ToolsFadeout,
    TroubleWatcher,
    UsageEvents,
    ViewerKeys,
    ViewPageDisplay,
  ],
  templateUrl: "./view-page.component.html",
  styleUrl: "./view-page.component.css",
})
export class ViewPageComponent {
  private readonly store = inject(Store);
  protected readonly display = inject(ViewPageDisplay);
  protected readonly geometry = inject(PageGeometry);
  private readonly actions = inject(Actions);
  private readonly announcer = inject(LiveAnnouncer);
  /**
   * Not among this component's providers, so the instance comes from an injector outside the page.
   * What the page changes in it has to be put back by hand in end().
   */
  private readonly viewService = inject(ViewService);
  private readonly viewQuizService = inject(QuizService);
  private readonly cleanupService = inject(CleanupService);
  private readonly mediaService = inject(MediaService);
  private readonly visibilityLayersService = inject(VisibilityLayersService);
  private readonly legacyVisibilityLayersService = inject(LegacyVisibilityLayersService);
  /**
   * Provided by the component itself, as are the other behaviours in its providers list: each page
   * gets its own instances, and Angular destroys them along with it.
   */
  private readonly chapterReactions = inject(ChapterReactions);
  private readonly deviceWatcher = inject(DeviceWatcher);
  private readonly interfaceWatcher = inject(InterfaceWatcher);
  private readonly labelsCollapse = inject(LabelsCollapse);
  private readonly engineService = inject(EngineService);
  private readonly loadWatcher = inject(LoadWatcher);
  private readonly playthrough = inject(PlaythroughDirector);
  private readonly quizExit = inject(QuizExit);
  private readonly toolsFadeout = inject(ToolsFadeout);
  private readonly usageEvents = inject(UsageEvents);
  private readonly keys = inject(ViewerKeys);
  protected readonly trouble = inject(TroubleWatcher);
  /**
   * Obtained in a field initializer because injection works only while the component is being
   * built; the methods that use it run later.
   */
  private readonly follow = injectFollow();

  /**
   * Required queries throw when read before the view exists, so these two elements are first
   * touched in startObservers(), after rendering.
   */
  private readonly page = viewChild.required<ElementRef<HTMLElement>>("page");
  private readonly canvasArea = viewChild.required<ElementRef<HTMLElement>>("canvasArea");

  private readonly route = inject(ActivatedRoute);
  /**
   * Field initializers run from top to bottom: readAddress() uses viewService, so that field and
   * route must stay above this one.
   */
  private readonly firstAddress = this.readAddress(this.route.snapshot.queryParams);
  protected readonly contentId = signal(this.firstAddress.id);
  protected readonly contentType = signal(this.firstAddress.type);
  /**
   * A plain field, unlike id and type, which are signals the template can read. It serves as the
   * language to load and as the value a new address is compared with.
   */
  private contentLang = this.firstAddress.lang;

  protected readonly chapterLoadProgress = this.loadWatcher.chapterLoadProgress;
  protected readonly hasArrived = inject(FirstPictureService).isPast;
  protected readonly showZones = this.toolsFadeout.showZones;
  protected readonly focusOrigin = this.toolsFadeout.focusOrigin;
  /**
   * A template can reach only members of its component, so the enums are handed on as fields.
   */
  protected readonly ViewWindow = ViewWindow;
  protected readonly InteractType = InteractType;
  protected readonly XRMode = XRMode;
  protected readonly allNatives = NativePlatform.All;

  /**
   * Does what needs no rendered elements. Whatever depends on the page's elements waits for
   * start().
   */
  constructor() {
    this.loadWatcher.watchEngine();
    this.loadWatcher.resetScene();
    // Only the exact text "true" turns XR on; a missing parameter or "1" turns it off. It is read
    // once from the snapshot, so a later change of the parameter has no effect here.
    const isXR = this.route.snapshot.queryParamMap.get("xr") === "true";
    this.store.dispatch(new XRActions.SetEnabled(isXR));
    this.store.dispatch(new TreeReset("view"));
    this.usageEvents.watchFirstClick();
    // The callback runs once, after the page and canvas elements have been rendered, and in the
    // browser only.
    afterNextRender(() => this.start());
    inject(DestroyRef).onDestroy(() => this.end());
    // In a narrow window these panels cover the model.
    closeOnBack(
      () => this.handleToggleSearch(false),
      () => this.display.isSmall() && this.display.isSearchOpen(),
    );
    // The handler can close the layers but not open them, so it suits a step back without an
    // argument.
    closeOnBack(
      () => this.handleToggleLayers(),
      () => this.display.isSmall() && this.display.isLayersOpen(),
    );
  }

  /**
   * Runs once per page. Moving on to another model goes through changeStory(), which repeats only
   * the language, loader and story steps, so the observers started here have to cope with a change
   * of story.
   */
  private start(): void {
    this.viewService.setViewLanguage(this.contentLang);
    this.loadWatcher.initLoadProgressObserver();
    this.loadStory();
    this.store.dispatch(new SetDraggable({ tag: true, pin: false }));
    this.store.dispatch(new SetAutoplay(true));
    this.openLoader();
    void this.announcer.announce($localize`Loading`, "polite");
    this.startPlaythroughWhenOffered();
    this.startObservers();
    this.usageEvents.initVendorAnalyticsEvents();
    this.store.dispatch(new SetShowUnavailableNodes(false));
    // The router's stream repeats its current value to a new subscriber. That first value is the
    // address loadStory() has already taken, so it is skipped and only later navigation counts.
    this.follow(this.route.queryParams.pipe(skip(1)), (params) => this.changeStory(this.readAddress(params)));
  }

  private readAddress(params: Params): StoryAddress {
    return this.viewService.normalizeQueryParams(params as ModelIdParams);
  }

  /** The page stays when a link leads from one model to another. */
  private changeStory({ id, type, lang }: StoryAddress): void {
    // A query change that leaves id and language alone, such as one to xr, ends here and does not
    // tear down the running scene.
    if (id === this.contentId() && lang === this.contentLang) return;
    // The new address is stored before anything is loaded, because loadStory() takes no arguments
    // and reads these fields.
    this.contentId.set(id);
    this.contentType.set(type);
    this.contentLang = lang;
    // The old model's quiz, tutorial, whiteboard and narration are closed before its scene and
    // story are cleared. All of this comes before loadStory(), so that the clearing cannot hit the
    // new story.
    this.viewQuizService.exitQuiz();
    this.viewService.toggleTutorial(false);
    this.viewService.toggleWhiteboard(false);
    this.removeNarration();
    this.cleanupService.resetScene();
    this.engineService.clearStory();
    this.loadWatcher.resetScene();
    this.geometry.refreshLayout();
    this.viewService.setViewLanguage(lang);
    this.openLoader();
    this.loadStory();
  }

  /**
   * Starts the story once the on-demand state is off. The store emits its current value on
   * subscription, so a model that isn't on demand has nothing to wait for; otherwise the wait
   * lasts until handleMissingWindow() or another part turns the state off. Taking one value keeps
   * later changes of that state from starting the story again.
   */
  private loadStory(): void {
    const isWanted = this.store.select(ViewState.getOnDemand).pipe(
      filter((onDemand) => !onDemand),
      take(1),
    );
    // The address is read when the wait ends, not when it begins.
    this.follow(isWanted, () => this.viewService.initStory(this.contentId(), this.contentType(), this.contentLang));
  }

  /**
   * Chooses what to show while loading: the XR loader, the ordinary loader or no window. The two
   * windows exclude each other here, and XR comes first.
   */
  private openLoader(): void {
    const ui = this.store.selectSnapshot(ViewUIState.getUI);
    const template = ui.loader?.template;
    // Dispatched in each case, so a bar left on from the previous model goes off when the template
    // is another one. With the Bar template both the bar and the loader window are turned on.
    this.store.dispatch(new ToggleProgressBar(template === LoaderTemplate.Bar));
    // A missing xrLoader entry counts as wanted: undefined differs from XRMode.None. With XR
    // enabled and no such entry, the XR loader opens; only an explicit None falls through to the
    // ordinary loader.
    const startsXR = this.store.selectSnapshot(XrState.getXREnabled) && ui.xrLoader?.template !== XRMode.None;
    if (startsXR) this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.XRLoader, true));
    else if (template !== LoaderTemplate.None) {
      // The same holds here: without a loader entry the template is undefined, which is not None,
      // so the window opens.
      this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.Loader, true));
    }
  }

  /**
   * Leaves the playthrough setting alone until the interface first offers it, then follows each
   * change. Entries that read missing, off, on, on, off become false, true, false after mapping
   * and removing repeats; the leading false is skipped, so true and then false are dispatched.
   */
  private startPlaythroughWhenOffered(): void {
    const offered = this.store.select(ViewUIState.getUIEntry(ViewUIElement.Playthrough)).pipe(
      map((entry) => !!entry?.enable),
      distinctUntilChanged(),
      skipWhile((isOffered) => !isOffered),
    );
    this.follow(offered, (isOffered) => this.store.dispatch(new SetPlaythroughEnabled(isOffered)));
  }

  private startObservers(): void {
    // Geometry, the interface watcher and the trouble watcher all work on this one element.
    const canvasArea = this.canvasArea().nativeElement;
    this.deviceWatcher.checkCapabilities();
    this.geometry.initSizeObservers(this.page().nativeElement, canvasArea);
    this.geometry.initHeaderObserver();
    this.geometry.initPaperSize();
    this.interfaceWatcher.initViewUIObserver(canvasArea);
    this.interfaceWatcher.initUIObserver();
    this.playthrough.initPlaythroughObserver();
    this.interfaceWatcher.initWindowObserver();
    this.deviceWatcher.initMobileNav();
    this.labelsCollapse.initResponsiveLabels();
    this.chapterReactions.initNodeObserver();
    this.chapterReactions.initLabelObserver();
    // The chapter observer doesn't know the playthrough; this callback joins the two behaviours,
    // so each chapter it reports is passed on.
    this.chapterReactions.initChapterObserver((chapter) => this.playthrough.enterChapter(chapter));
    this.chapterReactions.initChapterAudioPlayer();
    this.toolsFadeout.initToolsFadeout();
    this.chapterReactions.initAccessibility();
    this.initQuizStateListener();
    this.quizExit.watchQuiz();
    this.initVisibilityLayers();
    this.trouble.start(canvasArea);
  }

  /**
   * Both services come from outside the page and may outlive it, so what starts here is ended by
   * destroyVisibilityLayers(). A service added to one method belongs in the other too.
   */
  private initVisibilityLayers(): void {
    this.visibilityLayersService.initObservables();
    this.legacyVisibilityLayersService.initObservables();
  }

  private destroyVisibilityLayers(): void {
    this.visibilityLayersService.destroyObservables();
    this.legacyVisibilityLayersService.destroyObservables();
  }

  /** A model that was saved as content alone has its quiz switched off. */
  private initQuizStateListener(): void {
    // Nothing comes through until a story has been built after this point and a view mode has been
    // read, as the action stream doesn't replay. From then on either one, a new story or another
    // view mode, sets the quiz again.
    const sources = combineLatest([
      this.actions.pipe(ofActionCompleted(BuildStorySuccess)),
      this.store.select(BookmarksSelectors.getSelectedBookmarkViewMode),
    ]);
    this.follow(sources, ([, viewMode]) => {
      if (!viewMode) return;
      // Taken as a snapshot, not as a third source: the dispatch below changes these settings and
      // could otherwise set off this handler again.
      const settings = this.store.selectSnapshot(QuizState.getQuizSettings);
      // Works both ways: Content gives false, any other mode gives true. As enabled follows the
      // spread, it replaces the value in the settings, while the other settings are kept.
      const enabled = viewMode !== BookmarkViewMode.Content;
      this.store.dispatch(new QuizActions.SetQuizSettings({ ...settings, enabled }));
    });
  }

  /**
   * Undoes what the page did to state that lives on after it. The story is cancelled first, ahead
   * of the resets that follow.
   */
  private end(): void {
    this.viewService.cancelStory();
    this.store.dispatch(new SetDisplayOf3DScene(false));
    this.store.dispatch(new ResetProgress());
    this.store.dispatch(new RemoveContextLabel());
    // Leaving fullscreen is asynchronous; nothing below depends on it, so the result isn't
    // awaited.
    if (Fullscreen.isFullscreen()) void Fullscreen.exitFullscreen();
    this.viewQuizService.exitQuiz();
    // Labels are turned on whatever their state was, so the next page doesn't inherit hidden ones.
    this.viewService.toggleLabels(true);
    this.keys.unbindKeyboard();
    this.removeNarration();
    this.store.dispatch(new MediaActions.ResetAudio());
    this.destroyVisibilityLayers();
  }

  /** Players are known by their chapters' ids, which the next model may have too. */
  private removeNarration(): void {
    // Serves both ways of leaving a story: changeStory(), where the page stays, and end(), where
    // it goes.
    this.mediaService.stopAllAudio();
    this.mediaService.removeAllAudioPlayers();
  }

  /**
   * Public because it is meant for a caller outside the class. The quiz decides, and the answer
   * may be a promise, so the caller has to wait for it before leaving.
   */
  canDeactivate(): boolean | Promise<boolean> {
    return this.quizExit.mayLeavePage();
  }

  /**
   * Reloads the whole document, so everything held in memory is built again, unlike changeStory(),
   * which keeps the page.
   */
  protected handleTryAgain(): void {
    window.location.reload();
  }

  protected handleQuizClick(): void {
    this.viewQuizService.startQuiz();
  }

  protected handleExitQuiz(): void {
    this.viewQuizService.exitQuiz();
  }

  protected handleToggleSearch(show: boolean): void {
    this.viewService.toggleSearch(TreeDisplayMode.Tree, show);
  }

  /**
   * Passes false each time, so a second call leaves the layers closed.
   */
  protected handleToggleLayers(): void {
    this.viewService.toggleLayers(false);
  }

  /** A model that loads on demand loads now: nothing else would start it. */
  protected handleMissingWindow(window: ViewWindow): void {
    // Turning the state off releases the wait in loadStory(). Closing the window like the others
    // would leave that wait pending.
    if (window === ViewWindow.OnDemand) this.viewService.toggleOnDemand(false);
    else this.store.dispatch(new ViewActions.CloseWindow(window));
  }

  /**
   * Ends XR as a whole, as there is no single window to close for the overlay.
   */
  protected handleMissingOverlay(): void {
    this.store.dispatch(new XRActions.ExitXR());
  }

  protected handleExitARClick(): void {
    this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.XRLoader, false));
  }

  protected handleToggleMedia(show: boolean): void {
    this.viewService.toggleMedia(show);
  }
}
