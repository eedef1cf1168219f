/*
 * Edits a list of images as one form value, for still and animated uploads alike. Records come in
 * through `valueToForm`, which fills an EntryList with one group per image. The template binds an
 * upload and, if `showAllFields` is set, caption and alt inputs to each group, and edits there
 * leave through RecordControl as a new array. A preview needs a finished upload with an address,
 * and shows the image once the status directive reports it as transcoded.
 */
import { Component, computed, input } from "@angular/core";
import { ReactiveFormsModule } from "@angular/forms";
import { ImageStatusDirective } from "@app/media/image-status.directive";
import { toMediaAddress } from "@app/media/media-address";
import { UploadComponent } from "@app/media/upload/upload.component";
import type { ImageItem } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { UploadProcessingComponent } from "@app/story/blocks/upload-processing.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { ImageViewComponent } from "@app/ui/images/image-view.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { RecordControl, provideValueAccessor } from "../record-control";
import { EntryList } from "../record-forms";
import { CaptionFieldComponent } from "./caption-field.component";

/** The entries of an image or GIF block: upload, preview, caption and alternative text. */
@Component({
  selector: "app-image-block-images",
  imports: [
    AlertComponent,
    CaptionFieldComponent,
    FormFieldComponent,
    ImageStatusDirective,
    ImageViewComponent,
    InputDirective,
    ReactiveFormsModule,
    UploadComponent,
    UploadProcessingComponent,
  ],
  template: `
    @for (image of form.controls; track image) {
      @let full = toMediaAddress(image.value.urls?.default);
      <div class="flex flex-col gap-3">
        <div>
          <app-upload #upload [type]="imageUploadType()" [formControl]="image.controls.urls" />
          @if (upload.status() === "done" && full) {
            <div #status="imageStatus" [appImageStatus]="full" [appImageStatusType]="statusType()">
              @if (status.failed()) {
                <app-alert type="warning" size="sm" i18n>The image could not be loaded.</app-alert>
              } @else if (status.transcoded()) {
                <app-image-view
                  class="overflow-hidden rounded"
                  [src]="toMediaAddress(image.value.urls?.small) || full"
                  [fullscreenSrc]="full"
                  [alt]="image.value.alt"
                />
              } @else {
                <app-upload-processing label="Processing Image" i18n-label />
              }
            </div>
          }
        </div>
        @if (showAllFields()) {
          <app-caption-field placeholder="e.g. Heart in situ" i18n-placeholder [control]="image.controls.caption" />
          <app-form-field isCompact label="Alt" i18n-label>
            <input
              appInput
              size="md"
              placeholder="e.g. An illustrated image of the heart in situ"
              i18n-placeholder
              [formControl]="image.controls.alt"
            />
          </app-form-field>
        }
      </div>
    }
  `,
  host: { class: "flex flex-col gap-4" },
  providers: [provideValueAccessor(() => ImageBlockImagesComponent)],
})
export class ImageBlockImagesComponent extends RecordControl<ImageItem[], EntryList<ImageItem>> {
  /**
   * Serves as the type of each upload and also decides `statusType`, so the two can't disagree.
   */
  readonly imageUploadType = input.required<"image" | "animatedImage">();
  readonly showAllFields = input(false);

  /**
   * A template reaches only members of its class, hence the field for an imported function.
   */
  protected readonly toMediaAddress = toMediaAddress;
  protected readonly statusType = computed(() =>
    this.imageUploadType() === "animatedImage" ? ContentBlockType.AnimatedImages : ContentBlockType.Images,
  );

  /**
   * `urls` is listed although it is undefined: createRecordGroup makes one control per key, and
   * the template binds `image.controls.urls` in every row.
   */
  protected createForm() {
    return new EntryList<ImageItem>({ urls: undefined, alt: "", caption: "" });
  }

  /**
   * Missing texts become "" here because EntryList spreads the record over its defaults, where an
   * explicit `alt: undefined` would win. A record with `alt: undefined` and caption "Heart" thus
   * fills its row with "" and "Heart". The form holds just these three fields, so a field added to
   * ImageItem must be added here too, or the next edit drops it.
   */
  protected valueToForm(images: ImageItem[]): void {
    this.form.fill(images.map(({ urls, alt = "", caption = "" }) => ({ urls, alt, caption })));
  }
}
