/*
 * Shows each video of a block that has an address as a figure with its caption. The status
 * directive on the figure decides what stands above the caption: the player once the video is
 * transcoded, a warning if that failed, and the processing placeholder in any other state. Every
 * figure has its own directive instance, so one failed video doesn't affect the others.
 */
import { Component, computed } from "@angular/core";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { VideoStatusDirective } from "@app/media/video-status.directive";
import { VideoViewMode } from "@app/media/video-view-mode";
import { VideoViewComponent } from "@app/media/video-view.component";
import type { VideosBlock } from "./content-block";
import { BlockCaptionComponent } from "./block-caption.component";
import { ContentBlockViewBase } from "./content-block-view-base";
import { UploadProcessingComponent } from "./upload-processing.component";

/**
 * The defer block starts loading the player as soon as its branch is shown; until then a dark box
 * of a video's proportions holds the place.
 */
@Component({
  selector: "app-video-block-view",
  imports: [AlertComponent, BlockCaptionComponent, UploadProcessingComponent, VideoStatusDirective, VideoViewComponent],
  template: `
    @for (video of videos(); track $index) {
      <figure #status="videoStatus" [appVideoStatus]="video.url ?? ''">
        @if (status.transcoded()) {
          @defer (on immediate) {
            <app-video-view [sources]="status.sources()" [mode]="mode" />
          } @placeholder {
            <div class="aspect-video rounded bg-gray-950"></div>
          }
        } @else if (status.failed()) {
          <app-alert type="warning" size="sm" i18n>The video could not be loaded.</app-alert>
        } @else {
          <app-upload-processing i18n-label label="Processing Video" />
        }
        <app-block-caption [caption]="video.caption" />
      </figure>
    }
  `,
  host: { class: "flex flex-col gap-3" },
})
export class VideoBlockViewComponent extends ContentBlockViewBase<VideosBlock> {
  protected readonly mode = VideoViewMode.Full;
  /**
   * A block without a list counts as empty. Since entries without an address are dropped here, the
   * fallback to an empty string in the template isn't reached.
   */
  protected readonly videos = computed(() => (this.contentBlock().videos ?? []).filter(({ url }) => !!url));
}
