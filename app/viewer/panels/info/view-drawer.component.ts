/*
 * Backs the drawer, whose status and content mode live in the store and are changed through the
 * view service. One handler turns a press of the header into a change of status, another turns
 * scrolling into the header's compact form. Apart from these, a subscription begun in the
 * constructor opens the drawer when a quiz is active on a ready chapter. It ends with the
 * component, which on its way out passes on the focus if the header was last used by key.
 */
import { Component, DestroyRef, computed, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { QuizState } from "@app/story/quiz/quiz.state";
import { ViewQuizComponent } from "@app/quiz/view/view-quiz.component";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { ContentBlocksComponent } from "@app/story/blocks/content-blocks.component";
import { LabelsState } from "@app/story/labels/labels.state";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { EventFenceDirective } from "@app/ui/event-fence.directive";
import { ViewTitleComponent } from "@app/viewer/page/controls/view-title.component";
import { ViewUIElement, ViewUIStatus } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewVisibilityLayersComponent } from "@app/viewer/page/layers/view-visibility-layers.component";
import { ContentMode } from "@app/core/view/view.records";
import { ViewService } from "@app/viewer/page/state/view.service";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Store } from "@ngxs/store";
import { asyncScheduler, combineLatest, debounceTime, filter, observeOn } from "rxjs";
import { InfoScrollDirective } from "./info-scroll.directive";
import { ViewChapterContentComponent } from "./view-chapter-content.component";
import { ViewDrawerHeaderComponent } from "./view-drawer-header.component";

/** The header changes only if the text overflows the drawer by more than this many pixels. */
const SCROLL_THRESHOLD = 21;

/** The info panel of portrait and narrow windows, below the 3D view. */
@Component({
  selector: "app-view-drawer",
  imports: [
    ContentBlocksComponent,
    EventFenceDirective,
    InfoScrollDirective,
    ViewChapterContentComponent,
    ViewDrawerHeaderComponent,
    ViewQuizComponent,
    ViewTitleComponent,
    ViewVisibilityLayersComponent,
  ],
  templateUrl: "./view-drawer.component.html",
  styleUrl: "./view-drawer.component.css",
  host: {
    class: "theme-light",
    // The arrows scroll the text here; beyond the drawer they would turn the camera.
    "(keydown)": "keepArrows($event)",
  },
})
export class ViewDrawerComponent {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);

  protected readonly ContentMode = ContentMode;
  protected readonly links = [ContentBlockType.CTA];
  protected readonly mode = this.store.selectSignal(ViewState.getContentMode);
  protected readonly label = this.store.selectSignal(LabelsState.getSelectedLabel);
  protected readonly quizActive = this.store.selectSignal(QuizState.getQuizModeActive);
  protected readonly isVisible = this.store.selectSignal(ViewUIState.getVisible(ViewUIElement.Drawer));
  private readonly entry = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.Drawer));
  /**
   * Not the opposite of isCollapsed: with the status Hide, or without an entry, both are false.
   */
  protected readonly isOpen = computed(() => this.entry()?.status === ViewUIStatus.Show);
  protected readonly isCollapsed = computed(() => this.entry()?.status === ViewUIStatus.Collapse);

  private readonly scrolled = signal(false);
  private readonly scrollThreshold = signal(false);
  /**
   * Needs text that is scrolled and has enough overflow. A lower header leaves more room for the
   * text, so with a small overflow the scroll position could fall back to 0 and the header would
   * grow again.
   */
  protected readonly isCompact = computed(() => this.scrolled() && this.scrollThreshold());

  /** The header was last pressed by key. */
  private isUsedByKeyboard = false;

  constructor() {
    // Has to run during construction: takeUntilDestroyed without an argument needs an injection
    // context.
    this.initQuizObserver();
    inject(DestroyRef).onDestroy(() => {
      // The header is removed with the drawer, so the button that opens it again takes the focus.
      if (this.isUsedByKeyboard) document.querySelector<HTMLElement>("app-view-drawer-toggle button")?.focus();
    });
  }

  /** Also together with other keys. */
  protected keepArrows(event: KeyboardEvent): void {
    // Only the way up is cut off; the default action stays, so the browser still scrolls.
    if (event.key === "ArrowDown" || event.key === "ArrowUp") event.stopPropagation();
  }

  protected handleToggleClick(): void {
    // Browsers as a rule don't match :focus-visible on a button pressed by mouse, so such a press
    // sets the flag back to false.
    this.isUsedByKeyboard = !!document.activeElement?.matches("app-view-drawer-header button:focus-visible");
    const mode = this.mode();
    // Each mode takes the press differently: label info is left by clearing the label, a quiz
    // moves only between Show and Collapse, and elsewhere the service picks the next status
    // itself.
    if (mode === ContentMode.LabelInfo) this.viewService.clearSelectedLabel();
    else if (mode === ContentMode.Quiz) {
      this.viewService.toggleDrawer(this.isOpen() ? ViewUIStatus.Collapse : ViewUIStatus.Show);
    } else this.viewService.toggleDrawer();
  }

  protected handleContentScroll({ target }: Event): void {
    const { scrollTop, scrollHeight, clientHeight } = target as HTMLElement;
    // The overflow is the full height less the visible one: 520 - 500 = 20 stays within the limit,
    // 522 - 500 = 22 exceeds it. It is measured on each scroll event, as the content may have
    // changed since the last.
    this.scrollThreshold.set(scrollHeight - clientHeight > SCROLL_THRESHOLD);
    this.scrolled.set(scrollTop > 0);
  }

  /** Opens the drawer for a quiz once its chapter is ready. */
  private initQuizObserver(): void {
    // Values without a ready model are dropped, and the others wait until 300 ms pass without a
    // further one, so a burst counts once.
    const modelReady = this.store.select(StoryChaptersState.getSelectedChapterReadyState).pipe(
      filter(({ model }) => model),
      debounceTime(300),
    );
    // combineLatest emits once both sides have a value and then whenever either does, so the
    // drawer opens for a quiz started on a ready chapter and again when the quiz goes on to
    // another one. The scheduler moves the reaction to a later task, after the store update that
    // caused it.
    combineLatest([modelReady, this.store.select(QuizState.getQuizModeActive)])
      .pipe(observeOn(asyncScheduler), takeUntilDestroyed())
      .subscribe(([, isActive]) => {
        // The end of a quiz leaves the drawer as it is.
        if (isActive) this.viewService.toggleDrawer(ViewUIStatus.Show);
      });
  }
}
