import { inject } from "@angular/core";
import type { Chapter } from "@app/story/chapter";
import { MessageService } from "@app/story/message.service";
import { EditService } from "@app/studio/workspace/edit.service";

/** The name between quotation marks, as menus and messages say it. */
export function quoteChapterName({ displayName }: Pick<Chapter, "displayName">): string {
  return displayName ? `"${displayName}"` : $localize`Chapter`;
}

/** Copies a chapter and says so. */
export function injectChapterDuplication(): (chapter: Chapter) => void {
  const editService = inject(EditService);
  const messages = inject(MessageService);
  return (chapter) => {
    editService.duplicateChapter(chapter);
    void messages.show($localize`Duplicated chapter ${quoteChapterName(chapter)}:name:`);
  };
}
