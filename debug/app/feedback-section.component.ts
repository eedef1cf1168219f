/*
 * Shows alerts, badges, status colours, spinners and progress bars in their variants. The template
 * loops over the lists in the class, and a single signal feeds the progress bars, whose buttons
 * set it to fixed values.
 */
import { Component, signal } from "@angular/core";
import { AlertComponent, type AlertType } from "@app/ui/feedback/alert.component";
import { BadgeComponent, type BadgeTheme } from "@app/ui/feedback/badge.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { ControlSize } from "@app/ui/forms/control-size";
import { LoadFailedComponent } from "@app/ui/feedback/load-failed.component";
import { ProgressComponent, type ProgressSize } from "@app/ui/feedback/progress.component";
import { SpinnerComponent, type SpinnerSize } from "@app/ui/feedback/spinner.component";
import { StatusColor, StatusComponent } from "@app/ui/feedback/status.component";
import { SpecimenComponent } from "./specimen.component";

/**
 * Alert types and sizes are listed one after the other, not crossed: four alerts by type, five by
 * size and one without an icon. The samples by size set no type and so show the alert's default.
 */
@Component({
  selector: "app-feedback-section",
  imports: [
    AlertComponent,
    BadgeComponent,
    ButtonComponent,
    LoadFailedComponent,
    ProgressComponent,
    SpecimenComponent,
    SpinnerComponent,
    StatusComponent,
  ],
  template: `
    <app-specimen name="Alerts">
      <div class="grid gap-3 lg:grid-cols-2">
        @for (type of alertTypes; track type) {
          <app-alert [type]="type">The model has changed since you opened it.</app-alert>
        }
        @for (size of sizes; track size) {
          <app-alert [size]="size">Size {{ size }}</app-alert>
        }
        <app-alert type="warning" [showIcon]="false">
          Your invitation ends tomorrow.
          <button action app-button buttonType="secondary" buttonSize="xs">Accept</button>
        </app-alert>
        <app-load-failed />
      </div>
    </app-specimen>

    <app-specimen followsPage name="Badges and status">
      <div class="flex flex-wrap items-center gap-3">
        @for (theme of badgeThemes; track theme) {
          <app-badge [theme]="theme" label="Animated" icon="film" />
          <app-badge [theme]="theme" label="New" />
        }
        @for (color of statusColors; track color) {
          <span class="inline-flex items-center gap-2 text-xs"><app-status [color]="color" />{{ color }}</span>
        }
      </div>
    </app-specimen>

    <app-specimen followsPage name="Spinners">
      <div class="flex flex-wrap gap-4">
        <div class="flex items-center gap-6 p-4">
          @for (size of spinnerSizes; track size) {
            <app-spinner color="blue" [size]="size" />
          }
        </div>
        <div class="flex items-center gap-6 rounded bg-gray-900 p-4">
          @for (size of spinnerSizes; track size) {
            <app-spinner color="white" [size]="size" />
          }
        </div>
      </div>
    </app-specimen>

    <app-specimen name="Progress">
      <div class="grid gap-4">
        @for (size of progressSizes; track size) {
          <app-progress [size]="size" [value]="value()" [disableComplete]="size === 'large'" />
        }
        <div class="rounded bg-gray-900 p-4"><app-progress theme="light" size="medium" [value]="value()" /></div>
        <div class="flex gap-2">
          <button app-button buttonType="secondary" (click)="value.set(30)">30 %</button>
          <button app-button buttonType="secondary" (click)="value.set(75)">75 %</button>
          <button app-button buttonType="secondary" (click)="value.set(100)">Complete</button>
        </div>
      </div>
    </app-specimen>
  `,
})
export class FeedbackSectionComponent {
  protected readonly alertTypes: AlertType[] = ["info", "danger", "warning", "success"];
  protected readonly sizes: ControlSize[] = ["xs", "sm", "md", "lg", "xl"];
  /**
   * Each theme gives two badges, one with an icon and one without, so the three themes make six.
   */
  protected readonly badgeThemes: BadgeTheme[] = ["green", "blue", "pastel"];
  /**
   * Read from StatusColor itself, so a colour added there turns up here unaided. The value is also
   * printed as the caption. This suits string values; a numeric enum would list its member names
   * as well.
   */
  protected readonly statusColors = Object.values(StatusColor);
  /**
   * Drawn twice, in blue on the page's own background and in white on a dark one, where the blue
   * row would be harder to see.
   */
  protected readonly spinnerSizes: SpinnerSize[] = ["sm", "md", "lg", "xl"];
  /**
   * Only "large" sets disableComplete, so pressing "Complete" shows bars with and without that
   * option at 100.
   */
  protected readonly progressSizes: ProgressSize[] = ["small", "medium", "large"];
  /**
   * Shared by four bars, the three sizes and the light one on a dark ground, so they move
   * together. The start value of 40 is not among the buttons' 30, 75 and 100, and returns only
   * when the section is created anew.
   */
  protected readonly value = signal(40);
}
