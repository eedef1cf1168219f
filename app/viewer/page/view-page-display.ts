/*
 * Derives from the store what the viewer's template needs to know: which controls to offer, which
 * windows cover the page and which layout classes apply. Signals of raw state feed computed ones,
 * so nothing is stored here and nothing has to be refreshed by hand. Entries tell how an interface
 * element is configured, while visibility tells whether it shows now; several answers need both.
 * The page classes come last, built from a place for column and drawer that is either the present
 * one or a foreseen one.
 */
import { Injectable, computed, inject } from "@angular/core";
import { CanvasHeightBreakpoint } from "@app/engine/engine.records";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { XrState } from "@app/engine/xr/xr.state";
import { QuizState } from "@app/story/quiz/quiz.state";
import { getBackgroundCss, isBackgroundLight } from "@app/core/color/background-gradient";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { getArLinks } from "@app/core/util/links";
import { StoryState } from "@app/story/open/story.state";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { Store } from "@ngxs/store";
import { PageGeometry } from "./behaviours/page-geometry";
import { ViewUIElement, ViewUIStatus } from "@app/core/view/view-ui.elements";
import { LoaderTemplate, MediaControlsMode, VisibilityLayersMode } from "@app/core/view/view-ui.records";
import { InfoLayout, ViewUIService } from "./state/view-ui.service";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewWindow, XRMode } from "@app/core/view/view.records";
import { ViewState } from "./state/view.state";

/** What the viewer's screen reads of the store. */
@Injectable()
export class ViewPageDisplay {
  /**
   * Has to stay above the other fields: they are initialised in order, and selectEntry and
   * selectVisible already use the store.
   */
  private readonly store = inject(Store);
  private readonly geometry = inject(PageGeometry);
  private readonly viewUI = inject(ViewUIService);

  readonly chapter = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapter);
  readonly openWindow = this.store.selectSignal(ViewState.getOpenWindow);
  readonly interactType = this.store.selectSignal(ViewState.getInteractType);
  readonly inputEnabled = this.store.selectSignal(ViewState.getInputEnabled);
  readonly usePrintImage = this.store.selectSignal(ViewState.getUsePrintImage);
  readonly isMobileWeb = this.store.selectSignal(ViewState.getIsMobileWeb);
  readonly quizActive = this.store.selectSignal(QuizState.getQuizModeActive);
  readonly story = this.store.selectSignal(StoryState.getStory);
  readonly xrPlatform = this.store.selectSignal(XrState.getXRPlatform);
  readonly isARActive = this.store.selectSignal(XrState.getARActive);
  private readonly isAREnabled = this.store.selectSignal(XrState.getAREnabled);
  private readonly isNativeAREnabled = this.store.selectSignal(XrState.getNativeAREnabled);
  private readonly xrLoader = this.selectEntry(ViewUIElement.XRLoader);
  readonly contextMenu = this.selectEntry(ViewUIElement.ContextMenu);

  private readonly hasQuiz = this.store.selectSignal(QuizState.hasQuiz);
  private readonly quizEnabled = this.store.selectSignal(QuizState.getQuizEnabled);
  private readonly quizLocked = this.store.selectSignal(QuizState.getQuizModeLocked);
  private readonly width = this.store.selectSignal(BreakpointState.getHorizontalBreakpoint);
  private readonly canvasHeight = this.store.selectSignal(EngineSelectors.getCanvasHeightBreakpoint);
  private readonly background = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterBackground);
  private readonly loader = this.selectEntry(ViewUIElement.Loader);
  private readonly media = this.selectEntry(ViewUIElement.Media);
  private readonly column = this.selectEntry(ViewUIElement.Column);
  private readonly drawer = this.selectEntry(ViewUIElement.Drawer);
  private readonly search = this.selectEntry(ViewUIElement.Search);
  private readonly layers = this.selectEntry(ViewUIElement.VisibilityLayers);

  /**
   * Signals to be called, one per element. Their values may be undefined, hence the double
   * negation wherever a strict boolean is needed.
   */
  readonly visible = {
    audio: this.selectVisible(ViewUIElement.Audio),
    camera: this.selectVisible(ViewUIElement.Camera),
    column: this.selectVisible(ViewUIElement.Column),
    columnToggle: this.selectVisible(ViewUIElement.ColumnToggle),
    drawer: this.selectVisible(ViewUIElement.Drawer),
    drawerToggle: this.selectVisible(ViewUIElement.DrawerToggle),
    fullscreen: this.selectVisible(ViewUIElement.Fullscreen),
    logo: this.selectVisible(ViewUIElement.Logo),
    media: this.selectVisible(ViewUIElement.Media),
    pagination: this.selectVisible(ViewUIElement.Pagination),
    quizPrompt: this.selectVisible(ViewUIElement.QuizPrompt),
    titleOnly: this.selectVisible(ViewUIElement.TitleOnly),
    toolbar: this.selectVisible(ViewUIElement.Toolbar),
    undo: this.selectVisible(ViewUIElement.Undo),
  };

  readonly isColumnLayout = computed(() => this.geometry.viewLayout() === InfoLayout.Column);
  /**
   * An unknown width counts as 0, so the page is taken for a narrow one until the breakpoint is
   * known.
   */
  readonly isXSmall = computed(() => (this.width() ?? 0) <= HorizontalBreakpoint.XSmall);
  readonly isSmall = computed(() => (this.width() ?? 0) <= HorizontalBreakpoint.Small);
  readonly isCanvasTiny = computed(() => this.canvasHeight() === CanvasHeightBreakpoint.Tiny);

  /** A start overlay covers the page: keyboard and screen readers reach it alone. */
  readonly waitsForStart = computed(
    () => this.openWindow() === ViewWindow.OnDemand || this.openWindow() === ViewWindow.Interact,
  );
  readonly isLoading = computed(() => this.openWindow() === ViewWindow.Loader);
  readonly hasProgressRing = computed(() => this.loader()?.template === LoaderTemplate.Circle);

  readonly isBackgroundLight = computed(() => isBackgroundLight(this.background()));
  /** Behind the 3D view, so that nothing flashes before its first frame. */
  readonly backgroundCss = computed(() => getBackgroundCss(this.background()));

  /**
   * Either kind of AR will do, but the offer goes away once AR runs or its loader window is open.
   */
  readonly offersAR = computed(
    () =>
      (this.isAREnabled() || this.isNativeAREnabled()) &&
      !this.isARActive() &&
      this.openWindow() !== ViewWindow.XRLoader,
  );
  /**
   * The first link found in the chapter's content blocks; undefined without a chapter or without
   * such a link.
   */
  readonly arModelUrl = computed(() => getArLinks(this.chapter()?.contentBlocks ?? [])[0]);
  readonly xrMode = computed(() => (this.xrLoader()?.template ?? XRMode.None) as XRMode);

  /**
   * Excludes canLeaveQuiz, which needs an active quiz where this needs none. A locked quiz gets
   * neither the offer nor the way out.
   */
  readonly offersQuiz = computed(
    () =>
      this.hasQuiz() && this.quizEnabled() && !this.quizLocked() && !!this.visible.quizPrompt() && !this.quizActive(),
  );
  readonly canLeaveQuiz = computed(
    () => this.quizActive() && !this.quizLocked() && this.openWindow() !== ViewWindow.Tutorial,
  );

  /** Phones have their navigation at the bottom. */
  readonly hasTopRow = computed(() => {
    // In the column layout any running quiz needs the row, in the drawer layout only one that can
    // be left. With a locked quiz and no toggle or title, the first has a top row and the second
    // has none.
    if (this.isColumnLayout()) return !!this.visible.columnToggle() || !!this.visible.titleOnly() || this.quizActive();
    if (this.isMobileWeb()) return false;
    return !!this.visible.titleOnly() || !!this.visible.drawerToggle() || this.canLeaveQuiz();
  });

  readonly isMediaOpen = computed(() => this.media()?.status === ViewUIStatus.Show);
  private readonly hasFullMedia = computed(() => this.media()?.template === MediaControlsMode.Full);
  /**
   * Only a collapsed bar in full mode can be opened again, and not on the mobile web.
   */
  private readonly canOpenMedia = computed(
    () => !this.isMobileWeb() && this.hasFullMedia() && this.media()?.status === ViewUIStatus.Collapse,
  );
  /**
   * An open bar can be closed in whatever mode it is. A collapsed one in full mode keeps the
   * toggle on the desktop; a collapsed small one has none.
   */
  readonly hasMediaToggle = computed(() => this.isMediaOpen() || this.canOpenMedia());
  readonly isMediaWide = computed(() => this.isMediaOpen() && this.hasFullMedia() && !this.isXSmall());
  readonly mediaBarTooltip = computed(() =>
    this.media()?.status === ViewUIStatus.Collapse ? $localize`Open Media Bar` : $localize`Close Media Bar`,
  );

  readonly isSearchOpen = computed(() => this.search()?.status === ViewUIStatus.Show);
  /**
   * The status alone isn't enough: in another mode than groups, layers that are shown don't count
   * as an open panel.
   */
  readonly isLayersOpen = computed(
    () => this.layers()?.status === ViewUIStatus.Show && this.layers()?.layersMode === VisibilityLayersMode.Group,
  );

  readonly isLogoSmall = computed(() => this.isMobileWeb() || this.isSmall());
  /** Clear of the navigation at the bottom of phones. */
  readonly isLogoRaised = computed(() => {
    // Only the drawer layout of the mobile web has to make room. There a visible drawer lets the
    // pagination decide, and without a drawer the title does.
    if (!this.isMobileWeb() || this.isColumnLayout()) return false;
    return this.visible.drawer() ? !!this.visible.pagination() : !!this.visible.titleOnly();
  });

  /** Column and drawer have their place before the first chapter has loaded, so that the model doesn't jump later. */
  private readonly place = computed(() => {
    const { column, columnToggle, drawer, pagination, titleOnly } = this.visible;
    // The loader doesn't count as a cover, because the time of loading is just when the place has
    // to be foreseen. Another window, such as the tutorial, does count and leaves the present
    // state in force.
    const isCovered = this.openWindow() !== null && !this.isLoading();
    const hasInterface = this.isColumnLayout() ? columnToggle() : titleOnly() || drawer();
    // The service reads snapshots: the chapter and the entries tell when to ask it again.
    const isReady = !!this.chapter() && !!this.column() && !!this.drawer();
    // Foresees only while the layout's own controls are still hidden. As soon as the column's
    // toggle, or the title or drawer in the other layout, becomes visible, the real values below
    // take over.
    if (!hasInterface && !isCovered && isReady) return this.viewUI.foresee();
    // An invisible drawer may still have a status in its entry, so it is treated as hidden here. A
    // visible one that is collapsed ends up with the "peek" class.
    const status = drawer() ? this.drawer()?.status : ViewUIStatus.Hide;
    return { column: !!column(), drawer: status, pagination: !!pagination() };
  });

  /**
   * Layout and column always yield one class of their pair. The drawer gets one of three, or none
   * if its status is undefined.
   */
  readonly pageClasses = computed(() => {
    const { column, drawer, pagination } = this.place();
    return {
      "view-page--layout-column": this.isColumnLayout(),
      "view-page--layout-drawer": !this.isColumnLayout(),
      "view-page--show-aside": pagination,
      "view-page--column-open": column,
      "view-page--column-closed": !column,
      "view-page--drawer-open": drawer === ViewUIStatus.Show,
      "view-page--drawer-closed": drawer === ViewUIStatus.Hide,
      "view-page--drawer-peek": drawer === ViewUIStatus.Collapse,
    };
  });

  private selectEntry(element: ViewUIElement) {
    return this.store.selectSignal(ViewUIState.getUIEntry(element));
  }

  private selectVisible(element: ViewUIElement) {
    return this.store.selectSignal(ViewUIState.getVisible(element));
  }
}
