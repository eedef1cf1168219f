/*
 * Covers the page with a layer around projected content and takes the first click anywhere on it.
 * The click fades the layer, starts the chapter unless reduced motion is preferred, and then
 * fetches the narration and plays it.
 */
import { Component, inject, signal } from "@angular/core";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { watchOpening } from "@app/story/open/opening";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { MediaService } from "@app/media/media.service";
import { Store } from "@ngxs/store";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";

/** Waits over the model for the first press, which starts animation and narration. */
@Component({
  selector: "app-view-loader",
  template: `
    <div class="view-loader" role="dialog" aria-label="Start" i18n-aria-label [class.view-loader--disappear]="leaves()">
      <ng-content />
    </div>
  `,
  styles: `
    .view-loader {
      position: fixed;
      inset: 0;
      z-index: 40;
      transition: opacity 0.2s;
    }

    .view-loader--disappear {
      opacity: 0;
      pointer-events: none;
    }
  `,
  host: { "(click)": "handleClick()" },
})
export class ViewLoaderComponent {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);
  private readonly mediaService = inject(MediaService);
  protected readonly leaves = signal(false);

  protected async handleClick(): Promise<void> {
    // Comes before anything slow, so the layer fades at once; its class also drops pointer events,
    // which keeps a second click from landing here while the audio loads.
    this.leaves.set(true);
    this.viewService.toggleInteract(false);
    // Reduced motion skips only the animation; the narration below still goes ahead.
    if (!this.store.selectSnapshot(ReducedMotionState.getPrefersReducedMotion)) this.viewService.playChapterFromStart();
    const chapter = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter);
    // Nothing to narrate without a chapter, and during a playthrough no narration is started from
    // here.
    if (!chapter || this.store.selectSnapshot(EngineSelectors.getPlaythroughEnabled)) return;
    const lang = this.store.selectSnapshot(ViewState.getViewLanguage);
    // Taken before the wait, so that isOpen can be asked after it.
    const isOpen = watchOpening(this.store);
    // A failed load becomes null and leaves the chapter silent instead of rejecting the handler.
    const player = await this.mediaService.getChapterAudioPlayer(chapter, lang).catch(() => null);
    const id = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    if (player && id && isOpen()) this.mediaService.playChapterAudio(id);
  }
}
