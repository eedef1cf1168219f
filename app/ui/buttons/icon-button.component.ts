/*
 * Puts an icon into the face that `ButtonComponent` computes, using a template of its own without
 * projected content. The class and state bindings on the host are inherited from the base class.
 */
import { Component, booleanAttribute, input } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import type { ControlSize } from "../forms/control-size";
import { IconComponent } from "../icon.component";
import type { ButtonType } from "./button-looks";
import { ButtonComponent } from "./button.component";

/** A small square button that shows only an icon. Its `label` is its name and its tooltip. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector
  selector: "button[app-icon-button]",
  imports: [IconComponent],
  hostDirectives: [{ directive: MatTooltip, inputs: ["matTooltip: label"] }],
  template: `<span [class]="faceClass()"><app-icon [icon]="icon()" /></span>`,
  host: { type: "button", "[attr.aria-label]": "label()" },
})
export class IconButtonComponent extends ButtonComponent {
  /**
   * One `label` binding feeds both this input and `matTooltip`, which the host directive exposes
   * under the same name.
   */
  readonly label = input.required<string>();
  readonly icon = input.required<string>();

  /**
   * Required in the base class; the default makes it optional here.
   */
  override readonly buttonType = input<ButtonType>("ghost");
  override readonly buttonSize = input<ControlSize>("sm");
  override readonly square = input(true, { transform: booleanAttribute });
}
