import type { StateContext } from "@ngxs/store";
import { nextTask } from "@app/core/util/next-task";
import type { MessageService } from "@app/core/events/message.service";
import { LoadStoryChunk } from "../open/story.actions";
import { LoadStoryChunkSuccess } from "@app/engine/loading/engine-progress.actions";
import type { StoryStateModel } from "../open/story.records";
import type { LoadChapterRequest } from "@app/engine/loading/engine-progress.actions";
import type { StoryService } from "../open/story.service";

type Context = StateContext<StoryStateModel>;

/** Loads a story's chapters into the engine, strictly one after another. */
export class ChapterQueue {
  /** The open story and the one with a chapter load in flight, each identified by its list of requests. */
  private story?: StoryStateModel["loadChapters"];
  private loading?: StoryStateModel["loadChapters"];
  private failed: LoadChapterRequest[] = [];
  private isRetrying = false;

  constructor(
    private readonly storyService: () => Promise<StoryService>,
    private readonly messages: MessageService,
    /** The ids of the chapters in their current order: the studio moves and removes chapters while they load. */
    private readonly getChapterIds: () => readonly string[],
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
    if (outcome && this.getChapterIds().includes(request.chapterId)) {
      console.error(`Chapter ${request.chapterId} could not be loaded:`, outcome.error);
      this.failed.push(request);
    }
    context.dispatch(new LoadStoryChunkSuccess(request));
    // Chapters whose assets are already there would otherwise all load in one long task.
    await nextTask();
    if (context.getState().loadChapters === story) context.dispatch(new LoadStoryChunk());
  }

  /** Forgets the running load and the failures of the previous story. */
  reset(): void {
    this.loading = undefined;
    this.failed = [];
    this.isRetrying = false;
  }

  /** Retries the failed chapters once, then shows a message that offers another try. */
  private finish(context: Context): void {
    const ids = this.getChapterIds();
    const failed = this.failed.filter(({ chapterId }) => ids.includes(chapterId));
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
    const positions = failed.map(({ chapterId }) => ids.indexOf(chapterId) + 1).sort((a, b) => a - b);
    this.messages.showIncompleteChapters(positions, () => {
      if (context.getState().loadChapters === story) retry();
    });
  }
}
