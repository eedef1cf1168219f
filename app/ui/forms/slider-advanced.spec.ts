/*
 * Checks the slider in a real layout, since the expected values come from measured positions. A
 * host component supplies the percent and axis as signals and records what the slider emits; each
 * test then sends DOM events to the handle or track and compares the records or the handle's
 * offset. Changes of the host's signals need a wait for the fixture to be stable before measuring.
 */
import { Component, signal } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { describe, expect, it } from "vitest";
import { SliderAdvancedComponent } from "./slider-advanced.component";

/**
 * The expected offsets correspond to 200px of travel inside the 232px box, so one percent is 2px.
 */
@Component({
  imports: [SliderAdvancedComponent],
  template: `<div style="width: 232px; height: 232px">
    <app-slider-advanced
      showTrack
      [sliderAxis]="axis()"
      [percent]="percent()"
      (percentChanged)="changes.push($event)"
      (dragStarted)="drags.push($event)"
      (dragEnded)="drags.push($event)"
    />
  </div>`,
})
class HostComponent {
  readonly axis = signal<"x" | "y">("x");
  readonly percent = signal(25);
  readonly changes: number[] = [];
  /**
   * Holds start and end percents in one list, in the order in which they arrive.
   */
  readonly drags: number[] = [];
}

async function createSlider(axis: "x" | "y" = "x") {
  const fixture = TestBed.createComponent(HostComponent);
  document.body.append(fixture.nativeElement);
  fixture.componentInstance.axis.set(axis);
  await fixture.whenStable();
  const slider = (fixture.nativeElement as HTMLElement).querySelector("app-slider-advanced")!;
  const handle = slider.querySelector<HTMLElement>("[role=slider]")!;
  // A running transition would give offsets from somewhere along the way.
  handle.style.transition = "none";
  const getOffset = () => {
    const [inner, outer] = [handle.getBoundingClientRect(), slider.getBoundingClientRect()];
    return Math.round(axis === "x" ? inner.left - outer.left : inner.top - outer.top);
  };
  return { fixture, host: fixture.componentInstance, slider, handle, getOffset };
}

describe("SliderAdvancedComponent", () => {
  it("places the handle for its percent on both axes", async () => {
    expect((await createSlider()).getOffset()).toBe(50);
    const { fixture, host, getOffset } = await createSlider("y");
    // The offset is measured from the top while the percent counts from the bottom: 25% leaves 75%
    // of 200px above.
    expect(getOffset()).toBe(150);
    host.percent.set(100);
    await fixture.whenStable();
    expect(getOffset()).toBe(0);
  });

  // PageUp at 95 makes 105 and is clamped to 100. End at 100 changes nothing but still emits.
  it.each([
    ["End", 100, 100],
    ["PageUp", 95, 100],
    ["PageDown", 5, 0],
    ["ArrowLeft", 25, 24],
    ["ArrowUp", 25, 26],
  ])("%s at %d gives %d and goes no further", async (key, percent, expected) => {
    const { fixture, host, slider, handle } = await createSlider();
    host.percent.set(percent);
    await fixture.whenStable();
    let passedOn = false;
    slider.addEventListener("keydown", () => (passedOn = true));
    handle.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true }));
    expect([host.changes, passedOn]).toEqual([[expected], false]);
  });

  it("follows the pointer alone while it is dragged", async () => {
    const { fixture, host, handle, getOffset } = await createSlider();
    // Dispatched events belong to no active pointer, for which the real method throws.
    handle.setPointerCapture = () => undefined;
    const { left, top } = handle.getBoundingClientRect();
    const move = (type: string, by: number, timeStamp = 1000) => {
      const event = new PointerEvent(type, { clientX: left + 10 + by, clientY: top + 5, buttons: 1, bubbles: true });
      // Fixed times make the 20ms limit between moves predictable.
      Object.defineProperty(event, "timeStamp", { value: timeStamp });
      handle.dispatchEvent(event);
    };
    move("pointerdown", 0);
    move("pointerup", 0);
    expect(host.drags).toEqual([]);
    move("pointerdown", 0);
    move("pointermove", 50, 1100);
    // Only 10ms after the last move, so it is skipped and 50 stays the drawn percent.
    move("pointermove", 60, 1110);
    host.percent.set(90);
    await fixture.whenStable();
    // 50% is 100px: the parent's 90 doesn't move the handle during the drag.
    expect(getOffset()).toBe(100);
    move("pointermove", 500, 1200);
    // The release is at the same clamped 100, so it adds no further change.
    move("pointerup", 500, 1210);
    expect([host.changes, host.drags]).toEqual([
      [50, 100],
      [25, 100],
    ]);
    host.percent.set(10);
    await fixture.whenStable();
    expect(getOffset()).toBe(20);
  });

  it("takes the clicked place on the track", async () => {
    const { host, slider } = await createSlider();
    const track = slider.querySelector(".track")!;
    const { left, width } = track.getBoundingClientRect();
    track.dispatchEvent(new MouseEvent("click", { clientX: left + width * 0.75 }));
    // The click is emitted from a timer, not during the dispatch.
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(host.changes).toEqual([75]);
  });
});
