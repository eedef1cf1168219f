/*
 * Builds on the general button to give a compact one with just an icon, and keeps its tooltip in
 * step with its accessible name.
 */
import { Component, booleanAttribute, effect, inject, input } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import type { ButtonType } from "@app/ui/button-looks";
import { ButtonComponent } from "@app/ui/button.component";
import type { ControlSize } from "@app/ui/control-size";
import { IconComponent } from "@app/ui/icon.component";

/** An icon button of the anatomy panel. Its name is also its tooltip. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector -- menus attach to the button itself
  selector: "button[app-tree-tool]",
  imports: [IconComponent],
  template: `<span [class]="faceClass()"><app-icon size="sm" [icon]="icon()" /></span>`,
  hostDirectives: [MatTooltip],
  host: { "[attr.aria-label]": "ariaLabel()" },
})
export class TreeToolComponent extends ButtonComponent {
  readonly icon = input.required<string>();
  /**
   * The alias lets callers write a plain aria-label, which then feeds both the host attribute and
   * the tooltip.
   */
  readonly ariaLabel = input.required<string>({ alias: "aria-label" });

  /**
   * These three inputs only change the inherited defaults; a caller can still set each of them.
   */
  override readonly buttonType = input<ButtonType>("ghost");
  override readonly buttonSize = input<ControlSize>("sm");
  override readonly square = input(true, { transform: booleanAttribute });

  constructor() {
    super();
    // This is the tooltip that hostDirectives places on the same button.
    const tooltip = inject(MatTooltip);
    tooltip.showDelay = 300;
    // An effect, so that a label which changes later, such as on a toggle, reaches the tooltip
    // too.
    effect(() => (tooltip.message = this.ariaLabel()));
  }
}
