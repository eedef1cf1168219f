import { Component, DestroyRef, computed, inject, signal } from "@angular/core";
import { takeUntilDestroyed, toSignal } from "@angular/core/rxjs-interop";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { Store } from "@ngxs/store";
import { combineLatest } from "rxjs";
import { TICK } from "./playthrough-timer";
import { ProgressCircleComponent } from "@app/ui/feedback/progress-circle.component";
import { ViewPlaythroughService } from "./view-playthrough.service";

/** Two rings that show the chapter's remaining time and the countdown to the next one. */
@Component({
  selector: "app-chapter-playthrough",
  imports: [ProgressCircleComponent],
  template: `
    @if (isEnabled()) {
      <div class="relative -m-0.5 size-7">
        <app-progress-circle
          class="absolute! inset-0"
          fillColor="transparent"
          strokeColor="#96a8c0"
          [diameter]="28"
          [strokeWidth]="3"
          [showPercent]="false"
          [animate]="false"
          [progress]="chapterPercent()"
        />
        <app-progress-circle
          class="absolute! inset-0"
          fillColor="transparent"
          ringColor="transparent"
          strokeColor="#374a68"
          [diameter]="28"
          [strokeWidth]="3"
          [showPercent]="false"
          [animate]="false"
          [progress]="countdownPercent()"
        />
      </div>
    }
  `,
  host: { class: "block size-6" },
})
export class ChapterPlaythroughComponent {
  private readonly store = inject(Store);
  private readonly viewPlaythroughService = inject(ViewPlaythroughService);

  protected readonly isEnabled = this.store.selectSignal(EngineSelectors.getPlaythroughEnabled);
  protected readonly chapterPercent = signal(0);
  private readonly settings = this.store.selectSignal(EngineSelectors.getPlaythroughSettings);
  private readonly timeLeft = toSignal(this.viewPlaythroughService.countdownChanged);
  protected readonly countdownPercent = computed(() => {
    const left = this.timeLeft();
    return left ? Math.floor(100 - (left / this.settings().countdown) * 100) : 0;
  });

  private tick?: ReturnType<typeof setInterval>;

  constructor() {
    const { store } = this;
    store
      .select(StoryChaptersState.getSelectedChapterId)
      .pipe(takeUntilDestroyed())
      .subscribe((id) => id && this.stop());
    combineLatest([store.select(EngineSelectors.getChapter), store.select(EngineSelectors.getPlaythroughEnabled)])
      .pipe(takeUntilDestroyed())
      .subscribe(([chapter, isEnabled]) => {
        if (!chapter) return;
        this.stop();
        if (isEnabled) this.start();
      });
    inject(DestroyRef).onDestroy(() => this.stop());
  }

  private start(): void {
    this.chapterPercent.set(0);
    this.tick = setInterval(() => {
      const { current, duration } = this.viewPlaythroughService.calculateMaximumRemainingTime();
      if (duration > 0) this.chapterPercent.set(Math.min(100, Math.ceil((current / duration) * 100)));
    }, TICK);
  }

  private stop(): void {
    clearInterval(this.tick);
  }
}
