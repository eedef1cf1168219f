/*
 * Shows an arrow button for the info column, reads the column's state from the store and hands
 * clicks to the view service. Icon, label and aria-expanded come from the same computed signal, so
 * they can't disagree. A click also ends the search, and the node or label info if that was the
 * content mode.
 */
import { Component, computed, inject } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { LogicalDirDirective } from "@app/ui/logical-dir.directive";
import { PillboxComponent } from "@app/ui/buttons/pillbox.component";
import { PreventFadeoutDirective } from "@app/viewer/page/controls/prevent-fadeout.directive";
import { ViewUIElement, ViewUIStatus } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ContentMode } from "@app/core/view/view.records";
import { ViewService } from "@app/viewer/page/state/view.service";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Store } from "@ngxs/store";

/** Opens and closes the info column. */
@Component({
  selector: "app-view-column-toggle",
  imports: [ButtonComponent, IconComponent, LogicalDirDirective, MatTooltip, PillboxComponent, PreventFadeoutDirective],
  template: `
    <app-pillbox orientation="vertical" appPreventFadeout>
      <button
        app-button
        buttonType="ghost"
        buttonSize="lg"
        square
        [rounded]="false"
        [matTooltip]="text()"
        matTooltipPosition="after"
        [attr.aria-label]="text()"
        [attr.aria-expanded]="isOut()"
        (click)="handleToggle()"
      >
        <app-icon appLogicalDir icon="angles-left" class="turn" [class.turned]="!isOut()" />
      </button>
    </app-pillbox>
  `,
  styles: `
    .turn {
      transition: rotate 0.2s ease-in-out;
    }

    .turned {
      rotate: 180deg;
    }
  `,
})
export class ViewColumnToggleComponent {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);

  private readonly chapter = this.store.selectSignal(StoryChaptersState.getSelectedChapter);
  private readonly column = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.Column));
  /**
   * Any status but Collapse counts as out, and so does a missing entry, since undefined differs
   * from Collapse. Without a selected chapter the column counts as closed whatever its status.
   */
  protected readonly isOut = computed(() => !!this.chapter() && this.column()?.status !== ViewUIStatus.Collapse);
  protected readonly text = computed(() => (this.isOut() ? $localize`Close Info Panel` : $localize`Open Info Panel`));

  protected handleToggle(): void {
    // Taken before the calls below, as they may change the content mode, while the checks at the
    // end need the mode that was active at the click.
    const mode = this.store.selectSnapshot(ViewState.getContentMode);
    this.viewService.toggleColumn();
    this.viewService.toggleSearch(undefined, false);
    // At most one of these two checks holds, since both compare the same snapshot. In the other
    // modes only the column and the search are touched.
    if (mode === ContentMode.NodeInfo) this.viewService.toggleNodeInfo(false);
    if (mode === ContentMode.LabelInfo) this.viewService.toggleLabelInfo(false);
  }
}
