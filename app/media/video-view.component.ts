import {
  Component,
  type ElementRef,
  ViewEncapsulation,
  afterRenderEffect,
  computed,
  inject,
  input,
  untracked,
  viewChild,
} from "@angular/core";
import { deepEqual } from "fast-equals";
import type { VideoSource } from "./media.records";
import { MediaService } from "./media.service";
import { type VideoViewMode, videoControls } from "./video-view-mode";

/** Up to this width in pixels, the player hides its times. */
const TINY_WIDTH = 250;

/** A video with its controls. New sources create a new player. */
@Component({
  selector: "app-video-view",
  template: `<div #player></div>`,
  styleUrl: "./video-view.component.css",
  // The player makes its own elements, which scoped styles wouldn't reach.
  encapsulation: ViewEncapsulation.None,
  host: { class: "block" },
})
export class VideoViewComponent {
  /** In order of preference. */
  readonly sources = input.required<readonly VideoSource[]>();
  readonly mode = input<VideoViewMode>();

  private readonly mediaService = inject(MediaService);
  private readonly player = viewChild.required<ElementRef<HTMLElement>>("player");
  private readonly shownSources = computed(() => this.sources(), { equal: deepEqual });

  constructor() {
    afterRenderEffect((onCleanup) => {
      const sources = this.shownSources();
      const playerId = untracked(() => this.createPlayer(sources));
      onCleanup(() => void playerId.then((id) => this.mediaService.removeVideoPlayer(id)));
    });
  }

  private createPlayer(sources: readonly VideoSource[]): Promise<string> {
    const mode = this.mode();
    return this.mediaService.addVideoPlayer(this.player().nativeElement, {
      preload: "metadata",
      sources,
      fluid: true,
      controls: true,
      responsive: true,
      breakpoints: { tiny: TINY_WIDTH },
      controlBar: { volumePanel: { inline: false }, ...(mode && { children: videoControls[mode] }) },
    });
  }
}
