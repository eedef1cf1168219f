/*
 * Wraps the browser's full screen functions, trying the standard names first and the webkit ones
 * after them. Requests and exits first check that full screen is enabled and otherwise end with a
 * console warning. No state is stored: each question is answered from the document, and the
 * observable reads it again after each change event.
 */
import { type Observable, fromEvent, map, merge, startWith } from "rxjs";

/** Browsers that know full screen under a vendor's name only. */
interface PrefixedDocument extends Document {
  webkitFullscreenElement?: Element | null;
  webkitFullscreenEnabled?: boolean;
  webkitExitFullscreen?: () => Promise<void> | undefined;
}

interface PrefixedElement extends Element {
  webkitRequestFullscreen?: () => Promise<void> | undefined;
}

const page = () => document as PrefixedDocument;

/** The page's full screen, whatever the browser calls it. */
export const Fullscreen = {
  canFullscreen(): boolean {
    return !!(page().fullscreenEnabled || page().webkitFullscreenEnabled);
  },

  checkFullscreenSupport(): boolean {
    const isSupported = Fullscreen.canFullscreen();
    if (!isSupported) console.warn("Fullscreen is not enabled");
    return isSupported;
  },

  getFullscreenElement(): Element | null {
    // Both properties are null or undefined outside full screen, and the last step turns that into
    // a plain null, which isFullscreen relies on.
    return page().fullscreenElement ?? page().webkitFullscreenElement ?? null;
  },

  isFullscreen(): boolean {
    return Fullscreen.getFullscreenElement() !== null;
  },

  async requestFullscreen(element: PrefixedElement = document.body): Promise<void> {
    if (!Fullscreen.checkFullscreenSupport()) return;
    // The webkit method is reached only when the standard call gives null or undefined, as it does
    // where that method is missing.
    await (element.requestFullscreen?.() ?? element.webkitRequestFullscreen?.());
  },

  async exitFullscreen(): Promise<void> {
    if (!Fullscreen.checkFullscreenSupport()) return;
    await (page().exitFullscreen?.() ?? page().webkitExitFullscreen?.());
  },

  async toggleFullscreen(element?: Element): Promise<void> {
    // An omitted element arrives as undefined, so the default of requestFullscreen, document.body,
    // applies.
    await (Fullscreen.isFullscreen() ? Fullscreen.exitFullscreen() : Fullscreen.requestFullscreen(element));
  },

  /** The state at the moment of the call, then after every change. */
  onFullscreenChange(): Observable<boolean> {
    const events = ["fullscreenchange", "webkitfullscreenchange", "mozfullscreenchange"];
    // The null from startWith stands in for a first event. What arrives is ignored and the state
    // is read afresh.
    return merge(...events.map((name) => fromEvent(document.body.ownerDocument, name))).pipe(
      startWith(null),
      map(() => Fullscreen.isFullscreen()),
    );
  },
};
