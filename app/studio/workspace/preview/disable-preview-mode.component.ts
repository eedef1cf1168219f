/*
 * Shows a small bar with a button that ends the image preview through the download service.
 */
import { Component, inject } from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { StudioImageDownloadService } from "../image/studio-image-download.service";

/** Says that the 3D view shows the image to be downloaded, and offers the way back. */
@Component({
  selector: "app-disable-preview-mode",
  imports: [ButtonComponent],
  template: `
    <span i18n>Image Preview</span>
    <button
      app-button
      type="button"
      buttonType="glass"
      buttonSize="xs"
      (click)="imageDownload.disablePreviewMode()"
      i18n
    >
      Exit
    </button>
  `,
  host: {
    class:
      "flex items-center gap-3 rounded-md bg-green-800 py-1.5 ps-3 pe-1.5 text-xs font-semibold whitespace-nowrap shadow-popup",
  },
})
export class DisablePreviewModeComponent {
  /**
   * The edit page reads its `previewMode` from this service too, so the button needs no output to
   * tell the page. It is protected because the template calls it.
   */
  protected readonly imageDownload = inject(StudioImageDownloadService);
}
