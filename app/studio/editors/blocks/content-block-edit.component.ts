import { CdkPortalOutlet, type CdkPortalOutletAttachedRef, ComponentPortal } from "@angular/cdk/portal";
import { Component, ComponentRef, type Type, computed, effect, model, untracked } from "@angular/core";
import { FormGroup } from "@angular/forms";
import type { ContentBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { ContentBlockViewComponent } from "@app/story/blocks/content-block-view.component";
import { ContentBlockEditBaseComponent } from "./content-block-edit-base.component";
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

/** Shows one block as the viewer does, or the editor of its kind. */
@Component({
  selector: "app-content-block-edit",
  imports: [CdkPortalOutlet, ContentBlockViewComponent],
  template: `
    @if (portal(); as editor) {
      <ng-template [cdkPortalOutlet]="editor" (attached)="handlePortalAttached($event)" />
    } @else if (contentBlock(); as block) {
      <app-content-block-view [contentBlock]="block" />
    }
  `,
  host: { class: "block" },
  providers: [provideValueAccessor(() => ContentBlockEditComponent)],
})
export class ContentBlockEditComponent extends ContentBlockEditBaseComponent {
  readonly contentBlock = model<ContentBlock>();
  readonly contentBlockType = model<ContentBlockType>();
  readonly contentBlockViewMode = model<"view" | "edit">("view");

  private editor?: ComponentRef<ContentBlockEditBaseComponent>;

  protected readonly portal = computed(() => {
    const editor = this.contentBlockViewMode() === "edit" && editors.get(this.contentBlockType());
    return editor ? new ComponentPortal(editor) : undefined;
  });

  constructor() {
    super();
    effect(() => {
      const [block, showAllFields] = [this.contentBlock(), this.showAllFields()];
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
    this.contentBlock.set(block);
    this.editor?.instance.writeValue(block);
  }

  protected handlePortalAttached(attached: CdkPortalOutletAttachedRef): void {
    if (!(attached instanceof ComponentRef)) return;
    const editor = attached as ComponentRef<ContentBlockEditBaseComponent>;
    this.editor = editor;
    editor.setInput("showAllFields", this.showAllFields());
    if (this.value) editor.instance.writeValue(this.value);
    editor.instance.registerOnChange((block) => (this.value = block));
    editor.onDestroy(() => {
      if (this.editor === editor) this.editor = undefined;
    });
  }
}
