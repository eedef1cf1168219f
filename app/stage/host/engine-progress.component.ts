/*
 * Derives one fraction from the store, the loaded part of the selected chapter, and shows it as a
 * bar with a total of 1.
 */
import { Component, computed, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { StoryState } from "@app/story/open/story.state";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { ProgressComponent } from "@app/ui/feedback/progress.component";
import { LoadProgressState } from "@app/engine/loading/load-progress.state";

/** How much of the selected chapter has loaded. */
@Component({
  selector: "app-engine-progress",
  imports: [ProgressComponent],
  host: { class: "pointer-events-none absolute inset-x-0 top-0 z-10" },
  template: `
    <app-progress
      data-testid="engineProgress"
      [attr.data-progress]="storyLoadProgress()"
      [value]="storyLoadProgress()"
      [total]="1"
    />
  `,
})
export class EngineProgressComponent {
  private readonly store = inject(Store);
  private readonly progress = this.store.selectSignal(LoadProgressState.getChaptersLoadProgress);
  private readonly loadList = this.store.selectSignal(StoryState.getLoadChapters);
  private readonly loadingChapter = this.store.selectSignal(StoryState.getLoadingChapter);
  private readonly selectedId = this.store.selectSignal(StoryChaptersState.getSelectedChapterId);

  /**
   * An empty load list gives 0. While the selected chapter is the one loading, its own fraction
   * counts, or 0 before its first report: at 0.4 the bar shows 0.4. Otherwise the result is 1,
   * also when no chapter is selected.
   */
  readonly storyLoadProgress = computed(() => {
    const id = this.selectedId();
    if (this.loadList().length === 0) return 0;
    return id && this.loadingChapter()?.chapterId === id ? (this.progress()[id] ?? 0) : 1;
  });
}
