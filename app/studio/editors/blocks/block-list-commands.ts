import { DestroyRef, inject } from "@angular/core";
import { moveArrayItem } from "@app/core/util/arrays";
import type { ContentBlock } from "@app/story/blocks/content-block";
import type { ContentBlockType } from "@app/core/records/content-block-type";
import {
  createContentBlockWithItem,
  duplicateContentBlock,
  insertContentBlockCopy,
} from "@app/story/blocks/content-blocks";
import { StudioAnalyticsService } from "../../workspace/state/studio-analytics.service";
import type {
  AddBlockEvent,
  BlocksSortedEvent,
  ContentBlocksContainerComponent,
  PasteBlockEvent,
} from "./content-blocks-container.component";

export interface BlockListOwner {
  region: "chapter" | "label";
  getList(): ContentBlocksContainerComponent | undefined;
  /** The blocks as the store has them now. */
  read(): ContentBlock[];
  /** Stores the blocks as one undo step. */
  write(blocks: ContentBlock[]): void;
  /** The initial fields of a new block of that type. */
  getPreset?(type: ContentBlockType): Partial<ContentBlock>;
  /** Fits a block that was copied in another place to this one. */
  adapt?(block: ContentBlock): ContentBlock;
}

/** Handles the events of a block list for its parent. Create it in the parent's injection context. */
export class BlockListCommands {
  private readonly studioAnalyticsService = inject(StudioAnalyticsService);
  private readonly destroyRef = inject(DestroyRef);

  constructor(private readonly owner: BlockListOwner) {}

  handleBlocksSort({ contentBlocks, previousIndex, currentIndex }: BlocksSortedEvent): void {
    this.report(contentBlocks[previousIndex].type, "move");
    if (previousIndex !== currentIndex) this.owner.write(moveArrayItem(contentBlocks, previousIndex, currentIndex));
  }

  handleDuplicateBlocksClick(id: string): void {
    const blocks = this.owner.read();
    const block = blocks.find((other) => other.id === id);
    if (!block) return;
    this.report(block.type, "duplicate");
    this.owner.write(insertContentBlockCopy(blocks, id));
  }

  handlePasteBlockClick({ copied, index }: PasteBlockEvent): void {
    const block = duplicateContentBlock(copied);
    this.owner.write(this.owner.read().toSpliced(index, 0, this.owner.adapt?.(block) ?? block));
  }

  handleAddBlocksClick({ type, index }: AddBlockEvent): void {
    const blocks = this.owner.read();
    const block = createContentBlockWithItem(type, this.owner.getPreset?.(type));
    this.owner.write(blocks.toSpliced(index ?? blocks.length, 0, block));
    this.report(type, index === undefined ? "append" : "insert");
    // Waits for the add menu to close and restore the focus to its button.
    setTimeout(() => {
      if (this.destroyRef.destroyed) return;
      this.owner.getList()?.editBlock(block.id);
      this.owner.getList()?.scrollToBlock(block.id);
    });
  }

  handleDeleteBlockClick({ id, type }: ContentBlock): void {
    this.report(type, "remove");
    this.owner.write(this.owner.read().filter((block) => block.id !== id));
  }

  private report(type: ContentBlockType, method: "move" | "duplicate" | "insert" | "append" | "remove"): void {
    this.studioAnalyticsService.contentBlockUpdated(this.owner.region, type, method);
  }
}
