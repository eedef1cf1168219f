/*
 * Offers an info button that goes by the drawer's status and the content mode in the store. The
 * view service carries out the change, and the button follows through its signals.
 */
import { Component, computed, inject } from "@angular/core";
import { PillboxButtonComponent } from "@app/ui/buttons/pillbox-button.component";
import { ViewUIElement, ViewUIStatus } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ContentMode } from "@app/core/view/view.records";
import { ViewService } from "@app/viewer/page/state/view.service";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Store } from "@ngxs/store";

/** Opens the info drawer on the chapter's text, and closes it. */
@Component({
  selector: "app-view-drawer-toggle",
  imports: [PillboxButtonComponent],
  template: `
    <button
      app-pillbox-button
      icon="info"
      custom
      tooltipPosition="after"
      [label]="text()"
      [active]="isOut()"
      [attr.aria-expanded]="isOut()"
      (click)="toggleDrawer()"
    ></button>
  `,
})
export class ViewDrawerToggleComponent {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);

  private readonly drawer = this.store.selectSignal(ViewUIState.getUIEntry(ViewUIElement.Drawer));
  private readonly mode = this.store.selectSignal(ViewState.getContentMode);
  /**
   * Both have to hold: a drawer open on something else, such as a label, counts as closed here, so
   * a click switches it to the chapter's text instead of hiding it.
   */
  protected readonly isOut = computed(
    () => this.drawer()?.status === ViewUIStatus.Show && this.mode() === ContentMode.ChapterInfo,
  );
  protected readonly text = computed(() => (this.isOut() ? $localize`Close Info Panel` : $localize`Open Info Panel`));

  protected toggleDrawer(): void {
    // Fixed before the calls below, because setting the mode can itself make isOut true, and a
    // drawer open on a label would then be hidden.
    const status = this.isOut() ? ViewUIStatus.Hide : ViewUIStatus.Show;
    this.viewService.clearSelectedLabel();
    this.viewService.setContentMode(ContentMode.ChapterInfo);
    this.viewService.toggleDrawer(status, true);
  }
}
