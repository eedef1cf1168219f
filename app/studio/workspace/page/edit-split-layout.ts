import { Injectable, inject, signal } from "@angular/core";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { StudioAnalyticsService } from "../state/studio-analytics.service";

/** Pixels, or "*" for the space that the other areas leave. */
export type AreaSize = number | "*";
export type SplitName = "container" | "center" | "viewer";

export interface EditSplitArea {
  size: AreaSize;
  lockSize: boolean;
  expandSize?: number;
  collapseSize?: number;
  /** A drag that shrinks the area and ends below this size shuts it. */
  collapseSizeTrigger?: number;
  /** A drag that enlarges the area and ends above this size opens it fully. */
  expandSizeTrigger?: number;
  minSize?: number;
}

export interface GutterEvent {
  /** From 1: gutter n lies between the areas n - 1 and n. */
  gutterNum: number;
  sizes: AreaSize[];
}

const rest: EditSplitArea = { size: "*", lockSize: false };

export const EDIT_SPLIT_PRESETS: Readonly<Record<SplitName, readonly EditSplitArea[]>> = {
  // Header, middle, drawer.
  container: [
    { size: 48, lockSize: true },
    rest,
    {
      size: 48,
      expandSize: 380,
      collapseSize: 48,
      collapseSizeTrigger: 160,
      minSize: 48,
      lockSize: environment.application !== Application.Vond,
    },
  ],
  // Main region, right column.
  center: [
    rest,
    {
      size: 280,
      expandSize: 280,
      collapseSize: 8,
      collapseSizeTrigger: 256,
      expandSizeTrigger: 0,
      minSize: 8,
      lockSize: false,
    },
  ],
  // Chapter strip, left column, 3D view.
  viewer: [
    { size: 112, lockSize: true },
    { size: 360, expandSize: 360, collapseSize: 0, collapseSizeTrigger: 360, expandSizeTrigger: 0, lockSize: false },
    rest,
  ],
};

/** Each split has one gutter that moves, and one area that it resizes. */
export const MOVING_GUTTERS: Readonly<Record<SplitName, { gutterNum: number; index: number }>> = {
  container: { gutterNum: 2, index: 2 },
  center: { gutterNum: 1, index: 1 },
  viewer: { gutterNum: 2, index: 1 },
};

/** Where an area comes to rest when a drag has left it at `dropped`. */
export function snapSize(area: EditSplitArea, dropped: AreaSize): AreaSize {
  const { size, collapseSize = 0, expandSize = 0, collapseSizeTrigger, expandSizeTrigger = Infinity } = area;
  if (dropped === "*" || size === "*" || !collapseSizeTrigger) return dropped;
  if (dropped < size) return dropped < collapseSizeTrigger && dropped > collapseSize ? collapseSize : dropped;
  return dropped > expandSizeTrigger && dropped < expandSize ? expandSize : dropped;
}

/** The sizes of the edit page's areas. Every visit starts from the presets. */
@Injectable()
export class EditSplitLayout {
  private readonly analytics = inject(StudioAnalyticsService);

  readonly areas = signal(EDIT_SPLIT_PRESETS);
  /** The drag under way; `areas` changes only when it ends. */
  readonly drag = signal<{ split: SplitName; size: number } | null>(null);

  /** Pixels of the split's resizable area as it shows now. */
  getSize(split: SplitName): number {
    const drag = this.drag();
    return drag?.split === split ? drag.size : Number(this.getArea(split).size);
  }

  getArea(split: SplitName): EditSplitArea {
    return this.areas()[split][MOVING_GUTTERS[split].index];
  }

  isCollapsed(split: SplitName): boolean {
    return this.getSize(split) === this.getArea(split).collapseSize;
  }

  getGutterAreaIndex(gutterNum: number, split: SplitName): number {
    return MOVING_GUTTERS[split].gutterNum === gutterNum ? MOVING_GUTTERS[split].index : 0;
  }

  handleGutterClick({ gutterNum, sizes }: GutterEvent, split: SplitName): void {
    const index = this.getGutterAreaIndex(gutterNum, split);
    const { expandSize = 0, collapseSize = 0, lockSize } = EDIT_SPLIT_PRESETS[split][index];
    if (lockSize) return;
    const size = sizes[index];
    const expands = size === "*" || size === collapseSize || size > expandSize;
    this.setSize(split, index, expands ? expandSize : collapseSize);
    this.analytics.columnToggled("gutter");
  }

  handleDragEnd({ gutterNum, sizes }: GutterEvent, split: SplitName): void {
    const index = this.getGutterAreaIndex(gutterNum, split);
    this.setSize(split, index, snapSize(this.areas()[split][index], sizes[index]));
    this.drag.set(null);
  }

  handleToggleColumns(): void {
    const expands = this.isCollapsed("viewer") && this.isCollapsed("center");
    this.setExpanded("viewer", expands);
    this.setExpanded("center", expands);
    this.analytics.columnToggled("button");
  }

  handleToggleDrawer(): void {
    this.setExpanded("container", this.isCollapsed("container"));
    this.analytics.drawerToggled("gutter");
  }

  setExpanded(split: SplitName, expanded: boolean): void {
    const { expandSize = 0, collapseSize = 0 } = this.getArea(split);
    this.setSize(split, MOVING_GUTTERS[split].index, expanded ? expandSize : collapseSize);
  }

  private setSize(split: SplitName, index: number, size: AreaSize): void {
    this.areas.update((areas) => ({
      ...areas,
      [split]: areas[split].map((area, at) => (at === index ? { ...area, size } : area)),
    }));
  }
}
