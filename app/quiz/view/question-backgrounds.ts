import type { BackgroundGradient } from "@app/core/color/background-gradient";
import { defaultBackground } from "@app/core/color/background-gradient";
import { SetChapterBackground } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import type { Store } from "@ngxs/store";

/** Applies the backgrounds of questions to their chapters, and restores the chapters' own at the end. */
export class QuestionBackgrounds {
  private readonly own = new Map<string, BackgroundGradient>();

  constructor(private readonly store: Store) {}

  lend(chapterId: string, background: BackgroundGradient): void {
    if (!this.own.has(chapterId)) {
      const chapter = this.store.selectSnapshot(StoryChaptersSelectors.getChapter(chapterId));
      // A chapter's background can't be removed, so a missing one is restored as the default.
      this.own.set(chapterId, chapter?.background ?? defaultBackground);
    }
    this.store.dispatch(new SetChapterBackground(chapterId, background));
  }

  restore(): void {
    for (const [chapterId, background] of this.own) {
      this.store.dispatch(new SetChapterBackground(chapterId, background));
    }
    this.own.clear();
  }
}
