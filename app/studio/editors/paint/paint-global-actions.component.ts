/*
 * Renders an ellipsis button that opens a menu of paint actions, but only while the parent sets
 * showOptions. Both entries call straight into StudioPaintService, which also decides through
 * hasLegacyColors whether the colour update is offered. The menu content is a lazy template, so
 * that check first runs when the menu opens.
 */
import { Component, inject, input } from "@angular/core";
import { MatMenuModule } from "@angular/material/menu";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { StudioPaintService } from "./studio-paint.service";

/** The menu in the header of the paint panel. */
@Component({
  selector: "app-paint-global-actions",
  imports: [ButtonComponent, IconComponent, MatMenuModule],
  template: `
    @if (showOptions()) {
      <button
        type="button"
        app-button
        buttonType="ghost"
        buttonSize="sm"
        square
        aria-label="Paint options"
        i18n-aria-label
        [matMenuTriggerFor]="menu"
      >
        <app-icon icon="ellipsis" />
      </button>
      <mat-menu #menu>
        <ng-template matMenuContent>
          @if (studioPaintService.hasLegacyColors()) {
            <button type="button" mat-menu-item (click)="studioPaintService.confirmUpdateChapterColors()" i18n>
              Update to new color appearance
            </button>
          }
          <button type="button" mat-menu-item (click)="studioPaintService.clearChapterPaint()" i18n>
            Clear this chapter's paint
          </button>
        </ng-template>
      </mat-menu>
    }
  `,
  host: { class: "flex" },
})
export class PaintGlobalActionsComponent {
  /**
   * False by default: a parent that binds nothing gets an empty host element.
   */
  readonly showOptions = input(false);

  /**
   * Protected rather than private, because the template calls it.
   */
  protected readonly studioPaintService = inject(StudioPaintService);
}
