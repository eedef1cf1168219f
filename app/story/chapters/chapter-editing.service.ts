/*
 * Copies or removes a chapter along with what other states keep for it. When duplicating, the new
 * id is made first and given to the copies of particles, labels and questions; the chapter itself
 * follows last, with a map from old to new label ids. On removal only the particle lookup is
 * cleared here, and the rest is left to the RemoveChapter action. The copies of chapter and labels
 * share one rule for blocks whose files are still being uploaded.
 */
import { Injectable, inject } from "@angular/core";
import { DuplicateNodeState, UpdateNodesChecked } from "@app/engine/nodes/engine-nodes.actions";
import { EngineParticlesActions } from "@app/engine/particles/engine-particles.actions";
import { EngineParticlesState } from "@app/engine/particles/engine-particles.state";
import { copyQuestion } from "../quiz/create-question";
import { QuizActions } from "../quiz/quiz.actions";
import { QuizState } from "../quiz/quiz.state";
import { idWithPrefix, newChapterId } from "@app/core/util/ids";
import type { ContentBlock } from "../blocks/content-block";
import type { Chapter } from "./chapter";
import { copyContentBlocks, isContentBlockShown } from "../blocks/content-blocks";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { copyRecord } from "@app/core/undo/state-patch";
import { AddLabel } from "../labels/labels.actions";
import { LabelsState } from "../labels/labels.state";
import { DuplicateAnExistingChapter, RemoveChapter } from "./story-chapters.actions";
import { StoryState } from "../open/story.state";
import { Store } from "@ngxs/store";

/** Duplicates and removes chapters together with their labels, questions and particle systems. */
@Injectable({ providedIn: "root" })
export class ChapterEditingService {
  private readonly store = inject(Store);
  private readonly pendingEdits = inject(PendingEditsService);

  /** Puts a copy with everything that hangs on the chapter right after it. */
  duplicateChapter(chapter: Chapter): void {
    const story = this.store.selectSnapshot(StoryState.getStory);
    // Checked before anything is dispatched; otherwise labels and questions could be added for a
    // copy that never comes.
    if (!story) return;
    const copyId = newChapterId();
    // A shallow copy in which only the block list is replaced, so the chapter passed in keeps its
    // own blocks.
    const source = { ...chapter, contentBlocks: this.getCopiedBlocks(chapter.contentBlocks) };
    this.copyParticles(chapter.id, copyId);
    // Has to run before the last dispatch, because the chapter's label lists still name the old
    // labels and need this map to point to the new ones.
    const labelIds = this.copyLabels(chapter.id, copyId);
    this.copyQuestions(chapter.id, copyId);
    this.store.dispatch([
      new UpdateNodesChecked(false),
      new DuplicateNodeState(chapter.id, copyId),
      new DuplicateAnExistingChapter(story, source, copyId, labelIds),
    ]);
  }

  removeChapter(chapter: Chapter): void {
    if (this.store.selectSnapshot(EngineParticlesState.getTweenParticleLookup)[chapter.id]) {
      this.store.dispatch(new EngineParticlesActions.DeleteChapterLookup(chapter.id));
    }
    this.store.dispatch(new RemoveChapter(chapter));
  }

  /** A file that is being uploaded goes into the original alone: its copy would stay empty. */
  private getCopiedBlocks(blocks: ContentBlock[] = []): ContentBlock[] {
    // With no upload running, the same array is returned, not a copy, so callers must not change
    // the result.
    if (!this.pendingEdits.uploads$.value) return blocks;
    const holdsFiles = (block: ContentBlock) => "images" in block || "videos" in block || "audio" in block;
    // Blocks that can't hold files stay in any case; one that can stays only if it already has
    // something to show.
    return blocks.filter((block) => !holdsFiles(block) || isContentBlockShown(block));
  }

  private copyParticles(chapterId: string, copyId: string): void {
    const systems = this.store.selectSnapshot(EngineParticlesState.particleSystemsForChapter(chapterId));
    if (systems.length) {
      // The copy is assigned the existing particle systems by their ids; no new systems are made
      // for it.
      this.store.dispatch(systems.map(({ id }) => new EngineParticlesActions.AssignParticle(id, copyId)));
    }
    const lookup = this.store.selectSnapshot(EngineParticlesState.getTweenParticleLookup)[chapterId];
    if (lookup) this.store.dispatch(new EngineParticlesActions.SetLookupForChapter(copyId, lookup));
  }

  /** Copies the chapter's labels; returns a map from each label's id to its copy's. */
  private copyLabels(chapterId: string, copyId: string): Record<string, string> {
    const ids: Record<string, string> = {};
    for (const label of this.store.selectSnapshot(LabelsState.getLabels)) {
      if (label.chapterId !== chapterId) continue;
      // The new id goes into the map and onto the label in one step. A chapter with no labels
      // gives an empty map.
      const id = (ids[label.id] = idWithPrefix("label"));
      const contentBlocks = copyContentBlocks(this.getCopiedBlocks(label.contentBlocks));
      this.store.dispatch(new AddLabel(copyRecord(label, { id, chapterId: copyId, contentBlocks }), false));
    }
    return ids;
  }

  private copyQuestions(chapterId: string, copyId: string): void {
    for (const question of this.store.selectSnapshot(QuizState.getQuizQuestionsByChapter(chapterId))) {
      // Each copy gets an id of its own and the new chapter's id, so the original question keeps
      // its place.
      this.store.dispatch(new QuizActions.AddQuestion(copyQuestion(question, idWithPrefix("question"), copyId, true)));
    }
  }
}
