/*
 * Shows the current zoom and time format as two menu buttons and passes a choice on to the
 * timeline service. Nothing is stored here: the current values come back from the store as
 * signals, and these set both the button texts and the checked menu items. The buttons appear only
 * once the service reports the editor as ready.
 */
import { Component, inject } from "@angular/core";
import { MatMenuModule } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { select } from "@ngxs/store";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";
import { StudioTimelineService } from "./studio-timeline.service";
import { StudioTimelineState } from "./studio-timeline.state";

/** The timeline editor's two menus: zoom and time format. */
@Component({
  selector: "app-timeline-global-actions",
  imports: [ButtonComponent, MatMenuModule, MatTooltip, MultipartMenuItemComponent],
  template: `
    @if (studioTimelineService.editorReady()) {
      <button
        type="button"
        app-button
        buttonType="ghost"
        buttonSize="sm"
        matTooltip="Zoom options"
        i18n-matTooltip
        [matMenuTriggerFor]="zoomMenu"
      >
        {{ formatScale(currentScale()) }}
      </button>
      <mat-menu #zoomMenu>
        @for (scale of timelineScales; track scale) {
          <button
            type="button"
            mat-menu-item
            role="menuitemradio"
            [attr.aria-checked]="scale === currentScale()"
            (click)="studioTimelineService.setScale(scale)"
          >
            <app-multipart-menu-item [selected]="scale === currentScale()">{{
              formatScale(scale)
            }}</app-multipart-menu-item>
          </button>
        }
      </mat-menu>

      <button type="button" app-button buttonType="ghost" buttonSize="sm" [matMenuTriggerFor]="formatMenu">
        @if (currentFormat() === "frames") {
          <ng-container i18n>Frames</ng-container>
        } @else {
          <ng-container i18n>Seconds</ng-container>
        }
      </button>
      <mat-menu #formatMenu>
        @for (format of formats; track format.value) {
          <button
            type="button"
            mat-menu-item
            role="menuitemradio"
            [attr.aria-checked]="format.value === currentFormat()"
            (click)="studioTimelineService.setFormat(format.value)"
          >
            <app-multipart-menu-item [selected]="format.value === currentFormat()">{{
              format.label
            }}</app-multipart-menu-item>
          </button>
        }
      </mat-menu>
    }
  `,
  host: { class: "flex items-center gap-1" },
})
export class TimelineGlobalActionsComponent {
  protected readonly studioTimelineService = inject(StudioTimelineService);
  /**
   * Compared strictly with the listed scales. A stored value that isn't among them still shows on
   * the button, but no menu item is checked.
   */
  protected readonly currentScale = select(StudioTimelineState.getScale);
  protected readonly currentFormat = select(StudioTimelineState.getFormat);
  /**
   * Zoom factors, where 1 is 100%. The template tracks them by value, so they have to be distinct.
   */
  protected readonly timelineScales = [0.1, 0.25, 0.5, 1, 1.5, 2];
  /**
   * The const assertion keeps the values as the literals "frames" and "seconds" instead of
   * widening them to string, so setFormat gets a precise type.
   */
  protected readonly formats = [
    { value: "frames", label: $localize`Show Frames` },
    { value: "seconds", label: $localize`Show Seconds` },
  ] as const;

  /**
   * Turns 0.25 into "25%". The product isn't rounded: the listed scales come out whole, but a
   * factor of 0.07 would read 7.000000000000001%.
   */
  protected formatScale(scale: number): string {
    return `${100 * scale}%`;
  }
}
