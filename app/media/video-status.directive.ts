import { Directive, effect, inject, input, signal } from "@angular/core";
import { catchError, defer, of, repeat, takeWhile } from "rxjs";
import type { VideoSource } from "./media.records";
import { MediaService } from "./media.service";

/** Checks whether an uploaded video has been processed, and lists its encodings. */
@Directive({ selector: "[appVideoStatus]", exportAs: "videoStatus" })
export class VideoStatusDirective {
  /** The URL that lists the encodings. */
  readonly appVideoStatus = input.required<string>();
  /** Polling interval in milliseconds until the video is ready. Without it the status is requested once. */
  readonly appVideoStatusInterval = input<number>();

  readonly transcoded = signal(false);
  readonly sources = signal<readonly VideoSource[]>([]);
  /** The last request told neither that the video is ready nor that it is being processed. */
  readonly failed = signal(false);

  constructor() {
    const mediaService = inject(MediaService);
    effect((onCleanup) => {
      const url = this.appVideoStatus();
      const delay = this.appVideoStatusInterval();
      // The sources of the previous URL must not play in place of a video that is still being processed.
      this.transcoded.set(false);
      this.sources.set([]);
      this.failed.set(false);
      const check = defer(() => mediaService.checkVideoStatus(url)).pipe(catchError(() => of(undefined)));
      const checks = typeof delay === "number" ? check.pipe(repeat({ delay })) : check;
      const subscription = checks.pipe(takeWhile((result) => !result, true)).subscribe((result) => {
        this.failed.set(result === undefined);
        if (!result) return;
        this.sources.set(result);
        this.transcoded.set(true);
      });
      onCleanup(() => subscription.unsubscribe());
    });
  }
}
