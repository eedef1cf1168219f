/*
 * Hosts the team settings form in a CDK dialog: the team arrives with the dialog data, goes into
 * the form as an input, and the form's update event closes the dialog.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import type { Organization } from "@app/core/records/team.records";
import { DialogCloseComponent } from "@app/ui/dialog/dialog-close.component";
import { TeamCreateComponent } from "./team-create.component";

/** The team's settings form in a dialog. */
@Component({
  selector: "app-team-manage-dialog",
  imports: [DialogCloseComponent, TeamCreateComponent],
  template: `
    <app-dialog-close class="absolute -end-2 -top-1" />
    <app-team-create [organization]="organization" (organizationUpdated)="dialogRef.close()" />
  `,
  host: { class: "relative block" },
})
export class TeamManageDialogComponent {
  protected readonly dialogRef = inject<DialogRef>(DialogRef);
  /**
   * Read once at creation, so the opener has to pass an object with an `organization` key.
   */
  protected readonly organization = inject<{ organization: Organization }>(DIALOG_DATA).organization;
}
