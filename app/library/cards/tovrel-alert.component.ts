import { Component } from "@angular/core";
import { AlertComponent } from "@app/ui/feedback/alert.component";

/** A notice that the listed models open only on the partner's display. */
@Component({
  selector: "app-tovrel-alert",
  imports: [AlertComponent],
  template: `<app-alert type="info" i18n>To view this content, please use your Tovrel device.</app-alert>`,
  host: { class: "block" },
})
export class TovrelAlertComponent {}
