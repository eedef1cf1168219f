import { inject, Injectable, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Store } from "@ngxs/store";
import { filter, take } from "rxjs";
import type { Label } from "@app/story/labels/label";
import { SetLabels } from "@app/story/labels/labels.actions";
import { LabelsState } from "@app/story/labels/labels.state";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { createHeldEdit } from "@app/core/undo/pending-edits.service";
import { MarkerService } from "@app/engine/scene/marker.service";
import type { LabelsMode } from "./engine-stats.records";

/**
 * Removes the story's labels, or replaces them by markers, to measure their cost. Restores them afterwards, and before
 * the story is saved.
 */
@Injectable()
export class LabelsModeService {
  private readonly store = inject(Store);
  private readonly markerService = inject(MarkerService);
  readonly mode = signal<LabelsMode>("dom");
  private readonly removal = createHeldEdit(() => this.setMode("dom"));
  /** The story's labels when they were removed. */
  private initialLabels: Label[] = [];

  constructor() {
    // The URL can choose a mode before the story has loaded: its first labels are taken away when they arrive.
    this.store
      .select(LabelsState.getLabels)
      .pipe(
        filter((labels) => !!labels?.length),
        take(1),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        if (this.mode() === "dom") return;
        this.takeLabels();
        this.createMarkers();
      });
  }

  setMode(mode: LabelsMode): void {
    if (mode === this.mode()) return;
    if (this.mode() === "dom") this.takeLabels();
    this.markerService.deleteMarkers();
    this.mode.set(mode);
    if (mode === "dom") {
      this.removal.cancel();
      this.store.dispatch(new SetLabels(this.getAllLabels()));
    }
    this.createMarkers();
  }

  private takeLabels(): void {
    this.initialLabels = this.store.selectSnapshot(LabelsState.getLabels) ?? [];
    this.store.dispatch(new SetLabels([]));
    if (this.initialLabels.length > 0) this.removal.schedule();
  }

  private createMarkers(): void {
    if (this.mode() === "marker") for (const label of this.initialLabels) this.markerService.createMarker(label);
  }

  /** The kept labels and those made since. Kept ones whose chapter has gone belong to a story that was closed. */
  private getAllLabels(): Label[] {
    const added = this.store.selectSnapshot(LabelsState.getLabels) ?? [];
    const chapterIds = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapterIds);
    const isMissing = ({ id, chapterId }: Label) =>
      chapterIds.includes(chapterId) && !added.some((label) => label.id === id);
    return [...this.initialLabels.filter(isMissing), ...added];
  }
}
