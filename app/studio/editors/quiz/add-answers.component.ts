/*
 * Shows either a hint or a button, depending on a flag that the parent owns. The component keeps
 * no state: a click on the button only emits `requested`, and the hint appears once the parent has
 * switched the tool and `isPicking` turns true.
 */
import { Component, input, output } from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { IconComponent } from "@app/ui/icon.component";

/** Asks the author to click the model, or offers to switch to the tool that picks answers. */
@Component({
  selector: "app-add-answers",
  imports: [AlertComponent, ButtonComponent, IconComponent],
  template: `
    @if (isPicking()) {
      <app-alert size="sm" [showIcon]="false" i18n>Select a structure on the 3D model to add answers.</app-alert>
    } @else {
      <button type="button" app-button buttonType="secondary" class="w-full" (click)="requested.emit()">
        <app-icon icon="plus" /><ng-container i18n>Add Answers</ng-container>
      </button>
    }
  `,
  host: { class: "mt-1 block" },
})
export class AddAnswersComponent {
  readonly isPicking = input.required<boolean>();
  readonly requested = output();
}
