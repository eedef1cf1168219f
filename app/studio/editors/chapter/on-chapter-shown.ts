import { computed, effect, inject, untracked } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { Actions, ofActionSuccessful, select } from "@ngxs/store";
import type { Chapter } from "@app/story/chapters/chapter";
import { SetChapters } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";

/**
 * Runs `show` with the selected chapter, and again whenever another chapter is selected or the chapter is replaced by
 * a rebuild of the story. Needs an injection context.
 */
export function onChapterShown(show: (chapter: Chapter) => void): void {
  const chapter = select(StoryChaptersSelectors.getSelectedChapter);
  const chapterId = computed(() => chapter()?.id);
  const rebuilt = toSignal(inject(Actions).pipe(ofActionSuccessful(SetChapters)));
  effect(() => {
    chapterId();
    rebuilt();
    const selected = untracked(chapter);
    if (selected) untracked(() => show(selected));
  });
}
