import { Component, input } from "@angular/core";

export type ViewZone = "top" | "left" | "right" | "bottom";

/** Four places for controls at the edges of the 3D view. A hidden zone keeps its place, so that nothing jumps. */
@Component({
  selector: "app-view-zones",
  template: `
    <div
      class="zones"
      [style.--zone-vertical-padding]="verticalPadding() + 'px'"
      [style.--zone-horizontal-padding]="horizontalPadding() + 'px'"
    >
      <div class="zone top" [class.shown]="showZones().includes('top')"><ng-content select="[top]" /></div>
      <div class="zone left" [class.shown]="showZones().includes('left')"><ng-content select="[left]" /></div>
      <div class="zone right" [class.shown]="showZones().includes('right')"><ng-content select="[right]" /></div>
      <div class="zone bottom" [class.shown]="showZones().includes('bottom')"><ng-content select="[bottom]" /></div>
    </div>
  `,
  host: { class: "block size-full" },
  styleUrl: "./view-zones.component.css",
})
export class ViewZonesComponent {
  readonly showZones = input<readonly ViewZone[]>([]);
  /** Pixels inside the top and bottom edges. */
  readonly verticalPadding = input(12);
  /** Pixels inside the left and right edges. */
  readonly horizontalPadding = input(12);
}
