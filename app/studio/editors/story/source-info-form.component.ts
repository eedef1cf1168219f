/*
 * Edits a story's source info as one form: groups for review, collaboration and audit, and a list
 * of references. Values come in through setFormValues, which writes them without events, and go
 * out when the form emits a change and its raw value is assigned to the control's value. The
 * reference rows are held twice, in the form array that makes up the value and in a signal that
 * the handlers read; setRows keeps both equal. Edits of the list go through changeRows, which
 * flushes pending edits first and reports one change at the end.
 */
import { Component, forwardRef, inject, input, signal } from "@angular/core";
import {
  type FormControl,
  type FormGroup,
  NG_VALUE_ACCESSOR,
  NonNullableFormBuilder,
  ReactiveFormsModule,
} from "@angular/forms";
import { deepEqual } from "fast-equals";
import { moveArrayItem } from "@app/core/util/arrays";
import { CONTENT_STANDARDS_URL, createSourceReference } from "@app/story/open/source-info";
import type { SourceInfo, SourceReference } from "@app/story/open/story.records";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconButtonComponent } from "@app/ui/buttons/icon-button.component";
import { BadgeComponent } from "@app/ui/feedback/badge.component";
import { AbstractInputControlComponent } from "@app/ui/forms/abstract-input-control.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { IconComponent } from "@app/ui/icon.component";
import { DragListImports } from "../dragging/drag-list-imports";
import { RichTextEditComponent } from "../rich-text/rich-text-edit.component";

type ReferenceRow = FormGroup<{ id: FormControl<string>; label: FormControl<string> }>;

/** A form control for a story's trust badges, its "Updated on" switch and its references. */
@Component({
  selector: "app-source-info-form",
  imports: [
    BadgeComponent,
    ButtonComponent,
    DragListImports,
    FormFieldComponent,
    IconButtonComponent,
    IconComponent,
    InputDirective,
    ReactiveFormsModule,
    RichTextEditComponent,
  ],
  templateUrl: "./source-info-form.component.html",
  host: { class: "flex flex-col gap-3" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => SourceInfoFormComponent), multi: true }],
})
export class SourceInfoFormComponent extends AbstractInputControlComponent<SourceInfo> {
  /** Whether the trust badges are offered. */
  readonly enabledSource = input.required<boolean>();
  /** When the model was last updated. Only the viewer shows this date. */
  readonly updateDate = input.required<unknown>();

  private readonly builder = inject(NonNullableFormBuilder);
  private readonly pendingEdits = inject(PendingEditsService);
  private readonly references = this.builder.array<ReferenceRow>([]);
  private readonly defaultReviewProcessUrl = CONTENT_STANDARDS_URL;

  /**
   * The ":url:" after the expression is no visible text: it names the placeholder for translators.
   */
  protected readonly reviewUrlExample = $localize`Ex. ${this.defaultReviewProcessUrl || "https://www.example.org/review"}:url:`;
  protected readonly rows = signal<ReferenceRow[]>([]);
  /**
   * Stays set after a paste, so one copied reference can be pasted several times.
   */
  protected readonly copiedReference = signal<SourceReference | undefined>(undefined);
  protected readonly form = this.builder.group({
    reviewed: this.builder.group({ enabled: false, authors: "", url: this.defaultReviewProcessUrl }),
    collaborated: this.builder.group({ enabled: false, authors: "", url: "" }),
    references: this.references,
    audit: this.builder.group({ enabled: false }),
  });

  constructor() {
    super();
    // Unsubscribes with the form, so that text emitted while its row is destroyed is still saved.
    this.form.valueChanges.subscribe(() => (this.value = this.form.getRawValue()));
  }

  protected setFormValues(sourceInfo: SourceInfo | null): void {
    // With events, the subscription in the constructor would report the incoming value back as if
    // the user had edited it.
    const silently = { emitEvent: false };
    const { references, ...fields } = sourceInfo ?? {};
    // patchValue touches only the keys it is given, so a part that is missing in the source info
    // keeps its present value.
    this.form.patchValue(fields, silently);
    // Equal references keep their rows. New form groups would otherwise replace those being
    // edited, even though nothing differs.
    if (!references || deepEqual(references, this.references.getRawValue())) return;
    this.setRows(references.map((reference) => this.createRow(reference)));
  }

  protected handleAddReferenceClick(): void {
    this.changeRows((rows) => [...rows, this.createRow(createSourceReference())]);
  }

  protected handleDragDropped(from: number, to: number): void {
    // A row dropped at its old place reports no change.
    if (from !== to) this.changeRows((rows) => moveArrayItem(rows, from, to));
  }

  protected handleDuplicateClick(index: number): void {
    // The row is read inside the callback, and so after changeRows has flushed, which gives the
    // copy the latest text. It lands right below its source: a duplicate of row 1 is inserted at
    // index 2.
    this.changeRows((rows) => rows.toSpliced(index + 1, 0, this.createCopy(rows[index].getRawValue())));
  }

  protected handleCopyClick(index: number): void {
    // Copying does not go through changeRows, so it has to flush by itself before it reads the
    // row.
    this.pendingEdits.flush();
    this.copiedReference.set(this.rows()[index].getRawValue());
  }

  protected handlePasteClick(index: number): void {
    const copied = this.copiedReference();
    if (copied) this.changeRows((rows) => rows.toSpliced(index + 1, 0, this.createCopy(copied)));
  }

  protected handleDeleteClick(index: number): void {
    this.changeRows((rows) => rows.toSpliced(index, 1));
  }

  private createRow({ id, label }: SourceReference): ReferenceRow {
    return this.builder.group({ id, label });
  }

  /** Copies get a new id, since lists are tracked by id. */
  private createCopy({ label }: SourceReference): ReferenceRow {
    return this.createRow({ ...createSourceReference(), label });
  }

  private changeRows(change: (rows: ReferenceRow[]) => ReferenceRow[]): void {
    // Must come first: the change works on the current rows and may remove the very row that has a
    // pending edit.
    this.pendingEdits.flush();
    this.setRows(change(this.rows()));
    // setRows is silent, so this call makes the array and its parent form emit, once for the whole
    // change.
    this.references.updateValueAndValidity();
  }

  /**
   * Refills the existing array, because the form holds that very object. Rows that are passed
   * again keep their controls and text. With events, replacing a list by one of 2 rows would
   * report lists of 0, 1 and 2 rows in turn.
   */
  private setRows(rows: ReferenceRow[]): void {
    this.references.clear({ emitEvent: false });
    for (const row of rows) this.references.push(row, { emitEvent: false });
    this.rows.set(rows);
  }
}
