/*
 * Edits a ticker block: two settings and a sortable list of images with captions. The settings are
 * plain controls, while each image is a group in an EntryList whose upload and caption write
 * straight to its controls. Deleting and dragging announce a change at once, unlike adding, which
 * stays silent until something else is edited. A preview appears when the upload is done and has
 * an address.
 */
import { Component } from "@angular/core";
import { FormControl, FormGroup, ReactiveFormsModule } from "@angular/forms";
import { MatCheckbox } from "@angular/material/checkbox";
import { toMediaAddress } from "@app/media/media-address";
import { UploadComponent } from "@app/media/upload/upload.component";
import type { ImageItem, TickerBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { IconComponent } from "@app/ui/icon.component";
import { DragListImports } from "../../dragging/drag-list-imports";
import { ContentBlockEditBaseComponent, createBlockControls } from "../content-block-edit-base.component";
import { provideValueAccessor } from "../record-control";
import { EntryList, silently } from "../record-forms";
import { CaptionFieldComponent } from "./caption-field.component";

/**
 * `alt` has no input in this editor, but its control carries a stored text through to the next
 * emitted record. `urls` is listed as undefined so that a new row has a control for the upload to
 * bind. The values of the two settings apply until a block is written to the form.
 */
const createTickerForm = () =>
  new FormGroup({
    ...createBlockControls(ContentBlockType.Ticker),
    images: new EntryList<ImageItem>({ urls: undefined, alt: "", caption: "" }),
    loopImage: new FormControl(false),
    enable: new FormControl(true),
  });

@Component({
  selector: "app-ticker-block-edit",
  imports: [
    ButtonComponent,
    CaptionFieldComponent,
    DragListImports,
    FormFieldComponent,
    IconComponent,
    MatCheckbox,
    ReactiveFormsModule,
    UploadComponent,
  ],
  template: `
    <app-form-field isCompact label="settings" i18n-label class="capitalize" [labelElement]="false">
      <span class="flex flex-wrap gap-x-4 normal-case">
        <mat-checkbox [formControl]="form.controls.enable" i18n>Show EKG Graph</mat-checkbox>
        <mat-checkbox [formControl]="form.controls.loopImage" i18n>Loop</mat-checkbox>
      </span>
    </app-form-field>
    <div cdkDropList cdkDropListLockAxis="y" (cdkDropListDropped)="images.move($event)">
      @for (image of images.controls; track image; let index = $index) {
        <div cdkDrag class="group/row flex gap-1 border-line py-2" [class.border-t]="index > 0">
          <button
            app-drag-handle
            aria-label="Drag to move, click to open menu"
            i18n-aria-label
            cdkDragHandle
            [matMenuTriggerFor]="menu"
          ></button>
          <mat-menu #menu>
            <button mat-menu-item (click)="images.removeAt(index)">
              <span class="text-red-700 dark:text-red-300" i18n>Delete</span>
            </button>
          </mat-menu>
          <div class="flex min-w-0 flex-1 flex-col gap-3">
            <app-form-field isCompact label="Images" i18n-label [labelElement]="false">
              <app-upload #upload type="ticker" [formControl]="image.controls.urls" />
              @if (upload.status() === "done" && toMediaAddress(image.value.urls?.default); as url) {
                <img class="max-h-16 rounded border border-line" alt="" [src]="url" />
              }
            </app-form-field>
            <app-caption-field placeholder="Image caption" i18n-placeholder [control]="image.controls.caption" />
          </div>
          <div *cdkDragPlaceholder class="drag-placeholder"></div>
        </div>
      }
    </div>
    <button type="button" app-button buttonType="secondary" (click)="addImage()">
      <app-icon icon="plus" /><ng-container i18n>Add Image</ng-container>
    </button>
  `,
  styleUrl: "../../dragging/drag-list.css",
  host: { class: "small-choices flex flex-col gap-2" },
  providers: [provideValueAccessor(() => TickerBlockEditComponent)],
})
export class TickerBlockEditComponent extends ContentBlockEditBaseComponent<
  TickerBlock,
  ReturnType<typeof createTickerForm>
> {
  /**
   * Dragging calls `move`, which removes the group silently and announces just the insertion, so a
   * drop makes one edit. Moving index 0 to 2 in [a, b, c] leaves [b, c] and then gives [b, c, a].
   * The group itself moves, so a running upload stays with its image.
   */
  protected readonly images = this.form.controls.images;
  protected readonly toMediaAddress = toMediaAddress;

  protected createForm() {
    return createTickerForm();
  }

  /** The block changes only when the new image is first edited. */
  protected addImage(): void {
    // The index is the default one, spelled out to reach the options. The silent insertion still
    // updates the form's value, so the next edit carries the row along: with two images, adding a
    // third and typing its caption emits all three. Until then the row exists in this form alone,
    // and filling the list with the two stored records would clear it.
    this.images.add({}, this.images.length, silently);
  }
}
