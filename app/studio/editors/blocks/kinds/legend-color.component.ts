/*
 * Shows the current colour on a button and edits it in an overlay anchored there. `isOpen` drives
 * the overlay, and each pick is written straight to the `color` model, so there is nothing to
 * confirm or cancel.
 */
import { CdkConnectedOverlay, CdkOverlayOrigin } from "@angular/cdk/overlay";
import { Component, computed, effect, model, signal, viewChild } from "@angular/core";
import { ColorPickerComponent } from "@app/ui/color-picker/color-picker.component";

/** A round swatch that opens the colour picker. */
@Component({
  selector: "app-legend-color",
  imports: [CdkConnectedOverlay, CdkOverlayOrigin, ColorPickerComponent],
  template: `
    <button
      #button
      #origin="cdkOverlayOrigin"
      cdkOverlayOrigin
      type="button"
      class="flex size-8 items-center justify-center rounded border border-line hover:border-gray-400"
      aria-haspopup="dialog"
      aria-label="Color"
      i18n-aria-label
      [attr.aria-expanded]="isOpen()"
      (click)="isOpen.set(!isOpen())"
    >
      <span
        class="size-4 rounded-full outline outline-gray-300 forced-color-adjust-none"
        [style.background-color]="color()"
      ></span>
    </button>
    <ng-template
      cdkConnectedOverlay
      [cdkConnectedOverlayOrigin]="origin"
      [cdkConnectedOverlayOpen]="isOpen()"
      [cdkConnectedOverlayPush]="true"
      [cdkConnectedOverlayViewportMargin]="8"
      (overlayOutsideClick)="isOpen.set(button.contains($any($event.target)))"
      (overlayKeydown)="$event.key === 'Escape' && button.focus()"
      (detach)="isOpen.set(false)"
    >
      <app-color-picker alpha [color]="pickerColor()" (colorChange)="color.set($event)" />
    </ng-template>
  `,
  host: { class: "block shrink-0" },
})
export class LegendColorComponent {
  /** An empty string while no colour is chosen. */
  readonly color = model.required<string>();

  /**
   * A click on the button while open counts as an outside click too. That handler then keeps the
   * value true, so that the button's own toggle closes the overlay instead of reopening it.
   */
  protected readonly isOpen = signal(false);
  /**
   * Gives the picker white unless the colour is "#" with 3 to 8 hex digits: "#f80" passes, "" and
   * "red" don't. The swatch still shows `color` itself.
   */
  protected readonly pickerColor = computed(() => (/^#[\da-f]{3,8}$/i.test(this.color()) ? this.color() : "#ffffff"));
  private readonly picker = viewChild(ColorPickerComponent);

  constructor() {
    // The picker exists only while the overlay is open, so this runs on each opening. The timeout
    // lets the overlay finish rendering before the focus moves, and the cleanup cancels it if the
    // picker goes first.
    effect((onCleanup) => {
      const picker = this.picker();
      const timer = setTimeout(() => picker?.focus());
      onCleanup(() => clearTimeout(timer));
    });
  }
}
