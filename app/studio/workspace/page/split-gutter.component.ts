/*
 * Turns pointer and key input on a split's line into size changes in the shared EditSplitLayout. A
 * press records the start, moves publish a provisional size in the layout's drag signal, and the
 * release commits it as a drag or, if no drag began, as a click. Losing the pointer capture clears
 * both the start and the drag. Arrow keys and Enter take the same two paths without a pointer.
 */
import { Directionality } from "@angular/cdk/bidi";
import { Component, ElementRef, computed, inject, input } from "@angular/core";
import { isAimedElsewhere } from "@app/ui/popup/double-click-guard";
import { EditSplitLayout, type GutterEvent, MOVING_GUTTERS, type SplitName } from "./edit-split-layout";

/** Pixels that the pointer may move within a click. */
const CLICK_TOLERANCE = 2;
const KEY_STEP = 50;
/** Pixels that the 3D view keeps in either direction. */
const MIN_VIEW_SIZE = 120;

const ARROWS: Partial<Record<string, { x: number; y: number }>> = {
  ArrowLeft: { x: -KEY_STEP, y: 0 },
  ArrowRight: { x: KEY_STEP, y: 0 },
  ArrowUp: { x: 0, y: -KEY_STEP },
  ArrowDown: { x: 0, y: KEY_STEP },
};

/** The movable line of a split: drag it or use the arrow keys to resize, click it or press Enter to fold. */
@Component({
  selector: "app-split-gutter",
  template: "",
  styleUrl: "./split-gutter.component.css",
  host: {
    role: "separator",
    tabindex: "0",
    "[attr.aria-orientation]": "isRow() ? 'horizontal' : 'vertical'",
    "[attr.aria-valuenow]": "layout.getSize(split())",
    "[attr.aria-valuemin]": "minSize()",
    "[attr.aria-valuemax]": "4096",
    "[class.dragged]": "layout.drag()?.split === split()",
    "(pointerdown)": "press($event)",
    "(pointermove)": "move($event)",
    "(pointerup)": "release()",
    "(lostpointercapture)": "cancel()",
    "(keydown)": "handleKey($event)",
  },
})
export class SplitGutterComponent {
  protected readonly layout = inject(EditSplitLayout);
  private readonly direction = inject(Directionality);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly split = input.required<SplitName>();
  /** The element that gives way when the area grows. */
  readonly view = input.required<HTMLElement>();

  protected readonly isRow = computed(() => this.split() === "container");
  protected readonly minSize = computed(() => this.layout.getArea(this.split()).minSize ?? 0);

  /**
   * Set from the press until the capture is lost; moves and releases without it are ignored.
   */
  private start?: { x: number; y: number; maxSize: number };

  protected press(event: PointerEvent): void {
    if (event.button !== 0 || isAimedElsewhere()) return;
    event.preventDefault();
    // Keeps the moves coming to this element when the pointer leaves the thin line.
    (event.currentTarget as HTMLElement).setPointerCapture(event.pointerId);
    this.start = { x: event.clientX, y: event.clientY, maxSize: this.measureMaxSize() };
  }

  protected move({ clientX, clientY }: PointerEvent): void {
    if (!this.start) return;
    const offset = { x: clientX - this.start.x, y: clientY - this.start.y };
    // Once a drag has begun, coming back within the tolerance does not turn it into a click again.
    if (!this.layout.drag() && Math.hypot(offset.x, offset.y) <= CLICK_TOLERANCE) return;
    this.layout.drag.set({ split: this.split(), size: this.getMovedSize(offset, this.start.maxSize) });
  }

  protected release(): void {
    if (!this.start) return;
    const event = this.createEvent(this.layout.getSize(this.split()));
    if (this.layout.drag()) this.layout.handleDragEnd(event, this.split());
    else this.layout.handleGutterClick(event, this.split());
  }

  protected cancel(): void {
    // Also runs after a normal release, when the size is already committed. If the capture is lost
    // earlier, the area returns to its stored size.
    this.start = undefined;
    this.layout.drag.set(null);
  }

  protected handleKey(event: KeyboardEvent): void {
    const split = this.split();
    const offset = ARROWS[event.key];
    // An arrow step snaps like a drag: the center column at 280 shrinks to 230, below its trigger
    // of 256, and so folds to 8.
    if (offset) this.layout.handleDragEnd(this.createEvent(this.getMovedSize(offset, this.measureMaxSize())), split);
    else if (event.key === "Enter") this.layout.handleGutterClick(this.createEvent(this.layout.getSize(split)), split);
    else return;
    event.preventDefault();
  }

  /** Measures the area itself: in a window that has become smaller it shows smaller than its size. */
  private measureMaxSize(): number {
    const { previousElementSibling, nextElementSibling } = this.element;
    const area = this.split() === "viewer" ? previousElementSibling : nextElementSibling;
    const side = this.isRow() ? "clientHeight" : "clientWidth";
    // An area of 280 beside a view of 700 may grow to 280 + (700 - 120) = 860.
    return (area?.[side] ?? 0) + Math.max(this.view()[side] - MIN_VIEW_SIZE, 0);
  }

  private getMovedSize({ x, y }: { x: number; y: number }, maxSize: number): number {
    // The viewer's column lies before its gutter and the center's after it, and right-to-left text
    // mirrors both.
    const growsRightwards = (this.split() === "viewer") === (this.direction.value === "ltr");
    const growth = this.isRow() ? -y : growsRightwards ? x : -x;
    // The stored size does not change during a drag, so adding the whole offset from the press
    // does not accumulate.
    const size = Math.min(Number(this.layout.getArea(this.split()).size), maxSize) + growth;
    return Math.round(Math.min(Math.max(size, this.minSize()), maxSize));
  }

  private createEvent(size: number): GutterEvent {
    const { gutterNum, index } = MOVING_GUTTERS[this.split()];
    return { gutterNum, sizes: this.layout.areas()[this.split()].map((area, at) => (at === index ? size : area.size)) };
  }
}
