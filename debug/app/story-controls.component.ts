/*
 * Changes, saves and exports the chapters of the open story through buttons that dispatch store
 * actions. Signals keep the status line current, while the handlers read one-time snapshots when
 * they need the state at the moment of a click. Most of them act on the selected chapter, which is
 * found by looking up the selected index in the chapter list. A story therefore has to be open,
 * with a chapter selected, before these buttons are used.
 */
import { Component, inject, signal } from "@angular/core";
import { DuplicateNodeState } from "@app/engine/nodes/engine-nodes.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { ExportType } from "@app/core/environment/environment.types";
import { createChapterIdMap, newChapterId } from "@app/core/util/ids";
import { SaveBookmark } from "@app/bookmarks/bookmarks.actions";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";
import type { Chapter } from "@app/story/chapters/chapter";
import { richTextBlocksFromMarkdown } from "@app/story/blocks/content-blocks";
import { LabelsState } from "@app/story/labels/labels.state";
import { TrimConfig } from "@app/story/modules/module.records";
import { SerializeModuleService } from "@app/story/save/serialize-module.service";
import {
  DuplicateAnExistingChapter,
  RemoveChapter,
  ReorderChapters,
  SetTheContentBlocks,
  TakePicture,
} from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { StoryThumbnailsState } from "@app/story/chapters/story-thumbnails.state";
import { BuildStoryInEngineFromStoryModel, Import } from "@app/story/open/story.actions";
import { StoryState } from "@app/story/open/story.state";
import { exportQuizKey, exportWrittenContent } from "@app/story/save/written-content";
import { Store } from "@ngxs/store";

/** A plain control for everything that changes a story's chapters. */
@Component({
  selector: "app-story-controls",
  host: { class: "flex flex-col gap-2" },
  template: `
    <div class="flex flex-wrap gap-1 *:rounded *:border *:px-2 *:py-1">
      <button type="button" (click)="move(-1)">Earlier</button>
      <button type="button" (click)="move(1)">Later</button>
      <button type="button" (click)="duplicate()">Duplicate</button>
      <button type="button" (click)="remove()">Remove</button>
      <button type="button" (click)="write()">Write text</button>
      <button type="button" (click)="takePicture()">Thumbnail</button>
      <button type="button" (click)="importHeart()">Import the heart</button>
      <button type="button" (click)="reopen()">Save and open again</button>
      <button type="button" (click)="save()">Save as a new model</button>
      <button type="button" (click)="exportText()">Texts</button>
    </div>
    <p data-testid="story">
      {{ loaded().modelChapters.length }} of {{ chapters().length }} chapters loaded · {{ labels().length }} labels here
      ·
      {{ isSaving() ? "saving" : "idle" }}
    </p>
    @if (text()) {
      <pre class="max-h-60 overflow-auto border p-1 text-xs whitespace-pre-wrap" data-testid="text">{{ text() }}</pre>
    }
  `,
})
export class StoryControlsComponent {
  private readonly store = inject(Store);
  private readonly serializer = inject(SerializeModuleService);

  protected readonly chapters = this.store.selectSignal(StoryChaptersState.getStoryChapters);
  protected readonly loaded = this.store.selectSignal(StoryChaptersState.getChaptersLoaded);
  protected readonly labels = this.store.selectSignal(LabelsState.getChapterLabels);
  protected readonly isSaving = this.store.selectSignal(BookmarksState.getSaving);
  /**
   * Filled by exportText. The template leaves the output box out as long as there is no text.
   */
  protected readonly text = signal("");

  /**
   * A getter over a snapshot, so the index is fetched anew on each access and follows a selection
   * made between two clicks.
   */
  private get index(): number {
    return this.store.selectSnapshot(StoryChaptersState.getSelectedChapterIndex);
  }

  /**
   * Depends on the index and the chapter list describing the same order. An index outside the list
   * yields undefined in spite of the declared type.
   */
  private get chapter(): Chapter {
    return this.chapters()[this.index];
  }

  /**
   * The step is relative to the selected chapter: with index 2 selected, "Earlier" passes -1 and
   * asks for a move from 2 to 1.
   */
  protected move(step: number): void {
    this.store.dispatch(new ReorderChapters(this.index, this.index + step));
  }

  /**
   * The new id is created here because two actions need it. The node state is copied under that id
   * first, so it is already requested when the chapter with the same id is added. Separate ids
   * would leave the new chapter without its copied nodes.
   */
  protected duplicate(): void {
    const id = newChapterId();
    const story = this.store.selectSnapshot(StoryState.getStory)!;
    this.store.dispatch(new DuplicateNodeState(this.chapter.id, id));
    this.store.dispatch(new DuplicateAnExistingChapter(story, this.chapter, id, {}));
  }

  protected remove(): void {
    this.store.dispatch(new RemoveChapter(this.chapter));
  }

  /**
   * The time of day in the text makes one write distinguishable from the next, so a repeated press
   * has a visible effect.
   */
  protected write(): void {
    const blocks = richTextBlocksFromMarkdown(`Written at ${new Date().toLocaleTimeString()}`);
    this.store.dispatch(new SetTheContentBlocks(this.chapter.id, blocks, true));
  }

  protected takePicture(): void {
    this.store.dispatch(new TakePicture(this.chapter.id, this.chapter.background));
  }

  protected importHeart(): void {
    this.store.dispatch(new Import("production/maleAdult/heart", ExportType.Module));
  }

  /**
   * Sends the story through serialising and building again without dispatching a save, which shows
   * whether its chapters survive the round trip.
   */
  protected reopen(): void {
    const { getStory, getStoryId, getStoryType, getStoryVersion } = StoryState;
    // Held in one variable so that the serializer and the id map work from the same list.
    const chapters = this.chapters();
    const { story } = this.serializer.serialize(
      this.store.selectSnapshot(getStoryVersion),
      {},
      new TrimConfig(),
      false,
      this.store.selectSnapshot(getStory)!,
      chapters,
      createChapterIdMap(chapters),
    );
    const id = this.store.selectSnapshot(getStoryId)!;
    // Going through JSON text leaves plain data, as in a stored story: undefined properties vanish
    // and class instances lose their methods. The copy also shares no objects with the story that
    // is still in the store.
    const saved = JSON.parse(JSON.stringify(story)) as typeof story;
    // Passes the current index along with the rebuilt story, so the position in the chapter list
    // is handed over too.
    this.store.dispatch(
      new BuildStoryInEngineFromStoryModel(id, saved, this.store.selectSnapshot(getStoryType)!, this.index),
    );
  }

  /**
   * Uses a fixed title, so repeated saves carry the same name. The status line takes its "saving"
   * from the bookmark state.
   */
  protected save(): void {
    this.store.dispatch(new SaveBookmark({ title: "Saved on the bench", isOwner: true }, true, false));
  }

  /**
   * Gathers labels, story and questions as snapshots, so the text is a picture of one moment and
   * stays as it is until the button is pressed again.
   */
  protected exportText(): void {
    const labels = this.store.selectSnapshot(LabelsState.getLabels);
    const story = this.store.selectSnapshot(StoryState.getStory)!;
    const questions = this.store.selectSnapshot(QuizState.getAllQuestions);
    // Counts the keys of the registered thumbnails; three keys end the text with the line "3
    // thumbnails".
    const pictures = Object.keys(this.store.selectSnapshot(StoryThumbnailsState.getRegisteredThumbnails)).length;
    this.text.set(
      `${exportWrittenContent(story, this.chapters(), labels)}${exportQuizKey(questions)}\n${pictures} thumbnails`,
    );
  }
}
