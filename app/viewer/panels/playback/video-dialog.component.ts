/*
 * Shows the video sources that the opener passes as dialog data, with one button that closes the
 * dialog without a result.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { MatTooltipModule } from "@angular/material/tooltip";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import type { VideoSource } from "@app/media/media.records";
import { VideoViewMode } from "@app/media/video-view-mode";
import { VideoViewComponent } from "@app/media/video-view.component";

/**
 * What the opener must pass as the dialog's data. The title is used for the accessible name, not
 * shown as text.
 */
export interface VideoDialogData {
  videoSources: VideoSource[];
  title?: string;
}

/** A dialog whose video fills the window. */
@Component({
  selector: "app-video-dialog",
  imports: [ButtonComponent, IconComponent, MatTooltipModule, VideoViewComponent],
  template: `
    <div class="flex size-full items-center justify-center" role="region" [attr.aria-label]="name">
      <app-video-view class="w-full" [mode]="mode" [sources]="data.videoSources" />
    </div>
    <button
      app-button
      type="button"
      class="fixed end-4 top-4"
      buttonType="ghost"
      buttonTheme="dark"
      buttonSize="lg"
      square
      aria-label="Close Dialog"
      matTooltip="Close Dialog"
      matTooltipPosition="left"
      (click)="handleCloseClick()"
    >
      <app-icon icon="times" size="lg" />
    </button>
  `,
  host: { class: "block size-full" },
})
export class VideoDialogComponent {
  private readonly dialogRef = inject(DialogRef);
  protected readonly data = inject<VideoDialogData>(DIALOG_DATA);
  protected readonly mode = VideoViewMode.Full;
  /**
   * Reads the injected data, so it must stay below that field. The title "Harbour" gives "Harbour
   * Video Dialog"; without a title, trimming removes the leading space and leaves "Video Dialog".
   */
  protected readonly name = `${this.data.title ?? ""} Video Dialog`.trim();

  protected handleCloseClick(): void {
    this.dialogRef.close();
  }
}
