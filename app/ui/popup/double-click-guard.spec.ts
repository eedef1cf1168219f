/*
 * Drives the guard with made-up pairs of pointerdown and click on elements of a real page, and
 * lists in `pressed` the names of the buttons that got their click. The guard is installed once
 * for the whole suite and remembers its latest presses between tests, so taps keep moving to new
 * places lest one test's last click pair up with the next one's first. `draw` stands for
 * rendering: a test swaps it to hold back a change until the guard asks for it.
 */
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { guardDoubleClicks } from "./double-click-guard";

describe("guardDoubleClicks", () => {
  let page: HTMLElement;
  let pressed: string[];
  /** What the last click has changed and the page doesn't show yet. */
  let draw: () => void;
  /** Each test, and each call of `click`, taps at another place. Its first tap counts as the first one there. */
  let place = 0;

  beforeEach(() => {
    page = document.body.appendChild(document.createElement("main"));
    page.style.paddingTop = `${(place += 100) % 500}px`;
    pressed = [];
    draw = () => undefined;
  });
  afterEach(() => page.remove());
  // The arrow function looks up `draw` at each call; passing `draw` itself would hand over its
  // value of this moment, before any test has set it.
  guardDoubleClicks(document, () => draw());

  function show(name: string, act?: () => void): HTMLButtonElement {
    const button = Object.assign(document.createElement("button"), { textContent: name });
    button.style.width = "40px";
    button.addEventListener("click", () => {
      pressed.push(name);
      act?.();
    });
    page.replaceChildren(button);
    return button;
  }

  /** Taps so many times on whatever lies at the same place. */
  function click(count: number, element = () => page.firstElementChild!): void {
    // A step of 100 pixels exceeds the 24 within which touches pair up.
    place += 100;
    // The element is looked up anew for each tap, so a button that has replaced the pressed one
    // gets the next. Three taps lie at 0, 5 and 10 pixels from the first, all within reach of it.
    for (let index = 0; index < count; index++) press(element(), place + 5 * index, 0);
  }

  function press(element: Element, clientX: number, clientY: number, pointerType = "touch", detail = 1): void {
    const init = { bubbles: true, cancelable: true, clientX, clientY };
    // The guard notes place, time and control here and judges them at the click, so this event has
    // to come first.
    element.dispatchEvent(new PointerEvent("pointerdown", { ...init, pointerType }));
    element.dispatchEvent(new MouseEvent("click", { ...init, detail }));
  }

  it("lets a button that stays be pressed as fast as one likes", () => {
    show("Next");
    click(4);
    expect(pressed).toEqual(["Next", "Next", "Next", "Next"]);
  });

  it("keeps a hasty click from a button that takes the place of the pressed one", () => {
    show("See Results", () => show("Take Again"));
    click(3);
    // Blocked clicks don't become the reference: the third tap is still measured against the first
    // one, 10 pixels away.
    expect(pressed).toEqual(["See Results"]);
    click(1);
    expect(pressed).toEqual(["See Results", "Take Again"]);
  });

  it("keeps a hasty click from the neighbour that moves up when an entry is removed", () => {
    const entries = ["1", "2", "3"].map((name) => show(name, () => entries[Number(name) - 1].remove()));
    // Each call of `show` has emptied the page, so the three entries are put back together.
    page.replaceChildren(...entries);
    for (const entry of entries) entry.style.display = "block";
    const { left, bottom } = entries[0].getBoundingClientRect();
    // The place stays that of entry 1. Once that is removed, the point no longer shows the control
    // first pressed there, so the clicks on 2 and 3 are stopped.
    for (const entry of entries) press(entry, left + 5, bottom - 3);
    expect(pressed).toEqual(["1"]);
  });

  it.each([
    ["menuitem", true],
    ["option", false],
  ])("keeps the focus from the second press of a double click on a %s: %s", (role, isKept) => {
    const entry = show("Text");
    entry.role = role;
    click(1);
    const pressed = new MouseEvent("mousedown", { bubbles: true, cancelable: true });
    // This press repeats the place of the click above but sends no click, since the guard decides
    // about the focus at mousedown.
    page.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true, clientX: place, pointerType: "touch" }));
    page.dispatchEvent(pressed);
    expect(pressed.defaultPrevented).toBe(isKept);
  });

  it("leaves it to the browser to count the clicks of a mouse", () => {
    for (const count of [1, 2]) press(show(`Entry ${count}`), 0, 300, "mouse", 1);
    // A count of 2 keeps the link to the click on "Entry 2", whose button has left the page, so
    // this one is blocked. With a count of 1 the guard drops that link.
    press(show("Appeared"), 0, 300, "mouse", 2);
    expect(pressed).toEqual(["Entry 1", "Entry 2"]);
  });

  it.each([
    ["a scroll", "pointercancel", 0],
    ["a drag", "pointerup", 50],
  ])("takes a tap right after %s for a first one", (_, type, way) => {
    const former = show("Former");
    const init = { bubbles: true, pointerType: "touch", clientY: place };
    former.dispatchEvent(new PointerEvent("pointerdown", { ...init, clientX: 0 }));
    // No click follows, and a press without one never becomes the first half of a double click.
    former.dispatchEvent(new PointerEvent(type, { ...init, clientX: way }));
    press(show("Next"), 0, place);
    expect(pressed).toEqual(["Next"]);
  });

  it.each([
    ["beside a button", () => page],
    [
      "that closes a menu",
      () => {
        const backdrop = page.appendChild(document.createElement("div"));
        backdrop.className = "cdk-overlay-backdrop cdk-overlay-transparent-backdrop";
        backdrop.addEventListener("click", () => backdrop.remove());
        return backdrop;
      },
    ],
  ])("takes the click after one %s for a first one", (_, findTarget) => {
    const next = show("Next");
    const { left, top } = next.getBoundingClientRect();
    // The two presses are 6 pixels apart, near enough for a double click. The first passes because
    // its point still holds no control, the second because a transparent backdrop isn't remembered
    // as clicked.
    press(findTarget(), left - 3, top + 5);
    press(next, left + 3, top + 5);
    expect(pressed).toEqual(["Next"]);
  });

  it("takes keys for typed that lie side by side, also while others come and go", () => {
    const keys = ["1", "2"].map((name) => show(name));
    page.replaceChildren(...keys);
    const { right, top } = keys[0].getBoundingClientRect();
    // The presses alternate 2 pixels left and right of the shared edge. Key 1 still lies where it
    // was pressed, so its neighbour counts as meant.
    for (const [index, shift] of [-2, 2, -2, 2].entries()) press(keys[index % 2], right + shift, top + 5);
    expect(pressed).toEqual(["1", "2", "1", "2"]);
  });

  it.each([
    ["is gone", () => page.replaceChildren()],
    ["is disabled", () => page.querySelector("button")!.setAttribute("disabled", "")],
    ["belongs to a closing menu", () => page.classList.add("mat-menu-panel-exit-animation")],
  ])("presses a button once that %s as soon as the page is drawn", (_, change) => {
    // The second time not as a double click.
    for (const series of [[2], [1, 1]]) {
      page.className = "";
      draw = () => undefined;
      pressed = [];
      const button = show("Duplicate", () => (draw = change));
      // One call with two taps makes a double click; two calls lie 100 pixels apart, so there only
      // the check after rendering can stop the second.
      for (const count of series) click(count, () => button);
      expect(pressed).toEqual(["Duplicate"]);
    }
  });

  it("lets a label switch its control on and off", () => {
    page.innerHTML = `<label for="choice">Labels</label><input id="choice" type="checkbox">`;
    const changes: boolean[] = [];
    const choice = page.querySelector("input")!;
    choice.addEventListener("change", () => changes.push(choice.checked));
    // The browser passes each click on the label to the checkbox without a new pointerdown; the
    // guard must not judge that one by the label's press.
    click(2);
    expect(changes).toEqual([true, false]);
  });
});
