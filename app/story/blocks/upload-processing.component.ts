/*
 * Shows a spinner beside a short label, with a line of text below, in a box with a video's
 * proportions.
 */
import { Component, input } from "@angular/core";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";

/** Placeholder for an image or video that the platform is still processing. */
@Component({
  selector: "app-upload-processing",
  imports: [SpinnerComponent],
  template: `
    <span class="flex items-center gap-2 text-xs font-semibold">
      <app-spinner size="sm" color="blue" />
      {{ label() }}
    </span>
    <span class="text-xs text-ink-muted">{{ body() }}</span>
  `,
  host: {
    class:
      "flex aspect-video flex-col items-center justify-center gap-1 rounded border border-line bg-surface p-4 " +
      "text-center text-ink",
  },
})
export class UploadProcessingComponent {
  /**
   * Both texts are defaults that a parent can replace one by one; the video block passes its own
   * label and keeps the body.
   */
  readonly label = input($localize`Processing`);
  readonly body = input($localize`Please check back in a few minutes for updates.`);
}
