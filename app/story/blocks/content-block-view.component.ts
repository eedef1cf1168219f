/*
 * Chooses the component for a content block and renders it through an outlet that passes the block
 * on. A block without a type renders nothing, an empty one gets the placeholder, and the others
 * get the view that the table has for their type. The choice is a computed signal, so it follows
 * changes to the block and, for a labels block, to the chapter's labels.
 */
import { NgComponentOutlet } from "@angular/common";
import { Component, type Type, computed, inject, input } from "@angular/core";
import { Store } from "@ngxs/store";
import type { ContentBlock } from "./content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { isContentBlockShown } from "./content-blocks";
import { LabelsState } from "../labels/labels.state";
import { AudioBlockViewComponent } from "./audio-block-view.component";
import { ContentBlockEmptyComponent } from "./content-block-empty.component";
import { CtaBlockViewComponent } from "./cta-block-view.component";
import { ImagesBlockViewComponent } from "./images-block-view.component";
import { LabelsBlockViewComponent, isLabelsBlockEmpty } from "./labels-block-view.component";
import { LegendBlockViewComponent } from "./legend-block-view.component";
import { PositionsBlockViewComponent } from "./positions-block-view.component";
import { RichTextBlockViewComponent } from "./rich-text-block-view.component";
import { TickerBlockViewComponent } from "./ticker-block-view.component";
import { VideoBlockViewComponent } from "./video-block-view.component";

/** The view of each kind, read lazily: the labels view imports this file in a cycle. */
const views: Record<ContentBlockType, () => Type<unknown>> = {
  // A plain class reference could be read before its module has run, which would throw; the
  // function puts that off until a block is shown.
  [ContentBlockType.RichText]: () => RichTextBlockViewComponent,
  [ContentBlockType.Images]: () => ImagesBlockViewComponent,
  [ContentBlockType.AnimatedImages]: () => ImagesBlockViewComponent,
  [ContentBlockType.Ticker]: () => TickerBlockViewComponent,
  [ContentBlockType.Videos]: () => VideoBlockViewComponent,
  [ContentBlockType.Positions]: () => PositionsBlockViewComponent,
  [ContentBlockType.CTA]: () => CtaBlockViewComponent,
  [ContentBlockType.Legend]: () => LegendBlockViewComponent,
  [ContentBlockType.Audio]: () => AudioBlockViewComponent,
  [ContentBlockType.Labels]: () => LabelsBlockViewComponent,
};

/** Shows one content block in the view of its kind. */
@Component({
  selector: "app-content-block-view",
  imports: [NgComponentOutlet],
  template: `<ng-container *ngComponentOutlet="view(); inputs: { contentBlock: contentBlock() }" />`,
  // The view is what stands in the list: one that shows nothing leaves no gap.
  host: { class: "contents" },
})
export class ContentBlockViewComponent {
  readonly contentBlock = input.required<ContentBlock>();

  private readonly chapterLabels = inject(Store).selectSignal(LabelsState.getChapterLabels);

  protected readonly view = computed((): Type<unknown> | null => {
    const block = this.contentBlock();
    if (!block?.type) return null;
    // The type may be one that the table lacks, despite its full record type; the outlet then gets
    // null and renders nothing.
    return this.isEmpty(block) ? ContentBlockEmptyComponent : (views[block.type]?.() ?? null);
  });

  private isEmpty(block: ContentBlock): boolean {
    // A labels block can be empty because the chapter has no fitting labels, which the block alone
    // can't tell. The labels signal is read only on this branch, so views of other kinds aren't
    // chosen again when labels change.
    return block.type === ContentBlockType.Labels
      ? isLabelsBlockEmpty(block, this.chapterLabels())
      : !isContentBlockShown(block);
  }
}
