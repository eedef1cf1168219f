import { Component, type OnDestroy, effect, inject, input, untracked } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { StudioImageDownloadService } from "./studio-image-download.service";

/** The preview switch in the header of the image panel. The preview ends when the panel collapses or the page is left. */
@Component({
  selector: "app-image-download-global-actions",
  imports: [ButtonComponent, IconComponent, MatTooltip],
  template: `
    @if (showOptions()) {
      <button
        type="button"
        app-button
        buttonType="ghost"
        buttonSize="sm"
        square
        matTooltip="Preview"
        i18n-matTooltip
        aria-label="Preview"
        i18n-aria-label
        [active]="previewMode()"
        [attr.aria-pressed]="previewMode()"
        (click)="togglePreviewMode()"
      >
        <app-icon icon="eye" />
      </button>
    }
  `,
  host: { class: "flex" },
})
export class ImageDownloadGlobalActionsComponent implements OnDestroy {
  readonly showOptions = input(false);

  private readonly studioImageDownloadService = inject(StudioImageDownloadService);

  protected readonly previewMode = this.studioImageDownloadService.previewMode;

  constructor() {
    effect(() => {
      if (!this.showOptions() && this.previewMode())
        untracked(() => this.studioImageDownloadService.disablePreviewMode());
    });
  }

  ngOnDestroy(): void {
    this.studioImageDownloadService.disablePreviewMode();
  }

  protected togglePreviewMode(): void {
    if (this.previewMode()) this.studioImageDownloadService.disablePreviewMode();
    else this.studioImageDownloadService.enablePreviewMode();
  }
}
