import { Component, type ElementRef, effect, inject, input, viewChild } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Store } from "@ngxs/store";
import { merge } from "rxjs";
import { AnimationService } from "../chapters/animation.service";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineService } from "@app/engine/engine.service";
import { HtmlComponent } from "@app/ui/html.component";
import { StoryChaptersState } from "../chapters/story-chapters.state";

/** The share of the ticker image that has passed the marker at a time, in percent. */
export function getTickerPercent(time: number, duration: number): number {
  return duration > 0 ? (Math.min(Math.max(time, 0), duration) / duration) * 100 : 0;
}

/** The time under a point of the strip; nothing beyond its ends, where a strip that loops goes on. */
export function getTickerTime(time: number, duration: number, distance: number, loops: boolean): number | undefined {
  let target = time + distance * duration;
  if (loops && target < 0) target += duration;
  else if (loops && target > duration) target -= duration;
  return target >= 0 && target <= duration ? target : undefined;
}

/** One ticker image, scrolled past a red marker in step with the animation; a click scrubs to that time. */
@Component({
  selector: "app-ticker-block-item",
  imports: [HtmlComponent],
  template: `
    <div class="flex h-6 items-center px-2 text-xs text-ink-muted">
      @if (label()) {
        <app-html class="truncate" [markdownText]="label()" />
      }
    </div>
    <div class="relative ms-[50%] h-20 w-max" dir="ltr">
      <div #strip class="relative h-full w-max">
        <img #image class="h-full max-w-none select-none" draggable="false" alt="" [src]="imageUrl()" />
        @if (loopImage()) {
          <img class="copy -translate-x-full" draggable="false" alt="" [src]="imageUrl()" />
          <img class="copy translate-x-full" draggable="false" alt="" [src]="imageUrl()" />
        }
      </div>
    </div>
    <span class="pointer-events-none absolute inset-y-0 left-1/2 mt-6 w-px bg-red-600"></span>
  `,
  styles: `
    .copy {
      position: absolute;
      inset: 0;
      max-width: none;
      height: 100%;
      user-select: none;
    }
  `,
  // The images are dark lines on a transparent background, so it is light in the dark theme too.
  host: {
    class: "theme-light relative block cursor-pointer overflow-hidden bg-white",
    dir: "ltr",
    "(click)": "goTo($event)",
  },
})
export class TickerBlockItemComponent {
  readonly label = input<string>();
  readonly imageUrl = input.required<string>();
  /** Repeats the image at both ends of the strip. */
  readonly loopImage = input(false);

  private readonly animation = inject(AnimationService);
  private readonly strip = viewChild.required<ElementRef<HTMLElement>>("strip");
  private readonly image = viewChild.required<ElementRef<HTMLImageElement>>("image");

  constructor() {
    const engine = inject(EngineService);
    const isReady = inject(Store).selectSignal(StoryChaptersState.getSelectedChapterReadyState);
    effect(() => {
      if (isReady().animation) this.follow();
    });
    merge(engine.getEvent(EngineEvent.TimelineScrubbed), engine.getEvent(EngineEvent.TimelinePlaying))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.follow());
  }

  /** Read on every use: the player may start after this view exists, and the studio edits its length. */
  private get duration(): number {
    return this.animation.getChapterTimeFrame().lastTime;
  }

  protected goTo({ currentTarget, clientX }: MouseEvent): void {
    const { left, width } = (currentTarget as HTMLElement).getBoundingClientRect();
    const distance = (clientX - left - width / 2) / this.image().nativeElement.offsetWidth;
    const time = getTickerTime(this.animation.getTime(), this.duration, distance, this.loopImage());
    if (time === undefined) return;
    const wasPlaying = this.animation.isPlaying();
    if (wasPlaying) this.animation.pause();
    this.animation.scrub(time);
    if (wasPlaying) setTimeout(() => this.animation.unpause());
  }

  private follow(): void {
    const percent = getTickerPercent(this.animation.getTime(), this.duration);
    this.strip().nativeElement.style.transform = `translateX(${-percent}%)`;
  }
}
