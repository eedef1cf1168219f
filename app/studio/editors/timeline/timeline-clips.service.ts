/*
 * Offers signals over the store's clips and selection, together with the edits that change them.
 * The edits return nothing, so a caller hands clips in and sees the outcome through the signals.
 * The timeline editor and the clip form share this one root instance and thus work on the same
 * selection.
 */
import { Injectable, computed, inject } from "@angular/core";
import { Store, select } from "@ngxs/store";
import { AnimationService } from "@app/story/chapters/animation.service";
import {
  AddToTimelineMapArray,
  RemoveFromTimelineMapArray,
  UpdateTimelineMapArray,
} from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { SetSelectedTimelineMapIds } from "./studio-timeline.actions";
import { StudioTimelineState } from "./studio-timeline.state";
import type { TimelineMap } from "./timeline-map";

/** Changes the selected chapter's clips: in the engine first, so that playback follows at once, then in the store. */
@Injectable({ providedIn: "root" })
export class TimelineClipsService {
  private readonly store = inject(Store);
  private readonly animationService = inject(AnimationService);

  readonly clips = select(StoryChaptersSelectors.getSelectedChapterTimelineMap);
  readonly selectedIds = select(StudioTimelineState.getSelectedTimelineMapIds);
  /** In selection order. Ids without a clip are skipped. */
  readonly selectedClips = computed(() =>
    [...this.selectedIds()].flatMap((id) => this.clips().find((clip) => clip.id === id) ?? []),
  );

  /** Adds the clips and selects them. */
  add(clips: TimelineMap[]): void {
    this.animationService.updateTimelineClips(clips);
    // The selection is set from the ids the clips carry, so they need their final ids before the
    // call.
    this.store.dispatch([new AddToTimelineMapArray(clips), new SetSelectedTimelineMapIds(clips.map(({ id }) => id))]);
  }

  /**
   * Leaves the selection alone, so clips stay selected as long as they keep their ids.
   */
  update(clips: TimelineMap[]): void {
    this.animationService.updateTimelineClips(clips);
    this.store.dispatch(new UpdateTimelineMapArray(clips));
  }

  removeSelected(): void {
    // Read once up front, so that engine and store get the same list.
    const ids = [...this.selectedIds()];
    this.animationService.deleteTimelineClips(ids);
    this.store.dispatch([new RemoveFromTimelineMapArray(ids), new SetSelectedTimelineMapIds([])]);
  }
}
