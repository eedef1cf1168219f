/*
 * Turns the drawer's status and the content mode, both read from the store, into one open or
 * closed state for the button. A click goes out through ViewService, and the label, the active
 * look and aria-expanded follow when the store has changed.
 */
import { Component, computed, inject } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { ButtonComponent } from "@app/ui/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { ViewUIElement, ViewUIStatus } from "@app/viewer/page/view-ui.elements";
import { ViewUIState } from "@app/viewer/page/view-ui.state";
import { ContentMode } from "@app/viewer/page/view.records";
import { ViewService } from "@app/viewer/page/view.service";
import { ViewState } from "@app/viewer/page/view.state";
import { Store } from "@ngxs/store";

/** Opens the info drawer on the chapter's text, and closes it. */
@Component({
  selector: "app-view-drawer-toggle",
  imports: [ButtonComponent, IconComponent, MatTooltip],
  template: `
    <button
      app-button
      buttonType="ghost"
      buttonSize="lg"
      square
      [rounded]="false"
      [active]="isOut()"
      [matTooltip]="text()"
      matTooltipPosition="after"
      [attr.aria-label]="text()"
      [attr.aria-expanded]="isOut()"
      (click)="toggleDrawer()"
    >
      <app-icon icon="info" custom />
    </button>
  `,
})
export class ViewDrawerToggleComponent {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);

  private readonly drawer = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.Drawer));
  private readonly mode = this.store.selectSignal(ViewState.getContentMode);
  /**
   * A drawer that shows another content mode counts as closed here, and so does one without an
   * entry in the store.
   */
  protected readonly isOut = computed(
    () => this.drawer()?.status === ViewUIStatus.Show && this.mode() === ContentMode.ChapterInfo,
  );
  protected readonly text = computed(() => (this.isOut() ? $localize`Close Info Panel` : $localize`Open Info Panel`));

  protected toggleDrawer(): void {
    // Decided before the calls below, because isOut depends on the mode they set. With the drawer
    // open in another mode this gives Show, whereas after a switch to ChapterInfo it could give
    // Hide and close the drawer instead of changing its content.
    const status = this.isOut() ? ViewUIStatus.Hide : ViewUIStatus.Show;
    this.viewService.clearSelectedLabel();
    this.viewService.setContentMode(ContentMode.ChapterInfo);
    this.viewService.toggleDrawer(status, true);
  }
}
