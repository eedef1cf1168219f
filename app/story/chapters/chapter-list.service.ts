/*
 * Connects changes in the list of chapters with the engine, the thumbnails and the user's
 * selection. Moving and removing are passed straight to the story service, while adding waits for
 * the load and then checks again whether the story is still open, the chapter still listed and the
 * user still where they were. For a duplicated chapter it also rewrites the label lists and
 * provides a thumbnail.
 */
import { Injectable, inject } from "@angular/core";
import { isBoundaryValid } from "@app/engine/camera/boundary";
import type { BoundaryModel } from "@app/engine/camera/camera.records";
import { SceneService } from "@app/engine/scene/scene.service";
import { imageDimensions } from "@app/core/util/image-dimensions";
import { ImageMimeType } from "@app/core/environment/shared-enums";
import { Store } from "@ngxs/store";
import type { Chapter, SliderLayers } from "./chapter";
import { ChapterThumbnail } from "@app/core/records/chapter-thumbnail";
import { ChapterService } from "./chapter.service";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { MessageService } from "@app/core/events/message.service";
import { isInTextField } from "@app/core/util/text-field";
import { copyRecord } from "@app/core/undo/state-patch";
import { STORY_THUMBNAILS } from "../state-tokens";
import {
  RegisterThumbnailURLsFromStory,
  SelectChapter,
  SetChapterThumbnail,
  TakePicture,
} from "./story-chapters.actions";
import { StoryChaptersSelectors } from "./story-chapters.selectors";
import { watchOpening } from "../open/opening";
import { StoryService } from "../open/story.service";

/** What the chapters state needs of the engine and the other services when the list of chapters changes. */
@Injectable({ providedIn: "root" })
export class ChapterListService {
  private readonly store = inject(Store);
  private readonly storyService = inject(StoryService);
  private readonly chapterService = inject(ChapterService);
  private readonly sceneService = inject(SceneService);
  private readonly messages = inject(MessageService);

  moveInEngine(from: number, to: number): Promise<string | undefined> {
    return this.storyService.moveChapterInEngine(from, to);
  }

  removeFromEngine(index: number): void {
    this.storyService.removeChapterFromEngine(index);
  }

  /** Selects the chapter once it is loaded. Resolves to whether the engine has it, even if loading its assets failed. */
  async addToEngine(version: string | undefined, chapter: Chapter, index: number): Promise<boolean> {
    const isOpen = watchOpening(this.store);
    const getSelected = () => this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    // Noted before the load, so that a change of selection during the wait can be noticed
    // afterwards.
    const selected = getSelected();
    // A function, because the answer can change during the wait: the story may be closed or the
    // chapter deleted. It is asked again after success and after failure.
    const isListed = () =>
      isOpen() && this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapterIds).includes(chapter.id);
    try {
      await this.storyService.addChapterToEngine(version, chapter, index);
      // The user may have gone on to another chapter meanwhile, or be writing in this one.
      const hasGoneOn = getSelected() !== selected || isInTextField(document.activeElement);
      // The new chapter is selected only if nothing speaks against it; the result is true either
      // way, since it tells whether the chapter was added, not whether it is shown.
      if (isListed() && !hasGoneOn) this.store.dispatch(new SelectChapter(chapter));
      return true;
    } catch (error) {
      // Left or deleted meanwhile.
      if (!isListed()) return true;
      console.error(`Error importing chapter "${chapter.id}":`, error);
      void this.messages.show($localize`The chapter could not be copied completely.`);
      // The engine can hold the chapter although its assets failed. Index 0 is a valid place,
      // hence the comparison with 0 instead of a truth test; a missing index becomes -1 and gives
      // false.
      return (this.sceneService.getChapterIndex(chapter.id) ?? -1) >= 0;
    }
  }

  buildVisibilityLayers(chapter: Chapter): SliderLayers {
    return this.chapterService.buildVisibilityLayers(chapter);
  }

  /** The scene's boundary; undefined until a mesh has loaded. */
  getSceneBoundary(): BoundaryModel | undefined {
    const boundary = this.sceneService.getSceneBoundary();
    return isBoundaryValid(boundary) ? boundary : undefined;
  }

  /** A copy whose label lists name the copied labels. */
  copyChapter(chapter: Chapter, id: string, labelIdMap: Readonly<Record<string, string>>): Chapter {
    const copy = this.chapterService.copyChapter(chapter, id);
    // Each label id is swapped for its copy's, and ids without a copy are dropped: the list a, b
    // with a map from a to x becomes just x. Other blocks pass through unchanged.
    const contentBlocks = copy.contentBlocks.map((block) =>
      block.type === ContentBlockType.Labels
        ? { ...block, labelIds: (block.labelIds ?? []).map((labelId) => labelIdMap[labelId]).filter(Boolean) }
        : block,
    );
    return { ...copy, contentBlocks };
  }

  /** Gives the copy the source's thumbnail, or captures a new one. */
  copyThumbnail(source: Chapter, copyId: string): void {
    // A registered thumbnail comes first, then the one stored with the chapter, and only without
    // either is a picture taken.
    const registered = this.store.selectSnapshot(STORY_THUMBNAILS).thumbnails[source.id];
    if (registered) {
      // Registered under the new id as a copy of the record, so the two chapters don't share one
      // object.
      this.store.dispatch(new SetChapterThumbnail(copyId, copyRecord(registered)));
    } else if (source.thumbnails) {
      // Assigned onto an instance, so the result is a ChapterThumbnail and not a plain object.
      // Only the default picture is taken over.
      const thumbnail = Object.assign(new ChapterThumbnail(), {
        chapterId: copyId,
        snapshot: source.thumbnails.default,
      });
      this.store.dispatch(new SetChapterThumbnail(copyId, thumbnail));
    } else {
      // The background comes from the chapter selected at this moment, not from the source that
      // was passed in.
      const background = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterBackground);
      const { medium } = imageDimensions;
      this.store.dispatch(new TakePicture(copyId, background, ImageMimeType.JPEG, 0.92, medium, "square"));
    }
  }

  removeThumbnail(chapterId: string): void {
    // Builds a new map without this id and leaves the store's own untouched. The action gets all
    // the remaining thumbnails, not just the difference; an id without a thumbnail removes
    // nothing.
    const { [chapterId]: _, ...others } = this.store.selectSnapshot(STORY_THUMBNAILS).thumbnails;
    this.store.dispatch(new RegisterThumbnailURLsFromStory(others));
  }
}
