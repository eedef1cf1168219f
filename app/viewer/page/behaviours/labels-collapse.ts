import { Injectable, inject } from "@angular/core";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { LabelCollapsedMode } from "@app/story/labels/label";
import { SetLabelsCollapsed } from "@app/story/labels/labels.actions";
import { LabelsState } from "@app/story/labels/labels.state";
import { Store } from "@ngxs/store";
import { combineLatest, debounceTime, fromEvent } from "rxjs";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";
import { injectFollow } from "@app/core/events/follow";

const RESIZE_QUIET = 100;

/** In a narrow window labels shrink to their pins, and the info panel tells what the selected one says. */
@Injectable()
export class LabelsCollapse {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);
  private readonly follow = injectFollow();

  initResponsiveLabels(): void {
    this.follow(this.store.select(LabelsState.getSelectedLabel), (label) => {
      if (this.store.selectSnapshot(LabelsState.getLabelsCollapsed)) this.viewService.toggleLabelInfo(!!label);
    });
    this.follow(this.store.select(LabelsState.getLabelsCollapsed), (collapsed) => {
      if (this.store.selectSnapshot(LabelsState.getSelectedLabel)) this.viewService.toggleLabelInfo(collapsed);
    });
    const resizes = fromEvent(window, "resize").pipe(debounceTime(RESIZE_QUIET));
    this.follow(combineLatest([resizes, this.store.select(ViewState.getLabelsBreakpoint)]), ([, breakpoint]) => {
      if (breakpoint) this.checkLabelsCollapsed();
    });
    this.checkLabelsCollapsed();
  }

  private checkLabelsCollapsed(): void {
    const isLabelBreaking = window.innerWidth < this.store.selectSnapshot(ViewState.getLabelsBreakpoint);
    const breakpoint = this.store.selectSnapshot(BreakpointState.getHorizontalBreakpoint) ?? 0;
    const mode = breakpoint >= HorizontalBreakpoint.Large ? LabelCollapsedMode.Toggle : LabelCollapsedMode.None;
    this.store.dispatch(new SetLabelsCollapsed(isLabelBreaking, mode));
  }
}
