/*
 * Gives the viewer's screens one place to change panels, windows, tools and the shown chapter.
 * Calls about chapters and selection go straight to two controllers; the rest read a snapshot from
 * the NGXS store, work out the next value and dispatch an action. Panel changes end in a SetUI
 * action built from the current entries, while the content mode, which says what the drawer is
 * showing, travels separately through ViewState. The two must be kept in step, so hiding the
 * drawer also resets the content mode. Watching the dialog layer is the one part with state of its
 * own, and it has to be started and stopped.
 */
import { Injectable, inject } from "@angular/core";
import { SetCameraMode } from "@app/engine/camera/engine-camera.actions";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { ToggleLabels } from "@app/engine/engine.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { hasShownContent } from "@app/story/blocks/content-blocks";
import { QuizState } from "@app/story/quiz/quiz.state";
import { LabelsState } from "@app/story/labels/labels.state";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { Tool } from "@app/core/records/tool";
import { injectDialogs } from "@app/ui/dialog/inject-dialogs";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { Store } from "@ngxs/store";
import { Subject } from "rxjs";
import { applyUIConfig, mergeUIConfig } from "./view-ui-config";
import { ViewUIActions } from "@app/core/view/view-ui.actions";
import { ViewUIElement, type ViewUIEntries, type ViewUIEntry, ViewUIStatus } from "@app/core/view/view-ui.elements";
import { MediaControlsMode, type ViewUIConfig } from "@app/core/view/view-ui.records";
import { InfoLayout, ViewUIService } from "./view-ui.service";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewSelectionController } from "./view-selection.controller";
import { ViewStoryController } from "./view-story.controller";
import { ViewActions } from "@app/core/view/view.actions";
import { ContentMode, HelpTab, ViewWindow } from "@app/core/view/view.records";
import { ViewState } from "./view.state";

/** The layers of UI configuration, highest priority first. */
export interface ViewUIConfigs {
  /**
   * The order of these properties has no effect by itself: setUI lists the layers again in an
   * array, and that array decides the priority. A new layer has to be added in both places.
   */
  clientUIConfig?: ViewUIConfig | null;
  xrUIConfig?: ViewUIConfig | null;
  quizUIConfig?: ViewUIConfig | null;
  apiUIConfig?: ViewUIConfig | null;
  urlUIConfig?: ViewUIConfig | null;
  chapterUIConfig?: ViewUIConfig | null;
  baseUIConfig?: ViewUIConfig | null;
}

/**
 * The destructuring runs when the module loads, so ViewUIStatus has to exist as an object at
 * runtime.
 */
const { Show, Hide, Collapse } = ViewUIStatus;

/**
 * The viewer's controller: its screens call these operations instead of dispatching actions themselves. It handles
 * panels and windows itself, and delegates chapters and selection to the two controllers.
 */
@Injectable({ providedIn: "root" })
export class ViewService {
  private readonly store = inject(Store);
  /**
   * Both controllers must stay declared above the bound members below, because class fields are
   * initialized from top to bottom and those members read the controllers at once.
   */
  private readonly story = inject(ViewStoryController);
  private readonly selection = inject(ViewSelectionController);
  private readonly dialogLoader = inject(DialogLoader);
  private readonly getDialogs = injectDialogs();
  private readonly viewUIService = inject(ViewUIService);
  /**
   * A plain Subject replays nothing: a late subscriber hears nothing until the next change and has
   * to call isMaterialOverlayOut for the present value.
   */
  private readonly overlayChanges = new Subject<boolean>();
  private overlayObserver?: MutationObserver;
  private overlayLayer?: HTMLElement;

  /** Whether a dialog, menu or tooltip is open, emitted on each change while the layer is watched. */
  readonly materialOverlayOut$ = this.overlayChanges.asObservable();

  /**
   * This is the controller's own member passed on by reference. The functions after it are bound,
   * so that `this` stays the controller even when a screen passes one around as a bare callback.
   * Binding happens once, at construction, so replacing a method on the controller later does not
   * reach these copies.
   */
  readonly chapterIndex = this.story.chapterIndex;
  readonly initStory = this.story.initStory.bind(this.story);
  readonly cancelStory = this.story.cancelStory.bind(this.story);
  readonly normalizeQueryParams = this.story.normalizeQueryParams.bind(this.story);
  readonly sanitizeRouteId = this.story.sanitizeRouteId.bind(this.story);
  readonly firstChapter = this.story.firstChapter.bind(this.story);
  readonly nextChapter = this.story.nextChapter.bind(this.story);
  readonly previousChapter = this.story.previousChapter.bind(this.story);
  readonly isChangingChapter = this.story.isChangingChapter.bind(this.story);
  readonly selectChapter = this.story.selectChapter.bind(this.story);
  readonly playChapterAudio = this.story.playChapterAudio.bind(this.story);
  readonly playChapterFromStart = this.story.playChapterFromStart.bind(this.story);
  readonly applyChapterCamera = this.story.applyChapterCamera.bind(this.story);
  readonly applyChapterScenegraph = this.story.applyChapterScenegraph.bind(this.story);
  readonly resetCamera = this.story.resetCamera.bind(this.story);
  readonly resetChapter = this.story.resetChapter.bind(this.story);
  readonly toggleAutoplay = this.story.toggleAutoplay.bind(this.story);
  readonly toggleAnimation = this.story.toggleAnimation.bind(this.story);
  readonly togglePlaythrough = this.story.togglePlaythrough.bind(this.story);
  readonly setViewLanguage = this.story.setViewLanguage.bind(this.story);
  readonly setAnatomyDescriptionFallback = this.story.setAnatomyDescriptionFallback.bind(this.story);
  readonly setViewLogos = this.story.setViewLogos.bind(this.story);
  readonly setHeaderLogos = this.story.setHeaderLogos.bind(this.story);
  readonly openInNewTab = this.story.openInNewTab.bind(this.story);

  /**
   * Bound in the same way, but to the selection controller. toggleLayers and closeToolbar below
   * call these members too.
   */
  readonly selectTool = this.selection.selectTool.bind(this.selection);
  readonly delegateNodeClick = this.selection.delegateNodeClick.bind(this.selection);
  readonly selectNode = this.selection.selectNode.bind(this.selection);
  readonly checkNode = this.selection.checkNode.bind(this.selection);
  readonly hideNode = this.selection.hideNode.bind(this.selection);
  readonly isolateNode = this.selection.isolateNode.bind(this.selection);
  readonly fadeNode = this.selection.fadeNode.bind(this.selection);
  readonly hideSelectedStructures = this.selection.hideSelectedStructures.bind(this.selection);
  readonly clearSelectedNodes = this.selection.clearSelectedNodes.bind(this.selection);
  readonly clearFadedNodes = this.selection.clearFadedNodes.bind(this.selection);
  readonly selectLabel = this.selection.selectLabel.bind(this.selection);
  readonly clearSelectedLabel = this.selection.clearSelectedLabel.bind(this.selection);
  readonly undo = this.selection.undo.bind(this.selection);
  readonly redo = this.selection.redo.bind(this.selection);

  /** Shows or hides the selected label's content in the drawer; null toggles it. */
  toggleLabelInfo(show: boolean | null): void {
    const isDrawerVisible = !!this.store.selectSnapshot(ViewUIState.getVisible(ViewUIElement.Drawer));
    const isListVisible = !!this.store.selectSnapshot(ViewUIState.getVisible(ViewUIElement.LabelList));
    const isChapterShown = this.store.selectSnapshot(ViewState.getContentMode) === ContentMode.ChapterInfo;
    const label = this.store.selectSnapshot(LabelsState.getSelectedLabel);
    // With the label list in the drawer, the drawer serves more than the selected label, so the
    // content mode is left alone and hiding is skipped while the chapter is shown.
    const isListInDrawer = isDrawerVisible && isListVisible;
    if ((show ?? !isDrawerVisible) && label) {
      // The drawer opens fully only if there is something to read. A label without shown content,
      // picked while the list is not in the drawer, gives Collapse; the same label picked from the
      // list beside the chapter gives Show.
      const isFull = (isListInDrawer && isChapterShown) || hasShownContent(label.contentBlocks);
      this.toggleDrawer(isFull ? Show : Collapse);
      if (!isListInDrawer) this.setContentMode(ContentMode.LabelInfo);
    } else if (!isListInDrawer || !isChapterShown) {
      // Also reached with `show` true when no label is selected: there is nothing to present, so
      // the drawer closes.
      this.toggleDrawer(Hide);
    }
  }

  /**
   * Changes only what the panel contains, not whether it is open. Passing undefined triggers the
   * default of setContentMode, so false leads back to the quiz or the chapter.
   */
  toggleNodeInfo(show: boolean): void {
    this.setContentMode(show ? ContentMode.NodeInfo : undefined);
  }

  /** Without a mode the panel returns to the chapter, or to the quiz while one runs. */
  setContentMode(mode = this.isQuizActive() ? ContentMode.Quiz : ContentMode.ChapterInfo): void {
    this.store.dispatch(new ViewActions.SetContentMode(mode));
  }

  resetContentMode(): void {
    this.setContentMode();
  }

  /** `remember` makes the status the one that comes back when the interface is reset. */
  toggleDrawer(status?: ViewUIStatus, remember = false): void {
    // Without a status, only a hidden drawer opens; a collapsed one counts as open and is hidden.
    let next = status ?? (this.getStatus(ViewUIElement.Drawer) === Hide ? Show : Hide);
    if (next === Hide) {
      // Has to be read before setContentMode below, which changes the very mode tested here.
      const showsQuiz =
        this.isShown(ViewUIElement.Drawer) && this.store.selectSnapshot(ViewState.getContentMode) === ContentMode.Quiz;
      // A quiz has no button that would bring a hidden drawer back.
      if (this.isQuizActive()) next = showsQuiz ? Collapse : Show;
      // Resets what the drawer holds, so it does not reopen on stale content. Hiding it during a
      // quiz while it shows a node's info therefore ends in Show with the quiz inside; hiding it
      // again gives Collapse.
      this.setContentMode();
    }
    // What is remembered is the resolved status: a Hide that a quiz turned into Collapse is stored
    // as Collapse.
    this.changeUI({
      [ViewUIElement.Drawer]: { status: next, ...(remember && { userStatusPreference: next }) },
    });
  }

  /**
   * The choice is also stored as a preference, so resetUI brings it back. The toggles for media
   * and tools store none, and a reset overrides them.
   */
  toggleColumn(show = !this.isShown(ViewUIElement.Column)): void {
    const status = show ? Show : Collapse;
    this.changeUI({ [ViewUIElement.Column]: { status, userStatusPreference: status } });
  }

  toggleMedia(show = !this.isShown(ViewUIElement.Media)): void {
    this.changeUI({ [ViewUIElement.Media]: { status: show ? Show : Collapse } });
  }

  toggleTools(show = !this.isShown(ViewUIElement.Tools)): void {
    this.changeUI({ [ViewUIElement.Tools]: { status: show ? Show : Collapse } });
  }

  /**
   * Returns to the select tool first, so that no other tool stays active without its toolbar. The
   * panels get Hide, whereas their own toggles only go as far as Collapse.
   */
  closeToolbar(): void {
    this.selectTool(Tool.Select);
    this.changeUI({
      [ViewUIElement.Media]: { status: Hide },
      [ViewUIElement.Tools]: { status: Hide },
      [ViewUIElement.VisibilityLayers]: { status: Hide },
    });
  }

  /** The panels of search and layers share one place. */
  toggleSearch(_mode?: unknown, show = !this.isShown(ViewUIElement.Search)): void {
    // `show` is the second parameter and the first is ignored, so a caller that wants a fixed
    // outcome has to pass something in front of it. The other panels give way only on opening;
    // closing search does not bring them back.
    this.changeUI({
      [ViewUIElement.Search]: { status: show ? Show : Collapse },
      ...(show && {
        [ViewUIElement.VisibilityLayers]: { status: Collapse },
        [ViewUIElement.NodeInfo]: { status: Hide },
      }),
    });
  }

  toggleLayers(show?: boolean): void {
    // The sliders read the skin's paint from the scene, and would store the glass around a revealed object.
    if (this.store.selectSnapshot(EngineNodesState.getRevealedIds)) this.clearSelectedNodes();
    // The layout decides which mechanism applies: in the drawer the layers are a content mode, in
    // the column a panel with its own status. An undefined `show` is passed on and lets the chosen
    // method work out its own default.
    const layout = this.viewUIService.getViewLayout(this.store.selectSnapshot(ViewState.getLayout));
    if (layout === InfoLayout.Drawer) this.toggleLayersDrawer(show);
    else this.toggleLayersColumn(show);
  }

  toggleLayersColumn(show = !this.isShown(ViewUIElement.VisibilityLayers)): void {
    this.changeUI({
      [ViewUIElement.VisibilityLayers]: { status: show ? Show : Collapse },
      ...(show && { [ViewUIElement.Search]: { status: Collapse }, [ViewUIElement.NodeInfo]: { status: Hide } }),
    });
  }

  toggleLayersDrawer(
    show = this.store.selectSnapshot(ViewState.getContentMode) !== ContentMode.VisibilityLayers,
  ): void {
    // The mode is set before the drawer opens, so it opens on the layers. Closing needs no such
    // step, because toggleDrawer resets the mode when asked to hide.
    if (show) this.setContentMode(ContentMode.VisibilityLayers);
    this.toggleDrawer(show ? Show : Hide);
  }

  /**
   * Flips the `shown` field of the labels entry, which is separate from its status; a missing
   * entry counts as not shown and turns on. toggleLabels below leaves this entry alone and
   * dispatches an engine action instead.
   */
  showLabels(shown = !this.getUI()[ViewUIElement.Labels]?.shown): void {
    this.changeUI({ [ViewUIElement.Labels]: { shown } });
  }

  toggleLabels(show: boolean): void {
    this.store.dispatch(new ToggleLabels(show));
  }

  /**
   * Any mode other than "pan" switches to panning, so the first call always leaves rotation.
   */
  togglePan(): void {
    const isPanning = this.store.selectSnapshot(EngineCameraState.getPanMode) === "pan";
    this.store.dispatch(new SetCameraMode(isPanning ? "rotate" : "pan"));
  }

  async toggleHelp(tab = HelpTab.Basics): Promise<void> {
    // The dialog's code is imported on demand. The check for open dialogs comes after the wait, so
    // a second call made during loading finds the first one's dialog and does not stack another on
    // top.
    const loaded = await this.dialogLoader.load(import("../help/help-dialog.component"));
    if (!loaded || loaded.dialogs.openDialogs.length) return;
    const size = { maxWidth: "100vw", maxHeight: "100vh", height: "100%", width: "100%" };
    loaded.dialogs.openCustom(
      loaded.result.HelpDialogComponent,
      { ...size, ariaLabelledBy: "helpTitle", autoFocus: "[role='tab'][aria-selected='true']", data: { tab } },
      { disableStyling: true },
    );
  }

  toggleInteract(show: boolean): void {
    this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.Interact, show));
  }

  /**
   * Two separate pieces of state change together: the flag and the window in the list of open
   * ones.
   */
  toggleOnDemand(onDemand: boolean): void {
    this.store.dispatch(new ViewActions.SetOnDemand(onDemand));
    this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.OnDemand, onDemand));
  }

  toggleTutorial(show: boolean): void {
    this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.Tutorial, show));
    // True starts at the introduction, page index -1, and marks the tutorial as seen. Closing
    // leaves the page index as it was.
    if (show) this.store.dispatch(new ViewActions.StartTutorial(true));
  }

  /**
   * Opening also enables the whiteboard; closing removes only its window and leaves that flag
   * alone.
   */
  toggleWhiteboard(show: boolean): void {
    this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.Whiteboard, show));
    if (show) this.store.dispatch(new ViewActions.SetWhiteboardEnabled(true));
  }

  togglePresentation(): void {
    if (this.store.selectSnapshot(ViewState.getPresentationActive)) this.stopPresentation();
    else this.startPresentation();
  }

  startPresentation(): void {
    this.store.dispatch(new ViewActions.TogglePresentation(true));
  }

  stopPresentation(): void {
    this.store.dispatch(new ViewActions.TogglePresentation(false));
  }

  /** Merges and applies the UI configurations; the first that sets an element wins. */
  setUI(configs: ViewUIConfigs): void {
    const { clientUIConfig, xrUIConfig, quizUIConfig, apiUIConfig, urlUIConfig, chapterUIConfig, baseUIConfig } =
      configs;
    // Reduced from the left, so the order here is the priority. If the URL and the chapter both
    // set an element, the URL's value stays.
    const layers = [clientUIConfig, xrUIConfig, quizUIConfig, apiUIConfig, urlUIConfig, chapterUIConfig, baseUIConfig];
    const config = layers.reduce<ViewUIConfig>((merged, layer) => mergeUIConfig(merged, layer), {});
    // Users who prefer reduced motion need the controls that pause an animation.
    const wantsStillness = this.store.selectSnapshot(ReducedMotionState.getPrefersReducedMotion);
    // Spread last when applied, so for these users the full media controls override every layer,
    // even the client's.
    const media = wantsStillness ? { media: MediaControlsMode.Full } : {};
    this.store.dispatch(new ViewUIActions.SetUI(applyUIConfig(this.getUI(), { ...config, ...media })));
  }

  /** Brings every panel back to how the chapter starts, or hides all while a window covers the page. */
  resetUI(): void {
    // The snapshot belongs to the store and must not be written to, so the changes go into a deep
    // copy.
    const ui = structuredClone(this.getUI());
    const elements = Object.keys(ui) as ViewUIElement[];
    if (this.viewUIService.isUIHidden()) {
      // Only the status is overwritten. Stored preferences survive, so the next reset without a
      // covering window restores them.
      for (const element of elements) ui[element]!.status = Hide;
    } else {
      const drawer = ui[ViewUIElement.Drawer];
      // During a quiz the drawer keeps its present status. This runs before the loop so that a
      // remembered preference can still override it.
      if (drawer && !this.isQuizActive()) drawer.status = drawer.isExpandedInitially ? Show : Hide;
      for (const element of elements) {
        const entry = ui[element]!;
        if (entry.userStatusPreference) entry.status = entry.userStatusPreference;
        else if (element !== ViewUIElement.Drawer) entry.status = Show;
      }
      // These fixed values come after the loop because they have to win over both the general Show
      // and any preference. The entries must exist, since a missing one would throw here.
      ui[ViewUIElement.Search]!.status = Collapse;
      ui[ViewUIElement.VisibilityLayers]!.status = Collapse;
      ui[ViewUIElement.NodeInfo]!.status = Hide;
      ui[ViewUIElement.Media]!.status = Collapse;
      ui[ViewUIElement.QuizPrompt]!.status = this.store.selectSnapshot(QuizState.hasQuiz) ? Show : Hide;
    }
    this.store.dispatch(new ViewUIActions.SetUI(ui));
  }

  async observeMaterialOverlay(): Promise<void> {
    // The observer is stored before the wait, so that a call to unobserveMaterialOverlay in the
    // meantime can clear the field. The comparison below then fails and nothing is watched. A
    // repeated call reuses the same observer.
    const observer = (this.overlayObserver ??= new MutationObserver(() =>
      this.overlayChanges.next(this.isMaterialOverlayOut()),
    ));
    this.overlayLayer = (await this.getDialogs()).layer;
    // Only direct children of the layer are watched. The stream can repeat a value: a second
    // dialog opening above the first emits true again.
    if (observer === this.overlayObserver) observer.observe(this.overlayLayer, { childList: true });
  }

  unobserveMaterialOverlay(): void {
    this.overlayObserver?.disconnect();
    this.overlayObserver = undefined;
  }

  /**
   * Counts the layer's children at this moment. It gives false until observeMaterialOverlay has
   * fetched the layer, and keeps working after watching stops, since the layer is retained.
   */
  isMaterialOverlayOut(): boolean {
    return !!this.overlayLayer?.childElementCount;
  }

  isMaterialMenuOut(): boolean {
    return !!this.overlayLayer?.querySelector("[role='menu']");
  }

  /**
   * True also when the element itself has the focus, because `contains` includes the node it is
   * called on.
   */
  elementHasFocus(element: Element | null | undefined): boolean {
    return !!element?.contains(document.activeElement);
  }

  /** How far the element's style moves it, in whole pixels. */
  getComputedTransform(element: Element): { x: number; y: number } | null {
    // The browser reports a matrix of 6 values or, in 3D, 16, with the translation at index 4 or
    // 12. "matrix(1, 0, 0, 1, 24.6, -8)" becomes x 24 and y -8, as parseInt cuts off the fraction.
    // Without a transform the text is "none", which leaves no numbers and returns null.
    const parts = getComputedStyle(element)
      .transform.replace(/^matrix(3d)?\(|\)$/g, "")
      .split(",")
      .map((part) => Number.parseInt(part, 10));
    const [x, y] = parts.length === 16 ? parts.slice(12) : parts.slice(4);
    return Number.isInteger(x) && Number.isInteger(y) ? { x, y } : null;
  }

  private getUI(): ViewUIEntries {
    return this.store.selectSnapshot(ViewUIState.getUI);
  }

  private getStatus(element: ViewUIElement): ViewUIStatus | undefined {
    return this.getUI()[element]?.status;
  }

  private isShown(element: ViewUIElement): boolean {
    return this.getStatus(element) === Show;
  }

  private isQuizActive(): boolean {
    return this.store.selectSnapshot(QuizState.getQuizModeActive);
  }

  /**
   * Each change is laid over the element's current entry, so setting a status keeps fields such as
   * userStatusPreference. Only the named elements are part of the action.
   */
  private changeUI(changes: Partial<Record<ViewUIElement, Partial<ViewUIEntry>>>): void {
    const ui = this.getUI();
    const changed = Object.entries(changes).map(([element, change]) => [
      element,
      { ...ui[element as ViewUIElement], ...change },
    ]);
    this.store.dispatch(new ViewUIActions.SetUI(Object.fromEntries(changed) as ViewUIEntries));
  }
}
