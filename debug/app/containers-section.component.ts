/*
 * Supplies the sample data and the small amount of state behind the specimens of panels, lists,
 * tabs, accordions, pillboxes and portals. The lists are fixed, while the form control and the tab
 * signal keep what the user changes for as long as the section exists.
 */
import { CdkAccordion } from "@angular/cdk/accordion";
import { Component, signal } from "@angular/core";
import { FormControl, ReactiveFormsModule } from "@angular/forms";
import { AccordionItemComponent } from "@app/ui/containers/accordion-item.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { ListComponent, ListItemComponent, type ListType } from "@app/ui/containers/list.component";
import { PanelComponent } from "@app/ui/containers/panel.component";
import { PillboxComponent, PillboxDividerComponent } from "@app/ui/buttons/pillbox.component";
import { PortalItemComponent } from "@app/ui/containers/portal-item.component";
import { PortalComponent } from "@app/ui/containers/portal.component";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { SpecimenComponent } from "./specimen.component";

@Component({
  selector: "app-containers-section",
  imports: [
    AccordionItemComponent,
    ButtonComponent,
    CdkAccordion,
    IconComponent,
    InputDirective,
    ListComponent,
    ListItemComponent,
    PanelComponent,
    PillboxComponent,
    PillboxDividerComponent,
    PortalComponent,
    PortalItemComponent,
    ReactiveFormsModule,
    SpecimenComponent,
    TabComponent,
    TabsComponent,
  ],
  templateUrl: "./containers-section.component.html",
})
export class ContainersSectionComponent {
  protected readonly themes: Theme[] = ["light", "dark"];
  /**
   * The element type guards against misspelt names, but a list type added elsewhere has to be
   * entered here by hand.
   */
  protected readonly listTypes: ListType[] = ["default", "commafied", "flat", "inline", "bulleted"];
  protected readonly organs = ["Heart", "Lungs", "Liver"];
  /**
   * Starts as false. The control is nullable, so a reset without a value would make it null.
   */
  protected readonly fog = new FormControl(false);
  /**
   * Accepts numbers and strings, and starts with a string.
   */
  protected readonly activeTab = signal<number | string>("advanced");
}
