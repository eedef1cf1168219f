import { type Signal, computed, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { EngineSelectors } from "@app/engine/engine.selectors";

/**
 * Whether the engine shows the selected chapter. While that chapter loads, the engine still shows the previous one, and
 * would apply edits to it. Call it in an injection context.
 */
export function injectChapterShown(): Signal<boolean> {
  const store = inject(Store);
  const selected = store.selectSignal(StoryChaptersSelectors.getSelectedChapterId);
  const shown = store.selectSignal(EngineSelectors.getChapter);
  return computed(() => selected() === shown());
}
