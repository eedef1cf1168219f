/*
 * Fades a coloured cover in over the view, holds it and fades it out again. A dispatched Fade sets
 * the colour and the duration and makes the cover visible; once the template has rendered it, the
 * effect finds the element and starts the animation. At the end FadeComplete goes out and the
 * cover is removed.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Actions, ofActionDispatched, Store } from "@ngxs/store";
import { Fade, FadeComplete } from "../engine.actions";

const HOLD = 500;
const RETURN = 250;

/** Covers the view with a colour between two chapters. */
@Component({
  selector: "app-engine-fade",
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { class: "pointer-events-none" },
  template: `
    @if (isVisible()) {
      <div #cover class="absolute inset-0 z-50 opacity-0" [style.background-color]="color()"></div>
    }
  `,
})
export class EngineFadeComponent {
  private readonly store = inject(Store);
  private readonly cover = viewChild<ElementRef<HTMLElement>>("cover");

  readonly color = signal("#FFFFFF");
  /** milliseconds */
  readonly duration = signal(2000);
  readonly isVisible = signal(false);

  constructor() {
    inject(Actions)
      .pipe(ofActionDispatched(Fade), takeUntilDestroyed())
      .subscribe(({ color, duration }) => {
        this.color.set(color);
        this.duration.set(duration * 1000);
        this.isVisible.set(true);
      });
    effect(() => {
      const element = this.cover()?.nativeElement;
      // The untracked call keeps the duration that fade() reads from becoming a dependency of the
      // effect, which would otherwise start another animation when the duration changes.
      if (element) untracked(() => void this.fade(element));
    });
  }

  private async fade(element: HTMLElement): Promise<void> {
    // For a fade of 2000 ms the whole run takes 2750 ms: opaque from offset 2000 / 2750 ≈ 0.73 to
    // 2500 / 2750 ≈ 0.91, then clear again within the last 250 ms.
    const duration = this.duration() + HOLD + RETURN;
    const frames = [
      { opacity: 0, offset: 0, easing: "ease-out" },
      { opacity: 1, offset: this.duration() / duration },
      { opacity: 1, offset: (this.duration() + HOLD) / duration, easing: "ease-in" },
      { opacity: 0, offset: 1 },
    ];
    // `finished` rejects when the animation is cancelled; catching that lets FadeComplete go out
    // in this case too.
    await element.animate(frames, { duration }).finished.catch(() => undefined);
    this.store.dispatch(new FadeComplete());
    this.isVisible.set(false);
  }
}
