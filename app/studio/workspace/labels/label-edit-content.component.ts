/*
 * Edits the title and the content blocks of the selected label. Changes come in by two ways, from
 * the form controls and from the block list's commands, and both end in EditedLabel's `update`,
 * which skips values the label already has. In the other direction EditedLabel fills the form
 * whenever the selected label changes in the store.
 */
import { CdkScrollable } from "@angular/cdk/scrolling";
import { Component, viewChild } from "@angular/core";
import { FormControl, FormGroup, ReactiveFormsModule } from "@angular/forms";
import type { ContentBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { BlockListCommands } from "../../editors/blocks/block-list-commands";
import { ContentBlocksContainerComponent } from "../../editors/blocks/content-blocks-container.component";
import { patchChanged } from "../../editors/blocks/record-forms";
import { RichTextEditComponent } from "../../editors/rich-text/rich-text-edit.component";
import { EditedLabel } from "./edited-label";

const { RichText, Images, Videos, AnimatedImages } = ContentBlockType;

/** The selected label's title and description. */
@Component({
  selector: "app-label-edit-content",
  imports: [ContentBlocksContainerComponent, FormFieldComponent, ReactiveFormsModule, RichTextEditComponent],
  template: `
    <app-form-field label="Title" i18n-label>
      <app-rich-text-edit
        compact
        mode="basic"
        size="md"
        placeholder="e.g. Cerebellum"
        i18n-placeholder
        [inline]="false"
        [formControl]="form.controls.title"
      />
    </app-form-field>
    <app-form-field isCompact label="Description" i18n-label [labelElement]="false">
      <app-content-blocks-container
        sortable
        dragHandlePosition="inside"
        [formControl]="form.controls.contentBlocks"
        [contentBlockAddTypes]="addTypes"
        (blocksSorted)="commands.handleBlocksSort($event)"
        (addBlock)="commands.handleAddBlocksClick($event)"
        (pasteBlock)="commands.handlePasteBlockClick($event)"
        (deleteBlock)="commands.handleDeleteBlockClick($event)"
        (duplicateBlock)="commands.handleDuplicateBlocksClick($event)"
      />
    </app-form-field>
  `,
  hostDirectives: [CdkScrollable],
  host: { class: "block max-h-[50vh] overflow-y-auto" },
})
export class LabelEditContentComponent {
  /**
   * Undefined until the view has been created, which is why it is read with `?.` and handed on as
   * a function.
   */
  private readonly blockList = viewChild(ContentBlocksContainerComponent);
  private readonly label = new EditedLabel(({ title, contentBlocks }, isOtherLabel) => {
    // The block being edited belongs to the former label, so its id must not carry over. When the
    // same label is merely refreshed, the open block stays open.
    if (isOtherLabel) this.blockList()?.activeEditId.set(undefined);
    // The controls are non-nullable, so a label without a title or blocks is shown as an empty
    // string and an empty list.
    patchChanged(this.form, { title: title ?? "", contentBlocks: contentBlocks ?? [] });
  });

  protected readonly addTypes = [RichText, Images, Videos, AnimatedImages];
  protected readonly form = new FormGroup({
    title: new FormControl("", { nonNullable: true }),
    contentBlocks: new FormControl<ContentBlock[]>([], { nonNullable: true }),
  });
  protected readonly commands = new BlockListCommands({
    region: "label",
    getList: () => this.blockList(),
    // Commands start from the stored blocks rather than the form's, so they build on the latest
    // saved list. A label that is gone reads as an empty list, and `write` then does nothing.
    read: () => this.label.read()?.contentBlocks ?? [],
    write: (contentBlocks) => this.label.update({ contentBlocks }),
  });

  constructor() {
    // Each control writes its own field. Typing a title therefore never writes the blocks along
    // with it, and the reverse.
    this.form.controls.title.valueChanges.subscribe((title) => this.label.update({ title }));
    this.form.controls.contentBlocks.valueChanges.subscribe((contentBlocks) => this.label.update({ contentBlocks }));
  }
}
