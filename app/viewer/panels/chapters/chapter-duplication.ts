import { inject } from "@angular/core";
import type { Chapter } from "@app/story/chapters/chapter";
import { MessageService } from "@app/core/events/message.service";
import { ChapterEditingService } from "@app/story/chapters/chapter-editing.service";

/** The name between quotation marks, as menus and messages say it. */
export function quoteChapterName({ displayName }: Pick<Chapter, "displayName">): string {
  return displayName ? `"${displayName}"` : $localize`Chapter`;
}

/** Copies a chapter and says so. */
export function injectChapterDuplication(): (chapter: Chapter) => void {
  const chapterEditing = inject(ChapterEditingService);
  const messages = inject(MessageService);
  return (chapter) => {
    chapterEditing.duplicateChapter(chapter);
    void messages.show($localize`Duplicated chapter ${quoteChapterName(chapter)}:name:`);
  };
}
