/*
 * Confirms and carries out the deletion of one or more saved models. The opener passes the models
 * as dialog data, and a confirmation in the form must be true before a click on delete has any
 * effect. The click sends one request, waits for its outcome and turns that into a result for the
 * opener: true after success, false after cancelling. A failure shows a message and leaves the
 * dialog open, so the user can try again.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject, signal } from "@angular/core";
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from "@angular/forms";
import {
  BookmarkBulkDeleteFail,
  BookmarkBulkDeleteProcessing,
  BookmarkDeleteFail,
  BookmarkDeleteSuccess,
  BulkDeleteBookmark,
  DeleteBookmark,
} from "@app/bookmarks/bookmarks.actions";
import { injectRequest } from "@app/core/events/inject-request";
import { MessageService } from "@app/core/events/message.service";
import type { Bookmark } from "@app/story/open/bookmark";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";

export interface DeleteBookmarksDialogData {
  bookmarks: Bookmark[];
}

/** Asks before saved models are deleted. Closes with true once the web service has accepted the deletion. */
@Component({
  selector: "app-delete-bookmarks-dialog",
  imports: [
    ReactiveFormsModule,
    ButtonComponent,
    SpinnerComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
  ],
  templateUrl: "./delete-bookmarks-dialog.component.html",
})
export class DeleteBookmarksDialogComponent {
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly dialogRef = inject<DialogRef<boolean>>(DialogRef);

  /**
   * Without dialog data the spread adds nothing and the list stays empty. A key passed explicitly
   * as undefined would still override the default, and reading the count would then throw.
   */
  readonly settings: DeleteBookmarksDialogData = {
    bookmarks: [],
    ...inject<Partial<DeleteBookmarksDialogData> | null>(DIALOG_DATA, { optional: true }),
  };
  protected readonly count = this.settings.bookmarks.length;
  protected readonly deleting = signal(false);
  protected readonly form = this.initForm();

  async handleDeleteClick(): Promise<void> {
    // Ignores a second click while the first request is pending, so the same ids aren't sent
    // twice.
    if (this.deleting() || this.form.invalid) return;
    this.deleting.set(true);
    const ids = this.settings.bookmarks.map(({ id }) => id);
    // One id takes the single request. Two or more take the bulk request, and so would an empty
    // list. Each request is paired with its own two outcomes.
    const { succeeded, failure } = await (ids.length === 1
      ? this.request(new DeleteBookmark(ids[0]), BookmarkDeleteSuccess, BookmarkDeleteFail)
      : this.request(new BulkDeleteBookmark(ids), BookmarkBulkDeleteProcessing, BookmarkBulkDeleteFail));
    this.deleting.set(false);
    if (succeeded) this.dialogRef.close(true);
    else if (failure) this.handleDeleteFailure();
  }

  handleCancelClick(): void {
    this.dialogRef.close(false);
  }

  private handleDeleteFailure(): void {
    this.deleting.set(false);
    void this.messages.show(
      this.count === 1
        ? $localize`There was an error deleting the 1 requested model.`
        : $localize`There was an error deleting the ${this.count}:count: requested models.`,
    );
  }

  /**
   * Must run as a field initializer, because inject works only while the component is being
   * constructed. The requiredTrue validator keeps the form invalid as long as confirm is false.
   */
  private initForm() {
    return inject(NonNullableFormBuilder).group({ confirm: [false, Validators.requiredTrue] });
  }
}
