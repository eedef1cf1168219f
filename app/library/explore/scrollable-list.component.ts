/*
 * Scrolls projected items sideways and pages by whole items. Items mark themselves with the
 * directive; the list collects their elements and measures them against the scroller's box. The
 * result sets two signals that drive the buttons and the host's classes. A paging step only starts
 * a scroll, whose own events then lead to the next measurement.
 */
import {
  Component,
  DestroyRef,
  Directive,
  ElementRef,
  afterNextRender,
  booleanAttribute,
  computed,
  contentChildren,
  inject,
  input,
  output,
  signal,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed, toObservable } from "@angular/core/rxjs-interop";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import type { Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { select } from "@ngxs/store";
import { debounceTime, fromEvent, merge } from "rxjs";

/**
 * Milliseconds without an event before the list is measured again, so a smooth scroll is measured
 * once it has settled.
 */
const SCROLL_PAUSE = 125;
/** Layout gives fractions of pixels, scroll offsets don't. */
const TOLERANCE = 0.99;

/** Marks an item by which `app-scrollable-list` pages. */
@Directive({ selector: "[app-scrollable-list-item]" })
export class ScrollableListItemDirective {
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
}

/** A horizontal scroller that pages by whole items. `--list-gap` and `--list-inset` space its content. */
@Component({
  selector: "app-scrollable-list",
  exportAs: "appScrollableList",
  imports: [IconComponent],
  template: `
    <div #scroller class="scrollable-list__scroller"><ng-content /></div>
    @if (enableNavigation()) {
      <!-- For the pointer alone: the keyboard's focus scrolls the list by itself. -->
      @if (!isFirstInView()) {
        <button
          type="button"
          class="scrollable-list__button start-0"
          tabindex="-1"
          aria-label="Previous"
          i18n-aria-label
          (click)="prev()"
        >
          <app-icon class="rtl:rotate-180" icon="chevron-left" />
        </button>
      }
      @if (!isLastInView()) {
        <button
          type="button"
          class="scrollable-list__button end-0"
          tabindex="-1"
          aria-label="Next"
          i18n-aria-label
          (click)="next()"
        >
          <app-icon class="rtl:rotate-180" icon="chevron-right" />
        </button>
      }
    }
  `,
  styleUrl: "./scrollable-list.component.css",
  host: {
    "[class]": "'scrollable-list--' + theme()",
    "[class.scrollable-list--fade]": "fade()",
    "[class.scrollable-list--ghost]": "ghost()",
    "[class.scrollable-list--large]": "size() === 'large'",
    "[class.scrollable-list--first]": "isFirstInView()",
    "[class.scrollable-list--last]": "isLastInView()",
  },
})
export class ScrollableListComponent {
  /** Fades the edge behind which items are hidden. */
  readonly fade = input(false, { transform: booleanAttribute });
  readonly ghost = input(false, { transform: booleanAttribute });
  readonly theme = input<Theme>("light");
  readonly size = input<"default" | "large">("default");
  /** The list shows paging buttons of its own. */
  readonly enableNavigation = input(true, { transform: booleanAttribute });
  /** The index of the item that a paging step scrolled to. */
  readonly listScrolled = output<number>();
  /**
   * Emitted after each measurement, even when neither value has changed.
   */
  readonly navigationUpdated = output<[isFirstInView: boolean, isLastInView: boolean]>();

  /**
   * Both signals start as false and stay so until a measurement finds at least one item.
   */
  readonly isFirstInView = signal(false);
  readonly isLastInView = signal(false);
  /**
   * Moves with paging steps only; scrolling by hand leaves it as it was.
   */
  selectedIndex = 0;

  private readonly scrollRef = viewChild.required<ElementRef<HTMLElement>>("scroller");
  private readonly scrollableItems = contentChildren(ScrollableListItemDirective, { descendants: true });
  private readonly scrollableElements = computed(() => this.scrollableItems().map(({ element }) => element));
  private readonly reducedMotion = select(ReducedMotionState.getPrefersReducedMotion);

  constructor() {
    // `toObservable` and `inject` need the injection context, which the render callback below no
    // longer has.
    const itemChanges = toObservable(this.scrollableItems);
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      this.setButtonVisibility();
      // An element's scroll events don't bubble to the window, so the scroller needs a listener of
      // its own.
      merge(
        itemChanges,
        fromEvent(window, "scroll"),
        fromEvent(window, "resize"),
        fromEvent(this.scrollRef().nativeElement, "scroll"),
      )
        .pipe(debounceTime(SCROLL_PAUSE), takeUntilDestroyed(destroyRef))
        .subscribe(() => this.setButtonVisibility());
    });
  }

  prev(): void {
    this.scroll("backwards");
  }

  next(): void {
    this.scroll("forwards");
  }

  scroll(direction: "forwards" | "backwards"): void {
    const forwards = direction === "forwards";
    const elements = this.scrollableElements();
    const inView = elements.map((element) => this.isInView(element));
    // Looks for a hidden item next to a shown one. With items 2 and 3 of 0 to 4 in view, forwards
    // gives 4, as 3 is shown, and backwards gives 1, as 2 is shown.
    const index = inView.findIndex((shown, at) => !shown && inView[forwards ? at - 1 : at + 1]);
    // Nothing is hidden on that side, or no item is wholly in view to page from.
    if (index < 0) return;
    const behavior = this.reducedMotion() ? "auto" : "smooth";
    // The target lands at the edge it comes away from: going forwards it becomes the first item in
    // view, going backwards the last. That makes a step about one page long.
    elements[index].scrollIntoView({ behavior, block: "nearest", inline: forwards ? "start" : "end" });
    this.selectedIndex = index;
    this.listScrolled.emit(index);
  }

  setButtonVisibility(): void {
    const elements = this.scrollableElements();
    if (!elements.length) return;
    const { scrollLeft, scrollWidth, clientWidth } = this.scrollRef().nativeElement;
    // Negative where the page reads from right to left.
    const offset = Math.abs(scrollLeft);
    // Offset 0 counts as the start even if the first item is wider than the list and so can't be
    // wholly in view.
    this.isFirstInView.set(offset === 0 || this.isInView(elements[0]));
    // The ratio covers a last item that is too wide or has no width. With a scroll width of 1000,
    // a client width of 400 and an offset of 597, 1000 / 997 - 1 is about 0.003, which counts as
    // the end.
    this.isLastInView.set(this.isInView(elements.at(-1)!) || scrollWidth / (clientWidth + offset) - 1 < 0.01);
    this.navigationUpdated.emit([this.isFirstInView(), this.isLastInView()]);
  }

  private isInView(element: HTMLElement): boolean {
    const list = this.scrollRef().nativeElement.getBoundingClientRect();
    const { left, right, width } = element.getBoundingClientRect();
    // The whole item must fit, give or take just under a pixel at each side. Items without width,
    // such as those hidden by CSS, don't count.
    return width > 0 && left >= list.left - TOLERANCE && right <= list.right + TOLERANCE;
  }
}
