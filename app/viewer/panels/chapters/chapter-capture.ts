import { inject } from "@angular/core";
import { PositionsService } from "@app/stage/positions.service";
import type { Chapter } from "@app/story/chapters/chapter";
import { MessageService } from "@app/core/events/message.service";

type Capture = "position" | "thumbnail" | "both";

/** Stores the current view as a chapter's starting position, as its thumbnail or as both, and reports the outcome. */
export function injectChapterCapture(): (chapter: Pick<Chapter, "id">, what: Capture) => Promise<void> {
  const positions = inject(PositionsService);
  const messages = inject(MessageService);
  const texts = {
    position: $localize`Position updated`,
    thumbnail: $localize`Thumbnail updated`,
    both: $localize`Position and thumbnail updated`,
  };
  return async ({ id }, what) => {
    try {
      if (what !== "thumbnail") positions.captureStartingPositionCamera(id);
      if (what !== "position") await positions.captureStartingPositionThumbnail(id);
      void messages.show(texts[what]);
    } catch {
      void messages.show($localize`The image could not be made. Please try again.`);
    }
  };
}
