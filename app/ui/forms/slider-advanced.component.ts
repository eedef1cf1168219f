import {
  Component,
  DestroyRef,
  type ElementRef,
  booleanAttribute,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { clamp } from "@app/core/util/clamp";

const DRAG_INTERVAL = 20;
/** Pixels; a click on the handle is no drag. */
const DRAG_THRESHOLD = 2;

const keySteps: Partial<Record<string, number>> = {
  Home: -100,
  End: 100,
  PageDown: -10,
  PageUp: 10,
  ArrowLeft: -1,
  ArrowDown: -1,
  ArrowRight: 1,
  ArrowUp: 1,
};

const clampPercent = (percent: number) => clamp(percent, 0, 100);

/** A percent slider, horizontal or vertical, with a handle to drag, a track to click and steps by keyboard. */
@Component({
  selector: "app-slider-advanced",
  templateUrl: "./slider-advanced.component.html",
  styleUrl: "./slider-advanced.component.css",
  host: {
    "[class.vertical]": "sliderAxis() === 'y'",
    "[class.show-track]": "showTrack()",
    "[class.immediate]": "!animate()",
    "[style.--percent]": "shownPercent()",
  },
})
export class SliderAdvancedComponent {
  readonly percent = input(0);
  /** "x": 0 at the left; "y": 0 at the bottom. */
  readonly sliderAxis = input<"x" | "y">("x");
  /** Always shows the handle and the strong track, as under the pointer. */
  readonly showTrack = input(false, { transform: booleanAttribute });
  readonly accessibleLabel = input("");

  readonly percentChanged = output<number>();
  readonly draggingChanged = output<boolean>();
  readonly dragStarted = output<number>();
  readonly dragEnded = output<number>();
  readonly trackClicked = output<number>();

  private readonly track = viewChild.required<ElementRef<HTMLElement>>("track");
  private readonly dragging = signal(false);
  protected readonly animate = signal(true);
  protected readonly currentPercent = linkedSignal(() => this.percent());
  /** The drawn position. During a drag, changes of `percent` by the parent don't move it. */
  protected readonly shownPercent = linkedSignal<number, number>({
    source: this.currentPercent,
    computation: (percent, previous) => (previous && untracked(this.dragging) ? previous.value : percent),
  });
  protected readonly roundedPercent = computed(() => Math.round(this.currentPercent() * 100) / 100);

  /** Set from the press until the pointer has moved far enough to count as a drag. */
  private pressedAt?: PointerEvent;
  private lastMove = 0;
  private grabOffset = 0;
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.timers.forEach((timer) => clearTimeout(timer)));
  }

  protected startDrag(event: PointerEvent): void {
    if (event.button !== 0) {
      return;
    }
    (event.currentTarget as HTMLElement).setPointerCapture(event.pointerId);
    // The handle keeps its place under the pointer wherever it was taken.
    this.grabOffset = this.shownPercent() - this.readPercent(event);
    this.lastMove = 0;
    this.pressedAt = event;
  }

  protected drag(event: PointerEvent): void {
    const { pressedAt } = this;
    if (
      pressedAt &&
      Math.hypot(event.clientX - pressedAt.clientX, event.clientY - pressedAt.clientY) >= DRAG_THRESHOLD
    ) {
      this.pressedAt = undefined;
      this.dragging.set(true);
      this.dragStarted.emit(this.currentPercent());
      this.draggingChanged.emit(true);
      this.animate.set(false);
    }
    if (this.dragging() && event.timeStamp - this.lastMove >= DRAG_INTERVAL) {
      this.lastMove = event.timeStamp;
      this.moveTo(event);
    }
  }

  protected endDrag(event: PointerEvent): void {
    this.pressedAt = undefined;
    if (!this.dragging()) {
      return;
    }
    if (event.type === "pointerup" && this.lastMove > 0) {
      // The last moves may have been skipped: end where the pointer ended.
      this.moveTo(event);
    }
    this.dragging.set(false);
    this.dragEnded.emit(this.currentPercent());
    this.draggingChanged.emit(false);
    this.animate.set(true);
  }

  protected clickTrack(event: MouseEvent): void {
    const percent = clampPercent(this.readPercent(event));
    this.animate.set(false);
    this.later(() => {
      this.currentPercent.set(percent);
      this.trackClicked.emit(percent);
      this.percentChanged.emit(percent);
      this.later(() => this.animate.set(true));
    });
  }

  protected handleKey(event: KeyboardEvent): void {
    const step = keySteps[event.key];
    if (step === undefined) {
      return;
    }
    event.preventDefault();
    event.stopPropagation();
    this.currentPercent.update((percent) => clampPercent(percent + step));
    this.percentChanged.emit(this.currentPercent());
  }

  private moveTo(event: PointerEvent): void {
    const percent = clampPercent(this.readPercent(event) + this.grabOffset);
    if (percent === this.shownPercent()) {
      return;
    }
    this.currentPercent.set(percent);
    this.shownPercent.set(percent);
    this.percentChanged.emit(percent);
  }

  private readPercent({ clientX, clientY }: MouseEvent): number {
    const { left, bottom, width, height } = this.track().nativeElement.getBoundingClientRect();
    return this.sliderAxis() === "x" ? ((clientX - left) / width) * 100 : ((bottom - clientY) / height) * 100;
  }

  private later(task: () => void): void {
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      task();
    });
    this.timers.add(timer);
  }
}
