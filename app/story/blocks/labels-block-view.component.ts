import { Component, computed, forwardRef, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import type { LabelsBlock } from "./content-block";
import { isContentBlockShown } from "./content-blocks";
import type { Label } from "../labels/label";
import { LabelItemComponent } from "../labels/view/label-item.component";
import { LabelsState } from "../labels/labels.state";
import { ContentBlockViewBase } from "./content-block-view-base";

/** Whether a labels block is empty; in mode "all" that depends on the chapter's labels. */
export function isLabelsBlockEmpty(block: LabelsBlock, chapterLabels: readonly Label[]): boolean {
  return block.mode === "all" ? chapterLabels.length === 0 : !isContentBlockShown(block);
}

/** The chapter's labels, or some of them. */
@Component({
  selector: "app-labels-block-view",
  // A label's content can be a list of labels in turn.
  imports: [forwardRef(() => LabelItemComponent)],
  template: `
    @for (label of labels(); track label.id) {
      <app-label-item [label]="label" />
    }
  `,
  host: { class: "-mx-2 flex flex-col gap-0.5" },
})
export class LabelsBlockViewComponent extends ContentBlockViewBase<LabelsBlock> {
  private readonly chapterLabels = inject(Store).selectSignal(LabelsState.getChapterLabels);

  protected readonly labels = computed(() => {
    const { mode, labelIds } = this.contentBlock();
    return mode === "all" ? this.chapterLabels() : this.chapterLabels().filter(({ id }) => labelIds?.includes(id));
  });
}
