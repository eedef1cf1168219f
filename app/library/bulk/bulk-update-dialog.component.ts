/*
 * Lets the user choose, in a multiple select, which team collections a set of bookmarks should
 * belong to. The collection from which they were listed is ticked at the start, and the difference
 * between that start and the choice becomes one update per bookmark. Confirm sends the updates
 * together in one request and waits for its success or failure action. Success shows a message,
 * repeats the gallery search and closes with true, while Cancel closes with false.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, computed, inject, linkedSignal, signal } from "@angular/core";
import { MatOption, MatSelect } from "@angular/material/select";
import {
  BulkUpdateBookmarkCollections,
  BulkUpdateBookmarkCollectionsError,
  BulkUpdateBookmarkCollectionsSuccess,
} from "@app/bookmarks/bookmarks.actions";
import { injectRequest } from "@app/core/events/inject-request";
import { isOutdated } from "@app/core/http/server-errors";
import { getServiceMessage } from "@app/core/http/service-message";
import { MessageService } from "@app/core/events/message.service";
import type { Bookmark, BookmarkCollectionUpdate } from "@app/story/open/bookmark";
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
import { deepEqual } from "fast-equals";
import { CollectionsMissingComponent } from "../collections/collections-missing.component";
import { GalleryActions } from "../state/gallery.actions";

export interface BulkUpdateData {
  /**
   * collection_content_id goes along with a removal from the listed collection; a bookmark without
   * it is never removed from there.
   */
  bookmarks: (Bookmark & { collection_content_id?: number })[];
  /** The collection from which the models were listed. */
  collectionId?: number;
}

/** Moves saved models between the team's collections. Closes with whether they were changed. */
@Component({
  selector: "app-bulk-update-dialog",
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
    SpinnerComponent,
  ],
  template: `
    <h1 app-dialog-title i18n>Manage Models</h1>
    <div app-dialog-content>
      <p class="-mt-1 mb-4 text-ink-muted" i18n>{{ data.bookmarks.length }} selected</p>
      <app-collections-missing />
      @if (collections()?.length) {
        <app-form-field label="Move To" i18n-label [labelElement]="false">
          <mat-select
            appInput
            size="lg"
            multiple
            aria-label="Move To"
            i18n-aria-label
            [disabled]="running()"
            [(value)]="collectionIds"
          >
            @for (collection of collections(); track collection.collection_id) {
              <mat-option [value]="collection.collection_id">{{ collection.collection_name }}</mat-option>
            }
          </mat-select>
          <span form-field-help i18n>Saved models are also in "All Team Models", the others in the library.</span>
        </app-form-field>
      }
    </div>
    <div app-dialog-actions>
      <button type="button" app-button buttonType="secondary" (click)="dialogRef.close(false)" i18n>Cancel</button>
      <button
        type="button"
        app-button
        buttonType="primary"
        [disabled]="collectionsLoading() || running() || !changed()"
        (click)="handleSubmit()"
      >
        @if (running()) {
          <app-spinner size="md" color="white" /> <ng-container i18n>Updating</ng-container>
        } @else {
          <ng-container i18n>Confirm</ng-container>
        }
      </button>
    </div>
  `,
})
export class BulkUpdateDialogComponent {
  private readonly store = inject(Store);
  private readonly messages = inject(MessageService);
  private readonly request = injectRequest();
  private readonly organization = select(OrganizationsState.getOrganization);

  protected readonly dialogRef = inject<DialogRef<boolean>>(DialogRef);
  protected readonly data = inject<BulkUpdateData>(DIALOG_DATA);
  protected readonly collections = select(OrganizationsState.getCollections);
  protected readonly collectionsLoading = select(OrganizationsState.getCollectionsLoading);
  /**
   * True while a request is under way; it locks the select and Confirm and makes handleSubmit
   * return early.
   */
  protected readonly running = signal(false);

  /**
   * Undefined while there are no collections, and also when the models weren't listed from one of
   * them. The dialog then starts with nothing ticked and can only add.
   */
  private readonly assigned = computed(() =>
    this.collections()?.find(({ collection_id }) => collection_id === this.data.collectionId),
  );
  /**
   * deepEqual keeps the old array when a new list of collections yields the same ids. Without it,
   * replacing [5] by another [5] would count as a change and reset the user's choice in
   * collectionIds.
   */
  private readonly initialIds = computed(() => (this.assigned() ? [this.assigned()!.collection_id] : []), {
    equal: deepEqual,
  });
  /**
   * The select writes to it, but it goes back to the initial ids whenever those change, for
   * instance from [] to [5] once the collections have arrived.
   */
  protected readonly collectionIds = linkedSignal(this.initialIds);
  /**
   * Compares by content: starting from [5], choosing [5, 8] or [] enables Confirm, and returning
   * to [5] disables it again.
   */
  protected readonly changed = computed(() => !deepEqual(this.collectionIds(), this.initialIds()));

  constructor() {
    const organization = this.organization();
    // Loads the collections only if the state has none yet; the computed signals above follow when
    // they arrive.
    if (organization && !this.collections()) this.store.dispatch(new GetCollections(organization.id));
  }

  async handleSubmit(): Promise<void> {
    if (this.running()) return;
    // The updates and their count are taken before the wait, so the messages report the number
    // that was sent.
    const updates = this.data.bookmarks.map((bookmark) => this.getBookmarkEntry(bookmark));
    const count = updates.length;
    this.running.set(true);
    const { success, failure } = await this.request(
      new BulkUpdateBookmarkCollections(this.organization()!.id, updates),
      BulkUpdateBookmarkCollectionsSuccess,
      BulkUpdateBookmarkCollectionsError,
    );
    this.running.set(false);
    if (success) {
      void this.messages.show(
        count === 1
          ? $localize`1 bookmark successfully updated.`
          : $localize`${count}:count: bookmarks successfully updated.`,
      );
      this.refresh();
    } else if (failure) {
      // The service's own message comes first; the general text is used only when there is none.
      void this.messages.show(
        getServiceMessage(failure.error) || $localize`Failed to update ${count}:count: bookmarks.`,
      );
      // The list and its selection are out of date.
      if (isOutdated(failure.error)) this.refresh();
    }
  }

  /**
   * Runs after a success and after a failure that isOutdated recognises, so true can also mean
   * that the list was found out of date.
   */
  private refresh(): void {
    this.store.dispatch(new GalleryActions.SearchStudio());
    this.dialogRef.close(true);
  }

  /**
   * Turns the choice, which is shared by the whole dialog, into the additions and the removal for
   * one bookmark. With the listed collection 5 and the choice [5, 8], 8 is added and nothing is
   * removed; with [8], 8 is added and the entry in 5 is removed. An empty choice only removes. The
   * assertion on collections() relies on a choice being made from a loaded list.
   */
  private getBookmarkEntry(bookmark: BulkUpdateData["bookmarks"][number]): BookmarkCollectionUpdate {
    const chosen = this.collectionIds();
    const assigned = this.assigned();
    const entryId = bookmark.collection_content_id;
    // Only the listed collection can be left, since the entry id belongs to no other. Comparing
    // with undefined lets an entry id of 0 through.
    const leaves = assigned && !chosen.includes(assigned.collection_id) && entryId !== undefined;
    return {
      bookmark,
      addCollections: this.collections()!.filter(
        (collection) => collection !== assigned && chosen.includes(collection.collection_id),
      ),
      removeCollections: new Map(leaves ? [[assigned, entryId]] : []),
    };
  }
}
