/*
 * Drives a GestureRecognizer with made-up pointer events and checks which gestures come out, in
 * which order and with which measures. Before each test a fresh recognizer is bound to a fresh
 * canvas, and its handlers push into the shared gestures array, which seen() reduces to names. The
 * events are dispatched synchronously, so results can be read at once, except where a test waits
 * for the press timer.
 */
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { guardDoubleClicks } from "./popup/double-click-guard";
import { type Gesture, type GestureName, GestureRecognizer, passPan } from "./gesture-recognizer";

describe("GestureRecognizer", () => {
  let element: HTMLElement;
  let recognizer: GestureRecognizer;
  let gestures: Gesture[];

  // Without "panstart": fire() skips a gesture that has no handler, so a pan shows up here as
  // "pan" and "panend" only.
  const names: GestureName[] = [
    "singletap",
    "doubletap",
    "press",
    "pan",
    "panend",
    "pinchstart",
    "pinchmove",
    "pinchend",
  ];
  const seen = () => gestures.map(({ type }) => type);
  // These events leave isPrimary at its default, false. A second finger therefore joins the first
  // in onDown instead of making the recognizer forget it.
  const send = (type: string, pointerId: number, x: number, y: number) =>
    element.dispatchEvent(
      new PointerEvent(`pointer${type}`, { pointerId, pointerType: "touch", clientX: x, clientY: y, bubbles: true }),
    );

  beforeEach(() => {
    element = document.createElement("canvas");
    document.body.append(element);
    gestures = [];
    // The short press time keeps the tests quick, and the 50 pixels let two taps count as a pair
    // although they are 20 apart.
    recognizer = new GestureRecognizer(element, { pinch: true, pressTime: 60, doubleTapDistance: 50 });
    for (const name of names) recognizer.on(name, (gesture) => gestures.push(gesture));
  });

  // Destroying the recognizer also clears a press timer that a test has left running with its
  // finger still down.
  afterEach(() => {
    recognizer.destroy();
    element.remove();
  });

  const tap = (x: number, y: number) => {
    send("down", 1, x, y);
    send("up", 1, x, y);
  };

  it("tells single from double taps", () => {
    tap(10, 10);
    expect(seen()).toEqual(["singletap"]);
    // The second tap is 20 pixels from the first and follows at once, so it fires "doubletap" and
    // then its own "singletap".
    tap(30, 10);
    expect(seen()).toEqual(["singletap", "doubletap", "singletap"]);
    // A completed pair clears lastTap, so this tap starts anew; it would be too far away in any
    // case.
    tap(200, 200);
    expect(seen().at(-1)).toBe("singletap");
    expect(seen().filter((name) => name === "doubletap")).toHaveLength(1);
  });

  it("leaves the second click of a double click alone whose first one has uncovered the element", () => {
    guardDoubleClicks(document, () => undefined);
    const menu = document.body.appendChild(document.createElement("div"));
    menu.tabIndex = -1;
    menu.dispatchEvent(new PointerEvent("pointerdown", { clientX: 10, clientY: 300 }));
    menu.dispatchEvent(new MouseEvent("click", { detail: 1 }));
    menu.remove();
    // This tap lands where the menu was clicked. onDown then leaves mayTap false, so lifting the
    // finger fires nothing. The next one, 90 pixels away, counts again.
    tap(10, 300);
    expect(seen()).toEqual([]);
    tap(100, 300);
    expect(seen()).toEqual(["singletap"]);
  });

  it("pans with one finger and ignores a tremble", () => {
    send("down", 1, 0, 0);
    // About 4.2 pixels from the start, below the threshold of 10.
    send("move", 1, 3, 3);
    expect(seen()).toEqual([]);
    // Velocity is divided by at least 25 milliseconds, so a move that follows at once yields 40 /
    // 25 = 1.6 rather than something endless.
    send("move", 1, 40, 0);
    send("up", 1, 40, 0);
    expect(seen()).toEqual(["pan", "panend"]);
    expect(gestures[0]).toMatchObject({ deltaX: 40, deltaY: 0, pointers: 1 });
    // However quick the flick was.
    for (const { velocityX } of gestures) expect(velocityX).toBeGreaterThan(0);
  });

  it("pinches with two fingers", () => {
    send("down", 1, 0, 0);
    send("down", 2, 100, 0);
    // With two fingers down, the first move of one finger is held back until the other moves too.
    // The second move in a row shows that this finger moves alone, and only then is the pinch
    // decided: the spread has grown from 100 to 200, a scale of 2.
    send("move", 2, 150, 0);
    send("move", 2, 200, 0);
    send("up", 2, 200, 0);
    send("up", 1, 0, 0);
    expect(seen()).toEqual(["pinchstart", "pinchmove", "pinchend"]);
    expect(gestures[1].scale).toBe(2);
  });

  it("doesn't take two fingers that move side by side for a pinch that opens and closes", () => {
    send("down", 1, 0, 0);
    send("down", 2, 100, 0);
    // Finger 2 runs ahead in each round and is held back; the move of finger 1 completes the step
    // with the spread at 100 again. The first round appears twice because decide() fires
    // "pinchstart" and "pinchmove" from the same event.
    for (const x of [20, 40, 60]) {
      send("move", 2, 100 + x, 0);
      send("move", 1, x, 0);
    }
    expect(gestures.map(({ scale, deltaX }) => [scale, deltaX])).toEqual([
      [1, 20],
      [1, 20],
      [1, 40],
      [1, 60],
    ]);
  });

  it("takes a resting finger for a press, and what is shorter for a tap", async () => {
    send("down", 1, 0, 0);
    await expect.poll(seen).toEqual(["press"]);
    send("up", 1, 0, 0);
    expect(seen()).toEqual(["press"]);
    // A second recognizer on the same element, with the default press time of 500 milliseconds and
    // no "press" handler. Its timer runs out during the wait of 600 without using up the tap,
    // while the first recognizer reports its own press again.
    const patient = new GestureRecognizer(element).on("singletap", (gesture) => gestures.push(gesture));
    send("down", 1, 0, 0);
    await new Promise((resolve) => setTimeout(resolve, 600));
    send("up", 1, 0, 0);
    patient.destroy();
    // Where nothing waits for a press, a tap may last.
    expect(seen()).toEqual(["press", "press", "singletap"]);
  });

  it("leaves a finger that moves up or down to a page that scrolls", () => {
    // The recognizer has set touch-action to this variable, so its computed value becomes "pan-y",
    // which isScroll() looks for.
    element.style.setProperty("--touch-action", "pan-y");
    send("down", 1, 0, 0);
    // Past the threshold but mostly vertical: the mode stays undecided, and the cancel that
    // follows is no tap.
    send("move", 1, 2, 15);
    send("cancel", 1, 2, 15);
    expect(seen()).toEqual([]);
    send("down", 1, 0, 0);
    send("move", 1, 15, 2);
    expect(seen()).toEqual(["pan"]);
  });

  it("hands a pan over to another element, where a second finger makes it a pinch", () => {
    const pin = document.createElement("div");
    document.body.append(pin);
    const own = new GestureRecognizer(pin).on("panstart", (gesture) => passPan(gesture, element));
    const move = (type: string, clientX: number) =>
      pin.dispatchEvent(new PointerEvent(`pointer${type}`, { pointerId: 1, pointerType: "touch", clientX }));
    move("down", 0);
    move("move", 5);
    expect(seen()).toEqual([]);
    // Now "panstart" fires, and passPan replays a down at 0 and a move to 20 on the canvas, so the
    // pan keeps its full length.
    move("move", 20);
    expect(gestures).toMatchObject([{ type: "pan", deltaX: 20, pointers: 1 }]);
    // The handed-over finger rests at 20, so the spread starts at 100; moving this one to 170
    // makes it 150, a scale of 1.5.
    send("down", 2, 120, 0);
    for (const x of [145, 170]) send("move", 2, x, 0);
    expect(gestures.at(-1)).toMatchObject({ type: "pinchmove", scale: 1.5, pointers: 2 });
    own.destroy();
    pin.remove();
  });

  it("takes a drag that a stall has delayed for no press", async () => {
    send("down", 1, 0, 0);
    setTimeout(() => send("move", 1, 40, 0), 70);
    // Blocks the thread until both timers are overdue. The press timer runs first, finds itself
    // more than 50 milliseconds late and waits again, which lets the move arrive and cancel it.
    const end = performance.now() + 150;
    while (performance.now() < end);
    await expect.poll(seen).toContain("pan");
    expect(seen()).toEqual(["pan"]);
  });

  it("ends a gesture whose pointer is taken away, or released out of sight, without velocity", () => {
    const init = { pointerId: 1, isPrimary: true, pointerType: "mouse", buttons: 1 };
    const point = (type: string, options: PointerEventInit = {}) =>
      element.dispatchEvent(new PointerEvent(`pointer${type}`, { ...init, ...options }));
    point("down");
    point("move", { clientX: 40 });
    // No button is held any more, so onMove treats this as the end of the pan. The next move
    // belongs to no listed pointer and is ignored.
    point("move", { clientX: 60, buttons: 0 });
    point("move", { clientX: 80, buttons: 0 });
    point("down");
    point("move", { clientX: 40 });
    point("cancel");
    expect(seen()).toEqual(["pan", "panend", "pan", "panend"]);
    // The handlers read the variable anew at each push, so they fill the new array.
    gestures = [];
    point("down", { pointerType: "touch" });
    // A new first finger: the other one has left with its element.
    point("down", { pointerId: 2, pointerType: "touch" });
    point("move", { pointerId: 2, pointerType: "touch", clientX: 40 });
    expect(gestures).toMatchObject([{ type: "pan", pointers: 1 }]);
  });
});
