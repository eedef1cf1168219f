/*
 * Narrows the pillbox button to a small, rounded button that shows just an icon, and makes its
 * tooltip wait 300 ms.
 */
import { Component, booleanAttribute, inject, input } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import type { ControlSize } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { PillboxButtonComponent } from "@app/ui/buttons/pillbox-button.component";

/** A small icon button of the anatomy panel. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector -- menus attach to the button itself
  selector: "button[app-tree-tool]",
  imports: [IconComponent],
  template: `<span [class]="faceClass()"><app-icon size="sm" [icon]="icon()" /></span>`,
})
export class TreeToolComponent extends PillboxButtonComponent {
  override readonly buttonSize = input<ControlSize>("sm");
  override readonly rounded = input(true, { transform: booleanAttribute });

  constructor() {
    super();
    // The injection is not optional: creating the button fails unless a `matTooltip` is found on
    // it or on an element around it.
    inject(MatTooltip).showDelay = 300;
  }
}
