/*
 * Draws one clip as a button that is placed and sized by its times. The clip and the scale come
 * from the parent, whereas time format, selection and overlaps are read from the store, so a
 * change there restyles the clip without the parent's help. A click is only emitted, and the
 * parent decides what it does to the selection.
 */
import { Component, computed, input, output } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { select } from "@ngxs/store";
import { ColorUtils } from "@app/core/color/color-utils";
import type { Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { StudioTimelineState } from "./studio-timeline.state";
import { type TimelineMap, formatClipTime, isPlaceholder } from "./timeline-map";
import { timeToPixels } from "./timeline-ruler";

/** One clip on its row of the timeline editor. */
@Component({
  selector: "app-timeline-map",
  imports: [IconComponent, MatTooltip],
  template: `
    <button
      type="button"
      class="flex size-full cursor-pointer items-center gap-1.5 overflow-hidden rounded border-2 text-start text-2xs leading-tight"
      [class]="lookClass()"
      [style.background-color]="color()"
      [attr.aria-pressed]="isSelected()"
      [attr.data-overlapping]="isOverlapping() || null"
      (click)="clipClick.emit($event)"
    >
      @let clip = timelineMap();
      <span class="flex shrink-0 flex-col ps-1.5">
        @if (isPlaceholder()) {
          <app-icon icon="exclamation-circle" matTooltip="This state has no animations" i18n-matTooltip />
        }
        @if (clip.data.fit) {
          <app-icon icon="arrows-alt-h" />
        } @else if (clip.data.onEnd === "loop") {
          <app-icon icon="repeat-alt" />
        }
      </span>
      <span class="min-w-0">
        <span class="block truncate font-bold">{{ range() }}</span>
        <span class="block truncate">{{ clip.name }}</span>
      </span>
    </button>
  `,
  host: {
    class: "absolute inset-y-0.5 flex",
    "[class]": "'theme-' + theme()",
    "[class.z-1]": "isSelected()",
    "[style.left.px]": "left()",
    "[style.width.px]": "width()",
  },
})
export class TimelineMapComponent {
  readonly scale = input.required<number>();
  readonly timelineMap = input.required<TimelineMap>();
  readonly theme = input<Theme>("light");
  readonly clipClick = output<MouseEvent>();

  private readonly format = select(StudioTimelineState.getFormat);
  private readonly selectedIds = select(StudioTimelineState.getSelectedTimelineMapIds);
  private readonly overlappingIds = select(StudioTimelineState.getOverlappingTimelineMapIds);

  /**
   * Selection and overlaps are looked up by id, so they survive the replacement of the clip object
   * by an edit.
   */
  protected readonly isSelected = computed(() => this.selectedIds().has(this.timelineMap().id));
  protected readonly isOverlapping = computed(() => this.overlappingIds().has(this.timelineMap().id));
  protected readonly isPlaceholder = computed(() => isPlaceholder(this.timelineMap()));
  /**
   * A missing start counts as 0. The width is measured from this edge, so both have to use the
   * same scale.
   */
  protected readonly left = computed(() => timeToPixels(this.timelineMap().start ?? 0, this.scale()));
  /** A minimum width keeps clips selectable that end before they start. */
  protected readonly width = computed(() =>
    Math.max(4, timeToPixels(this.timelineMap().end ?? 0, this.scale()) - this.left()),
  );
  /**
   * Accepts a hash with three or six hex digits, such as "#fb1" or "#FFB1B1". With four digits, a
   * color name or no color the result is undefined, which leaves the inline style unset and lets
   * the theme's fill show.
   */
  protected readonly color = computed(() => /^#(?:[\da-f]{3}){1,2}$/i.exec(this.timelineMap().color ?? "")?.[0]);
  /**
   * Shows which stretch of the animation plays, taken from the clip's data. The place on the
   * chapter's timeline is a different pair of times, and shows in the clip's position and width.
   */
  protected readonly range = computed(() => {
    const { start = 0, end = 0 } = this.timelineMap().data;
    return `${formatClipTime(start, this.format())} - ${formatClipTime(end, this.format())}`;
  });
  protected readonly lookClass = computed(() => `${this.getFillClass()} ${this.getBorderClass()}`);

  private getFillClass(): string {
    const color = this.color();
    // The text color follows the brightness of the clip's own color, and the theme is used only
    // without one.
    if (color) return ColorUtils.isLight(ColorUtils.hexToRgb(color)) ? "text-gray-950" : "text-white";
    return this.theme() === "dark" ? "bg-gray-600 text-white" : "bg-gray-200 text-gray-950";
  }

  private getBorderClass(): string {
    // Selection wins over overlap, so a selected clip has a blue border even if it overlaps
    // another. The data-overlapping attribute is still set then.
    if (this.isSelected()) return "border-blue-500";
    return this.isOverlapping() ? "border-red-500" : "border-gray-950/30";
  }
}
