import { Component, booleanAttribute, inject, input } from "@angular/core";
import { Directionality } from "@angular/cdk/bidi";
import { MatTooltip } from "@angular/material/tooltip";
import type { ButtonType } from "./button-looks";
import { ButtonComponent } from "./button.component";
import type { ControlSize } from "../forms/control-size";
import { IconComponent } from "../icon.component";
import { LogicalDirDirective } from "../logical-dir.directive";

/** The side of a tool at the window's start edge on which its tooltip has room. */
export const injectTooltipPosition = () => (inject(Directionality).value === "rtl" ? "left" : "right");

/** An icon button of a pillbox. Its `label` is its tooltip and, unless `spoken` says more, its name. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector
  selector: "button[app-pillbox-button]",
  imports: [IconComponent, LogicalDirDirective],
  hostDirectives: [{ directive: MatTooltip, inputs: ["matTooltip: label", "matTooltipPosition: tooltipPosition"] }],
  template: `
    <span [class]="faceClass()">
      @if (directional()) {
        <app-icon appLogicalDir [icon]="icon()" [size]="iconSize()" [custom]="custom()" />
      } @else {
        <app-icon [icon]="icon()" [size]="iconSize()" [custom]="custom()" />
      }
    </span>
  `,
  host: { type: "button", "[attr.aria-label]": "spoken() ?? label()" },
})
export class PillboxButtonComponent extends ButtonComponent {
  readonly label = input.required<string>();
  readonly spoken = input<string>();
  readonly icon = input.required<string>();
  readonly iconSize = input<string>();
  /** The glyph comes from the application's own set. */
  readonly custom = input(false, { transform: booleanAttribute });
  /** The glyph points somewhere, and turns round where the language runs from right to left. */
  readonly directional = input(false, { transform: booleanAttribute });

  override readonly buttonType = input<ButtonType>("ghost");
  override readonly buttonSize = input<ControlSize>("lg");
  override readonly square = input(true, { transform: booleanAttribute });
  override readonly rounded = input(false, { transform: booleanAttribute });
}
