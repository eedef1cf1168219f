import { Component } from "@angular/core";
import { AccountPanelComponent } from "../../ui/account-panel.component";
import { VrEnabledComponent } from "./vr-enabled.component";

/** The account page of a team's VR devices. */
@Component({
  selector: "app-vr-page",
  imports: [AccountPanelComponent, VrEnabledComponent],
  template: `<app-account-panel label="Virtual Reality" i18n-label><app-vr-enabled /></app-account-panel>`,
})
export class VrPageComponent {}
