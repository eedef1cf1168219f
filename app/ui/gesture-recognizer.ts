import { isAimedElsewhere } from "./popup/double-click-guard";

export type GestureName =
  "singletap" | "doubletap" | "press" | "panstart" | "pan" | "panend" | "pinchstart" | "pinchmove" | "pinchend";

/** One moment of a gesture; lengths in CSS pixels, velocities in pixels per millisecond. */
export interface Gesture {
  type: GestureName;
  /** the middle of all pointers, in the window */
  center: { x: number; y: number };
  /** how far the middle has moved since the gesture began */
  deltaX: number;
  deltaY: number;
  velocityX: number;
  velocityY: number;
  /** the larger of the two, with its sign */
  velocity: number;
  /** distance between the pointers, as a factor of that at the beginning */
  scale: number;
  pointers: number;
  target: EventTarget | null;
  srcEvent: PointerEvent;
  preventDefault(): void;
}

export interface GestureOptions {
  /** Set to false where the element holds buttons: they would never be clicked if it kept their pointers. */
  capture?: boolean;
  /** Two fingers pinch instead of panning together. */
  pinch?: boolean;
  /** for tests that can't wait for a press */
  pressTime?: number;
  /** how far apart the two taps of a double tap may be */
  doubleTapDistance?: number;
  /** how far the pointers may tremble before they move */
  threshold?: number;
}

interface Position {
  x: number;
  y: number;
}

type Mode = "idle" | "undecided" | "pan" | "pinch";

/** Milliseconds in which a second tap makes a double tap. */
export const DOUBLE_TAP_PAUSE = 300;
/** Milliseconds until a resting finger counts as a press. */
const PRESS_TIME = 500;
/** Fingers tremble: less than this is no movement. */
const THRESHOLD = 10;
/** Velocities are measured over at least this long, in milliseconds. A flick may be over before. */
const SAMPLE_TIME = 25;
/** Milliseconds by which a press may be recognized late. */
const MOST_LATE = 50;

function distance(a: Position, b: Position): number {
  return Math.hypot(b.x - a.x, b.y - a.y);
}

/** Lets another element's recognizer take over a pan, as if it had begun there. */
export function passPan({ deltaX, deltaY, srcEvent }: Gesture, element: HTMLElement): void {
  const { pointerId, pointerType, clientX, clientY } = srcEvent;
  const send = (type: string, x: number, y: number) =>
    element.dispatchEvent(new PointerEvent(type, { pointerId, pointerType, buttons: 1, clientX: x, clientY: y }));
  send("pointerdown", clientX - deltaX, clientY - deltaY);
  send("pointermove", clientX, clientY);
}

/** Turns the pointers on an element into taps, presses, pans and pinches. */
export class GestureRecognizer {
  private readonly pointers = new Map<number, Position>();
  /** Pointers that have moved since the last complete move. */
  private readonly moved = new Set<number>();
  private readonly handlers = new Map<GestureName, (gesture: Gesture) => void>();
  private readonly listeners = new AbortController();
  private readonly touchAction: string;

  private mode: Mode = "idle";
  private start: Position = { x: 0, y: 0 };
  private startSpread = 0;
  private sample = { x: 0, y: 0, time: 0 };
  private velocity = { x: 0, y: 0 };
  private hasSample = false;
  /** Whether the pointer can still tap or press: it is the only one, and hasn't pressed yet. */
  private mayTap = false;
  private lastTap?: Position & { time: number };
  private pressTimer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly element: HTMLElement,
    private readonly options: GestureOptions = {},
  ) {
    const { signal } = this.listeners;
    element.addEventListener("pointerdown", this.onDown, { signal });
    element.addEventListener("pointermove", this.onMove, { signal });
    element.addEventListener("pointerup", this.onUp, { signal });
    element.addEventListener("pointercancel", this.onUp, { signal });
    element.addEventListener("lostpointercapture", this.onLost, { signal });
    this.touchAction = element.style.touchAction;
    // The browser would otherwise take the fingers away to scroll or zoom the page. An ancestor can leave it some.
    element.style.touchAction = "var(--touch-action, none)";
  }

  on(name: GestureName, handler: (gesture: Gesture) => void): this {
    this.handlers.set(name, handler);
    return this;
  }

  destroy(): void {
    clearTimeout(this.pressTimer);
    this.listeners.abort();
    this.handlers.clear();
    this.pointers.clear();
    this.element.style.touchAction = this.touchAction;
  }

  private readonly onDown = (event: PointerEvent): void => {
    if (event.pointerType === "mouse" && event.button !== 0) return;
    if (event.isPrimary) this.forgetLost(event);
    this.pointers.set(event.pointerId, { x: event.clientX, y: event.clientY });
    this.capture(event);
    this.mayTap = this.pointers.size === 1 && !isAimedElsewhere();
    if (this.mayTap) this.awaitPress(event, this.options.pressTime ?? PRESS_TIME);
    this.begin(event);
  };

  private readonly onMove = (event: PointerEvent): void => {
    if (!this.pointers.has(event.pointerId)) return;
    // The button was released where this element couldn't notice, such as behind a dialog.
    if (event.pointerType === "mouse" && event.buttons === 0) return this.onUp(event);
    this.pointers.set(event.pointerId, { x: event.clientX, y: event.clientY });
    if (!this.completesMove(event.pointerId)) return;
    this.measure(event.timeStamp);
    if (this.mode === "undecided") this.decide(event);
    else if (this.mode === "pan") this.fire("pan", event);
    else if (this.mode === "pinch") this.fire("pinchmove", event);
  };

  private readonly onUp = (event: PointerEvent): void => {
    if (!this.pointers.has(event.pointerId)) return;
    this.measure(event.timeStamp);
    // Nobody let go: the browser or the system has taken the pointer away.
    if (event.type !== "pointerup") this.velocity = { x: 0, y: 0 };
    clearTimeout(this.pressTimer);
    const isTap = this.mode === "undecided" && this.mayTap && event.type === "pointerup";
    this.end(event);
    if (isTap) this.tap(event);
    this.pointers.delete(event.pointerId);
    // What the remaining fingers do is a gesture of its own.
    if (this.pointers.size > 0) this.begin(event);
  };

  /** Another element has taken the pointer over. */
  private readonly onLost = (event: PointerEvent): void => {
    if (event.target === this.element) this.onUp(event);
  };

  /** A primary pointer is the first one down: pointers that are still listed were released without an event. */
  private forgetLost(event: PointerEvent): void {
    if (this.pointers.size === 0) return;
    clearTimeout(this.pressTimer);
    this.end(event);
    this.pointers.clear();
  }

  /**
   * Browsers send one event for each finger. Between those of one frame, two fingers that move together seem to
   * spread and close. A finger that moves twice in a row moves alone.
   */
  private completesMove(pointerId: number): boolean {
    const isAlone = this.moved.has(pointerId);
    this.moved.add(pointerId);
    if (!isAlone && this.moved.size < this.pointers.size) return false;
    this.moved.clear();
    if (isAlone) this.moved.add(pointerId);
    return true;
  }

  /** Starts over with the pointers that are down now. */
  private begin(event: PointerEvent): void {
    this.end(event);
    this.mode = "undecided";
    this.moved.clear();
    this.start = this.center;
    this.startSpread = this.spread;
    this.sample = { ...this.start, time: event.timeStamp };
    this.velocity = { x: 0, y: 0 };
    this.hasSample = false;
  }

  private decide(event: PointerEvent): void {
    const isPinch = this.options.pinch === true && this.pointers.size > 1;
    const moved = Math.max(distance(this.start, this.center), isPinch ? Math.abs(this.spread - this.startSpread) : 0);
    if (moved < (this.options.threshold ?? THRESHOLD)) return;
    clearTimeout(this.pressTimer);
    if (this.isScroll(event)) return;
    this.mode = isPinch ? "pinch" : "pan";
    this.fire(isPinch ? "pinchstart" : "panstart", event);
    this.fire(isPinch ? "pinchmove" : "pan", event);
  }

  /** Whether the browser is about to take the finger away to scroll the page. */
  private isScroll({ pointerType }: PointerEvent): boolean {
    const { x, y } = this.center;
    const isVertical = Math.abs(y - this.start.y) > Math.abs(x - this.start.x);
    if (!isVertical || pointerType !== "touch" || this.pointers.size > 1) return false;
    return getComputedStyle(this.element).touchAction === "pan-y";
  }

  private end(event: PointerEvent): void {
    if (this.mode === "pan") this.fire("panend", event);
    if (this.mode === "pinch") this.fire("pinchend", event);
    this.mode = "idle";
  }

  private tap(event: PointerEvent): void {
    const { lastTap, center } = this;
    const isSecond =
      !!lastTap &&
      event.timeStamp - lastTap.time < DOUBLE_TAP_PAUSE &&
      distance(lastTap, center) < (this.options.doubleTapDistance ?? THRESHOLD);
    this.lastTap = isSecond ? undefined : { ...center, time: event.timeStamp };
    if (isSecond) this.fire("doubletap", event);
    this.fire("singletap", event);
  }

  /** A late timer has overtaken the moves that waited for the same stall to end. They get time to arrive. */
  private awaitPress(event: PointerEvent, delay: number): void {
    const due = performance.now() + delay;
    this.pressTimer = setTimeout(() => {
      if (performance.now() - due > MOST_LATE) this.awaitPress(event, MOST_LATE);
      else this.press(event);
    }, delay);
  }

  private press(event: PointerEvent): void {
    if (this.mode !== "undecided" || !this.mayTap || !this.handlers.has("press")) return;
    this.mayTap = false;
    this.fire("press", event);
  }

  private measure(time: number): void {
    const elapsed = time - this.sample.time;
    const isWhole = elapsed >= SAMPLE_TIME;
    if (!isWhole && this.hasSample) return;
    const { x, y } = this.center;
    const span = Math.max(elapsed, SAMPLE_TIME);
    this.velocity = { x: (x - this.sample.x) / span, y: (y - this.sample.y) / span };
    if (!isWhole) return;
    this.sample = { x, y, time };
    this.hasSample = true;
  }

  private fire(type: GestureName, srcEvent: PointerEvent): void {
    const handler = this.handlers.get(type);
    if (!handler) return;
    const { center, start, velocity, pointers } = this;
    handler({
      type,
      center,
      deltaX: center.x - start.x,
      deltaY: center.y - start.y,
      velocityX: velocity.x,
      velocityY: velocity.y,
      velocity: Math.abs(velocity.x) > Math.abs(velocity.y) ? velocity.x : velocity.y,
      scale: this.startSpread > 0 ? this.spread / this.startSpread : 1,
      pointers: pointers.size,
      target: srcEvent.target,
      srcEvent,
      preventDefault: () => srcEvent.preventDefault(),
    });
  }

  private get center(): Position {
    const all = [...this.pointers.values()];
    const sum = all.reduce((total, { x, y }) => ({ x: total.x + x, y: total.y + y }), { x: 0, y: 0 });
    return { x: sum.x / all.length, y: sum.y / all.length };
  }

  /** Distance between the first two pointers. */
  private get spread(): number {
    const [first, second] = this.pointers.values();
    return second ? distance(first, second) : 0;
  }

  private capture({ pointerId }: PointerEvent): void {
    if (this.options.capture === false) return;
    try {
      this.element.setPointerCapture(pointerId);
    } catch {
      // A pointer that is already gone can't be held; nor can the made-up ones of a script.
    }
  }
}
