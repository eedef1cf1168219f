import { Injectable, inject } from "@angular/core";
import { LoadProgressState } from "@app/engine/loading/load-progress.state";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { LabelsState } from "@app/story/labels/labels.state";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { Store } from "@ngxs/store";
import { asyncScheduler, combineLatest, debounceTime, distinctUntilChanged, skip, throttleTime } from "rxjs";
import { ViewUIActions } from "@app/core/view/view-ui.actions";
import { ViewUIElement, ViewUIStatus } from "@app/core/view/view-ui.elements";
import { InfoLayout, ViewUIService } from "../state/view-ui.service";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ContentMode, ViewWindow } from "@app/core/view/view.records";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";
import { injectFollow } from "@app/core/events/follow";
import { PageGeometry, watchSize } from "./page-geometry";

/** The elements whose visibility the page computes, in the order in which they are asked. */
const computedElements = [
  ViewUIElement.Audio,
  ViewUIElement.Camera,
  ViewUIElement.Column,
  ViewUIElement.ColumnToggle,
  ViewUIElement.Drawer,
  ViewUIElement.DrawerToggle,
  ViewUIElement.Description,
  ViewUIElement.Fullscreen,
  ViewUIElement.Help,
  ViewUIElement.LabelList,
  ViewUIElement.Legend,
  ViewUIElement.Logo,
  ViewUIElement.Media,
  ViewUIElement.ToolbarOverflow,
  ViewUIElement.NodeInfo,
  ViewUIElement.Pagination,
  ViewUIElement.Playthrough,
  ViewUIElement.QuizPrompt,
  ViewUIElement.Search,
  ViewUIElement.TitleOnly,
  ViewUIElement.Toolbar,
  ViewUIElement.Tools,
  ViewUIElement.ToggleLabels,
  ViewUIElement.Undo,
  ViewUIElement.VisibilityLayers,
  ViewUIElement.SkinLayers,
  ViewUIElement.Whiteboard,
];

/** A burst of changes, such as a new chapter in a resized window, is computed once. In milliseconds. */
const VISIBILITY_QUIET = 30;
const UI_EVENT_INTERVAL = 100;

/** Keeps the interface in step with what the store and the window say. */
@Injectable()
export class InterfaceWatcher {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);
  private readonly viewUIService = inject(ViewUIService);
  private readonly geometry = inject(PageGeometry);
  private readonly applicationEvents = inject(ApplicationEventService);
  private readonly follow = injectFollow();

  /** Computes which elements are visible. */
  initViewUIObserver(canvasArea: Element): void {
    const sources = combineLatest([
      this.store.select(BreakpointState.getHorizontalBreakpoint),
      this.store.select(BreakpointState.getVerticalBreakpoint),
      watchSize(canvasArea),
      this.store.select(ViewState.getOpenWindow),
      this.store.select(ViewState.getContentMode),
      this.store.select(ViewState.getForceAudio),
      this.store.select(StoryChaptersSelectors.getSelectedChapterId),
      this.store.select(LoadProgressState.getStoryLoadProgress),
      this.store.select(ViewUIState.getUI),
      this.store.select(LabelsState.getSelectedLabel),
    ]);
    this.follow(sources.pipe(debounceTime(VISIBILITY_QUIET)), () => {
      const flags = computedElements.map((element) => [element, this.viewUIService.isVisible(element)]);
      this.store.dispatch(new ViewUIActions.ToggleVisible(Object.fromEntries(flags)));
    });
  }

  /** Refreshes the layout on every UI change, and fires the events for embedding pages. */
  initUIObserver(): void {
    const ui = this.store.select(ViewUIState.getUI);
    this.follow(ui, () => this.geometry.refreshLayout());
    this.follow(this.geometry.viewLayout$.pipe(distinctUntilChanged(), skip(1)), (layout) => this.moveLayers(layout));
    const paced = ui.pipe(
      throttleTime(UI_EVENT_INTERVAL, asyncScheduler, { leading: false, trailing: true }),
      distinctUntilChanged(),
    );
    this.follow(paced, (entries) => this.applicationEvents.fireEvent(ApplicationEvent.UIUpdated, entries));
    this.follow(this.store.select(ViewState.getOpenWindow), (openWindow) =>
      this.applicationEvents.fireEvent(ApplicationEvent.UIWindowUpdated, openWindow),
    );
  }

  /** Resets the UI whenever the open window changes; the tour and the start overlay also reset the chapter. */
  initWindowObserver(): void {
    this.follow(this.store.select(ViewState.getOpenWindow), (openWindow) => {
      this.viewService.resetUI();
      if (openWindow === ViewWindow.Tutorial || openWindow === ViewWindow.Interact) this.viewService.resetChapter();
      this.geometry.showLabels();
    });
  }

  /** Column and drawer each have their own place for the layers: open ones follow a device that is turned. */
  private moveLayers(layout: InfoLayout): void {
    const view = this.viewService;
    if (layout === InfoLayout.Column) {
      if (this.store.selectSnapshot(ViewState.getContentMode) !== ContentMode.VisibilityLayers) return;
      view.toggleLayersDrawer(false);
      view.toggleLayersColumn(true);
    } else if (this.store.selectSnapshot(ViewUIState.getUI).visibilityLayers?.status === ViewUIStatus.Show) {
      view.toggleLayersColumn(false);
      view.toggleLayersDrawer(true);
    }
  }
}
