/*
 * Shows where the chapter's animation stands and how long it is, as one line of text. Engine
 * events write two signals that hold seconds, and the computed texts are formatted again when a
 * signal or an input changes. Playing and scrubbing move only the position; a new ready state of
 * the chapter or a new time frame reads both values from the animation service.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, inject, input, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { AnimationService } from "./animation.service";
import { EngineEvent } from "../engine-event";
import { EngineService } from "../engine.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { Store } from "@ngxs/store";
import { asyncScheduler, merge, throttleTime } from "rxjs";

/** Milliseconds between two readings of a running animation. */
const READING_INTERVAL = 20;

/** Where the chapter's animation stands, and how long it is. */
@Component({
  selector: "app-engine-current-time",
  template: `<span class="whitespace-nowrap tabular-nums">{{ currentText() }} / {{ durationText() }}</span>`,
  host: { class: "inline-flex items-center px-2 text-xs" },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EngineCurrentTimeComponent {
  readonly format = input.required<"frames" | "seconds">();
  /**
   * Has no effect when the format is "frames".
   */
  readonly includeFrames = input(false, { transform: booleanAttribute });

  private readonly animationService = inject(AnimationService);
  private readonly time = signal(0);
  private readonly duration = signal(0);
  protected readonly currentText = computed(() => this.write(this.time()));
  protected readonly durationText = computed(() => this.write(this.duration()));

  constructor() {
    const engineService = inject(EngineService);
    // The leading edge shows a move at once. The trailing edge delivers the last move of a burst,
    // without which the text could stop short of where a scrub ended.
    const moves = merge(
      engineService.getEvent(EngineEvent.TimelinePlaying),
      engineService.getEvent(EngineEvent.TimelineScrubbed),
    ).pipe(throttleTime(READING_INTERVAL, asyncScheduler, { leading: true, trailing: true }));
    moves.pipe(takeUntilDestroyed()).subscribe(({ time }) => this.time.set(time));
    // The store's selection also emits its present value on subscription, so both texts are filled
    // without waiting for an event.
    merge(
      inject(Store).select(StoryChaptersSelectors.getSelectedChapterReadyState),
      engineService.getEvent(EngineEvent.TimelineTimeFrameUpdated),
    )
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.time.set(this.animationService.getTime());
        this.duration.set(this.animationService.getChapterDuration());
      });
  }

  private write(seconds: number): string {
    if (this.format() === "frames") return String(this.animationService.formatFrames(seconds));
    return this.animationService.formatTime(seconds, this.includeFrames());
  }
}
