/*
 * Lets the user pick the winning side of a merge that couldn't be done automatically, and hands
 * the choice back as the result of the dialog. The opener passes both module ids as data and
 * receives "vond" or "bridge" from the Resolve button. Cancel closes without a value, which
 * ModuleMergeService takes as giving up.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { FormControl, ReactiveFormsModule } from "@angular/forms";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { AlertComponent } from "@app/ui/feedback/alert.component";

/** "vond" is the open module, "bridge" the incoming one. */
export type MergeSide = "vond" | "bridge";

/** Asks which module wins where the two conflict. */
@Component({
  selector: "app-merge-conflict-dialog",
  imports: [
    AlertComponent,
    ButtonComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    ReactiveFormsModule,
  ],
  template: `
    <h1 app-dialog-title i18n>Resolve Merge Conflicts</h1>
    <div app-dialog-content class="text-sm">
      <app-alert type="info"
        ><ng-container i18n
          >There are conflicts with Particle Systems that prevent automatic merging.</ng-container
        ></app-alert
      >
      <fieldset class="mt-4">
        <legend class="mb-1 font-medium" i18n>Choose which changes to accept</legend>
        <label class="flex cursor-pointer items-center gap-2 py-1">
          <input type="radio" name="side" value="vond" class="size-4 accent-blue-600" [formControl]="side" />
          <span i18n>{{ ids.vond }} (current)</span>
        </label>
        <label class="flex cursor-pointer items-center gap-2 py-1">
          <input type="radio" name="side" value="bridge" class="size-4 accent-blue-600" [formControl]="side" />
          <span i18n>{{ ids.bridge }} (incoming)</span>
        </label>
      </fieldset>
    </div>
    <div app-dialog-actions>
      <button app-button type="button" buttonType="secondary" (click)="dialogRef.close()" i18n>Cancel</button>
      <button app-button type="button" buttonType="primary" (click)="dialogRef.close(side.value)" i18n>
        Resolve and Merge
      </button>
    </div>
  `,
})
export class MergeConflictDialogComponent {
  protected readonly dialogRef = inject<DialogRef<MergeSide>>(DialogRef);
  /**
   * Keyed by side, for example { vond: "demos/heart", bridge: "demos/liver" }, so that each radio
   * button is labelled with the id of the module that its value stands for.
   */
  protected readonly ids = inject<Record<MergeSide, string>>(DIALOG_DATA);
  /**
   * Starts with the open module, so confirming at once accepts its changes. nonNullable keeps null
   * out of the type, and the value can be returned as it is.
   */
  protected readonly side = new FormControl<MergeSide>("vond", { nonNullable: true });
}
