import { Directive, effect, inject, input, signal } from "@angular/core";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { MediaService } from "./media.service";

/** Checks whether an uploaded image can be shown; only animated images are processed first. */
@Directive({ selector: "[appImageStatus]", exportAs: "imageStatus" })
export class ImageStatusDirective {
  readonly appImageStatus = input.required<string>();
  readonly appImageStatusType = input.required<ContentBlockType>();

  readonly transcoded = signal(true);

  constructor() {
    const mediaService = inject(MediaService);
    effect((onCleanup) => {
      const url = this.appImageStatus();
      if (this.appImageStatusType() !== ContentBlockType.AnimatedImages) {
        this.transcoded.set(true);
        return;
      }
      let isCurrent = true;
      onCleanup(() => (isCurrent = false));
      void mediaService.checkAnimatedImageStatus(url).then((isThere) => isCurrent && this.transcoded.set(isThere));
    });
  }
}
