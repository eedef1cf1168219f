import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { type Gesture, type GestureName, GestureRecognizer } from "./gesture-recognizer";

describe("GestureRecognizer", () => {
  let element: HTMLElement;
  let recognizer: GestureRecognizer;
  let gestures: Gesture[];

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
  const send = (type: string, pointerId: number, x: number, y: number) =>
    element.dispatchEvent(
      new PointerEvent(`pointer${type}`, { pointerId, pointerType: "touch", clientX: x, clientY: y, bubbles: true }),
    );

  beforeEach(() => {
    element = document.createElement("div");
    document.body.append(element);
    gestures = [];
    recognizer = new GestureRecognizer(element, { pinch: true, pressTime: 60, doubleTapDistance: 50 });
    for (const name of names) recognizer.on(name, (gesture) => gestures.push(gesture));
  });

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
    tap(30, 10);
    expect(seen()).toEqual(["singletap", "doubletap", "singletap"]);
    tap(200, 200);
    expect(seen().at(-1)).toBe("singletap");
    expect(seen().filter((name) => name === "doubletap")).toHaveLength(1);
  });

  it("pans with one finger and ignores a tremble", () => {
    send("down", 1, 0, 0);
    send("move", 1, 3, 3);
    expect(seen()).toEqual([]);
    send("move", 1, 40, 0);
    send("up", 1, 40, 0);
    expect(seen()).toEqual(["pan", "panend"]);
    expect(gestures[0]).toMatchObject({ deltaX: 40, deltaY: 0, pointers: 1 });
  });

  it("pinches with two fingers", () => {
    send("down", 1, 0, 0);
    send("down", 2, 100, 0);
    send("move", 2, 200, 0);
    send("up", 2, 200, 0);
    send("up", 1, 0, 0);
    expect(seen()).toEqual(["pinchstart", "pinchmove", "pinchend"]);
    expect(gestures[1].scale).toBe(2);
  });

  it("takes a resting finger for a press, not for a tap", async () => {
    send("down", 1, 0, 0);
    await expect.poll(seen).toEqual(["press"]);
    // Longer than a tap may last.
    await new Promise((resolve) => setTimeout(resolve, 250));
    send("up", 1, 0, 0);
    expect(seen()).toEqual(["press"]);
  });
});
