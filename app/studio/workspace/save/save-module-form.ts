/*
 * Supplies the form for saving a module and the helpers that rename its states. The form starts
 * with an empty `states` array, for which `createStateRow` builds rows whose old and new names
 * begin equal.
 */
import { type AbstractControl, FormArray, FormControl, FormGroup, type ValidatorFn, Validators } from "@angular/forms";
import type { SaveConfig } from "@app/story/modules/module.records";

/**
 * Anchored at both ends, so one space or hyphen rejects the name. `Validators.pattern` lets an
 * empty value pass, hence `Validators.required` beside it.
 */
export const NAME_PATTERN = /^[0-9a-zA-Z_]+$/;

export class SaveModuleOptions implements SaveConfig {
  /** Old state name to new state name. */
  namespaceMap: Record<string, string> = {};
  duplicate = false;
  replace = false;

  constructor(options?: Partial<SaveModuleOptions>) {
    Object.assign(this, options);
  }
}

const text = (value = "", ...validators: ValidatorFn[]) => new FormControl(value, { nonNullable: true, validators });
const flag = (value = false) => new FormControl(value, { nonNullable: true });

/**
 * Compares two fields, so it is a validator of the whole group: its error lies on the form, not on
 * the `confirmProduction` control.
 */
function confirmsProduction(form: AbstractControl) {
  const isMissing = form.get("primaryCategory")?.value === "production" && !form.get("confirmProduction")?.value;
  return isMissing ? { confirmProduction: true } : null;
}

export const createStateRow = (state: string) =>
  new FormGroup({ include: flag(true), oldState: text(state), newState: text(state) });

export const createSaveModuleForm = () =>
  new FormGroup(
    {
      primaryCategory: text("", Validators.required),
      secondaryCategory: text(),
      name: text("", Validators.required, Validators.pattern(NAME_PATTERN)),
      trimUnavailable: flag(),
      trimHidden: flag(),
      trimClipped: flag(),
      duplicateStates: flag(),
      confirmProduction: flag(),
      states: new FormArray<ReturnType<typeof createStateRow>>([]),
    },
    confirmsProduction,
  );

/** Puts the prefix in place of everything before the first "_". */
export const replacePrefix = (name: string, prefix: string): string => name.replace(/^[^_]*/, () => prefix);
/**
 * With prefix "x", "a_b" becomes "x_a_b" here but "x_b" in `replacePrefix`, which turns "abc" into
 * "x".
 */
export const prependPrefix = (name: string, prefix: string): string => `${prefix}_${name}`;
