/*
 * Asks where the given models should go and starts a single copy job for all of them. On submit,
 * each bookmark is combined with the form's values into one entry, and the list is sent as one
 * request. Success closes the dialog with the resulting action; failure shows a message and leaves
 * the form open for another try. The choice between viewing and editing is remembered in local
 * storage for the next time.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, computed, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from "@angular/forms";
import { MatOption, MatSelect } from "@angular/material/select";
import { AuthState } from "@app/auth/auth.state";
import { hasPermission } from "@app/auth/permissions";
import {
  BulkCopyBookmarks,
  BulkCopyBookmarksFailure,
  BulkCopyBookmarksProcessing,
} from "@app/bookmarks/bookmarks.actions";
import { TeamPermission } from "@app/core/records/team.records";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { injectRequest } from "@app/core/events/inject-request";
import { MessageService } from "@app/core/events/message.service";
import type { Bookmark, CopySourceItem } from "@app/story/open/bookmark";
import { GetCollections } from "@app/teams/organizations.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { Store, select } from "@ngxs/store";
import { CollectionsMissingComponent } from "../collections/collections-missing.component";

/** Copies platform models into the user's or the team's library. Closes with the action that reports the started job. */
@Component({
  selector: "app-bulk-add-model-dialog",
  imports: [
    ButtonComponent,
    CollectionsMissingComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    FormFieldComponent,
    InputDirective,
    MatOption,
    MatSelect,
    ReactiveFormsModule,
    SpinnerComponent,
  ],
  templateUrl: "./bulk-add-model-dialog.component.html",
})
export class BulkAddModelDialogComponent {
  private readonly store = inject(Store);
  private readonly storage = inject(StorageService);
  private readonly messages = inject(MessageService);
  private readonly request = injectRequest();
  private readonly organization = select(OrganizationsState.getOrganization);
  private readonly role = select(AuthState.getUserRole);

  protected readonly dialogRef = inject<DialogRef<BulkCopyBookmarksProcessing>>(DialogRef);
  protected readonly bookmarks = inject<{ bookmarks: Bookmark[] }>(DIALOG_DATA).bookmarks;
  protected readonly collections = select(OrganizationsState.getCollections);
  protected readonly running = signal(false);
  /**
   * Checked again when the entries are built, so a form set to "team" is not enough without the
   * organization and the permission.
   */
  protected readonly canAddTeamModels = computed(
    () => !!this.organization() && hasPermission(this.role(), TeamPermission.AddTeamBookmarks),
  );
  /**
   * The starting values are read once, when the dialog is created; an organization that arrives
   * later does not change them. "team" is preselected for anyone with an organization, even if
   * their role may not add team models.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    addTo: [this.organization() ? "team" : "private", Validators.required],
    modelPermissions:
      this.organization() && this.storage.getLocalItem(LocalStorageKey.DefaultGroupEdit) === "true"
        ? "viewEdit"
        : "view",
    selectedCollections: [[] as number[]],
  });

  constructor() {
    const organization = this.organization();
    // Requests the collections for the organization that is present when the dialog opens.
    if (organization) this.store.dispatch(new GetCollections(organization.id));
    // Runs on a change to any field, not just the permission. Only "viewEdit" is stored, and a
    // missing entry stands for "view", which is how the form reads it at the start.
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(({ modelPermissions }) => {
      if (modelPermissions === "viewEdit") this.storage.setLocalItem(LocalStorageKey.DefaultGroupEdit, true);
      else this.storage.removeLocalItem(LocalStorageKey.DefaultGroupEdit);
    });
  }

  async handleSubmit(): Promise<void> {
    // The check of running is not redundant: a disabled form reports invalid as false, so the
    // second test alone would let a repeated submit through.
    if (this.running() || this.form.invalid) return;
    const items = this.bookmarks.map((bookmark) => this.getBookmarkCopyEntryModel(bookmark));
    this.setRunning(true);
    const { success, failure } = await this.request(
      new BulkCopyBookmarks(items),
      BulkCopyBookmarksProcessing,
      BulkCopyBookmarksFailure,
    );
    // Unlocks the form on every outcome, so that the user can try again after a failure.
    this.setRunning(false);
    // If the request yields neither outcome, the dialog simply becomes usable again without a
    // message.
    if (success) this.dialogRef.close(success);
    else if (failure) void this.messages.show($localize`There was an error adding to your library`);
  }

  private getBookmarkCopyEntryModel({ id, type }: Bookmark): CopySourceItem {
    // getRawValue includes disabled controls, which the form's value property would leave out.
    const { addTo, modelPermissions, selectedCollections } = this.form.getRawValue();
    const toTeam = this.canAddTeamModels() && addTo === "team";
    // For the team with "viewEdit" and collections 4 and 7, the three flags are 1 and the list is
    // [4, 7]. For a private copy they are 0 and the list is empty, whatever else is selected.
    // Without an organization the spread adds nothing, so group_access is absent altogether. Any
    // type other than "bookmark" is sent as "module".
    return {
      content_type: type === "bookmark" ? "bookmark" : "module",
      content_id: id,
      lang_code: this.store.selectSnapshot(AuthState.getUserLanguage),
      ...(this.organization() && {
        group_access: {
          add_to_group: toTeam ? 1 : 0,
          visibility: toTeam ? 1 : 0,
          member_edit: toTeam && modelPermissions === "viewEdit" ? 1 : 0,
          add_to_collections: toTeam ? selectedCollections : [],
        },
      }),
    };
  }

  /**
   * Keeps the signal, the dialog's closing lock and the form's disabled state in step, so they
   * should be changed only through here.
   */
  private setRunning(running: boolean): void {
    this.running.set(running);
    // Closed and confirmed again meanwhile, it would add them twice.
    this.dialogRef.disableClose = running;
    // Enabling or disabling would otherwise emit valueChanges and make the constructor's
    // subscription write to storage without any choice by the user.
    this.form[running ? "disable" : "enable"]({ emitEvent: false });
  }
}
