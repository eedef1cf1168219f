/*
 * Opens real popups through the service and checks them in the page: reuse, placement, closing,
 * events and tabs. The `open` helper always passes the same `name` object first, records close
 * events from the start and renders once, so tests can look at the frame immediately. Popups left
 * open are closed after each test, since the service would otherwise hand them to the next test
 * that asks for the same contents.
 */
import { Component, inject } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { afterEach, describe, expect, it } from "vitest";
import { guardDoubleClicks } from "./double-click-guard";
import { type PopupCloseEvent, type PopupConfig, PopupData } from "./popup-config";
import { PopupRef } from "./popup-ref";
import { PopupService } from "./popup.service";

@Component({ template: `<input [value]="data.name" />` })
class NameComponent {
  /**
   * The injected value is the whole `data` of the content, here an object that itself has a `data`
   * field; hence the two levels in `name`.
   */
  readonly data = inject(PopupData).data;
  readonly popupRef = inject(PopupRef);
}

@Component({ template: "Styles" })
class StylesComponent {}

/**
 * Empty and as high as its parent, so whatever height it has must come from the popup.
 */
@Component({ template: "", host: { class: "block h-full" } })
class ScrollingListComponent {}

const name = { content: NameComponent, title: "Name", data: { data: { name: "Heart" } } };
const styles = { content: StylesComponent };

function open(config: Partial<PopupConfig> = {}, ...contents: (typeof name | typeof styles)[]) {
  // The origin comes before the spread, so a test's own origin replaces it.
  const popup = TestBed.inject(PopupService).open({ origin: { x: 50, y: 50 }, ...config }, name, ...contents);
  const events: PopupCloseEvent[] = [];
  popup.afterClosed$.subscribe((event) => events.push(event));
  // Without this the contents wouldn't be rendered yet, and a search for the input could find
  // nothing.
  TestBed.tick();
  return { popup, events, frame: popup.overlay.overlayElement };
}

describe("PopupService", () => {
  afterEach(() => TestBed.inject(PopupService).closeAll());

  it("returns the open popup for the same contents, and a new one after it closed", () => {
    const { popup, frame } = open();
    expect(frame.querySelector("input")?.value).toBe("Heart");
    expect(open().popup).toBe(popup);
    expect(open({}, styles).popup).not.toBe(popup);
    popup.close();
    expect(open().popup).not.toBe(popup);
  });

  it("stays in the window where its offset would lead out of it", () => {
    // The popup's lower edge would lie at 120 - 30 = 90, so with a height of 100 its top would be
    // at -10, outside the window.
    const place = { originX: "center", originY: "top", overlayX: "center", overlayY: "bottom", offsetY: -30 } as const;
    const { frame } = open({ origin: { x: 200, y: 120 }, height: 100, positions: [place] });
    expect(frame.getBoundingClientRect().top).toBeGreaterThanOrEqual(0);
  });

  it("names the first cause of closing, once", () => {
    const byBackdrop = open();
    byBackdrop.popup.overlay.backdropElement?.click();
    // The popup is already closed by its backdrop, so this second request must add no event.
    byBackdrop.popup.close();
    expect(byBackdrop.events).toEqual([{ type: "backdropClick" }]);

    const byKey = open();
    document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true }));
    expect(byKey.events).toEqual([{ type: "close" }]);

    const kept = open({ disableClose: true });
    document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true }));
    expect(kept.events).toEqual([]);
  });

  it("survives the double click that opened it", () => {
    guardDoubleClicks(document, () => TestBed.tick());
    const click = (element: Element | null, clientX: number) => {
      element?.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true, clientX, pointerType: "touch" }));
      element?.dispatchEvent(new MouseEvent("click", { bubbles: true, clientX, detail: 1 }));
    };
    // Counts as the click that opens the popup: it is let through, and its place held no control.
    click(document.body, 0);
    const { popup, events } = open();
    const { backdropElement } = popup.overlay;
    // Only 2 pixels from the first press, but the backdrop now covers that place, so the guard
    // stops the click before it reaches the popup.
    click(backdropElement, 2);
    expect(events).toEqual([]);
    // At 100 pixels the press is out of the 24 pixel reach and counts as a first click, which
    // closes the popup.
    click(backdropElement, 100);
    expect(events).toEqual([{ type: "backdropClick" }]);
  });

  it("gives its height to contents that scroll by themselves", () => {
    const { overlay } = TestBed.inject(PopupService).open(
      { origin: { x: 50, y: 50 }, height: 300 },
      { content: ScrollingListComponent },
    );
    TestBed.tick();
    expect(overlay.overlayElement.querySelector("ng-component")!.clientHeight).toBeGreaterThan(200);
  });

  it("carries events between opener and contents until it closes", () => {
    const { popup } = open();
    const received: unknown[] = [];
    popup
      .onEvent("update")
      .subscribe({ next: ({ data }) => received.push(data), complete: () => received.push("end") });
    popup.fireEvent("update", 1);
    popup.fireEvent("other", 2);
    popup.close();
    // Closing has completed the stream, so this event reaches nobody; "end" stays last.
    popup.fireEvent("update", 3);
    expect(received).toEqual([1, "end"]);
  });

  it("keeps the contents of hidden tabs", () => {
    const { frame } = open({}, styles);
    const tabs = [...frame.querySelectorAll<HTMLElement>("[role=tab]")];
    // The second content has no title and gets a name from its index, which starts at 0.
    expect(tabs.map((tab) => tab.textContent?.trim())).toEqual(["Name", "Tab 1"]);
    const input = frame.querySelector("input")!;
    tabs[1].click();
    TestBed.tick();
    // A hidden tab is out of sight but still in the document, so what was typed there isn't lost.
    expect([input.checkVisibility(), frame.contains(input)]).toEqual([false, true]);
  });

  it("stays inside the window, also when it grows, and follows its origin", async () => {
    // The origin is 5 pixels from the corner and "below" adds a gap of 12, so the one place
    // allowed would lie outside the window.
    const { popup, frame } = open({ origin: { x: innerWidth - 5, y: innerHeight - 5 }, positions: ["below"] });
    const { right, bottom } = frame.getBoundingClientRect();
    expect([right <= innerWidth, bottom <= innerHeight]).toEqual([true, true]);
    frame.querySelector("input")!.style.height = "2000px";
    // Polls because the resize observer reports the growth only after a later layout.
    await expect.poll(() => frame.getBoundingClientRect().bottom).toBeLessThanOrEqual(innerHeight);
    popup.updateOrigin({ x: 100, y: 20 });
    // Below the new origin the top would be at 20 + 12 = 32.
    expect(frame.getBoundingClientRect().top).toBeLessThan(100);
  });
});
