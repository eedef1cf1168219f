/*
 * Sends pointer events to the menu button of a rendered header and reads the menu's state after
 * each, for a mouse, a finger and a click without a named pointer.
 */
import { signal } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { Store } from "@ngxs/store";
import { expect, it } from "vitest";
import { SiteHeaderType } from "@app/core/view/site-frame.records";
import { SiteHeaderComponent } from "./site-header.component";

it.each([
  ["mouse", [true, true, true]],
  ["touch", [false, true, false]],
  ["", [false, true, false]],
])(
  'opens the menu of "Explore" when a mouse enters, and toggles it on other clicks: "%s"',
  async (pointerType, shown) => {
    // Selected signals are all undefined here. The header takes a missing breakpoint for Large, so
    // it counts as wide and hovering can open the menu.
    const store = { selectSignal: () => signal(undefined), selectSnapshot: () => undefined };
    TestBed.configureTestingModule({ providers: [provideRouter([]), { provide: Store, useValue: store }] });
    const fixture = TestBed.createComponent(SiteHeaderComponent);
    fixture.componentRef.setInput("headerType", SiteHeaderType.Share);
    await fixture.whenStable();
    const button = (fixture.nativeElement as HTMLElement).querySelector("[aria-expanded]")!;
    const states = ["pointerenter", "click", "click"].map((type) => {
      // A detail of 0 marks a click that no pointer made, such as one from the keyboard.
      button.dispatchEvent(new PointerEvent(type, { pointerType, detail: pointerType ? 1 : 0 }));
      return fixture.componentInstance.exploreShown();
    });
    expect(states).toEqual(shown);
  },
);
