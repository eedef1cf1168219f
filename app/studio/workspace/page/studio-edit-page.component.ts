/*
 * Ties the studio's services to the life of the edit screen. The constructor takes the story id
 * from the address, sets up the edit state for it first, and then starts the listeners and
 * services; whatever needs the canvas element waits for the first render. State reaches the
 * template as signals selected from the store, while user input leaves as dispatched actions or
 * calls to helpers provided by the page. Node clicks and label edits arrive as store actions that
 * the page follows. On destruction `end` stops what the constructor started outside the page's own
 * providers.
 */
import { CdkScrollable } from "@angular/cdk/scrolling";
import {
  Component,
  DestroyRef,
  type ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  viewChild,
} from "@angular/core";
import { ActivatedRoute, RouterLink } from "@angular/router";
import { Store } from "@ngxs/store";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { Theme } from "@app/core/view/view.records";
import { AnimationService } from "@app/story/chapters/animation.service";
import { EngineCurrentTimeComponent } from "@app/stage/engine-current-time.component";
import { injectChapterShown } from "@app/stage/chapter-shown";
import { ClickNode, SetLabelEditNode } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineHostComponent } from "@app/stage/host/engine-host.component";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StudioLabelsService } from "@app/story/labels/studio-labels.service";
import { CleanupService } from "@app/stage/cleanup.service";
import { getContentTypeFromId, stripJsonExtension } from "@app/story/open/story-document";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { StatusColor } from "@app/ui/feedback/status.component";
import { FocusKeeper } from "@app/ui/focus-keeper";
import { PopupService } from "@app/ui/popup/popup.service";
import { injectFollow } from "@app/core/events/follow";
import { EngineCameraBarComponent } from "@app/viewer/page/controls/engine-camera-bar.component";
import { TroubleWatcher } from "@app/viewer/page/behaviours/trouble-watcher";
import { type ViewZone, ViewZonesComponent } from "@app/viewer/page/view-zones.component";
import { ChapterContainerComponent } from "@app/viewer/panels/chapters/chapter-container.component";
import { EnginePlayComponent } from "@app/viewer/panels/playback/engine-play.component";
import { EngineScrubberComponent } from "@app/viewer/panels/playback/engine-scrubber.component";
import { TreeSearchComponent } from "@app/viewer/panels/tree/tree-search.component";
import { TreeReset } from "@app/viewer/panels/tree/tree.actions";
import { TreeState } from "@app/viewer/panels/tree/tree.state";
import { EditChapterContentComponent } from "../../editors/chapter/edit-chapter-content.component";
import { StudioPaintService } from "../../editors/paint/studio-paint.service";
import { StudioQuizzingComponent } from "../../editors/quiz/studio-quizzing.component";
import { TimelineEditorComponent } from "../../editors/timeline/timeline-editor.component";
import { TimelineGlobalActionsComponent } from "../../editors/timeline/timeline-global-actions.component";
import { StudioImageDownloadService } from "../image/studio-image-download.service";
import { DisablePreviewModeComponent } from "../preview/disable-preview-mode.component";
import { EditReloadCountdownComponent } from "../save/edit-reload-countdown.component";
import { SaveOutcomes } from "../save/save-outcomes";
import { VIEWPORT_SIZE } from "../state/canvas-size";
import { EditService } from "../state/edit.service";
import { EditState } from "../state/edit.state";
import { StudioAnalyticsService } from "../state/studio-analytics.service";
import { StudioService } from "../state/studio.service";
import { EngineBreadcrumbComponent } from "../tools/engine-breadcrumb.component";
import { StudioToolsPillboxComponent } from "../tools/studio-tools-pillbox.component";
import { StudioToolsComponent } from "../tools/studio-tools.component";
import { EditKeys } from "./edit-keys";
import { EditSplitLayout } from "./edit-split-layout";
import { handleNodeClick } from "./node-clicks";
import { SplitGutterComponent } from "./split-gutter.component";
import { StoryFollower } from "./story-follower";
import { StudioEditHeaderComponent } from "./studio-edit-header.component";

/**
 * The number that both the search and the label edit hand to `handleTabClicked`. It has to agree
 * with the order of the tabs in the template, or both would open another panel.
 */
const ANATOMY_TAB = 1;

/** The screen on which one story is edited. It composes the panels and starts and stops the studio's services. */
@Component({
  selector: "app-studio-edit-page",
  imports: [
    ButtonComponent,
    CdkScrollable,
    ChapterContainerComponent,
    EditChapterContentComponent,
    DisablePreviewModeComponent,
    EditReloadCountdownComponent,
    EngineBreadcrumbComponent,
    EngineCameraBarComponent,
    EngineCurrentTimeComponent,
    EngineHostComponent,
    EnginePlayComponent,
    EngineScrubberComponent,
    RouterLink,
    SplitGutterComponent,
    StudioEditHeaderComponent,
    StudioQuizzingComponent,
    StudioToolsComponent,
    StudioToolsPillboxComponent,
    TabComponent,
    TabsComponent,
    TreeSearchComponent,
    ViewZonesComponent,
    TimelineEditorComponent,
    TimelineGlobalActionsComponent,
  ],
  providers: [EditKeys, EditSplitLayout, SaveOutcomes, StoryFollower, TroubleWatcher],
  templateUrl: "./studio-edit-page.component.html",
  styleUrl: "./studio-edit-page.component.css",
  host: {
    class: "theme-dark",
    "(window:beforeunload)": "handleBeforeUnload($event)",
    "(document:focusin)": "keepFocus($event)",
  },
})
export class StudioEditPageComponent {
  private readonly store = inject(Store);
  private readonly injector = inject(Injector);
  private readonly animationService = inject(AnimationService);
  private readonly cleanupService = inject(CleanupService);
  private readonly editService = inject(EditService);
  private readonly popupService = inject(PopupService);
  private readonly studioLabelsService = inject(StudioLabelsService);
  private readonly studioPaintService = inject(StudioPaintService);
  private readonly studioService = inject(StudioService);
  private readonly focusKeeper = inject(FocusKeeper);
  private readonly keys = inject(EditKeys);
  private readonly follow = injectFollow();
  protected readonly layout = inject(EditSplitLayout);
  protected readonly saves = inject(SaveOutcomes);
  protected readonly story = inject(StoryFollower);
  protected readonly trouble = inject(TroubleWatcher);

  /**
   * A required query throws when it is read before the view exists. That is why the constructor
   * reads this one inside `afterNextRender`, and `engine` only inside a callback.
   */
  private readonly viewport = viewChild.required<ElementRef<HTMLElement>>("viewport");
  private readonly engine = viewChild.required(EngineHostComponent);
  /**
   * This query and `treeSearch` are optional, so they are undefined while the template does not
   * render their components. Callers use `?.` and then do nothing.
   */
  private readonly tabs = viewChild<TabsComponent>("tabs");
  private readonly treeSearch = viewChild(TreeSearchComponent);

  private readonly canvasSize = this.store.selectSignal(EditState.getCanvasSize);
  private readonly enginePosition = this.store.selectSignal(EngineSelectors.getEnginePosition);
  private readonly hasQuiz = this.store.selectSignal(QuizState.hasQuiz);
  private readonly quizEnabled = this.store.selectSignal(QuizState.getQuizEnabled);
  private readonly viewMode = this.store.selectSignal(BookmarksSelectors.getSelectedBookmarkViewMode);
  protected readonly previewMode = inject(StudioImageDownloadService).previewMode;
  protected readonly isChapterShown = injectChapterShown();
  protected readonly chapter = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapter);
  protected readonly leftColumnCollapsed = this.store.selectSignal(EditState.getLeftColumnCollapsed);
  protected readonly outlineLeftViewArea = this.store.selectSignal(EditState.getOutlineLeftViewArea);

  protected readonly theme = Theme.Dark;
  protected readonly showZones: ViewZone[] = ["top", "right", "bottom", "left"];
  /**
   * Compares by identity, not by width and height: a copy of `VIEWPORT_SIZE` with equal values
   * would count as a custom size.
   */
  protected readonly customCanvasSize = computed(() => this.canvasSize() !== VIEWPORT_SIZE);
  /**
   * Rounds to whole percents: a scale of 0.756 becomes 76.
   */
  protected readonly scalePercent = computed(() => Math.round(this.enginePosition().scale * 100));
  /**
   * Stays false while no chapter is selected, so the service is only asked about an existing
   * chapter.
   */
  protected readonly isAnimated = computed(() => {
    const chapter = this.chapter();
    return !!chapter && this.animationService.isChapterAnimated(chapter);
  });
  /**
   * Undefined means that there is no quiz and so no status to show. Green needs both an enabled
   * quiz and a view mode other than `Content`: an enabled quiz in `Content` mode is red, just like
   * a disabled one.
   */
  protected readonly quizStatusColor = computed(() => {
    if (!this.hasQuiz()) return undefined;
    return this.quizEnabled() && this.viewMode() !== BookmarkViewMode.Content ? StatusColor.Green : StatusColor.Red;
  });

  constructor() {
    const destroyRef = inject(DestroyRef);
    // Read once from the snapshot. If the router kept this component and only changed the `id`
    // parameter, the page would go on with the first story.
    const id = stripJsonExtension(inject(ActivatedRoute).snapshot.queryParamMap.get("id") ?? "");
    const type = getContentTypeFromId(id);
    // Comes before the listeners and services below, so that they start with the edit state of
    // this story and not with what an earlier one left.
    this.editService.initEditState(id, type);
    inject(StudioAnalyticsService).init(destroyRef);
    this.story.initStoryListeners();
    this.story.initChapterChange();
    this.story.initViewGraphListeners();
    this.studioService.initialize();
    this.studioPaintService.initialize();
    this.saves.initBookmarkListeners();
    this.studioLabelsService.initialize();
    this.initNodeClickListeners();
    // Passes functions instead of values, because the engine query has no result yet while the
    // constructor runs. Focus is looked up at the moment the function is called.
    this.keys.initKeyboardListeners({
      viewHasFocus: () => this.engine().hasFocus(),
      openSearch: () => this.openSearch(),
    });
    this.store.dispatch(new TreeReset("edit"));
    // The canvas element exists only once the template has been rendered; reading `viewport`
    // directly in the constructor would throw.
    afterNextRender(() => {
      const { nativeElement } = this.viewport();
      this.story.initCanvasListeners(nativeElement);
      this.trouble.watchCanvas(nativeElement);
    });
    destroyRef.onDestroy(() => this.end());
  }

  /**
   * For a route guard to wait on. In Angular's router a result of `false` cancels the navigation
   * and leaves the user on this page.
   */
  canDeactivate(): Promise<boolean> {
    return this.studioService.canDeactivate();
  }

  /** Closing or reloading the tab passes no route guard; the browser asks instead. */
  protected handleBeforeUnload(event: BeforeUnloadEvent): void {
    // Cancelling the event is what makes the browser show its own question. Without unsaved
    // changes the event passes untouched and the tab closes at once.
    if (this.studioService.hasUnsavedChanges()) event.preventDefault();
  }

  /** Most lists have entries that remove themselves. */
  protected keepFocus({ target }: Event): void {
    // `prepare` returns a function, which the second pair of parentheses runs immediately. As the
    // host listens on the document, this also happens for focus in dialogs and popups outside the
    // page's element.
    this.focusKeeper.prepare(target as HTMLElement)();
  }

  /** The browser asks about unsaved changes first. */
  protected handleTryAgain(): void {
    window.location.reload();
  }

  /**
   * Goes out without a question on each tab change, whichever tab is being opened.
   */
  protected handleTabChange(): void {
    this.store.dispatch(new QuizActions.SetActiveQuestion());
  }

  /**
   * Does nothing while the viewer column is collapsed, unlike a label edit, which expands the
   * column.
   */
  private openSearch(): void {
    if (this.layout.isCollapsed("viewer")) return;
    this.tabs()?.handleTabClicked(ANATOMY_TAB);
    // The search field may only come into being when the newly chosen tab is rendered, so focusing
    // it must wait. The injector is passed explicitly because this runs from a key listener,
    // outside an injection context, where `afterNextRender` would otherwise throw.
    afterNextRender(() => this.treeSearch()?.focus(), { injector: this.injector });
  }

  private initNodeClickListeners(): void {
    const { store } = this;
    // Nodes and tool are read as snapshots when the click arrives, so the tool active at that
    // moment decides what the click does.
    this.follow(ClickNode, (click) => {
      const nodes = store.selectSnapshot(EngineNodesState.getNodes);
      handleNodeClick(store, click, nodes, store.selectSnapshot(EngineSelectors.getActiveTool));
    });
    // A name is edited in the anatomy tree, wherever that was chosen. The floating one is always in sight.
    this.follow(SetLabelEditNode, ({ node }) => {
      // The tree counts as floating when its popup button is not shown. An action without a node
      // gives nothing to reveal, so it leaves columns and tabs alone. With a node, a collapsed
      // viewer and a visible popup button, the column is expanded first and the anatomy tab chosen
      // after it.
      const isTreeFloating = !store.selectSnapshot(TreeState.getShowPopupButton);
      if (!node || isTreeFloating) return;
      if (this.layout.isCollapsed("viewer")) this.layout.setExpanded("viewer", true);
      this.tabs()?.handleTabClicked(ANATOMY_TAB);
    });
  }

  /**
   * Counterpart of the constructor. Apart from `keys`, these services are not among the
   * component's providers, so Angular does not destroy them along with the page and each must be
   * stopped by hand. A service newly started in the constructor needs its counterpart here if it
   * is provided elsewhere.
   */
  private end(): void {
    this.editService.destroyEditState();
    this.studioService.destroy();
    this.studioPaintService.destroy();
    this.studioLabelsService.destroy();
    this.cleanupService.resetScene();
    this.popupService.closeAll();
    this.keys.unbindKeyboardListeners();
  }
}
