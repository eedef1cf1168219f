import { FormArray, FormControl, FormGroup } from "@angular/forms";
import { deepEqual } from "fast-equals";
import { deepCopy } from "@app/core/util/deep-copy";

export const silently = { emitEvent: false };

/** A form with one control for each field of a record. */
export type RecordGroup<T> = FormGroup<{ [Name in keyof T]-?: FormControl<T[Name]> }>;

export function createRecordGroup<T extends object>(record: T): RecordGroup<T> {
  const controls = Object.entries(record).map(([name, value]) => {
    // The constructor would turn undefined into null.
    const control = new FormControl();
    control.setValue(value);
    return [name, control] as const;
  });
  return new FormGroup(Object.fromEntries(controls)) as unknown as RecordGroup<T>;
}

/** Patches the controls whose value differs from the record's, so that the caret isn't moved. */
export function patchChanged(group: FormGroup, record: object): void {
  for (const [name, value] of Object.entries(record)) {
    const control = Object.hasOwn(group.controls, name) ? group.controls[name] : undefined;
    if (control instanceof EntryList) control.fill(value as object[]);
    else if (control && !deepEqual(control.value, value)) control.setValue(value, silently);
  }
}

/**
 * A form array with one group per record. Groups move with their records when the list is reordered, so that a pending
 * upload is assigned to the right row.
 */
export class EntryList<T extends object> extends FormArray<RecordGroup<T>> {
  /** `defaults` lists the fields that every group has, in addition to those of its record. */
  constructor(private readonly defaults: T) {
    super([]);
  }

  /** Updates the groups without emitting a change event. */
  fill(entries: readonly T[] | null | undefined): void {
    const complete = (entries ?? []).map((entry) => ({ ...this.defaults, ...entry }));
    if (complete.length !== this.length) this.clear(silently);
    complete.forEach((entry, index) => {
      const group = this.controls[index] as FormGroup | undefined;
      if (group && deepEqual(Object.keys(group.controls), Object.keys(entry))) patchChanged(group, entry);
      else this.setControl(index, createRecordGroup(entry), silently);
    });
  }

  entryAt(index: number): T {
    return this.at(index).getRawValue() as T;
  }

  /** Inserts a deep copy of the entry, by default at the end. */
  add(entry: Partial<T>, index = this.length, options?: { emitEvent: boolean }): void {
    this.insert(index, createRecordGroup({ ...this.defaults, ...deepCopy(entry) }), options);
  }

  move({ previousIndex, currentIndex }: { previousIndex: number; currentIndex: number }): void {
    const group = this.at(previousIndex);
    this.removeAt(previousIndex, silently);
    this.insert(currentIndex, group);
  }
}
