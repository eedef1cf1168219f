/*
 * Turns a block's images into figures, each showing a warning, the picture with its caption, or a
 * processing notice. The `images` signal prepares the addresses, and a status directive on each
 * figure follows the full-size one. Its signals choose the branch, so the small picture is not put
 * on the page before the directive reports the file as transcoded.
 */
import { Component, computed } from "@angular/core";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { ImageViewComponent } from "@app/ui/images/image-view.component";
import { ImageStatusDirective } from "@app/media/image-status.directive";
import { toMediaAddress } from "@app/media/media-address";
import type { AnimatedImagesBlock, ImagesBlock } from "./content-block";
import { BlockCaptionComponent } from "./block-caption.component";
import { ContentBlockViewBase } from "./content-block-view-base";
import { UploadProcessingComponent } from "./upload-processing.component";

/** Shows the images of an image block or a GIF block. */
@Component({
  selector: "app-images-block-view",
  imports: [AlertComponent, BlockCaptionComponent, ImageStatusDirective, ImageViewComponent, UploadProcessingComponent],
  template: `
    @for (image of images(); track $index) {
      <figure #status="imageStatus" [appImageStatus]="image.full" [appImageStatusType]="contentBlock().type">
        @if (status.failed()) {
          <app-alert type="warning" size="sm" i18n>The image could not be loaded.</app-alert>
        } @else if (status.transcoded()) {
          <app-image-view
            class="overflow-hidden rounded"
            [src]="image.small"
            [fullscreenSrc]="image.full"
            [alt]="image.alt"
          />
          <app-block-caption [caption]="image.caption" />
        } @else {
          <app-upload-processing i18n-label label="Processing Image" />
        }
      </figure>
    }
  `,
  host: { class: "flex flex-col gap-3" },
})
export class ImagesBlockViewComponent extends ContentBlockViewBase<ImagesBlock | AnimatedImagesBlock> {
  /**
   * Maps and filters in one pass, since an empty array adds nothing: of three images whose second
   * has no `default` address, two figures remain.
   */
  protected readonly images = computed(() =>
    (this.contentBlock().images ?? []).flatMap(({ urls, alt, caption }) => {
      const full = toMediaAddress(urls?.default);
      // Without a small size the full one is shown in its place, so `small` is never empty here.
      return full ? [{ full, small: toMediaAddress(urls?.small) || full, alt, caption }] : [];
    }),
  );
}
