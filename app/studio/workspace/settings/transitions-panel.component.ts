import { Component } from "@angular/core";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { TransitionFormComponent } from "./transition-form.component";

/** The selected chapter's two transitions: for leaving it backwards, and forwards. */
@Component({
  selector: "app-transitions-panel",
  imports: [TabComponent, TabsComponent, TransitionFormComponent],
  template: `
    <app-tabs>
      <app-tab label="Pre-Chapter" i18n-label><app-transition-form type="pre" /></app-tab>
      <app-tab label="Post-Chapter" i18n-label><app-transition-form type="post" /></app-tab>
    </app-tabs>
  `,
  host: { class: "block" },
})
export class TransitionsPanelComponent {}
