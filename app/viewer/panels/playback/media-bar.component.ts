import { Component, ElementRef, afterNextRender, booleanAttribute, computed, inject, input } from "@angular/core";
import { EngineCurrentTimeComponent } from "@app/stage/engine-current-time.component";
import { PillboxButtonComponent } from "@app/ui/buttons/pillbox-button.component";
import { EnginePlayComponent } from "./engine-play.component";
import { EngineScrubberComponent } from "./engine-scrubber.component";
import { Store } from "@ngxs/store";
import { PlaybackSpeedComponent } from "./playback-speed.component";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { MediaControlsMode } from "@app/core/view/view-ui.records";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewService } from "@app/viewer/page/state/view.service";

/** The controls of the chapter's animation. */
@Component({
  selector: "app-view-media-bar",
  imports: [
    PillboxButtonComponent,
    EngineCurrentTimeComponent,
    EnginePlayComponent,
    EngineScrubberComponent,
    PlaybackSpeedComponent,
  ],
  template: `
    <app-engine-play />
    @if (isFull()) {
      <button
        app-pillbox-button
        label="Play Chapter From Start"
        i18n-label
        spoken="Play Chapter from Start"
        i18n-spoken
        icon="backward-step"
        directional
        tooltipPosition="above"
        (click)="handlePlayChapterFromStartClick()"
      ></button>
      @if (showScrubber()) {
        <app-engine-scrubber class="min-w-0 flex-1 px-3" />
        <app-engine-current-time format="seconds" />
      }
      @if (showSpeed()) {
        <app-view-playback-speed />
      }
    }
  `,
  host: { class: "flex w-full items-center" },
})
export class MediaBarComponent {
  readonly showScrubber = input(true, { transform: booleanAttribute });
  readonly showSpeed = input(true, { transform: booleanAttribute });
  /** Read once, when the bar is created: opened by keyboard, it takes the focus. */
  readonly autoFocus = input(false, { transform: booleanAttribute });

  private readonly viewService = inject(ViewService);
  private readonly media = inject(Store).selectSignal(ViewUIState.getUIEntry(ViewUIElement.Media));
  protected readonly isFull = computed(() => this.media()?.template === MediaControlsMode.Full);

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => {
      if (this.autoFocus()) element.querySelector<HTMLElement>("app-engine-play button")?.focus();
    });
  }

  protected handlePlayChapterFromStartClick(): void {
    this.viewService.playChapterFromStart();
  }
}
