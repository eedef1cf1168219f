/*
 * Keeps the viewer's shared settings in one NGXS slice: content mode, open windows, device
 * abilities, tutorial, whiteboard and the requested UI configurations. Actions come in through the
 * handlers, which patch the slice, and screens read it through the static selectors. patchState
 * merges only the top level, so handlers for nested objects first spread the current one. Windows
 * form a list of which one is shown at a time, and the toggle and tutorial handlers work by
 * dispatching further actions. On start the slice takes the tutorial flag from local storage and
 * then follows the browser's fullscreen changes.
 */
import { DestroyRef, Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { InputMode } from "@app/core/records/input-mode";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { NodeInfoSource } from "@app/core/records/node-info-source";
import { WhiteboardDefaults } from "@app/viewer/panels/whiteboard/whiteboard-defaults";
import { WhiteboardAnnotateMode } from "@app/core/view/whiteboard-annotate-mode";
import { Action, type NgxsOnInit, State, type StateContext } from "@ngxs/store";
import { Fullscreen } from "../controls/fullscreen";
import { ViewActions } from "@app/core/view/view.actions";
import {
  ContentMode,
  HelpTab,
  InteractType,
  ViewLayout,
  type ViewStateModel,
  ViewWindow,
  type WhiteboardSettings,
} from "@app/core/view/view.records";
import { lazyStateReader } from "@app/core/util/lazy-state";
import { WidgetActions } from "@app/core/view/widget.actions";
import { mergeUIConfig } from "./view-ui-config";
import type { ViewUIConfig } from "@app/core/view/view-ui.records";

/**
 * Extends the shared model with two fields that are typed only here; other code gets them through
 * getAPIUIConfig and getURLUIConfig.
 */
interface Model extends ViewStateModel {
  /** What the embedding page and the widget's URL ask of the interface; null where they never did. */
  apiUIConfig: ViewUIConfig | null;
  /**
   * Kept apart from the API's configuration because the two rank differently when the interface is
   * merged: the API's wins over the URL's.
   */
  urlUIConfig: ViewUIConfig | null;
}

/**
 * Serves as the initial state, as the second argument of the reader below and as the target of
 * ResetViewState. The loader window is open from the start, and the tutorial's page index -1
 * stands for its introduction, before page 0. tutorialSeen is true only until ngxsOnInit reads the
 * stored value.
 */
const defaults: Model = {
  autoplay: false,
  contentMode: ContentMode.ChapterInfo,
  lang: "en",
  canFullscreen: false,
  canHover: false,
  canTouch: false,
  drawerCoversContent: false,
  fadeout: 3000,
  preventFadeoutEvents: { mouseenter: false, focusin: false, overlay: false },
  forceAudio: false,
  fullscreenActive: false,
  help: { tab: HelpTab.Basics },
  inputEnabled: true,
  inputMode: InputMode.Mouse,
  interactType: InteractType.Play,
  isMobileWeb: false,
  onDemand: false,
  layout: ViewLayout.Default,
  labelsBreakpoint: 480,
  menuOpen: false,
  multiPickModeEnabled: false,
  openWindows: [ViewWindow.Loader],
  toggledPanels: {},
  presentationActive: false,
  startingColumn: "info",
  preferredColumn: null,
  startingTool: null,
  nodeInfo: { show: false, fallback: NodeInfoSource.Wikipedia },
  tutorial: { pageSize: 0, pageIndex: -1 },
  tutorialSeen: true,
  usePrintImage: false,
  whiteboard: {
    enabled: false,
    locked: false,
    hasPaint: false,
    hasText: false,
    brushSize: WhiteboardDefaults.brushSize,
    brushColor: WhiteboardDefaults.brushColor,
    textSize: WhiteboardDefaults.textSize,
    eraserSize: WhiteboardDefaults.eraserSize,
    annotateMode: WhiteboardAnnotateMode.Paint,
  },
  chapterCallToActionSeen: false,
  apiUIConfig: null,
  urlUIConfig: null,
};

type Context = StateContext<Model>;

/**
 * The name has to match the one in the State decorator, as both refer to the same slice.
 */
const read = lazyStateReader<Model>("view", defaults);

/**
 * The check for an empty list is needed because Math.min without arguments returns Infinity, which
 * is no window. The values of ViewWindow thus act as priorities: [5, 2] gives 2.
 */
const lowestOf = (windows: readonly ViewWindow[]): ViewWindow | null => (windows.length ? Math.min(...windows) : null);

/**
 * patchState would replace the whole whiteboard object, so the current settings are spread first
 * and the change laid on top. Changing the brush size in this way keeps the colour and the lock.
 */
function patchWhiteboard({ getState, patchState }: Context, change: Partial<WhiteboardSettings>) {
  patchState({ whiteboard: { ...getState().whiteboard, ...change } });
}

/** What the viewer's screens share while it runs. */
@State<Model>({ name: "view", defaults })
@Injectable()
export class ViewState implements NgxsOnInit {
  private readonly storage = inject(StorageService);
  private readonly destroyed = inject(DestroyRef);

  /**
   * The selectors built with `read` are static, so they can be passed to the store without an
   * instance of this class. Most pick out a single field.
   */
  static getAutoplay = read((state) => state.autoplay);
  static getContentMode = read((state) => state.contentMode);
  static getLabelsBreakpoint = read((state) => state.labelsBreakpoint);
  static getInputEnabled = read((state) => state.inputEnabled);
  static getIsMobileWeb = read((state) => state.isMobileWeb);
  static getFullscreenActive = read((state) => state.fullscreenActive);
  static getPresentationActive = read((state) => state.presentationActive);
  static getDrawerCoversContent = read((state) => state.drawerCoversContent);
  static getShowNodeInfo = read((state) => state.nodeInfo.show);
  static getNodeInfoFallback = read((state) => state.nodeInfo.fallback);
  static getToggledPanels = read((state) => state.toggledPanels);
  static getViewLanguage = read((state) => state.lang);
  static getInteractType = read((state) => state.interactType);
  static getForceAudio = read((state) => state.forceAudio);
  static getOnDemand = read((state) => state.onDemand);
  static getFadeout = read((state) => state.fadeout);
  static getPreferredColumn = read((state) => state.preferredColumn);
  static getStartingColumn = read((state) => state.startingColumn);
  static getStartingTool = read((state) => state.startingTool);
  static getLayout = read((state) => state.layout);
  static getInputMode = read((state) => state.inputMode);
  static getShowHelpTab = read((state) => state.help.tab);
  static getTutorial = read((state) => state.tutorial);
  static getTutorialSeen = read((state) => state.tutorialSeen);
  static getWhiteboardEnabled = read((state) => state.whiteboard.enabled);
  static isWhiteboardLocked = read((state) => state.whiteboard.locked);
  static getWhiteboardBrushSize = read((state) => state.whiteboard.brushSize);
  static getWhiteboardTextSize = read((state) => state.whiteboard.textSize);
  static getWhiteboardEraserSize = read((state) => state.whiteboard.eraserSize);
  static getWhiteboardAnnotateMode = read((state) => state.whiteboard.annotateMode);
  static getWhiteboardBrushColor = read((state) => state.whiteboard.brushColor);
  static getWhiteboardHasPaint = read((state) => state.whiteboard.hasPaint);
  static getWhiteboardHasText = read((state) => state.whiteboard.hasText);
  static getCanTouch = read((state) => state.canTouch);
  static getCanHover = read((state) => state.canHover);
  static getMultiPickModeEnabled = read((state) => state.multiPickModeEnabled);
  static getUsePrintImage = read((state) => state.usePrintImage);
  static getAPIUIConfig = read((state) => state.apiUIConfig);
  static getURLUIConfig = read((state) => state.urlUIConfig);
  static getMenuOpen = read((state) => state.menuOpen);
  static getChapterCallToActionSeen = read((state) => state.chapterCallToActionSeen);

  /** The window that is shown: of the open ones the one with the lowest value. */
  static getOpenWindow = read((state) => lowestOf(state.openWindows));

  /** Something is in use that must not fade away. */
  static getFadeoutPaused = read((state) => Object.values(state.preventFadeoutEvents).some(Boolean));

  /**
   * Builds a new selector on each call, so a caller that uses one repeatedly should keep it. It
   * tells whether the window is in the list, not whether it is the one on screen: with windows 4
   * and 1 open it is true for both, while getOpenWindow gives 1.
   */
  static shouldWindowOpen(window: ViewWindow): (root: object) => boolean {
    return read((state) => state.openWindows.includes(window));
  }

  ngxsOnInit({ patchState }: Context): void {
    const seen = this.storage.getLocalJSON<boolean>(LocalStorageKey.GettingStartedTutorial);
    // The strict comparison turns a missing entry, or anything other than true, into false, so a
    // new visitor counts as not having seen the tutorial.
    patchState({ tutorialSeen: seen === true });
    // Fullscreen can also end without any action, for instance with the Escape key, so the flag
    // follows the browser's event. The DestroyRef is passed explicitly because this hook does not
    // run in an injection context.
    Fullscreen.onFullscreenChange()
      .pipe(takeUntilDestroyed(this.destroyed))
      .subscribe((fullscreenActive) => patchState({ fullscreenActive }));
  }

  @Action(ViewActions.SetAutoplay)
  setAutoplay({ patchState }: Context, { autoplay }: ViewActions.SetAutoplay) {
    patchState({ autoplay });
  }

  @Action(ViewActions.SetContentMode)
  setContentMode({ patchState }: Context, { column }: ViewActions.SetContentMode) {
    // The payload field is called `column` but carries the content mode. A mode is always expected
    // here; the fallback to chapter or quiz is worked out by ViewService before it dispatches.
    patchState({ contentMode: column });
  }

  @Action(ViewActions.SetCanHover)
  setCanHover({ patchState }: Context, { canHover }: ViewActions.SetCanHover) {
    patchState({ canHover });
  }

  @Action(ViewActions.SetCanTouch)
  setCanTouch({ patchState }: Context, { canTouch }: ViewActions.SetCanTouch) {
    patchState({ canTouch });
  }

  @Action(ViewActions.SetCanFullscreen)
  setCanFullscreen({ patchState }: Context, { canFullscreen }: ViewActions.SetCanFullscreen) {
    patchState({ canFullscreen });
  }

  /**
   * One handler serves the viewer's own action and the widget's, so both have to carry a field
   * named `enabled`.
   */
  @Action([ViewActions.SetInputEnabled, WidgetActions.SetInputEnabled])
  setInputEnabled({ patchState }: Context, { enabled }: ViewActions.SetInputEnabled) {
    patchState({ inputEnabled: enabled });
  }

  @Action(WidgetActions.SetAPIConfig)
  setAPIConfig({ getState, patchState }: Context, { config }: WidgetActions.SetAPIConfig) {
    // A new configuration is merged over the earlier ones, so successive calls add up. Null clears
    // them and leaves an empty object, so the field is null only before the first call. The spread
    // makes a copy, so the assignment below does not write into the merge's result.
    const apiUIConfig = config ? { ...mergeUIConfig(config, getState().apiUIConfig) } : {};
    // Skins bring grouped layers with them, and take them away again.
    if (config?.skinLayers === false) apiUIConfig.visibilityLayersMode = config.visibilityLayersMode;
    patchState({ apiUIConfig });
  }

  @Action(WidgetActions.SetURLConfig)
  setURLConfig({ patchState }: Context, { config }: WidgetActions.SetURLConfig) {
    // Replaces the previous value outright, unlike the API's configuration, which accumulates.
    patchState({ urlUIConfig: config });
  }

  @Action(ViewActions.TogglePresentation)
  togglePresentation({ patchState }: Context, { active }: ViewActions.TogglePresentation) {
    // Takes the value it is given; whether to start or stop is decided by togglePresentation in
    // ViewService.
    patchState({ presentationActive: active });
  }

  @Action(ViewActions.SetInteractType)
  setLoaderType({ patchState }: Context, { interactType }: ViewActions.SetInteractType) {
    // Despite the handler's name, this sets the interact type.
    patchState({ interactType });
  }

  @Action(ViewActions.SetForceAudio)
  setForceAudio({ patchState }: Context, { forceAudio }: ViewActions.SetForceAudio) {
    patchState({ forceAudio });
  }

  @Action(ViewActions.SetOnDemand)
  setOnDemand({ patchState }: Context, { onDemand }: ViewActions.SetOnDemand) {
    patchState({ onDemand });
  }

  @Action(ViewActions.SetLayout)
  SetLayout({ patchState }: Context, { layout }: ViewActions.SetLayout) {
    patchState({ layout });
  }

  @Action(ViewActions.ToggleHelpTab)
  toggleHelp({ patchState }: Context, { tab }: ViewActions.ToggleHelpTab) {
    // Replaces the whole help object, which works as long as the tab is its only field. It stores
    // the tab and opens nothing.
    patchState({ help: { tab } });
  }

  @Action(ViewActions.SetInputMode)
  setInputMode({ patchState }: Context, { inputMode }: ViewActions.SetInputMode) {
    patchState({ inputMode });
  }

  @Action(ViewActions.SetTutorial)
  setTutorial({ getState, patchState }: Context, { tutorial }: ViewActions.SetTutorial) {
    // Accepts part of the tutorial's settings and keeps the rest, so the page count and the
    // current page can be set independently.
    patchState({ tutorial: { ...getState().tutorial, ...tutorial } });
  }

  @Action(ViewActions.SetIsMobileWeb)
  setIsMobileWeb({ patchState }: Context, { isMobileWeb }: ViewActions.SetIsMobileWeb) {
    patchState({ isMobileWeb });
  }

  @Action(ViewActions.StartTutorial)
  startTutorial({ getState, patchState, dispatch }: Context, { intro }: ViewActions.StartTutorial) {
    // With the introduction the index is -1, without it 0. The page size is kept, as it is set
    // separately through SetTutorial.
    patchState({ tutorial: { ...getState().tutorial, pageIndex: intro ? -1 : 0 } });
    // Returning the dispatch makes StartTutorial complete only once TutorialSeen has been handled
    // as well.
    return dispatch(new ViewActions.TutorialSeen(true));
  }

  @Action(ViewActions.TutorialSeen)
  tutorialSeen({ patchState }: Context, { seen }: ViewActions.TutorialSeen) {
    // Stored as well as patched, because ngxsOnInit reads this entry on the next start and
    // compares it with true.
    this.storage.setLocalItem(LocalStorageKey.GettingStartedTutorial, seen);
    patchState({ tutorialSeen: seen });
  }

  @Action(ViewActions.TutorialNext)
  tutorialNext({ getState, dispatch }: Context) {
    const { pageIndex, pageSize } = getState().tutorial;
    // Stops at the last page: with 5 pages, index 4 gives min(5, 4) and stays at 4. From the
    // introduction, -1 moves to 0. While the page size is still 0 the upper limit is -1, so the
    // index stays at the introduction.
    return dispatch(new ViewActions.SetTutorial({ pageIndex: Math.min(pageIndex + 1, pageSize - 1) }));
  }

  @Action(ViewActions.TutorialPrevious)
  tutorialPrevious({ getState, dispatch }: Context) {
    const { pageIndex } = getState().tutorial;
    // Never goes below page 0, so stepping back does not return to the introduction at -1; only
    // starting the tutorial with its intro sets that.
    return dispatch(new ViewActions.SetTutorial({ pageIndex: Math.max(pageIndex - 1, 0) }));
  }

  @Action(ViewActions.ToggleNodeInfo)
  toggleNodeInfo({ getState, patchState }: Context, { show }: ViewActions.ToggleNodeInfo) {
    // Keeps the fallback source, which setNodeInfoConfig changes on its own.
    patchState({ nodeInfo: { ...getState().nodeInfo, show } });
  }

  @Action(ViewActions.TogglePanel)
  togglePanel({ getState, patchState }: Context, { panel, show }: ViewActions.TogglePanel) {
    // Sets the given value rather than flipping it. A panel that was never toggled has no key at
    // all, so a reader can tell it apart from one that was switched off.
    patchState({ toggledPanels: { ...getState().toggledPanels, [panel]: show } });
  }

  @Action(ViewActions.SetViewLanguage)
  setViewLanguage({ patchState }: Context, { lang }: ViewActions.SetViewLanguage) {
    patchState({ lang });
  }

  @Action(ViewActions.SetNodeInfoConfig)
  setNodeInfoConfig({ getState, patchState }: Context, { fallback }: ViewActions.SetNodeInfoConfig) {
    // The counterpart of toggleNodeInfo: it changes the source and keeps the visibility.
    patchState({ nodeInfo: { ...getState().nodeInfo, fallback } });
  }

  @Action(ViewActions.SetMultiPickModeEnabled)
  setMultiPickModeEnabled({ patchState }: Context, { enabled }: ViewActions.SetMultiPickModeEnabled) {
    patchState({ multiPickModeEnabled: enabled });
  }

  @Action(ViewActions.SetLabelBreakpoint)
  setLabelBreakpoint({ patchState }: Context, { labelsBreakpoint }: ViewActions.SetLabelBreakpoint) {
    patchState({ labelsBreakpoint });
  }

  @Action(ViewActions.SetStartingColumn)
  setStartingColumn({ patchState }: Context, { column }: ViewActions.SetStartingColumn) {
    patchState({ startingColumn: column });
  }

  @Action(ViewActions.SetPreferredColumn)
  setPreferredColumn({ patchState }: Context, { column }: ViewActions.SetPreferredColumn) {
    patchState({ preferredColumn: column });
  }

  @Action(ViewActions.SetStartingTool)
  setStartingTool({ patchState }: Context, { tool }: ViewActions.SetStartingTool) {
    patchState({ startingTool: tool });
  }

  @Action(ViewActions.SetFadeout)
  setFadeout({ patchState }: Context, { fadeout }: ViewActions.SetFadeout) {
    patchState({ fadeout });
  }

  @Action(ViewActions.SetPreventFadeoutEvent)
  addPreventFadeoutElement({ getState, patchState }: Context, { event, value }: ViewActions.SetPreventFadeoutEvent) {
    // Each event has its own flag, so several reasons can hold off the fadeout at once. If
    // mouseenter and focusin are both true and mouseenter is cleared, getFadeoutPaused stays true
    // until focusin is cleared too.
    patchState({ preventFadeoutEvents: { ...getState().preventFadeoutEvents, [event]: value } });
  }

  @Action(ViewActions.SetUsePrintImage)
  setUsePrintImage({ patchState }: Context, { usePrintImage }: ViewActions.SetUsePrintImage) {
    patchState({ usePrintImage });
  }

  @Action(ViewActions.SetWindows)
  setWindows({ patchState }: Context, { windows }: ViewActions.SetWindows) {
    // Replaces the complete list, closing whatever is not in it. Unlike openWindow, it does not
    // check for duplicates.
    patchState({ openWindows: windows });
  }

  @Action(ViewActions.OpenWindow)
  openWindow({ getState, patchState }: Context, { window }: ViewActions.OpenWindow) {
    const { openWindows } = getState();
    // A window already open is not added again and the state stays untouched, so nothing is
    // notified. The position in the list has no influence on which window is shown.
    if (!openWindows.includes(window)) patchState({ openWindows: [...openWindows, window] });
  }

  @Action(ViewActions.CloseWindow)
  closeWindow({ getState, patchState }: Context, { window }: ViewActions.CloseWindow) {
    const { openWindows } = getState();
    // Without a window given, the shown one closes: [3, 1] becomes [3], and 3 comes into view. The
    // `??` matters, because a window with the value 0 has to count as given. With an empty list
    // the result is null, which matches nothing.
    const closed = window ?? lowestOf(openWindows);
    patchState({ openWindows: openWindows.filter((open) => open !== closed) });
  }

  @Action(ViewActions.ToggleWindow)
  toggleWindow({ getState, dispatch }: Context, { window, show }: ViewActions.ToggleWindow) {
    // Without `show` the list decides, so toggling a window that is open but covered by another
    // closes it rather than bringing it forward.
    const opens = show ?? !getState().openWindows.includes(window);
    // Delegates to the two actions, so the check for duplicates stays in one place, and returns
    // the dispatch so that the toggle completes after them.
    return dispatch(opens ? new ViewActions.OpenWindow(window) : new ViewActions.CloseWindow(window));
  }

  @Action(ViewActions.ToggleMenu)
  toggleMenu({ patchState }: Context, { open }: ViewActions.ToggleMenu) {
    patchState({ menuOpen: open });
  }

  @Action(ViewActions.SetWhiteboardEnabled)
  setWhiteboardEnabled(context: Context, { enabled }: ViewActions.SetWhiteboardEnabled) {
    // This handler and the ones after it for the whiteboard go through patchWhiteboard, so each
    // changes one setting and keeps the others.
    patchWhiteboard(context, { enabled });
  }

  @Action(ViewActions.SetWhiteboardLocked)
  setWhiteboardLocked(context: Context, { locked }: ViewActions.SetWhiteboardLocked) {
    patchWhiteboard(context, { locked });
  }

  @Action(ViewActions.SetWhiteboardBrushSize)
  setWhiteboardBrushSize(context: Context, { brushSize }: ViewActions.SetWhiteboardBrushSize) {
    patchWhiteboard(context, { brushSize });
  }

  @Action(ViewActions.SetWhiteboardBrushColor)
  setWhiteboardBrushColor(context: Context, { brushColor }: ViewActions.SetWhiteboardBrushColor) {
    patchWhiteboard(context, { brushColor });
  }

  @Action(ViewActions.SetWhiteboardTextSize)
  setWhiteboardTextSize(context: Context, { size }: ViewActions.SetWhiteboardTextSize) {
    // The payload's `size` is stored as `textSize`; the brush and the eraser have sizes of their
    // own.
    patchWhiteboard(context, { textSize: size });
  }

  @Action(ViewActions.SetWhiteboardEraserSize)
  setWhiteboardEraserSize(context: Context, { eraserSize }: ViewActions.SetWhiteboardEraserSize) {
    patchWhiteboard(context, { eraserSize });
  }

  @Action(ViewActions.SetWhiteboardAnnotateMode)
  setWhiteboardAnnotateMode(context: Context, { mode }: ViewActions.SetWhiteboardAnnotateMode) {
    // Switches between ways of annotating without touching their sizes or the colour, so each tool
    // finds its settings again on return.
    patchWhiteboard(context, { annotateMode: mode });
  }

  @Action(ViewActions.SetWhiteboardHasPaint)
  setWhiteboardHasPaint(context: Context, { hasPaint }: ViewActions.SetWhiteboardHasPaint) {
    // Paint and text are tracked separately, so clearing one flag does not hide that the other
    // kind is still present.
    patchWhiteboard(context, { hasPaint });
  }

  @Action(ViewActions.SetWhiteboardHasText)
  setWhiteboardHasText(context: Context, { hasText }: ViewActions.SetWhiteboardHasText) {
    patchWhiteboard(context, { hasText });
  }

  @Action(ViewActions.SetChapterCallToActionSeen)
  setChapterCallToActionSeen(
    { patchState }: Context,
    { chapterCallToActionSeen }: ViewActions.SetChapterCallToActionSeen,
  ) {
    patchState({ chapterCallToActionSeen });
  }

  @Action(ViewActions.ResetViewState)
  ResetViewState({ setState }: Context) {
    // setState replaces the entire slice, so both UI configurations return to null and the loader
    // is again the only open window. Local storage is not changed. The shared defaults object
    // itself becomes the state, so handlers must keep replacing nested objects instead of writing
    // into them, or the next reset would start from altered values.
    setState(defaults);
  }
}
