import { inputBinding, outputBinding, signal } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { expect, it } from "vitest";
import { EditToggleComponent } from "./edit-toggle.component";

it("opens and closes an editor once for a double click", async () => {
  const isOpen = signal(false);
  const bindings = [inputBinding("isOpen", isOpen), outputBinding<boolean>("toggled", (value) => isOpen.set(value))];
  const fixture = TestBed.createComponent(EditToggleComponent, { bindings });
  await fixture.whenStable();
  const button = (fixture.nativeElement as HTMLElement).querySelector("button")!;
  for (const expected of [true, false]) {
    for (const detail of [1, 2]) {
      button.dispatchEvent(new MouseEvent("click", { detail }));
      await fixture.whenStable();
    }
    expect(isOpen()).toBe(expected);
  }
});
