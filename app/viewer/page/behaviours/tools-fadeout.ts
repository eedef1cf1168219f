/*
 * Decides which edges of the page show their tools. Everything passes through show and hide, which
 * share one flag and one timer: activity shows all zones and restarts the timer, and its end or
 * the mouse leaving the page hides them again. The constructor sets the flag from the layout,
 * while the reaction to mouse, touch and focus begins only with initToolsFadeout.
 */
import { FocusMonitor, type FocusOrigin } from "@angular/cdk/a11y";
import { toSignal } from "@angular/core/rxjs-interop";
import { DestroyRef, Injectable, computed, effect, inject, signal, untracked } from "@angular/core";
import { FirstPictureService } from "@app/engine/loading/first-picture.service";
import { Store } from "@ngxs/store";
import { BehaviorSubject, fromEvent, merge } from "rxjs";
import { InfoLayout } from "../state/view-ui.service";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";
import { injectFollow } from "@app/core/events/follow";
import { PageGeometry } from "./page-geometry";

export type ZoneName = "top" | "right" | "bottom" | "left";

const ALL_ZONES: ZoneName[] = ["top", "right", "bottom", "left"];

/** In a small desktop window the tools fade out while nobody uses them. */
@Injectable()
export class ToolsFadeout {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);
  private readonly geometry = inject(PageGeometry);
  private readonly focusMonitor = inject(FocusMonitor);
  private readonly follow = injectFollow();

  /** How the focus last moved within the page. */
  readonly focusOrigin = signal<FocusOrigin>(null);
  /**
   * Computed on first read, so it may use the signals initialised further down. One zone remains
   * even when the tools are hidden.
   */
  readonly showZones = computed<ZoneName[]>(() => {
    if (this.isShown()) return ALL_ZONES;
    return untracked(this.isMobileWeb) ? ["bottom"] : ["top"];
  });

  private readonly showTools$ = new BehaviorSubject(false);
  private readonly isShown = toSignal(this.showTools$, { requireSync: true });
  private readonly isMobileWeb = this.store.selectSignal(ViewState.getIsMobileWeb);
  private readonly fadeout = this.store.selectSignal(ViewState.getFadeout);
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    const { isPast } = inject(FirstPictureService);
    // A failed import is harmless here: without that chunk no menu opens either.
    effect(() => {
      if (isPast()) this.viewService.observeMaterialOverlay().catch(() => undefined);
    });
    effect(() => {
      const isColumn = this.geometry.viewLayout() === InfoLayout.Column;
      // Only a change of layout runs this again; the fadeout time and the mobile state are read
      // without being tracked. Leaving the column layout with a fadeout time set therefore hides
      // the tools at once on a desktop.
      untracked(() => this.show(isColumn || this.fadeout() === 0 || this.isMobileWeb()));
    });
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(this.timer);
      this.focusMonitor.stopMonitoring(document.body);
      this.viewService.unobserveMaterialOverlay();
    });
  }

  initToolsFadeout(): void {
    // Removing the focused control moves the focus while its template runs, where signals may be written only untracked.
    this.follow(this.focusMonitor.monitor(document.body, true), (origin) =>
      untracked(() => {
        this.focusOrigin.set(origin);
        // Keyboard and touch focus bring the tools back; other origins are only recorded.
        if (origin === "keyboard" || origin === "touch") this.show(true);
      }),
    );
    this.follow(this.viewService.materialOverlayOut$, () =>
      this.store.dispatch(new ViewActions.SetPreventFadeoutEvent("overlay", this.viewService.isMaterialMenuOut())),
    );
    const activity = merge(...["mousemove", "mouseenter", "touchstart"].map((name) => fromEvent(document, name)));
    this.follow(activity, () => this.onActive());
    this.follow(fromEvent(document, "mouseleave"), () => this.onInactive());
  }

  private onActive(): void {
    this.show(true);
  }

  private onInactive(): void {
    this.hide();
  }

  private show(isShown: boolean): void {
    this.showTools$.next(isShown);
    clearTimeout(this.timer);
    // Each call replaces the pending timer. With a fadeout of 3000, activity at 0 and at 1000
    // milliseconds hides the tools at 4000. A fadeout of 0 means no timer, so they stay.
    if (isShown && this.fadeout() !== 0) this.timer = setTimeout(() => this.hide(), this.fadeout());
  }

  /** Hides the tools unless the layout keeps them visible or one of them is in use. */
  private hide(): void {
    const stays = this.fadeout() === 0 || this.geometry.viewLayout() === InfoLayout.Column || this.isMobileWeb();
    // A hide refused during a pause is not repeated by itself; the next activity starts a new
    // timer.
    if (!stays && !this.store.selectSnapshot(ViewState.getFadeoutPaused)) this.showTools$.next(false);
  }
}
