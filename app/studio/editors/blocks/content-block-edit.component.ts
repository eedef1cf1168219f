/*
 * Connects one content block to the editor component for its type. The block arrives through the
 * contentBlock model or as a form value and is passed to the view and to the attached editor;
 * edits travel back through the editor's change callback into this control's value. The editor is
 * created through a portal and exists while the block is open or its uploads are running. Edits
 * that arrive while it is closed are committed apart from other pending edits.
 */
import { CdkPortalOutlet, type CdkPortalOutletAttachedRef, ComponentPortal } from "@angular/cdk/portal";
import { Component, ComponentRef, type Type, computed, effect, inject, model, signal, untracked } from "@angular/core";
import { FormGroup } from "@angular/forms";
import { EDITOR_UPLOADS } from "@app/media/upload/upload.component";
import type { ContentBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { ContentBlockViewComponent } from "@app/story/blocks/content-block-view.component";
import { ContentBlockEditBaseComponent } from "./content-block-edit-base.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { AnimatedImagesBlockEditComponent } from "./kinds/animated-images-block-edit.component";
import { AudioBlockEditComponent } from "./kinds/audio-block-edit.component";
import { CtaBlockEditComponent } from "./kinds/cta-block-edit.component";
import { ImagesBlockEditComponent } from "./kinds/images-block-edit.component";
import { LabelsBlockEditComponent } from "./kinds/labels-block-edit.component";
import { LegendBlockEditComponent } from "./kinds/legend-block-edit.component";
import { PositionBlockEditComponent } from "./kinds/position-block-edit.component";
import { RichTextBlockEditComponent } from "./kinds/rich-text-block-edit.component";
import { TickerBlockEditComponent } from "./kinds/ticker-block-edit.component";
import { VideoBlockEditComponent } from "./kinds/video-block-edit.component";
import { provideValueAccessor } from "./record-control";

const editors = new Map<ContentBlockType | undefined, Type<unknown>>([
  [ContentBlockType.RichText, RichTextBlockEditComponent],
  [ContentBlockType.Images, ImagesBlockEditComponent],
  [ContentBlockType.AnimatedImages, AnimatedImagesBlockEditComponent],
  [ContentBlockType.Ticker, TickerBlockEditComponent],
  [ContentBlockType.Videos, VideoBlockEditComponent],
  [ContentBlockType.Positions, PositionBlockEditComponent],
  [ContentBlockType.CTA, CtaBlockEditComponent],
  [ContentBlockType.Legend, LegendBlockEditComponent],
  [ContentBlockType.Audio, AudioBlockEditComponent],
  [ContentBlockType.Labels, LabelsBlockEditComponent],
]);

/** Shows one block as the viewer does, or the editor of its kind. A closed editor stays, hidden, while its files upload. */
@Component({
  selector: "app-content-block-edit",
  imports: [CdkPortalOutlet, ContentBlockViewComponent, SpinnerComponent],
  template: `
    @if (portal(); as editor) {
      <div [hidden]="!isOpen()">
        <ng-template [cdkPortalOutlet]="editor" (attached)="handlePortalAttached($event)" />
      </div>
    }
    @if (!isOpen() && contentBlock(); as block) {
      @if (uploads() > 0) {
        <app-spinner size="md" color="blue" />
      }
      <app-content-block-view [contentBlock]="block" />
    }
  `,
  host: { class: "block" },
  providers: [
    provideValueAccessor(() => ContentBlockEditComponent),
    { provide: EDITOR_UPLOADS, useFactory: () => signal(0) },
  ],
})
export class ContentBlockEditComponent extends ContentBlockEditBaseComponent {
  readonly contentBlock = model<ContentBlock>();
  readonly contentBlockType = model<ContentBlockType>();
  readonly contentBlockViewMode = model<"view" | "edit">("view");

  private editor?: ComponentRef<ContentBlockEditBaseComponent>;
  private readonly pendingEdits = inject(PendingEditsService);
  /**
   * The component provides this signal itself, so each block has its own count, and the editor in
   * the outlet can inject the same one.
   */
  protected readonly uploads = inject(EDITOR_UPLOADS);

  protected readonly isOpen = computed(() => this.contentBlockViewMode() === "edit");
  /**
   * Being a boolean, this stays true when the block is closed during an upload or the count falls
   * from 2 to 1. The portal is then not computed again; a new ComponentPortal would destroy the
   * editor with its running uploads.
   */
  private readonly isNeeded = computed(() => this.isOpen() || this.uploads() > 0);
  protected readonly portal = computed(() => {
    const editor = this.isNeeded() && editors.get(this.contentBlockType());
    return editor ? new ComponentPortal(editor) : undefined;
  });

  constructor() {
    super();
    effect(() => {
      const [block, showAllFields] = [this.contentBlock(), this.showAllFields()];
      // Only the two signals read above may trigger the effect, not those read while the block is
      // written or the input is set.
      untracked(() => {
        if (block) this.writeValue(block);
        this.editor?.setInput("showAllFields", showAllFields);
      });
    });
  }

  protected createForm() {
    return new FormGroup({});
  }

  protected override valueToForm(block: ContentBlock): void {
    // Setting the model lets the view show a block that came in as a form value. If the block came
    // from the model, it is the same reference, so the signal does not change and the effect does
    // not run again.
    this.contentBlock.set(block);
    this.editor?.instance.writeValue(block);
  }

  protected handlePortalAttached(attached: CdkPortalOutletAttachedRef): void {
    if (!(attached instanceof ComponentRef)) return;
    const editor = attached as ComponentRef<ContentBlockEditBaseComponent>;
    this.editor = editor;
    // The effect may have run before this editor existed, so it gets the current input and value
    // here. The value is written before the callback is registered, so that filling the editor is
    // not taken for an edit.
    editor.setInput("showAllFields", this.showAllFields());
    if (this.value) editor.instance.writeValue(this.value);
    editor.instance.registerOnChange((block) => {
      // A file that arrives while the author works elsewhere is an undo step of its own.
      if (!this.isOpen()) this.pendingEdits.commit();
      this.value = block;
      // Ends the step after this one change, so that later edits do not join it.
      if (!this.isOpen()) this.pendingEdits.commit();
    });
    editor.onDestroy(() => {
      // A newer editor may have been attached by the time this one is destroyed, and its reference
      // must stay.
      if (this.editor === editor) this.editor = undefined;
    });
  }
}
