/*
 * Edits the videos of a block: an upload for each, a preview and, if `showAllFields` is set, a
 * caption. Each video is a group in an EntryList, and the rows come from the block's value, as
 * this editor has no controls to add, remove or reorder them. Once a video has a url, the status
 * directive decides between the player, a warning and the processing notice.
 */
import { Component } from "@angular/core";
import { FormGroup, ReactiveFormsModule } from "@angular/forms";
import { UploadComponent } from "@app/media/upload/upload.component";
import { VideoStatusDirective } from "@app/media/video-status.directive";
import { VideoViewMode } from "@app/media/video-view-mode";
import { VideoViewComponent } from "@app/media/video-view.component";
import type { VideoItem, VideosBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { UploadProcessingComponent } from "@app/story/blocks/upload-processing.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { ContentBlockEditBaseComponent, createBlockControls } from "../content-block-edit-base.component";
import { provideValueAccessor } from "../record-control";
import { EntryList } from "../record-forms";
import { CaptionFieldComponent } from "./caption-field.component";

/**
 * `url` and `srcFilename` are listed although undefined, since EntryList makes a control for each
 * key it finds, and both are written to later.
 */
const createVideoForm = () =>
  new FormGroup({
    ...createBlockControls(ContentBlockType.Videos),
    videos: new EntryList<VideoItem>({ url: undefined, srcFilename: undefined, caption: "" }),
  });

/**
 * The file name is stored as soon as the upload reports its input, separately from `url`, which
 * the upload control writes itself. The two therefore reach the block as separate edits, and code
 * that reads a record can't assume that they changed together.
 */
@Component({
  selector: "app-video-block-edit",
  imports: [
    AlertComponent,
    CaptionFieldComponent,
    ReactiveFormsModule,
    UploadComponent,
    UploadProcessingComponent,
    VideoStatusDirective,
    VideoViewComponent,
  ],
  template: `
    @for (video of form.controls.videos.controls; track video) {
      <div>
        <app-upload
          type="video"
          [formControl]="video.controls.url"
          (uploadInput)="video.controls.srcFilename.setValue($event.file.name)"
        />
        @if (video.value.url; as url) {
          <div #status="videoStatus" [appVideoStatus]="url" [appVideoStatusInterval]="1000">
            @if (status.transcoded()) {
              <app-video-view [sources]="status.sources()" [mode]="viewMode" />
            } @else if (status.failed()) {
              <app-alert type="warning" size="sm" i18n>The video could not be loaded.</app-alert>
            } @else {
              <app-upload-processing label="Processing Video" i18n-label />
            }
          </div>
        }
      </div>
      @if (showAllFields()) {
        <app-caption-field
          placeholder="e.g. Heart beating in chest"
          i18n-placeholder
          [control]="video.controls.caption"
        />
      }
    }
  `,
  host: { class: "flex flex-col gap-3" },
  providers: [provideValueAccessor(() => VideoBlockEditComponent)],
})
export class VideoBlockEditComponent extends ContentBlockEditBaseComponent<
  VideosBlock,
  ReturnType<typeof createVideoForm>
> {
  /**
   * Makes the enum value available to the template, which can't refer to an import.
   */
  protected readonly viewMode = VideoViewMode.Full;

  protected createForm() {
    return createVideoForm();
  }
}
