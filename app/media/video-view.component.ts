import {
  Component,
  DestroyRef,
  type ElementRef,
  ViewEncapsulation,
  afterNextRender,
  inject,
  input,
  viewChild,
} from "@angular/core";
import type { VideoSource } from "./media.records";
import { MediaService } from "./media.service";
import { type VideoViewMode, videoControls } from "./video-view-mode";

/** The greatest width of a player that has no room for its times. */
const TINY_WIDTH = 200;

/** A film with its controls. */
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
  private playerId?: string;
  private isDestroyed = false;

  constructor() {
    afterNextRender(() => void this.createPlayer());
    inject(DestroyRef).onDestroy(() => {
      this.isDestroyed = true;
      if (this.playerId) this.mediaService.removeVideoPlayer(this.playerId);
    });
  }

  private async createPlayer(): Promise<void> {
    const mode = this.mode();
    const id = await this.mediaService.addVideoPlayer(this.player().nativeElement, {
      preload: "metadata",
      sources: this.sources(),
      fluid: true,
      controls: true,
      responsive: true,
      breakpoints: { tiny: TINY_WIDTH },
      controlBar: { volumePanel: { inline: false }, ...(mode && { children: videoControls[mode] }) },
    });
    if (this.isDestroyed) this.mediaService.removeVideoPlayer(id);
    else this.playerId = id;
  }
}
