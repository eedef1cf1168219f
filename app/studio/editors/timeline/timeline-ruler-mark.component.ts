/*
 * Places one tick on the ruler at the pixel offset its mark carries, and gives a primary mark a
 * taller line and a button with its time. A click on that button stops the animation and then
 * moves it to the mark's time.
 */
import { Component, computed, inject, input } from "@angular/core";
import { select } from "@ngxs/store";
import { AnimationService } from "@app/story/chapters/animation.service";
import { formatFrames } from "@app/engine/animation/timeline-time";
import type { Theme } from "@app/ui/forms/control-size";
import { StudioTimelineState } from "./studio-timeline.state";
import type { RulerMark } from "./timeline-ruler";

/** A tick of the timeline's ruler; at whole seconds with a label that scrubs there. */
@Component({
  selector: "app-timeline-ruler-mark",
  template: `
    @if (rulerMark().primaryMark) {
      <button
        type="button"
        tabindex="-1"
        class="absolute bottom-2 left-0 cursor-pointer px-1 text-2xs text-ink-muted hover:text-ink"
        (click)="scrubToRulerMark()"
      >
        {{ label() }}
      </button>
    }
  `,
  host: {
    class: "absolute bottom-0 w-px bg-gray-500",
    "[class]": "'theme-' + theme()",
    "[style.left.px]": "rulerMark().left",
    "[style.height.px]": "rulerMark().primaryMark ? 14 : 6",
  },
})
export class TimelineRulerMarkComponent {
  readonly rulerMark = input.required<RulerMark>();
  readonly theme = input<Theme>("light");

  private readonly animationService = inject(AnimationService);
  private readonly format = select(StudioTimelineState.getFormat);

  /**
   * Follows both the mark and the chosen format. The template reads it for primary marks, whose
   * time is a whole number: with three marks per second, index 6 gives time 2 and the label "2s".
   */
  protected readonly label = computed(() => {
    const { time } = this.rulerMark();
    return this.format() === "frames" ? formatFrames(time) : `${time}s`;
  });

  protected scrubToRulerMark(): void {
    // Pausing comes first, so that running playback doesn't carry the time on from the mark.
    this.animationService.pause();
    this.animationService.scrub(this.rulerMark().time);
  }
}
