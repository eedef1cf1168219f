/*
 * Turns signals from the store into what the toolbar shows, and hands clicks on to the view
 * service, the quiz service, the XR actions or a video dialog. The component has no writable
 * state: its computed signals follow the selectors they read. The tools for layers, search and
 * drawing are built together in `entries`, which has already dropped the hidden ones. The state of
 * the layers is used twice, for the pressed look of their button and for deciding whether the
 * slider shows. The fields must be initialised in their present order, since later ones read
 * earlier ones.
 */
import { Component, computed, inject } from "@angular/core";
import { MatMenuModule } from "@angular/material/menu";
import { CanvasHeightBreakpoint } from "@app/engine/engine.records";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { XRActions } from "@app/engine/xr/xr.actions";
import type { XrSessionMode } from "@app/engine/xr/xr.records";
import { XrState } from "@app/engine/xr/xr.state";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { QuizService } from "@app/quiz/quiz.service";
import { QuizState } from "@app/story/quiz/quiz.state";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { environment } from "@app/core/environment/environment";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { Tool } from "@app/core/records/tool";
import { PillboxButtonComponent, injectTooltipPosition } from "@app/ui/buttons/pillbox-button.component";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { IconComponent } from "@app/ui/icon.component";
import { LogicalDirDirective } from "@app/ui/logical-dir.directive";
import { PillboxComponent } from "@app/ui/buttons/pillbox.component";
import { Store } from "@ngxs/store";
import { PreventFadeoutDirective } from "./prevent-fadeout.directive";
import { ViewLayersSliderComponent } from "../layers/view-layers-slider.component";
import { ViewUIElement, ViewUIStatus } from "@app/core/view/view-ui.elements";
import { VisibilityLayersMode } from "@app/core/view/view-ui.records";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { HelpTab } from "@app/core/view/view.records";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";

/**
 * Common stem of the three addresses below. Each adds only its own ending, so both streams and the
 * poster have to lie side by side under this path.
 */
const GETTING_STARTED = "/umedia/video/a5b42697-64f5-43e1-97d2-48e62b8945ed/viewer";

/** The getting-started video as DASH, as HLS, and its poster. */
const videoSources = [
  { src: `${GETTING_STARTED}.mpd`, type: "application/dash+xml" },
  { src: `${GETTING_STARTED}.m3u8`, type: "application/x-mpegURL" },
  { src: `${GETTING_STARTED}.0000022.jpg`, type: "image/jpeg" },
];

/**
 * Partial, because a tool without an entry gets the pointer icon in `toolIcon`. The same icon
 * names stand in `tools`, so change both together.
 */
const toolIcons: Partial<Record<Tool, string>> = { [Tool.Hide]: "eye-slash", [Tool.Fade]: "adjust" };

/** A tool that stands as a button where there is room, and in the menu elsewhere. */
interface ToolbarEntry {
  test: string;
  label: string;
  icon: string;
  custom?: boolean;
  /**
   * Undefined counts as hidden, just like false.
   */
  visible: boolean | undefined;
  /** Set for tools whose panel stays open. */
  pressed?: boolean;
  /** What the layers' tool leads to. */
  layers?: { visibility?: boolean; skin?: boolean };
  /**
   * Takes no arguments, so an entry runs the same way from a button and from a menu item.
   */
  run: () => void;
}

/** The tools beside the model; what finds no room there stands in a menu. */
@Component({
  selector: "app-view-toolbar",
  imports: [
    PillboxButtonComponent,
    IconComponent,
    LogicalDirDirective,
    MatMenuModule,
    PillboxComponent,
    PreventFadeoutDirective,
    ViewLayersSliderComponent,
  ],
  templateUrl: "./view-toolbar.component.html",
  styleUrl: "./view-toolbar.component.css",
})
export class ViewToolbarComponent {
  /**
   * Has to stay above the fields that select from it. Class fields are initialised from top to
   * bottom, so a selector placed higher would find `this.store` undefined.
   */
  private readonly store = inject(Store);
  private readonly dialogLoader = inject(DialogLoader);
  private readonly quizService = inject(QuizService);
  protected readonly viewService = inject(ViewService);

  protected readonly tooltipPosition = injectTooltipPosition();
  protected readonly offline = environment.offline;
  /**
   * A template can't reach an imported enum, so the value is handed over as a member.
   */
  protected readonly shortcutsTab = HelpTab.Shortcuts;

  protected readonly tools = [
    { id: Tool.Select, label: $localize`Select`, icon: "mouse-pointer" },
    { id: Tool.Hide, label: $localize`Hide`, icon: "eye-slash" },
    { id: Tool.Fade, label: $localize`Fade`, icon: "adjust" },
  ];

  /**
   * These are signals and not values: they have to be called, as in `visible.search()`, and a
   * computed that calls them is updated when the visibility changes.
   */
  protected readonly visible = {
    tools: this.selectVisible(ViewUIElement.Tools),
    visibilityLayers: this.selectVisible(ViewUIElement.VisibilityLayers),
    skinLayers: this.selectVisible(ViewUIElement.SkinLayers),
    search: this.selectVisible(ViewUIElement.Search),
    whiteboard: this.selectVisible(ViewUIElement.Whiteboard),
    toggleLabels: this.selectVisible(ViewUIElement.ToggleLabels),
    help: this.selectVisible(ViewUIElement.Help),
    overflow: this.selectVisible(ViewUIElement.ToolbarOverflow),
    quizPrompt: this.selectVisible(ViewUIElement.QuizPrompt),
  };

  private readonly heightClass = this.store.selectSignal(EngineSelectors.getCanvasHeightBreakpoint);
  /**
   * The whole entry and not just its visibility, because both its status and its `layersMode` are
   * needed below.
   */
  private readonly layersEntry = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.VisibilityLayers));
  private readonly searchStatus = this.store.selectSignal(ViewUIState.getSearchStatus);
  private readonly hasQuiz = this.store.selectSignal(QuizState.hasQuiz);
  private readonly quizEnabled = this.store.selectSignal(QuizState.getQuizEnabled);
  private readonly quizLocked = this.store.selectSignal(QuizState.getQuizModeLocked);
  private readonly viewMode = this.store.selectSignal(BookmarksSelectors.getSelectedBookmarkViewMode);
  private readonly isMobileWeb = this.store.selectSignal(ViewState.getIsMobileWeb);
  protected readonly quizActive = this.store.selectSignal(QuizState.getQuizModeActive);
  protected readonly showLabels = this.store.selectSignal(EngineSelectors.getShowLabels);
  protected readonly activeTool = this.store.selectSignal(EngineSelectors.getActiveTool);
  protected readonly modelReady = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterModelReady);

  /**
   * `mode` also tells `toggleXRModeClick` whether a session is running.
   */
  protected readonly xr = {
    mode: this.store.selectSignal(XrState.getXRSessionMode),
    enabled: this.store.selectSignal(XrState.getXREnabled),
    vrEnabled: this.store.selectSignal(XrState.getVREnabled),
    arEnabled: this.store.selectSignal(XrState.getAREnabled),
    vrActive: this.store.selectSignal(XrState.getVRActive),
    arActive: this.store.selectSignal(XrState.getARActive),
  };

  /**
   * An exact match and not a threshold: every other breakpoint gives false.
   */
  protected readonly isStandard = computed(() => this.heightClass() === CanvasHeightBreakpoint.Standard);
  /**
   * Hide gives "eye-slash" and Fade gives "adjust"; Select, like any tool missing from
   * `toolIcons`, gives "mouse-pointer".
   */
  protected readonly toolIcon = computed(() => toolIcons[this.activeTool()] ?? "mouse-pointer");
  /**
   * A missing entry counts as not shown.
   */
  private readonly layersShown = computed(() => this.layersEntry()?.status === ViewUIStatus.Show);
  /**
   * In this mode the layers are worked by the slider, which belongs to this component and not to
   * the page, so their tool stays useful during an AR session.
   */
  private readonly isSliderMode = computed(() => this.layersEntry()?.layersMode === VisibilityLayersMode.Single);
  /**
   * Built anew whenever a signal read in it changes. Example: in an AR session `hasPanels` is
   * false, so search drops out, layers stay only in slider mode, and drawing depends on its own
   * visibility alone. With all three elements visible and the slider mode on, the result is layers
   * and draw.
   */
  protected readonly entries = computed(() => {
    const { viewService, visible } = this;
    // Their panels belong to the page, which is hidden during an AR session.
    const hasPanels = !this.xr.arActive();
    const entries: ToolbarEntry[] = [
      {
        test: "viewLayersButton",
        label: $localize`Anatomy Layers`,
        icon: "sliders-simple",
        custom: true,
        visible: visible.visibilityLayers() && (hasPanels || this.isSliderMode()),
        pressed: this.layersShown(),
        layers: { visibility: visible.visibilityLayers(), skin: visible.skinLayers() },
        run: () => viewService.toggleLayers(),
      },
      {
        test: "viewSearchButton",
        label: $localize`Anatomy Search`,
        icon: "magnifying-glass",
        visible: visible.search() && hasPanels,
        pressed: this.searchStatus() === ViewUIStatus.Show,
        run: () => viewService.toggleSearch(),
      },
      {
        test: "viewDrawButton",
        label: $localize`Draw`,
        icon: "pen",
        visible: visible.whiteboard(),
        run: () => viewService.toggleWhiteboard(true),
      },
    ];
    // Whoever uses the list can rely on each entry in it being visible.
    return entries.filter((entry) => entry.visible);
  });
  /**
   * Both conditions are needed: layers shown in another mode must not bring up the slider, and
   * slider mode alone doesn't mean that the layers are open.
   */
  protected readonly showSlider = computed(() => this.layersShown() && this.isSliderMode());
  /**
   * All conditions must hold, so one false signal is enough to hide the prompt, such as a locked
   * quiz or a bookmark in content mode. `!!` turns a visibility that may be undefined into a plain
   * boolean.
   */
  protected readonly showQuiz = computed(
    () =>
      this.isMobileWeb() &&
      this.hasQuiz() &&
      this.quizEnabled() &&
      !this.quizLocked() &&
      !!this.visible.quizPrompt() &&
      this.viewMode() !== BookmarkViewMode.Content,
  );

  protected startQuiz(): void {
    this.quizService.startQuiz();
  }

  /**
   * A running session ends whichever mode was clicked. Clicking AR during VR therefore only leaves
   * VR; it takes another click, once the mode is cleared, to enter AR.
   */
  protected toggleXRModeClick(mode: XrSessionMode): void {
    this.store.dispatch(this.xr.mode() ? new XRActions.ExitXR(false) : new XRActions.EnterXR(mode));
  }

  protected async handleVideo(event: Event): Promise<void> {
    // Keeps the click from handlers on enclosing elements. It has to come before the `await`,
    // because by the time the load has finished the event has already travelled on.
    event.stopPropagation();
    // The dynamic import fetches the dialog's code only when somebody asks for the video. If the
    // loader returns nothing, the `?.` below skips the opening.
    const loaded = await this.dialogLoader.load(import("@app/viewer/panels/playback/video-dialog.component"));
    loaded?.dialogs.openCustom(
      loaded.result.VideoDialogComponent,
      {
        id: DialogId.VideoDialog,
        ariaLabel: $localize`Getting Started Video`,
        backdropClass: "image-scrim",
        width: "90vw",
        maxWidth: "90vw",
        data: { videoSources },
      },
      { disableStyling: true },
    );
  }

  /**
   * Creates a new signal on each call, so call it from a field initialiser and not from the
   * template, where every check would create another.
   */
  private selectVisible(element: ViewUIElement) {
    return this.store.selectSignal(ViewUIState.getVisible(element));
  }
}
