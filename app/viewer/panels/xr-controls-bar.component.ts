/*
 * Offers a button that switches the choice of a new place for the model on and off. Whether a
 * choice is under way is kept in the store, so the component has no state of its own and reads it
 * anew at each click. The first click starts the choice; the next one dispatches the location
 * action and then ends it.
 */
import { Component, inject } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { XRActions } from "@app/engine/xr.actions";
import { XrState } from "@app/engine/xr.state";
import { ButtonComponent } from "@app/ui/button.component";
import { EventFenceDirective } from "@app/ui/event-fence.directive";
import { IconComponent } from "@app/ui/icon.component";
import { PillboxComponent } from "@app/ui/pillbox.component";
import { PreventFadeoutDirective } from "@app/viewer/page/prevent-fadeout.directive";
import { Store } from "@ngxs/store";

/** Chooses another place for the model in the room. */
@Component({
  selector: "app-xr-controls-bar",
  imports: [ButtonComponent, EventFenceDirective, IconComponent, MatTooltip, PillboxComponent, PreventFadeoutDirective],
  template: `
    <app-pillbox appPreventFadeout name="XR Control Buttons" i18n-name>
      <button
        app-button
        appEventFence
        buttonType="ghost"
        buttonSize="lg"
        square
        [rounded]="false"
        matTooltip="Set new scene position"
        i18n-matTooltip
        matTooltipPosition="before"
        (click)="toggleSelecting()"
      >
        <app-icon icon="location-crosshairs" />
        <span class="cdk-visually-hidden" i18n>Place 3D model in AR space</span>
      </button>
    </app-pillbox>
  `,
})
export class XrControlsBarComponent {
  private readonly store = inject(Store);

  protected toggleSelecting(): void {
    // Read once, before any dispatch, so the value negated below is the one at the click, even if
    // the first action changes the state.
    const isSelecting = this.store.selectSnapshot(XrState.getSelectingLocation);
    // Dispatched while selecting is still on; when a choice is only starting there is no place to
    // set.
    if (isSelecting) this.store.dispatch(new XRActions.SetARLocation());
    this.store.dispatch(new XRActions.SetARSelectingLocation(!isSelecting));
  }
}
