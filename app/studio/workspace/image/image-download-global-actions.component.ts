/*
 * Offers a button that switches the image preview on and off, without keeping a state of its own.
 * It reads `previewMode` from a service shared across the application, so it also shows a preview
 * that the image panel has started.
 */
import { Component, type OnDestroy, effect, inject, input, untracked } from "@angular/core";
import { IconButtonComponent } from "@app/ui/buttons/icon-button.component";
import { StudioImageDownloadService } from "./studio-image-download.service";

/** The preview switch in the header of the image panel. The preview ends when the panel collapses or the page is left. */
@Component({
  selector: "app-image-download-global-actions",
  imports: [IconButtonComponent],
  template: `
    @if (showOptions()) {
      <button
        app-icon-button
        icon="eye"
        label="Preview"
        i18n-label
        [active]="previewMode()"
        [attr.aria-pressed]="previewMode()"
        (click)="togglePreviewMode()"
      ></button>
    }
  `,
  host: { class: "flex" },
})
export class ImageDownloadGlobalActionsComponent implements OnDestroy {
  readonly showOptions = input(false);

  private readonly studioImageDownloadService = inject(StudioImageDownloadService);

  protected readonly previewMode = this.studioImageDownloadService.previewMode;

  constructor() {
    // `untracked` keeps signals that are read while the preview ends from becoming triggers of
    // this effect.
    effect(() => {
      if (!this.showOptions() && this.previewMode())
        untracked(() => this.studioImageDownloadService.disablePreviewMode());
    });
  }

  /**
   * The service outlives this component and would keep the preview on. Without a preview the call
   * returns at once.
   */
  ngOnDestroy(): void {
    this.studioImageDownloadService.disablePreviewMode();
  }

  protected togglePreviewMode(): void {
    if (this.previewMode()) this.studioImageDownloadService.disablePreviewMode();
    else this.studioImageDownloadService.enablePreviewMode();
  }
}
