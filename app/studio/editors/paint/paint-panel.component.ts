/*
 * Stacks the current recipe above the palettes and adds an alert while the highlight is disabled
 * and at least one node is checked. The alert's condition yields the count itself: 3 checked nodes
 * make count 3 and bring up the plural text, while 0 hides the alert. Its button dispatches to the
 * store and the count is selected from the store, so the panel holds no selection of its own.
 */
import { Component, inject } from "@angular/core";
import { Store, select } from "@ngxs/store";
import { UpdateNodesChecked } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { PaintService } from "@app/engine/paint/paint.service";
import { IconButtonComponent } from "@app/ui/buttons/icon-button.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { CurrentRecipeComponent } from "./current-recipe.component";
import { PaintPalettesComponent } from "./paint-palettes.component";

/** The current recipe, the palettes, and a notice while checked objects are shown without their highlight. */
@Component({
  selector: "app-paint-panel",
  imports: [AlertComponent, CurrentRecipeComponent, IconButtonComponent, PaintPalettesComponent],
  template: `
    <app-current-recipe />
    <app-paint-palettes />
    @if (highlightDisabled() && checkedCount(); as count) {
      <app-alert size="sm">
        <p class="font-semibold">
          @if (count === 1) {
            <ng-container i18n>Modifying 1 structure.</ng-container>
          } @else {
            <ng-container i18n>Modifying {{ count }} structures.</ng-container>
          }
        </p>
        <p i18n>Hold <kbd>shift</kbd> to highlight selected objects.</p>
        <button
          action
          app-icon-button
          icon="times"
          label="Clear selection"
          i18n-label
          buttonSize="xs"
          (click)="clearSelection()"
        ></button>
      </app-alert>
    }
  `,
  host: { class: "flex flex-col gap-3" },
})
export class PaintPanelComponent {
  private readonly store = inject(Store);

  /**
   * Taken over without calling it, so that the template reads the current value each time it is
   * checked.
   */
  protected readonly highlightDisabled = inject(PaintService).highlightDisabled;
  protected readonly checkedCount = select(EngineNodesState.getCheckedNodesCount);

  protected clearSelection(): void {
    // Names no nodes, only the new checked value.
    this.store.dispatch(new UpdateNodesChecked(false));
  }
}
