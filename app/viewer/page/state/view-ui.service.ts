/*
 * Answers which parts of the viewer's interface show at this moment. Callers ask isVisible, which
 * uses the element's own rule where the table has one and otherwise isUIVisible, the common check
 * of entry, status and hidden interface. The rules add conditions such as quiz mode, canvas
 * height, the chapter's content and the choice between column and drawer. Several rules call one
 * another, so a change to one can move other elements too. The service keeps no answers: each
 * question reads the store again and, for the layout, the window's size.
 */
import { Injectable, inject } from "@angular/core";
import { AnimationService } from "@app/story/chapters/animation.service";
import { CanvasHeightBreakpoint } from "@app/engine/engine.records";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { LoadProgressState } from "@app/engine/loading/load-progress.state";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { QuizState } from "@app/story/quiz/quiz.state";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { hasContentBlocksText, hasShownContent } from "@app/story/blocks/content-blocks";
import { LabelsState } from "@app/story/labels/labels.state";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryState } from "@app/story/open/story.state";
import { hasVisibilityLayers } from "@app/story/chapters/visibility-layers";
import { AudioPlaybackType } from "@app/media/audio-playback-type";
import { MediaService } from "@app/media/media.service";
import { Store, type TypedSelector } from "@ngxs/store";
import { LayoutState } from "./layout.state";
import { ViewUIElement, type ViewUIEntries, ViewUIStatus } from "@app/core/view/view-ui.elements";
import { LoaderTemplate } from "@app/core/view/view-ui.records";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ContentMode, ViewLayout, ViewWindow } from "@app/core/view/view.records";
import { ViewState } from "./view.state";
import { isSiteHeaderCounted } from "../view-height";

/** The form that the info panel takes. */
export enum InfoLayout {
  Drawer = "drawer",
  Column = "column",
}

/** How much there is to show. */
export type ContentAmount = "full" | "titleOnly" | "none";

/**
 * Values taken at one moment by getBase; they don't follow later changes in the store.
 */
export interface ViewUIBase {
  ui: ViewUIEntries;
  layout: ViewLayout;
  horizontalBreakpoint: HorizontalBreakpoint | null;
  canvasHeightBreakpoint: CanvasHeightBreakpoint;
  quizActive: boolean;
  hideUI: boolean;
}

/** Windows that leave nothing of the interface beside them. */
const COVERING_WINDOWS: readonly (ViewWindow | null)[] = [
  ViewWindow.OnDemand,
  ViewWindow.Interact,
  ViewWindow.Tutorial,
  ViewWindow.Whiteboard,
  ViewWindow.XRLoader,
];

/** A low landscape window still has room for the column from this width on, up to this height. */
const LOW_WINDOW = { width: 708, height: 384 };

const getAmount = (isFull: boolean, title: string | null | undefined): ContentAmount => {
  // Full content wins even without a title. Otherwise a title made of blanks counts as none.
  if (isFull) return "full";
  return title?.trim() ? "titleOnly" : "none";
};

/** Decides from what the store holds now which parts of the viewer's interface are visible. */
@Injectable({ providedIn: "root" })
export class ViewUIService {
  private readonly store = inject(Store);
  private readonly animationService = inject(AnimationService);
  private readonly mediaService = inject(MediaService);

  /** Elements with a rule of their own; all others follow their entry. */
  private readonly rules: Partial<Record<ViewUIElement, () => boolean>> = {
    // The arrow functions keep this service as their "this" when isVisible calls them from the
    // table.
    [ViewUIElement.Audio]: () => this.isAudioVisible(),
    [ViewUIElement.Camera]: () => this.isCameraVisible(),
    [ViewUIElement.Column]: () => this.isColumnVisible(),
    [ViewUIElement.ColumnToggle]: () => this.isColumnToggleVisible(),
    [ViewUIElement.Drawer]: () => this.isDrawerVisible(),
    [ViewUIElement.DrawerToggle]: () => this.isDrawerToggleVisible(),
    [ViewUIElement.Fullscreen]: () => this.isFullScreenVisible(),
    [ViewUIElement.LabelList]: () => this.isFixedLabelListVisible(),
    [ViewUIElement.Logo]: () => this.isLogoVisible(),
    [ViewUIElement.Media]: () => this.isMediaVisible(),
    [ViewUIElement.ToolbarOverflow]: () => this.isToolbarOverflowVisible(),
    [ViewUIElement.QuizPrompt]: () => this.isQuizPromptVisible(),
    [ViewUIElement.Pagination]: () => this.isPaginationVisible(),
    [ViewUIElement.Playthrough]: () => this.isPlaythroughVisible(),
    [ViewUIElement.Search]: () => this.isSearchVisible(),
    [ViewUIElement.TitleOnly]: () => this.isTitleOnlyVisible(),
    [ViewUIElement.ToggleLabels]: () => this.isToggleLabelsVisible(),
    [ViewUIElement.Tools]: () => this.isToolsVisible(),
    [ViewUIElement.Toolbar]: () => this.isToolbarVisible(),
    [ViewUIElement.Undo]: () => this.isUndoVisible(),
    [ViewUIElement.VisibilityLayers]: () => this.isVisibilityLayersVisible(),
    [ViewUIElement.SkinLayers]: () => this.isSkinLayersVisible(),
    [ViewUIElement.Whiteboard]: () => this.isWhiteboardVisible(),
  };

  getBase(): ViewUIBase {
    return {
      ui: this.read(ViewUIState.getUI),
      layout: this.read(ViewState.getLayout),
      horizontalBreakpoint: this.read(BreakpointState.getHorizontalBreakpoint),
      canvasHeightBreakpoint: this.read(EngineSelectors.getCanvasHeightBreakpoint),
      quizActive: this.read(QuizState.getQuizModeActive),
      hideUI: this.isUIHidden(),
    };
  }

  /** Nothing of the interface shows: the first chapter still loads, or a window covers the page. */
  isUIHidden(): boolean {
    const openWindow = this.read(ViewState.getOpenWindow);
    // Only the Circle template hides the interface while the loader window is open, and only for
    // the first chapter.
    const template = this.read(ViewUIState.getUI)[ViewUIElement.Loader]?.template;
    // Written as <= 0 so that a negative index counts as the first chapter too.
    const isFirstChapter = this.read(StoryChaptersSelectors.getSelectedChapterIndex) <= 0;
    // One condition is enough. The load progress has to be exactly 0; a value that is missing
    // hides nothing.
    return (
      (openWindow === ViewWindow.Loader && isFirstChapter && template === LoaderTemplate.Circle) ||
      this.read(LoadProgressState.getStoryLoadProgress) === 0 ||
      COVERING_WINDOWS.includes(openWindow)
    );
  }

  isVisible(element: ViewUIElement): boolean {
    // With ?? a rule's false is final, and only an element without a rule gets to isUIVisible.
    return this.rules[element]?.() ?? this.isUIVisible(element);
  }

  /**
   * The rules build on this method. If one asked isVisible about its own element instead, it would
   * call itself without end.
   */
  isUIVisible(element: ViewUIElement): boolean {
    const entry = this.read(ViewUIState.getUI)[element];
    if (!entry) {
      console.warn(`Attempting to check visibility of a non-existent element: ${element}`);
      return false;
    }
    // Only the status Hide is turned away here. Collapse passes, so a rule that cares about it has
    // to check it itself, as isColumnVisible does.
    return entry.enable && entry.status !== ViewUIStatus.Hide && !this.isUIHidden();
  }

  /**
   * Looks at the setting alone, not at the status or at whether the interface is hidden. That
   * makes it usable before the first chapter has loaded.
   */
  isUIEnabled(element: ViewUIElement): boolean {
    return this.read(ViewUIState.getUI)[element]?.enable ?? false;
  }

  /**
   * Settles the configured layout into one of two forms. ColumnOnly and DrawerOnly are final;
   * otherwise the window's shape and width decide.
   */
  getViewLayout(layout: ViewLayout): InfoLayout {
    if (layout === ViewLayout.ColumnOnly) return InfoLayout.Column;
    if (layout === ViewLayout.DrawerOnly) return InfoLayout.Drawer;
    const { innerWidth, innerHeight } = window;
    // A portrait window gets the drawer however wide it is. A square one goes on to the checks
    // below.
    if (innerWidth < innerHeight) return InfoLayout.Drawer;
    // The header takes height from the window, so the limit for a low window grows by it when it
    // is counted.
    const header = isSiteHeaderCounted(this.read(LayoutState.getSiteHeader))
      ? this.read(LayoutState.getSiteHeaderHeight)
      : 0;
    // With a counted header of 60 the limit is 384 + 60 = 444, so a window of 800 by 440 gets the
    // column. Without the header it would depend on the breakpoint.
    const isLow = innerHeight <= LOW_WINDOW.height + header && innerWidth >= LOW_WINDOW.width;
    // An unknown breakpoint counts as XSmall and so leads to the drawer unless the window is low.
    const breakpoint = this.read(BreakpointState.getHorizontalBreakpoint) ?? HorizontalBreakpoint.XSmall;
    return isLow || breakpoint >= HorizontalBreakpoint.Large ? InfoLayout.Column : InfoLayout.Drawer;
  }

  getChapterVisibility(): ContentAmount {
    const chapter = this.read(StoryChaptersSelectors.getSelectedChapter);
    if (!chapter) return "none";
    // Labels and legend count only while their elements are enabled, whereas content blocks count
    // regardless of settings. With none of these the chapter's name decides between "titleOnly"
    // and "none".
    const isFull =
      (this.isUIEnabled(ViewUIElement.LabelList) && this.hasLabels()) ||
      hasContentBlocksText(chapter.contentBlocks) ||
      (this.isUIEnabled(ViewUIElement.Legend) && (chapter.legend ?? []).length > 0) ||
      hasShownContent(chapter.contentBlocks);
    return getAmount(isFull, chapter.displayName);
  }

  getLabelInfoVisibility(): ContentAmount {
    const label = this.read(LabelsState.getSelectedLabel);
    // A label with a title but no shown blocks gives "titleOnly", which is still enough to open
    // the drawer in isDrawerVisible.
    return getAmount(hasShownContent(label?.contentBlocks), label?.title);
  }

  getQuizVisibility(): ContentAmount {
    return this.read(QuizState.getQuizModeActive) ? "full" : "none";
  }

  /**
   * Undefined means that the mode is none of the three handled here, which differs from "none" for
   * a mode without content.
   */
  getVisibleContent(mode: ContentMode): ContentAmount | undefined {
    if (mode === ContentMode.ChapterInfo) return this.getChapterVisibility();
    if (mode === ContentMode.LabelInfo) return this.getLabelInfoVisibility();
    return mode === ContentMode.Quiz ? this.getQuizVisibility() : undefined;
  }

  /** A playthrough shows the switch even where the chapter doesn't offer it. */
  isAudioVisible(): boolean {
    const chapter = this.read(StoryChaptersSelectors.getSelectedChapter);
    if (!chapter || this.isUIHidden()) return false;
    const isForced = this.read(ViewState.getForceAudio);
    const lang = this.read(ViewState.getViewLanguage);
    const hasAudio = this.mediaService.getChapterAudioPlaybackType(chapter, lang, isForced) !== AudioPlaybackType.None;
    // Forcing replaces the enabled setting only. The chapter still needs audio, and the status
    // Hide still wins.
    const isOffered = isForced || this.isUIEnabled(ViewUIElement.Audio);
    return hasAudio && isOffered && this.getStatus(ViewUIElement.Audio) !== ViewUIStatus.Hide;
  }

  isCameraVisible(): boolean {
    return this.isUIVisible(ViewUIElement.Camera);
  }

  /**
   * Four things must come together: the column isn't collapsed, the layout asks for a column,
   * there is something to show, and the common check passes.
   */
  isColumnVisible(): boolean {
    return (
      this.getStatus(ViewUIElement.Column) !== ViewUIStatus.Collapse &&
      this.isLayout(InfoLayout.Column) &&
      this.hasContent() &&
      this.isUIVisible(ViewUIElement.Column)
    );
  }

  /** How column and drawer stand as soon as the first chapter has loaded, and whether the list of chapters is there. */
  foresee(): { column: boolean; drawer: ViewUIStatus; pagination: boolean } {
    // Reads what the user preferred instead of the present status, and isUIEnabled instead of
    // isUIVisible, because the latter is false as long as the interface is hidden.
    const { column, drawer } = this.read(ViewUIState.getUI);
    const isColumn =
      column?.userStatusPreference !== ViewUIStatus.Collapse &&
      this.isLayout(InfoLayout.Column) &&
      this.hasContent() &&
      this.isUIEnabled(ViewUIElement.Column);
    const hasDrawer = this.isLayout(InfoLayout.Drawer) && this.hasContent() && this.isUIEnabled(ViewUIElement.Drawer);
    // The user's preference comes first, then the configured start. With neither, the drawer is
    // foreseen as hidden.
    const drawerStatus =
      drawer?.userStatusPreference ?? (drawer?.isExpandedInitially ? ViewUIStatus.Show : ViewUIStatus.Hide);
    // The drawer's status is reported only where the layout uses a drawer with content; otherwise
    // it is Hide, whatever the user preferred.
    return {
      column: isColumn,
      drawer: hasDrawer ? drawerStatus : ViewUIStatus.Hide,
      pagination: this.hasManyChapters() && this.isUIEnabled(ViewUIElement.Pagination),
    };
  }

  /**
   * Leaves out the column's status on purpose of use: a collapsed column still needs its toggle,
   * or it could not be opened again.
   */
  isColumnToggleVisible(): boolean {
    return (
      !this.isUIHidden() &&
      this.isLayout(InfoLayout.Column) &&
      this.hasContent() &&
      this.isUIEnabled(ViewUIElement.Column)
    );
  }

  isDrawerVisible(): boolean {
    if (this.isUIHidden() || !this.isLayout(InfoLayout.Drawer)) return false;
    // Stands before the checks of content and entry, so the quiz has its drawer even where the
    // chapter has nothing to show or the drawer is disabled.
    if (this.read(QuizState.getQuizModeActive)) return true;
    if (!this.hasContent()) return false;
    // Information on a label opens the drawer past its setting and status, and a title alone
    // suffices.
    if (this.read(ViewState.getContentMode) === ContentMode.LabelInfo) return this.getLabelInfoVisibility() !== "none";
    return this.isUIVisible(ViewUIElement.Drawer);
  }

  /**
   * Offered only for a chapter with full content outside a quiz. The drawer's own entry blocks the
   * toggle only when it is explicitly disabled; a missing one doesn't.
   */
  isDrawerToggleVisible(): boolean {
    return (
      this.isLayout(InfoLayout.Drawer) &&
      this.getChapterVisibility() === "full" &&
      this.read(ViewUIState.getUI)[ViewUIElement.Drawer]?.enable !== false &&
      !this.read(QuizState.getQuizModeActive) &&
      this.isUIVisible(ViewUIElement.DrawerToggle)
    );
  }

  isFullScreenVisible(): boolean {
    // On the mobile web the button is left out whatever its entry says.
    return !this.read(ViewState.getIsMobileWeb) && this.isUIVisible(ViewUIElement.Fullscreen);
  }

  isFixedLabelListVisible(): boolean {
    const blocks = this.read(StoryChaptersSelectors.getSelectedChapterContentBlocks);
    // A chapter that places its labels in a content block already shows them there, so the fixed
    // list would repeat them.
    return (
      this.hasLabels() &&
      !blocks.some(({ type }) => type === ContentBlockType.Labels) &&
      this.isUIVisible(ViewUIElement.LabelList)
    );
  }

  /** An open media bar takes the logo's place. */
  isLogoVisible(): boolean {
    const openWindow = this.read(ViewState.getOpenWindow);
    // Checked by name because isUIHidden isn't asked here: the logo stays while the first chapter
    // loads and under the other covering windows.
    if (openWindow === ViewWindow.OnDemand || openWindow === ViewWindow.Interact) return false;
    // The bar's status has to be Show. One without a status may be visible and still leaves the
    // logo in place, and so does the mobile web.
    const isCovered =
      this.getStatus(ViewUIElement.Media) === ViewUIStatus.Show &&
      !this.read(ViewState.getIsMobileWeb) &&
      this.isMediaVisible();
    return !isCovered && this.isUIEnabled(ViewUIElement.Logo);
  }

  /**
   * Needs a selected chapter with an animation, and a canvas that isn't tiny.
   */
  isMediaVisible(): boolean {
    const chapter = this.read(StoryChaptersSelectors.getSelectedChapter);
    return (
      !this.isTiny() &&
      !!chapter?.id &&
      this.animationService.isChapterAnimated(chapter) &&
      this.isUIVisible(ViewUIElement.Media)
    );
  }

  /** The menu holds what is always there, and on a low canvas the tools too. */
  isToolbarOverflowVisible(): boolean {
    // Asked through isUIVisible further down, because the rules for search and visibility layers
    // answer false on a tiny canvas, which is just when these count for the menu.
    const moved = [ViewUIElement.Tools, ViewUIElement.VisibilityLayers, ViewUIElement.Search, ViewUIElement.Whiteboard];
    // Each condition alone brings up the menu. Help counts only on a canvas that isn't tiny, the
    // four elements above only on one that is.
    return (
      (!this.isTiny() && this.isUIVisible(ViewUIElement.Help)) ||
      this.isToggleLabelsVisible() ||
      this.isQuizInMenu() ||
      (this.isTiny() && moved.some((element) => this.isUIVisible(element))) ||
      this.isUIVisible(ViewUIElement.ToolbarOverflow)
    );
  }

  isQuizPromptVisible(): boolean {
    return this.isUIVisible(ViewUIElement.QuizPrompt);
  }

  isPaginationVisible(): boolean {
    // A single chapter needs no paging, and during a quiz it is off whatever the entry says.
    return (
      this.hasManyChapters() && !this.read(QuizState.getQuizModeActive) && this.isUIVisible(ViewUIElement.Pagination)
    );
  }

  /**
   * Depends on the view mode of the selected bookmark, not on whether a quiz is running.
   */
  isPlaythroughVisible(): boolean {
    return (
      this.hasManyChapters() &&
      this.read(BookmarksSelectors.getSelectedBookmarkViewMode) !== BookmarkViewMode.Quiz &&
      this.isUIVisible(ViewUIElement.Playthrough)
    );
  }

  isSearchVisible(): boolean {
    return !this.isTiny() && this.isUIVisible(ViewUIElement.Search);
  }

  /** The title floats over the canvas wherever no open column shows it. */
  isTitleOnlyVisible(): boolean {
    if (this.isUIHidden() || this.read(QuizState.getQuizModeActive)) return false;
    // With a drawer the title floats if the drawer is enabled, whether or not it is open, or if
    // the chapters can be paged.
    if (this.isLayout(InfoLayout.Drawer)) return this.isUIEnabled(ViewUIElement.Drawer) || this.isPaginationVisible();
    if (!this.isUIEnabled(ViewUIElement.Column)) return this.isPaginationVisible();
    // A chapter that has only a name keeps the column shut, since hasContent asks for "full", so
    // its title floats instead. The same goes for a collapsed column.
    return this.getChapterVisibility() !== "full" || this.getStatus(ViewUIElement.Column) === ViewUIStatus.Collapse;
  }

  isToggleLabelsVisible(): boolean {
    // Without labels in the chapter there is nothing to switch.
    return this.hasLabels() && this.isUIVisible(ViewUIElement.ToggleLabels);
  }

  isToolsVisible(): boolean {
    return this.isUIVisible(ViewUIElement.Tools);
  }

  isToolbarVisible(): boolean {
    return this.isUIVisible(ViewUIElement.Toolbar);
  }

  isUndoVisible(): boolean {
    // The element's status isn't looked at, only its setting and whether the interface is hidden.
    return !this.isUIHidden() && this.isUIEnabled(ViewUIElement.Undo);
  }

  isVisibilityLayersVisible(): boolean {
    if (this.isTiny()) return false;
    const hasSkins = this.isSkinLayersVisible();
    const hasLayers = hasVisibilityLayers(this.read(StoryChaptersSelectors.getSelectedChapterSrcLayers));
    // Skins alone bring up this element, even where the chapter has no layers or the entry for
    // layers is off.
    return hasSkins || (hasLayers && this.isUIVisible(ViewUIElement.VisibilityLayers));
  }

  isSkinLayersVisible(): boolean {
    const schema = this.read(StoryState.getVariantSchema("skin")) as object | undefined;
    // A schema without keys counts as no skins. The canvas is checked here as well as in
    // isVisibilityLayersVisible, because isVisible also calls this rule directly.
    return !!schema && Object.keys(schema).length > 0 && !this.isTiny() && this.isUIVisible(ViewUIElement.SkinLayers);
  }

  isWhiteboardVisible(): boolean {
    return this.isUIVisible(ViewUIElement.Whiteboard);
  }

  /**
   * Takes the value once, without a subscription, so whoever wants to follow a change has to ask
   * again.
   */
  private read<Value>(selector: TypedSelector<Value>): Value {
    return this.store.selectSnapshot(selector);
  }

  /**
   * Undefined stands both for a missing entry and for one without a status.
   */
  private getStatus(element: ViewUIElement): ViewUIStatus | undefined {
    return this.read(ViewUIState.getUI)[element]?.status;
  }

  /**
   * Both layouts are answered through getViewLayout, so at any one time exactly one of Drawer and
   * Column holds.
   */
  private isLayout(layout: InfoLayout): boolean {
    return this.getViewLayout(this.read(ViewState.getLayout)) === layout;
  }

  private isTiny(): boolean {
    return this.read(EngineSelectors.getCanvasHeightBreakpoint) === CanvasHeightBreakpoint.Tiny;
  }

  private hasLabels(): boolean {
    return this.read(LabelsState.getChapterLabels).length > 0;
  }

  /**
   * One chapter or none offers nothing to page or play through.
   */
  private hasManyChapters(): boolean {
    return this.read(StoryChaptersSelectors.getChapterCount) > 1;
  }

  /** An info panel without anything in it doesn't open. */
  private hasContent(): boolean {
    const mode = this.read(ViewState.getContentMode);
    // A chapter with only a title counts as empty here.
    if (mode === ContentMode.ChapterInfo) return this.getChapterVisibility() === "full";
    // In quiz mode the quiz has to be active. Other modes, information on a label among them,
    // always pass, which is why isDrawerVisible checks the label itself.
    return mode !== ContentMode.Quiz || this.getQuizVisibility() === "full";
  }

  private isQuizInMenu(): boolean {
    // All of these must hold: the quiz goes into the menu only on the mobile web, and only while
    // it exists, is enabled and isn't locked.
    return (
      this.read(ViewState.getIsMobileWeb) &&
      this.read(QuizState.hasQuiz) &&
      this.read(QuizState.getQuizEnabled) &&
      !this.read(QuizState.getQuizModeLocked) &&
      this.read(BookmarksSelectors.getSelectedBookmarkViewMode) !== BookmarkViewMode.Content &&
      this.isUIVisible(ViewUIElement.QuizPrompt)
    );
  }
}
