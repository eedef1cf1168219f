/*
 * Checks when the message shows and hides, on a fake clock instead of real waiting. `create`
 * builds the component and returns helpers that run change detection, so the component's effect
 * has seen the inputs before the clock moves on.
 */
import { TestBed } from "@angular/core/testing";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { MessageToggleComponent } from "./message-toggle.component";

describe("MessageToggleComponent", () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  function create(inputs: Record<string, unknown> = {}) {
    const fixture = TestBed.createComponent(MessageToggleComponent);
    const set = (values: Record<string, unknown>) => {
      for (const [name, value] of Object.entries(values)) fixture.componentRef.setInput(name, value);
      fixture.detectChanges();
    };
    const isShown = () => {
      fixture.detectChanges();
      return fixture.componentInstance["visible"]();
    };
    set(inputs);
    return { set, isShown };
  }

  it("stays when it stood there from the start", () => {
    // `shown` keeps its default of true here, so nothing switches on and even a delay of 10 ms
    // starts no timer.
    const { isShown } = create({ hideDelay: 10 });
    vi.advanceTimersByTime(60_000);
    expect(isShown()).toBe(true);
  });

  it("hides itself some time after it was last switched on", () => {
    const { set, isShown } = create({ shown: false });
    expect(isShown()).toBe(false);
    set({ shown: true });
    vi.advanceTimersByTime(4000);
    set({ shown: false });
    set({ shown: true });
    // The clock now stands at 8000 ms. The first timer would have fired at 5000; the second,
    // started at 4000, is due at 9000.
    vi.advanceTimersByTime(4000);
    expect(isShown()).toBe(true);
    vi.advanceTimersByTime(1001);
    expect(isShown()).toBe(false);
  });

  it("stays without a delay until it is switched off", () => {
    const { set, isShown } = create({ shown: false, hideDelay: 0 });
    set({ shown: true });
    vi.advanceTimersByTime(60_000);
    expect(isShown()).toBe(true);
  });
});
