/*
 * Opens a popup with a recipe's values on hover and closes it when the pointer leaves, the host is
 * clicked or the directive is destroyed. openRecipeTooltip hands the PopupRef to its caller, who
 * has to close it; the directive keeps it in a field and has at most one open.
 */
import type { ConnectedPosition } from "@angular/cdk/overlay";
import { Directive, ElementRef, type OnDestroy, inject, input } from "@angular/core";
import type { PaintRecipe } from "@app/core/color/paint-recipe";
import type { PopupOrigin } from "@app/ui/popup/popup-config";
import type { PopupRef } from "@app/ui/popup/popup-ref";
import { PopupService } from "@app/ui/popup/popup.service";
import { RecipeDisplayComponent } from "./recipe-display.component";

const below: ConnectedPosition = { originX: "center", originY: "bottom", overlayX: "center", overlayY: "top" };

/** Opens a tooltip that shows the recipe and lets the pointer pass through. */
export function openRecipeTooltip(
  popupService: PopupService,
  recipe: PaintRecipe,
  origin: PopupOrigin,
  position: ConnectedPosition,
): PopupRef {
  // Without a backdrop or pointer events, the tooltip can't take the pointer from the host, which
  // would cause a mouseleave and close it.
  return popupService.open(
    {
      origin,
      positions: [position],
      hasBackdrop: false,
      padded: false,
      ghost: true,
      multiples: true,
      panelClass: "pointer-events-none!",
    },
    { content: RecipeDisplayComponent, data: recipe },
  );
}

/** Shows the recipe's values while the pointer is over the host. */
@Directive({
  selector: "[appRecipeTooltipTrigger]",
  host: { "(mouseenter)": "open()", "(mouseleave)": "close()", "(click)": "close()" },
})
export class RecipeTooltipTriggerDirective implements OnDestroy {
  readonly appRecipeTooltipTrigger = input.required<PaintRecipe>();

  private readonly popupService = inject(PopupService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private tooltip?: PopupRef;

  /**
   * A host that is removed while hovered may get no mouseleave, and its tooltip would stay open.
   */
  ngOnDestroy(): void {
    this.close();
  }

  protected open(): void {
    // Once the field is overwritten, nothing here could close the earlier tooltip.
    this.close();
    this.tooltip = openRecipeTooltip(this.popupService, this.appRecipeTooltipTrigger(), this.host, below);
  }

  protected close(): void {
    this.tooltip?.close();
    this.tooltip = undefined;
  }
}
