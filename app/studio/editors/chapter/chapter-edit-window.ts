import { inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { injectFollow } from "@app/core/events/follow";
import { SelectChapter, SelectChapterByChapterId } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { type EditWindow, createEditWindow, createHeldEdit } from "@app/core/undo/pending-edits.service";

export interface ChapterEditWindow extends Pick<EditWindow, "schedule" | "flush"> {
  isWaiting(): boolean;
}

/**
 * Debounces a panel's edits and writes them to the chapter that was selected when they were made. Without a delay,
 * edits wait for `flush`. Selecting another chapter flushes, while the engine still shows the edited one. Call it in
 * an injection context.
 */
export function createChapterEditWindow(write: (chapterId: string) => void, delay?: number): ChapterEditWindow {
  const store = inject(Store);
  let editedId: string | null = null;
  const handOn = () => {
    const chapterId = editedId;
    editedId = null;
    if (chapterId) write(chapterId);
  };
  const editWindow = delay === undefined ? createHeldEdit(handOn) : createEditWindow(handOn, delay);
  const follow = injectFollow();
  follow([SelectChapter, SelectChapterByChapterId], () => editWindow.flush());
  return {
    schedule: () => {
      editedId = store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
      editWindow.schedule();
    },
    flush: () => editWindow.flush(),
    isWaiting: () => editedId !== null,
  };
}
