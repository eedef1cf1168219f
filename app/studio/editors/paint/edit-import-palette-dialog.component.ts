/*
 * Turns text into a palette and closes the dialog with the result. Pasted text and uploaded files
 * share one path: a file is read as text and handed to the same import method. Text that can't be
 * parsed leaves the dialog open with an alert, so the user can correct it and try again.
 * Cancelling closes without a result, which callers have to tell apart from a palette.
 */
import { DialogRef } from "@angular/cdk/dialog";
import { Component, inject, signal } from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { type Palette, parsePalette } from "./palette";

/** In bytes: enough for thousands of recipes, while a video chosen by mistake isn't read into memory. */
const MAX_FILE_SIZE = 2 ** 21;

/** Reads a palette from pasted text or from a file, and closes with it. */
@Component({
  selector: "app-edit-import-palette-dialog",
  imports: [
    AlertComponent,
    ButtonComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    FormFieldComponent,
    InputDirective,
    TabComponent,
    TabsComponent,
  ],
  template: `
    <h1 app-dialog-title i18n>Import Palette</h1>
    <div app-dialog-content>
      @if (failed()) {
        <app-alert class="mb-3" type="danger" size="sm" i18n>There was an error importing your palette.</app-alert>
      }
      <app-tabs>
        <app-tab label="Paste text" i18n-label>
          <app-form-field class="pt-3" label="Insert your copied palette" i18n-label isCompact>
            <textarea #text appInput rows="6" required dir="ltr" spellcheck="false"></textarea>
          </app-form-field>
        </app-tab>
        <app-tab label="Upload file" i18n-label>
          <input
            #file
            type="file"
            class="mt-3 w-full rounded border border-dashed border-line p-6 text-sm file:me-3 file:cursor-pointer file:rounded file:border file:border-line file:px-3 file:py-1.5 file:font-medium"
            aria-label="Upload file"
            i18n-aria-label
            (change)="importFile(file)"
          />
        </app-tab>
      </app-tabs>
    </div>
    <div app-dialog-actions>
      <button type="button" app-button buttonType="secondary" (click)="dialogRef.close()" i18n>Cancel</button>
      <button type="button" app-button buttonType="primary" (click)="importText(text.value)" i18n>Import</button>
    </div>
  `,
})
export class EditImportPaletteDialogComponent {
  protected readonly dialogRef = inject<DialogRef<Palette>>(DialogRef);
  protected readonly failed = signal(false);

  protected importText(text: string): void {
    // Cleared before each attempt, so the alert shows the outcome of the latest one and disappears
    // when a retry succeeds.
    this.failed.set(false);
    try {
      // `parsePalette` runs before `close` is called, so when it throws, the dialog stays open and
      // the alert appears.
      this.dialogRef.close(parsePalette(text));
    } catch {
      this.failed.set(true);
    }
  }

  protected async importFile(input: HTMLInputElement): Promise<void> {
    const file = input.files?.[0];
    // The file list is empty when the user has chosen nothing; that isn't an error and leaves an
    // earlier alert as it is.
    if (!file) return;
    // The size is known without reading the file, so the check comes first: 2,097,152 bytes are
    // still read, one more is not. Oversized and unreadable files pass through `importText` too,
    // with a substitute for their contents. Catching the read error here also ensures that the
    // input is reset below.
    this.importText(file.size > MAX_FILE_SIZE ? "" : await file.text().catch(() => ""));
    // Choosing the same file again after correcting it must emit a change event.
    input.value = "";
  }
}
