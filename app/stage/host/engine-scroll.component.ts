/*
 * Shows a hint for a few seconds when the store's action asks for it. The action sets `show`,
 * which renders the message; an effect then animates the new element, and the end of the animation
 * hides it again.
 */
import { Component, type ElementRef, effect, signal, viewChild } from "@angular/core";
import { injectFollow } from "@app/core/events/follow";
import { SetScrollAlertShwon } from "@app/engine/engine.actions";

const FADE = 500;
const STAY = 2000;

/** Says how to zoom where the wheel scrolls the page. */
@Component({
  selector: "app-engine-scroll",
  host: { class: "pointer-events-none" },
  template: `
    @if (show()) {
      <div class="absolute inset-0 z-50 flex items-center justify-center">
        <span
          #message
          data-testid="engineScroll"
          role="status"
          class="rounded-lg bg-black/60 px-4 py-2 font-semibold text-white opacity-0"
          i18n
          >Use control + scroll to zoom</span
        >
      </div>
    }
  `,
})
export class EngineScrollComponent {
  readonly show = signal(false);
  private readonly message = viewChild<ElementRef<HTMLElement>>("message");

  constructor() {
    const follow = injectFollow();
    follow(SetScrollAlertShwon, ({ shown }) => this.show.set(shown));
    // Runs once the message is in the page. Another request while it shows changes no signal, so
    // the animation isn't restarted.
    effect(() => {
      const element = this.message()?.nativeElement;
      if (element) void this.fadeInAndOut(element);
    });
  }

  private async fadeInAndOut(element: HTMLElement): Promise<void> {
    // 3000 ms in total: fully visible from one sixth to five sixths of the time.
    const duration = FADE + STAY + FADE;
    const frames = [
      { opacity: 0, offset: 0, easing: "ease-in-out" },
      { opacity: 1, offset: FADE / duration },
      { opacity: 1, offset: (FADE + STAY) / duration, easing: "ease-in-out" },
      { opacity: 0, offset: 1 },
    ];
    // A cancelled animation is caught too, so that `show` goes back to false and the next request
    // can render the message anew.
    await element.animate(frames, { duration }).finished.catch(() => undefined);
    this.show.set(false);
  }
}
