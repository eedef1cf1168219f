import { Directive, effect, inject, input, signal } from "@angular/core";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { MediaService } from "./media.service";

/** Checks whether an uploaded image can be shown; only animated images are processed first. */
@Directive({ selector: "[appImageStatus]", exportAs: "imageStatus" })
export class ImageStatusDirective {
  readonly appImageStatus = input.required<string>();
  readonly appImageStatusType = input.required<ContentBlockType>();

  readonly transcoded = signal(true);
  /** The image can't be loaded, for another reason than that it is being processed. */
  readonly failed = signal(false);

  constructor() {
    const mediaService = inject(MediaService);
    effect((onCleanup) => {
      const url = this.appImageStatus();
      this.failed.set(false);
      if (this.appImageStatusType() !== ContentBlockType.AnimatedImages) {
        this.transcoded.set(true);
        return;
      }
      let isCurrent = true;
      onCleanup(() => (isCurrent = false));
      mediaService.checkAnimatedImageStatus(url).then(
        (isThere) => isCurrent && this.transcoded.set(isThere),
        () => isCurrent && this.failed.set(true),
      );
    });
  }
}
