import { Directive, input } from "@angular/core";
import { FormControl, type FormGroup } from "@angular/forms";
import type { ContentBlock, ContentBlockOf } from "@app/story/blocks/content-block";
import type { ContentBlockType } from "@app/core/records/content-block-type";
import { createContentBlock } from "@app/story/blocks/content-blocks";
import { RecordControl } from "./record-control";
import { type RecordGroup, createRecordGroup, patchChanged } from "./record-forms";

/** The `id` and `type` controls with which every block's form starts. */
export function createBlockControls(type: ContentBlockType) {
  return { id: new FormControl(""), type: new FormControl(type) };
}

/** Base class of the block editors. They emit complete new blocks and never access the store. */
@Directive({ selector: "app-content-block-edit-component" })
export abstract class ContentBlockEditBaseComponent<
  Block extends ContentBlock = ContentBlock,
  Form extends FormGroup = FormGroup,
> extends RecordControl<Block, Form> {
  /** Also shows captions and alternative texts. */
  readonly showAllFields = input(true);

  protected createTypedFormGroup<T extends ContentBlockType>(type: T): RecordGroup<ContentBlockOf<T>> {
    return createRecordGroup(createContentBlock(type));
  }

  protected valueToForm(block: Block): void {
    patchChanged(this.form, block);
  }
}
