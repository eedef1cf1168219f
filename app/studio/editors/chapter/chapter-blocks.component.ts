/*
 * Keeps an editable list of one chapter's blocks in step with the store. A changed chapter in the
 * store refills the form control, and an edit inside a block goes back at once as an unrecorded
 * write. Such writes gather until another block is opened, the chapter is left, a commit arrives
 * or the component is destroyed; then the stored list is written again as one recorded step. List
 * commands such as adding or sorting record their own write straight away. The unrecorded-edits
 * flag ties these paths together, so each write must go through the same method.
 */
import { Component, type OnDestroy, computed, effect, inject, input, model, untracked, viewChild } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, ReactiveFormsModule } from "@angular/forms";
import { Store } from "@ngxs/store";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import type { ContentBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import type { Chapter } from "@app/story/chapters/chapter";
import { SetTheContentBlocks } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { LabelsState } from "@app/story/labels/labels.state";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { BlockListCommands } from "../blocks/block-list-commands";
import { ContentBlocksContainerComponent } from "../blocks/content-blocks-container.component";
import { silently } from "../blocks/record-forms";

const { RichText, Images, Videos, Audio, AnimatedImages, Positions, Legend, Labels, Ticker } = ContentBlockType;

/** Edits one chapter's content blocks. Hidden, with all blocks closed, while another chapter is selected. */
@Component({
  selector: "app-chapter-blocks",
  imports: [ContentBlocksContainerComponent, ReactiveFormsModule],
  template: `
    <app-content-blocks-container
      sortable
      addButtonPosition="sticky"
      [formControl]="control"
      [contentBlockAddTypes]="addTypes"
      [(copiedContentBlock)]="copiedBlock"
      (addBlock)="commands.handleAddBlocksClick($event)"
      (duplicateBlock)="commands.handleDuplicateBlocksClick($event)"
      (pasteBlock)="commands.handlePasteBlockClick($event)"
      (deleteBlock)="commands.handleDeleteBlockClick($event)"
      (blocksSorted)="commands.handleBlocksSort($event)"
    />
  `,
  host: { "[class]": "isSelected() ? 'block' : 'hidden'" },
})
export class ChapterBlocksComponent implements OnDestroy {
  readonly chapterId = input.required<string>();
  readonly copiedBlock = model<ContentBlock>();

  private readonly store = inject(Store);
  private readonly pendingEdits = inject(PendingEditsService);
  private readonly blockList = viewChild(ContentBlocksContainerComponent);
  private readonly selectedId = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterId);

  protected readonly isSelected = computed(() => this.selectedId() === this.chapterId());
  protected readonly control = new FormControl<ContentBlock[]>([], { nonNullable: true });
  protected readonly addTypes = [
    ...[RichText, Images, Videos, Audio, AnimatedImages, Positions, Legend, Labels],
    ...(environment.application === Application.Vond ? [Ticker] : []),
  ];
  protected readonly commands = new BlockListCommands({
    region: "chapter",
    // A function, because the view query has no result yet while the fields are being initialised.
    getList: () => this.blockList(),
    read: () => this.getChapter()?.contentBlocks ?? [],
    // Recording here also clears the flag, so closing a block right after a command adds no second
    // undo step.
    write: (blocks) => this.writeBlocks(blocks, true),
    getPreset: (type) => (type === Labels ? { labelIds: this.getLabelIds() } : {}),
    adapt: (block) => {
      if (block.type !== Labels) return block;
      // A list of another chapter's labels would be empty here.
      const labelIds = this.getLabelIds();
      // With labels c and d at hand, a block listing a and b becomes a copy listing c and d. One
      // listing b and c stays as it is, b included, since a single match is enough.
      return block.labelIds?.some((id) => labelIds.includes(id)) ? block : { ...block, labelIds };
    },
  });

  /**
   * True while the store holds edits that have not been written with the record flag.
   */
  private hasUnrecordedEdits = false;

  constructor() {
    // Depends on the chapter, not its blocks: undoing an edit can restore the same list, but the form must update.
    const chapters = this.store.selectSignal(StoryChaptersSelectors.getStoryChapters);
    const chapter = computed(() => chapters().find(({ id }) => id === this.chapterId()));
    effect(() => {
      const blocks = chapter()?.contentBlocks ?? [];
      untracked(() => this.control.setValue(blocks, silently));
    });
    // Closing the open block changes activeEditId, which reruns the effect below and so records
    // the edits of the chapter being left.
    effect(() => {
      if (!this.isSelected()) this.blockList()?.activeEditId.set(undefined);
    });
    // The id is read just to make the effect run when a block is opened, switched or closed.
    // Recording is untracked, so the signals it reads don't become further triggers. The first run
    // finds the flag unset and writes nothing.
    effect(() => {
      this.blockList()?.activeEditId();
      untracked(() => this.recordEdits());
    });
    this.pendingEdits.commits$.pipe(takeUntilDestroyed()).subscribe(() => this.recordEdits());
    // Edits that arrive after the chapter has gone from the store are dropped.
    this.control.valueChanges.subscribe((edited) => this.getChapter() && this.writeBlocks(edited, false));
  }

  ngOnDestroy(): void {
    this.recordEdits();
  }

  /**
   * Looks the chapter up by this component's own id, not by the selection, so a hidden instance
   * still writes to its own blocks.
   */
  private getChapter(): Chapter | undefined {
    return this.store.selectSnapshot(StoryChaptersSelectors.getChapter(this.chapterId()));
  }

  private getLabelIds(): string[] {
    return this.store.selectSnapshot(LabelsState.getChapterLabels).map(({ id }) => id);
  }

  private writeBlocks(blocks: ContentBlock[], record: boolean): void {
    this.hasUnrecordedEdits = !record;
    this.store.dispatch(new SetTheContentBlocks(this.chapterId(), blocks, record, false));
  }

  /** Records the edits made inside blocks since the last step as one undo step. */
  private recordEdits(): void {
    // Typing three letters gives three unrecorded writes; this sends the resulting list once more,
    // recorded. The flag is cleared even when the chapter no longer exists, as there is nothing
    // left to record.
    const chapter = this.getChapter();
    if (this.hasUnrecordedEdits && chapter) this.writeBlocks(chapter.contentBlocks, true);
    this.hasUnrecordedEdits = false;
  }
}
