/*
 * Shows the time and duration of the chapter's animation as text or, when editable, with a field
 * for the time. Engine events carry the time while the animation plays or is scrubbed; a change of
 * chapter, of its readiness or of the time frame makes the component read both values from
 * AnimationService. Both texts are computed from these two signals. A typed time takes the
 * opposite way, through scrubTo to the service, without setting the signal itself.
 */
import { Component, booleanAttribute, computed, inject, input, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Store } from "@ngxs/store";
import { asyncScheduler, merge, throttleTime } from "rxjs";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { type ControlSize, type Theme, heightClasses } from "@app/ui/forms/control-size";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import { AnimationService } from "@app/story/chapters/animation.service";

/** Milliseconds between two readings of a running animation. */
const READING_INTERVAL = 20;

/** Where the chapter's animation stands, and how long it is. */
@Component({
  selector: "app-engine-current-time",
  template: `
    @if (editable()) {
      <input
        #field
        class="me-1.5 w-18 rounded border border-line bg-surface-sunken text-center"
        [class]="heightClasses[size()]"
        aria-label="Current time"
        i18n-aria-label
        [value]="isTyping() ? '' : currentText()"
        (focus)="isTyping.set(true)"
        (blur)="scrubTo(field.value)"
        (keydown.enter)="field.blur()"
      />
      <span>/ {{ durationText() }}</span>
    } @else {
      <span>{{ currentText() }} / {{ durationText() }}</span>
    }
  `,
  host: {
    class: "inline-flex items-center px-2 text-xs whitespace-nowrap tabular-nums",
    "[class]": "theme() ? 'theme-' + theme() : ''",
  },
})
export class EngineCurrentTimeComponent {
  readonly format = input.required<"frames" | "seconds">();
  readonly includeFrames = input(false, { transform: booleanAttribute });
  /** The current time is a text field that scrubs to what is typed. */
  readonly editable = input(false, { transform: booleanAttribute });
  /** Height of the text field. */
  readonly size = input<ControlSize>("md");
  /** That of the surrounding region when absent. */
  readonly theme = input<Theme>();

  private readonly animationService = inject(AnimationService);
  private readonly time = signal(0);
  private readonly duration = signal(0);
  protected readonly heightClasses = heightClasses;
  /**
   * While true, the field's binding stays constant, so readings of a running animation don't
   * overwrite what is being typed.
   */
  protected readonly isTyping = signal(false);
  protected readonly currentText = computed(() => this.write(this.time()));
  protected readonly durationText = computed(() => this.write(this.duration()));

  constructor() {
    const engineService = inject(EngineService);
    // The trailing reading matters: of events at 0, 5 and 15 ms, the first passes at once and the
    // last at about 20 ms. Without it, the text could stop short of where the animation stands.
    const moves = merge(
      engineService.getEvent(EngineEvent.TimelinePlaying),
      engineService.getEvent(EngineEvent.TimelineScrubbed),
    ).pipe(throttleTime(READING_INTERVAL, asyncScheduler, { leading: true, trailing: true }));
    moves.pipe(takeUntilDestroyed()).subscribe(({ time }) => this.time.set(time));
    // The two selections emit their present value on subscribing, so the texts are filled without
    // waiting for the engine. The duration is read only here, as playing doesn't change it.
    merge(
      inject(Store).select(StoryChaptersSelectors.getSelectedChapterReadyState),
      inject(Store).select(EngineSelectors.getChapter),
      engineService.getEvent(EngineEvent.TimelineTimeFrameUpdated),
    )
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.time.set(this.animationService.getTime());
        this.duration.set(this.animationService.getChapterDuration());
      });
  }

  /**
   * Runs when the field loses focus. Enter merely blurs the field, so a typed time is applied once
   * and not twice.
   */
  protected scrubTo(text: string): void {
    // Pauses first, since a running animation would move on from the time just set.
    this.animationService.pause();
    this.animationService.scrub(this.animationService.parseFormattedTime(text.trim()));
    this.isTyping.set(false);
  }

  /**
   * Reads the format inputs within the computed texts, so a change of format rewrites both without
   * a new reading. With "frames", includeFrames has no effect.
   */
  private write(seconds: number): string {
    if (this.format() === "frames") return String(this.animationService.formatFrames(seconds));
    return this.animationService.formatTime(seconds, this.includeFrames());
  }
}
