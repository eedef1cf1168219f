/*
 * Collapses labels by the width of the engine's area and opens or closes the label info to match.
 * Of the three subscriptions, the last decides about collapsing, from width, breakpoint and
 * layout. The first two read the collapsed state from the store: one reacts to a new selection,
 * the other to a change of state or layout while a label is selected.
 */
import { Injectable, inject } from "@angular/core";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { LabelCollapsedMode } from "@app/story/labels/label";
import { SetLabelsCollapsed } from "@app/story/labels/labels.actions";
import { LabelsState } from "@app/story/labels/labels.state";
import { Store } from "@ngxs/store";
import { combineLatest, distinctUntilChanged, map } from "rxjs";
import { InfoLayout } from "../state/view-ui.service";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";
import { injectFollow } from "@app/core/events/follow";
import { PageGeometry } from "./page-geometry";

/**
 * On a narrow canvas labels shrink to their pins. What the selected one says is told by the drawer, or by its tag where
 * the column takes the drawer's place.
 */
@Injectable()
export class LabelsCollapse {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);
  private readonly geometry = inject(PageGeometry);
  private readonly follow = injectFollow();

  initResponsiveLabels(): void {
    const layout = this.geometry.viewLayout$;
    this.follow(this.store.select(LabelsState.getSelectedLabel), (label) => {
      const isCollapsed = this.store.selectSnapshot(LabelsState.getLabelsCollapsed);
      // A cleared selection closes the info here. With expanded labels, or in another layout, a
      // selection leaves it alone.
      if (isCollapsed && layout.value === InfoLayout.Drawer) this.viewService.toggleLabelInfo(!!label);
    });
    // Only a flip of the combined answer gets through. Collapsed labels that move from drawer to
    // column turn true into false, which closes the info; expanded labels stay at false in both
    // layouts, so nothing is sent.
    const isTold = combineLatest([this.store.select(LabelsState.getLabelsCollapsed), layout]).pipe(
      map(([isCollapsed, place]) => isCollapsed && place === InfoLayout.Drawer),
      distinctUntilChanged(),
    );
    this.follow(isTold, (told) => {
      if (this.store.selectSnapshot(LabelsState.getSelectedLabel)) this.viewService.toggleLabelInfo(told);
    });
    const sources = combineLatest([
      this.store.select(EngineSelectors.getEnginePosition),
      this.store.select(ViewState.getLabelsBreakpoint),
      layout,
    ]);
    this.follow(sources, ([{ width }, breakpoint, place]) => {
      // Without a breakpoint the labels stay as they are. The comparison is strict: with a
      // breakpoint of 600, a width of 599 collapses them and 600 doesn't.
      if (breakpoint) this.collapseLabels(width < breakpoint, place);
    });
  }

  private collapseLabels(isNarrow: boolean, layout: InfoLayout): void {
    const breakpoint = this.store.selectSnapshot(BreakpointState.getHorizontalBreakpoint) ?? 0;
    // The column layout is enough for Toggle at any window size; other layouts need at least the
    // Large breakpoint.
    const showsTag = layout === InfoLayout.Column || breakpoint >= HorizontalBreakpoint.Large;
    const mode = showsTag ? LabelCollapsedMode.Toggle : LabelCollapsedMode.None;
    this.store.dispatch(new SetLabelsCollapsed(isNarrow, mode));
  }
}
