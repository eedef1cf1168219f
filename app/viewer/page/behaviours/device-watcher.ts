/*
 * Dispatches what the device can do to the store as view actions. The capabilities are read when
 * checkCapabilities runs, and a turn of the device repeats the part about hover and touch. The
 * flag for the mobile web is separate and is set only when initMobileNav is called.
 */
import { Injectable, inject } from "@angular/core";
import { InputMode } from "@app/core/records/input-mode";
import { isHoverSupported, isTouchDevice } from "@app/core/environment/device";
import { environment } from "@app/core/environment/environment";
import { Platform } from "@app/core/environment/environment.types";
import { Store } from "@ngxs/store";
import { debounceTime, fromEvent } from "rxjs";
import { Fullscreen } from "../controls/fullscreen";
import { ViewActions } from "@app/core/view/view.actions";
import { injectFollow } from "@app/core/events/follow";

/**
 * Milliseconds that must pass without another turn: events at 0 and 60 lead to one check, at 160.
 */
const ORIENTATION_QUIET = 100;

const isTouchSupported = () => navigator.maxTouchPoints > 0 || "ontouchstart" in window;

/** Whether the page runs in an iframe; a parent that denies access counts as one. */
function isFramed(): boolean {
  try {
    return window.self !== window.top;
  } catch {
    return true;
  }
}

/**
 * Inside a frame a touch device counts only on the SDK platform; outside a frame the platform
 * makes no difference.
 */
export const isMobileWeb = (): boolean => isTouchDevice() && (!isFramed() || environment.platform === Platform.SDK);

/** Tells the store what the device can do. */
@Injectable()
export class DeviceWatcher {
  private readonly store = inject(Store);
  private readonly follow = injectFollow();

  checkCapabilities(): void {
    this.checkPointers();
    this.store.dispatch(new ViewActions.SetCanFullscreen(Fullscreen.canFullscreen()));
    // A device with both touch and a mouse starts in Touch mode. A turn doesn't set the mode
    // again.
    this.store.dispatch(new ViewActions.SetInputMode(isTouchSupported() ? InputMode.Touch : InputMode.Mouse));
    const turns = fromEvent(window, "orientationchange").pipe(debounceTime(ORIENTATION_QUIET));
    this.follow(turns, () => this.checkPointers());
  }

  initMobileNav(): void {
    this.store.dispatch(new ViewActions.SetIsMobileWeb(isMobileWeb()));
  }

  private checkPointers(): void {
    this.store.dispatch(new ViewActions.SetCanHover(isHoverSupported()));
    this.store.dispatch(new ViewActions.SetCanTouch(isTouchSupported()));
  }
}
