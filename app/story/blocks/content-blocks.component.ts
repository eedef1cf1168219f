/*
 * Renders a list of blocks in the order given, one view for each, after dropping those that
 * readers should not see. The inputs feed two computed signals: one picks spacing and text size,
 * the other filters by kind and then by content. When no block is left the wrapper is not
 * rendered, and the host hides itself through `empty:hidden`.
 */
import { Component, computed, input } from "@angular/core";
import type { ContentBlock } from "./content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { filterContentBlocks, isContentBlockShown } from "./content-blocks";
import { ContentBlockViewComponent } from "./content-block-view.component";
import { ContentBlocksLayout } from "./content-blocks-layout";

const looks: Record<ContentBlocksLayout, string> = {
  [ContentBlocksLayout.Compact]: "gap-2 text-xs",
  [ContentBlocksLayout.Normal]: "gap-3 text-sm",
  [ContentBlocksLayout.Loose]: "gap-6 text-sm",
};

/** A list of content blocks for reading. */
@Component({
  selector: "app-content-blocks",
  imports: [ContentBlockViewComponent],
  template: `
    @if (shownBlocks().length) {
      <div class="flex flex-col text-ink" [class]="look()">
        @for (block of shownBlocks(); track block.id) {
          <app-content-block-view [contentBlock]="block" />
        }
      </div>
    }
  `,
  host: { class: "block empty:hidden" },
})
export class ContentBlocksComponent {
  readonly contentBlocks = input.required<readonly ContentBlock[]>();
  /**
   * The template literal type lets a template pass plain text such as "compact", which the enum
   * type itself would refuse.
   */
  readonly layout = input<`${ContentBlocksLayout}`>(ContentBlocksLayout.Normal);
  /** Only these kinds; all when empty. */
  readonly include = input<readonly `${ContentBlockType}`[]>([]);
  /**
   * Wins over `include`: a kind named in both is left out.
   */
  readonly exclude = input<readonly `${ContentBlockType}`[]>([]);

  protected readonly look = computed(() => looks[this.layout()]);
  /**
   * The ticker needs its own test because isContentBlockShown looks at its images and not at
   * `enable`.
   */
  protected readonly shownBlocks = computed(() =>
    filterContentBlocks(
      this.contentBlocks(),
      this.include() as ContentBlockType[],
      this.exclude() as ContentBlockType[],
    ).filter(
      (block) => isContentBlockShown(block) && (block.type !== ContentBlockType.Ticker || block.enable === true),
    ),
  );
}
