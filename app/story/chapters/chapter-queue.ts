import type { StateContext } from "@ngxs/store";
import type { MessageService } from "../modules/message.service";
import { LoadStoryChunk, LoadStoryChunkSuccess } from "../open/story.actions";
import type { LoadChapterRequest, StoryStateModel } from "../open/story.records";
import type { StoryService } from "../open/story.service";

type Context = StateContext<StoryStateModel>;

/** Loads a story's chapters into the engine, strictly one after another. */
export class ChapterQueue {
  /** The story, told by its list of requests, and the one of which a chapter is being loaded. */
  private story?: StoryStateModel["loadChapters"];
  private loading?: StoryStateModel["loadChapters"];
  private failed: LoadChapterRequest[] = [];
  private isRetrying = false;

  constructor(
    private readonly storyService: () => Promise<StoryService>,
    private readonly messages: MessageService,
  ) {}

  async loadNext(context: Context): Promise<void> {
    const { loadChapters: story, loadChaptersRemaining } = context.getState();
    const request = loadChaptersRemaining[0] as LoadChapterRequest | undefined;
    if (this.story !== story) this.reset();
    this.story = story;
    if (this.loading === story) return;
    if (!request) return this.finish(context);
    this.loading = story;
    context.patchState({ loadingChapter: request });
    const service = await this.storyService();
    const outcome = await service.loadChapter(request).then(
      () => undefined,
      (error: unknown) => ({ error }),
    );
    // Another story was built meanwhile and loads its own chapters: this answer has come too late.
    if (context.getState().loadChapters !== story) return;
    this.loading = undefined;
    if (outcome && !service.hasEngineStory()) {
      console.warn(`Loading of chapter ${request.chapterId} cancelled.`);
      return;
    }
    if (outcome) {
      console.error(`Chapter ${request.chapterId} could not be loaded:`, outcome.error);
      this.failed.push(request);
    }
    context.dispatch([new LoadStoryChunkSuccess(request), new LoadStoryChunk()]);
  }

  /** Forgets what an earlier story left undone. */
  reset(): void {
    this.loading = undefined;
    this.failed = [];
    this.isRetrying = false;
  }

  /** Tries once more what failed, then says so. */
  private finish(context: Context): void {
    const { failed } = this;
    const hasTriedAgain = this.isRetrying;
    this.failed = [];
    this.isRetrying = false;
    if (!failed.length) return;
    const retry = () => {
      this.isRetrying = true;
      context.patchState({ loadChaptersRemaining: failed });
      context.dispatch(new LoadStoryChunk());
    };
    if (!hasTriedAgain) return retry();
    const story = context.getState().loadChapters;
    const positions = failed.map(({ chapterId }) => story.findIndex((request) => request.chapterId === chapterId) + 1);
    void this.messages.show($localize`Chapter ${positions.join(", ")}:CHAPTERS: could not be loaded completely.`, {
      label: $localize`Try again`,
      run: () => context.getState().loadChapters === story && retry(),
    });
  }
}
