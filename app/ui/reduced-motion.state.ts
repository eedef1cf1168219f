/*
 * Mirrors the browser's reduced-motion media query into an NGXS state slice, where the selector
 * reads it.
 */
import { Injectable } from "@angular/core";
import { type NgxsOnInit, Selector, State, type StateContext } from "@ngxs/store";

export interface ReducedMotionStateModel {
  prefersReducedMotion: boolean;
}

/** Whether the person asked the system for less movement; follows the setting while the page is open. */
@State<ReducedMotionStateModel>({ name: "reducedMotion", defaults: { prefersReducedMotion: false } })
@Injectable()
export class ReducedMotionState implements NgxsOnInit {
  @Selector()
  static getPrefersReducedMotion({ prefersReducedMotion }: ReducedMotionStateModel): boolean {
    return prefersReducedMotion;
  }

  ngxsOnInit({ patchState }: StateContext<ReducedMotionStateModel>): void {
    const preference = window.matchMedia("(prefers-reduced-motion: reduce)");
    // The change event reports only later switches. Without this first patch the default false
    // would stand until the person alters the setting.
    patchState({ prefersReducedMotion: preference.matches });
    preference.addEventListener("change", ({ matches }) => patchState({ prefersReducedMotion: matches }));
  }
}
