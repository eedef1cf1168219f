/*
 * Runs two fades through the real component and store, the second while the first, a minute long,
 * is still playing.
 */
import { TestBed } from "@angular/core/testing";
import { Actions, Store, ofActionDispatched, provideStore } from "@ngxs/store";
import { firstValueFrom } from "rxjs";
import { expect, it } from "vitest";
import { Fade, FadeComplete } from "@app/engine/engine.actions";
import { EngineFadeComponent } from "./engine-fade.component";

it("starts anew when a fade interrupts another", async () => {
  TestBed.configureTestingModule({ providers: [provideStore([])] });
  const fixture = TestBed.createComponent(EngineFadeComponent);
  const host = fixture.nativeElement as HTMLElement;
  const store = TestBed.inject(Store);
  const isOver = firstValueFrom(TestBed.inject(Actions).pipe(ofActionDispatched(FadeComplete)));
  // The first fade alone would take 60,750 ms and the second takes 760 ms, so `isOver` resolves
  // soon because the second one replaces the first.
  for (const [color, duration] of [
    ["rgb(0, 0, 0)", 60],
    ["rgb(255, 0, 0)", 0.01],
  ] as const) {
    store.dispatch(new Fade(color, duration));
    await fixture.whenStable();
    const cover = host.querySelector<HTMLElement>("div")!;
    // One animation rather than two shows that the earlier one was cancelled on the element they
    // share.
    expect([cover.style.backgroundColor, cover.getAnimations().length]).toEqual([color, 1]);
  }
  await isOver;
  await fixture.whenStable();
  expect(host.querySelector("div")).toBeNull();
});
