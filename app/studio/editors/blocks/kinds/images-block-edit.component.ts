/*
 * Edits an images block by handing its whole `images` array to the shared image list as a single
 * control. The child keeps the rows and returns a new array on each edit, so this class merely
 * supplies the block's form.
 */
import { Component } from "@angular/core";
import { ReactiveFormsModule } from "@angular/forms";
import type { ImagesBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { ContentBlockEditBaseComponent } from "../content-block-edit-base.component";
import { provideValueAccessor } from "../record-control";
import type { RecordGroup } from "../record-forms";
import { ImageBlockImagesComponent } from "./image-block-images.component";

/**
 * The fixed type "image" also makes the child query the upload status as Images rather than
 * AnimatedImages.
 */
@Component({
  selector: "app-images-block-edit",
  imports: [ImageBlockImagesComponent, ReactiveFormsModule],
  template: `
    <app-image-block-images
      imageUploadType="image"
      [formControl]="form.controls.images"
      [showAllFields]="showAllFields()"
    />
  `,
  host: { class: "block" },
  providers: [provideValueAccessor(() => ImagesBlockEditComponent)],
})
export class ImagesBlockEditComponent extends ContentBlockEditBaseComponent<ImagesBlock, RecordGroup<ImagesBlock>> {
  protected createForm() {
    return this.createTypedFormGroup(ContentBlockType.Images);
  }
}
