import { Directive, effect, inject, input, signal } from "@angular/core";
import { defer, repeat, takeWhile } from "rxjs";
import type { VideoSource } from "./media.records";
import { MediaService } from "./media.service";

/** Finds out whether an uploaded video can be played yet, and its encodings. */
@Directive({ selector: "[appVideoStatus]", exportAs: "videoStatus" })
export class VideoStatusDirective {
  /** The URL that lists the encodings. */
  readonly appVideoStatus = input.required<string>();
  /** Milliseconds after which an unfinished video is asked about again; without it that happens once. */
  readonly appVideoStatusInterval = input<number>();

  readonly transcoded = signal(false);
  readonly sources = signal<readonly VideoSource[]>([]);

  constructor() {
    const mediaService = inject(MediaService);
    effect((onCleanup) => {
      const url = this.appVideoStatus();
      const delay = this.appVideoStatusInterval();
      // The sources of the previous URL must not play in place of a video that is still being processed.
      this.transcoded.set(false);
      this.sources.set([]);
      const check = defer(() => mediaService.checkVideoStatus(url));
      const checks = typeof delay === "number" ? check.pipe(repeat({ delay })) : check;
      const subscription = checks.pipe(takeWhile((result) => !result, true)).subscribe((result) => {
        if (!result) return;
        this.sources.set(result);
        this.transcoded.set(true);
      });
      onCleanup(() => subscription.unsubscribe());
    });
  }
}
