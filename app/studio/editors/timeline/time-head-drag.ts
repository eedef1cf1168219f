import { DestroyRef, Injectable, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { asyncScheduler, fromEvent, merge, takeUntil, throttleTime } from "rxjs";
import { AnimationService } from "@app/story/chapters/animation.service";
import { pixelsToTime } from "./timeline-ruler";

/** Milliseconds between two scrubs of a drag. */
const SCRUB_INTERVAL = 20;
/** Horizontal padding of the tracks in pixels, before time 0 and after the chapter's end. */
export const TRACKS_INSET = 20;

export interface TimeHeadSurface {
  tracks: HTMLElement;
  ruler: HTMLElement;
  scale: number;
  overflowX: boolean;
}

/** Scrubs while the current-time head is dragged, and scrolls the tracks while the pointer is beyond their edge. */
@Injectable()
export class TimeHeadDrag {
  private readonly animationService = inject(AnimationService);
  private readonly destroyRef = inject(DestroyRef);
  /** Pixels beyond the edge, negative on the left; 0 while nothing scrolls. */
  private autoScrollOffset = 0;
  private autoScrolling = false;

  readonly scrubbing = signal(false);

  start(surface: TimeHeadSurface): void {
    const { left, right } = surface.tracks.getBoundingClientRect();
    this.scrubbing.set(true);
    fromEvent<PointerEvent>(window, "pointermove")
      .pipe(
        throttleTime(SCRUB_INTERVAL, asyncScheduler, { leading: true, trailing: true }),
        takeUntil(merge(fromEvent(window, "pointerup"), fromEvent(window, "pointercancel"))),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe({
        next: ({ clientX }) => this.follow(surface, clientX, clientX - Math.min(Math.max(clientX, left), right)),
        complete: () => {
          this.scrubbing.set(false);
          this.autoScrollOffset = 0;
        },
      });
  }

  private follow(surface: TimeHeadSurface, x: number, beyondEdge: number): void {
    this.autoScrollOffset = surface.overflowX ? beyondEdge : 0;
    if (!this.autoScrollOffset) {
      this.animationService.scrub(pixelsToTime(x - surface.ruler.getBoundingClientRect().left, surface.scale));
    } else if (!this.autoScrolling) {
      this.autoScroll(surface, surface.tracks.getBoundingClientRect().width);
    }
  }

  private autoScroll(surface: TimeHeadSurface, width: number): void {
    const offset = this.autoScrollOffset;
    this.autoScrolling = offset !== 0;
    if (!this.autoScrolling) return;
    const { tracks, scale } = surface;
    const edge = tracks.scrollLeft - TRACKS_INSET + (offset < 0 ? 0 : width);
    this.animationService.scrub(pixelsToTime(edge + offset, scale));
    tracks.scrollLeft += Math.sign(offset) * Math.sqrt(Math.abs(offset));
    requestAnimationFrame(() => this.autoScroll(surface, width));
  }
}
