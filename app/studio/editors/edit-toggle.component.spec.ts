/*
 * Binds the toggle to a signal in both directions and clicks its button in several runs, each of
 * which must leave the editor in the opposite state.
 */
import { inputBinding, outputBinding, signal } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { expect, it } from "vitest";
import { guardDoubleClicks } from "@app/ui/popup/double-click-guard";
import { EditToggleComponent } from "./edit-toggle.component";

it("opens and closes an editor once for a double click or a double tap", async () => {
  guardDoubleClicks(document, () => undefined);
  const isOpen = signal(false);
  const bindings = [inputBinding("isOpen", isOpen), outputBinding<boolean>("toggled", (value) => isOpen.set(value))];
  const fixture = TestBed.createComponent(EditToggleComponent, { bindings });
  await fixture.whenStable();
  const button = (fixture.nativeElement as HTMLElement).querySelector("button")!;
  // Each run lists the detail values of its clicks, and its index sets the runs 100 pixels apart.
  // Zeros stand for clicks without a pointer: three of them end inverted if each one toggles.
  for (const [clientX, details] of [
    [1, 2],
    [1, 1],
    [0, 0, 0],
  ].entries()) {
    const before = isOpen();
    for (const detail of details) {
      if (detail)
        button.dispatchEvent(new PointerEvent("pointerdown", { clientX: 100 * clientX, pointerType: "touch" }));
      button.dispatchEvent(new MouseEvent("click", { detail }));
      // Lets the new state reach the isOpen input before the next click reads it.
      await fixture.whenStable();
    }
    expect(isOpen()).toBe(!before);
  }
});
