import { Component, Directive, booleanAttribute, inject, input, output } from "@angular/core";
import { PanelComponent } from "./panel.component";
import { PortalComponent } from "./portal.component";

/** A click on its element hands the enclosing portal to the listener, which pushes the next view. */
@Directive({ selector: "[appPortalItem]", host: { "(click)": "itemClick.emit(portal)" } })
class PortalItemDirective {
  readonly itemClick = output<PortalComponent>();
  protected readonly portal = inject(PortalComponent);
}

/** A row that leads to a deeper view of the enclosing portal. */
@Component({
  selector: "app-portal-item",
  imports: [PanelComponent, PortalItemDirective],
  template: `
    <div class="cursor-pointer" appPortalItem (itemClick)="itemClick.emit($event)">
      <app-panel
        toggleType="arrow"
        [toggleable]="false"
        [open]="false"
        [label]="label()"
        [hint]="hint()"
        [active]="active()"
      >
        <ng-container ngProjectAs="[panel-actions]"><ng-content select="[item-actions]" /></ng-container>
      </app-panel>
    </div>
  `,
  host: { class: "block" },
})
export class PortalItemComponent {
  readonly label = input<string>();
  readonly active = input(true, { transform: booleanAttribute });
  readonly hint = input<string>();
  readonly itemClick = output<PortalComponent>();
}
