/*
 * Links a form to one parameter of the current recipe, for subclasses that supply the controls and
 * the scale conversions. The stored parameter flows into the form silently; a change in the form
 * flows back as a preview or as a stored recipe. Which of the two depends on `syncState`, switched
 * off while a control or the picker is in use and on again afterwards. Each change schedules a
 * held edit, and ending the edit flushes it, which commits the form's values.
 */
import { NgTemplateOutlet } from "@angular/common";
import {
  DestroyRef,
  Directive,
  ElementRef,
  type OnInit,
  type Signal,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { type FormControl, type FormGroup, ReactiveFormsModule } from "@angular/forms";
import { select } from "@ngxs/store";
import { fromEvent } from "rxjs";
import {
  type RecipeColor,
  type RecipeParameterName,
  type SetParameter,
  fromPercent,
  getRecipeParameter,
  isFresnelParameter,
  toPercent,
} from "@app/core/color/paint-recipe";
import { clamp } from "@app/core/util/clamp";
import { createHeldEdit } from "@app/core/undo/pending-edits.service";
import { ColorPickerInputComponent } from "@app/ui/color-picker/color-picker-input.component";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { EditEndDirective } from "@app/ui/forms/edit-end.directive";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { SliderComponent } from "@app/ui/forms/slider.component";
import { getParameterTitle } from "./recipe-texts";
import { StudioPaintService } from "./studio-paint.service";
import { StudioPaintState } from "./studio-paint.state";

/**
 * Both ends are included, in the units the form shows.
 */
export type Range = readonly [min: number, max: number];

/**
 * The form keeps a uniform value and a fresnel set side by side, and `mode` decides which is
 * written. Number controls can hold null while empty, which this type doesn't express.
 */
export interface ModifierFormValue<Value> {
  value: Value;
  fresnel: { center: Value; edge: Value; centerBias: number; edgeBias: number; power: number };
}

export const BIAS_RANGE: Range = [0, 100];
const POWER_RANGE: Range = [1, 5];

/** The `imports` of the parameter editors' shared template. */
export const ModifierInputImports = [
  ColorPickerInputComponent,
  EditEndDirective,
  FormFieldComponent,
  NgTemplateOutlet,
  ReactiveFormsModule,
  SliderComponent,
  TabComponent,
  TabsComponent,
] as const;

/**
 * Typed numbers can lie outside a slider's limits: with the power range, 0 becomes 1 and 9 becomes
 * 5.
 */
export function clampToRange(value: number, [min, max]: Range): number {
  return clamp(value, min, max);
}

/**
 * Base class of the editors of one recipe parameter. Changes are only previewed while a control is in use; the end of
 * the edit stores the recipe and paints the checked objects as one undo step.
 */
@Directive({
  host: {
    class: "block",
    "(focusin)": "disableSyncState()",
    "(pointerdown)": "disableSyncState()",
    "(focusout)": "isPickerOpen || enableSyncState()",
  },
})
export abstract class ModifierInputComponent<Value extends number | RecipeColor> implements OnInit {
  readonly modifierName = input.required<RecipeParameterName>();
  readonly enableFresnel = input.required<boolean>();

  private readonly studioPaintService = inject(StudioPaintService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly currentRecipe = select(StudioPaintState.getCurrentRecipe);
  /**
   * The cast ties the parameter to the subclass's value type. Nothing checks this at runtime, so
   * `modifierName` must name a parameter of that type.
   */
  private readonly modifier = computed(
    () => getRecipeParameter(this.modifierName(), this.currentRecipe()) as SetParameter<Value>,
  );
  private readonly previewed = createHeldEdit(() => this.commit());
  /**
   * When true, a change in the form is committed at once; when false, it is only previewed until
   * the edit ends.
   */
  private syncState = true;

  protected abstract readonly form: FormGroup;
  protected abstract readonly isColor: boolean;
  /** Of the value and its fresnel ends; colours have none. */
  protected abstract readonly range: Signal<Range>;
  /** A field without a range is edited like the value itself. */
  protected readonly fresnelFields: { name: string; label: string; range?: Range }[] = [
    { name: "fresnel.center", label: $localize`Center` },
    { name: "fresnel.centerBias", label: $localize`Center Bias`, range: BIAS_RANGE },
    { name: "fresnel.edge", label: $localize`Edge` },
    { name: "fresnel.edgeBias", label: $localize`Edge Bias`, range: BIAS_RANGE },
    { name: "fresnel.power", label: $localize`Power`, range: POWER_RANGE },
  ];
  /**
   * Kept outside the form, so switching tabs loses neither set of values.
   */
  protected readonly mode = signal<"uniform" | "fresnel">("uniform");
  protected readonly title = computed(() => getParameterTitle(this.modifierName()));
  /**
   * Keeps `focusout` from ending the edit while the picker is open, as focus may then move out of
   * this component.
   */
  protected isPickerOpen = false;

  constructor() {
    effect(() => {
      const modifier = this.modifier();
      // `untracked` leaves the parameter as the effect's sole dependency. Signals read by the
      // handler or a subclass's conversion would otherwise rerun it and overwrite what the user is
      // typing.
      untracked(() => this.handleModifierChange(modifier));
    });
  }

  ngOnInit(): void {
    // Can't move to the constructor: `form` is a field of the subclass and isn't initialised until
    // the base constructor has finished.
    this.enableFormModelSyncing();
  }

  protected abstract toDisplayScale(value: Value): Value;
  protected abstract toDataScale(value: Value): Value;

  protected getControl(path: string): FormControl {
    return this.form.get(path) as FormControl;
  }

  protected handleTabChange(index: number): void {
    const mode = index === 0 ? "uniform" : "fresnel";
    // The tabs also emit when the current recipe changes.
    if (mode === this.mode()) return;
    // The mode comes first because `getCurrentValue` reads it. The explicit end stores the switch
    // at once, even though pressing the tab has turned `syncState` off.
    this.mode.set(mode);
    this.updateCurrentRecipe();
    this.endEdit();
  }

  protected disableSyncState(): void {
    this.syncState = false;
  }

  protected enableSyncState(): void {
    this.syncState = true;
    this.endEdit();
  }

  protected handlePickerToggle(isOpen: boolean): void {
    this.isPickerOpen = isOpen;
    // Opening suspends storing for as long as the picker is in use; closing stores the last colour
    // as one edit.
    if (isOpen) this.disableSyncState();
    else this.enableSyncState();
  }

  /** Stores the previewed recipe. Does nothing when no value was changed. */
  protected endEdit(): void {
    this.previewed.flush();
  }

  private enableFormModelSyncing(): void {
    this.form.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => this.updateCurrentRecipe());
    // A press on the model changes the checked objects before the picker closes; they would keep an unstored preview.
    fromEvent(document, "pointerdown", { capture: true })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(({ target }) => {
        if (target instanceof Element && !this.host.contains(target) && !target.closest("app-color-picker"))
          this.endEdit();
      });
  }

  private handleModifierChange(modifier: SetParameter<Value>): void {
    // Without this, loading a recipe into the form would look like a user's change and write it
    // back.
    const silently = { emitEvent: false };
    this.mode.set(isFresnelParameter(modifier) ? "fresnel" : "uniform");
    // Patches just the set of values in use; the other keeps what it held and is applied if the
    // user switches tabs.
    if (!isFresnelParameter(modifier))
      return this.form.patchValue({ value: this.toDisplayScale(modifier.value) }, silently);
    const fresnel = {
      center: this.toDisplayScale(modifier.center),
      edge: this.toDisplayScale(modifier.edge),
      centerBias: toPercent(modifier.centerBias),
      edgeBias: toPercent(modifier.edgeBias),
      power: modifier.power,
    };
    this.form.patchValue({ fresnel }, silently);
  }

  private updateCurrentRecipe(): void {
    // Scheduled before the check below, since `endEdit` does nothing without a pending edit.
    this.previewed.schedule();
    if (this.syncState) return this.endEdit();
    const parameter = this.getCurrentValue();
    // An incomplete number leaves the last complete preview in place.
    if (parameter) this.setParameter(parameter, false);
  }

  private commit(): void {
    const parameter = this.getCurrentValue();
    if (parameter) return this.setParameter(parameter, true);
    // Leaving the field empty cancels the edit.
    this.setParameter(this.modifier(), false);
    // Called by hand: the stored parameter hasn't changed, so the effect won't run and the field
    // would stay empty.
    this.handleModifierChange(this.modifier());
  }

  private setParameter(parameter: SetParameter<Value>, dispatch: boolean): void {
    // Builds on the stored recipe and replaces this one parameter, leaving the others as they are.
    this.studioPaintService.setCurrentRecipe(
      { ...this.currentRecipe(), [this.modifierName()]: parameter },
      dispatch,
      true,
    );
  }

  /** Undefined while the number field is empty or incomplete. */
  private getCurrentValue(): SetParameter<Value> | undefined {
    const { value, fresnel } = this.form.getRawValue() as ModifierFormValue<Value>;
    // The form doesn't show the priority, so it is carried over, also when the mode changes.
    const { priority } = this.modifier();
    // An empty field on the hidden tab doesn't block an edit on the visible one.
    const fields: unknown[] = this.mode() === "uniform" ? [value] : Object.values(fresnel);
    if (fields.includes(null)) return undefined;
    if (this.mode() === "uniform") return { priority, value: this.toDataScale(value) };
    // Biases and power are clamped here, so a typed centre bias of 130 counts as 100. Converting
    // the centre and edge is left to the subclass.
    return {
      priority,
      center: this.toDataScale(fresnel.center),
      edge: this.toDataScale(fresnel.edge),
      centerBias: fromPercent(clampToRange(fresnel.centerBias, BIAS_RANGE)),
      edgeBias: fromPercent(clampToRange(fresnel.edgeBias, BIAS_RANGE)),
      power: clampToRange(fresnel.power, POWER_RANGE),
    };
  }
}
