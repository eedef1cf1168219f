import { Component, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { AnimationService } from "@app/story/chapters/animation.service";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { SliderAdvancedComponent } from "@app/ui/forms/slider-advanced.component";
import { Store } from "@ngxs/store";
import { filter, throttleTime } from "rxjs";

/** Milliseconds between two moves of the handle while the animation plays. */
const MOVE_INTERVAL = 20;

/** The slider that shows and sets the current time of the chapter's animation. */
@Component({
  selector: "app-engine-scrubber",
  imports: [SliderAdvancedComponent],
  template: `
    <app-slider-advanced
      [percent]="percent()"
      [accessibleLabel]="accessibleLabel"
      (dragStarted)="startDrag()"
      (dragEnded)="endDrag()"
      (trackClicked)="jump($event)"
      (percentChanged)="moveTo($event)"
    />
  `,
  host: { class: "block" },
})
export class EngineScrubberComponent {
  private readonly store = inject(Store);
  private readonly animation = inject(AnimationService);
  private readonly engineService = inject(EngineService);

  protected readonly percent = signal(0);
  protected readonly accessibleLabel = $localize`media slider`;
  /** Seconds. */
  private timerange?: { firstTime: number; lastTime: number };
  private wasPlaying = true;

  constructor() {
    this.store
      .select(StoryChaptersState.getSelectedChapterReadyState)
      .pipe(
        filter(({ animation }) => animation),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.readTimeFrame());
    this.engineService
      .getEvent(EngineEvent.TimelineTimeFrameUpdated)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.readTimeFrame());
    for (const event of [EngineEvent.TimelinePlaying, EngineEvent.TimelineScrubbed] as const) {
      this.engineService
        .getEvent(event)
        .pipe(throttleTime(MOVE_INTERVAL, undefined, { leading: true, trailing: true }), takeUntilDestroyed())
        .subscribe(({ time }) => this.showTime(time));
    }
  }

  protected startDrag(): void {
    this.wasPlaying = this.isPlaying();
    this.animation.pause();
  }

  protected endDrag(): void {
    if (this.wasPlaying) this.animation.play();
  }

  /** The slider reports the new percentage right after; the animation plays on from there. */
  protected jump(percent: number): void {
    const wasPlaying = this.isPlaying();
    if (wasPlaying) this.animation.pause();
    this.moveTo(percent);
    if (wasPlaying) setTimeout(() => this.animation.unpause());
  }

  protected moveTo(percent: number): void {
    this.percent.set(percent);
    const duration = this.timerange?.lastTime ?? 0;
    if (duration > 0) this.animation.scrub((percent / 100) * duration);
  }

  private isPlaying(): boolean {
    return this.store.selectSnapshot(EngineSelectors.getAnimationPlaying);
  }

  private readTimeFrame(): void {
    this.timerange = this.animation.getChapterTimeFrame();
    this.showTime(this.animation.getTime());
  }

  private showTime(time: number): void {
    const duration = this.timerange?.lastTime ?? 0;
    this.percent.set(duration > 0 ? (time / duration) * 100 : 0);
  }
}
