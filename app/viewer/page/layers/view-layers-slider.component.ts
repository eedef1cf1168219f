/*
 * Connects one vertical slider to the peeling of the selected chapter's layers. A slider percent
 * is turned into a fraction, then into a layer index and a position within that layer; the stored
 * pair takes the opposite way back to a percent. While the handle moves, only the scene is
 * updated, and the end of the drag writes to the chapter.
 */
import { Component, inject, linkedSignal } from "@angular/core";
import { LegacyVisibilityLayersService } from "@app/stage/layers/legacy-visibility-layers.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { SliderAdvancedComponent } from "@app/ui/forms/slider-advanced.component";
import { Store } from "@ngxs/store";

/** Peels the chapter's layers away, the outermost first. */
@Component({
  selector: "app-view-layers-slider",
  imports: [SliderAdvancedComponent],
  template: `
    <span class="cdk-visually-hidden" i18n>
      Changing the value of the slider will modify visibility of different layers of the model
    </span>
    <app-slider-advanced
      sliderAxis="y"
      showTrack
      accessibleLabel="layer slider"
      i18n-accessibleLabel
      [percent]="percent()"
      (percentChanged)="handlePercentChanged($event)"
      (dragEnded)="handleDragEnded($event)"
      (trackClicked)="handleTrackClicked($event)"
    />
  `,
  host: { class: "flex h-[200px] w-control-lg justify-center py-3" },
})
export class ViewLayersSliderComponent {
  private readonly store = inject(Store);
  private readonly layersService = inject(LegacyVisibilityLayersService);

  private readonly chapterId = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterId);
  private readonly layers = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterCurrentLayers);
  private readonly index = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterCurrentLayersIndex);
  private readonly position = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterCurrentLayersPosition);

  /** 100 at the top, with nothing peeled. Follows the handle, and returns to the stored value on undo and in every chapter. */
  protected readonly percent = linkedSignal(() => {
    // Read only to make it a dependency: two chapters can store the same index and position, and
    // the handle must still return on a change between them.
    this.chapterId();
    const [index, position] = [this.index(), this.position()];
    // Compared with undefined because 0 is a valid index and position.
    if (index === undefined || position === undefined) return 100;
    return this.layersService.fractionToPercent(
      this.layersService.indexPositionToFraction(this.layers(), index, position),
    );
  });

  protected handlePercentChanged(percent: number): void {
    // Overrides the derived percent until the chapter, its layers or the stored pair changes.
    this.percent.set(percent);
    this.syncSliderLayers(percent, true, false);
  }

  protected handleDragEnded(percent: number): void {
    // The scene was already updated by the moves of the drag, so only the state is written.
    this.syncSliderLayers(percent, false, true);
  }

  protected handleTrackClicked(percent: number): void {
    this.syncSliderLayers(percent, false, true);
  }

  /** The scene previews; the chapter remembers, as one step to undo. */
  syncSliderLayers(percent: number, toScene: boolean, toState: boolean): void {
    const layers = this.layers();
    const chapterId = this.chapterId();
    const fraction = this.layersService.percentToFraction(percent);
    const index = this.layersService.fractionToIndex(layers, fraction);
    // The position depends on the index found just before, so this order must stay.
    const position = this.layersService.fractionToPosition(layers, fraction, index);
    if (toScene) this.layersService.syncLayersToScene(layers, index, position, false);
    // Without a selected chapter there is nowhere to store the result, and the call is skipped.
    if (toState && chapterId) this.layersService.syncLayersToState(chapterId, index, position);
  }
}
