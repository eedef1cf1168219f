import { type Signal, computed, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { type Observable, distinctUntilChanged, filter, map, merge } from "rxjs";
import type { KestrovaneChapter } from "@engine";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";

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

/**
 * Emits each time that another chapter comes into view, if only with its outside at first. The camera goes to the
 * chapter's view then and not once more with the rest, since the user may have turned the model meanwhile.
 */
export function injectChapterAppearing(): Observable<KestrovaneChapter> {
  const engineService = inject(EngineService);
  const shown = inject(Store).select(EngineSelectors.getChapter);
  return merge(
    engineService.getEvent(EngineEvent.ChapterPreviewed),
    shown.pipe(map(() => engineService.engine?.story?.activeChapter)),
  ).pipe(
    distinctUntilChanged(),
    filter((chapter) => !!chapter),
  );
}
