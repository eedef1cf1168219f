/*
 * Gives the studio signals for the timeline editor's visibility and readiness, and methods that
 * change its settings by dispatching one action each. It stores nothing itself.
 */
import { Injectable, computed, inject } from "@angular/core";
import { Store, select } from "@ngxs/store";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryState } from "@app/story/open/story.state";
import { ShowTimelineEditor } from "../../workspace/state/edit.actions";
import { EditState } from "../../workspace/state/edit.state";
import { SetFormat, SetScale } from "./studio-timeline.actions";
import type { TimelineFormat } from "./timeline-map";

/** The studio's entry point to the timeline editor's settings. */
@Injectable({ providedIn: "root" })
export class StudioTimelineService {
  private readonly store = inject(Store);
  private readonly allModelsReady = select(StoryChaptersSelectors.getAllChaptersModelsReady);
  private readonly manifests = select(StoryState.getAnimationManifests);

  readonly showEditor = select(EditState.getShowTimelineEditor);
  /**
   * One condition is enough: with animation manifests, the editor counts as ready even while
   * chapter models are not.
   */
  readonly editorReady = computed(() => this.allModelsReady() || !!this.manifests());

  toggleEditor(): void {
    // The visibility belongs to the workspace's EditState, not to the timeline's own state, which
    // holds scale and format.
    this.store.dispatch(new ShowTimelineEditor(!this.showEditor()));
  }

  setScale(scale: number): void {
    this.store.dispatch(new SetScale(scale));
  }

  setFormat(format: TimelineFormat): void {
    this.store.dispatch(new SetFormat(format));
  }
}
