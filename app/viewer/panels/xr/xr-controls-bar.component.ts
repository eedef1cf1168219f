/*
 * Offers a button that starts the choice of a new place for the model and, at the next click, ends
 * it. The store holds whether a choice is under way, while the placing itself is left to the
 * parent, which hears of it through an output. The component thus dispatches only the change of
 * mode.
 */
import { Component, inject, output } from "@angular/core";
import { XRActions } from "@app/engine/xr/xr.actions";
import { XrState } from "@app/engine/xr/xr.state";
import { EventFenceDirective } from "@app/ui/event-fence.directive";
import { PillboxButtonComponent } from "@app/ui/buttons/pillbox-button.component";
import { PillboxComponent } from "@app/ui/buttons/pillbox.component";
import { PreventFadeoutDirective } from "@app/viewer/page/controls/prevent-fadeout.directive";
import { Store } from "@ngxs/store";

/** The AR button that lets the user place the model again. */
@Component({
  selector: "app-xr-controls-bar",
  imports: [EventFenceDirective, PillboxButtonComponent, PillboxComponent, PreventFadeoutDirective],
  template: `
    <app-pillbox appPreventFadeout name="XR Control Buttons" i18n-name>
      <button
        app-pillbox-button
        appEventFence
        icon="location-crosshairs"
        label="Set new scene position"
        i18n-label
        spoken="Place 3D model in AR space"
        i18n-spoken
        tooltipPosition="before"
        (click)="toggleSelecting()"
      ></button>
    </app-pillbox>
  `,
})
export class XrControlsBarComponent {
  private readonly store = inject(Store);

  /** The model shall stand where the user has just chosen. */
  readonly placed = output();

  protected toggleSelecting(): void {
    const isSelecting = this.store.selectSnapshot(XrState.getSelectingLocation);
    // Outputs call their listeners synchronously, so the parent's handler runs while the store
    // still says that a place is being chosen. Starting a choice emits nothing.
    if (isSelecting) this.placed.emit();
    this.store.dispatch(new XRActions.SetARSelectingLocation(!isSelecting));
  }
}
